/*
 * Averages the frame rate over at least half a second of real time and writes it to a label with
 * ping and memory. Show builds the panel and adds this component to it; OnStarted then creates the
 * label and starts the clock, both of which OnFrame needs.
 */
#include "core/ShowFPS.h"

#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

static constexpr double UpdateInterval = 0.5;  // seconds
static constexpr int OnTop = 400;

void ShowFPS::Show() {
  const Ref<SceneObject> panel = SceneObject::Make("ShowFPS", GameCache::UIParent->Parent());
  panel->Add<Rect>()->SetAnchors(Vec2(0, 1), Vec2(0, 1));
  panel->GetRect()->SetSizeDelta({150, 90});
  panel->GetRect()->SetAnchoredPosition({80, -120});
  panel->Add<Canvas>()->SetOrder(OnTop);
  panel->Add<Image>()->SetColour({0, 0, 0, 0.5f});
  panel->Add<ShowFPS>();
}

void ShowFPS::OnStarted() {
  const Ref<SceneObject> node = SceneObject::Make("Text", Object());
  node->Add<Rect>()->SetAnchors(Vec2(0), Vec2(1));
  node->GetRect()->Fill();
  label = node->Add<Text>();
  label->takesTouches = false;
  since = Time::Real();
}

void ShowFPS::OnFrame() {
  ++frames;
  const double length = Time::Real() - since;
  if (length < UpdateInterval) return;
  // Divides by the time really passed, not by the interval: 33 frames in 0.55 s give 60.
  const double rate = frames / length;
  const char* const rateColour = rate >= 16 ? "#ffff00" : "#ff0000";
  const char* const pingColour = PingTime < 100 ? "#00ff00" : PingTime < 200 ? "#ffff00" : "#ff0000";
  // The shift by 20 turns bytes into units of 1,048,576.
  label->Set(Format("<color={}>FPS:{:F2}</color>\n<color={}>Ping:{}ms</color>\n{}M", rateColour, rate, pingColour,
                    PingTime, Device::MemoryInUse() >> 20));
  frames = 0;
  since = Time::Real();
}

void ShowFPS::OnDrag(const PointerEvent& event) {
  Rect& rect = *Object().GetRect();
  // The pointer's move is in pixels and the position in interface units, hence the division.
  rect.SetAnchoredPosition(rect.AnchoredPosition() + event.moved / Interface::PixelsPerUnit());
}
