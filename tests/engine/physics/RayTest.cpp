/*
 * Places colliders by hand, asks Physics for rays, ball sweeps, overlaps and nearest points, and
 * compares the answers with distances worked out from the sizes. Queries are not handed the
 * objects; they find them in the scene. No frame is run between a change and the next query, so
 * the answers have to reflect the scene as it is at that moment. Hits are turned into object
 * names, so a failed check tells what was struck instead.
 */
#include "engine/physics/colliders.h"
#include "engine/render/mesh.h"
#include "tests/Fixture.h"

namespace {

class RayTest : public ClientTest {
 protected:
  // Callers may drop the result, as the scene still finds the box without it. Size counts whole
  // edges, so the default box reaches 0.5 to either side of its position.
  Ref<SceneObject> Box(std::string_view name, Vec3 position, Vec3 size = Vec3(1)) {
    Ref<SceneObject> object = SceneObject::Make(name);
    object->SetPosition(position);
    object->Add<BoxCollider>()->SetSize(size);
    return object;
  }
  // The miss is sorted out first, so Object() is asked only of a real hit.
  std::string Seen(const Hit& hit) { return hit ? hit.Object().Name() : "nothing"; }
};

TEST_F(RayTest, FindsTheNearestOfEveryShape) {
  const Ref<SceneObject> ball = SceneObject::Make("ball"), post = SceneObject::Make("post");
  ball->SetPosition({0, 0, 5});
  ball->Add<SphereCollider>();
  post->SetPosition({3, 0, 5});
  post->Add<CapsuleCollider>()->SetMeasures(0.5f, 3);
  Box("box", {6, 0, 5});
  // A wide plate whose front is at z 7.5; it catches a ray that slips past the nearer shapes.
  Box("behind", {0, 0, 8}, {20, 20, 1});

  struct Case {
    Vec3 origin, direction;
    const char* seen;
    float distance;
    Vec3 normal;
  };
  // The first direction has length 2, yet 4.5 is expected: distances are in world units. The
  // second ray meets the round end of the post, whose centre is at y 1, so it passes 0.2 above
  // that and enters at 5 - sqrt(0.25 - 0.04) = 4.5417. At y 1.6 a ray clears the post, which ends
  // at 1.5, and reaches the plate.
  for (const Case& c :
       {Case{{0, 0, 0}, {0, 0, 2}, "ball", 4.5f, {0, 0, -1}},
        Case{{3, 1.2f, 0}, {0, 0, 1}, "post", 4.5417f, {0, 0.4f, -0.9165f}},
        Case{{3, 4, 5}, {0, -1, 0}, "post", 2.5f, {0, 1, 0}}, Case{{3, 1.6f, 0}, {0, 0, 1}, "behind", 7.5f, {0, 0, -1}},
        Case{{6.4f, 0, 0}, {0, 0, 1}, "box", 4.5f, {0, 0, -1}}, Case{{9, 0, 5}, {-1, 0, 0}, "box", 2.5f, {1, 0, 0}}}) {
    const Hit hit = Physics::Ray(c.origin, c.direction, 99999);
    ASSERT_EQ(Seen(hit), c.seen);
    EXPECT_NEAR(hit.distance, c.distance, 1e-3f);
    EXPECT_TRUE(Near(hit.normal, c.normal, 1e-3f)) << c.seen;
    EXPECT_TRUE(Near(hit.point, c.origin + Normalise(c.direction) * c.distance, 2e-3f));
    // Shapes without a mesh have no triangle to name.
    EXPECT_EQ(hit.triangle, -1);
  }
  // The ball begins at 4.5, just beyond this length.
  EXPECT_FALSE(Physics::Ray({0, 0, 0}, {0, 0, 1}, 4.4f));
}

TEST_F(RayTest, IgnoresTriggersLayersAndWhatHoldsItsStart) {
  const Ref<SceneObject> near = Box("near", {0, 0, 3});
  Box("far", {0, 0, 6});
  const auto look = [&](LayerMask mask = AllLayers, Triggers triggers = Triggers::Ignore) {
    return Seen(Physics::Ray({0, 0, 0}, {0, 0, 1}, 100, mask, triggers));
  };
  EXPECT_EQ(look(), "near");
  // 31 is the top bit of a 32-bit mask, where a slip with signs would show.
  near->SetLayer(31);
  EXPECT_EQ(look(~Layer(31)), "far");
  EXPECT_EQ(look(Layer(31)), "near");
  near->Get<BoxCollider>()->SetTrigger(true);
  EXPECT_EQ(look(), "far");
  EXPECT_EQ(look(AllLayers, Triggers::Include), "near");
  near->Get<BoxCollider>()->SetTrigger(false);

  // The start lies inside the near box, which spans z 2.5 to 3.5, so that box is passed over.
  EXPECT_EQ(Seen(Physics::Ray({0, 0, 3.2f}, {0, 0, 1}, 100)), "far");

  near->SetActive(false);
  EXPECT_EQ(look(), "far");
  near->SetActive(true);
  EXPECT_EQ(look(), "near");
  near->Get<BoxCollider>()->SetEnabled(false);
  EXPECT_EQ(look(), "far");
  near->Get<BoxCollider>()->SetEnabled(true);
  // A box shrunk to nothing can't be hit, and it has to recover once its scale is back.
  near->SetLocalScale(0);
  EXPECT_EQ(look(), "far");
  near->SetLocalScale(1);
  EXPECT_EQ(look(), "near");
}

TEST_F(RayTest, SeesWhatMovedAtOnce) {
  const Ref<SceneObject> parent = SceneObject::Make("parent"), child = Box("child", {0, 0, 3});
  child->SetParent(parent);
  for (float x = 0; x < 5; ++x) {
    parent->SetPosition({x, 0, 0});
    EXPECT_EQ(Seen(Physics::Ray({x, 0, 0}, {0, 0, 1}, 10)), "child");
    // One unit aside is beyond the child's half width of 0.5, and is where the child goes in the
    // next round. A hit here would mean the query sees a wrong place.
    EXPECT_EQ(Seen(Physics::Ray({x + 1, 0, 0}, {0, 0, 1}, 10)), "nothing");
  }
  // The parent stayed at x 4, so the child swings from (4, 0, 3) to (7, 0, 0).
  parent->SetEulerDegrees({0, 90, 0});  // forward turns towards right
  EXPECT_EQ(Seen(Physics::Ray({4, 0, 0}, {1, 0, 0}, 10)), "child");
}

// A grid of 8 triangles, 2 per cell, in a known order.
TEST_F(RayTest, NamesTheTriangleOfAMesh) {
  const Ref<SceneObject> floor = SceneObject::Make("floor");
  const std::shared_ptr<Mesh> mesh = Mesh::Plane({2, 2}, 2);
  floor->Add<MeshCollider>()->SetMesh(mesh);

  struct Place {
    Vec3 position, euler, scale;
  };
  for (const Place& place :
       {Place{Vec3(0), Vec3(0), Vec3(1)}, Place{{5, 2, -3}, {0, 30, 0}, {1, 1, 1}},
        Place{{100, 2, 40}, {20, 70, -15}, {3, 2, 0.5f}}, Place{{1, 0, 0}, {0, 0, 0}, {-2, 1, 1}}}) {
    floor->SetPosition(place.position);
    floor->SetEulerDegrees(place.euler);
    floor->SetLocalScale(place.scale);
    // Normals need the inverse transpose, since the uneven scales would tilt them otherwise. The
    // last place also mirrors the floor, which reverses the winding of its triangles, and still
    // its upper side has to be the one that is hit.
    const Vec3 up = Normalise(glm::transpose(glm::inverse(glm::mat3(floor->LocalToWorld()))) * Up);
    for (size_t triangle = 0; triangle < 8; ++triangle) {
      Vec3 middle(0);
      for (size_t corner = 0; corner < 3; ++corner)
        middle += mesh->positions[mesh->indices[triangle * 3 + corner]] / 3.0f;
      // The centre of a triangle is well away from its edges, so the expected index is never a
      // matter of rounding.
      const Vec3 target = floor->ToWorld(middle);
      const Hit hit = Physics::Ray(target + up * 2.0f, -up, 10);
      ASSERT_TRUE(hit);
      EXPECT_EQ(hit.triangle, static_cast<int>(triangle));
      EXPECT_TRUE(Near(hit.point, target, 1e-4f));
      EXPECT_TRUE(Near(hit.normal, up, 1e-4f));
      EXPECT_FALSE(Physics::Ray(target - up * 2.0f, up, 10)) << "a back face";
    }
  }
}

TEST_F(RayTest, MeetsAMeshFromOutsideOnly) {
  const Ref<SceneObject> rock = SceneObject::Make("rock");
  rock->Add<MeshCollider>()->SetMesh(Mesh::Box({2, 2, 2}));
  for (const Vec3& direction : {Up, Forward, Right, -Up, -Forward, -Right}) {
    const Hit hit = Physics::Ray(-direction * 5.0f + Vec3(0.1f), direction, 10);
    ASSERT_TRUE(hit);
    EXPECT_TRUE(Near(hit.normal, -direction));
    // From the inside a ray meets only the backs of the faces, which don't count.
    EXPECT_FALSE(Physics::Ray(Vec3(0.1f), direction, 10));
  }
}

TEST_F(RayTest, SweepsABall) {
  Box("floor", {0, -0.5f, 0}, {50, 1, 50});
  Box("wall", {0, 0, 12}, {10, 4, 1});
  // It starts within the floor, which doesn't count then.
  const Hit hit = Physics::SphereSweep({0, 0.5f, 0}, 0.6f, {0, 0, 1}, 30);
  // The wall's front is at z 11.5 and the ball touches it when its centre is 0.6 before that,
  // hence 10.9. The sweep below is 0.1 too short for it.
  ASSERT_EQ(Seen(hit), "wall");
  EXPECT_NEAR(hit.distance, 10.9f, 1e-3f);
  EXPECT_TRUE(Near(hit.normal, -Forward, 1e-3f));
  EXPECT_TRUE(Near(hit.point, {0, 0.5f, 11.5f}, 1e-2f));
  EXPECT_FALSE(Physics::SphereSweep({0, 0.7f, 0}, 0.6f, {0, 0, 1}, 10.8f));
  EXPECT_EQ(Seen(Physics::SphereSweep({0, 9, 0}, 0.6f, {0, -1, 0}, 30)), "floor");
}

TEST_F(RayTest, ListsOverlapsNearestFirst) {
  Box("hand", {0.5f, 0, 0}, Vec3(0.2f));
  Box("foot", {0, -0.8f, 0}, Vec3(0.5f));
  Box("away", {3, 0, 0});
  const Ref<SceneObject> hill = SceneObject::Make("hill");
  hill->SetPosition({0, 0, 0.3f});
  hill->SetEulerDegrees({-90, 0, 0});
  hill->Add<MeshCollider>()->SetMesh(Mesh::Plane({20, 20}, 4));
  const auto names = [](const std::vector<Ref<Collider>>& colliders) {
    std::vector<std::string> names;
    for (const auto& collider : colliders) names.push_back(collider->Name());
    return names;
  };
  using testing::ElementsAre;
  // The nearest points are 0.3 away for the hill, 0.4 for the hand and 0.55 for the foot. The
  // order follows these and not the order of creation.
  EXPECT_THAT(names(Physics::OverlapSphere({0, 0, 0}, 0.6f)), ElementsAre("hill", "hand", "foot"));
  EXPECT_THAT(names(Physics::OverlapSphere({0, 0, 0}, 0.35f)), ElementsAre("hill"));
  // The second argument holds half sizes. Turned by 45 degrees, this box spans x 0.72 to 2.28 and
  // z -1.78 to -0.22, short of everything.
  EXPECT_THAT(names(Physics::OverlapBox({1.5f, 0, -1}, {1, 0.1f, 0.1f}, Euler(0, -45, 0))), ElementsAre());
  // Unturned it spans x 0.3 to 2.7 and touches the hand, 0.9 from its centre, and the box that
  // starts at 2.5, which is 1.0 away. The hill at z 0.3 is out of its reach.
  EXPECT_THAT(names(Physics::OverlapBox({1.5f, 0, 0}, {1.2f, 0.1f, 0.1f}, Quat(1, 0, 0, 0))),
              ElementsAre("hand", "away"));
}

TEST_F(RayTest, KnowsTheNearestPointOfACollider) {
  const Ref<SceneObject> box = Box("box", {5, 0, 0}, Vec3(2));
  EXPECT_TRUE(Near(box->Get<BoxCollider>()->ClosestPoint({0, 0.5f, 0}), {4, 0.5f, 0}, 1e-3f));
  const Ref<SceneObject> floor = SceneObject::Make("floor");
  const Ref<MeshCollider> mesh = floor->Add<MeshCollider>();
  mesh->SetMesh(Mesh::Plane({10, 10}, 3));
  // The plane ends at 5 in z, so the point is brought back to its edge as well as down to it.
  EXPECT_TRUE(Near(mesh->ClosestPoint({1, 30, 8}), {1, 0, 5}, 1e-2f));
}

}  // namespace
