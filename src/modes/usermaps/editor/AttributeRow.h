// One thing that can be set about an item of a user-made map: a choice of two, a list or a slider, as its row says.
#pragma once

#include "ui/UILogic.h"

class Button;
class DropDown;
class Slider;
class Text;
class Toggle;

class AttributeRow : public UIMonoBase {
 public:
  Ref<Text> Name, Value;
  Ref<SceneObject> Choice, Steps;
  std::vector<Ref<Toggle>> Toggles;
  std::vector<Ref<Text>> Labels;
  Ref<DropDown> List;
  Ref<Slider> Number;
  Ref<Button> Add, Muile;  // one more, one less
  FIELDS_AFTER(UIMonoBase, Name, Value, Choice, Steps, Toggles, Labels, List, Number, Add, Muile)

  using Changed = std::function<void(int value)>;
  void Show(int attribute, int value, Changed changed);
  void OnCreated() override;

 private:
  void Choose(size_t option);
  void Store(int value);
  std::vector<int> values;
  Changed changed;
  bool isShowing = false;  // code sets the widgets
};
