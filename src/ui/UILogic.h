// The bases of every window, and the one way to open them.
//
//   class BuyUI : public UISingletonMono<BuyUI, BuyView> {
//    public:
//     static void Show(int shopId);
//     void OnStarted() override;  // binds buttons, subscribes to topics with *this as their owner
//     int shopId = 0;
//   };
//
//   // Here, not in the class: patch scripts find only what is defined outside.
//   void BuyUI::Show(int shopId) {
//     Open("buy", [=](BuyUI& window) { window.shopId = shopId; });
//   }
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/tween.h"
#include "ui/UIWrapper.h"

class Rect;

enum class UITypes : int32_t {
  默认 = 0,  // an ordinary window
  界面 = 1,  // a full-screen window: opening one hides the others, closing it shows the one below again
};

// How a window comes to be.
struct Opening {
  bool fill = true;           // over its whole parent; false: where the template stands
  bool once = false;          // one at a time: a second call sets up the window that is open, or on its way
  bool aboveWindows = false;  // beside the root of all windows: a change of scene leaves it alone
};

class UILogic : public Component {
 public:
  UITypes UIType = UITypes::默认;                     // set in the window's constructor
  static inline std::vector<Ref<UILogic>> UIWindows;  // open full-screen windows, the last on top
  // A full-screen window is on top again; by its object's name.
  static inline Event<const std::string&> ShownAgain;

  Ref<UIWrapper> Window();  // the root node's wrapper
  void Close();
  void HideParentUI();
  void ShowParentUI();

  void OnCreated() override;
  void OnDestroyed() override;

  // The ways in which windows come and go.
  void OpenByScale(std::function<void()> callBack = {});
  void CloseByScale(std::function<void()> callBack);
  void OpenByFade(float seconds, std::function<void()> callBack = {});
  void CloseByFade(std::function<void()> callBack);
  // Both at once: out of its middle, and back into it.
  void OpenByGrowing(float seconds = 0.3f, EaseKind ease = OutQuad);
  void CloseByShrinking(std::function<void()> callBack);
  // With each, a part of the window can come from `away`, and goes back there when the window closes.
  void Slides(const Ref<SceneObject>& part, Vec2 away, float seconds = 0.4f, EaseKind in = OutQuad,
              EaseKind out = OutQuad);
  // A second click on what opened the window doesn't close it.
  void WaitToEnable(const Ref<UIWrapper>& back);

 protected:
  virtual void ResetBgSize() {}
  virtual void SetPerspevtiveObj() {}

  // Loads the bundle, copies its template below the root of all windows, adds the window and hands it to `setUp` before
  // it starts. The bundle is released when the window ends. `failed` runs when the bundle can't be read.
  static void OpenWindow(std::string_view bundle, const ComponentType& type, std::function<void(UILogic&)> setUp,
                         std::function<void()> failed, Opening opening);
  // The same at once, from a template that is built into the application.
  static Ref<UILogic> OpenBuiltIn(std::string_view path, const ComponentType& type);

 private:
  static Ref<UILogic> Build(const SceneObject& source, const ComponentType& type, std::string_view bundle,
                            Opening opening);
  void Leave();
  Ref<UIWrapper> window;
  std::string openedFrom;
  Event<> leaves;
};

// A window that reaches its nodes by path.
template <class T>
class UISingleton : public UILogic {
 public:
  static inline Ref<T> Instance;  // the newest window of this class

  static void Open(std::string_view bundle, std::function<void(T&)> setUp = {}, Opening opening = {},
                   std::function<void()> failed = {}) {
    OpenWindow(
        bundle, ComponentTypeOf<T>(),
        [setUp = std::move(setUp)](UILogic& window) {
          if (setUp) setUp(static_cast<T&>(window));
        },
        std::move(failed), opening);
  }
  void OnCreated() override {
    Instance = static_cast<T*>(this);
    UILogic::OnCreated();
  }
  virtual void OpenAnimation(std::function<void()> callBack = {}) { OpenByScale(std::move(callBack)); }
  virtual void CloseAnimation(std::function<void()> callBack) { CloseByScale(std::move(callBack)); }
};

// Base of every view: what a window's template binds to its nodes.
class UIMonoBase : public Component {
 public:
  Ref<Rect> ResetBgRectTrans;       // background that reaches past the safe-area margin
  Ref<SceneObject> PerspevtiveObj;  // 3D objects shown with the window
  static constexpr std::string_view OptionalFields = " ResetBgRectTrans PerspevtiveObj ";
  FIELDS(ResetBgRectTrans, PerspevtiveObj)
  UIWrapper& UIItem() const;  // all of it, as for a row that can be pressed
};

// What windows with a view share, whatever their classes.
class ViewWindow {
 protected:
  void FindView(UILogic& window, Component* view);
  void StretchBackground(const UIMonoBase& view) const;
  void PlaceObjects(UILogic& window, const UIMonoBase& view);
  void ShowCamera(bool shown) const;
  void EndCamera() const;

  Ref<SceneObject> PerspevtiveUICamera;  // the window's own, when its view has 3D objects
};

// A window whose template carries a view of type R.
template <class T, class R>
class UISingletonMono : public UISingleton<T>, protected ViewWindow {
 public:
  Ref<R> View;

  void OnCreated() override {
    View = this->Object().template Get<R>();
    this->FindView(*this, View.Get());
    UISingleton<T>::OnCreated();
  }
  void OnEnabled() override { this->ShowCamera(true); }
  void OnDisabled() override { this->ShowCamera(false); }
  void OnDestroyed() override {
    this->EndCamera();
    UISingleton<T>::OnDestroyed();
  }
  void OpenAnimation(std::function<void()> callBack = {}) override {
    this->OpenByFade(callBack ? 0.6f : 0.4f, std::move(callBack));
  }
  void CloseAnimation(std::function<void()> callBack) override { this->CloseByFade(std::move(callBack)); }

 protected:
  void ResetBgSize() override {
    if (View) this->StretchBackground(*View);
  }
  void SetPerspevtiveObj() override {
    if (View) this->PlaceObjects(*this, *View);
  }
};
