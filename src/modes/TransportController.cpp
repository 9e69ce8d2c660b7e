/*
 * Moves a car along a line of points, depending on who stands beside it. The distances of the
 * points from the left end are in far, the car's own is at; its place, heading, percentages and
 * messages are worked out from these. Where Decides() holds, a frame runs Decide, Move and Count
 * and sends the place from time to time. Elsewhere Hear takes those messages in, and at glides
 * after told. Place and Show then draw the result in both cases, until the car has arrived and the
 * updates end.
 */
#include "modes/TransportController.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/link/ModeMessages.h"

static const RegisterComponent<TransportController> registered;

namespace {

constexpr float personCountPre[] = {1, 1.2f, 1.33f, 1.43f};  // of its speed, by how many push
constexpr float totalTime = 60;                              // seconds that one needs for half the way
constexpr float personToCarDistance = 5;                     // metres
constexpr float waitTimeToBack = 3.5f;                       // seconds
constexpr float minDistance = 0.5f;                          // metres from its start, where it rolls no further
constexpr float sendingPeriod = 0.1f;                        // seconds
constexpr float BetweenDots = 2;                             // metres
constexpr Colour Nobody{0.72f, 0.75f, 0.8f, 1};

float Beside(const SceneObject& one, const SceneObject& other) {
  const Vec3 way = one.Position() - other.Position();
  return glm::length(Vec2(way.x, way.z));
}

}  // namespace

// BuildWay goes first: it reads where the car stands in the scene and fills what Place needs.
// Place goes before Show, because as long as shown is empty it sets the heading at once instead of
// turning towards it.
void TransportController::InitComplete() {
  BuildWay();
  ResetCountUI();
  Place();
  Show();
}

void TransportController::ResetCountUI() const {
  const RoomInfo& room = *GameCache::RoomInfo;
  FightingUI::Instance->TransportUIInit(leftValue, rightValue, room.LeftColor, room.RightColor);
}

void TransportController::BuildWay() {
  // The left points run from the start outwards, so they are taken backwards: left 1, left 0,
  // start, right 0, right 1. The start thus has the index leftThroughPoint.size().
  way.assign(leftThroughPoint.rbegin(), leftThroughPoint.rend());
  way.push_back(Position());
  way.insert(way.end(), rightThroughPoint.begin(), rightThroughPoint.end());
  far.assign(1, 0);
  for (size_t i = 1; i < way.size(); ++i) far.push_back(far.back() + glm::distance(way[i - 1], way[i]));
  at = start = far[leftThroughPoint.size()];
  dots = Mark(*dot, way, BetweenDots);
}

void TransportController::OnUpdate() {
  if (IsOver()) return;
  if (Decides()) {
    Decide();
    Move();
    Count();
    timeLastSending += Time::Delta();
    // An arrival is sent without waiting for the period, since the next update returns before it
    // gets here.
    if (timeLastSending >= sendingPeriod || IsOver()) TellPlace(), timeLastSending = 0;
  } else if (told) {
    // Covers a share of the gap that is left: a fifth of it in a frame of 0.02 s, all of it from
    // 0.1 s on, so that it can't overshoot.
    at += (*told - at) * std::min(1.0f, Time::Delta() / sendingPeriod);
  }
  Place();
  Show();
}

void TransportController::Decide() {
  size_t near[2] = {};  // right, left
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && !fighter->PlayerInfo->Hp->IsDie() && Beside(fighter->Object(), Object()) < personToCarDistance)
      ++near[fighter->PlayerInfo->Group % 2];
  const size_t pushing = near[0] + near[1];
  // Half of a 120 m way in 60 s makes 1 m/s. Two who push make it 1.2 m/s, and from four on it
  // stays at 1.43 m/s.
  const float base = far.back() / 2 / totalTime;
  currentAlreadyWaitTime = pushing ? 0 : currentAlreadyWaitTime + Time::Delta();
  currentMoveSpeed = 0;
  transportStation = TransportStation::静止;
  // The speed is 0 by now, and so is the wait, so rolling back takes the full 3.5 s again once
  // both sides have left.
  if (near[0] && near[1]) return;
  if (pushing) {
    const bool isLeft = near[1];
    transportStation = isLeft ? TransportStation::左移动 : TransportStation::右移动;
    currentMoveSpeed =
        base * personCountPre[std::min(pushing, std::size(personCountPre)) - 1] * (isLeft ? 1.0f : -1.0f);
  } else if (currentAlreadyWaitTime >= waitTimeToBack && std::abs(at - start) > minDistance) {
    // The station stays 静止 while it rolls back; only the sign of the speed tells where it goes.
    currentMoveSpeed = at < start ? base : -base;
  }
}

void TransportController::Move() {
  at = std::clamp(at + currentMoveSpeed * Time::Delta(), 0.0f, far.back());
  // The clamp returns the bound itself, so these floats can be compared for equality.
  if (at == 0 || at == far.back()) transportStation = TransportStation::结束;
}

void TransportController::Count() {
  const auto percent = [](float left, float whole) { return static_cast<int>(std::ceil(100 * left / whole)); };
  // With the start at 60 of 120 m and the car at 75, left gets ceil(100 * 45 / 60) = 75. Right
  // would get 125, but the minimum keeps its old value, as it does when the car rolls back.
  const int left = std::min(leftValue, percent(far.back() - at, far.back() - start));
  const int right = std::min(rightValue, percent(at, start));
  if (left == leftValue && right == rightValue) return;
  ChangeStationValue(left, right);
  SendStationValueMessage();
}

void TransportController::ChangeStationValue(int left, int right) {
  leftValue = std::clamp(left, 0, 99);
  rightValue = std::clamp(right, 0, 99);
  FightingUI::Instance->ChangeMarkText(leftValue, rightValue);
}

// On slopes it leans with its way.
void TransportController::Place() {
  constexpr float Turning = 40;  // degrees a second
  // The first point beyond the car. At the right end there is none, hence the limit to the last
  // index; at 0 the search already passes the left end, so next - 1 stays valid.
  const auto next = std::min(static_cast<size_t>(std::ranges::upper_bound(far, at) - far.begin()), far.size() - 1);
  const Vec3 heading = way[next] - way[next - 1];
  Object().SetPosition(way[next - 1] + Normalise(heading) * (at - far[next - 1]));
  Object().SetRotation(shown ? RotateTowards(Object().Rotation(), LookRotation(heading), Turning * Time::Delta())
                             : LookRotation(heading));
}

// The car has the colour of who pushes it, its way that of the side whose end it comes nearer to.
void TransportController::Show() {
  constexpr float FarAway = 0.25f;  // of the whole way
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  mark->SetActive(own && Beside(own->Object(), Object()) >= far.back() * FarAway);
  // Rolling back differs from standing only in the heading, so both are compared. Materials are
  // touched only when one of them has changed.
  const Looks now{transportStation, (currentMoveSpeed > 0) - (currentMoveSpeed < 0)};
  if (shown == now) return;
  shown = now;
  const auto colour = [](bool left) {
    const RoomInfo& room = *GameCache::RoomInfo;
    return (left ? room.LeftColor : room.RightColor).ToColor().Alpha(1);
  };
  const bool pushed = now.station == TransportStation::左移动 || now.station == TransportStation::右移动;
  body->OwnMaterial().Set("_Color", pushed ? colour(now.station == TransportStation::左移动) : Nobody);
  for (size_t i = 0; i < dots.size(); ++i) {
    // Takes dot i to lie in the middle of its 2 m: dot 3 at 7 m. While the car stands, the dots
    // before the start have the left colour, the others the right one.
    const bool left = (static_cast<float>(i) + 0.5f) * BetweenDots < start;
    dots[i]->OwnMaterial().Set("_Color", colour(now.heading ? now.heading < 0 : left));
  }
  const bool ownWay = now.heading ? now.heading < 0 : own && own->PlayerInfo->Group % 2;
  for (const Ref<MeshVisual>& part : mark->AllBelow<MeshVisual>()) part->OwnMaterial().Set("_Color", colour(ownWay));
}

void TransportController::SendStationValueMessage() const {
  const auto values = std::make_shared<StationValueMessage>();
  values->LeftValue = leftValue, values->RightValue = rightValue;
  Tell(values);
}

// Nobody pushes it when it rolls back. Its start is none of the points that clients count.
void TransportController::TellPlace() const {
  using Station = TransportStation;
  const auto car = std::make_shared<StationTransforMessage>();
  car->position = Position();
  car->heading = EulerAngles(Object().Rotation()).y;
  const auto next = static_cast<int>(std::ranges::upper_bound(far, at) - far.begin());
  const int last = std::ssize(way) - 1, from = std::clamp(next - 1, 0, last - 1);
  // Leaves the start out of the count. With three left points, the stretches 2 to 3 and 3 to 4 of
  // the way both become 2 to 3, so the indices don't tell on which side of the start the car is;
  // Follow finds that out from the position.
  const int behind = from < std::ssize(leftThroughPoint) ? from : from - 1;
  const bool back = currentMoveSpeed < 0;
  car->currentIndex = back ? behind + 1 : behind, car->nextIndex = back ? behind : behind + 1;
  const Station moves = currentMoveSpeed == 0 ? Station::静止 : back ? Station::右移动 : Station::左移动;
  car->transportStation = static_cast<int>(IsOver() ? Station::结束 : moves);
  // Read from the station, not from the speed, so a car that rolls back has a direction but the
  // colour Nobody.
  car->transportTowerColor = transportStation == Station::左移动   ? StationTransforMessage::Left
                             : transportStation == Station::右移动 ? StationTransforMessage::Right
                                                                   : StationTransforMessage::Nobody;
  Tell(car);
}

void TransportController::Hear(const PlayerInfo&, const BaseMessage& message) {
  if (const auto* const values = dynamic_cast<const StationValueMessage*>(&message))
    ChangeStationValue(values->LeftValue, values->RightValue);
  if (const auto* const car = dynamic_cast<const StationTransforMessage*>(&message)) Follow(*car);
}

void TransportController::Follow(const StationTransforMessage& car) {
  const auto [from, to] = std::minmax(car.currentIndex, car.nextIndex);
  // Clients count one point less than the way has. A message that doesn't name two neighbours
  // among them is dropped as a whole.
  if (from < 0 || to >= std::ssize(way) - 1 || to - from != 1) return;
  auto behind = static_cast<size_t>(from);
  const size_t middle = leftThroughPoint.size();
  // Undoes the count of TellPlace. Pairs beyond the start move up by one; the pair round the start
  // does so only if the car is nearer to the first right point than the start is.
  const bool hasPassed = glm::distance(car.position, way[middle + 1]) < glm::distance(way[middle], way[middle + 1]);
  if (behind >= middle || (behind + 1 == middle && hasPassed)) ++behind;
  told = std::min(far[behind] + glm::distance(way[behind], car.position), far[behind + 1]);
  using Station = TransportStation;
  const auto moves = static_cast<Station>(car.transportStation);
  // Only the sign matters where the place is told: Show makes the heading of it.
  currentMoveSpeed = moves == Station::左移动 ? 1.0f : moves == Station::右移动 ? -1.0f : 0.0f;
  const bool pushed = car.transportTowerColor != StationTransforMessage::Nobody;
  transportStation = pushed || moves == Station::结束 ? moves : Station::静止;
}

std::optional<IMode::Standing> TransportController::Score() const {
  // A side begins at 99, which has to count as nothing done; 98 gives 2 and 0 gives 100.
  const auto done = [](int value) { return value >= 99 ? 0 : 100 - value; };
  return Standing{done(leftValue), done(rightValue)};
}

std::optional<Vec3> TransportController::Goal(const PlayerControllerManager& fighter) const {
  constexpr float Apart = 2.4f;
  return Around(fighter, Position(), Apart);
}

// Who has reached the car fights from there, so that it gets on.
std::optional<Vec3> TransportController::Post(const PlayerControllerManager& fighter) const {
  constexpr float There = 16;
  return Beside(fighter.Object(), Object()) < There ? Goal(fighter) : std::nullopt;
}
