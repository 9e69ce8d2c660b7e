/*
 * Runs the settings window: OnStarted reads each stored value into its control and then ties the
 * control to the setter. Order matters there, because the sound switches read the sliders that the
 * table of scales has filled before. Reset moves the controls instead of writing the settings
 * itself, and so relies on the same ties. OnFrame keeps the full-screen switch in step with the
 * window. Opening and closing run through two animations, the second of which hands control on to
 * its callback.
 */
#include "character/SetUI.h"

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "engine/device/device.h"
#include "engine/device/window.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightMenuUI.h"
#include "fight/hud/FightPanelSetUI.h"
#include "fight/hud/FinishUI.h"
#include "net/ZOBRSDKManager.h"
#include "ui/AudioManager.h"
#include "ui/GameKeys.h"
#include "ui/Screens.h"

namespace {

const RegisterComponent<SetUIMono> view;
const RegisterComponent<SetScaleMono> row;
const Screens::Is screen("SetUI", [](int) { SetUI::Show(); });

constexpr float Step = 0.01f;
constexpr int VoicesOn = 1, VoicesOff = 3;

struct Scale {
  Ref<SetScaleMono> SetUIMono::* row;
  float (*get)();
  void (*set)(float);
  float least, afterReset;
};
constexpr Scale Scales[] = {
    {&SetUIMono::Music, AudioManager::MusicVolume, AudioManager::SetMusicVolume, 0, 1},
    {&SetUIMono::Audio, AudioManager::AudioVolume, AudioManager::SetAudioVolume, 0, 1},
    {&SetUIMono::SystemXsec, PrefsService::getXsec, [](float speed) { PrefsService::setXsec(speed); }, 0.02f, 0.2f},
    {&SetUIMono::SystemYsec, PrefsService::getYsec, [](float speed) { PrefsService::setYsec(speed); }, 0.02f, 0.2f},
};

// The slider gets its lower limit and value before these listeners are added, so opening the
// window doesn't write the setting back; read is called by hand for the same reason. A speed of
// 0.2 reads 20.
void Bind(SetScaleMono& row, const Scale& scale) {
  const auto read = [&row](float value) { row.Value->Set(std::to_string(std::lround(value * 100))); };
  row.Slider->min = scale.least;
  row.Slider->Set(scale.get());
  read(row.Slider->value);
  row.Slider->changed.Add(row, read);
  row.Slider->changed.Add(row, scale.set);
  for (const auto& [button, step] : {std::pair(row.Minus, -Step), {row.Add, Step}})
    button->clicked.Add(row, [&row, step] { row.Slider->Set(row.Slider->value + step); });
}

// One of several, which count from 1.
void Bind(const std::vector<Ref<Toggle>>& choices, int chosen, void (*choose)(int)) {
  // Each listener needs its own copy of number, as the loop moves on. A choice that goes off is
  // passed over, or one tap could report two choices.
  for (int number = 1; const Ref<Toggle>& choice : choices) {
    choice->Set(number == chosen);
    choice->changed.Add(*choice, [number, choose](bool on) {
      if (on) choose(number);
    });
    ++number;
  }
}

// Off is silence, and on brings back how loud it was.
void BindSound(Toggle& on, Slider& volume, float& before) {
  constexpr float Half = 0.5f;
  on.Set(volume.value > 0);
  volume.changed.Add(on, [&on](float now) { on.Set(now > 0); });
  on.changed.Add(on, [&volume, &before](bool isOn) {
    // Ends the circle in which slider and switch set each other: nothing is done when they agree.
    // Off at 0.8 keeps 0.8 and sets 0, on brings 0.8 back; if no loudness was kept, it becomes
    // 0.5.
    if (isOn == (volume.value > 0)) return;
    if (!isOn) before = volume.value;
    volume.Set(!isOn ? 0 : before > 0 ? before : Half);
  });
}

void BindTab(Toggle& tab, Ref<UIWrapper> page) {
  // The listener hears only of changes, so the first state is set by hand.
  page->SetShow(tab.on);
  tab.changed.Add(tab, [page](bool on) { page->SetShow(on); });
}

}  // namespace

void SetUI::Show() { Open("set", {}, {.once = true}); }

void SetUI::OnStarted() {
  FinishUI::WindowsClose.Add(*this, [this] { Close(); });
  for (const Scale& scale : Scales) Bind(*((*View).*scale.row), scale);
  BindSound(*View->MusicOn, *View->Music->Slider, oldMusic);
  BindSound(*View->AudioOn, *View->Audio->Slider, oldAudio);
  Bind(View->EffectLevels, PrefsService::GetEffectLevel(), PrefsService::SetEffectLevel);
  // A stored value other than 1 selects the second choice.
  Bind(View->Joys, PrefsService::getSelectJoy() == 1 ? 1 : 2, [](int type) { PrefsService::setSelectJoy(type); });
  View->BattleVoice->Set(PrefsService::GetBattleVoiceLevel() != VoicesOff);
  View->BattleVoice->changed.Add(*this, [](bool on) { PrefsService::SetBattleVoiceLevel(on ? VoicesOn : VoicesOff); });
  BindTab(*View->SystemTab, View->System);
  BindTab(*View->OperationTab, View->Operation);
  View->KeyHelp->SetShow(Mouse::Exists());
  ListKeys();
  View->FullScreen->Set(Window::IsFullScreen());
  View->FullScreen->changed.Add(*this, Window::SetFullScreen);
  View->OlderLobby->SetShow(MapAction::gGammeScenesStat == GammeScenesStat::主城);
  View->OlderLobbyOn->Set(PrefsService::GetZhucheng2D() != 0);
  View->OlderLobbyOn->changed.Add(*this, [](bool on) {
    PrefsService::SetZhucheng2D(on);
    MapAction::EnterMain(LoadingType::退出战斗);
  });

  const bool fights = FightMenuUI::HasFight();
  View->QuitText->Set(fights ? "返回主城" : "退出游戏");
  View->SystemQuit->BindClick(fights ? FightMenuUI::AskToLeave : LiveForEver::AskToQuit);
  SetSystemLogout();
  View->SystemLogout->BindClick([] { ZOBRSDKManager::Instance->Logout(); });
  View->SystemReset->BindClick([this] { Reset(); });
  View->SystemCustom->BindClick([this] {
    View->RootTf->SetActive(false);  // it would shine through
    // The window may be gone by the time the callback runs, so it holds a Ref and tests it.
    FightPanelSetUI::Show([self = Ref(this)] {
      if (self) self->View->RootTf->SetActive(true);
    });
  });
  View->mClose->BindClick([this] { CloseAnimation([this] { Close(); }); });
  OpenAnimation();
}

void SetUI::SetSystemLogout() { View->SystemLogout->SetShow(!FightMenuUI::HasFight()); }

// Full screen can also change from outside this window, so the switch is set anew each frame.
void SetUI::OnFrame() { View->FullScreen->Set(Window::IsFullScreen()); }

void SetUI::ListKeys() {
  // The first child serves as the pattern for the copies and is destroyed after the last one,
  // leaving a line per key.
  const Ref<SceneObject> row = View->KeyHelp->Object().Child(0);
  for (const GameKey& key : GameKey::All()) {
    UIWrapper& line = *SceneObject::Copy(*row, row->Parent())->GetOrAdd<UIWrapper>();
    line["Text"]->SetText(key.names);
    line["Does"]->SetText(key.does);
  }
  row->DestroyNow();
}

void SetUI::Reset() {
  for (const Scale& scale : Scales) ((*View).*scale.row)->Slider->Set(scale.afterReset);
  // The levels count from 1, the vector from 0.
  View->EffectLevels[static_cast<size_t>(EffectLevel::中级) - 1]->Set(true);
  View->BattleVoice->Set(true);
}

void SetUI::OpenAnimation(std::function<void()> callBack) {
  OpenByFade(0.6f, std::move(callBack));
  Tween::Scale(View->RootTf, 1, 0.3f).From(0.0f).Ease(OutBack);
}

// The fight's screen has no finger on it until then.
void SetUI::CloseAnimation(std::function<void()> callBack) {
  Tween::FadeGroup(Object(), 0, 0.6f);
  // The callback waits for the shrinking of 0.3 seconds, not for the fade of 0.6. It's called
  // without a test, so it must not be empty.
  Tween::Scale(View->RootTf, 0, 0.3f).Ease(InBack).Then([callBack = std::move(callBack)] {
    if (FightBaseUI::BInstance) FightBaseUI::BInstance->ChangetFightSet();
    callBack();
  });
}
