// What a monster leaves that runs up to somebody and bursts.
#include "fight/bombs/BaseBombController.h"
#include "fight/skills/SkillMessage.h"

class SelfBombController : public BaseBombController {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
};

static const RegisterComponent<SelfBombController> registered;

void SelfBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  Object().SetPosition(bomb.SkillMsg->StartPos);
  Bomb();
}
