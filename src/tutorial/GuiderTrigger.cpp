/*
 * Puts a mark on the map, waits until the player reaches it or looks at it, and then shows the
 * next hint. Init picks the routine by name: LeadTo for places to walk to, TurnTo for the target
 * to look at. The latter's trigger stays in `looksAt` after its hint, until KillEffect has it wind
 * up.
 */
#include "tutorial/GuiderTrigger.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "tutorial/Guider.h"
#include "ui/EffectRecoveryManager.h"

namespace {

struct Stop {
  std::string_view trigger;
  Vec3 place;
  float turn, size, reach;  // degrees, of the mark, metres
  int hint;
  const char* control;  // that comes in
};
// Stops with the same trigger follow each other in this order: GuiderMoveTo leads to z -4.5 with
// hint 1002, then to z -19 with hint 1003.
constexpr Stop Stops[] = {{"GuiderMoveTo", {-0.2f, 0, -4.5f}, 90, 5, 2, 1002, nullptr},
                          {"GuiderMoveTo", {-2.1f, 0, -19}, 90, 5, 2, 1003, "RightJoyImage"},
                          {"GuiderToWall", {2, 1.5f, -40}, 280, 3, 1.5f, 1007, nullptr}};
constexpr std::string_view Turning = "GuiderRotateTo";

Ref<SceneObject> Mark(Vec3 place, float turn, Vec3 size) {
  const Ref<SceneObject> mark =
      EffectRecoveryManager::ShowAt(place, EffectRecoveryManager::GetEffectObject("invinciblef1"), Euler({0, turn, 0}));
  if (mark) mark->SetLocalScale(size);
  return mark;
}

}  // namespace

void GuiderTrigger::Init(const std::string& name) {
  // Checked before anything is made, so an unknown name leaves only a log entry.
  const bool isWay = std::ranges::find(Stops, name, &Stop::trigger) != std::end(Stops);
  if (!isWay && name != Turning) return Debuger::LogError("没有这个触发器：{}", name);
  const Ref<GuiderTrigger> made = SceneObject::Make(name)->Add<GuiderTrigger>();
  if (!isWay) looksAt = made;
  made->Run(isWay ? made->LeadTo(name) : made->TurnTo());
}

Routine GuiderTrigger::LeadTo(std::string name) {
  for (const Stop& stop : Stops) {
    if (stop.trigger != name) continue;
    mark = Mark(stop.place, stop.turn, Vec3(stop.size));
    co_await Until([&stop] {
      const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
      return own && glm::distance(own->Position(), stop.place) < stop.reach;
    });
    if (mark) mark->SetActive(false);
    if (stop.control) Guider::BringIn(stop.control);
    // Doesn't wait for the hint to end: the next stop's mark appears while it is still coming.
    Guider::ShowHint(stop.hint);
  }
  Object().Destroy();
}

// Until the middle of the screen lies on it.
Routine GuiderTrigger::TurnTo() {
  constexpr float Reach = 100, Half = 0.95f;
  target = SceneObject::FindActive("Capsule008");
  if (target) mark = Mark(target->Position(), 0, {2.5f, 3.6f, 2.5f});
  co_await Until([this] {
    const Ref<Camera> camera = Camera::Main();
    if (!camera || !target) return false;
    const Vec3 way = target->Position() - camera->Position(), ahead = camera->Object().ForwardAxis();
    // How far the target lies along the view, negative behind the camera. A target 20 ahead and
    // 0.5 aside passes, because 0.5 is below 0.95; at 1 aside it doesn't.
    const float far = glm::dot(way, ahead);
    return far > 0 && far < Reach && glm::distance(way, ahead * far) < Half;
  });
  // The trigger isn't destroyed here, since WindUp still needs its mark and target.
  Guider::ShowHint(1004);
  Guider::BringIn("FightButton");
}

void GuiderTrigger::KillEffect() {
  if (looksAt) looksAt->Run(looksAt->WindUp());
}

Routine GuiderTrigger::WindUp() {
  co_await Seconds(0.8);
  if (mark) mark->SetActive(false);
  if (target) target->Destroy();
  co_await Seconds(1);
  Guider::ShowHint(1005);
  Guider::BringIn("EngSkill");
  // Last, because this routine runs on the object it destroys.
  Object().Destroy();
}
