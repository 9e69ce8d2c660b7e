/*
 * Lets keys do the work of the fight screen's buttons: the fire key presses and releases the same
 * button a thumb would, and 1 to 3 choose a voice line. OnStarted also puts FightMouse on the
 * object. Each frame the buttons are arranged once a mouse exists, then fire, voice lines and help
 * have their turn, and the developers' keys come last. Help waits for the arranging, because
 * without a mouse there is nothing to explain.
 */
#include "fight/hud/FightKeys.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/device/device.h"
#include "engine/scene/tween.h"
#include "engine/store/store.h"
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
#include "fight/hud/FlyUIController.h"
#include "ui/GameKeys.h"
#include "ui/TouchWidgets.h"

namespace {

// Needs a main player; OnFrame asks for one before it runs an entry of the table.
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
    {Keys::F1 + 9,  // F10
     [] {
       if (FlyUIController::Instance) FlyUIController::Instance->FlyCD = 0;
     }},
    {Keys::F1 + 11,  // F12
     [] {
       if (FlyUIController::Instance) ++FlyUIController::Instance->flyCount;
     }},
    {'t', [] { Fight::Now()->referee->Bite(*GameCache::MainPlayer(), 0, 0, 10); }},
    {'l', [] { FightBaseUI::BInstance->FinishFight(); }},
};

// What has no button that would name its key.
std::string Help() {
  std::string help;
  for (const KeyAct act : {KeyAct::Walk, KeyAct::Fire, KeyAct::Throw, KeyAct::Pointer}) {
    const GameKey& key = GameKey::Of(act);
    help += Format("{}{} {}", help.empty() ? "" : "\n", key.names, key.does);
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
  ShowHelp();
  if (!Debuger::EnableLog || !GameCache::MainPlayer() || !ScenesManager::IsGameRun()) return;
  for (const auto& [key, act] : ForDevelopers)
    if (Keys::WentDown(key)) act();
}

void FightKeys::Arrange() {
  arranged = true;
  UIWrapper& panel = *screen->Window();
  // Alpha takes the picture away but leaves the object active; MayFire refuses a fire button that
  // is inactive.
  screen->UIFight->Object().GetOrAdd<Group>()->SetAlpha(0);
  for (const auto& [button, holder, right] : Row) {
    // With an empty holder the button itself takes both place and size: JumpButton goes to (-52,
    // 84) at 0.78. Otherwise the holder is placed and the button inside it is scaled, so the size
    // survives when the holder's own scale is reset.
    const Ref<UIWrapper> around = panel[*holder ? holder : button];
    around->Object().GetRect()->SetAnchoredPosition({right, RowHeight});
    (*holder ? (*around)[button] : around)->Object().SetLocalScale(RowSize);
  }
  screen->ChangetFightSet();  // what the player has put elsewhere stays there
}

// From when he can use it.
void FightKeys::ShowHelp() {
  constexpr double Lasts = 25;
  const Ref<Fight> fight = Fight::Now();
  if (helped || !arranged || !ScenesManager::IsGameRun() || !fight || fight->isInGuiderTime) return;
  // Set once the fight really runs, so earlier frames try again. Watched fights and lessons return
  // before the count and don't use up one of the six.
  helped = true;
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.isWatchBattleStyle) return;
  if (room.MFightStyle() == FightStyle::新手引导) return;  // she tells them one by one
  constexpr const char* Told = "FightKeysTold";
  constexpr int Enough = 6;  // fights
  const int told = Store::GetInt(Told);
  // The stored count is 0 in the first fight and 5 in the sixth, which still shows the help; at 6
  // it stays away.
  if (told >= Enough) return;
  Store::Set(Told, told + 1);
  UIWrapper& help = *(*screen->Window())["Help"];
  help["Text"]->SetText(Help());
  help.Show();
  Tween::FadeGroup(help.Object(), 0, 1).Delay(Lasts);
}

void FightKeys::Talk() {
  const Ref<FightingUIVoiceChatOp> lines = FightingUIVoiceChatOp::Instance;
  // While the player writes, a digit belongs to his text.
  if (!lines || !lines->Object().Active() || Keys::Writing()) return;
  for (int i = 0; i < 3; ++i)
    if (Keys::WentDown('1' + i)) lines->Choose(static_cast<size_t>(i));
}

// While nothing lies over the button.
bool FightKeys::MayFire() const {
  const SceneObject& button = screen->normalButton->Object();
  if (!button.Active() || !GameCache::MainPlayer()) return false;
  if (GameCache::MainPlayer()->PlayerInfo->Hp->IsDie()) return false;
  // Asks what a touch on the button's pixel would hit. A window on top gives a node outside this
  // screen, and then the key must not fire through it.
  const Ref<SceneObject> touched = Pointers::NodeAt(Pointers::PixelOf(button));
  return touched && touched->IsBelow(Object());
}

// Not with a finger of its own. What else lets go of the button, a mouse on the right side or a lesson that hides it
// for a moment, doesn't end his fire.
void FightKeys::HoldFire() {
  LongPress& button = *screen->normalButton;
  const bool wanted = GameKey::Held(KeyAct::Fire) && MayFire();
  // Held is asked anew each frame, so a button that something else released is pressed again while
  // the key stays down. The release depends on fires, the last frame's wish: without it, a thumb's
  // own press would be ended in the next frame.
  if (wanted && !button.Held()) button.OnPointerDown();
  if (!wanted && fires) button.OnPointerUp();
  fires = wanted;
}
