// Touches beyond a plain click: holding, holding to talk, dragging, paging and a slider beside a list.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UIWrapper.h"

// Press, repeat while held, release. On the fire button firing is suspended while the fighter can't fire, and goes on
// by itself when it can again.
class LongPress : public PointerHandler {
 public:
  using Action = std::function<void()>;
  float interval = 0.1f;  // seconds between two repeats; 0: every frame

  void AddEvent(Action DownAction, Action UpAction, Action LongAction = {});
  void RegUpActionGuider(const Tracked& owner, Action vUpCallback);
  void UnRegUpActionGuider(const Tracked& owner);
  void PlayerDie();
  bool Held() const { return isPointDown; }

  // Also called by code, without a finger.
  void OnPointerDown(const PointerEvent& event = {}) override;
  void OnPointerUp(const PointerEvent& event = {}) override;
  void OnPointerExit(const PointerEvent& event = {}) override;

  // Set by the fight's screen: whether the fighter can't fire now, and the button's pressed picture.
  static inline bool (*isHeldUp)() = nullptr;
  static inline void (*showPressed)(bool pressed) = nullptr;

  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;
  FIELDS(interval)

 private:
  void Press();
  void Release();
  bool CheckHangUp();  // true: nothing else happens this frame
  Action clickCallBack, UpCallBack, LongClick;
  Event<> guiderUp;
  double lastInvokeTime = 0;
  bool isPointDown = false, isHangUp = false, isNeedCheckHangUp = false;
};

// Fires once after half a second; the release counts only after that.
class LongPressEnterUp : public PointerHandler {
 public:
  float interval = 0.5f;
  void AddEvent(std::function<void()> longDownAction, std::function<void()> UpAction);
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override;
  void OnPointerExit(const PointerEvent&) override { isPointDown = false; }
  void OnFrame() override;
  void OnDisabled() override { OnPointerUp({}); }
  FIELDS(interval)

 private:
  std::function<void()> LongClick, upAction;
  double pressedAt = 0;
  bool isPointDown = false, isLongClickActionOver = false;
};

// Hold to talk: ends by itself after 30 seconds.
class ButtonDownAndUp : public PointerHandler {
 public:
  float maxVoiceTime = 30;
  void AddEvent(std::function<void()> longDownAction, std::function<void()> UpAction);
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override;
  void OnFrame() override;
  void OnDisabled() override { OnPointerUp({}); }
  FIELDS(maxVoiceTime)

 private:
  std::function<void()> LongClick, upAction;
  float currentAlreadyTime = 0;
  bool isPointDown = false;
};

class ButtonGesture : public DragHandler {
 public:
  Event<const PointerEvent&> BeginDragEvent, DragEvent, EndDragEvent;
  bool TakesPresses() const override { return false; }
  void OnDragBegan(const PointerEvent& event) override { BeginDragEvent.Raise(event); }
  void OnDrag(const PointerEvent& event) override { DragEvent.Raise(event); }
  void OnDragEnded(const PointerEvent& event) override { EndDragEvent.Raise(event); }
};

// A strip that moves by whole pages, with an arrow at each end that has more.
class DragHideBtnControl : public Component {
 public:
  Ref<UIWrapper> LeftBtn, RightBtn, contentUIW;
  float ShowWidth = 0;    // of a page
  float ShowItemNum = 0;  // how many fit in view
  Ref<Rect> ItemObj;
  float ItemObjNum = 0;  // set by the screen whenever it fills the strip
  void Fill(int items);  // that many, from the first page on
  void BtnHide();        // after the content has moved
  void OnStarted() override;
  FIELDS(LeftBtn, RightBtn, contentUIW, ShowWidth, ShowItemNum, ItemObj, ItemObjNum)

 private:
  void Step(float distance);
  void ShowArrows();
};

// Beside a list: a slider that moves with it, and moves it. Hidden while all of the list is in sight.
//
//   <use part="ListSlider" rect="334,0,400,12" scroll="/Panel/List"/>
class SliderDragControl : public Component {
 public:
  static inline Ref<SliderDragControl> Instance;  // the last one that started
  Ref<Slider> slider;
  Ref<ScrollView> scroll;
  void TransformChange();  // the list has moved, or has another length
  void OnStarted() override;
  void OnLateFrame() override { TransformChange(); }
  FIELDS(slider, scroll)
};
