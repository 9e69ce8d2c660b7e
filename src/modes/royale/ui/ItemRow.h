// A thing of a battle royale in a list.
#pragma once

#include "ui/UILogic.h"

class Image;
class Text;
struct Item;

class ItemRow : public UIMonoBase {
 public:
  Ref<Image> Icon;
  Ref<Text> Name, Msg;         // "X3"
  Ref<SceneObject> xuanzhong;  // selected
  static constexpr std::string_view OptionalFields = " ResetBgRectTrans PerspevtiveObj Name Msg xuanzhong ";
  FIELDS_AFTER(UIMonoBase, Icon, Name, Msg, xuanzhong)
  void Show(const Item& item, int count);
  void BindClick(std::function<void()> click) { UIItem().BindClick(std::move(click)); }
};
