// Characters on stages of their own, for the windows that show them.
#pragma once

#include <functional>
#include <string>

#include "engine/base/ref.h"

class RTTUnit;

class MainScene {
 public:
  // The stage of that name, made when it isn't there: a figure dressed as the own role, or the chest of the lucky draw.
  // Not called back when the model can't be made.
  static void CreateCharacterModelImgForActLoginWeekUI(const Tracked& owner, const std::string& _name,
                                                       const std::string& _loginmodelname,
                                                       std::function<void(RTTUnit*)> callBack);
};
