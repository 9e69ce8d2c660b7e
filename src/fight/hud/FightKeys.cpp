#include "fight/hud/FightKeys.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/device/device.h"
#include "engine/scene/tween.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightMouse.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/FightingUIVoiceChatOp.h"
#include "ui/GameKeys.h"
#include "ui/TouchWidgets.h"

namespace {

PlayerInfo& Own() { return *GameCache::MainPlayer()->PlayerInfo; }

// What would take long to come by.
constexpr struct {
  int key;
  void (*act)();
} ForDevelopers[] = {
    {Keys::F1, [] { Own().Energy.Add(Own().Energy.Max); }},
    {Keys::F2, [] { Own().Ink.Add(Own().Ink.Max); }},
    {Keys::F3,
     [] {
       if (FightingUI::Instance) FightingUI::Instance->SetReliveChange(FightingUI::Instance->ReliveChange() + 1);
     }},
    {'t', [] { Fight::Now()->referee->Bite(*GameCache::MainPlayer(), 0, 0, 10); }},
    {'l', [] { FightBaseUI::BInstance->FinishFight(); }},
};

// What has no button that would name its key.
std::string Help() {
  std::string help;
  for (const KeyAct act : {KeyAct::Walk, KeyAct::Fire, KeyAct::Throw, KeyAct::Pointer}) {
    const GameKey& key = GameKey::Of(act);
    help += Format("{}{} {}", help.empty() ? "" : act == KeyAct::Throw ? "\n" : "　", key.names, key.does);
  }
  return help;
}

}  // namespace

void FightKeys::OnStarted() {
  screen = Get<FightBaseUI>();
  Object().Add<FightMouse>();
}

void FightKeys::OnFrame() {
  if (!arranged && Mouse::Exists()) Arrange();
  HoldFire();
  Talk();
  if (!Debuger::EnableLog || !GameCache::MainPlayer() || !ScenesManager::IsRunning()) return;
  for (const auto& [key, act] : ForDevelopers)
    if (Keys::WentDown(key)) act();
}

void FightKeys::Arrange() {
  constexpr double HelpSeconds = 25;
  arranged = true;
  UIWrapper& panel = *screen->Window();
  screen->UIFight->Object().GetOrAdd<Group>()->SetAlpha(0);
  const std::pair<const char*, float> row[] = {
      {"ChangeEmpty", -304.0f}, {"BombEmpty", -220.0f}, {"EngSkill", -136.0f}, {"JumpButton", -52.0f}};
  for (const auto& [name, right] : row) {
    const Ref<UIWrapper> button = panel[name];
    button->Object().GetRect()->SetAnchoredPosition({right, 62});
    button->Object().SetLocalScale(0.78f);
  }
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::新手引导) return;  // she tells them one by one
  panel["Help/Text"]->SetText(Help());
  panel["Help"]->Show();
  Tween::FadeGroup(panel["Help"]->Object(), 0, 1).Delay(HelpSeconds);
}

void FightKeys::Talk() {
  const Ref<FightingUIVoiceChatOp> lines = FightingUIVoiceChatOp::Instance;
  if (!lines || !lines->Object().Active() || Keys::Writing()) return;
  for (int i = 0; i < 3; ++i)
    if (Keys::WentDown('1' + i)) lines->Choose(static_cast<size_t>(i));
}

// While nothing lies over the button.
bool FightKeys::MayFire() const {
  const SceneObject& button = screen->normalButton->Object();
  if (!button.Active()) return false;
  const Ref<SceneObject> touched = Pointers::NodeAt(Pointers::PixelOf(button));
  return touched && touched->IsBelow(Object());
}

// Not with a finger of its own: the mouse, too, ends fire when it lets go of the right side.
void FightKeys::HoldFire() {
  LongPress& button = *screen->normalButton;
  const bool wanted = GameKey::Held(KeyAct::Fire) && MayFire();
  if (wanted && (!fires || Pointers::WentUp())) button.OnPointerDown();
  if (!wanted && fires) button.OnPointerUp();
  fires = wanted;
}
