/*
 * Checks baking a navigation mesh from triangles or from a scene, asking it for ways, and walking
 * agents along them. The fixture bakes one small landscape and sets it as the current mesh, which
 * the static queries and the agents then share; tests that need other ground set their own mesh
 * over it. Queries take a mask of permitted areas, while an agent carries its mask with it. Agents
 * move as frames run, so those tests set a destination, let time pass and then look at the
 * position.
 */
#include "engine/assets/templates.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "tests/Fixture.h"

namespace {

// A floor of rectangles, seen from above.
struct Floor {
  // Laid out as NavMesh::Bake takes them: three indices to a triangle, and one area to a triangle
  // rather than to a corner.
  std::vector<Vec3> positions;
  std::vector<uint32_t> indices;
  std::vector<uint8_t> areas;
  std::vector<NavLink> links;

  void Add(Vec3 corner, Vec2 size, uint8_t area = 0) {
    // Taken before the corners are added, so that the six indices below point at this rectangle's
    // own four.
    const auto first = static_cast<uint32_t>(positions.size());
    for (const Vec2& at : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
      positions.push_back(corner + Vec3(at.x * size.x, 0, at.y * size.y));
    // This winding faces up: for the first triangle, (0,0,1) cross (1,0,1) is (0,1,0). The other
    // way round it would be a ceiling and not be baked.
    for (const uint32_t index : {0, 1, 2, 0, 2, 3}) indices.push_back(first + index);
    areas.insert(areas.end(), 2, area);
  }
};

// Two halves, joined by a passage of area 4 and one of area 5. A tower 3 high stands beside, and an island far away:
//
//   tower <-link-> left |4| right -one way-> pit     island
//                       |5|
class NavTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    floor.Add({0, 0, 0}, {10, 10});
    floor.Add({10, 0, 0}, {4, 3}, 4);
    floor.Add({10, 0, 7}, {4, 3}, 5);
    floor.Add({14, 0, 0}, {10, 10});
    floor.Add({-8, 3, 0}, {6, 10});
    floor.Add({26, -2, 0}, {6, 10});
    floor.Add({60, 0, 0}, {10, 10});
    // Link ends lie half a unit inside the edges they join. The false makes the second link
    // one-way, from the right half down into the pit.
    floor.links = {{{0.5f, 0, 5}, {-2.5f, 3, 5}}, {{23.5f, 0, 5}, {26.5f, -2, 5}, false}};
    mesh = NavMesh::Load(NavMesh::Bake(floor.positions, floor.indices, floor.areas, floor.links));
    Nav::SetMesh(mesh);
  }
  Ref<NavAgent> Agent(Vec3 place) {
    const Ref<SceneObject> object = SceneObject::Make("agent");
    object->SetPosition(place);
    return object->Add<NavAgent>();
  }

  Floor floor;
  std::shared_ptr<NavMesh> mesh;
  const Vec3 left{5, 0, 5}, right{20, 0, 5}, tower{-5, 3, 5}, pit{29, -2, 5}, island{65, 0, 5};
};

// Bit n permits area n. Plain floor is area 0, so both groups need bit 0 beside the bit of their
// own passage: 17 and 33.
constexpr AreaMask Group1 = 1 | 1 << 4, Group2 = 1 | 1 << 5;

TEST_F(NavTest, ReachableAgreesWithWalking) {
  ASSERT_TRUE(mesh);
  struct Case {
    Vec3 from, to;
    AreaMask mask;
    bool way;
  };
  // Mask 1 leaves plain floor and links but neither passage, so it reaches the tower and not the
  // other half. A goal 2 above the floor counts as off the mesh, while 0.1 above is still taken as
  // on it.
  for (const Case& c : {Case{left, right, AllAreas, true}, Case{left, right, Group1, true},
                        Case{left, right, Group2, true}, Case{left, right, 1, false}, Case{left, tower, 1, true},
                        Case{tower, right, Group1, true}, Case{right, pit, 1, true}, Case{pit, right, AllAreas, false},
                        Case{tower, pit, Group1, true}, Case{tower, pit, 1, false}, Case{left, island, AllAreas, false},
                        Case{left, Vec3(5, 2, 5), AllAreas, false}, Case{left, Vec3(5, 0.1f, 8), AllAreas, true}}) {
    EXPECT_EQ(Nav::Reachable(c.from, c.to, c.mask), c.way) << c.from.x << " to " << c.to.x << " by " << c.mask;
    const std::vector<Vec3> path = Nav::Path(c.from, c.to, c.mask);
    EXPECT_EQ(!path.empty(), c.way);
    if (!c.way) continue;
    EXPECT_TRUE(Near(path.front(), c.from, 0.2f));
    EXPECT_TRUE(Near(path.back(), c.to, 0.2f));
  }
  // Each group goes through its own passage.
  for (const Vec3& corner : Nav::Path(left, right, Group1)) EXPECT_LT(corner.z, 5.5f);
  // The passages span z 0 to 3 and z 7 to 10, while both ends lie at z 5. A way through the wrong
  // one would have corners well beyond these bounds.
  for (const Vec3& corner : Nav::Path(left, right, Group2)) EXPECT_GT(corner.z, 4.5f);
}

TEST_F(NavTest, ManyMasksAtATime) {
  for (int round = 0; round < 2; ++round)
    for (int area = 6; area < 32; ++area) {
      // Areas 6 to 31 don't occur on this floor, so the extra bit must not change an answer. It
      // makes 78 different masks, and the second round asks for all of them again, so that an
      // answer mixed up between masks would show.
      const AreaMask own = 1u << area;
      EXPECT_TRUE(Nav::Reachable(left, right, own | Group1));
      EXPECT_FALSE(Nav::Reachable(left, right, own | 1));
      // Without bit 0 not even the place it stands on is permitted, so there is no way from a
      // point to itself.
      EXPECT_FALSE(Nav::Reachable(left, left, own));
    }
}

TEST_F(NavTest, SamplesTheNearestPoint) {
  const std::optional<Vec3> beside = Nav::Sample({5, 1, -2}, 3);
  ASSERT_TRUE(beside);
  // The point is 2 beyond the edge and 1 above it, about 2.24 away and so within 3. The tolerance
  // leaves room for a mesh that ends a little inside the drawn edge.
  EXPECT_TRUE(Near(*beside, {5, 0, 0.5f}, 0.6f));
  EXPECT_FALSE(Nav::Sample({5, 0, -4}, 3));
  // The middle of the area 4 passage: Group2 may not use it, and plain floor is 2 away on either
  // side, more than the radius of 1.
  EXPECT_FALSE(Nav::Sample({12, 0, 1.5f}, 1, Group2));
}

// Five hundred floors at one place, as a player's map may have them.
TEST_F(NavTest, AFloorBeyondMeasureIsBakedCoarsely) {
  Floor pile;
  for (int i = 0; i < 500; ++i) pile.Add({0, 0, 0}, {200, 200});
  Nav::SetMesh(NavMesh::Load(NavMesh::Bake(pile.positions, pile.indices, {}, {}, {.mostCells = 1'000'000})));
  EXPECT_TRUE(Nav::Reachable({20, 0, 20}, {180, 0, 180}));
}

TEST_F(NavTest, DamagedBytesAreNoMesh) {
  std::vector<uint8_t> bytes = NavMesh::Bake(floor.positions, floor.indices);
  ASSERT_TRUE(NavMesh::Load(bytes));
  EXPECT_FALSE(NavMesh::Load({}));
  // One flipped bit leaves the length as it was, so Load has to check the content as well.
  bytes[bytes.size() / 2] ^= 4;
  EXPECT_FALSE(NavMesh::Load(bytes));
  bytes.resize(bytes.size() / 2);
  EXPECT_FALSE(NavMesh::Load(bytes));
  EXPECT_TRUE(NavMesh::Bake({Vec3(0), Vec3(1, 0, 0), Vec3(0, 0, 1)}, {0, 1, 2}).empty()) << "a ceiling";
}

TEST_F(NavTest, ASceneSaysWhatIsFloor) {
  const auto scene = Templates::Parse(R"(<scene>
      <object name="Ground"><component class="NavGround"/>
        <shape shape="plane" size="10,0,10"><component class="MeshCollider"/></shape>
        <shape shape="plane" size="10,0,10" place="10,0,0">
          <component class="NavGround" area="4"/><component class="MeshCollider"/>
        </shape>
        <shape shape="plane" size="10,0,10" place="20,0,0"/>
      </object>
      <shape shape="plane" size="10,0,10" place="-10,0,0"><component class="MeshCollider"/></shape>
    </scene>)",
                                      "scene", nullptr);
  Nav::SetMesh(NavMesh::Load(NavMesh::Bake(*scene)));
  // One point for each plane, in order: floor by the parent's NavGround, its own NavGround with
  // area 4, no collider, and a collider without NavGround. The last two lie far enough from the
  // real floor that a radius of 1 can't find it.
  const Vec3 plain(-3, 0, 0), area4(12, 0, 0), notSolid(20, 0, 0), beside(-10, 0, 0);
  EXPECT_TRUE(Nav::Reachable(plain, area4));
  EXPECT_FALSE(Nav::Reachable(plain, area4, 1));
  EXPECT_FALSE(Nav::Sample(notSolid, 1));
  EXPECT_FALSE(Nav::Sample(beside, 1));
}

TEST_F(NavTest, ALinkToNowhereIsTold) {
  // x 40 lies in the gap between the pit, which ends at 32, and the island, which begins at 60.
  NavMesh::Bake(floor.positions, floor.indices, {}, {{{5, 0, 5}, {40, 0, 5}}});
  EXPECT_THAT(TakeLog(), testing::ElementsAre(testing::HasSubstr("40")));
}

TEST_F(NavTest, AnAgentWalksToItsDestination) {
  const Ref<NavAgent> agent = Agent(left);
  agent->mask = Group1;
  EXPECT_TRUE(agent->OnMesh());
  EXPECT_EQ(agent->Destination(), left);
  ASSERT_TRUE(agent->SetDestination(right));
  const float length = Nav::Length(agent->CurrentPath());
  EXPECT_NEAR(agent->RemainingDistance(), length, 0.1f);
  // The agent's speed is 3.5 unless it is changed, so this is the time for half the way.
  RunSeconds(length / 3.5 * 0.5);
  EXPECT_NEAR(agent->RemainingDistance(), length * 0.5f, 0.5f);
  EXPECT_NEAR(glm::length(agent->Velocity()), 3.5f, 0.1f);
  EXPECT_GT(glm::dot(agent->Object().ForwardAxis(), Normalise(agent->Velocity())), 0.95f);

  agent->SetStopped(true);
  const Vec3 place = agent->Position();
  RunSeconds(0.5);
  EXPECT_EQ(agent->Position(), place);
  EXPECT_EQ(agent->Velocity(), Vec3(0));
  agent->ClearPath();
  // A way found by Nav::Path can be handed over as it is. Half the length is left, and the extra
  // half second below makes up for starting and stopping.
  EXPECT_TRUE(agent->SetPath(Nav::Path(place, right, Group1)));
  RunSeconds(length / 3.5 * 0.5 + 0.5);
  EXPECT_TRUE(Near(agent->Position(), right, 0.1f));
  EXPECT_FALSE(agent->HasPath());

  // Put elsewhere, it goes on from there.
  agent->Object().SetPosition({22, 0, 8});
  EXPECT_TRUE(agent->SetDestination({16, 0, 8}));
  RunSeconds(1);
  // From 22 toward 16 at 3.5 for one second: 18.5.
  EXPECT_NEAR(agent->Position().x, 18.5f, 0.3f);
  EXPECT_TRUE(agent->Warp(left + Up * 0.5f));
  EXPECT_TRUE(Near(agent->Position(), left, 0.1f));
  EXPECT_FALSE(agent->Warp(left + Up * 5.0f));

  // As near as it gets.
  EXPECT_FALSE(agent->SetDestination(island));
  // SetDestination returns false for the island, yet the agent sets out for the nearest place it
  // can reach. Ten seconds are enough for 35 units.
  RunSeconds(10);
  EXPECT_GT(agent->Position().x, 22);
  agent->SetEnabled(false);
  EXPECT_FALSE(agent->OnMesh());
  EXPECT_FALSE(agent->SetDestination(left));
}

TEST_F(NavTest, AnAgentJumpsOverALink) {
  const Ref<NavAgent> agent = Agent(left);
  ASSERT_TRUE(agent->SetDestination(tower));
  ASSERT_TRUE(RunUntil([&] { return agent->OnLink(); }));
  EXPECT_TRUE(Near(agent->Link().from, {0.5f, 0, 5}, 0.6f));
  EXPECT_TRUE(Near(agent->Link().to, {-2.5f, 3, 5}, 0.6f));
  EXPECT_TRUE(Near(agent->Position(), agent->Link().from, 0.1f));
  agent->SetStopped(true);
  RunSeconds(0.2);
  EXPECT_TRUE(Near(agent->Position(), agent->Link().from, 0.1f));
  agent->SetStopped(false);
  RunSeconds(0.5);
  // The jump takes more than half a second and less than a whole one, and the time spent stopped
  // doesn't count.
  EXPECT_TRUE(agent->OnLink());
  RunSeconds(0.5);
  EXPECT_FALSE(agent->OnLink());
  EXPECT_TRUE(agent->OnMesh());
  RunSeconds(1);
  EXPECT_TRUE(Near(agent->Position(), tower, 0.1f));
}

TEST_F(NavTest, OrLetsItsOwnerJump) {
  const Ref<NavAgent> agent = Agent(tower);
  agent->crossesLinks = false;
  ASSERT_TRUE(agent->SetDestination(left));
  RunSeconds(3);
  ASSERT_TRUE(agent->OnLink());
  const NavLink link = agent->Link();
  // The link was given from the left half up to the tower; the agent reports it in the direction
  // it is going, here downward.
  EXPECT_GT(link.from.y, link.to.y);
  agent->SetStopped(true);
  agent->ClearPath();
  for (int i = 1; i <= 10; ++i) {
    // While on the link the agent accepts places in mid-air, even with its path cleared, until
    // CompleteLink puts it back on the mesh.
    agent->Object().SetPosition(Lerp(link.from, link.to, static_cast<float>(i) * 0.1f));
    RunFrames();
    EXPECT_TRUE(agent->OnLink());
  }
  agent->CompleteLink();
  EXPECT_FALSE(agent->OnLink());
  EXPECT_TRUE(agent->SetDestination(left));
  RunSeconds(2);
  EXPECT_TRUE(Near(agent->Position(), left, 0.1f));
}

TEST_F(NavTest, FeetStayOnTheFloorAlsoWhereARampBegins) {
  // The ground's top is at y 0. The ramp's upper face climbs at 20 degrees from about y 0.16 near
  // z -0.36 to y 2.55 near z 6.2.
  const auto scene = Templates::Parse(R"(<scene components="NavGround">
      <shape shape="box" size="20,1,20" place="0,-0.5,0"><component class="MeshCollider"/></shape>
      <shape shape="box" size="6,0.4,7" place="0,1.17,3" turn="-20,0,0"><component class="MeshCollider"/></shape>
    </scene>)",
                                      "scene", nullptr);
  Nav::SetMesh(NavMesh::Load(NavMesh::Bake(*scene)));
  SceneObject::Copy(*scene);
  const Ref<NavAgent> agent = Agent({0, 0, -8});
  ASSERT_TRUE(agent->SetDestination({0, 2, 5.3f}));
  while (agent->HasPath()) {
    RunFrames();
    // Looked at in each frame, since feet could leave the floor for just a few frames around the
    // foot of the ramp.
    const Hit floor = Physics::Ray(agent->Position(), -Up, 1);
    ASSERT_TRUE(floor);
    EXPECT_LT(floor.distance, 0.05f) << agent->Position().z;
  }
  EXPECT_GT(agent->Position().y, 1.5f);
}

TEST_F(NavTest, AgentsGiveWay) {
  // They start on one line, each heading for the other's place, so without giving way they would
  // meet in the middle.
  const Ref<NavAgent> one = Agent({2, 0, 5}), other = Agent({8, 0, 5});
  one->avoidsOthers = other->avoidsOthers = true;
  one->SetDestination({8, 0, 5});
  other->SetDestination({2, 0, 5});
  float nearest = 10;
  for (int i = 0; i < 90; ++i) {
    RunFrames();
    nearest = std::min(nearest, glm::distance(one->Position(), other->Position()));
  }
  EXPECT_GT(nearest, 0.5f);
  EXPECT_TRUE(Near(one->Position(), {8, 0, 5}, 0.1f));
  EXPECT_TRUE(Near(other->Position(), {2, 0, 5}, 0.1f));
}

}  // namespace
