// The wait mask: takes all touches while a server is asked, and shows itself when that takes long.
#pragma once

#include "ui/UILogic.h"

class RefreshUI : public UISingleton<RefreshUI> {
 public:
  static void Show();
  static void UIHide();       // one hide undoes any number of shows
  static void Hold(bool on);  // whatever is answered meanwhile: a fight has lost its server
  static bool IsHeld() { return isHeld; }
  static void PreLoad();  // makes it, hidden

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  static void Make();
  void Apply();
  static inline bool isShow = false, isHeld = false;
  double showTime = 0;  // when it was shown, unscaled
};
