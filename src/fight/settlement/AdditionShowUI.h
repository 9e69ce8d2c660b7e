// A badge such as "经验加成+50%": while a finger holds it, it tells where the bonus came from.
#pragma once

#include "engine/ui/widgets.h"

class AdditionShowUI : public PointerHandler {
 public:
  Ref<Text> Num, AddMsg;
  Ref<SceneObject> AdditionInfoUI;  // the panel
  Ref<Rect> Bg;                     // as high as the text needs
  Vec3 BGvector3{0};                // how that is turned, in degrees
  std::string AddString;
  FIELDS(Num, AddMsg, AdditionInfoUI, Bg, BGvector3, AddString)

  void OnPointDownSkill();
  void OnPointUpSkill();
  void OnPointerDown(const PointerEvent&) override { OnPointDownSkill(); }
  void OnPointerUp(const PointerEvent&) override { OnPointUpSkill(); }
};
