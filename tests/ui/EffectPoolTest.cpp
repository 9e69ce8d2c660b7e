// Effects that have ended are used again, each by one user at a time.
#include "tests/Fixture.h"
#include "ui/EffectRecoveryManager.h"

namespace {

using Effects = EffectRecoveryManager;

// A Ref compares by object, so EXPECT_EQ(take(), first) proves reuse and EXPECT_NE proves that
// another object was handed out.
TEST_F(ClientTest, EffectsComeBackOnceHoweverTheyEnd) {
  const std::string name = "Bombqiqiu", key = Effects::KeyOf(name);
  const auto take = [&] {
    const Ref<SceneObject> effect = Effects::GetEffectObject(name);
    effect->SetActive(true);
    return effect;
  };
  const std::function<void(SceneObject&)> ends[] = {
      [](SceneObject& effect) { effect.SetActive(false); },
      [](SceneObject& effect) { effect.Get<RecoveryTime>()->WaitForRecoveryWithTime(); },
      [&](SceneObject& effect) { Effects::AddEffectGameObjectToUnsingDic(key, effect); },
      [this](SceneObject&) { RunSeconds(21); },
  };
  const Ref<SceneObject> first = take();
  // Each ending must hide the effect, take it off the list of those in use and leave it for the
  // next taker. The second effect is destroyed at once, so that the next round can't get it
  // instead of `first`.
  for (const auto& end : ends) {
    end(*first);
    EXPECT_FALSE(first->Active());
    EXPECT_TRUE(Effects::InUse(key).empty());
    EXPECT_EQ(take(), first);
    const Ref<SceneObject> second = take();
    EXPECT_NE(second, first) << "two users have the same effect";
    second->DestroyNow();
  }
  // Its holder hides it and shows it again without a new take, so being hidden for a moment must
  // not leave it free for others.
  first->SetActive(false);
  first->SetActive(true);
  EXPECT_NE(take(), first) << "it was shown again by who had it";
  Effects::ClearAll();
  EXPECT_FALSE(first);
  EXPECT_TRUE(Effects::InUse(key).empty());
}

}  // namespace
