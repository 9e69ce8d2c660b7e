// Where patch scripts can add something after the first login.
#pragma once

#include "engine/scene/component.h"

class HotFixPatch : public Component {
 public:
  static inline Ref<HotFixPatch> Instance;
  void OnCreated() override { Instance = this; }
  void OnStarted() override;

  void SetIsOtherBehaviorTree();
  void SetDebugEnable();
  void SendDeviceUnique();         // once per installation
  bool SetIsIsShowAdvertisment();  // whether the channel has adverts
};
