// The front feet of an ink-fish.
#include "core/SettingUtil.h"
#include "engine/anim/limbs.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/model/AppendObjectController.h"
#include "tests/fight/FightFixture.h"

namespace {

TEST_F(FightTest, AFishFeelsForTheGroundAhead) {
  Enter();
  StopRobots();
  const Vec3 place(0, 20, 0);
  const Ref<SceneObject> table = SceneObject::Make("table");
  table->SetLayer(SettingUtil::floorObjectLayer);
  // The box is 1 m high with its middle 0.5 below place, so its top is exactly at place. It
  // reaches 3 m from the middle, which leaves 0.2 m ahead of him at z = 2.8.
  table->SetPosition(place - Up * 0.5f);
  table->Add<BoxCollider>()->SetSize({6, 1, 6});
  Player().AddChangeModeMsgToCache();
  RunSeconds(1);
  const Ref<SceneObject> fish = Player().appendObjectController->cuttlefishObject;
  const auto lowestFoot = [&](Vec3 at) {  // how high above its place its lowest foot is
    Player().mCharactrerController->Teleport(at);
    Player().Object().SetLocalEuler(Vec3(0));
    RunSeconds(0.7f);
    // Heights are taken relative to the fish, so its own height cancels out. Without any Chain
    // both results would stay 10 and the comparison would fail.
    float lowest = 10;
    for (const Ref<Chain>& foot : fish->AllBelow<Chain>())
      lowest = std::min(lowest, foot->tip->Position().y - fish->Position().y);
    return lowest;
  };
  const float level = lowestFoot(place), edge = lowestFoot(place + Vec3(0, 0, 2.8f));
  EXPECT_LT(edge, level - 0.02f) << "they hang over the edge";
  TakeLog();
}

}  // namespace
