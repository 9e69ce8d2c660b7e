/*
 * Repeats a brush move whose callback flings ink: a press or another client's message enters
 * DoAction, which sends an end to End and the rest to Begin. Where the fighter runs, isStop and
 * the ink decide in Swing when an end message is made. Elsewhere SwingCopy spends toldSwings and
 * looks at the last message to see whether the end has been told.
 */
#include "fight/skills/BrushPenSkill.h"

#include "engine/base/clock.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BrushController.h"
#include "fight/model/AnimatorController.h"
#include "figures/HairController.h"

static const BaseSkill::Is<BrushPenSkill> registered("BrushPenSkill");

void BrushPenSkill::UserSkillStart() {
  constexpr float UsualPause = 0.35f;
  if (!IsCanDoSkill() || Throws()) return;
  ChangeToPerson();
  // A row without a positive CSkillCDTime gets 0.35 seconds: after a start at 10.0 a press at 10.3
  // is dropped and one at 10.4 passes. The change to a person comes before this test, so even a
  // dropped press causes it.
  if (Time::Now() - lastFireTime < (Data.CSkillCDTime > 0 ? Data.CSkillCDTime : UsualPause)) return;
  lastFireTime = Time::Now();
  isStop = false;
  pcm->AnimatorController->ResetBrushPen();
  if (IsEnoughInk(true)) DoAction(Message(SkillState::开始));
}

void BrushPenSkill::UserSkillEnd() { isStop = true; }

void BrushPenSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  last = message;
  message->CSkillState == SkillState::结束 ? End(message) : Begin(message);
  BaseSkill::DoAction(message);
}

void BrushPenSkill::Begin(const std::shared_ptr<SkillMessage>& message) {
  AnimatorController& body = *pcm->AnimatorController;
  const bool runsHere = pcm->PlayerInfo->RunsHere(), begins = message->CSkillState == SkillState::开始;
  if (begins || !runsHere) ShowStroke();  // others may hear of the first swing only
  if (!begins && !runsHere) ++toldSwings;
  if (runsHere) body.ResetBrushPen();
  MoveHair(true);
  body.BrushPenFire([self = Ref(this), message, runsHere, begins] {
    if (!self) return;
    if (runsHere)
      self->Swing(message);
    else if (!begins)
      self->SwingCopy(message);
  });
}

void BrushPenSkill::Swing(const std::shared_ptr<SkillMessage>& message) {
  if (!Fling(message)) return Stop();
  // To go on costs as much again.
  if (isStop || !IsEnoughCostInk()) WaitStop();
}

// If two swings were told, toldSwings is 2 and two callbacks fling before it is back at 0. Once
// the end is the last message, this swing's own message is turned into an end and becomes last in
// its place.
void BrushPenSkill::SwingCopy(const std::shared_ptr<SkillMessage>& message) {
  if (toldSwings > 0) {  // the move goes on until its end is told
    --toldSwings;
    Fling(message);
  }
  if (last->CSkillState != SkillState::结束) return;
  message->CSkillState = SkillState::结束;
  DoAction(message);
}

void BrushPenSkill::WaitStop() {
  // isStop is read again when the time is up, because a new press that was accepted in between has
  // cleared it and the stroke must go on.
  After(bound, 0.1, [this] {
    if (isStop) Stop();
  });
}

void BrushPenSkill::MoveHair(bool swings) const {
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetBiShuaFire(swings);
}

void BrushPenSkill::End(const std::shared_ptr<SkillMessage>& message) {
  MoveHair(false);
  pcm->AnimatorController->BrushPenFireEnd([self = Ref(this), message] {
    if (!self) return;
    self->AddTempToSend(message, SkillState::结束);
    self->Straighten();
  });
  After(bound, 0.2, [this, message] {
    // The message pointer serves as the mark of this end. DoAction replaces last at each step, so
    // the stroke of a newer swing isn't hidden by an older end.
    if (last != message) return;  // it swings again
    if (QiangKouEffect) QiangKouEffect->SetActive(false);
    AddTempToSend(message, SkillState::结束);
  });
}

void BrushPenSkill::ShowStroke() {
  if (!QiangKouEffect)
    QiangKouEffect =
        pcm->playerCharatorController->QiangKouEffectParentNull(Data.SkillEffect1, pcm->PlayerInfo->SelfTrueColor());
  if (!QiangKouEffect) return;
  QiangKouEffect->SetActive(true);
  if (const auto tip = QiangKouEffect->Get<BrushPenController>()) tip->Init(*pcm);
}

void BrushPenSkill::Cut() {
  isStop = true;
  MoveHair(false);
  pcm->AnimatorController->ResetBrushPen();
  if (QiangKouEffect) QiangKouEffect->SetActive(false);
  Straighten();
}
