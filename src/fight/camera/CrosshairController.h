// The crosshair of the own fighter.
#pragma once

#include "engine/scene/component.h"

class CrosshairController : public Component {
 public:
  static inline Ref<CrosshairController> Instance;
  virtual void ShowKillState() {}
  virtual void ShowHitState() {}
  virtual void BeginOpenMirror(float seconds) {}  // looks closer
  virtual void EndOpenMirror() {}
  virtual void KillGatlingTween() {}
  virtual void ShowSZAuxiliaryline() {}  // how wide the brush paints
  virtual void HideSZAuxiliaryline() {}
  virtual void ChangeWeaponReset() {}
};
