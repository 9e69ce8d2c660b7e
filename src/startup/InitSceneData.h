// Steps that scenes can have beside their own ones: they do nothing until a patch script replaces them.
#pragma once

#include "engine/scene/component.h"

class Main : public Component {
 public:
  static inline Ref<Main> Instance;
  void OnCreated() override;
  void OnStarted() override;
};

class InitSceneData : public Component {
 public:
  void OnStarted() override;
  void OnFrame() override;
};
