// While the New Year's event runs, the lobby says when the next red packets come: once a minute in the last five.
#pragma once

#include "engine/scene/component.h"

class NewYearNotices : public Component {
 public:
  void OnEnabled() override { Run(JudgePMDShow()); }
  // Minutes until the next packets, rounded down; nothing when none come today.
  static std::optional<int> MinutesLeft(int secondOfDay);
  FIELDS()

 private:
  Routine JudgePMDShow();
  static void ShowPMDUI(int minutes);
};
