// Bubbles that wait: a burst leaves some ahead of the fighter, and another skill calls all that lie about back to him.
#include "core/SettingUtil.h"
#include "engine/physics/physics.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/SimpleSkills.h"

namespace {

// The running client picks the spot and writes it into the message; then each client takes a
// controller and sets it up from that same message, so the bubbles lie alike everywhere.
class PaoYanBaoSkill : public InstantSkill {
 public:
  using InstantSkill::InstantSkill;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    Data.SetProperty(*pcm);
    if (pcm->PlayerInfo->RunsHere()) {
      // The spot has to be in the message before it is handed on.
      Place(*message);
      pcm->AddSkillMsgToCache(message);
    }
    if (const Ref<BaseBombController> burst = BaseBombController::Take(*pcm, Data))
      burst->InitWithBombInfo(BulletInfo::GetBulletInfo(*pcm, message, Data, nullptr), pcm->AudioSource);
    BaseSkill::DoAction(message);
  }

 private:
  // On the ground ahead, before the first wall.
  void Place(SkillMessage& message) const {
    constexpr float Before = 0.5f;
    const Vec3 chest = pcm->Position() + Up, ahead = pcm->Object().ForwardAxis();
    const Hit wall = Physics::Ray(chest, ahead, Data.AttackDistance, SettingUtil::floorRayLayer);
    const Vec3 there = chest + ahead * (wall ? wall.distance - Before : Data.AttackDistance);
    const Hit ground = Physics::Ray(there, -Up, 100, SettingUtil::floorRayLayer);
    // Without ground within 100 metres, the bubbles go one unit below chest height, level with the
    // fighter's feet.
    message.EndPos = ground ? ground.point : there - Up;
    // Here the field carries the slope of the ground, not where the fighter looks.
    message.PlayerDirction = ground ? ground.normal : Up;
  }
};

// Only the running client hands the message on, but the recall itself is raised on each client
// that acts on it.
class PaoPaoHuiXuanSkill : public InstantSkill {
 public:
  using InstantSkill::InstantSkill;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    Data.SetProperty(*pcm);
    if (pcm->PlayerInfo->RunsHere()) pcm->AddSkillMsgToCache(message);
    pcm->RaisePaopaoHuiXuan(Data);
    ShowBanner();
    BaseSkill::DoAction(message);
  }
};

const BaseSkill::Is<PaoYanBaoSkill> burst("PaoYanBaoSkill");
const BaseSkill::Is<PaoPaoHuiXuanSkill> recall("PaoPaoHuiXuanSkill");

}  // namespace
