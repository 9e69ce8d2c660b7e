/*
 * Turns a press and a release into start and end messages, and gives the body callbacks for what
 * its moves lead to. Roll and EndRoll switch the painting under the fighter on and off and pass on
 * the message with the matching state, while FlingInk throws the ink. Messages in between carry
 * the ink level, which FollowInk puts into the fighter's info.
 */
#include "fight/skills/BrushSkill.h"

#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"

static const BaseSkill::Is<BrushSkill> registered("BrushSkill");

void BrushSkill::UserSkillStart() {
  if (!IsCanDoSkill() || Throws()) return;
  ChangeToPerson();
  if (IsEnoughInk(true)) DoAction(Message(SkillState::开始));
}

void BrushSkill::UserSkillEnd() { DoAction(Message(SkillState::结束)); }

// Who runs the fighter begins and ends; the body decides whether that is a roll or a fling. The others are told which.
void BrushSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  AnimatorController& body = *pcm->AnimatorController;
  using Step = void (BrushSkill::*)(const std::shared_ptr<SkillMessage>&);
  // The callback keeps the message that began the move, and tests its reference to the skill
  // first, since the move may call back when the skill is gone.
  const auto later = [&](Step step) {
    return [self = Ref(this), message, step] {
      if (self) (self.Get()->*step)(message);
    };
  };
  switch (message->CSkillState) {
    case SkillState::开始:
      body.BrushFire(later(&BrushSkill::Roll), later(&BrushSkill::EndRoll));
      break;
    case SkillState::释放:
      // A fling has no rolling part, so the first move gets no callback for Roll and the second
      // one, begun right after it, brings the ink.
      body.BrushFire({}, later(&BrushSkill::EndRoll));
      body.BrushFireEnd(later(&BrushSkill::FlingInk), {});
      break;
    case SkillState::持续:
      FollowInk(message->SkillPargam);
      break;
    default:
      body.BrushFireEnd(pcm->PlayerInfo->RunsHere() ? later(&BrushSkill::FlingInk) : AnimatorController::CallBack(),
                        later(&BrushSkill::EndRoll));
  }
  BaseSkill::DoAction(message);
}

void BrushSkill::Roll(const std::shared_ptr<SkillMessage>& message) {
  AddTempToSend(message, SkillState::开始);
  pcm->playerCharatorController->BeginBrushMoving();
}

void BrushSkill::EndRoll(const std::shared_ptr<SkillMessage>& message) {
  AddTempToSend(message, SkillState::结束);
  pcm->playerCharatorController->EndBrushMoving();
  Straighten();
}

void BrushSkill::FlingInk(const std::shared_ptr<SkillMessage>& message) { Fling(message); }

// A fighter of another client paints its own strokes while it has ink.
void BrushSkill::FollowInk(float hundredths) {
  constexpr float Dry = 3;
  PlayerInfo& info = *pcm->PlayerInfo;
  // A level of 250 gives 2.5 ink and an inkTime of 0. Zero or less gives no ink and an inkTime of
  // 3.
  info.inkTime = hundredths > 0 ? 0 : Dry;
  info.Ink.Cur = std::max(0.0f, hundredths / 100);
}

void BrushSkill::Cut() {
  pcm->AnimatorController->ResetBrush();
  pcm->playerCharatorController->EndBrushMoving();
  Straighten();
}
