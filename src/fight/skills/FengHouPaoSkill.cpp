// The cannon, which blows a beam over the map, the loudspeaker, which is one that stands on the floor, and the pulse,
// whose beam follows its fighter's eyes.
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/InkstrikeController.h"
#include "fight/hud/FightingUI.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/StrikeSkill.h"

namespace {

// Fills in the steps of a strike for a device that blows a beam. Prepare takes the device and
// gives it the bullet's data, and Fire starts the effect on that same device, so Prepare has to
// come first. Take is a step of its own so that a subclass can change the place and keep the rest.
class FengHouPaoSkill : public StrikeSkill {
 public:
  using StrikeSkill::StrikeSkill;

 protected:
  void Prepare(const BulletInfo& bullet) override {
    Take();
    device->Get<InkstrikeController>()->InitWithInkstrikeInfo(bullet);
  }
  virtual void Take() {
    TakeDevice(pcm->appendObjectController->Bip001RHand, {-0.523f, 0.747f, -0.037f}, {4.1f, -10.03f, -120.18f});
  }
  void Swing(AnimatorController& body, std::function<void()> fired) const override {
    body.Fenghoupao(std::move(fired));
  }
  void Fire() override {
    device->Get<InkstrikeController>()->BeginEffect();
    pcm->playerCharatorController->FengHouPao();
  }
};

class LoudSpeakerBackSkill : public FengHouPaoSkill {
 public:
  using FengHouPaoSkill::FengHouPaoSkill;
  void UserSkillStart() override {}
  void UserSkillStart(Vec3) override {}

 private:
  void Take() override {
    const SceneObject& person = *pcm->appendObjectController->PersonObject;
    // Without a parent the speaker stays where the person stood and keeps the direction he faced,
    // while he walks on.
    TakeDevice(nullptr, person.Position(), person.EulerDegrees());
  }
  void Swing(AnimatorController& body, std::function<void()> fired) const override {
    body.LoudSpeakerBack(std::move(fired));
  }
};

class FengHouMaiChongSkill : public FengHouPaoSkill {
 public:
  using FengHouPaoSkill::FengHouPaoSkill;

  void Cut() override {
    // Read before the base's Cut, which may let go of the device. The view is set free only if
    // there was one.
    const bool held = Holds();
    FengHouPaoSkill::Cut();
    if (held) AimFreely();
  }

 private:
  void ShowBanner() const override {}
  // He stands until it is over, and turns slowly.
  void Fire() override {
    // Fire comes when 0.44 seconds of the wind-up are over. If WindUp were 2 and KeepTime 3, the
    // effect would get 1.56 seconds of wind-up and the skill would end 4.56 seconds after this
    // call.
    constexpr float Raised = 0.44f, Left = InkstrikeController::WindUp - Raised;  // seconds
    device->Get<InkstrikeController>()->BeginEffect(Left);
    device->SetParent(pcm->Object());  // turns with him
    pcm->PlayerInfo->locks.Add(hold, Locks::Stand);
    if (pcm->PlayerInfo->IsMain() && FightingUI::Instance) FightingUI::Instance->SetMaiChongSec();
    After(hold, Left + Data.KeepTime, [this] {
      DoSkillEnd();
      AimFreely();
    });
  }
  void AimFreely() const {
    // Called both at the normal end and from Cut, so that the slow turning set in Fire doesn't
    // outlast the beam.
    if (pcm->PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->GetXYSec();
  }
};

const BaseSkill::Is<FengHouMaiChongSkill> pulse("FengHouMaiChongSkill");
const BaseSkill::Is<FengHouPaoSkill> cannon("FengHouPaoSkill");
const BaseSkill::Is<LoudSpeakerBackSkill> speaker("LoudSpeakerBackSkill");

}  // namespace
