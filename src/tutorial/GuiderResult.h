// How much of a lesson's map the player has painted. It is always a win.
#pragma once

#include "ui/UILogic.h"

class Image;
class RawImage;
class Text;

class GuiderResultMono : public UIMonoBase {
 public:
  Ref<RawImage> Portrait;
  Ref<Image> Filled1;
  Ref<Text> Percent2, Info;
  Ref<SceneObject> Badge;
  Ref<UIWrapper> Button;
  FIELDS_AFTER(UIMonoBase, Portrait, Filled1, Percent2, Info, Badge, Button)
};

class GuiderResult : public UISingletonMono<GuiderResult, GuiderResultMono> {
 public:
  static void Show(std::function<void()> closed);
  void OnStarted() override;

 private:
  void LookDown();
  void Leave();
  std::function<void()> closed;
  void ShowShare(int own, int other, int bare);
};
