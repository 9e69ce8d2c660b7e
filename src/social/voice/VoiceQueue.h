// Plays voice messages one after the other, whoever asked for them: chat windows, rooms, the fight's screen.
#pragma once

#include "core/ChatInfo.h"
#include "engine/base/ref.h"

class UIAnimator4;

class VoiceQueue {
 public:
  // Once more while it waits does nothing. Its waves move while it can be heard.
  static void Play(const ChatInfo& line, Ref<UIAnimator4> waves = {});
  static void GoOn();    // with what waited for its channel, see ChatUI2::Hears
  static void Stop();    // this one, and what waits
  static int Speaker();  // whose turn it is; 0: nobody's

 private:
  static bool isPlayerVoiceOver();  // nothing can be heard
  static void UpdateListItemOfVoice();
};
