// For developers: shows the parts of a screen one by one, to find what costs time. The view of a window of their own.
#pragma once

#include "engine/scene/component.h"

class Button;
class InputField;
class Text;
class Toggle;
class UIWrapper;

class TestFPSUI : public Component {
 public:
  static inline Ref<TestFPSUI> Instance;
  static inline bool isShowImage = true;  // fog in front of the camera
  Ref<InputField> countInput;
  Ref<Text> countText;
  Ref<SceneObject> LeftObject;  // slides out of the way
  Ref<Toggle> ImageToggle;
  Ref<class Button> Button222, Button3333, ButtonLeft;

  // Takes the screen below `root` under control, once.
  void AddObjectInList(Ref<SceneObject> root);
  void Button222_Click();   // shows the part whose number was typed; -1 is everything
  void Button3333_Click();  // the next one
  void Button();
  void OnStarted() override;
  FIELDS(countInput, countText, LeftObject, ImageToggle, Button222, Button3333, ButtonLeft)

 private:
  void ShowOnly(int number);
  void ShowFog(bool shown);
  struct Part {
    Ref<UIWrapper> node;
    bool wasShown;
  };
  int shown = -1;
  std::vector<Part> parts;
  std::vector<Ref<SceneObject>> roots;
  Ref<SceneObject> fog;
};
