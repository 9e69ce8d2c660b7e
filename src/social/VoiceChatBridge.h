// Voice messages: recorded here, kept by the object store, fetched from there and played.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class Sound;

class VoiceChatBridge {
 public:
  using Recording = std::vector<uint8_t>;
  static std::string store;                            // where they are kept; others are never asked
  static inline bool isHasAudioAuthorization = false;  // the microphone has answered

  // Null when it can't be had. The latest ones are fetched once.
  static void LoadVoiceFromNet(const std::string& url, std::function<void(std::shared_ptr<Sound>)> callBack);
  static void PlayeVoice(const std::shared_ptr<Sound>& voice, std::function<void()> over);
  static void StopPlayeVoice();

  static bool BeginVoice();      // false without a microphone, or when it may not be used
  static Recording StopVoice();  // empty when nothing was recorded
  // Calls back with the address and the seconds, rounded up; not at all when it couldn't be kept.
  static void RecordVoice(Recording recording, std::function<void(const std::string& url, int seconds)> callBack);
  // Whether the microphone answers. At once when it did before.
  static void AutoStartTestOfAudioFile(std::function<void(bool)> callBack);
  static void TestAuthorization(std::function<void(bool)> callBack);  // asks the player first, and tells him
};
