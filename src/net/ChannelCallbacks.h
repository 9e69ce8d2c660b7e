// What the SDKs of two app stores report.
#pragma once

#include <string>

#include "engine/scene/component.h"

class UCCallbackMessage : public Component {
 public:
  // {"callbackType", "code", "data"}
  void OnUCGameSdkCallback(const std::string& message);
};

class MICallbackMessage : public Component {
 public:
  void login(const std::string& param);  // a JSON object with "succ", or a text that begins with the code
  void loginout(const std::string& param);
};
