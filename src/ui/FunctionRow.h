// Beside a row, column or grid of FunctionButtons: the closed ones take no place.
#pragma once

#include "engine/scene/component.h"

class FunctionRow : public Component {
 public:
  void OnStarted() override;
  FIELDS()

 private:
  void ResetBtnPos();
};
