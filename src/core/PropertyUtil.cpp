/*
 * Changes a bounded value, then tells listeners that it changed and where it ended up.
 */
#include "core/PropertyUtil.h"

void PropertyUtil::Add(float count) {
  if (count == 0) return;
  Cur += count;
  if (ChangeCallBack) ChangeCallBack();
  const std::function<void()>* told = &OtherCallBack;
  if (Cur >= Max) {
    Cur = Max;
    told = &FullCallBack;
  } else if (Cur <= 0) {
    Cur = 0;
    told = &ZeroCallBack;
  }
  // Runs last, so the listener reads the cut value.
  if (*told) (*told)();
}

float PropertyUtil::GetProportion() const { return Max == 0 ? 0 : Cur / Max; }
