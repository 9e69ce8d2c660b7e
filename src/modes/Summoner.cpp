/*
 * Wakes a group of objects when a condition is met, and can bring a group of monsters back after
 * it. OnStarted keeps inactive copies as models, OnFrame waits for IsDue, and BringAgain makes new
 * monsters from the models and watches those from then on. isActive blocks the next round until
 * the monsters are back.
 */
#include "modes/Summoner.h"

#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/flow/ScenesManager.h"
#include "modes/MonstersManager.h"
#include "modes/ReviveActiva.h"

static const RegisterComponent<Summoner> registered;

void Summoner::Repeat(const Ref<SceneObject>& monster, float seconds) {
  const Ref<SceneObject> place = SceneObject::Make("Repeat", monster->Parent());
  Summoner& summoner = *place->Add<Summoner>();
  summoner.MonsterDieList = {monster};
  summoner.Count = Always;
  summoner.SummonTime = seconds;
}

void Summoner::OnStarted() {
  if (Count <= 0) return;
  for (const Ref<SceneObject>& monster : MonsterDieList) {
    const Ref<SceneObject> model = SceneObject::Copy(*monster, monster->Parent());
    // Models stay inactive, so they take no part in the fight themselves.
    model->SetActive(false);
    models.push_back(model);
  }
}

bool Summoner::AreGone() const { return std::ranges::all_of(MonsterDieList, MonstersManager::IsGone); }

bool Summoner::IsDue() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // The timer is due once, in the frame that takes it to 0 or below; later calls skip it. A
  // TimeCount or Distance of 0 switches that condition off.
  if (TimeCount > 0 && (TimeCount -= Time::Delta()) <= 0) return true;
  if (Distance > 0 && own && glm::distance(own->Position(), Position()) < Distance) return true;
  if (TargetSummonObj && TargetSummonObj->IsReviveActiva) return true;
  // all_of is true for an empty list, so without the first test a summoner with no monsters to
  // watch would be due at once.
  return !MonsterDieList.empty() && AreGone();
}

void Summoner::OnFrame() {
  if (isActive || !ScenesManager::IsRunning() || !IsDue()) return;
  isActive = true;
  for (const Ref<SceneObject>& object : ObjectList)
    if (object) object->SetActive(true);
  if (Count > 0) After(SummonTime, [this] { BringAgain(); });
}

void Summoner::BringAgain() {
  --Count;
  MonsterDieList.clear();
  for (const Ref<SceneObject>& model : models) {
    const Ref<SceneObject> monster = SceneObject::Copy(*model, model->Parent());
    // Under the number of its model, which is the same on all clients.
    const auto known = model->AllBelow<MonsterCtrl>(), fresh = monster->AllBelow<MonsterCtrl>();
    for (size_t i = 0; i < std::min(known.size(), fresh.size()); ++i) fresh[i]->UserId = known[i]->UserId;
    // Woken only after the numbers are set, so that no monster starts under a wrong one.
    monster->SetActive(true);
    MonsterDieList.push_back(monster);
  }
  // With a Count of 2 the first return leaves 1 and opens the next round; the second leaves 0 and
  // closes it.
  isActive = Count <= 0;  // the last ones stay away
}
