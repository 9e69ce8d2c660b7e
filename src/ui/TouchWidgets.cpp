/*
 * Turns pointer events and passing frames into calls for buttons that are held, and keeps arrows
 * and a slider in step with content that scrolls. The press widgets remember in isPointDown
 * whether a hold is running; pointer events set and clear it, and OnFrame measures the time. The
 * paging and slider parts work out what to show from the present position of the content.
 */
#include "ui/TouchWidgets.h"

#include "engine/base/clock.h"

namespace {

const RegisterComponent<LongPress> longPress;
const RegisterComponent<LongPressEnterUp> longPressEnterUp;
const RegisterComponent<ButtonDownAndUp> buttonDownAndUp;
const RegisterComponent<ButtonGesture> buttonGesture;
const RegisterComponent<DragHideBtnControl> dragHideBtnControl;
const RegisterComponent<SliderDragControl> sliderDragControl;

void Call(const std::function<void()>& action) {
  // The action may put another in its own place through AddEvent; the copy keeps the running one
  // alive until it returns.
  const auto running = action;
  if (running) running();
}

}  // namespace

// Press and hold

void LongPress::AddEvent(Action DownAction, Action UpAction, Action LongAction) {
  clickCallBack = std::move(DownAction);
  UpCallBack = std::move(UpAction);
  // An empty LongAction keeps the earlier one, whereas the other two are replaced even by nothing.
  if (LongAction) LongClick = std::move(LongAction);
}

void LongPress::RegUpActionGuider(const Tracked& owner, Action vUpCallback) {
  guiderUp.Add(owner, std::move(vUpCallback));
}

void LongPress::UnRegUpActionGuider(const Tracked& owner) { guiderUp.Remove(owner); }

// Only a button of this name asks each frame whether it is suspended.
void LongPress::OnStarted() { isNeedCheckHangUp = Name() == "FightButton"; }

void LongPress::Press() {
  if (showPressed) showPressed(true);
  // The interval counts from the press, so the first LongClick comes one interval later.
  lastInvokeTime = Time::Now();
  Call(clickCallBack);
}

void LongPress::Release() {
  // Leaves isPointDown as it is, because CheckHangUp needs to know afterwards whether the finger
  // is still down.
  if (!isPointDown) return;
  if (showPressed) showPressed(false);
  Call(UpCallBack);
  guiderUp.Raise();
}

void LongPress::OnPointerDown(const PointerEvent&) {
  if (!ActiveAndEnabled()) return;
  isPointDown = true;
  // While suspended only the hold is noted; CheckHangUp makes up for the press when the suspension
  // ends.
  if (!isHangUp) Press();
}

void LongPress::OnPointerUp(const PointerEvent&) {
  if (!isHangUp) Release();
  isPointDown = false;
}

void LongPress::OnPointerExit(const PointerEvent&) {
  isPointDown = false;
  if (showPressed) showPressed(false);
}

// A button that vanishes while it is held is let go.
void LongPress::OnDisabled() { OnPointerUp(); }

// Also while firing is suspended.
void LongPress::PlayerDie() {
  Release();
  isPointDown = false;
}

// True while suspended, and also in the frame that ends it, so OnFrame makes no repeated call
// then. A finger that stays down throughout gets a release at the start and a new press at the
// end.
bool LongPress::CheckHangUp() {
  const bool held = isHeldUp && isHeldUp();
  if (held == isHangUp) return held;
  if (held) {
    Release();
    isHangUp = true;
  } else {
    isHangUp = false;
    if (isPointDown) Press();
  }
  return true;
}

void LongPress::OnFrame() {
  if (isNeedCheckHangUp && CheckHangUp()) return;
  if (!isPointDown || Time::Now() - lastInvokeTime <= static_cast<double>(interval)) return;
  // Counts from now rather than from when the call was due, so a long frame brings one call and
  // not several.
  lastInvokeTime = Time::Now();
  Call(LongClick);
}

void LongPressEnterUp::AddEvent(std::function<void()> longDownAction, std::function<void()> UpAction) {
  LongClick = std::move(longDownAction);
  upAction = std::move(UpAction);
}

void LongPressEnterUp::OnPointerDown(const PointerEvent&) {
  isPointDown = true;
  isLongClickActionOver = false;
  pressedAt = Time::Now();
}

void LongPressEnterUp::OnFrame() {
  if (!isPointDown || isLongClickActionOver || Time::Now() - pressedAt < static_cast<double>(interval)) return;
  // One call for each press, however long it lasts.
  isLongClickActionOver = true;
  Call(LongClick);
}

void LongPressEnterUp::OnPointerUp(const PointerEvent&) {
  // A press shorter than the interval calls neither action.
  if (std::exchange(isPointDown, false) && isLongClickActionOver) Call(upAction);
}

void ButtonDownAndUp::AddEvent(std::function<void()> longDownAction, std::function<void()> UpAction) {
  LongClick = std::move(longDownAction);
  upAction = std::move(UpAction);
}

void ButtonDownAndUp::OnPointerDown(const PointerEvent&) {
  isPointDown = true;
  currentAlreadyTime = 0;
  Call(LongClick);
}

void ButtonDownAndUp::OnFrame() {
  if (!isPointDown) return;
  currentAlreadyTime += Time::Delta();
  // Ends the hold by itself once the time is used up. The real release then finds isPointDown
  // cleared, so upAction runs once.
  if (currentAlreadyTime >= maxVoiceTime) OnPointerUp({});
}

void ButtonDownAndUp::OnPointerUp(const PointerEvent&) {
  if (std::exchange(isPointDown, false)) Call(upAction);
}

// Paging. The content moves to negative x as the strip advances; within 5 units of an end it counts as at that end.

static constexpr float margin = 5;

void DragHideBtnControl::OnStarted() {
  // Left goes back towards the start, which means towards positive x.
  LeftBtn->BindClick([this] { Step(ShowWidth); });
  RightBtn->BindClick([this] { Step(-ShowWidth); });
}

void DragHideBtnControl::Step(float distance) {
  SceneObject& content = contentUIW->Object();
  content.SetLocalPosition(content.LocalPosition() + Vec3(distance, 0, 0));
  ShowArrows();
}

void DragHideBtnControl::Fill(int items) {
  ItemObjNum = static_cast<float>(items);
  SceneObject& content = contentUIW->Object();
  content.SetLocalPosition({0, content.LocalPosition().y, 0});
  LeftBtn->Hide();
  RightBtn->SetShow(ItemObjNum > ShowItemNum);
}

void DragHideBtnControl::BtnHide() {
  // When everything fits there is nothing to page, and the arrows stay hidden as Fill left them.
  if (ItemObjNum > ShowItemNum) ShowArrows();
}

void DragHideBtnControl::ShowArrows() {
  const float x = contentUIW->Object().LocalPosition().x;
  LeftBtn->SetShow(x <= -margin);
  // With items 100 wide, 8 of them and room for 5, the end lies at x = -300. The right arrow shows
  // down to -295 and is hidden at -300.
  RightBtn->SetShow(x >= margin - ItemObj->Size().x * (ItemObjNum - ShowItemNum));
}

// A slider beside a list

void SliderDragControl::OnStarted() {
  Instance = this;
  // The two run in opposite directions: slider value 0 is position 1 of the list, and 1 is
  // position 0.
  slider->changed.Add(*this, [this](float value) { scroll->SetNormalised({0, 1 - value}); });
  TransformChange();
}

void SliderDragControl::TransformChange() {
  // Needed only when the content is taller than its viewport, and the list itself is active.
  slider->Object().SetActive(scroll->Object().Active() && scroll->content->Size().y > scroll->viewport->Size().y);
  slider->Set(1 - scroll->Normalised().y);
}
