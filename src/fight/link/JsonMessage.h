// A message whose content is a text.
#pragma once

#include <string>

#include "engine/base/fields.h"
#include "fight/link/MessageNumber.h"

struct JsonMessage {
  MessageNumber messageNumber = 频率同步;
  std::string contentString;
  FIELDS(messageNumber, contentString)
};

class JsonMessageManager {};  // older patches name it; nothing is left in it
