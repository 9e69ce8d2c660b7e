// A bar with its number below a limit, such as 120/300. Both run to a new value.
#pragma once

#include "engine/ui/widgets.h"

class CountingBar : public Component {
 public:
  Ref<Text> number;
  Ref<Image> fill;
  FIELDS(number, fill)

  void Set(int value, int limit);
  void RunTo(int value, float countSeconds, float fillSeconds, std::function<void()> then = {});
  void OnFrame() override;

 private:
  float shown = 0;
  int limit = 1;
};
