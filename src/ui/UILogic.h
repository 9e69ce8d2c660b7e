// The bases of every window, and the one way to open them.
//
//   class BuyUI : public UISingletonMono<BuyUI, BuyView> {
//    public:
//     static void Show(int shopId) {
//       Open("buy", [=](BuyUI& window) { window.shopId = shopId; });
//     }
//     void OnStarted() override;  // binds buttons, subscribes to topics with *this as their owner
//     int shopId = 0;
//   };
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "ui/UIWrapper.h"

class Rect;

enum class UITypes : int32_t {
  默认 = 0,  // an ordinary window
  界面 = 1,  // a full-screen window: opening one hides the others, closing it shows the one below again
};

class UILogic : public Component {
 public:
  UITypes UIType = UITypes::默认;
  static inline std::vector<Ref<UILogic>> UIWindows;  // open full-screen windows, the last on top

  Ref<UIWrapper> Window();  // the root node's wrapper
  void Close() { Object().Destroy(); }
  void HideParentUI();
  void ShowParentUI();

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  virtual void ResetBgSize() {}
  virtual void SetPerspevtiveObj() {}

  // Loads the bundle, copies its template below the UI root, adds the window and hands it to `setUp` before it starts.
  // The bundle is released when the window ends. `failed` is called when the bundle can't be read.
  static void OpenWindow(std::string_view bundle, const ComponentType& type, std::function<void(UILogic&)> setUp,
                         std::function<void()> failed);

 private:
  Ref<UIWrapper> window;
};

// A window that reaches its nodes by path.
template <class T>
class UISingleton : public UILogic {
 public:
  static inline Ref<T> Instance;  // the newest window of this class

  static void Open(std::string_view bundle, std::function<void(T&)> setUp = {}, std::function<void()> failed = {}) {
    OpenWindow(
        bundle, ComponentTypeOf<T>(),
        [setUp = std::move(setUp)](UILogic& window) {
          if (setUp) setUp(static_cast<T&>(window));
        },
        std::move(failed));
  }
  void OnCreated() override {
    Instance = static_cast<T*>(this);
    UILogic::OnCreated();
  }
};

// Base of every view: what a window's template binds to its nodes.
class UIMonoBase : public Component {
 public:
  Ref<Rect> ResetBgRectTrans;       // background that reaches past the safe-area margin
  Ref<SceneObject> PerspevtiveObj;  // 3D objects shown with the window
  FIELDS(ResetBgRectTrans, PerspevtiveObj)
};

// A window whose template carries a view of type R.
template <class T, class R>
class UISingletonMono : public UISingleton<T> {
 public:
  Ref<R> View;

  void OnCreated() override {
    View = this->Object().template Get<R>();
    if (!View) LogMissingView(*this);
    UISingleton<T>::OnCreated();
  }
};
void LogMissingView(const Component& window);
