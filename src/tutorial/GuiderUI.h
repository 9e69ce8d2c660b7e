// The instructor's window: what she says, what there is to do, and how. A lesson is a routine that talks through it:
//
//   Routine Walk(Ref<GuiderUI> ui) {
//     co_await ui->ShowChooseUI("现在活动活动腿脚。");
//     ui->BringIn("LeftJoy2");
//     ui->ChangeTaskUI("迈出第一步", "走到漩涡那里去");
//     co_await ui->lesson->Enters("Landing");
//     co_await ui->ShowGoalFinish();
//   }
//
// Whoever knows all that can leave at any time.
#pragma once

#include "fight/flow/IMode.h"
#include "tutorial/Lesson.h"
#include "ui/UILogic.h"

class Text;

class GuiderUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> TaskUI, ChooseUI, FingerUI, Next, Exit;
  Ref<Text> Name, Desc, Infor, Msg, FingerInfo;  // Infor: how many of how many
  Ref<UIWrapper> Face, Picture;                  // the instructor's; of what he learns
  Ref<SceneObject> GuiderPic;                    // that one's panel, with the button that ends it
  Ref<UIWrapper> NextBtn;
  Ref<SceneObject> Present, Rewards;  // what waits for him in the mailbox
  Ref<SceneObject> Hand;              // on a control
  FIELDS_AFTER(UIMonoBase, TaskUI, ChooseUI, FingerUI, Next, Exit, Name, Desc, Infor, Msg, FingerInfo, Face, Picture,
               GuiderPic, NextBtn, Present, Rewards, Hand)
};

// The question whether to go on with a lesson, which it leaves otherwise.
class GuiderChoose {
 public:
  static void Show(const std::string& msg, std::function<void()> nextStep, const std::string& nextStr,
                   const std::string& exitStr);
};

class GuiderUI : public UISingletonMono<GuiderUI, GuiderUIMono> {
 public:
  using Course = Routine (*)(Ref<GuiderUI>);
  static void Show(Course course);
  static void Accompany(Course course);  // a fight that goes on when the window ends
  void OnStarted() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

  Ref<Lesson> lesson;  // what the player has to do; its hints end with each task
  // She says that; nothing else is to be done until he goes on, or for so many seconds.
  Routine ShowChooseUI(std::string words, double longest = Endless);
  Routine ShowGuiderPic(std::string picture);  // until he has seen it
  void ChangeTaskUI(const std::string& name, const std::string& words, const std::string& count = {});
  // Of the fight's screen, with a word on how it is used. Gives the place that a thumb takes.
  Ref<SceneObject> BringIn(std::string_view control);
  // By thumb, and by keys. A hand points at the control, unless there is none.
  void ShowHint(Ref<SceneObject> control, const char* touch, const char* keys);
  void HideHint();
  void KeepHint() { hint.Stop(); }  // until it is hidden, whatever he does
  Routine ShowGoalFinish(std::string words = "目标完成");

 private:
  Routine Teach();
  static constexpr double Endless = 1e9;
  static Routine Shows(Ref<SceneObject> panel, Ref<UIWrapper> next, double longest = Endless);
  Routine EndHint(int operation);
  void ShowControls();
  std::vector<std::string> known;  // controls that were brought in
  Course course = nullptr;
  bool isGuest = false;
  Ref<SceneObject> shown;  // the hand is on it
  Running hint;            // until he has done what it says
};

// On a lesson's map: which one it is for.
class LessonMode : public IMode {
 public:
  std::string lesson;
  FIELDS(lesson)
  void InitComplete() override;
};
