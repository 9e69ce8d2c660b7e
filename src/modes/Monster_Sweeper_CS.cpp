/*
 * Searches a fixed rectangle for painted ground, queues the spots and walks to them one by one to
 * clear them. The grid is laid from the place and axes saved at the start, so the area doesn't
 * wander with the monster. This runs only where Decides() says so; elsewhere it goes as told.
 */
#include "modes/Monster_Sweeper_CS.h"

#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/PaintColorController.h"

static const RegisterComponent<Monster_Sweeper_CS> registered;

namespace {
constexpr float Step = 0.8f;  // metres between two looks at the ground
}  // namespace

void Monster_Sweeper_CS::OnStarted() {
  beginPosition = Position();
  beginForward = Object().ForwardAxis();
  beginRight = Object().RightAxis();
  legs = Object().GetOrAdd<NavAgent>();
  legs->speed = static_cast<float>(Data.MoveSpeed);
  legs->turningSpeed = 360;
}

void Monster_Sweeper_CS::OnFrame() {
  constexpr int BetweenLooks = 7;  // frames
  constexpr float Reach = 1;
  if (!Decides()) return GoAsTold();
  if (!ScenesManager::IsGameRun()) return;
  if ((stunned -= Time::Delta()) > 0) return;
  if (Time::Frame() % BetweenLooks == 0) GeneratePaintPoint(selfWidth, selfHeight);
  Walk(!vAlreadyQueue.empty());
  if (vAlreadyQueue.empty()) return;
  const Vec3 spot = vAlreadyQueue.front(), way = spot - Position();
  // Height is left out, since the spot lies on the ground and its own position may be higher.
  if (glm::length(Vec2(way.x, way.z)) < Reach) {
    Fire(-Object().UpAxis());
    vAlreadyQueue.pop_front();
    // Without this the old path would keep the next spot from becoming the destination.
    legs->ClearPath();
  } else if (!legs->HasPath() && !legs->SetDestination(spot)) {
    vAlreadyQueue.pop_front();  // out of reach
  }
}

void Monster_Sweeper_CS::GeneratePaintPoint(float width, float height) {
  // A width of 14 gives ceil(17.5) = 18 steps and 19 points, so the default area takes 361 rays;
  // the last point lies 0.4 beyond the edge.
  const int columns = Truncate(std::ceil(width / Step)), rows = Truncate(std::ceil(height / Step));
  for (int i = 0; i < (columns + 1) * (rows + 1); ++i) {
    const Vec2 aside = Vec2(i / (rows + 1), i % (rows + 1)) * Step - Vec2(width, height) / 2.0f;
    const Vec3 place = beginPosition + Up + beginRight * aside.x + beginForward * aside.y;
    const Hit ground = Physics::Ray(place, -Up, 2, SettingUtil::floorRayLayer);
    const std::vector<QxColor> pixels = PaintColorController::PixelsAt(ground);
    const auto painted = std::ranges::count_if(pixels, [](const QxColor& pixel) { return !pixel.isNonColor(); });
    // Fewer than three painted pixels don't count, and a spot within 0.4 of a queued one is taken
    // as the same.
    if (painted < 3 ||
        std::ranges::any_of(vAlreadyQueue, [&](Vec3 known) { return Near(known, ground.point, Step / 2); }))
      continue;
    vAlreadyQueue.push_back(ground.point);
  }
}

// For nobody: the ground is bare again.
void Monster_Sweeper_CS::FireTarget(Vec3) {
  constexpr int Round = 3;
  const Hit ground = Physics::Ray(Position() + Up, -Up, 3, SettingUtil::floorRayLayer);
  if (const auto spot =
          ground ? UVToolsController::DetaiBeginWithRaycastHit(ground, Painter(), Round, Step, 0) : std::nullopt)
    PaintColorController::Instance->AddListInQueueWithRayVerts(*spot);
}

void Monster_Sweeper_CS::Flinch() {
  constexpr float Stun = 0.26666668f;
  MonsterCtrl::Flinch();
  // Set, not added: a second hit starts the stun anew. The queue stays, so afterwards it makes for
  // the same spot again.
  stunned = Stun;
  legs->ClearPath();
}
