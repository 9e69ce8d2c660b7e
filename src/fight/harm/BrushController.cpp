#include "fight/harm/BrushController.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/BaseSkill.h"

static const RegisterComponent<BrushController> roller;
static const RegisterComponent<BrushPenController> pen;

void BrushHarm::Bind(PlayerControllerManager& fighter) {
  pcm = fighter;
  QXFight::SetEffectObjectLayer(Object(), fighter.PlayerInfo->UserId);
  Volume().boundSize = BoundSize;
  Volume().OnInitBrushWithColliderAndLayer(Object().Layer(), Object().Scale());
}

void BrushHarm::OnFrame() {
  constexpr float Rate = 30, Rounding = 0.01f;
  due += Time::Delta() * Rate;
  const float touches = std::floor(due + Rounding);
  due -= touches;
  if (touches < 1 || !pcm || !pcm->attackSkill) return;
  const Hit hit = Volume().isCollisionToOther(Position(), Object().Rotation());
  if (!hit || (GameCache::RoomInfo->IsDaLuanDouMode() && CheckHurtSelf(*hit.collider, pcm))) return;
  BulletInfo stroke;
  stroke.PCM = pcm;
  stroke.SkillInfo = &pcm->attackSkill->Data2;
  stroke.AttackUserID = pcm->PlayerInfo->UserId;
  stroke.AttackRace = Race::人;
  HitOther(*hit.collider, stroke, stroke.SkillInfo->AttackValue * touches, hit.point);
  if (pcm->PlayerInfo->IsMain() && CameraFlowFighting::Instance) CameraFlowFighting::Instance->NormalShake(0.25f, 0.2f);
}
