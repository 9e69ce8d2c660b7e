// What one can do with a friend who may be in a rank team: look at him, or follow him there.
#pragma once

#include "ui/UILogic.h"

class OprInviteFriendUI : public UISingleton<OprInviteFriendUI> {
 public:
  static void Show(int rrid, int uid);  // his rank team, below 1: he is in none; his role
  void OnStarted() override;

 private:
  void Follow();
  int rrid = 0, uid = 0;
};
