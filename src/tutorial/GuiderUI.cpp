#include "tutorial/GuiderUI.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "engine/device/device.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightingUI.h"
#include "tutorial/Courses.h"
#include "tutorial/NewGuiderUI.h"
#include "ui/WenziEffect.h"

namespace {

const RegisterComponent<GuiderUIMono> view;
const RegisterComponent<LessonMode> mode;

// How a control is used, by thumb and by keys.
struct Control {
  std::string_view name;
  Ref<UIWrapper> FightBaseUI::* node;
  const char *touch, *keys;
};
const Control Controls[] = {
    {"RightJoyImage", &FightBaseUI::UIRightJoy, "在右边滑动来瞄准", "移动鼠标来瞄准"},
    {"LeftJoy2", &FightBaseUI::UILeftJoy1, "推动左边的摇杆来走路", "用 W A S D 走路"},
    {"FightButton", &FightBaseUI::UIFight, "请长按", "按住鼠标左键"},
    {"ChangeButton", &FightBaseUI::UIChange, "请点击", "按 Shift 键"},
    {"JumpButton", &FightBaseUI::UIJump, "点击来跳跃", "按空格键跳跃"},
    {"BombButton", &FightBaseUI::UIBomb, "点击来扔手雷", "按 Q 键扔手雷"},
    {"SkillButton", &FightBaseUI::UISkill, "点击放出大招", "按 E 键放出大招"},
};

}  // namespace

void LessonMode::Begin() {
  if (const GuiderUI::Course course = Courses::Find(lesson)) GuiderUI::Show(course);
}

void GuiderUI::Show(Course course) {
  Open("guiderui", [course](GuiderUI& window) { window.course = course; }, {.once = true}, [] { NewGuiderUI::Leave(); });
}

void GuiderUI::OnStarted() {
  constexpr int Music = 60035;
  AudioManager::ChangeMusic(Music, true);
  for (const Ref<UIWrapper>& part : {View->TaskUI, View->ChooseUI, View->FingerUI}) part->Hide();
  View->Rewards->SetActive(false);
  View->Exit->BindClick([] { NewGuiderUI::Leave(); });
  lesson = Object().Add<Lesson>();
  Run(Teach());
}

Routine GuiderUI::Teach() {
  co_await Until([] { return FightingUI::Instance && GameCache::MainPlayer(); });
  co_await course(this);
  NewGuiderUI::Leave();
}

Routine GuiderUI::Ask(std::string words) {
  constexpr float Appears = 0.3f;
  FightingUI::Instance->ReleaseSticks();
  View->TaskUI->Hide();
  View->FingerUI->Hide();
  View->Msg->Set(words);
  View->ChooseUI->Show();
  Tween::Scale(View->ChooseUI->Object(), 1, Appears).From(0.0f).Ease(OutBack);
  const auto said = std::make_shared<bool>(false);
  View->Next->BindClick([said] { *said = true; });
  co_await Until([said] { return *said; });
  View->ChooseUI->Hide();
  View->Rewards->SetActive(false);
}

void GuiderUI::BringIn(std::string_view control) {
  const auto row = std::ranges::find(Controls, control, &Control::name);
  if (row == std::end(Controls)) return;
  if (!std::ranges::count(known, control)) known.emplace_back(control);
  ShowControls();
  View->FingerInfo->Set(Mouse::Exists() ? row->keys : row->touch);
  View->FingerUI->Show();
  lesson->Pulse(View->FingerUI);
}

// Those that he knows. A super jump brings all of them back.
void GuiderUI::ShowControls() {
  FightingUI& screen = *FightingUI::Instance;
  screen.HideAllUI();
  for (const Control& control : Controls)
    if (std::ranges::count(known, control.name)) (screen.*control.node)->Show();
  screen.UICross->Show();
}

void GuiderUI::ShowTask(const std::string& name, const std::string& words) {
  View->Name->Set(name);
  View->Desc->Set(words);
  View->TaskUI->SetShow(!words.empty());
}

// Big words, and a moment to enjoy them.
Routine GuiderUI::Finish(std::string words) {
  constexpr int Size = 90, Height = 40;
  co_await Seconds(0.6);
  lesson->EndStep();
  View->TaskUI->Hide();
  View->FingerUI->Hide();
  FightingUI::Instance->ReleaseSticks();
  WenziEffect::Show(words, Size, Height);
  co_await Seconds(1.7);
}
