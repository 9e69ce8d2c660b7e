// After a lost link: tries for half a minute to log in again where the player was.
#pragma once

#include "ui/UILogic.h"

struct Reply;

class ReConnectUI : public UISingleton<ReConnectUI> {
 public:
  static void Show();  // one more try when it is open

  void OnStarted() override;
  void OnFrame() override;

 private:
  void LoginConnect();
  void Answered(const Reply& reply);
  void GiveUp(const std::string& why, int sortOrder);
  double reConnectTime = 0;
  bool over = false;
};
