/*
 * Turns what happens in a fight into ink: each paint method picks a shape, an origin, a size and a
 * score, mostly from the skill's row, and passes them to PaintTextureController, which casts the
 * rays. Some methods find the painter themselves from the bullet and do nothing when there is
 * none; the others are handed one. SkillInfo is read without a check, so a bullet must carry its
 * skill. Besides painting, the code places the mark for shots that leave no ink and finds the
 * floor below a point.
 */
#include "fight/paint/QXFightRange.h"

#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Skill.h"
#include "engine/scene/object.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/BulletInfo.h"
#include "fight/paint/PaintTextureController.h"
#include "fight/skills/SkillMessage.h"
#include "ui/EffectRecoveryManager.h"

namespace {

constexpr const char *Shot = "Brush_1", *Brush = "Brush_3", *FromTheSky = "Guidedmissile_1";
// Must stay below the 6 that GenuarateVertList gives its rays. With 5 they still reach 1 past the
// point that was hit, which makes up for uneven walls.
constexpr float OffTheWall = 5;  // where rays into a wall begin
constexpr float Sky = 20;

// The shape that a skill's row names.
PaintTextureController SplatOf(const Skill& skill) {
  // A row without an image, or whose image has no address, falls back to the missile's shape, for
  // ordinary bullets too.
  const std::string name = skill.DyeingIMGID ? ArtUrl(skill.DyeingIMGID) : "";
  return PaintTextureController(name.empty() ? FromTheSky : name);
}

}  // namespace

std::optional<Painter> QXFightRange::PainterOf(const BulletInfo& bullet) {
  // Monsters are recognised by race before any look-up by id, and count while the bullet still
  // holds one of its two references to them. A player who has left gives no painter, so shots
  // still under way leave no ink.
  if (bullet.AttackRace == Race::怪物)
    return bullet.MC || bullet.PCM ? std::optional(Painter::OfMonster(bullet.AttackUserID)) : std::nullopt;
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(bullet.AttackUserID);
  return fighter ? std::optional(Painter(*fighter->PlayerInfo)) : std::nullopt;
}

void QXFightRange::FightWithBulletInfo(const BulletInfo& bullet, const SceneObject& shot, Vec3 hitPosition,
                                       Vec3 hitNormal) {
  const Skill& skill = *bullet.SkillInfo;
  // The shifted origin matters on walls; on floors GenuarateVertList starts from the shot itself.
  if (const std::optional<Painter> painter = PainterOf(bullet))
    SplatOf(skill).GenuarateVertList(shot, hitPosition + hitNormal * OffTheWall, hitNormal, *painter, skill.DyeingScale,
                                     skill.DyeingInkMark);
}

void QXFightRange::DrawWithBulletInfo(const SceneObject& shot, Vec3 hitPosition, Vec3 hitNormal) {
  // Paints for the local player, who must exist. The Painter made from the PlayerInfo is a
  // temporary that lives until the call returns, which is long enough because the rays are cast
  // within it.
  PaintTextureController(Shot).GenuarateVertList(shot, hitPosition + hitNormal * OffTheWall, hitNormal,
                                                 *GameCache::MainPlayer()->PlayerInfo, 0.8f, 1);
}

void QXFightRange::LineGunPaintWithRay(const BulletInfo& bullet, const SceneObject& shot, const Painter& painter) {
  SplatOf(*bullet.SkillInfo).GenuarateVertListWithLineShoot(shot, *bullet.SkillInfo, painter);
}

void QXFightRange::DrawInkLeakage(Vec3 position, const Painter& painter) {
  PaintTextureController::GenuarateVertListInkLeakage(position, painter);
}

void QXFightRange::BrushPaintWithRay(Vec3 position, const SceneObject& brush, const Skill& skill,
                                     const Painter& painter) {
  // The brush shape is fixed; the skill gives just the scale and the score.
  PaintTextureController(Brush).GenuarateVertListWithBrush(position, brush.ForwardAxis(), brush.RightAxis(), painter,
                                                           skill.DyeingScale, skill.DyeingInkMark);
}

void QXFightRange::BuildupPaintWithRay(const BulletInfo& bullet, const Painter& painter, Vec3 right, Vec3 forward,
                                       std::optional<Vec3> end) {
  const Skill& skill = *bullet.SkillInfo;
  // StartPos comes from the skill's message, so the bullet must have one.
  const Vec3 start = bullet.SkillMsg->StartPos;
  // A shot that was stopped paints as far as `end`, any other as far as the skill reaches. The
  // distance is measured straight, so `forward` should point from the start to `end`.
  SplatOf(skill).GenuarateVertListWithBuildup(start, forward, right,
                                              end ? glm::distance(start, *end) : skill.AttackDistance,
                                              skill.AttackWidth, skill.DyeingScale, painter, skill.DyeingInkMark);
}

void QXFightRange::BombPaintWithRay(const BulletInfo& bullet, Vec3 position, const Painter& painter) {
  const Skill& skill = *bullet.SkillInfo;
  // A wide burst that hardly hurts leaves more than its own splat.
  const float radius = std::max(skill.DyeingScale, skill.DamageRadius * 0.5f);
  PaintTextureController::GenuarateVertListWithBomb(position, radius, painter, skill.DyeingInkMark);
}

void QXFightRange::PaoPaoPaintWithRay(const BulletInfo& bullet, Vec3 position, const Painter& painter) {
  constexpr float Usual = 6;  // where the row has no radius
  const Skill& skill = *bullet.SkillInfo;
  // The damage radius means something just for skills that hurt within a radius; for other range
  // types the usual 6 is taken, which stamps with radius 2.
  const bool round = skill.DamageRangeType == static_cast<int>(DamageRangeType::半径范围内伤害);
  PaintTextureController::GenuarateVertListWithPaoPao(position, round ? skill.DamageRadius : Usual, painter,
                                                      skill.DyeingInkMark);
}

void QXFightRange::BlastBuffPaintWithRay(const Buff& buff, Vec3 position, const Painter& painter) {
  // The second parameter of the buff is the radius, taken whole and not halved as for bombs.
  PaintTextureController::GenuarateVertListWithBomb(position, static_cast<float>(buff.BuffParam2), painter, 1);
}

void QXFightRange::InkSpreadPaintWithRay(const BulletInfo& bullet, const SceneObject& centre, const Painter& painter) {
  const Skill& skill = *bullet.SkillInfo;
  PaintTextureController::GenuarateVertListWithInkSpread(centre, skill.InkSpreadDistance, painter, skill.DyeingInkMark);
}

void QXFightRange::HitFloorPaintWithRay(const BulletInfo& bullet, const SceneObject& centre, const Painter& painter) {
  InkSpreadPaintWithRay(bullet, centre, painter);
}

void QXFightRange::FightWithLongJuanFeng(Vec3 position, const BulletInfo& bullet) {
  const Skill& skill = *bullet.SkillInfo;
  // The rays start 20 above and are 100 long, so they reach 80 below `position`. A roof less than
  // 20 above it catches the ink.
  if (const std::optional<Painter> painter = PainterOf(bullet))
    SplatOf(skill).GenuarateVertListWithRocket(position + Up * Sky, *painter, skill.DyeingScale, skill.DyeingInkMark);
}

void QXFightRange::FightWithRocket(const BulletInfo& bullet) { FightWithLongJuanFeng(bullet.SkillMsg->EndPos, bullet); }

void QXFightRange::ShowNoPaintEff(Vec3 normal, Vec3 position, const Colour& colour, Ref<AudioSource> sound) {
  const Ref<SceneObject> mark = EffectRecoveryManager::GetEffectGameObject("luodian_Miss", colour);
  if (!mark) return;
  // Placed and scaled while still inactive, so that it does not show at its old place first. Its
  // life starts last, with the sound.
  mark->Place(position, FromTo(Up, normal));
  mark->SetLocalScale(0.5f);
  mark->SetActive(true);
  if (const Ref<RecoveryTime> life = mark->Get<RecoveryTime>()) life->OnInitWithAudioSourceAndClip(sound);
}

void LibsDyeInk::DyeInk(const Painter& painter, const std::string& textureName, Vec3 position, float scale) {
  // No height is added here: the caller has to give a position that is already above the target.
  PaintTextureController(textureName).GenuarateVertListWithRocket(position, painter, scale, 1);
}

static Vec3 Below(Vec3 from, Vec3 down) {
  // Both the floor and the taizi layers count as ground, whichever the ray meets first.
  return Physics::Ray(from, down, 10000, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer).point;
}
Vec3 LibsVector::GetFloorPos(Vec3 position) { return Below(position, -Up); }
// Follows the object's own down, so for a tilted object the point is not the one that GetFloorPos
// gives.
Vec3 LibsVector::GetDownPos(const SceneObject& object) { return Below(object.Position(), -object.UpAxis()); }
