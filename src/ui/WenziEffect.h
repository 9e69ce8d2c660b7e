// Big words: letters that pop up one after the other and fade.
#pragma once

#include "ui/UILogic.h"

class WenziEffect : public UISingleton<WenziEffect> {
 public:
  static void Show(const std::string& desc, int fontSize, int posY);
  void OnStarted() override;

 private:
  Routine ShowLetters();
  void Pop(Ref<SceneObject> letter);
  std::u32string _desc;
  int _fontSize = 60, _posY = 0;
  size_t completed = 0;
};
