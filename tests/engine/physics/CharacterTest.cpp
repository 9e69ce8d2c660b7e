/*
 * Checks how a character body walks, climbs, slides, rides and collides. A walker component turns
 * a wanted velocity into one Move for each frame and adds the fall; tests set its sideways
 * velocity through Go, which also runs the frames, or call Move themselves when they want exact
 * distances. Ground and obstacles are built from boxes, slopes and meshes. The expected positions
 * come from speed times time and from the small gap a body keeps to whatever it touches.
 */
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/mesh.h"
#include "tests/Fixture.h"

namespace {

// Walks as fighters do: a steady push down on the ground, gravity in the air.
class Walker : public Component {
 public:
  Vec3 velocity{0};
  void OnFrame() override {
    const Ref<CharacterBody> body = Get<CharacterBody>();
    // Grounded tells how the previous Move ended. On the ground the speed is set and not added to,
    // so standing for long doesn't build up a fall, while the push keeps the feet down on steps
    // and slopes.
    if (body->Grounded())
      velocity.y = -10;
    else
      velocity.y -= 24 * Time::Delta();
    body->Move(velocity * Time::Delta());
  }
};

class CharacterTest : public ClientTest {
 protected:
  // By its lower left front corner.
  Ref<SceneObject> Block(Vec3 corner, Vec3 size) {
    Ref<SceneObject> object = SceneObject::Make("block");
    object->SetPosition(corner + size * 0.5f);
    object->Add<BoxCollider>()->SetSize(size);
    return object;
  }
  Ref<CharacterBody> Person(Vec3 feet) {
    Ref<SceneObject> object = SceneObject::Make("person");
    object->SetPosition(feet);
    Ref<CharacterBody> body = object->Add<CharacterBody>();
    object->Add<CapsuleCollider>()->SetCentre({0, 1, 0});  // no obstacle for itself
    return body;
  }
  // For `seconds` at a velocity; the walk's own gravity comes on top.
  void Go(Ref<CharacterBody> body, Vec3 velocity, float seconds, float rate = 30) {
    // The same walker is used again by later calls and just x and z are replaced, so a fall that
    // has begun goes on into the next leg.
    const Ref<Walker> walker = body->Object().GetOrAdd<Walker>();
    walker->velocity.x = velocity.x;
    walker->velocity.z = velocity.z;
    // Rounded because a product such as 1.4 * 30 may come out just below 42, and cutting it off
    // would lose a frame.
    for (int i = 0, count = static_cast<int>(std::round(seconds * rate)); i < count; ++i) Engine::Step(1 / rate);
  }
  // A slope that rises toward +z from `from`, 4 wide.
  void Slope(Vec3 from, float length, float degrees) {
    Ref<SceneObject> object = SceneObject::Make("slope");
    // The turn has to come before the position, which is worked out from the turned axes: half the
    // length forward and half the thickness down. That puts `from` in the middle of the lower edge
    // of the upper face.
    object->SetEulerDegrees({-degrees, 0, 0});
    object->SetPosition(from + object->ForwardAxis() * (length * 0.5f) - object->UpAxis() * 0.5f);
    object->Add<BoxCollider>()->SetSize({4, 1, length});
  }
};

TEST_F(CharacterTest, StandsAHairAboveTheFloor) {
  Block({-5, -1, -5}, {10, 1, 10});
  const Ref<CharacterBody> body = Person({0, 1, 0});
  Go(body, Vec3(0), 1);
  EXPECT_TRUE(body->Grounded());
  const float gap = body->Position().y;
  EXPECT_GT(gap, 0.02f);
  EXPECT_LT(gap, 0.08f);
  // The ray starts at the feet. Thanks to the gap that is outside the block, so it finds the
  // ground.
  const Hit hit = Physics::Ray(body->Position(), -Up, 0.1f);
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit.Object().Name(), "block");
}

TEST_F(CharacterTest, SeamsAndCornersDontHoldIt) {
  // Floor and wall are made of ten pieces each, with a seam at every unit for the body to catch
  // on.
  for (int i = 0; i < 10; ++i) {
    Block({-5, -1, static_cast<float>(i)}, {10, 1, 1});
    Block({1, 0, static_cast<float>(i)}, {1, 3, 1});
  }
  const Ref<CharacterBody> body = Person({0, 0.05f, 0.5f});
  Go(body, {0, 0, 4}, 1);
  EXPECT_NEAR(body->Position().z, 4.5f, 0.02f);
  Go(body, {4, 0, 4}, 1);  // along the wall
  EXPECT_TRUE(body->HitSides());
  EXPECT_NEAR(body->Position().z, 8.5f, 0.05f);
  // The wall begins at x 1. The radius of 0.5 and the gap of 0.03 leave 0.47, and walking against
  // it took nothing from the way along it.
  EXPECT_NEAR(body->Position().x, 0.47f, 0.02f);
  // Round a post that stands half in the way.
  Block({-2.4f, 0, 5}, {1, 3, 1});
  // The post reaches to x -1.4 and the body from -1.7 on, so they overlap by 0.3. Getting below z
  // 4 means it slid round and did not stop in front.
  body->Teleport({-1.2f, 0.05f, 8});
  Go(body, {0, 0, -4}, 1.5f);
  EXPECT_LT(body->Position().z, 4);
}

TEST_F(CharacterTest, ClimbsStepsUpToItsLimit) {
  Block({-5, -1, -5}, {10, 1, 30});
  for (int i = 0; i < 6; ++i)
    Block({-5, 0, 2 + static_cast<float>(i) * 0.4f}, {10, 0.29f * static_cast<float>(i + 1), 20});
  // This last step is 0.45 high, more than the body climbs, while the six before it are 0.29 each.
  Block({-5, 1.74f, 10}, {10, 0.45f, 1});
  for (const float rate : {20.0f, 30.0f, 60.0f}) {
    const Ref<CharacterBody> body = Person({0, 0.05f, 0});
    Go(body, {0, 0, 5}, 1.4f, rate);
    // Six steps of 0.29 make 1.74, and the gap 0.03 more. The way forward is the full 5 * 1.4 = 7,
    // so climbing costs no time.
    EXPECT_NEAR(body->Position().y, 1.77f, 0.02f) << rate;
    EXPECT_NEAR(body->Position().z, 7, 0.15f) << rate;
    Go(body, {0, 0, 5}, 2, rate);
    // Stopped by the high step at z 10, less the radius and the gap.
    EXPECT_NEAR(body->Position().z, 9.47f, 0.05f) << rate;
    // Down again it never leaves the ground.
    for (int i = 0; i < 2 * static_cast<int>(rate); ++i) {
      // One frame at a time, so that a single frame in the air between two steps is noticed.
      Go(body, {0, 0, -5}, 1 / rate, rate);
      ASSERT_TRUE(body->Grounded()) << rate << " at " << body->Position().z;
    }
    EXPECT_NEAR(body->Position().y, 0.03f, 0.02f);
    body->Object().DestroyNow();
  }
}

TEST_F(CharacterTest, SlopesCarryOrThrowOff) {
  Block({-50, -1, -5}, {100, 1, 30});
  // One slope below the body's own limit and one above it.
  Slope({0, 0, 0}, 12, 35);
  Slope({10, 0, 0}, 12, 55);
  const Ref<CharacterBody> body = Person({0, 0.05f, -2});
  Go(body, {0, 0, 4}, 2);
  // From -2 with 4 a second for two seconds: the speed over the ground is kept uphill, and the
  // height follows from the slope, 6 * tan 35 = 4.2.
  EXPECT_NEAR(body->Position().z, 6, 0.15f);
  EXPECT_NEAR(body->Position().y, 6 * std::tan(glm::radians(35.0f)), 0.25f);
  const Vec3 place = body->Position();
  Go(body, Vec3(0), 3);
  EXPECT_TRUE(body->Grounded());
  EXPECT_TRUE(Near(body->Position(), place, 1e-3f)) << "it crept";

  body->Teleport({10, 0.05f, -2});
  Go(body, {0, 0, 4}, 2);
  EXPECT_LT(body->Position().y, 0.3f);
  // The steep slope is about 4.3 high at z 3, so the body lands on it and has to slide down to the
  // floor.
  body->Teleport({10, 6, 3});
  Go(body, Vec3(0), 2);
  EXPECT_LT(body->Position().y, 0.1f);

  // With a limit of 90 the same slope carries: the body gets up it and then stands without
  // sliding.
  body->slopeLimit = 90;
  body->Teleport({10, 0.05f, -2});
  Go(body, {0, 0, 4}, 2);
  EXPECT_GT(body->Position().y, 3);
  const Vec3 high = body->Position();
  Go(body, Vec3(0), 1);
  EXPECT_TRUE(Near(body->Position(), high, 1e-3f));
}

TEST_F(CharacterTest, ASwimmerClimbsAWallAndGetsOnTop) {
  Block({-5, -1, -5}, {10, 1, 10});
  Block({-5, 0, 2}, {10, 3, 5});
  const Ref<CharacterBody> body = Person({0, 0.05f, 1.4f});
  // The height of 0.6 is less than twice the radius, which leaves hardly more than a ball. With
  // the limit at 90 a sheer wall can hold it.
  body->SetMeasures(0.6f, {0, 0.5f, 0});
  body->slopeLimit = 90;
  for (int i = 0; i < 15; ++i) {
    body->Move({0, 0.15f, 0});
    RunFrames();
  }
  // Fifteen moves of 0.15 add 2.25 to the 0.05 it started from.
  EXPECT_NEAR(body->Position().y, 2.3f, 0.1f);
  for (int i = 0; i < 15; ++i) {
    body->Move({0.1f, 0, 0});
    RunFrames();
  }
  EXPECT_NEAR(body->Position().y, 2.3f, 0.1f) << "it slid down";
  EXPECT_NEAR(body->Position().x, 1.5f, 0.05f);
  // Move works at once, without a frame in between. Pressing forward while rising takes the body
  // over the edge at y 3, and the second loop sets it down on top.
  for (int i = 0; i < 10; ++i) body->Move({0, 0.15f, 0.1f});
  for (int i = 0; i < 10; ++i) body->Move({0, -0.3f, 0.1f});
  EXPECT_NEAR(body->Position().y, 3.03f, 0.05f);
}

TEST_F(CharacterTest, GrowsUpwardsAndUnderACeiling) {
  Block({-5, -1, -5}, {10, 1, 10});
  const Ref<CharacterBody> body = Person({0, 1, 0});
  body->SetRadius(0.3f);
  body->SetMeasures(0.6f, {0, 0.5f, 0});
  Go(body, Vec3(0), 1);
  // Half the height below a centre at 0.5 leaves the lower end 0.2 above the position, so standing
  // with a gap of 0.03 puts the position at -0.17.
  EXPECT_NEAR(body->Position().y, -0.17f, 0.02f);
  body->SetMeasures(2, {0, 1, 0});
  Go(body, Vec3(0), 0.1f);
  // The taller shape reaches down to the position itself and would be in the floor. It has to be
  // lifted out, and not left there or pushed through.
  EXPECT_NEAR(body->Position().y, 0.03f, 0.01f);

  // Too low for a person: it stays on the floor, and can walk out.
  Block({-5, 1.2f, 1}, {10, 0.3f, 3});
  body->SetMeasures(0.6f, {0, 0.3f, 0});
  body->Teleport({0, 0.05f, 2.5f});
  Go(body, Vec3(0), 0.2f);
  // The room is 1.2 high and the body now 2, so it overlaps the block above. It must neither be
  // pressed through the floor nor lifted onto the block.
  body->SetMeasures(2, {0, 1, 0});
  Go(body, Vec3(0), 0.5f);
  EXPECT_NEAR(body->Position().y, 0.03f, 0.02f);
  Go(body, {0, 0, -4}, 1);
  EXPECT_LT(body->Position().z, 0);
  EXPECT_NEAR(body->Position().y, 0.03f, 0.02f);
  Go(body, {0, 0, 4}, 1);
  // Coming back at full height it is stopped in front of the low block at z 1, by 0.3 of radius
  // and the gap.
  EXPECT_NEAR(body->Position().z, 0.67f, 0.02f);
}

TEST_F(CharacterTest, AJumpMeetsTheCeiling) {
  Block({-5, -1, -5}, {10, 1, 10});
  Block({-5, 2.5f, -5}, {10, 1, 10});
  const Ref<CharacterBody> body = Person({0, 0.05f, 0});
  body->Move({0, 1, 0.5f});
  EXPECT_TRUE(body->HitAbove());
  EXPECT_FALSE(body->Grounded());
  // The ceiling at 2.5 less the height of 2 and the gap. The forward part of the same move is
  // still carried out in full.
  EXPECT_NEAR(body->Position().y, 0.47f, 0.01f);
  EXPECT_NEAR(body->Position().z, 0.5f, 0.01f);
}

TEST_F(CharacterTest, ALedgeLetsGo) {
  Block({-5, -1, -5}, {10, 1, 10});
  Block({-5, 0, 0}, {10, 3, 5});
  const Ref<CharacterBody> body = Person({0, 3.05f, 0.2f});
  Go(body, Vec3(0), 0.5f);
  EXPECT_NEAR(body->Position().y, 3.03f, 0.02f);
  // The centre is 0.45 beyond the edge, so just the outermost 0.05 of the radius is over the
  // block. That must not hold it.
  body->Teleport({0, 3.05f, -0.45f});
  Go(body, Vec3(0), 1.5f);
  EXPECT_NEAR(body->Position().y, 0.03f, 0.02f);
}

TEST_F(CharacterTest, RidesWhatCarriesIt) {
  Block({-50, -1, -50}, {100, 1, 100});
  const Ref<SceneObject> platform = Block({-2, 0, -2}, {4, 1, 4});
  const Ref<CharacterBody> body = Person({1, 1.1f, 0});
  Go(body, Vec3(0), 0.5f);
  // Once with the walker pushing down in each frame and once with nobody calling Move, where the
  // platform alone has to carry the body.
  for (const bool walking : {true, false}) {
    body->Get<Walker>()->SetEnabled(walking);
    platform->SetPosition({0, 0.5f, 0});
    body->Teleport({1, 1.05f, 0});
    body->Object().SetEulerDegrees(Vec3(0));
    // After being teleported the body has to find the platform under it again, and in the second
    // round no walker does this.
    body->Move({0, -0.1f, 0});
    for (int i = 1; i <= 60; ++i) {
      platform->SetPosition({static_cast<float>(i) * 0.1f, 0.5f + static_cast<float>(i) * 0.05f, 0});
      platform->SetEulerDegrees({0, static_cast<float>(i) * 1.5f, 0});
      RunFrames();
    }
    // The platform ends at (6, 3.5, 0) with its top at 4, turned by 90 degrees. The place 1 to the
    // side of its centre has turned to z -1, and the body has turned along with it.
    EXPECT_TRUE(Near(body->Position(), {6, 4.03f, -1}, 0.03f)) << body->Position().x << " " << body->Position().z;
    EXPECT_NEAR(body->Object().EulerDegrees().y, 90, 0.5f);
    platform->SetEulerDegrees(Vec3(0));
  }
  // It grows below the feet.
  platform->SetLocalScale({2, 2, 2});
  RunFrames(2);
  // Twice the size about the same centre raises the top from 4 to 4.5.
  EXPECT_NEAR(body->Position().y, 4.53f, 0.05f);
  // What is put elsewhere is carried no more.
  body->Object().SetPosition({20, 0.05f, 0});
  platform->SetPosition({0, 0.5f, 0});
  RunFrames(2);
  EXPECT_NEAR(body->Position().x, 20, 0.01f);
}

// Not through what stands in the way, and not to where it begins anew.
TEST_F(CharacterTest, IsCarriedLikeAnyStep) {
  Block({-5, -1, -5}, {30, 1, 10});
  Block({3, 0, -5}, {0.5f, 4, 10});
  const Ref<SceneObject> platform = Block({-2, 0, -2}, {4, 1, 4});
  const Ref<CharacterBody> body = Person({1, 1.05f, 0});
  Go(body, Vec3(0), 0.2f);
  for (int i = 1; i <= 30; ++i) {
    platform->SetPosition({static_cast<float>(i) * 0.2f, 0.5f, 0});
    Go(body, Vec3(0), 1 / 30.0f);
  }
  // The platform would take it to x 7, but the wall at x 3 holds it at about 2.47 while the
  // platform slides on underneath.
  EXPECT_LT(body->Position().x, 2.6f);
  platform->SetPosition({0, 0.5f, 0});
  body->Teleport({1, 1.05f, 0});
  Go(body, Vec3(0), 0.2f);
  // A leap of 15 in one go counts as being put elsewhere: the body stays behind and drops to the
  // floor.
  platform->SetPosition({15, 0.5f, 0});
  Go(body, Vec3(0), 0.5f);
  EXPECT_NEAR(body->Position().x, 1, 0.1f);
  EXPECT_LT(body->Position().y, 0.1f);
}

TEST_F(CharacterTest, AWallThatComesPushesItAside) {
  Block({-5, -1, -5}, {10, 1, 10});
  const Ref<SceneObject> wall = Block({-3, 0, -2}, {1, 3, 4});
  const Ref<CharacterBody> body = Person({0, 0.05f, 0});
  for (int i = 0; i < 30; ++i) {
    wall->SetPosition(wall->Position() + Right * 0.1f);
    Go(body, Vec3(0), 1 / 30.0f);
  }
  // Half the wall's thickness, the radius and the gap make 1.03. The body itself never asks to
  // move.
  EXPECT_NEAR(body->Position().x, wall->Position().x + 1, 0.05f);
  EXPECT_NEAR(body->Position().y, 0.03f, 0.01f);
}

TEST_F(CharacterTest, SwitchedOffItStays) {
  Block({-5, -1, -5}, {10, 1, 10});
  const Ref<CharacterBody> body = Person({0, 2, 0});
  body->SetEnabled(false);
  body->Get<CapsuleCollider>()->SetEnabled(false);
  body->Move({1, -1, 0});
  EXPECT_EQ(body->Position(), Vec3(0, 2, 0));
  EXPECT_FALSE(Physics::Ray({0, 3, -5}, Forward, 10));
}

// Sharp rough ground with rocks: nobody falls through it, and nobody stays caught between its edges.
TEST_F(CharacterTest, RoughGroundNeitherSwallowsNorHoldsAnyone) {
  const std::shared_ptr<Mesh> ground = Mesh::Plane({60, 60}, 60);
  // A fixed seed, so that ground, rocks and walks come out the same in each run.
  std::minstd_rand random(3);
  std::uniform_real_distribution<float> any(-1, 1);
  for (Vec3& point : ground->positions) point.y = any(random) * 0.35f + std::sin(point.x * 0.3f);
  for (int i = 0; i < 60; ++i) {
    Mat4 place = glm::mat4_cast(Euler(any(random) * 90, any(random) * 180, 0));
    place[3] = Vec4(any(random) * 25, 0, any(random) * 25, 1);
    ground->Append(*Mesh::Box({3, 2, 1}), place);
  }
  SceneObject::Make("ground")->Add<MeshCollider>()->SetMesh(ground);
  for (int walker = 0; walker < 6; ++walker) {
    const Ref<CharacterBody> body = Person({any(random) * 20, 6, any(random) * 20});
    body->slopeLimit = walker % 2 ? 45 : 90;
    int caught = 0;
    for (int turn = 0; turn < 150; ++turn) {
      const Vec3 before = body->Position();
      // Beyond 22 from the middle a pull of 6 is added to the random 5, so it outweighs even a
      // walk straight outward and keeps the body on the ground, which ends at 30.
      const Vec3 inward = glm::length(before) > 22 ? Normalise(Vec3(-before.x, 0, -before.z)) : Vec3(0);
      Go(body, Euler(0, any(random) * 180, 0) * Forward * 5.0f + inward * 6.0f, 0.6f);
      // The little move upward comes after setting the speed because the walker would otherwise
      // find the body grounded and replace the 8 with -10.
      if (turn % 5 == 0) body->Get<Walker>()->velocity.y = 8, body->Move({0, 0.1f, 0});
      const Vec3 after = body->Position();
      // Once through the ground, there would be nothing left below to hit.
      ASSERT_TRUE(Physics::Ray(after + Up * 0.1f, -Up, 20)) << after.x << " " << after.y << " " << after.z;
      // A turn wants about 3 units of way. A rock may block a few in a row, but eight that get
      // less than 0.2 each, in ever new directions, mean that the body is stuck.
      caught = glm::distance(before, after) < 0.2f ? caught + 1 : 0;
      ASSERT_LT(caught, 8) << after.x << " " << after.y << " " << after.z;
    }
    body->Object().DestroyNow();
  }
}

// One course, walked by the clock: the way must not depend on the frame rate.
TEST_F(CharacterTest, WalksTheSameWayAtEveryFrameRate) {
  Block({-20, -1, -20}, {60, 1, 60});
  for (int i = 0; i < 5; ++i)
    Block({-2, 0, 3 + static_cast<float>(i) * 0.5f}, {4, 0.2f * static_cast<float>(i + 1), 10});
  Slope({0, 1, 9}, 4, 25);
  Block({2.5f, 0, 14}, {1, 1.5f, 1});
  Ref<SceneObject> rock = SceneObject::Make("rock");
  rock->SetPosition({6, -0.3f, 11});
  rock->Add<MeshCollider>()->SetMesh(Mesh::Sphere(2, 12));
  struct Leg {
    Vec3 velocity;
    float seconds;
  };
  // The seconds times each of the three rates give whole frames, for example 0.5 * 20 = 10, so
  // every walk lasts equally long.
  const Leg legs[] = {{{0, 0, 5}, 2.0f},  {{0.5f, 0, 5}, 0.5f}, {{4, 0, 1}, 1.0f}, {{2, 0, -4}, 1.0f},
                      {{3, 0, -1}, 1.0f}, {{-1, 0, -5}, 1.0f},  {{-6, 0, 0}, 1.0f}};
  std::vector<std::vector<Vec3>> ways;
  for (const float rate : {20.0f, 30.0f, 60.0f}) {
    const Ref<CharacterBody> body = Person({0, 0.03f, 0});
    std::vector<Vec3>& way = ways.emplace_back();
    for (const Leg& leg : legs) {
      Go(body, leg.velocity, leg.seconds, rate);
      way.push_back(body->Position());
    }
    // Otherwise the next body would start in a course with the former one standing in it.
    body->Object().DestroyNow();
  }
  // The second entry, walked at 30 frames a second, is the measure for the others, compared at the
  // end of each leg.
  for (const auto& way : ways)
    for (size_t i = 0; i < way.size(); ++i)
      EXPECT_LT(glm::distance(way[i], ways[1][i]), 0.1f)
          << "leg " << i << ": " << way[i].x << " " << way[i].y << " " << way[i].z << " against " << ways[1][i].x << " "
          << ways[1][i].y << " " << ways[1][i].z;
}

}  // namespace
