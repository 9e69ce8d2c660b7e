/*
 * Waits, while the fight runs, for the first of several conditions and then switches on a prepared
 * list of objects. With Count above 0 it also brings a group back: inactive copies taken at the
 * start serve as models, and after each trigger a delayed call makes a new group from them and
 * arms the watch again. isActive is the latch between the two halves, set while the delay runs and
 * left set once nothing more is to come.
 */
#include "modes/MonsterDieSummonObject.h"

#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/flow/ReviveActiva.h"
#include "fight/flow/ScenesManager.h"
#include "fight/monsters/MonstersManager.h"

static const RegisterComponent<MonsterDieSummonObject> registered;

void MonsterDieSummonObject::Repeat(const Ref<SceneObject>& monster, float seconds) {
  const Ref<SceneObject> place = SceneObject::Make("Repeat", monster->Parent());
  MonsterDieSummonObject& summoner = *place->Add<MonsterDieSummonObject>();
  summoner.MonsterDieList = {monster};
  summoner.Count = Always;
  summoner.SummonTime = seconds;
}

void MonsterDieSummonObject::OnStarted() {
  if (Count <= 0) return;
  for (const Ref<SceneObject>& monster : MonsterDieList) {
    const Ref<SceneObject> model = SceneObject::Copy(*monster, monster->Parent());
    model->SetActive(false);
    models.push_back(model);
  }
}

bool MonsterDieSummonObject::AreGone() const { return std::ranges::all_of(MonsterDieList, MonstersManager::IsGone); }

bool MonsterDieSummonObject::IsDue() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // The timer stands first so that it runs down on each call; OnFrame asks only while the fight
  // runs, so other time doesn't count.
  if (TimeCount > 0 && (TimeCount -= Time::Delta()) <= 0) return true;
  if (Distance > 0 && own && glm::distance(own->Position(), Position()) < Distance) return true;
  if (TargetSummonObj && TargetSummonObj->IsReviveActiva) return true;
  // Without this check an empty list would count as gone, since all_of is true for no elements.
  return !MonsterDieList.empty() && AreGone();
}

void MonsterDieSummonObject::OnFrame() {
  if (isActive || !ScenesManager::IsGameRun() || !IsDue()) return;
  isActive = true;
  for (const Ref<SceneObject>& object : ObjectList)
    if (object) object->SetActive(true);
  if (Count > 0) After(SummonTime, [this] { BringAgain(); });
}

void MonsterDieSummonObject::BringAgain() {
  --Count;
  MonsterDieList.clear();
  for (const Ref<SceneObject>& model : models) {
    const Ref<SceneObject> monster = SceneObject::Copy(*model, model->Parent());
    // Under the number of its model, which is the same on all clients.
    const auto known = model->AllBelow<MonsterCtrl>(), fresh = monster->AllBelow<MonsterCtrl>();
    for (size_t i = 0; i < std::min(known.size(), fresh.size()); ++i) fresh[i]->UserId = known[i]->UserId;
    monster->SetActive(true);
    MonsterDieList.push_back(monster);
  }
  // With Count 2 the first return leaves 1 and watches again, the second leaves 0 and stops.
  isActive = Count <= 0;  // the last ones stay away
}
