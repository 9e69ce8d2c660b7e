#include "modes/TransportController.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/net/bytes.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FightingUI.h"

static const RegisterComponent<TransportController> registered;

namespace {

constexpr float Factors[] = {1, 1.2f, 1.33f, 1.43f};  // of the speed, by how many push
constexpr float HalfTheWay = 20;                      // seconds that one needs for it
constexpr float Sprint = 55, SprintFactor = 2.1f;     // in its last seconds it goes faster, so that nothing is decided
constexpr float WarmAfter = 60, ColdFactor = 0.25f;   // seconds; so that nothing is over before it began
constexpr float Reach = 5;                            // metres beside the car
constexpr float Patience = 3.5f;                      // seconds until it rolls back
constexpr float BetweenDots = 2;                      // metres
constexpr Colour Nobody{0.72f, 0.75f, 0.8f, 1};

float Beside(const SceneObject& one, const SceneObject& other) {
  const Vec3 way = one.Position() - other.Position();
  return glm::length(Vec2(way.x, way.z));
}

}  // namespace

void TransportController::Begin() {
  BuildWay();
  FightingUI::Instance->TransportUIInit(leftValue, rightValue);
  Place();
  Show();
}

void TransportController::BuildWay() {
  way.assign(leftThroughPoint.rbegin(), leftThroughPoint.rend());
  way.push_back(Position());
  way.insert(way.end(), rightThroughPoint.begin(), rightThroughPoint.end());
  far.assign(1, 0);
  for (size_t i = 1; i < way.size(); ++i) far.push_back(far.back() + glm::distance(way[i - 1], way[i]));
  at = start = far[leftThroughPoint.size()];

  const RoomInfo& room = *GameCache::RoomInfo;
  const std::vector<Ref<MeshVisual>> dots = Mark(*dot, way, BetweenDots);
  for (size_t i = 0; i < dots.size(); ++i) {
    const bool left = (static_cast<float>(i) + 0.5f) * BetweenDots < start;
    dots[i]->OwnMaterial().Set("_Color", (left ? room.LeftColor : room.RightColor).ToColour().Alpha(1));
  }
}

void TransportController::EachFrame() {
  if (IsOver()) return;
  constexpr int Horn = 60116;
  if (!isWarm && Fight::Now()->passed > WarmAfter) {
    isWarm = true;
    FightingUI::Instance->Call("小车热好了，全速前进！", Horn, 3);
  }
  if (!sprints && Fight::Now()->Left() < Sprint) {
    sprints = true;
    FightingUI::Instance->Call("小车加速了，最后冲刺！", Horn, 3);
  }
  if (Decides()) {
    Decide();
    Move();
    Count();
  } else {
    at = std::clamp(at + speed * Time::Delta(), 0.0f, far.back());
  }
  Place();
  Show();
}

void TransportController::Decide() {
  size_t near[2] = {};  // right, left
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && !fighter->PlayerInfo->Hp->IsDie() && Beside(fighter->Object(), Object()) < Reach)
      ++near[fighter->PlayerInfo->Group % 2];
  const size_t pushing = std::max(near[0], near[1]);
  const float base = far.back() / 2 / HalfTheWay * (sprints ? SprintFactor : isWarm ? 1 : ColdFactor);
  unattended = pushing ? 0 : unattended + Time::Delta();
  speed = 0;
  transportStation = TransportStation::静止;
  if (pushing && near[0] == near[1]) return;
  if (pushing) {
    constexpr float Held = 0.45f;  // of the pace when opponents are there, too, but fewer
    const bool isLeft = near[1] > near[0];
    transportStation = isLeft ? TransportStation::左移动 : TransportStation::右移动;
    speed = base * Factors[std::min(pushing, std::size(Factors)) - 1] * (isLeft ? 1.0f : -1.0f);
    if (near[0] && near[1]) speed *= Held;
  } else if (unattended >= Patience) {
    constexpr float Slower = 0.3f;  // than somebody pushes it
    speed = std::clamp((start - at) / Time::Delta(), -base * Slower, base * Slower);
  }
}

void TransportController::Move() {
  at = std::clamp(at + speed * Time::Delta(), 0.0f, far.back());
  if (at == 0 || at == far.back()) transportStation = TransportStation::结束;
}

void TransportController::Count() {
  const auto percent = [](float left, float whole) { return static_cast<int>(std::ceil(100 * left / whole)); };
  const int left = std::min(leftValue, percent(far.back() - at, far.back() - start));
  const int right = std::min(rightValue, percent(at, start));
  if (left == leftValue && right == rightValue) return;
  leftValue = left;
  rightValue = right;
  FightingUI::Instance->ChangeMarkText(leftValue, rightValue);
}

// On slopes it leans with its way.
void TransportController::Place() {
  constexpr float Turning = 40;  // degrees a second
  const auto next = std::min(static_cast<size_t>(std::ranges::upper_bound(far, at) - far.begin()), far.size() - 1);
  const Vec3 heading = way[next] - way[next - 1];
  Object().SetPosition(way[next - 1] + Normalise(heading) * (at - far[next - 1]));
  Object().SetRotation(shown ? RotateTowards(Object().Rotation(), LookRotation(heading), Turning * Time::Delta())
                             : LookRotation(heading));
}

Colour TransportController::ColourOf(TransportStation pushed) const {
  const RoomInfo& room = *GameCache::RoomInfo;
  return pushed == TransportStation::左移动   ? room.LeftColor.ToColour().Alpha(1)
         : pushed == TransportStation::右移动 ? room.RightColor.ToColour().Alpha(1)
                                              : Nobody;
}

void TransportController::Show() {
  constexpr float FarAway = 0.25f;  // of the whole way
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  mark->SetActive(own && Beside(own->Object(), Object()) >= far.back() * FarAway);
  if (shown == transportStation) return;
  shown = transportStation;
  const Colour colour = ColourOf(transportStation);
  body->OwnMaterial().Set("_Color", colour);
  for (const Ref<MeshVisual>& part : mark->AllBelow<MeshVisual>()) part->OwnMaterial().Set("_Color", colour);
}

void TransportController::Tell(ByteWriter& state) const {
  state.I32(leftValue);
  state.I32(rightValue);
  state.F32(at);
  state.F32(speed);
  state.U8(static_cast<uint8_t>(transportStation));
}

// Between two messages it goes on as fast as it went.
void TransportController::Hear(ByteReader& state) {
  const int left = state.I32(), right = state.I32();
  const float place = state.F32(), pace = state.F32();
  const uint8_t station = state.U8();
  if (state.Failed() || !std::isfinite(place) || !std::isfinite(pace) || station < 1 || station > 4) return;
  at = std::clamp(place, 0.0f, far.back());
  speed = pace;
  transportStation = static_cast<TransportStation>(station);
  if (left == leftValue && right == rightValue) return;
  leftValue = std::clamp(left, 0, 99);
  rightValue = std::clamp(right, 0, 99);
  FightingUI::Instance->ChangeMarkText(leftValue, rightValue);
}

std::optional<ModeObject::Standing> TransportController::Score() const {
  const auto done = [](int value) { return value >= 99 ? 0 : 100 - value; };
  return Standing{done(leftValue), done(rightValue)};
}

// Each to his own place round the car.
std::optional<Vec3> TransportController::Goal(const PlayerControllerManager& fighter) const {
  constexpr float Apart = 3.2f;
  const auto seat = static_cast<float>(fighter.PlayerInfo->ORoomUserInfo->Loc());
  return Position() + AngleAxis(seat * 45, Up) * Vec3(0, 0, Apart);
}
