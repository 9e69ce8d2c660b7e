// A value between 0 and a maximum, such as a fighter's ink.
#pragma once

#include <functional>

class PropertyUtil {
 public:
  // After a change: at the maximum, of any kind (the value is not cut yet), at 0, and in between.
  std::function<void()> FullCallBack, ChangeCallBack, ZeroCallBack, OtherCallBack;
  float Cur = 0, Max = 0;
  float BeginMax = 0;  // what Max goes back to when a buff ends

  void Add(float count);
  float GetProportion() const;
};
