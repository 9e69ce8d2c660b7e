// The component through which windows reach their nodes: look-up by path, show and hide, texts, pictures, clicks.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/component.h"

class Button;
class Image;
class RawImage;
class Text;
class Texture;
class UILogic;
enum class FillMethod : uint8_t;
struct Sprite;

class UIWrapper : public Component {
 public:
  static constexpr bool AddedWhenBound = true;
  // The window whose root this is; empty for every other node.
  Ref<UILogic> TheUILogic;
  std::string awaitedHead;  // the portrait that it shows once that is drawn

  // The wrapper of a descendant such as "Root/OK"; empty, with a warning, when there is none. Keep the result.
  Ref<UIWrapper> operator[](std::string_view path);
  size_t childCount() const;
  void Clean();  // removes every child

  bool IsShow() const;
  void SetShow(bool show);
  void Show();
  void Hide();
  void Close();
  void DelayClose(float seconds);

  // One handler a node unless `isAdd`. The click sound always plays, the handler runs at most once in half a second.
  void BindClick(std::function<void()> onClick, bool isNeedAudio = true, bool isAdd = false);
  // Runs the handler without sound and without that guard.
  void FireClick();
  void Click();

  // Readers give a default and writers do nothing when the node has no such widget.
  std::string text();
  void SetText(std::string_view text);
  Colour textColor();
  void SetTextColor(Colour colour);
  std::shared_ptr<Sprite> sprite();
  void SetSprite(std::shared_ptr<Sprite> sprite);
  void SetImageNativeSize();
  Colour ImageColor();
  void SetImageColor(Colour colour);
  float fillAmount();
  void SetFillAmount(float fill);
  FillMethod fillMethod();
  void SetFillMethod(FillMethod method);
  bool fillClockwise();
  void SetFillClockwise(bool clockwise);
  std::shared_ptr<Texture> texture();
  void SetTexture(std::shared_ptr<Texture> texture);
  Colour RawImageColor();
  void SetRawImageColor(Colour colour);
  bool ButtonEnable();
  void SetButtonEnable(bool enable);

  void OpenAnimation(std::function<void()> callBack = {});
  void CloseAnimation(std::function<void()> callBack = {});
  // Stays over a scene object.
  void FollowTarget(Ref<SceneObject> target);

 private:
  template <class Widget>
  Widget* Find(Ref<Widget>& kept);
  std::function<void()> onClick;
  double lastClickTime = -1;
  Ref<Button> button;
  Ref<Text> label;
  Ref<Image> image;
  Ref<RawImage> rawImage;
};

TYPE_ELSEWHERE(UIWrapper)
