// While the New Year's event runs, the lobby says when the next red packets come: each minute in the last five.
#pragma once

#include "engine/scene/component.h"

class NewYearNotices : public Component {
 public:
  void OnEnabled() override { Run(JudgePMDShow()); }
  static std::optional<int> SecondsLeft(int secondOfDay);  // until the next packets; nothing when none come today
  FIELDS()

 private:
  Routine JudgePMDShow();
  static void ShowPMDUI(int minutes);
};
