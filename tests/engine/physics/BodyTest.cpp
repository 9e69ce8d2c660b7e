/*
 * Checks moving bodies, the contacts they report and how character bodies take part in both. A
 * diary component on an object notes the names it touched and parted from, so tests can compare
 * whole lists and catch contacts told twice. The fixture lays a floor whose top is at y 0 and
 * makes balls that carry a collider, a body and a diary. Contacts arrive while frames run, so each
 * test moves something, lets time pass and then reads the diary.
 */
#include "engine/physics/colliders.h"
#include "engine/render/mesh.h"
#include "tests/Fixture.h"

namespace {

// Writes down what happens to its object.
class Diary : public Component {
 public:
  std::vector<std::string> began, ended;
  int stays = 0;
  Vec3 point{0}, normal{0};
  std::function<void(Diary&)> then;

  void OnContactBegan(const Contact& contact) override {
    began.push_back(contact.Object().Name());
    point = contact.point;
    normal = contact.normal;
    // Runs inside the contact callback, so a test can change, move or destroy the body at the very
    // moment it is being told.
    if (then) then(*this);
  }
  void OnContactStays(const Contact&) override { ++stays; }
  void OnContactEnded(const Contact& contact) override { ended.push_back(contact.Object().Name()); }
};

class BodyTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    floor = SceneObject::Make("floor");
    floor->SetPosition({0, -0.5f, 0});
    floor->Add<BoxCollider>()->SetSize({50, 1, 50});
  }
  // With a radius of 0.25 a ball at rest on the floor has its centre at y 0.25.
  Ref<SceneObject> Ball(Vec3 position, std::string_view name = "ball") {
    Ref<SceneObject> ball = SceneObject::Make(name);
    ball->SetPosition(position);
    ball->Add<SphereCollider>()->SetRadius(0.25f);
    ball->Add<Body>();
    ball->Add<Diary>();
    return ball;
  }
  Ref<SceneObject> floor;
};

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(BodyTest, ABallFallsAndTellsWhatItMet) {
  const Ref<SceneObject> ball = Ball({0, 3.25f, 0});
  RunSeconds(0.5);
  // Bodies fall at 15: after half a second that is 1.875 of way and 7.5 of speed. The floor is 3
  // below the ball and takes about 0.63 seconds to reach, so it is still in the air here.
  EXPECT_NEAR(ball->Position().y, 3.25f - 15 * 0.5f * 0.5f / 2, 0.2f);
  EXPECT_NEAR(ball->Get<Body>()->Velocity().y, -7.5f, 0.5f);
  RunSeconds(1);
  const Ref<Diary> diary = ball->Get<Diary>();
  EXPECT_NEAR(ball->Position().y, 0.25f, 0.03f);
  // Exactly one entry: resting on the floor must count as stays and not as new beginnings.
  EXPECT_THAT(diary->began, ElementsAre("floor"));
  EXPECT_GT(diary->stays, 10);
  EXPECT_TRUE(Near(diary->normal, Up, 1e-3f));
  EXPECT_NEAR(diary->point.y, 0, 0.1f);
  ball->SetPosition({0, 5, 0});
  RunFrames(2);
  EXPECT_THAT(diary->ended, ElementsAre("floor"));
}

// Its own gravity, as throws are computed: it arrives when and where it should.
TEST_F(BodyTest, AThrownBodyArrivesInTime) {
  const Ref<SceneObject> ball = Ball({0, 1, 0});
  const Ref<Body> body = ball->Get<Body>();
  const Vec3 target(6, 2, 3);
  constexpr float Time = 0.8f;
  // The straight speed plus half of what gravity takes during the flight. Falling costs 15 * 0.64
  // / 2 = 4.8 of height, and the added 6 over 0.8 seconds gives back 4.8.
  body->SetVelocity((target - ball->Position()) / Time + Vec3(0, Time * 15 / 2, 0));
  ball->SetEulerDegrees({0, 45, 0});  // turning it costs no speed
  RunSeconds(Time);
  EXPECT_LT(glm::distance(ball->Position(), target), 0.3f);
  body->gravity = false;
  body->SetVelocity({0, 1, 0});
  const float height = ball->Position().y;
  RunSeconds(1);
  EXPECT_NEAR(ball->Position().y, height + 1, 0.05f);
}

TEST_F(BodyTest, ABombLeavesTheHandOfItsThrower) {
  const Ref<SceneObject> thrower = SceneObject::Make("thrower"), arm = SceneObject::Make("arm", thrower);
  thrower->Add<CharacterBody>();
  arm->SetLocalPosition({0, 1, 0.5f});
  arm->Add<BoxCollider>();
  for (const bool ignored : {true, false}) {
    // The ball starts right inside the arm's collider. The arm is a child of the thrower, so
    // ignoring the pair must reach the colliders below the object that was named. The second round
    // shows that there is a contact when nothing is ignored.
    const Ref<SceneObject> ball = Ball({0, 1, 0.5f});
    ball->Get<Body>()->continuous = true;
    Physics::SetPairIgnored(thrower, ball, ignored);
    ball->Get<Body>()->SetVelocity({0, 2, 8});
    RunFrames(4);
    EXPECT_EQ(ball->Get<Diary>()->began.empty(), ignored);
    ball->DestroyNow();
  }
}

TEST_F(BodyTest, ACallbackMayDoAnythingToItsBody) {
  // The ball falls 0.25 to the floor in about 0.18 seconds, so the callback has run well before
  // the half second is over. The returned Ref tests false once its object is destroyed.
  const auto drop = [&](std::function<void(Diary&)> then) {
    const Ref<SceneObject> ball = Ball({0, 0.5f, 0});
    ball->Get<Diary>()->then = std::move(then);
    RunSeconds(0.5);
    return ball;
  };
  const Ref<SceneObject> stopped = drop([](Diary& diary) {
    diary.Get<Body>()->gravity = false;
    diary.Get<Body>()->SetVelocity(Vec3(0));
    diary.Get<SphereCollider>()->SetEnabled(false);
  });
  const float height = stopped->Position().y;
  RunSeconds(0.5);
  EXPECT_NEAR(stopped->Position().y, height, 1e-3f);
  EXPECT_FALSE(drop([](Diary& diary) { diary.Object().Destroy(); }));
  EXPECT_FALSE(drop([](Diary& diary) { diary.Object().DestroyNow(); }));
  const Ref<SceneObject> stuck = drop([&](Diary& diary) {
    // Without a body and as a child of the floor, the ball is carried by its parent: the floor
    // rises by 5.5, and the ball from about 0.25 to above 5.
    diary.Object().SetParent(floor);
    diary.Object().Remove(*diary.Get<Body>().Get());
  });
  floor->SetPosition({0, 5, 0});
  EXPECT_GT(stuck->Position().y, 5);
}

TEST_F(BodyTest, LayersThatDontMeetPass) {
  Physics::SetLayersMeet(3, 0, false);
  // Both fall onto the same floor; the second ball stays on layer 0 and shows that the floor still
  // holds others.
  const Ref<SceneObject> ghost = Ball({0, 1, 0}), ball = Ball({2, 1, 0});
  ghost->SetLayer(3);
  RunSeconds(1);
  EXPECT_LT(ghost->Position().y, -1);
  EXPECT_GT(ball->Position().y, 0);
  // The rule belongs to the layers and not to a body, so it is put back for whatever runs next.
  Physics::SetLayersMeet(3, 0, true);
}

TEST_F(BodyTest, FastThingsNeedToBeContinuous) {
  const Ref<SceneObject> wall = SceneObject::Make("wall");
  wall->SetPosition({0, 5, 5.03f});
  wall->Add<BoxCollider>()->SetSize({10, 10, 0.05f});
  const Ref<SceneObject> ball = Ball({0, 5, 0});
  const Ref<Body> body = ball->Get<Body>();
  body->continuous = true;
  // At 80 a second, a step of a sixtieth would carry the ball 1.33 on, far more than its width and
  // the wall's together, so it could pass from one side to the other without ever touching.
  body->SetVelocity({0, 0, 80});
  RunSeconds(0.3);
  EXPECT_LT(ball->Position().z, 5);
  EXPECT_THAT(ball->Get<Diary>()->began, testing::Contains("wall"));
}

TEST_F(BodyTest, AWalkerAndWhatItRunsIntoHearOfIt) {
  const Ref<SceneObject> walker = SceneObject::Make("walker"), rail = SceneObject::Make("rail");
  rail->SetPosition({0, 0.5f, 2});
  rail->Add<BoxCollider>()->SetSize({5, 1, 1});
  const Ref<Diary> told = rail->Add<Diary>(), own = walker->Add<Diary>();
  const Ref<CharacterBody> body = walker->Add<CharacterBody>();
  for (int i = 0; i < 20; ++i) {
    body->Move({0, -0.1f, 0.1f});
    RunFrames();
  }
  EXPECT_THAT(own->began, ElementsAre("floor", "rail"));
  EXPECT_THAT(own->ended, IsEmpty());
  EXPECT_THAT(told->began, ElementsAre("walker"));
  // Each side gets the normal that points toward itself, so the two are opposite. The walker's
  // diary holds the normal of its latest contact, the rail.
  EXPECT_TRUE(Near(own->normal, -Forward, 1e-2f));
  EXPECT_TRUE(Near(told->normal, Forward, 1e-2f));
  body->Move({0, -0.1f, -1});
  RunFrames(2);
  EXPECT_THAT(told->ended, ElementsAre("walker"));
}

TEST_F(BodyTest, AShortTouchBetweenTwoStepsIsTold) {
  const Ref<SceneObject> walker = SceneObject::Make("walker"), pad = SceneObject::Make("pad");
  pad->SetPosition({0, 1, 1.1f});
  pad->Add<BoxCollider>();
  const Ref<Diary> told = pad->Add<Diary>();
  const Ref<CharacterBody> body = walker->Add<CharacterBody>();
  // The first move reaches the pad and the second leaves it again, with frames of 0.008 seconds.
  // The last one stands still and gives the contact time to be told.
  for (const float way : {0.2f, -0.5f, 0.0f}) {
    body->Move({0, 0, way});
    Engine::Step(0.008f);
  }
  EXPECT_THAT(told->began, ElementsAre("walker"));
}

TEST_F(BodyTest, ATriggerTellsWhatMovesInside) {
  const Ref<SceneObject> area = SceneObject::Make("area"), fighter = SceneObject::Make("fighter");
  area->SetPosition({0, 0.5f, 0});
  const Ref<BoxCollider> box = area->Add<BoxCollider>();
  box->SetSize({2, 1, 2});
  box->SetTrigger(true);
  const Ref<Diary> diary = area->Add<Diary>();
  fighter->SetPosition({3, 0, 0});
  fighter->Add<CharacterBody>();
  RunFrames(3);
  // The trigger's lower side touches the floor, but neither of them moves.
  EXPECT_THAT(diary->began, IsEmpty()) << "the floor stands still";
  fighter->SetPosition({1.2f, 0, 0});
  RunFrames(3);
  EXPECT_THAT(diary->began, ElementsAre("fighter"));
  // The other one moves as well.
  area->SetPosition({-3, 0.5f, 0});
  RunFrames(3);
  EXPECT_THAT(diary->ended, ElementsAre("fighter"));
  // Once the area itself is moved, the resting floor counts as met too, and the fighter it left
  // behind has ended.
  EXPECT_THAT(diary->began, ElementsAre("fighter", "floor"));
}

TEST_F(BodyTest, ABodyPlacedByCodePushes) {
  const Ref<SceneObject> ball = Ball({0, 0.25f, 1}), sledge = SceneObject::Make("sledge");
  sledge->SetPosition({0, 0.5f, 0});
  sledge->Add<BoxCollider>();
  const Ref<Body> body = sledge->Add<Body>();
  body->moved = true;
  for (int i = 0; i < 30; ++i) {
    // The last place is z 2.9, so the ball in front must have been pushed past 3.4. Gravity
    // doesn't pull at a body moved this way, hence the unchanged height.
    sledge->SetPosition({0, 0.5f, static_cast<float>(i) * 0.1f});
    RunFrames();
  }
  EXPECT_GT(ball->Position().z, 3.4f);
  EXPECT_NEAR(sledge->Position().y, 0.5f, 1e-4f);
}

}  // namespace
