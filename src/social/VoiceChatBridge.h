// Voice messages: recorded, sent, fetched and played.
#pragma once

#include <functional>
#include <string>

class VoiceChatBridge {
 public:
  // Into a file of its own; an empty path when it can't be had.
  static void LoadVoiceFromNet(const std::string& url, std::function<void(const std::string& file)> callBack);
};
