/*
 * Gives windows one handle for a scene node: its children, visibility, animations, clicks and
 * widgets. The widget accessors go through Find, which looks a component up on first need and
 * keeps it. Button presses and FireClick both end in `onClick`; only presses pass the sound and
 * the pause.
 */
#include "ui/UIWrapper.h"

#include "core/Debuger.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "ui/AudioManager.h"
#include "ui/UIFollow.h"
#include "ui/UILogic.h"

static const RegisterComponent<UIWrapper> registered;

// A second press within this time is ignored. Unscaled: at the end of a fight game time nearly stands still.
static constexpr double clickPause = 0.5;
static constexpr int clickSound = 60003;

Ref<UIWrapper> UIWrapper::operator[](std::string_view path) {
  // The wrapper is added to the node on first access, so prefabs needn't carry one.
  if (const Ref<SceneObject> node = Object().Find(path)) return node->GetOrAdd<UIWrapper>();
  Debuger::LogWarning("[错误] 节点<{}>不存在子节点<{}>", Name(), path);
  return {};
}

size_t UIWrapper::childCount() const { return Object().ChildCount(); }

void UIWrapper::Clean() { Object().DestroyChildren(); }
bool UIWrapper::IsShow() const { return Object().ActiveSelf(); }

// Showing

void UIWrapper::SetShow(bool show) {
  // Without this a repeated call would tell TheUILogic about its parent again.
  if (show == IsShow()) return;
  if (show)
    Show();
  else
    Hide();
}

void UIWrapper::Show() {
  Object().SetActive(true);
  if (TheUILogic) TheUILogic->HideParentUI();
}

// The reverse order of Show: the parent window is brought back while this node is still active.
void UIWrapper::Hide() {
  if (TheUILogic) TheUILogic->ShowParentUI();
  Object().SetActive(false);
}

void UIWrapper::Close() { Object().Destroy(); }
void UIWrapper::DelayClose(float seconds) { Object().Destroy(seconds); }

void UIWrapper::OpenAnimation(std::function<void()> callBack) {
  Tween::Scale(Object(), 1, 0.3f).From(0.0f).Ease(OutBack).Then(std::move(callBack));
}

// The node stays active at scale 0; removing or hiding it is up to `callBack`.
void UIWrapper::CloseAnimation(std::function<void()> callBack) {
  Tween::Scale(Object(), 0, 0.3f).Ease(InBack).Then(std::move(callBack));
}

void UIWrapper::FollowTarget(Ref<SceneObject> target) {
  if (!target) return;
  const Ref<UIFollow> follower = Object().GetOrAdd<UIFollow>();
  follower->target = target;
  follower->Follow();
}

// Clicks

void UIWrapper::BindClick(std::function<void()> handler, bool isNeedAudio, bool isAdd) {
  // An empty handler changes nothing, so it can't be used to unbind.
  if (!handler) return;
  if (isAdd && onClick)
    onClick = [before = std::move(onClick), handler = std::move(handler)] {
      before();
      handler();
    };
  else
    onClick = std::move(handler);
  const Ref<Button> target = Find(button);
  // Without a button the handler is still kept, and FireClick can run it.
  if (!target) return;
  if (!isAdd) target->clicked.Clear();
  // The listener reads `onClick` at the time of the press rather than holding the handler it was
  // bound with.
  target->clicked.Add(*this, [this, isNeedAudio] {
    if (isNeedAudio) AudioManager::PlayAudio(clickSound);
    // After a press at 10.0 one at 10.5 is ignored and one at 10.6 runs. Ignored presses don't
    // move lastClickTime, so they don't lengthen the pause. Its start value of -1 lets a press at
    // time 0 through.
    if (Time::Unscaled() - lastClickTime <= clickPause) return;
    lastClickTime = Time::Unscaled();
    // The handler may bind another one.
    const auto running = onClick;
    running();
  });
}

void UIWrapper::FireClick() {
  // Runs a copy because a handler that calls BindClick replaces `onClick`, which would destroy the
  // function in the middle of its own call.
  const auto running = onClick;
  if (running) running();
}

void UIWrapper::Click() { FireClick(); }

// Widgets

template <class Widget>
Widget* UIWrapper::Find(Ref<Widget>& kept) {
  // A miss isn't remembered: the next call searches again and finds a widget added since.
  if (!kept) kept = Get<Widget>();
  return kept.Get();
}

// Find has to stand on the left, as it fills the member that the right side reads. The same holds
// for the accessors below.
bool UIWrapper::ButtonEnable() { return Find(button) && button->interactable; }
void UIWrapper::SetButtonEnable(bool enable) {
  if (Find(button)) button->SetInteractable(enable);
}

std::string UIWrapper::text() { return Find(label) ? label->text : std::string(); }
void UIWrapper::SetText(std::string_view text) {
  if (Find(label)) label->Set(text);
}

Colour UIWrapper::textColor() { return Find(label) ? label->colour : Colour(); }
void UIWrapper::SetTextColor(Colour colour) {
  if (Find(label)) label->SetColour(colour);
}

std::shared_ptr<Sprite> UIWrapper::sprite() { return Find(image) ? image->sprite : nullptr; }
void UIWrapper::SetSprite(std::shared_ptr<Sprite> sprite) {
  if (Find(image)) image->SetSprite(std::move(sprite));
}
void UIWrapper::SetImageNativeSize() {
  if (Find(image)) image->SetNativeSize();
}

Colour UIWrapper::ImageColor() { return Find(image) ? image->colour : Colour(); }
void UIWrapper::SetImageColor(Colour colour) {
  if (Find(image)) image->SetColour(colour);
}

float UIWrapper::fillAmount() { return Find(image) ? image->fill : 0; }
void UIWrapper::SetFillAmount(float fill) {
  if (Find(image)) image->SetFill(fill);
}

FillMethod UIWrapper::fillMethod() { return Find(image) ? image->fillMethod : FillMethod{}; }
void UIWrapper::SetFillMethod(FillMethod method) {
  if (Find(image)) image->SetFillMethod(method);
}

bool UIWrapper::fillClockwise() { return Find(image) && image->fillClockwise; }
void UIWrapper::SetFillClockwise(bool clockwise) {
  if (Find(image)) image->SetFillClockwise(clockwise);
}

std::shared_ptr<Texture> UIWrapper::texture() { return Find(rawImage) ? rawImage->texture : nullptr; }
void UIWrapper::SetTexture(std::shared_ptr<Texture> texture) {
  if (Find(rawImage)) rawImage->SetTexture(std::move(texture));
}

Colour UIWrapper::RawImageColor() { return Find(rawImage) ? rawImage->colour : Colour(); }
void UIWrapper::SetRawImageColor(Colour colour) {
  if (Find(rawImage)) rawImage->SetColour(colour);
}

TYPE_HERE(UIWrapper)
