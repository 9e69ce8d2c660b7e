#include "fight/hud/FightKeys.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightJoy.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/FightingUIVoiceChatOp.h"
#include "fight/hud/FlyUIController.h"
#include "ui/TouchWidgets.h"

namespace {

constexpr int FirstFinger = 21;
constexpr int Space = 32, Shift = 1073742049, Alt = 1073742050, FireKey = 'f', MapKey = 'm';
constexpr int F1 = 1073741882, F2 = F1 + 1, F3 = F1 + 2;
constexpr float DegreesAStep = 0.2f;  // at full sensitivity
constexpr float HelpSeconds = 25;

struct ButtonKey {
  int key;
  Ref<UIWrapper> FightBaseUI::* button;
  const char* part;  // of it that takes touches; empty: the button itself
};
constexpr ButtonKey Buttons[] = {{Space, &FightBaseUI::UIJump, ""},
                                 {Shift, &FightBaseUI::UIChange, ""},
                                 {'q', &FightBaseUI::UIBomb, ""},
                                 {Mouse::Right, &FightBaseUI::UIBomb, ""},
                                 {'e', &FightBaseUI::UISkill, "EngSkillBtn"},
                                 {MapKey, &FightBaseUI::UIMiniMap, "FlyEmpty/FlyButton"}};

PlayerInfo& Own() { return *GameCache::MainPlayer()->PlayerInfo; }

// What would take long to come by.
constexpr struct {
  int key;
  void (*act)();
} ForDevelopers[] = {
    {F1, [] { Own().Energy.Add(Own().Energy.Max); }},
    {F2, [] { Own().Ink.Add(Own().Ink.Max); }},
    {F3,
     [] {
       if (FightingUI::Instance) FightingUI::Instance->SetReliveChange(FightingUI::Instance->ReliveChange() + 1);
     }},
    {'t', [] { Fight::Now()->referee->Bite(*GameCache::MainPlayer(), 0, 0, 10); }},
    {'l', [] { FightBaseUI::BInstance->FinishFight(); }},
};

}  // namespace

void FightKeys::OnStarted() { screen = Get<FightBaseUI>(); }
void FightKeys::OnDisabled() { Mouse::Capture(false); }

std::optional<Vec2> FightKeys::PlaceOf(const SceneObject& node) const {
  if (!node.Active()) return {};
  const Vec2 place = Pointers::PixelOf(node);
  if (place.x > static_cast<float>(Screen::Width())) return {};  // it waits out there for the start
  const Ref<SceneObject> touched = Pointers::NodeAt(place);
  return touched && touched->IsBelow(Object()) ? std::optional(place) : std::nullopt;
}

void FightKeys::OnFrame() {
  Look();
  if (const Ref<FlyUIController> map = FlyUIController::Instance; map && map->IsOpenMiniMap() && Keys::WentDown(MapKey))
    map->CloseMiniMap();
  HoldButtons();
  HoldFire();
  Talk();
  if (!Debuger::EnableLog || !GameCache::MainPlayer() || !ScenesManager::IsRunning()) return;
  for (const auto& [key, act] : ForDevelopers)
    if (Keys::WentDown(key)) act();
}

// While no window and no map lies over the side that turns the fighter.
void FightKeys::Look() {
  SceneObject& side = screen->UIRightJoy->Object();
  if (!side.Active() && !Keys::Held(Alt)) {
    // He is down or flies, and may still shoot: the mouse stays, or a click could land in another window.
    const Ref<SceneObject> over = Pointers::NodeAt(Vec2(Screen::Width(), Screen::Height()) / 2.0f);
    if (!over || over->IsBelow(Object())) return void(Mouse::TakeSteps());
  }
  const std::optional<Vec2> place = Mouse::Exists() && !Keys::Held(Alt) ? PlaceOf(side) : std::nullopt;
  const bool free = place && Pointers::NodeAt(*place).Get() == &side;
  Mouse::Capture(free);
  if (!free) return;
  if (!arranged) Arrange();
  // As slowly as a thumb while he charges.
  const FightRightJoy& aim = *screen->FightRightJoy;
  screen->Turn(Mouse::TakeSteps() * Vec2(aim.SelectSensitivity_x, aim.SelectSensitivity_y) * DegreesAStep);
}

void FightKeys::Arrange() {
  arranged = true;
  UIWrapper& panel = *screen->Window();
  for (const Ref<UIWrapper>& thumb : {screen->UILeftJoy1, screen->UILeftJoy2, screen->UIFight})
    thumb->Object().GetOrAdd<Group>()->SetAlpha(0);
  const std::pair<const char*, float> row[] = {
      {"ChangeEmpty", -304.0f}, {"BombEmpty", -220.0f}, {"EngSkill", -136.0f}, {"JumpButton", -52.0f}};
  for (const auto& [name, right] : row) {
    const Ref<UIWrapper> button = panel[name];
    button->Object().GetRect()->SetAnchoredPosition({right, 62});
    button->Object().SetLocalScale(0.78f);
  }
  panel["Keys"]->Show();
  // Not every fight has them.
  for (const auto& [key, button] :
       {std::pair("Keys/Map", "MiniMap/FlyEmpty/FlyButton"), {"Keys/Talk", "FightVoiceChatOp"}})
    if (const Ref<SceneObject> node = Object().Find(button)) panel[key]->SetShow(node->Active());
  Tween::FadeGroup(panel["Keys/Help"]->Object(), 0, 1).Delay(HelpSeconds);
}

void FightKeys::HoldButtons() {
  int finger = FirstFinger;
  for (const auto& [key, button, part] : Buttons) {
    const Ref<UIWrapper> node = (*screen).*button;
    if (Keys::WentDown(key))
      if (const auto place = PlaceOf(*part ? (*node)[part]->Object() : node->Object())) Pointers::Down(finger, *place);
    if (Keys::WentUp(key)) Pointers::Up(finger);
    ++finger;
  }
}

void FightKeys::Talk() {
  const Ref<FightingUIVoiceChatOp> lines = FightingUIVoiceChatOp::Instance;
  for (int i = 0; i < 3; ++i)
    if (Keys::WentDown('1' + i) && lines && lines->Object().Active()) lines->Choose(static_cast<size_t>(i));
}

// Not with a finger of its own: the mouse, too, ends fire when it lets go of the right side.
void FightKeys::HoldFire() {
  LongPress& button = *screen->normalButton;
  const bool wanted = (Keys::Held(FireKey) || Keys::Held(Mouse::Left)) && PlaceOf(button.Object());
  if (wanted && (!fires || Pointers::WentUp())) button.OnPointerDown();
  if (!wanted && fires) button.OnPointerUp();
  fires = wanted;
}
