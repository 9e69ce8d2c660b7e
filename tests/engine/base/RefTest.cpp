/*
 * Checks that references and event handlers end together with what they belong to. A Ref reads as
 * empty once its target is destroyed or starts a new life, and using it then throws Missing.
 * Events bind handlers to a Scope or a tracked object, and survive handlers that throw or that
 * change the list during a call.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/event.h"
#include "engine/base/log.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Bomb : Tracked {
  int fuse = 3;
  Event<int> ticked;
  void Tick(int seconds) { fuse -= seconds; }
};

std::string FaultOf(const std::function<void()>& call) {
  try {
    call();
  } catch (const Missing& fault) {
    return fault.what();
  }
  // Empty text means that nothing was thrown, so a search for the name in it fails too.
  return {};
}

TEST(Refs, ReadAsEmptyOnceTheirTargetIsGone) {
  auto bomb = std::make_unique<Bomb>();
  const Ref<Bomb> ref = *bomb;
  EXPECT_EQ(ref->fuse, 3);
  bomb.reset();
  EXPECT_FALSE(ref);
  EXPECT_EQ(ref, nullptr);
  EXPECT_THAT(FaultOf([&] { ref->fuse = 1; }), HasSubstr("Bomb"));

  // The next object takes over the life cell of the last one, and perhaps its memory.
  const Bomb next;
  EXPECT_FALSE(ref);
}

TEST(Refs, LetPooledObjectsComeBackUnderANewLife) {
  Bomb bomb;
  const Ref<Bomb> thrown = bomb;
  // The object stays usable: references from before are empty, while new ones hold.
  bomb.EndLife();
  EXPECT_FALSE(thrown);
  EXPECT_TRUE(Ref<Bomb>(bomb));
  const Bomb copy = bomb;
  bomb.EndLife();
  EXPECT_EQ(Ref<const Bomb>(copy)->fuse, 3) << "a copy has a life of its own";
}

TEST(Events, CallHandlersInOrderOverASnapshot) {
  Event<> event;
  Scope first, second, third;
  std::vector<std::string> called;
  event.Add(first, [&] {
    called.push_back("first");
    // Removing acts from the next call on, as the snapshot still has the second handler. Closing a
    // scope acts at once, and a handler added now waits for the next call.
    event.Remove(second);
    third.Close();
    event.Add(first, [&] { called.push_back("new"); });
  });
  event.Add(second, [&] { called.push_back("removed meanwhile"); });
  event.Add(third, [&] { called.push_back("closed meanwhile"); });
  event();
  EXPECT_THAT(called, ElementsAre("first", "removed meanwhile"));
}

TEST(Events, EndOnlyTheHandlerThatThrows) {
  std::vector<std::string> log;
  SetLogListener([&](LogLevel, std::string_view line) { log.emplace_back(line); });
  Event<int> event;
  Scope scope;
  int sum = 0;
  // An empty Ref throws on each call; the handler after it must still run.
  event.Add(scope, [](int) { Ref<Bomb>()->fuse = 0; });
  event.Add(scope, [&](int value) { sum += value; });
  for (int i = 0; i < 100; ++i) event(1);
  // The listener refers to the local log, so it is taken off before that goes out of scope.
  SetLogListener({});
  EXPECT_EQ(sum, 100);
  ASSERT_EQ(log.size(), 7u) << "told at 1, 2, 4 ... 64";
  EXPECT_THAT(log.back(), testing::AllOf(HasSubstr("event: "), HasSubstr("Bomb"), HasSubstr("64")));
}

TEST(Events, RemoveTheLastEqualMethod) {
  Bomb bomb;
  bomb.ticked.Add(&bomb, &Bomb::Tick);
  bomb.ticked.Add(&bomb, &Bomb::Tick);
  bomb.ticked.Remove(&bomb, &Bomb::Tick);
  bomb.ticked(1);
  // One of the two equal handlers is left, so the fuse goes from 3 to 2 and not to 1.
  EXPECT_EQ(bomb.fuse, 2);
  bomb.ticked.Remove(&bomb, &Bomb::Tick);
  EXPECT_TRUE(bomb.ticked.Empty());
}

TEST(Calls, ThatAreNotBuiltYetAnswerAtOnce) {
  std::optional<bool> answer;
  Pending("Shop::Buy", std::function<void(const bool&)>([&](bool bought) { answer = bought; }));
  // An optional tells an answer of false from no answer at all.
  EXPECT_EQ(answer, false);
}

}  // namespace
