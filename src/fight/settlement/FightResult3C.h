// After a fight: one page after the other, and then the way back to where it was started.
#pragma once

#include "engine/base/json.h"
#include "ui/UILogic.h"

class FightResult3C : public UISingleton<FightResult3C> {
 public:
  static void Show(const Json& settlement);
  void ShowFightResultCj();
  void ShowFightResultExp();
  void ShowFightResultList();
  static void ExitToRoom();
  void OnStarted() override;

 private:
  Json _content;
};
