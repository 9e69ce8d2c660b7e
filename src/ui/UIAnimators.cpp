/*
 * Animates interface nodes by switching children, colours or pictures, scrolls a texture, lights
 * the fire button's layers and stacks nodes. FrameAnimator::OnFrame turns elapsed time into a
 * picture number and calls the virtual ShowFrame only when that number changes; the kinds differ
 * in what ShowFrame does, when they play and what the end of a cycle means. The fire button has
 * its own counter, which runs per drawn frame and not by the clock.
 */
#include "ui/UIAnimators.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"

namespace {

const RegisterComponent<UIAnimator> animator;
const RegisterComponent<UIAnimator2> animator2;
const RegisterComponent<UIAnimator3> animator3;
const RegisterComponent<UIAnimator4> animator4;
const RegisterComponent<BgAnimator> bgAnimator;
const RegisterComponent<UIMoyu> moyu;
const RegisterComponent<scrolling_panel> scrollingPanel;
const RegisterComponent<UIAnimatorFight> animatorFight;
const RegisterComponent<FifterChildPos> fifterChildPos;

void ShowOnly(SceneObject& parent, int from, int to) {
  for (int i = 0; i < static_cast<int>(parent.ChildCount()); ++i)
    parent.Child(static_cast<size_t>(i))->SetActive(i >= from && i <= to);
}

}  // namespace

void FrameAnimator::OnFrame() {
  if (!Playing() || FrameCount() == 0) return;
  // With speed 10 a picture lasts 10 ticks, a third of a second: counter 25 gives picture 2. The
  // small addition keeps a sum that rounding left at 9.9999 from holding picture 0 one frame
  // longer.
  int now = Truncate(counter / static_cast<float>(speed) + 1e-3f);
  if (now >= FrameCount()) {
    // Back to picture 0 before the cycle counts as over, so an animation that ends here still
    // rests on its first picture.
    counter = 0;
    now = 0;
    CycleOver();
  }
  counter += Time::Delta() * 30;
  if (std::exchange(shown, now) != now) ShowFrame(now);
}

void UIAnimator::Replay() { loopNow = 0; }

void UIAnimator::OnStarted() {
  // With loop 3 this starts at 3, so Playing is false until Replay sets it to 0.
  if (!Auto) loopNow = loop;
  if (gameObj) ShowFrame(0);
}
void UIAnimator::ShowFrame(int frame) { ShowOnly(*gameObj, frame, frame); }
void UIAnimator2::ShowFrame(int frame) { ShowOnly(*gameObj, 0, frame); }

Colour UIAnimator3::GetColor(std::string_view cstr) { return Colour::Hex(cstr.substr(0, 6)); }

void UIAnimator3::ShowFrame(int frame) {
  for (const Ref<Image>& image : (gameObj ? *gameObj : Object()).AllBelow<Image>())
    image->SetColour(Colors[static_cast<size_t>(frame)]);
}

void UIAnimator4::ShowFrame(int frame) {
  for (size_t i = 0; i < list.size(); ++i) list[i]->SetActive(static_cast<int>(i) <= frame);
}

void UIAnimator4::Play() { loop = true; }

void UIAnimator4::Stop() {
  loop = false;
  counter = 0;
  // Forgets the last picture, so that the next Play draws picture 0 even if it had stopped there.
  // FrameCount() lies past the last index and thus lights the whole list.
  shown = -1;
  ShowFrame(FrameCount());
}

void BgAnimator::OnStarted() {
  for (int i = 0; i < 5; ++i) {
    const Ref<SceneObject> frame = Object().Find(Format("Bg/Obj/BgLeft/Bg{}", i));
    if (!frame) break;
    frames.push_back(frame);
  }
}

void BgAnimator::ShowFrame(int frame) {
  for (size_t i = 0; i < frames.size(); ++i) frames[i]->SetActive(static_cast<int>(i) == frame);
}

void UIMoyu::ShowFrame(int frame) {
  constexpr int Stretched = 2;
  ShowOnly(Object(), frame, frame);
  if (frame == Stretched) Hop();
}

void UIMoyu::Hop() {
  constexpr float Rim = 480, Top = 270, Bottom = -300, Seconds = 0.4f;
  Vec3 place = Object().LocalPosition();
  place.y += Random::Range(40.0f, 70.0f);
  // Beyond a rim the step points back inwards: from x 490 it goes 10 to 20 to the left.
  place.x += place.x > Rim    ? Random::Range(-20.0f, -10.0f)
             : place.x < -Rim ? Random::Range(10.0f, 20.0f)
                              : Random::Range(-10.0f, 10.0f);
  Tween::MoveLocal(Object(), place, Seconds).Then([this] {
    const Vec3 now = Object().LocalPosition();
    if (now.y > Top) Object().SetLocalPosition({now.x, Bottom, now.z});
  });
}

void scrolling_panel::OnFixedStep() {
  // Whole pictures make no difference.
  const auto moved = [](float speed) { return static_cast<float>(std::fmod(Time::Now() * speed, 1)); };
  if (const Ref<Visual> visual = Get<Visual>())
    visual->OwnMaterial().textureOffset = {moved(scrollSpeed2), -moved(scrollSpeed)};
}

// Fire button

bool UIAnimatorFight::isDown() const { return _isdown; }

void UIAnimatorFight::OnEnabled() {
  if (!gameObj) return;
  alphas.assign(gameObj->ChildCount(), 0);
  for (size_t layer = 0; layer < alphas.size(); ++layer) Dim(layer, layer == 0 ? 1 : 0);
}

void UIAnimatorFight::Dim(size_t layer, float alpha) {
  // OnFrame relies on this at its turning point, where i / speed is one past the last layer.
  if (layer >= alphas.size()) return;
  alphas[layer] = alpha;
  gameObj->Child(layer)->GetOrAdd<Group>()->SetAlpha(Clamp01(alpha));
}

void UIAnimatorFight::OnFrame() {
  if (alphas.empty()) return;
  if (i < 1) {
    Dim(0, _isdown ? 0 : 1);
    Dim(1, _isdown ? 1 : 0);
  }
  // With 4 layers at speed 10 the turn comes at i 40. Only `down` ends there; `_isdown` still
  // tells that the button is pressed. speed must not be 0.
  if (i / speed == static_cast<int>(alphas.size())) down = false;
  for (size_t layer = 0; layer < alphas.size(); ++layer) Dim(layer, alphas[layer] - 0.5f);
  if (down) {
    if (i++ == 0) Object().SetLocalEuler({0, 0, static_cast<float>(Random::Range(0, 360))});
  } else {
    if (i < 1) return;
    // An even i drops by 2, an odd one by 3, so the way back meets 30, 20, 10 and 0; an odd speed
    // would miss every other layer. From 1 it lands on -2, hence the test for i >= 0 below.
    i -= i % 2 + 2;
  }
  if (i >= 0 && i % speed == 0) Dim(static_cast<size_t>(i / speed), 1);
}

// Stacks

void FifterChildPos::Stack(const std::vector<Ref<Rect>>& list, Vec2 direction, float gap, float indent) {
  float sum = 0;
  for (const Ref<Rect>& child : list) {
    child->SetAnchoredPosition(direction * sum + Vec2(indent, 0));
    // Two heights of 40 with gap 8.5 stand at 0 and -48.5, and the node becomes 97 high, as the
    // last gap counts too.
    sum += (direction.y != 0 ? child->Size().y : child->Size().x) + gap;
  }
  Rect& own = *Object().GetRect();
  own.SetSizeDelta(direction.y != 0 ? Vec2(own.SizeDelta().x, sum) : Vec2(sum, own.SizeDelta().y));
}

void FifterChildPos::RefreshChildPosy(const std::vector<Ref<Rect>>& list, DistriType type, float gap) {
  Stack(list, type == DistriType::垂直 ? Vec2(0, -1) : Vec2(1, 0), gap, 0);
}

void FifterChildPos::RefreshRuneChildPosy(const std::vector<Ref<Rect>>& list) { Stack(list, Vec2(0, -1), 8.5f, 10); }

void FifterChildPos::FifterChildSizDelta(Rect& obj, float x, float y) {
  obj.SetSizeDelta(obj.SizeDelta() + Vec2(x, y));
}
