// The ink on the screen of who is hurt: the enemy's colour, the thicker the fewer hit points are left.
#pragma once

#include "core/TeamColours.h"
#include "engine/scene/component.h"

class BloodScreenController : public Component {
 public:
  static inline Ref<BloodScreenController> Instance;
  QxColor OClor;  // changes during brawls and battle royale
  void SetOtherColor(const QxColor& colour);

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  FIELDS()
};
