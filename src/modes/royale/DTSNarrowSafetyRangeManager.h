// The safe zone of the running battle royale, in the world: a red wall that moves inwards by the fight's plan. Who
// wants to know where it is asks here.
#pragma once

#include "engine/scene/component.h"
#include "modes/royale/ZoneAt.h"

class DTSNarrowSafetyRangeManager : public Component {
 public:
  static inline Ref<DTSNarrowSafetyRangeManager> Instance;
  static const Zone& Now();  // of a fight without one: a zone that stays as it begins
  static bool CheckIsInRange(Vec3 position);
  const DtsNarrowTimeData& Plan() const { return plan; }
  FIELDS()

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void Follow(const Zone& next);
  DtsNarrowTimeData plan;
  Zone zone;
  Ref<SceneObject> wall;
};
