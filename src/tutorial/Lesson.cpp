/*
 * Lets a lesson co_await what the player does, and keeps the hints that go with it. The waits look
 * up nodes by name on the map and then poll the game; Does listens for reported operations
 * instead. A missing node ends its wait at once, so the lesson goes on. `shown` and `pulsing`
 * collect the hints of a step, and EndStep undoes them; targets that Beats or Aims switch on are
 * not in those lists.
 */
#include "tutorial/Lesson.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/monsters/MonsterCtrl.h"
#include "fight/skills/BaseSkill.h"
#include "modes/GeniusEnemyCtrl.h"

namespace {

const RegisterComponent<AreaTrigger> areas;
const RegisterComponent<Lesson> registered;

Vec3 OwnPlace() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  return own ? own->Position() : Vec3(0);
}

// A target that is gone counts as beaten, so no wait hangs on it.
bool IsDead(const Ref<MonsterCtrl>& target) { return !target || target->IsDead(); }

// To the right and up, in degrees
Vec2 TurnOf(Vec3 way) {
  // Straight along z is 0 for both. {1, 0, 1} gives 45 to the right, {0, 1, 1} gives 45 up.
  return {glm::degrees(std::atan2(way.x, way.z)), glm::degrees(std::atan2(way.y, glm::length(Vec2(way.x, way.z))))};
}

// On the ground below a point. A point without ground counts: nobody could paint it.
bool IsOwnInk(Vec3 point) {
  constexpr float Depth = 13;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const Hit ground = Physics::Ray(point, -Up, Depth, SettingUtil::floorRayLayer);
  Vec3 there;
  // With ground but no fighter the answer is no.
  return !ground || (own && own->PlayerInfo->CheckSpecifiedPositionisSelfColor(point, -Up, Depth, there));
}

}  // namespace

bool AreaTrigger::Holds(Vec3 point) const {
  // Turned back into the box's own axes, so a rotated node works too; abs folds both sides into
  // one test. With the default size a point 2 to the side is in, 2.1 is out. The node's scale
  // doesn't count.
  const Vec3 way = glm::abs(glm::inverse(Object().Rotation()) * (point - Position()));
  return way.x <= size.x / 2 && way.y <= size.y / 2 && way.z <= size.z / 2;
}

void AreaTrigger::Show(Vec3 pos, Vec3 size, std::function<void()> action) {
  // One trigger is shared: a second call before the fighter came in moves it and drops the first
  // action unrun.
  if (!Instance) Instance = SceneObject::Make("TriggerObj")->Add<AreaTrigger>();
  Instance->Object().SetPosition(pos);
  Instance->size = size;
  Instance->TriggerCallBack = std::move(action);
}

void AreaTrigger::OnFrame() {
  // Emptied before it is called, so the action may itself call Show for the next place without
  // losing that one. Triggers placed on a map have no action and do nothing here.
  if (TriggerCallBack && GameCache::MainPlayer() && Holds(OwnPlace())) std::exchange(TriggerCallBack, {})();
}

Ref<SceneObject> Lesson::Node(const std::string& name) { return SceneObject::FindPath("Map/Lesson/" + name); }

// Waits

Routine Lesson::Enters(std::string area) {
  const Ref<SceneObject> node = Node(area);
  const Ref<AreaTrigger> place = node ? node->Get<AreaTrigger>() : nullptr;
  if (!place) {
    Debuger::LogError("没有这个地点：{}", area);
    co_return;  // better than to wait for ever
  }
  co_await Until([place] { return !place || place->Holds(OwnPlace()); });
}

Routine Lesson::Beats(std::string group, size_t count, std::function<void(size_t)> tells) {
  const Ref<SceneObject> node = Node(group);
  if (!node) co_return;
  node->SetActive(true);
  co_await NextFrame();  // they are there
  const std::vector<Ref<MonsterCtrl>> targets = node->AllBelow<MonsterCtrl>();
  const size_t wanted = count ? std::min(count, targets.size()) : targets.size();
  // `told` starts above the highest possible count, so `tells` hears 0 on the first pass and after
  // that just the changes. Without targets the loop is skipped and `tells` hears nothing.
  for (size_t beaten = 0, told = targets.size() + 1; beaten < wanted; co_await NextFrame()) {
    beaten = static_cast<size_t>(std::ranges::count_if(targets, IsDead));
    // The number beaten doubles as an index: with two of six down, targets[2] is switched on.
    if (beaten < targets.size() && !IsDead(targets[beaten])) targets[beaten]->Object().SetActive(true);
    if (std::exchange(told, beaten) != beaten && tells) tells(beaten);
  }
}

Routine Lesson::Bombs(std::string group) {
  constexpr int Throws = 3;
  constexpr double Bursts = 1.5;
  const Ref<SceneObject> node = Node(group);
  const std::vector<Ref<MonsterCtrl>> targets = node ? node->AllBelow<MonsterCtrl>() : std::vector<Ref<MonsterCtrl>>();
  const auto left = [&targets] {
    float sum = 0;
    for (const Ref<MonsterCtrl>& target : targets) sum += IsDead(target) ? 0 : target->Left();
    return sum;
  };
  // `before` is read when the throw is reported and compared 1.5 seconds later, after the burst:
  // 300 and then 260 ends it, 300 again asks for another throw. The 1 serves the first test, so a
  // group whose sum is below 1 needs no throw.
  for (float before = 1; before > 0 && left() >= before;) {
    co_await Does(Throws);
    before = left();
    co_await Seconds(Bursts);
  }
}

// Anywhere on it will do, with the crosshair or with the middle of the screen: they part when he looks up. Then his
// view is drawn to its middle, so that what the weapon fires hits.
Routine Lesson::Aims(std::string target, bool fires) {
  constexpr float Beside = 0.5f, Reach = 20, Pull = 5;  // degrees, metres, of the way in a second
  const Ref<SceneObject> node = Node(target);
  if (!node) co_return;
  node->SetActive(true);
  const Ref<MonsterCtrl> monster = node->GetBelow<MonsterCtrl>();
  const Ref<Collider> body = node->GetBelow<Collider>();
  for (; body && !IsDead(monster); co_await NextFrame()) {
    const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
    const Ref<Camera> camera = Camera::Main();
    // Waits on: `continue` still runs the loop's NextFrame.
    if (!own || !camera) continue;
    Vec3 least, most;
    body->Bounds(least, most);
    const Vec3 way = (least + most) / 2.0f - camera->Position();
    // Half the target's height as an angle: 2 high at 10 away gives about 5.7 degrees, so with
    // Beside up to 6.2 count as on it.
    const float away = glm::length(way), size = glm::degrees(std::atan2((most.y - least.y) / 2, away));
    const Vec3 cross = PlayerControllerManager::PointOfAim(own->Position(), Reach) - camera->Position();
    const float beside = std::min(Angle(camera->Object().ForwardAxis(), way), Angle(cross, way));
    if (away > Reach || beside > size + Beside) continue;
    if (!fires) co_return;
    const Vec2 turn = TurnOf(way) - TurnOf(cross);
    // remainder takes the short way round: 340 degrees become -20. A frame of 0.02 seconds turns a
    // tenth of the rest; min keeps one longer than 0.2 seconds from turning past the target.
    FightingUI::Instance->Turn(Vec2(std::remainder(turn.x, 360.0f), turn.y) * std::min(1.0f, Time::Delta() * Pull));
    if (own->attackSkill) own->attackSkill->UserSkill();
  }
}

Routine Lesson::Paints(std::string points) {
  const Ref<SceneObject> node = Node(points);
  if (!node) co_return;
  std::vector<Ref<SceneObject>> places;
  for (SceneObject* child : node->Children()) places.emplace_back(child);
  // Also switches the mark, so a place that loses its ink lights up again. count_if below visits
  // every place; a search that stopped at the first unpainted one would leave later marks stale.
  const auto isDone = [](const Ref<SceneObject>& place) {
    const bool done = !place || IsOwnInk(place->Position());
    if (place) place->SetActive(!done);
    return done;
  };
  while (std::ranges::count_if(places, isDone) < static_cast<ptrdiff_t>(places.size())) co_await Seconds(0.1);
}

Routine Lesson::Becomes(SelfMode form) {
  co_await Until([form] {
    const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
    return own && own->PlayerInfo->Form() == form;
  });
}

Routine Lesson::Does(int operation) {
  const auto done = std::make_shared<bool>(false);
  const Scope meanwhile;
  // `|=` keeps a match when another operation follows before the wait looks.
  GameDelegateMgr::RegDoOperation(meanwhile, [=](int what) { *done |= what == operation; });
  co_await Until([done] { return *done; });
}

Routine Lesson::UsesUltimate() {
  constexpr float Begun = 0.9f;
  // Needs a fighter at the call. The use is recognised by falling energy: with a Max of 100, below
  // 90.
  PropertyUtil& energy = GameCache::MainPlayer()->PlayerInfo->Energy;
  energy.Add(energy.Max);
  co_await Until([] {
    const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
    return own && own->PlayerInfo->Energy.GetProportion() < Begun;
  });
}

// Hints

void Lesson::Show(const char* mark) {
  const Ref<SceneObject> node = Node(mark);
  if (!node) return;
  node->SetActive(true);
  shown.push_back(node);
}

void Lesson::PointAt(const char* mark) {
  Show(mark);
  GeniusEnemyCtrl::SetGuideTarget(Node(mark));
}

void Lesson::Pulse(Ref<UIWrapper> button) {
  constexpr float Larger = 1.15f;
  SceneObject& node = button->Object();
  pulsing.emplace_back(node, node.LocalScale());
  Tween::Scale(node, node.LocalScale() * Larger, 0.5f).Loops(-1, Loop::BackAndForth);
}

void Lesson::Pitch(float degrees) {
  const Ref<CameraFlowFighting> camera = LiveForEver::CameraFlow;
  if (camera)
    Tween::Value(
        *camera, degrees, 0.5f, [camera] { return camera->jiaodu_y; },
        [camera](float angle) { camera->jiaodu_y = angle; });
}

void Lesson::EndStep() {
  for (const Ref<SceneObject>& node : shown)
    if (node) node->SetActive(false);
  for (const auto& [node, size] : pulsing)
    if (node) {
      // Ended first, since the endless tween would go on overwriting the restored size.
      Tween::KillAll(*node);
      node->SetLocalScale(size);
    }
  // With the lists empty, a second call, as from OnDisabled after a finished step, finds nothing
  // to undo.
  shown.clear();
  pulsing.clear();
  GeniusEnemyCtrl::SetGuideTarget(nullptr);
}
