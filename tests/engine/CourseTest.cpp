/*
 * Plays one scene from start to end with a walking person, a thrown ball and a fish that follows a
 * path, then keeps a picture and checks where each came to rest. The scene is loaded first, since
 * the figures and the ball are placed into it. The main loop moves the person by hand before each
 * engine step, while the ball and the fish are moved by the engine. Bursts sits on the ball and
 * answers its contacts from a pool of effects. Mark leaves a trail, so that the one picture shows
 * the whole way.
 */
#include "core/BundleStore.h"
#include "engine/anim/animator.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/base/clock.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "engine/render/particles.h"
#include "engine/render/renderers.h"
#include "engine/scene/scenes.h"
#include "places.h"
#include "startup/SceneFiles.h"
#include "tests/Fixture.h"

namespace {

constexpr int Solid = 11;

// The parsed model is a wrapper around the part, so the figure itself is the first child of the
// copy. The moves name a controller in the shared bundle, such as "fish".
Ref<SceneObject> Figure(std::string_view part, std::string_view moves, Vec3 place) {
  const auto figure = Templates::Parse(Format(R"(<model><use part="figures/{}"/></model>)", part), "figure", nullptr);
  const Ref<SceneObject> copy = SceneObject::Copy(*figure)->Child(0);
  copy->SetPosition(place);
  const auto bundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
  copy->Get<Animator>()->SetController(bundle->Load<AnimController>(std::string(moves)));
  return copy;
}

// Drops of paint along the way.
void Mark(Vec3 place, Colour colour) {
  const Ref<SceneObject> drop = SceneObject::Make("drop");
  // Lifted by 0.06 with a radius of 0.07, so a drop on flat ground shows nearly whole.
  drop->SetPosition(place + Up * 0.06f);
  drop->Add<MeshVisual>()->mesh = Mesh::Sphere(0.07f, 10);
  drop->Get<MeshVisual>()->OwnMaterial().Set("_Color", colour);
}

// Drops fly wherever the ball touches something. What has ended is used again for the next burst.
class Bursts : public Component {
 public:
  std::vector<Ref<SceneObject>> pool;
  int shown = 0;
  void Show(Vec3 place) {
    // An inactive effect is a free one. The pool grows only when all its effects are still
    // showing.
    auto free = std::ranges::find_if(pool, [](const Ref<SceneObject>& effect) { return !effect->ActiveSelf(); });
    if (free == pool.end()) {
      const Ref<SceneObject> fresh = SceneObject::Make("burst");
      const Ref<Particles> drops = fresh->Add<Particles>();
      // No steady stream: all 40 drops come from the burst.
      drops->rate = 0;
      drops->burst = 40;
      drops->duration = drops->lifetime = 0.6f;
      drops->spread = 70;
      drops->speed = 4;
      drops->gravity = 8;
      drops->size = 0.22f;
      drops->SetStartColour(Colour::Hex("#e0364f"));
      fresh->SetEulerDegrees({-90, 0, 0});
      // Inactive while in the making, so a new effect is started by the same SetActive(true) below
      // as one used again.
      fresh->SetActive(false);
      free = pool.insert(pool.end(), fresh);
    }
    const Ref<SceneObject> effect = *free;
    effect->SetPosition(place);
    effect->SetActive(true);
    // The drops live 0.6 s, so at 0.7 s they are gone and the effect can go back to the pool. The
    // lambda holds its own Ref to the effect.
    After(0.7, [effect] { effect->SetActive(false); });
    ++shown;
  }
  void OnContactBegan(const Contact&) override { Show(Position()); }
};

// A person walks, a ball flies, and an ink-fish finds its way and jumps. Look at the picture after a change.
TEST(Picture, TheCourse) {
  Engine::Start({.drawing = true, .offscreen = true, .width = 1280, .height = 720, .title = ""});
  SceneFiles::Use();
  BundleStore::useDownloaded = true;
  // The store has to know the folder and the scene's file before Scenes::Load asks for them.
  BundleStore::downloadedRoot = COURSE_FOLDER;
  BundleStore::downloaded = {"Scenes/Course.rs"};
  ASSERT_TRUE(Scenes::Load("Course.Course"));
  SceneObject::FindActive("Ground")->SetLayerBelow(Solid);

  const Ref<SceneObject> person = Figure("Person", "CO_Boy_1", {-8, 0.1f, -8});
  const Ref<CharacterBody> body = person->Add<CharacterBody>();
  const Ref<SceneObject> fish = Figure("InkFish", "fish", {9, 0, -8});
  const Ref<NavAgent> agent = fish->Add<NavAgent>();
  // The goal lies 2.4 above the fish's start, so its way has to lead upwards too.
  EXPECT_TRUE(agent->SetDestination({9, 2.4f, 6}));

  const Ref<SceneObject> ball = SceneObject::Make("ball");
  ball->SetPosition({-2, 1, -8});
  ball->Add<MeshVisual>()->mesh = Mesh::Sphere(0.25f);
  ball->Get<MeshVisual>()->OwnMaterial().Set("_Color", Colour::Hex("#e0364f"));
  ball->Add<SphereCollider>()->SetRadius(0.25f);
  ball->Add<Body>()->SetVelocity({2, 9, 5});
  const Ref<Bursts> bursts = ball->Add<Bursts>();

  // Velocities, each held for the time in the same place of the list below.
  const Vec3 legs[] = {{0, 0, 5}, {5, 0, 0}, {0, 0, -3}, {4, 0, -1}};
  const float seconds[] = {2.55f, 2, 0.8f, 0.4f};
  int frame = 0;
  for (size_t leg = 0; leg < std::size(legs); ++leg) {
    person->SetRotation(LookRotation(legs[leg]));
    person->Get<Animator>()->Set("zSpeed", 1.0f);
    fish->Get<Animator>()->Set("zSpeed", 1.0f);
    // The end is reckoned once, at the start of a leg, while frame runs on through all of them.
    // Parts of a frame are cut off: 2.55 s * 30 gives 76 frames, and the four legs 76 + 60 + 24 +
    // 12 = 172.
    for (const int end = frame + Truncate(seconds[leg] * 30); frame < end; ++frame) {
      // A loop step counts as 1/30 s. With a FixedDelta of 1/50 the factor 50/30 gives just that,
      // so a speed of 5 moves him 0.17 a step. The steady pull down keeps him on the ground.
      body->Move((legs[leg] - Up * 10.0f) * Time::FixedDelta * (50.0f / 30));
      Engine::Step();
      if (frame % 5) continue;
      // Orange is the person, blue the fish and red the ball, one drop every fifth frame.
      Mark(person->Position(), Colour::Hex("#ff7a1a"));
      Mark(fish->Position(), Colour::Hex("#3a7bff"));
      Mark(ball->Position(), Colour::Hex("#e0364f"));
    }
  }
  // One more burst for the picture. At 30 steps a second the six steps below take 0.2 s, so it is
  // still in the air when the picture is taken.
  bursts->Show(ball->Position());
  for (int i = 0; i < 6; ++i) Engine::Step();
  KeepPicture("course.png");
  // A new effect adds one to both numbers, one used again only to shown. Were none used again,
  // they would be equal.
  EXPECT_GT(bursts->shown, static_cast<int>(bursts->pool.size())) << "effects come back";
  EXPECT_TRUE(Near(person->Position(), {4, 0.03f, 3}, 0.2f)) << person->Position().x << " " << person->Position().z;
  // A ball at rest has its centre one radius above the ground.
  EXPECT_NEAR(ball->Position().y, 0.25f, 0.03f);
  EXPECT_TRUE(Near(fish->Position(), {9, 2.4f, 6}, 0.15f)) << fish->Position().x << " " << fish->Position().z;
  Engine::Stop();
}

}  // namespace
