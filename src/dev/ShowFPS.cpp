/*
 * Counts frames and, whenever more than half a second of real time has passed, writes the average
 * rate, the latest PingTime and the memory in use. Show creates the object and keeps it across
 * scenes; PingTime has to be set from outside.
 */
#include "dev/ShowFPS.h"

#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/ui/widgets.h"

namespace {
const RegisterComponent<ShowFPS> registered;
constexpr double f_UpdateInterval = 0.5;  // seconds
constexpr Colour Red{1, 0, 0, 1}, Yellow{1, 1, 0, 1}, Green{0, 1, 0, 1};
}  // namespace

void ShowFPS::Show() {
  const Ref<SceneObject> object = SceneObject::Make("ShowFPS");
  object->KeepAcrossScenes();
  object->Add<ShowFPS>();
}

// The limits belong to the worse colour: 99 is green, 100 yellow, 200 red.
Colour ShowFPS::PingColour(int milliseconds) { return milliseconds < 100 ? Green : milliseconds < 200 ? Yellow : Red; }

void ShowFPS::OnStarted() {
  const Ref<SceneObject> window = AddWindow({-2, -15}, {155, 124});
  rate = AddLabel({5, 20}, {150, 34}, 30, window);
  ping = AddLabel({5, 54}, {150, 34}, 30, window);
  memory = AddLabel({5, 88}, {60, 34}, 30, window);
  memory->Object().SetName("Memory");
  memory->takesTouches = true;  // what stands above and beside it covers buttons
  since = Time::Real();
}

void ShowFPS::OnFrame() {
  ++frames;
  const double length = Time::Real() - since;
  if (length <= f_UpdateInterval) return;
  // Divides by the time that really passed, not by the interval: 18 frames in 0.6 seconds make 30.
  const double measured = frames / length;
  rate->Set(Format("FPS:{:F2}", measured));
  rate->SetColour(measured >= 16 ? Yellow : Red);
  ping->Set(Format("Ping:{}ms", PingTime));
  ping->SetColour(PingColour(PingTime));
  memory->Set(Format("{}M", Device::MemoryInUse() >> 20));
  frames = 0;
  since = Time::Real();
}
