/*
 * Measures how much of an area each side has inked, and keeps holder and score. At the start it
 * collects sample pixels inside the area and marks the border; every 0.6 seconds it counts the
 * samples in each side's ink. Only the deciding client turns these shares into holder and points,
 * and tells the others, who follow in Hear. A new holder gets the whole area in his ink, while
 * flag and border show his colour.
 */
#include "modes/GrabLandController.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/link/ModeMessages.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/QXFight.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<GrabLandController> registered;

namespace {

constexpr float RefreshTime = 0.6f;  // seconds
// A share has to be above this, not equal to it. As it is more than half, both sides can't have
// enough at once.
constexpr float Enough = 0.75f;      // of the area
constexpr float BetweenRays = 0.7f, BetweenDots = 1;

Colour ColourOf(GrabLandController::Holder side) {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (side == GrabLandController::Holder::Nobody) return {1, 1, 1, 1};
  return (side == GrabLandController::Holder::Left ? room.LeftColor : room.RightColor).ToColor().Alpha(1);
}

}  // namespace

void GrabLandController::InitComplete() {
  area = SceneInfo::Of(GameCache::RoomInfo->mapId);
  // Without an area the pointer stays null, and OnUpdate, Hear and Goal do nothing because of it.
  if (!area) return LogError("the map {} has no area to fight about", GameCache::RoomInfo->mapId);
  FindSamples();
  // The border has to exist before Show colours it.
  MarkBorder();
  FightingUI::Instance->TakeModUIInit();
  Show();
}

// What lies lower or higher than the middle doesn't count: roofs, and the ground beside a platform.
void GrabLandController::FindSamples() {
  const PaintColorController& ink = *PaintColorController::Instance;
  const auto add = [&](TextureController& picture, Vec2 place, Vec3 ground) {
    const auto at = [](float share, int size) {
      // Turns a share of the picture into a pixel and keeps it inside: in a picture 512 wide, 0.5
      // gives 256, and 1 would give 512 but is held at 511.
      return std::clamp(Truncate(share * static_cast<float>(size)), 0, size - 1);
    };
    samples.push_back({&picture, {at(place.x, picture.GetWidth()), at(place.y, picture.GetHeight())}, ground});
  };
  // Prepared places belong to the first picture. They carry no position in the world, so each gets
  // the centre of the area.
  if (!area->_listPos.empty() && !ink.Pictures().empty())
    for (const Vec2& place : area->_listPos) add(*ink.Pictures().front(), place, area->CenterPos);
  else {
    constexpr float Storey = 1.2f;
    // Half the side of a square that covers either shape, where Size is a radius. With Size 5,
    // Width 8 and Heigh 6 the largest is 10, so the rays go from -5 to 5 in both directions, 15 in
    // each row.
    const float reach = static_cast<float>(std::max({area->Size * 2, area->Width, area->Heigh})) / 2;
    for (float x = -reach; x <= reach; x += BetweenRays)
      for (float z = -reach; z <= reach; z += BetweenRays) {
        const Vec3 place = area->CenterPos + Vec3(x, 0, z);
        // The ray starts 30 above the centre and is 40 long, so it finds ground down to 10 below
        // it. Points of the square outside the area cast no ray.
        const Hit ground =
            area->Holds(place) ? Physics::Ray(place + Up * 30.0f, -Up, 40, SettingUtil::floorRayLayer) : Hit();
        if (!ground || std::abs(ground.point.y - area->CenterPos.y) > Storey) continue;
        const auto spot = UVToolsController::DetaiBeginWithRaycastHit(ground, Painter(), 0, 0, 0);
        // Ground without a picture to paint on gives no sample, so it can't lower anyone's share.
        if (TextureController* const picture = spot ? ink.GetTextController(ground.Object()) : nullptr)
          add(*picture, spot->rayHitCoord, ground.point);
      }
  }
}

void GrabLandController::MarkBorder() {
  std::vector<Vec3> corners;
  const auto corner = [&](float x, float z) { corners.push_back(area->CenterPos + Vec3(x, 0.03f, z)); };
  if (area->grabLandType == GrabLandType::圆形) {
    // 25 points for 24 steps of 15 degrees: the last falls on the first and closes the ring.
    for (int i = 0; i <= 24; ++i) {
      const float turn = static_cast<float>(i) * 2 * Pi / 24;
      corner(std::sin(turn) * static_cast<float>(area->Size), std::cos(turn) * static_cast<float>(area->Size));
    }
  } else {
    const float x = static_cast<float>(area->Width) / 2, z = static_cast<float>(area->Heigh) / 2;
    // The first corner comes again at the end, to close the rectangle.
    for (const auto& [right, ahead] : {std::pair(-x, -z), {x, -z}, {x, z}, {-x, z}, {-x, -z}}) corner(right, ahead);
  }
  border = Mark(*dot, corners, BetweenDots);
  flag->SetPosition(corners.front());
  flag->SetActive(true);
}

void GrabLandController::OnUpdate() {
  if (!area || (DelyTime += Time::Delta()) < RefreshTime) return;
  DelyTime = 0;
  const float left = Covered(0), right = Covered(1);
  // The others may only let go of the area by themselves, when neither side has enough. Who takes
  // it they learn from a message, so that two clients with slightly different ink don't name
  // different holders.
  if (Decides())
    Compare(left, right);
  else if (std::max(left, right) <= Enough && holder != Holder::Nobody)
    Hold(Holder::Nobody);
  FightingUI::Instance->ShowHeld(left, right);
}

float GrabLandController::Covered(int side) const {
  const QxColor ink = QXFight::InkOf(side);
  const auto count = std::ranges::count_if(samples, [&](const Sample& sample) {
    return QxColor::isEsqualBetween(sample.picture->GetPiexl(sample.pixel.x, sample.pixel.y), ink);
  });
  // Without samples the share is 0, which also avoids dividing by zero. 30 of 40 samples are 0.75
  // and not yet enough, 31 are 0.775 and are.
  return samples.empty() ? 0 : static_cast<float>(count) / static_cast<float>(samples.size());
}

void GrabLandController::Compare(float left, float right) {
  const int before = leftScore + rightScore;
  // The point goes to the holder of the last check, before the new shares are looked at. A side
  // that has just taken the area therefore scores for the first time one check later, and that is
  // also when the others are told of it.
  if (holder == Holder::Left) leftScore = std::min(Full, leftScore + 1);
  if (holder == Holder::Right) rightScore = std::min(Full, rightScore + 1);
  Hold(left > Enough ? Holder::Left : right > Enough ? Holder::Right : Holder::Nobody);
  // Told only when a score rose, and after Hold, so the message carries the new holder.
  if (leftScore + rightScore > before) TellScore();
}

void GrabLandController::Hold(Holder side) {
  // Repaints only when the area passes to a side. Losing it to nobody leaves the ink as it is and
  // just changes the colours shown.
  if (std::exchange(holder, side) != side && side != Holder::Nobody) OnTakeOverAreaColor(side);
  Show();
}

// All of it turns into the new holder's ink, so that the other side has to fight for every step.
void GrabLandController::OnTakeOverAreaColor(Holder side) {
  constexpr int Taken = 60045;
  const QxColor ink = QXFight::InkOf(side == Holder::Left ? 0 : 1);
  for (const Sample& sample : samples)
    sample.picture->SetPiexls(
        PaintColorController::GetAround(Vec2(sample.pixel.x, sample.pixel.y) + 0.5f, 1, *sample.picture), ink);
  // The pictures are applied once, after all samples are set, since many samples share one
  // picture.
  for (TextureController* const picture : PaintColorController::Instance->Pictures()) picture->ApplyTex();
  AudioManager::PlayAudio(Taken);
  using Effects = EffectRecoveryManager;
  Effects::ShowAt(area->CenterPos, Effects::GetEffectGameObject("mark_eff", ColourOf(side)));
  Effects::ShowAt(cloth->Position(), Effects::GetEffectGameObject("BannnerChanger", ColourOf(side)));
}

void GrabLandController::Show() {
  FightingUI::Instance->RefreScore();
  const Colour colour = ColourOf(holder);
  for (const Ref<MeshVisual>& part : border) part->OwnMaterial().Set("_Color", colour);
  cloth->OwnMaterial().Set("_Color", colour);
}

// Who has taken the area, they hear once.
void GrabLandController::TellScore() {
  const auto score = std::make_shared<GrabLandScoreMessage>();
  // The holder goes into the message only if he changed since the last one. The scores fit into a
  // byte because they stop at 100.
  if (std::exchange(lastAllSendColor, holder) != holder) score->isLeftColor = static_cast<uint8_t>(holder);
  score->leftScore = static_cast<uint8_t>(leftScore), score->rightScore = static_cast<uint8_t>(rightScore);
  Tell(score);
}

void GrabLandController::TellAll() {
  // Forgets what was told, so that a present holder is named again for those who haven't heard of
  // him.
  lastAllSendColor = Holder::Nobody;
  TellScore();
}

void GrabLandController::Hear(const PlayerInfo&, const BaseMessage& message) {
  const auto* const score = dynamic_cast<const GrabLandScoreMessage*>(&message);
  if (!score || !area) return;
  // exchange stores the new score and returns the old one, so each flag says whether that side has
  // just gained: from 41 to 42 gives true.
  const bool left = std::exchange(leftScore, score->leftScore) < score->leftScore;
  const bool right = std::exchange(rightScore, score->rightScore) < score->rightScore;
  if (score->isLeftColor < GrabLandScoreMessage::ByNobody) return Hold(static_cast<Holder>(score->isLeftColor));
  // No holder was named, but only a holder scores, so the side that gained must be it. It is set
  // directly and not through Hold, which would paint the area over again.
  if (left || right) holder = left ? Holder::Left : Holder::Right;
  Show();
}

// Each to his own corner, and out again to the rim.
std::optional<Vec3> GrabLandController::Goal(const PlayerControllerManager& fighter) const {
  if (!area) return std::nullopt;
  const float reach = static_cast<float>(area->grabLandType == GrabLandType::圆形 ? area->Size * 2 : area->Width) / 2;
  const auto seat = static_cast<float>(fighter.PlayerInfo->ORoomUserInfo->Loc());
  // Seats are 45 degrees apart and all circle at 20 degrees a second, once round in 18 seconds.
  // Seat 2 at second 9 stands at 90 + 180 = 270 degrees, three quarters of the way from the centre
  // to the edge.
  const float turn = seat * 45 + static_cast<float>(Time::Now()) * 20;
  return area->CenterPos + AngleAxis(turn, Up) * Vec3(0, 0, reach * 0.75f);
}

// The nearest spot that isn't his side's, a little before his feet.
std::optional<Vec3> GrabLandController::Prey(const PlayerControllerManager& fighter) const {
  constexpr float Before = 1.5f;
  // Odd groups are the left side, even ones the right.
  const QxColor own = QXFight::InkOf(fighter.PlayerInfo->Group % 2 ? 0 : 1);
  std::optional<Vec3> nearest;
  float least = std::numeric_limits<float>::max();
  for (const Sample& spot : samples) {
    const float away = glm::distance(spot.place, fighter.Position());
    // The distance is tested first, so that pixels are read only for spots that could still win.
    if (away < Before || away >= least) continue;
    if (QxColor::isEsqualBetween(spot.picture->GetPiexl(spot.pixel.x, spot.pixel.y), own)) continue;
    nearest = spot.place, least = away;
  }
  return nearest;
}
