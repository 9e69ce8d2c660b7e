#include "social/VoiceChatBridge.h"

#include "engine/base/log.h"

void VoiceChatBridge::LoadVoiceFromNet(const std::string&, std::function<void(const std::string&)> callBack) {
  Pending("VoiceChatBridge::LoadVoiceFromNet", callBack);
}
