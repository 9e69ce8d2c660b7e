// After a lost link: tries for half a minute to log in again where the player was. That he waits, RefreshUI says.
#pragma once

#include <optional>

#include "ui/RefreshUI.h"
#include "ui/UILogic.h"

class TishiSelectUI;
struct Reply;

class ReConnectUI : public UISingleton<ReConnectUI> {
 public:
  static void Show();  // one more try when it is open
  // Fights go on without the logic server, which is needed again when the result is told: no question, no hurry.
  static bool IsQuiet();

  void OnStarted() override;
  void OnFrame() override;

 private:
  void LoginConnect();
  void Answered(const Reply& reply);
  static void RejoinFight();
  void GiveUp(const std::string& why, int sortOrder);
  Routine LeaveWhenClosed(Ref<TishiSelectUI> before);
  static void Leave(const Ref<ReConnectUI>& window);  // for the login
  std::optional<RefreshUI::Hold> waits;
  double reConnectTime = 0;
  bool over = false;
};
