/*
 * Gives the stall's methods small, predictable results, so that a caller can tell whether
 * arguments and return values came through intact. Between them they pass numbers, text,
 * references, pointers, callbacks, JSON, optionals and coroutines. Most only compute from their
 * arguments, while Take and Open change the stall itself.
 */
#include "Stall.h"

static const RegisterComponent<Stall> registered;

// The hidden number counts too: id 3, hidden 2 and count 4 give 20.
int Ware::Price(int count) const { return count * (id + hidden); }

int Stall::Add(int a, int b) { return a + b; }
int Stall::Add(int a, int b, int c) { return a + b + c; }
int Stall::Twice(int number) { return number * 2; }
std::string Stall::Greet(const std::string& name, bool loudly) const { return "hello " + name + (loudly ? "!" : ""); }
const std::string& Stall::Title() { return title; }
Vec3 Stall::Shift(Vec3 place, float by) { return place + by; }
Mood Stall::Worse(Mood) { return Mood::Angry; }
// An empty argument falls back to this stall's own neighbour. The result may be empty either way.
Ref<Stall> Stall::Neighbour(Ref<Stall> from) { return from ? from->next : next; }
// On a tie this stall wins, as only strictly more coins count.
Stall* Stall::Richer(Stall& other) { return other.coins > coins ? &other : this; }
std::string Stall::Describe(const Ware& ware) { return ware.name + " " + std::to_string(ware.Price(1)); }
void Stall::Rename(Ware& ware, std::string_view name) { ware.name = name; }
// The amount goes in and out: taking 30 of 100 leaves 70 coins, sets the caller's amount to 0 and
// adds one receipt. A refusal changes nothing.
bool Stall::Take(int& amount, std::vector<std::string>& receipt) {
  if (amount > coins) return false;
  coins -= amount;
  amount = 0;
  receipt.emplace_back("paid");
  return true;
}
// Sorts its own copy, so the caller's list keeps its order. Wares with equal ids may end up in any
// order.
std::vector<Ware> Stall::Sorted(std::vector<Ware> list) {
  std::sort(list.begin(), list.end(), [](const Ware& a, const Ware& b) { return a.id < b.id; });
  return list;
}
Json Stall::Answer(const Json& question) {
  return Json::Of({{"asked", question["what"]}, {"list", Json::List({1, 2.5})}});
}
// Answers before it returns, and a number of 0 is answered with false.
void Stall::Ask(int number, std::function<void(bool, const Json&)> answer) {
  if (answer) answer(number > 0, Json::Of({{"number", number}}));
}
// A callback that returns the length gives 3 + 5 = 8. C++ doesn't fix which of the two calls runs
// first.
int Stall::Count(std::function<int(const std::string&)> count) { return count("one") + count("three"); }
// A given ware comes back as the same shared object. Otherwise the caller gets a copy of the first
// ware, so changing it leaves the list alone.
std::shared_ptr<Ware> Stall::Wrap(std::shared_ptr<Ware> ware, Own<Ware> paper) {
  return ware ? ware : wares.empty() ? nullptr : std::make_shared<Ware>(wares[0]);
}
std::optional<std::string> Stall::Maybe(std::optional<int> number) {
  if (!number) return std::nullopt;
  return std::to_string(*number);
}
void Stall::Fail() { next->Fail(); }
int Stall::Secret(int number) { return number + 1000; }

Routine Stall::Open(int steps) {
  for (int i = 0; i < steps; ++i) {
    // Waits before it counts, so opened is still unchanged when the first wait begins.
    co_await NextFrame();
    ++opened;
  }
}
// No coroutine itself: it hands on the routine of Open, so 3 steps count to 6.
Routine Stall::OpenTwice(int steps) { return Open(steps * 2); }
