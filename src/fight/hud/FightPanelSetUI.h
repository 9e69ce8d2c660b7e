// Where the buttons of the fight lie: the player drags them on a picture of the fight's screen.
#pragma once

#include "engine/ui/pointer.h"
#include "ui/UILogic.h"

// Follows the finger, and stays on the screen.
class FightBtnSet : public DragHandler {
 public:
  void OnDrag(const PointerEvent& event) override;
  FIELDS()
};

class FightPanelSetUI : public UISingleton<FightPanelSetUI> {
 public:
  static void Show(std::function<void()> closed = {});
  void OnStarted() override;
  void OnDestroyed() override;
  FIELDS()

 private:
  void Save();
  void Default();
  std::function<void()> closed;
  std::vector<Vec3> usual;  // where the blocks lie when nobody moves them
};
