/*
 * Four independent readouts: a repeated ping, the allocator's heap, two paint coordinates and a
 * growing list of lines. The ping works in a loop through OnFrame, which shows an answer and
 * orders the next one a second later.
 */
#include "dev/TestReadouts.h"

#include "dev/ShowFPS.h"
#include "engine/device/device.h"
#include "engine/ui/widgets.h"

namespace {
const RegisterComponent<TestPing> ping;
const RegisterComponent<TestManagedHeap> heap;
const RegisterComponent<UITestUV> uv;
const RegisterComponent<TestShowLabel> lines;
constexpr int NoNetwork = 460;  // shown without one
}  // namespace

void TestPing::OnStarted() {
  label = AddLabel({10, 50}, {200, 50}, 40);
  SendPing();
}

void TestPing::OnFrame() {
  const bool online = Device::Reachability() != Network::None;
  if (online && !(ping && ping->Done())) return;
  const int time = online ? ping->Milliseconds() : NoNetwork;
  if (online) {
    // Dropping the finished ping keeps the next frames from reading the same answer again; OnFrame
    // then waits until SendPing has stored a new one.
    ping.reset();
    After(1, [this] { SendPing(); });
  }
  // The former text stays until a ping succeeds.
  if (time < 0) return;  // no answer
  label->Set(online ? Format("ping:{}ms", time) : std::to_string(time));
  label->SetColour(ShowFPS::PingColour(time));
}

void TestManagedHeap::OnFrame() {
  const auto [used, size] = Device::Heap();
  UsedSize->Set(Format("{}M", used >> 20));
  // The part of the heap not in use: 64M with 40M used shows 24M.
  ReservedSize->Set(Format("{}M", (size - used) >> 20));
  HeapSize->Set(Format("{}M", size >> 20));
}

void UITestUV::OnStarted() {
  first = AddLabel({10, 50}, {800, 100}, 30);
  second = AddLabel({10, 200}, {800, 100}, 30);
  for (const Ref<Text>& line : {first, second}) line->SetColour({1, 0, 0, 1});
  SetUV({}, {});
}

void UITestUV::SetUV(Vec2 uv1, Vec2 uv2) {
  first->Set(Format("站立点--- UV1坐标信息: x{},y :{}", uv1.x, uv1.y));
  second->Set(Format("站立点---UV2坐标信息: x{},y :{}", uv2.x, uv2.y));
}

void TestShowLabel::AddLabel(std::string_view text) {
  constexpr float LineHeight = 30;
  // The grid grows by one line's height for the copy that joins it.
  grid->SetHeight(grid->Size().y + LineHeight);
  SceneObject::Copy(label->Object(), label->Object().Parent())->Get<Text>()->Set(text);
}
