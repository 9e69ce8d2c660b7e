// What a brush hurts by touching it, 30 times a second while it is shown: the roller on the floor, the tip of a pen.
#pragma once

#include "fight/harm/BaseHarmController.h"
#include "fight/paint/PhysicalSimulation.h"

class BrushHarm : public BaseHarmController {
 public:
  Vec3 BoundSize{1};
  FIELDS(BoundSize)

  virtual void Init(PlayerControllerManager& fighter);  // each time it is shown anew
  void OnFrame() override;

 protected:
  virtual Hit Touched() const = 0;
  Ref<PlayerControllerManager> pcm;

 private:
  float due = 0;  // touches that the frames so far leave over
};

class BrushController : public BrushHarm {
 public:
  FIELDS_AFTER(BrushHarm)

 private:
  Hit Touched() const override;  // whatever lies under it, also an ink-fish, which rays would miss
};

class BrushPenController : public BrushHarm {
 public:
  BrushPenController() { lbPhysical.IsBox = true; }
  FIELDS_AFTER(BrushHarm)
  void Init(PlayerControllerManager& fighter) override;

 private:
  Hit Touched() const override;
  LittleBoxPhysical lbPhysical;
};
