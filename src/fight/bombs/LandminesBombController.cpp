// The landmine: lies in wait, along with what it lies on, and bursts below the first opponent, or when its time is up.
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/paint/PhysicalSimulation.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"
#include "modes/TransportController.h"

class LandminesBombController : public BaseBombController {
 public:
  Vec3 BoundSize{1};
  FIELDS(BoundSize)

  void SetPlaceObjTrans() override;
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void DoSkillActEnd() override { LandBomb(); }
  void OnFrame() override;

 private:
  void LandBomb();
  Routine WaitToBomb();
  LittleBoxPhysical boxPhysical;
};

static const RegisterComponent<LandminesBombController> registered;

void LandminesBombController::SetPlaceObjTrans() { Object().SetLocalScale(0.5f); }

void LandminesBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  const int layer = Object().Layer();
  boxPhysical.boundSize = BoundSize;
  boxPhysical.OnInitWithColliderAndLayer(layer, Object().Scale(), QXFight::WillRayForEffectNoFloor(layer));
  // One that was thrown lies below the hand.
  const Vec3 floor = LibsVector::GetFloorPos(bomb.SkillMsg->StartPos + Up * 0.1f);
  Object().SetPosition(floor == Vec3(0) ? bomb.SkillMsg->StartPos : floor);
  Object().SetLocalEuler({0, 1, 0});
  Tween::Scale(Object(), 1, 0.5f);
  bombState = BombState::黏墙;
  if (bomb.SkillMsg->SkillPargam == 2 && TransportController::Instance)
    Object().SetParent(TransportController::Instance->Object());
  StandOnGround();
  Run(WaitToBomb());
}

Routine LandminesBombController::WaitToBomb() {
  co_await Seconds(row.KeepTime);
  LandBomb();
}

void LandminesBombController::OnFrame() {
  if (bombState != BombState::黏墙) return;
  if (const Hit touched = boxPhysical.isCollisionToOther(Position(), Object().Rotation())) {
    if (!GameCache::RoomInfo->IsDaLuanDouMode() || !CheckHurtSelf(*touched.collider, bombInfo.PCM)) LandBomb();
    return;
  }
  Object().Turn(720 * Time::Delta(), Object().UpAxis());
}

void LandminesBombController::LandBomb() {
  if (bombState == BombState::黏墙) Bomb();
}
