// A badge such as "经验加成+50%": while a finger holds it, it tells where the bonus came from.
#pragma once

#include "engine/ui/widgets.h"

class AdditionShowUI : public PointerHandler {
 public:
  Ref<Text> Num, AddMsg;
  Ref<Rect> AdditionInfoUI;  // holds the text; as high as it needs to be
  std::string AddString;
  FIELDS(Num, AddMsg, AdditionInfoUI)

  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override { AdditionInfoUI->Object().SetActive(false); }
};
