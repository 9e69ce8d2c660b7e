/*
 * Checks the aiming marks and the view of a running fight through the live CrosshairController and
 * the main camera. The fixture enters the fight and halts the robots before a test body starts, so
 * the player alone changes what is seen. Tests take a weapon, call the controller or move the
 * player, run frames, and then read nodes below "CrossHair/" or the camera's position. Where
 * something is animated, the simulated time between call and check is chosen to fall clearly
 * before or after its end.
 */
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/Item.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"

namespace {

class CrosshairTest : public FightTest {
 protected:
  void SetUp() override {
    FightTest::SetUp();
    Enter();
    StopRobots();
  }
  // Dereferences the instance unchecked, so it needs a running fight; SetUp enters one before a
  // test body can call this.
  static CrosshairController& Crosshair() { return *CrosshairController::Instance; }
  static Ref<SceneObject> Node(const std::string& path) { return Crosshair().Object().Find("CrossHair/" + path); }
  // Changes only the weapon in the player's info and tells the crosshair about it. It calls
  // neither TakeInHand nor SetSkill, as EveryWeapon does in Prepare.
  static void Take(int weapon) {
    Player().PlayerInfo->PWeapon = Item::GetItemByID(weapon);
    Crosshair().ChangeWeaponReset();
  }
};

TEST_F(CrosshairTest, EachWeaponHasItsOwn) {
  const std::pair<int, std::string> weapons[] = {{10001, "JQ"},  {10007, "JJQ"}, {12001, "SZ"}, {13001, "PPQ"},
                                                 {14001, "JTL"}, {15001, "LDP"}, {16001, "BS"}};
  for (const auto& [weapon, shown] : weapons) {
    Take(weapon);
    // Goes through all the siblings rather than looking up the expected one, so a crosshair left
    // on from the previous weapon fails too.
    for (const SceneObject* crosshair : Node("JQ")->Parent()->Children())
      EXPECT_EQ(crosshair->ActiveSelf(), crosshair->Name() == shown) << weapon << " " << crosshair->Name();
  }
  // The crosshair's parent moves by 0.75 for a degree of pitch from 18.75: at 40 that is 18.75 +
  // 30 = 48.75, at -45 it is 18.75 - 33.75 = -15.
  for (const auto& [pitch, height] : {std::pair(0.0f, 18.75f), {-45.0f, -15.0f}, {40.0f, 48.75f}}) {
    LiveForEver::CameraFlow->jiaodu_y = pitch;
    RunFrames();
    EXPECT_NEAR(Node("JQ")->Parent()->LocalPosition().y, height, 0.01f);
  }
  // The loop ended with weapon 16001, so BS is the crosshair that the change of form has to hide.
  Player().AddChangeModeMsgToCache();
  RunFrames();
  EXPECT_FALSE(Node("BS")->Active()) << "an ink-fish doesn't aim";
}

// Behind him are the wall around the map, a corner of it, and a container.
TEST_F(CrosshairTest, WithHisBackToAWallHeSeesAndShootsAhead) {
  // Each place comes with the turn that sets his back to the obstacle: at x = -49.5 he looks along
  // +x, in the corner diagonally inwards.
  const std::pair<Vec3, float> places[] = {
      {{-49.5f, 0.05f, -20}, 90.0f}, {{-49.5f, 0.05f, -29.5f}, 45.0f}, {{-20, 0.05f, -11.2f}, 0.0f}};
  for (const auto& [place, turn] : places) {
    Player().mCharactrerController->Teleport(place);
    Player().Object().SetEulerDegrees({0, turn, 0});
    RunSeconds(1);
    // The ray runs from a point 2.28 m above his feet to the camera; a hit would mean that
    // something stands between the two.
    const Vec3 head = Player().Position() + Up * 2.28f, way = Camera::Main()->Position() - head;
    EXPECT_FALSE(Physics::Ray(head, way, glm::length(way), SettingUtil::cameraRayHitLayer)) << turn;
    // The dot product is how far ahead of him the aimed point lies. A point caught on the wall
    // behind him would give a negative value.
    const Vec3 shot = Player().GetNormalAttackPoint(Player().attackSkill->Data) - Player().Position();
    EXPECT_GT(glm::dot(shot, Player().Object().ForwardAxis()), 3) << turn;
    EXPECT_TRUE(Camera::Main()->leftOut) << turn << ": his own head would be all that he sees";
  }
  // Out in the open the camera has to draw him again, so leftOut must not stick.
  Player().mCharactrerController->Teleport({-35, 0.05f, -20});
  RunSeconds(1);
  EXPECT_FALSE(Camera::Main()->leftOut);
}

TEST_F(CrosshairTest, BelowALowRoofTheViewIsBelowItToo) {
  constexpr float Low = 2.1f;
  const Vec3 place = Player().Position();
  const Ref<SceneObject> roof = SceneObject::Make("Roof");
  // The box is 0.4 high and its middle is 0.2 above Low, so its underside lies exactly 2.1 m above
  // his feet.
  roof->SetPosition(place + Up * (Low + 0.2f));
  roof->Add<BoxCollider>()->SetSize({16, 0.4f, 16});
  RunSeconds(1);
  EXPECT_LT(Camera::Main()->Position().y, place.y + Low);
}

TEST_F(CrosshairTest, MarksHitsKillsAndCharges) {
  Crosshair().ShowHitState();
  EXPECT_TRUE(Node("JQ/Hit")->Active());
  // A kill takes the hit mark away at once. Its own mark is still there after 0.7 s and gone after
  // 1.2 s.
  Crosshair().ShowKillState();
  EXPECT_FALSE(Node("JQ/Hit")->Active());
  RunSeconds(0.7);
  EXPECT_TRUE(Node("JQ/Kill")->Active());
  RunSeconds(0.5);
  EXPECT_FALSE(Node("JQ/Kill")->Active());

  // The resting height is read from the scene, so the check is on the spread of 10 and on the way
  // back, not on the layout.
  const float rest = Node("JQ/Com/Top")->LocalPosition().y;
  Crosshair().JQFireAniStart();
  RunSeconds(0.4);
  EXPECT_NEAR(Node("JQ/Com/Top")->LocalPosition().y, rest + 10, 0.01f);
  Crosshair().JQFireAniEnd();
  RunSeconds(0.4);
  EXPECT_NEAR(Node("JQ/Com/Top")->LocalPosition().y, rest, 0.01f);

  Take(14001);
  const Image& barrels = *Node("JTL/Xuli")->Get<Image>();
  int calls = 0;
  Crosshair().GatingBeginXuliCrossHair(1, [&] { ++calls; });
  RunSeconds(0.5);
  // Half of a charge of one second fills half of the image; the tolerance leaves room for a frame
  // or two.
  EXPECT_NEAR(barrels.fill, 0.5f, 0.08f);
  // By the last check 1.1 s have passed since the charge began, longer than it takes. That calls
  // is still 0 shows that ending it also cancels the callback of the beginning.
  Crosshair().GatlingEndXuliCrossHair(1, {});
  RunSeconds(0.6);
  EXPECT_EQ(barrels.fill, 0);
  EXPECT_EQ(calls, 0);

  Take(10007);
  // Both runs last 1.1 s for a charge of one second. Left alone, it calls back once and leaves the
  // scale at 0.5; ended at half time, it calls nothing and the scale is 1 again.
  for (const bool endsEarly : {false, true}) {
    calls = 0;
    Crosshair().JujiBeginXuliCrossHair(1, [&] { ++calls; });
    RunSeconds(0.5);
    if (endsEarly) Crosshair().JujiEndXuliCrossHair();
    RunSeconds(0.6);
    EXPECT_EQ(calls, endsEarly ? 0 : 1);
    EXPECT_NEAR(Node("JJQ/Xuli")->LocalScale().x, endsEarly ? 1 : 0.5f, 0.01f);
  }
  TakeLog();
}

TEST_F(CrosshairTest, AMechHasItsOwnAndShowsItsCharge) {
  ASSERT_TRUE(JiJiaControl::JiJiaCall(Player(), JiJiaType::守护者));
  RunSeconds(2.5);
  EXPECT_TRUE(Node("Mech")->Active());
  EXPECT_FALSE(Node("JQ")->Active());
  // The muzzle is captured once, but the glow is looked up at each call, as its clone may not
  // exist yet. A missing one counts as not glowing.
  const auto glows = [muzzle = Player().appendObjectController->jijiaControll->mech_shootGunPos1] {
    const Ref<SceneObject> glow = muzzle->Find("qiangkou_xuli(Clone)");
    return glow && glow->Active();
  };
  Player().jijiaSkill->UserSkillStart();
  RunSeconds(0.5);
  EXPECT_GT(Node("Mech/Xuli")->Get<Image>()->fill, 0.2f);
  EXPECT_FALSE(glows());
  // Half a second of charging has passed already, so another full CXuliTime surely reaches its
  // end.
  RunSeconds(Player().jijiaSkill->Data.CXuliTime);
  EXPECT_TRUE(glows()) << "it is ready";
  Player().jijiaSkill->UserSkillEnd();
  EXPECT_FALSE(glows());
  EXPECT_EQ(Node("Mech/Xuli")->Get<Image>()->fill, 0);
  JiJiaControl::JiJiaLeave(Player());
  EXPECT_TRUE(Node("JQ")->Active());
}

}  // namespace
