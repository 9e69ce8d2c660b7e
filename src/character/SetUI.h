// The player's choices for this device. Each one counts at once, and stays.
#pragma once

#include "ui/UILogic.h"

class Button;
class Slider;
class Text;
class Toggle;

// A value between nothing and all: its slider, a small step down and up beside it, and what it reads.
class SetScaleMono : public UIMonoBase {
 public:
  Ref<::Slider> Slider;
  Ref<Button> Minus, Add;
  Ref<Text> Value;
  FIELDS_AFTER(UIMonoBase, Slider, Minus, Add, Value)
};

class SetUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> RootTf;  // the panel that grows and shrinks
  Ref<Toggle> SystemTab, OperationTab;
  Ref<UIWrapper> System, Operation;  // their pages
  Ref<SetScaleMono> Music, Audio, SystemXsec, SystemYsec;
  Ref<Toggle> MusicOn, AudioOn, BattleVoice;
  std::vector<Ref<Toggle>> EffectLevels, Joys;  // 1 first
  Ref<Toggle> FullScreen, OlderLobbyOn;
  Ref<UIWrapper> OlderLobby;  // a choice for who is there
  Ref<UIWrapper> KeyHelp;     // for who has a mouse
  Ref<UIWrapper> SystemQuit, SystemLogout, SystemReset, SystemCustom, mClose;
  Ref<Text> QuitText;
  FIELDS_AFTER(UIMonoBase, RootTf, SystemTab, OperationTab, System, Operation, Music, Audio, SystemXsec, SystemYsec,
               MusicOn, AudioOn, BattleVoice, FullScreen, OlderLobbyOn, OlderLobby, EffectLevels, Joys, KeyHelp,
               SystemQuit, SystemLogout, SystemReset, SystemCustom, mClose, QuitText)
};

class SetUI : public UISingletonMono<SetUI, SetUIMono> {
 public:
  static void Show();
  void OnStarted() override;
  void OnFrame() override;
  void SetSystemLogout();

  void OpenAnimation(std::function<void()> callBack = {}) override;
  void CloseAnimation(std::function<void()> callBack) override;

 private:
  void Reset();
  void ListKeys();
  float oldMusic = 0, oldAudio = 0;  // how loud they were when they were turned off
};
