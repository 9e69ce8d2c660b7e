// What a monster leaves that runs up to somebody and bursts.
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"

class SelfBombController : public BaseBombController {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;

 protected:
  void TriggleAfterAction() override;
};

static const RegisterComponent<SelfBombController> registered;

void SelfBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  Object().SetPosition(bomb.SkillMsg->StartPos);
  Bomb();
}

void SelfBombController::TriggleAfterAction() {
  if (GameCache::IsMonster(bombInfo.AttackUserID)) {
    QXFightRange::BombPaintWithRay(bombInfo, Position(), Painter::OfMonster(bombInfo.AttackUserID));
    StrikeAll(SettingUtil::friendHarmRayLayer);
  } else {
    Blast();
  }
  ShakeNearby();
}
