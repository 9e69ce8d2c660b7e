// Voice messages in a brawl, where nobody has a side to talk with: hold the button, speak, let go, and everybody hears
// it once. The button is red while the microphone is open. The other one silences what others send.
#pragma once

#include "engine/scene/component.h"

class Json;

class BattleVoiceUI : public Component {
 public:
  static inline Ref<BattleVoiceUI> Instance;
  static void Hear(const Json& message);

  void OnStarted() override;
  void OnFrame() override;
  void InitVoiceUI();  // shows the buttons, unless the player wants none or there is no service
  void HideVoiceUI();
  void SetIsCloudVoice(bool on);  // messages are played, and can be recorded
  FIELDS(isCloudVoice)

 private:
  void Press();
  void Release();
  void ShowOpen(bool open);
  void SendMessageOfVoice(const std::string& url, int seconds);
  bool isCloudVoice = true;
  int speaker = 0;  // whose message plays
};
