// What a fighter stands on and leans against, and whose ink is there.
#include "core/ChangeColor.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/PaintColorController.h"

namespace {

using C = CollisionDirction;

// The angle between a surface's normal and straight up, so 0 is flat floor and 90 an upright wall.
constexpr float SteepFrom = 45;
constexpr float Enough = 0.3f;  // of the pixels around a point decide whose it is

// The fourth channel is left out of the comparison.
bool SameInk(const QxColor& a, const QxColor& b) { return a.r == b.r && a.g == b.g && a.b == b.b; }

// Scenery that moves carries an ink-fish along.
bool Carries(std::string_view name) {
  // Compares the start of the name, so "Rock12" carries and "BigRock" doesn't.
  for (const std::string_view start : {"ClockTable", "FanTable", "FerryPush", "Rock"})
    if (name.starts_with(start)) return true;
  return false;
}

// Where fighters come back, one can dive and heals.
bool IsRelivePad(SceneObject& platform) {
  return platform.GetAbove<ChangeColor>() || Contains(platform.Name(), "fuhuodian");
}

}  // namespace

// Result of the latest ray that hit: found and hit belong together and are replaced together,
// while a miss leaves both. steep is set by the side rays alone and survives the look downwards.
struct PlayerInfo::Probe {
  C found = C::无;
  Hit hit;
  bool steep = false;
};

std::vector<QxColor> PlayerInfo::GetColors(const Hit& hit) const { return PaintColorController::PixelsAt(hit); }

PlayerInfo::Whose PlayerInfo::Classify(const std::vector<QxColor>& pixels) const {
  // Whichever count gets there first wins, with neutral tested before own. For 9 pixels the limit
  // is 2.7, so the third matching pixel decides: three own ones at the start give Own even if six
  // neutral ones follow. If neither gets there it is Enemy, and so is an empty list.
  const float enough = Enough * static_cast<float>(pixels.size());
  int neutral = 0, own = 0;
  for (const QxColor& pixel : pixels) {
    neutral += SameInk(pixel, {});
    own += SameInk(pixel, SelfPaintColor);
    if (neutral > 0 && static_cast<float>(neutral) >= enough) return Whose::Neutral;
    if (own > 0 && static_cast<float>(own) >= enough) return Whose::Own;
  }
  return Whose::Enemy;
}

bool PlayerInfo::IsSelfColor() const {
  const C found = PRayCollision.collisionDirction;
  return found == C::前己方 || found == C::下己方 || found == C::左己方 || found == C::右己方;
}
bool PlayerInfo::IsEnemyColor() const {
  const C found = PRayCollision.collisionDirction;
  return found == C::前敌对 || found == C::下敌对 || found == C::左敌对 || found == C::右敌对;
}

// The sides first: ink on a steep one counts most. Then what is below. The result stands for four frames.
void PlayerInfo::CheckCollisionDirction() {
  if (++check == 4) check = 0;
  // The counter runs 1, 2, 3, 0, so the probe works on the first call and then on every fourth.
  if (check != 1) return;
  const SceneObject& body = pcm->Object();
  const float reach = pcm->mCharactrerController->radius + 0.3f;
  const Vec3 middle = body.Position() + Up * 0.3f;
  Probe probe;
  // `own` is followed by the numbers for neutral and enemy ink.
  const auto look = [&](Vec3 from, Vec3 way, float length, LayerMask mask, C own) {
    const Hit hit = Physics::Ray(from, way, length, mask);
    if (!hit) return false;
    probe.hit = hit;
    // Adding works because Whose is ordered Own, Neutral, Enemy, just like each group of three in
    // CollisionDirction. Change the order of one and the other has to follow.
    probe.found = static_cast<C>(static_cast<int>(own) + static_cast<int>(Classify(GetColors(hit))));
    return true;
  };
  const std::pair<Vec3, C> sides[] = {
      {body.ForwardAxis(), C::前己方}, {-body.RightAxis(), C::左己方}, {body.RightAxis(), C::右己方}};
  for (const auto& [way, own] : sides)
    if (look(middle, way, reach, SettingUtil::floorRayLayer, own) &&
        (probe.steep = Angle(probe.hit.normal, Up) > SteepFrom))
      break;
  // Own ink at a side, steep or not, settles it, and the look downwards is skipped. Otherwise a
  // hit below replaces what was found beside.
  const bool ownBeside = probe.found == C::前己方 || probe.found == C::左己方 || probe.found == C::右己方;
  constexpr float Above = 0.05f;  // who comes back stands level with his pad
  if (!ownBeside && look(body.Position() + Up * Above, -Up, reach + 0.1f + Above,
                         SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer, C::下己方)) {
    // On a platform the pixels don't count: a pad for returning is treated as own ink, any other
    // platform as neutral.
    if (probe.hit.Object().Layer() == SettingUtil::taiziLayer)
      probe.found = IsRelivePad(probe.hit.Object()) ? C::下己方 : C::下中立;
    else if (probe.found == C::下敌对 && GameCache::RoomInfo->IsDaLuanDouMode())
      for (const QxColor& pixel : GetColors(probe.hit))
        if (!SameInk(pixel, {}) && !SameInk(pixel, SelfPaintColor)) {
          // A brawl has many foes, so the enemy colour is taken from the first foreign pixel
          // underfoot.
          OtherColor = pixel;
          break;
        }
  }
  // An ink-fish may cling to a surface that neither the sides nor the look down found, so this ray
  // follows the fish model's own downward axis. A hit is recorded as being in front.
  if (Form() == SelfMode::墨鱼 && probe.found != C::下己方 && !probe.steep)
    look(middle, -pcm->appendObjectController->cuttlefishObject->UpAxis(), reach, SettingUtil::floorRayLayer,
         C::前己方);
  Keep(probe);
}

void PlayerInfo::Keep(const Probe& probe) {
  // With nothing hit the normal is straight up, so readers get a usable direction.
  PRayCollision = {probe.found, probe.hit.point, probe.hit ? probe.hit.normal : Up};
  if (!RunsHere()) return;  // its frames carry it
  const bool fish = Form() == SelfMode::墨鱼;
  const bool beside = probe.found == C::前己方 || probe.found == C::左己方 || probe.found == C::右己方;
  const bool moving = probe.hit && Carries(probe.hit.Object().Name());
  // An ink-fish clinging to moving scenery becomes its child and travels along. The tie is cut
  // once it lets go, stands on moving scenery as a person or has nothing in reach. A person on
  // ground that stays still keeps whatever parent he has.
  if (moving && fish && beside)
    pcm->Object().SetParent(probe.hit.Object());
  else if ((moving || fish || !probe.hit) && pcm->Object().Parent())
    pcm->Object().SetParent(nullptr);
}

bool PlayerInfo::CheckSpecifiedPositionisSelfColor(Vec3 from, Vec3 direction, float length, Vec3& point) const {
  const Hit hit = Physics::Ray(from, direction, length, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
  // Platforms are in the mask so that they block the view of ink behind them, but they don't count
  // as own ink themselves. point is written on success alone.
  if (!hit || hit.Object().Layer() == SettingUtil::taiziLayer || Classify(GetColors(hit)) != Whose::Own) return false;
  point = hit.point;
  return true;
}

static bool StandsOn(const PlayerControllerManager& fighter, std::string_view name, LayerMask mask) {
  // Looks from the fighter's position down to 0.4 beyond his radius. The first thing hit in the
  // mask has to bear the whole name, not just its start.
  const Hit hit = Physics::Ray(fighter.Position(), -Up, fighter.mCharactrerController->radius + 0.4f, mask);
  return hit && hit.Object().Name() == name;
}
bool PlayerInfo::isStandStation(std::string_view name) const {
  return StandsOn(*pcm, name, SettingUtil::TransportTowerRayLayer);
}
bool PlayerInfo::isStandMoyuMeshStation(std::string_view name) const {
  return StandsOn(*pcm, name, SettingUtil::moyuEnterRayLayer);
}
