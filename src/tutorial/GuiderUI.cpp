/*
 * Runs a lesson over the fight's screen. Show and Accompany open the window with a course, and
 * Teach starts that once the fight's screen and the player are there, handing it this window,
 * whose other methods show talk, pictures, hints and goals. `known` gathers the controls brought
 * in so far, and ShowControls hides everything but these. A guest leaves music and skipping alone
 * and only closes itself at the end, while otherwise the end leaves the lesson.
 */
#include "tutorial/GuiderUI.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightJoy.h"
#include "fight/hud/FightMenuUI.h"
#include "fight/hud/FightingUI.h"
#include "net/ServerAPI.h"
#include "tutorial/Courses.h"
#include "ui/AudioManager.h"
#include "ui/CharacterModel.h"
#include "ui/GameKeys.h"
#include "ui/NewGuiderUI.h"
#include "ui/RTTManager.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIService.h"
#include "ui/WenziEffect.h"

namespace {

const RegisterComponent<GuiderUIMono> view;
const RegisterComponent<LessonMode> mode;

// How a control is used, by thumb and by keys.
struct Control {
  std::string_view name;
  // A pointer to a member, since the table is built before there is a screen to take the node
  // from.
  Ref<UIWrapper> FightBaseUI::* node;
  const char *touch, *keys;
  int operation;           // by which the fight tells that he used it (GameDelegateMgr); 0: it doesn't
  bool byKeysToo = false;  // it shows something to those, too
};
// The names in braces are for GameKey::Tell, through which ShowHint passes the words for keys.
// Where the operation is 0, BringIn starts no EndHint, and the hint stays until something else
// takes it away.
const Control Controls[] = {
    {"RightJoyImage", &FightBaseUI::UIRightJoy, "在右边滑动来瞄准", "移动鼠标来瞄准", 0},
    {"LeftJoy2", &FightBaseUI::UILeftJoy1, "推动左边的摇杆来走路", "用 {Walk} 走路", 1},
    {"FightButton", &FightBaseUI::UIFight, "请长按", "按住鼠标{Fire}", 4},
    {"ChangeButton", &FightBaseUI::UIChange, "请点击", "按 {Form} 键", 6, true},
    {"JumpButton", &FightBaseUI::UIJump, "点击来跳跃", "按{Jump}键跳跃", 5, true},
    {"BombButton", &FightBaseUI::UIBomb, "点击来扔手雷", "按 {Throw} 键扔手雷", 3, true},
    {"SkillButton", &FightBaseUI::UISkill, "点击放出大招", "按 {Ultimate} 键放出大招", 0, true},
};

void AskToSkip() { GuiderChoose::Show("要跳过这次教学吗？", {}, "继续学", "跳过"); }

// There are two left sticks, and the player chose one.
Ref<UIWrapper> NodeOf(const Control& control) {
  const FightingUI& screen = *FightingUI::Instance;
  const bool isOther =
      control.node == &FightBaseUI::UILeftJoy1 && screen.FightLeftJoy->Object().IsBelow(screen.UILeftJoy2->Object());
  return isOther ? screen.UILeftJoy2 : screen.*control.node;
}

}  // namespace

void GuiderChoose::Show(const std::string& msg, std::function<void()> nextStep, const std::string& nextStr,
                        const std::string& exitStr) {
  // Warn takes the answer that leaves before the one that goes on, the other way round than here.
  TishiSelectUI::Warn(msg, NewGuiderUI::Leave, std::move(nextStep), exitStr, nextStr);
}

void LessonMode::InitComplete() {
  // A lesson without a course opens nothing.
  if (const GuiderUI::Course course = Courses::Find(lesson)) GuiderUI::Show(course);
}

void GuiderUI::Show(Course course) {
  Open(
      "guiderui", [course](GuiderUI& window) { window.course = course; }, {.once = true}, [] { NewGuiderUI::Leave(); });
}

void GuiderUI::Accompany(Course course) {
  // Unlike Show, this passes nothing to run on failure, so the fight goes on without the window.
  Open("guiderui", [course](GuiderUI& window) { window.course = course, window.isGuest = true; }, {.once = true});
}

void GuiderUI::OnStarted() {
  constexpr int Music = 60035;
  if (!isGuest) AudioManager::ChangeMusic(Music, true);
  View->Exit->SetShow(!isGuest);
  View->Exit->BindClick(AskToSkip);
  // Outlives this window unless OnDestroyed clears it.
  if (!isGuest) FightMenuUI::skipLesson = AskToSkip;
  lesson = Object().Add<Lesson>();
  Run(Teach());
}

void GuiderUI::OnDestroyed() {
  if (!isGuest) FightMenuUI::skipLesson = {};
  // Tied to the window's end and not to the course's, so a course broken off sends it too.
  if (course == Courses::FirstFight) ServerAPI::SendGuideStep(GuideStep::结束操作引导);
  UISingletonMono::OnDestroyed();
  Debuger::Log("關閉 GuiderUI");
}

Routine GuiderUI::Teach() {
  co_await Until([] { return FightingUI::Instance && GameCache::MainPlayer(); });
  RTTManager::ShowHead(View->Face, Courses::Instructor());
  FightingUI::Instance->controlsBack.Add(*this, [this] {
    // Before the first control is brought in, ShowControls would leave him almost nothing, so the
    // screen stays as it is.
    if (!known.empty()) ShowControls();
  });
  co_await course(this);
  isGuest ? Close() : NewGuiderUI::Leave();
}

Routine GuiderUI::ShowChooseUI(std::string words, double longest) {
  // Let go first, so that he doesn't walk on behind the panel.
  FightingUI::Instance->ReleaseSticks();
  View->TaskUI->Hide();
  HideHint();
  View->Msg->Set(words);
  co_await Shows(View->ChooseUI->Object(), View->Next, longest);
  View->Present->SetActive(false);
}

Routine GuiderUI::ShowGuiderPic(std::string picture) {
  View->Picture->SetSprite(UIService::GetUISprite(picture));
  co_await Shows(View->GuiderPic, View->NextBtn);
}

// Until he presses the button that goes on.
Routine GuiderUI::Shows(Ref<SceneObject> panel, Ref<UIWrapper> next, double longest) {
  constexpr float Appears = 0.3f;
  panel->SetActive(true);
  Tween::Scale(panel, 1, Appears).From(0.0f).Ease(OutBack);
  // Shared, because the button keeps its handler after this routine has ended.
  const auto seen = std::make_shared<bool>(false);
  next->BindClick([seen] { *seen = true; });
  // Also ends when somebody else hides the panel, as EndHint does with the picture. `end` is
  // worked out once, when the wait begins.
  co_await Until([=, end = Time::Now() + longest] { return *seen || !panel->Active() || Time::Now() > end; });
  panel->SetActive(false);
}

Ref<SceneObject> GuiderUI::BringIn(std::string_view control) {
  const auto row = std::ranges::find(Controls, control, &Control::name);
  if (row == std::end(Controls)) return {};
  // Entered once, though a control may be brought in again for a new hint.
  if (!std::ranges::count(known, control)) known.emplace_back(control);
  ShowControls();
  const Ref<SceneObject> stick = FightingUI::Instance->FightLeftJoy->JoyBackObject;
  const Ref<SceneObject> node = row->node == &FightBaseUI::UILeftJoy1 && stick ? stick : NodeOf(*row)->Object();
  // With a mouse the hand points only at controls marked `byKeysToo`; for the sticks and the fire
  // button there are just words.
  ShowHint(row->byKeysToo || !Mouse::Exists() ? node : nullptr, row->touch, row->keys);
  // Must follow ShowHint, which stops whatever `hint` holds.
  if (row->operation) hint = Run(EndHint(row->operation));
  return node;
}

// Who has done it for a second needs neither a word that covers what he does nor a picture of it, which takes his
// mouse.
Routine GuiderUI::EndHint(int operation) {
  co_await lesson->Does(operation);
  co_await Seconds(1);
  HideHint();
  View->GuiderPic->SetActive(false);
}

void GuiderUI::ShowHint(Ref<SceneObject> control, const char* touch, const char* keys) {
  // An EndHint still waiting for an earlier control would otherwise take this hint away.
  hint.Stop();
  HideHint();
  shown = control;
  View->FingerInfo->Set(Mouse::Exists() ? GameKey::Tell(keys) : touch);
  View->FingerUI->Show();
  // The pulse that was stopped may have left it anywhere up to 1.12.
  View->FingerUI->Object().SetLocalScale(1);
  Tween::Scale(View->FingerUI->Object(), 1.12f, 0.5f).Loops(-1, Loop::BackAndForth);
}

// Leaves the routine in `hint` alone: EndHint itself calls this and still has the picture to hide.
void GuiderUI::HideHint() {
  Tween::KillAll(View->FingerUI->Object());
  View->FingerUI->Hide();
  View->Hand->SetActive(false);
  shown = nullptr;
}

// Below a button stands the name of its key, so the hand comes from above where there is room.
void GuiderUI::OnLateFrame() {
  View->Hand->SetActive(shown && shown->Active());
  if (!shown) return;
  View->Hand->SetPosition(shown->Position());
  // Read after the hand was moved, so it tells where the control lies: below the middle, the hand
  // is turned upside down.
  const bool fromAbove = Mouse::Exists() && View->Hand->LocalPosition().y < 0;
  View->Hand->SetLocalScale({1, fromAbove ? -1 : 1, 1});
}

// Those that he knows. A super jump brings all of them back.
void GuiderUI::ShowControls() {
  FightingUI& screen = *FightingUI::Instance;
  screen.HideAllUI();
  for (const Control& control : Controls)
    if (std::ranges::count(known, control.name)) NodeOf(control)->Show();
  if (screen.UIFight->IsShow()) screen.UIRightJoy->Show();  // its touches are the fire button's
  screen.UICross->Show();
}

void GuiderUI::ChangeTaskUI(const std::string& name, const std::string& words, const std::string& count) {
  View->Name->Set(name);
  View->Desc->Set(words);
  View->Infor->Set(count);
  // Empty words take the panel away.
  View->TaskUI->SetShow(!words.empty());
}

// Big words, and a moment to enjoy them.
Routine GuiderUI::ShowGoalFinish(std::string words) {
  constexpr int Size = 90, Height = 40;
  co_await Seconds(0.6);
  lesson->EndStep();
  View->TaskUI->Hide();
  HideHint();
  FightingUI::Instance->ReleaseSticks();
  FightingUI::Instance->MoveToOut();  // until the next task
  WenziEffect::Show(words, Size, Height);
  // With the 0.6 seconds above, a course that waits for this goes on after 2.9.
  co_await Seconds(2.3);
}
