// What the engine must reach, as ratios within one run. Ends with a line for each, "ratio NAME VALUE LIMIT", and fails
// when a value is above its limit.
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "engine/render/mesh.h"
#include "engine/scene/engine.h"

namespace {

// Hills, houses and rocks, 100 by 100, of some 50,000 triangles.
std::shared_ptr<Mesh> Map() {
  // Made once and shared, so that the engine's rays and the bare ones meet the same triangles.
  static const std::shared_ptr<Mesh> map = [] {
    auto made = Mesh::Plane({100, 100}, 130);
    // Sine times cosine stays within -1 and 1, so the hills lie between -1.5 and 1.5. EightBodies
    // relies on this when it takes a body below -3 for fallen.
    for (Vec3& point : made->positions) point.y = 1.5f * std::sin(point.x * 0.2f) * std::cos(point.z * 0.17f);
    const auto house = Mesh::Box({4, 6, 3}), rock = Mesh::Box({2, 1, 2}, 0.4f);
    // A generator of its own with a fixed seed: the map is the same in each run, whatever else
    // draws random numbers.
    std::minstd_rand random(7);
    std::uniform_real_distribution<float> anywhere(-48, 48), anyTurn(0, 360);
    for (int i = 0; i < 225; ++i) {
      Mat4 place = glm::mat4_cast(Euler(0, anyTurn(random), 0));
      place[3] = Vec4(anywhere(random), 0, anywhere(random), 1);
      // Every ninth one is a rock: 25 rocks and 200 houses.
      made->Append(i % 9 ? *house : *rock, place);
    }
    // Comes last, because the points were raised and the boxes added after the plane was made.
    made->ComputeNormals();
    return made;
  }();
  return map;
}

void PlaceMap() {
  // The benchmarks run in mixed order and repeatedly, so whoever comes first places the map and
  // the others find it.
  if (!SceneObject::FindActive("map")) SceneObject::Make("map")->Add<MeshCollider>()->SetMesh(Map());
}

// Rays

struct Ray {
  Vec3 from, direction;
  float length;
};

// As a fight asks for them: down to the floor, round a body, and along the view.
const std::vector<Ray>& Rays() {
  static const std::vector<Ray> rays = [] {
    std::vector<Ray> made;
    std::minstd_rand random(11);
    std::uniform_real_distribution<float> anywhere(-45, 45), any(-1, 1);
    // 200 rays of each kind, all from a height of 3: 5 long downwards, 2 long to the side and
    // down, and 100 long nearly level.
    for (int i = 0; i < 600; ++i) {
      const Vec3 from(anywhere(random), 3, anywhere(random));
      if (i % 3 == 0) made.push_back({from, -Up, 5});
      if (i % 3 == 1) made.push_back({from, Normalise(Vec3(any(random), -0.5f, any(random))), 2});
      if (i % 3 == 2) made.push_back({from, Normalise(Vec3(any(random), any(random) * 0.2f, any(random))), 100});
    }
    return made;
  }();
  return rays;
}

void OurRays(benchmark::State& state) {
  PlaceMap();
  for (auto _ : state)
    for (const Ray& ray : Rays()) benchmark::DoNotOptimize(Physics::Ray(ray.from, ray.direction, ray.length));
}

// The same rays asked of Bullet directly, as the measure for OurRays. World and shape are built
// before the loop, so their making is not timed.
void BareRays(benchmark::State& state) {
  const Mesh& map = *Map();
  // Bullet keeps pointers to these arrays and doesn't copy them, so the mesh must outlive the
  // shape; the static in Map sees to that. The casts are needed because the constructor takes
  // pointers that are not const.
  btTriangleIndexVertexArray triangles(
      static_cast<int>(map.indices.size() / 3), const_cast<int*>(reinterpret_cast<const int*>(map.indices.data())),
      3 * sizeof(int), static_cast<int>(map.positions.size()), const_cast<float*>(&map.positions[0].x), sizeof(Vec3));
  btBvhTriangleMeshShape shape(&triangles, true);
  btCollisionObject object;
  object.setCollisionShape(&shape);
  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher(&configuration);
  btDbvtBroadphase broadphase;
  btCollisionWorld world(&dispatcher, &broadphase, &configuration);
  world.addCollisionObject(&object);
  for (auto _ : state)
    for (const Ray& ray : Rays()) {
      const Vec3 end = ray.from + ray.direction * ray.length;
      const btVector3 from(ray.from.x, ray.from.y, ray.from.z), to(end.x, end.y, end.z);
      btCollisionWorld::ClosestRayResultCallback nearest(from, to);
      // Triangles met from behind don't count: a ray that starts inside a house passes out through
      // its wall.
      nearest.m_flags = btTriangleRaycastCallback::kF_FilterBackfaces;
      world.rayTest(from, to, nearest);
      benchmark::DoNotOptimize(nearest.m_closestHitFraction);
    }
  // The world doesn't own the object, so it is taken out while both still exist.
  world.removeCollisionObject(&object);
}

// Bodies

// Walks on, and turns aside where it is stopped.
class Wanderer : public Component {
 public:
  float heading = 0;
  void OnFrame() override {
    const Ref<CharacterBody> body = Get<CharacterBody>();
    // There is no gathering fall speed here: a steady 10 downwards keeps him on the ground while
    // he walks at 5.
    body->Move((Euler(0, heading, 0) * Forward * 5.0f - Up * 10.0f) * Time::Delta());
    const Vec3 covered = body->Velocity();
    // He wants 5 along the ground, so less than 2 means that something holds him. The map ends 50
    // from the middle, and beyond 45 he turns by 50 degrees in each frame until he is back inside.
    if (glm::length(Vec2(covered.x, covered.z)) < 2 || glm::length(Vec2(Position().x, Position().z)) > 45)
      heading += 50;
  }
};

void EightBodies(benchmark::State& state) {
  PlaceMap();
  std::vector<Ref<SceneObject>> bodies;
  for (int i = 0; i < 8; ++i) {
    const Ref<SceneObject> object = SceneObject::Make("wanderer");
    // From (-16, 7, -12) to (12, 7, 9), above the hills, each heading 45 degrees further than the
    // one before.
    object->SetPosition({i * 4 - 16, 7, i * 3 - 12});
    object->Add<CharacterBody>();
    object->Add<Wanderer>()->heading = static_cast<float>(i) * 45;
    bodies.push_back(object);
  }
  // The bodies walk on from one iteration to the next and are not put back.
  for (auto _ : state)  // a second of the game
    for (int frame = 0; frame < 30; ++frame) Engine::Step();
  for (const Ref<SceneObject>& object : bodies) {
    if (object->Position().y < -3) state.SkipWithError("a body fell through the map");
    // Removed at once, so that the next repetition again has eight bodies and not sixteen.
    object->DestroyNow();
  }
}

BENCHMARK(OurRays);
BENCHMARK(BareRays);
BENCHMARK(EightBodies)->Unit(benchmark::kMillisecond);

// The best of all repetitions: the others tell of what else the machine did.
class Results : public benchmark::ConsoleReporter {
 public:
  void ReportRuns(const std::vector<Run>& runs) override {
    ConsoleReporter::ReportRuns(runs);
    for (const Run& run : runs) {
      if (run.error_occurred) failed = true;
      // Repetitions also bring runs for mean, median and the like, which are no measurements of
      // their own.
      if (run.run_type != Run::RT_Iteration) continue;
      const double seconds = run.cpu_accumulated_time / static_cast<double>(run.iterations);
      // emplace leaves a known time as it is and returns it, so the next line keeps the smaller of
      // the two. Times of 5, 4 and 6 ms leave 4.
      const auto [known, first] = times.emplace(run.run_name.function_name, seconds);
      known->second = std::min(known->second, seconds);
    }
  }
  // Throws when the benchmark has no time, so those named in main must all have run.
  double operator[](const std::string& name) const { return times.at(name); }
  bool failed = false;

 private:
  std::map<std::string, double> times;
};

}  // namespace

int main(int argc, char** argv) {
  std::vector<char*> arguments(argv, argv + argc);
  char repeat[] = "--benchmark_repetitions=5", mix[] = "--benchmark_enable_random_interleaving=true";
  // Placed right after the program's name, so that the same flags given by the caller come later
  // and win. Mixing the repetitions spreads a slow spell of the machine over all benchmarks.
  arguments.insert(arguments.begin() + 1, {repeat, mix});
  int count = static_cast<int>(arguments.size());
  benchmark::Initialize(&count, arguments.data());
  Engine::Start({.drawing = false, .title = ""});
  Results results;
  benchmark::RunSpecifiedBenchmarks(&results);
  Engine::Stop();

  struct Ratio {
    const char* name;
    double value, limit;
  };
  bool missed = results.failed;
  for (const Ratio& ratio : {
           Ratio{"rays-to-bare-rays", results["OurRays"] / results["BareRays"], 1.3},
           Ratio{"eight-bodies-to-real-time", results["EightBodies"], 1.0 / 30},
       }) {
    std::printf("ratio %s %.4f %.4f\n", ratio.name, ratio.value, ratio.limit);
    // Written this way round so that a value that is no number counts as missed too; with > it
    // would pass.
    missed |= !(ratio.value <= ratio.limit);
  }
  return missed;
}
