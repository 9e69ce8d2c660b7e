/*
 * Keeps up to two doors supplied with enemies until enough have been beaten. CreateEnemy resets
 * the counts and sends one through each door; OnFrame counts each that is gone and starts
 * Transport for a successor. busy bars a door from being counted while its next one is on the way.
 */
#include "modes/NewerTrainMonsterManager.h"

#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "fight/monsters/MonstersManager.h"

static const RegisterComponent<NewerTrainMonsterManager> registered;

void NewerTrainMonsterManager::CreateEnemy() {
  _killNum = created = 0;
  runs = true;
  Killed(0);
  for (size_t door = 0; door < std::min(Monsters.size(), out.size()); ++door) Run(Transport(door));
}

int NewerTrainMonsterManager::KillNum() const { return _killNum; }

// A lift brings it up. It does nothing until its door shuts, and nobody can hit it until a moment later.
Routine NewerTrainMonsterManager::Transport(size_t door) {
  constexpr float Height = 2.6f, Slides = 0.5f, Open = 1.5f, Settles = 0.5f;
  constexpr float Sill = 6.87f, Floor = 7.12f;  // above what holds the doors
  // Nothing more comes, and busy stays true from OnFrame. With two doors, kills 1 to 4 bring
  // enemies 3 to 6, and kills 5 and 6 end here.
  if (created >= All) co_return;
  ++created;
  busy[door] = true;
  const Ref<SceneObject> monster = SceneObject::Copy(*Monsters[door], Monsters[door]->Parent());
  const std::vector<Ref<Collider>> body = monster->AllBelow<Collider>();
  for (const Ref<Collider>& part : body) part->SetEnabled(false);
  const Ref<MonsterCtrl> mind = monster->GetBelow<MonsterCtrl>();
  const Ref<NavAgent> legs = mind->Object().GetOrAdd<NavAgent>();
  mind->SetEnabled(false);
  legs->SetEnabled(false);
  monster->SetActive(true);
  Tween::MoveLocalY(monster, Sill, Open);
  const Ref<SceneObject> leaf = door < Doors.size() ? Doors[door] : Ref<SceneObject>();
  // Read before the leaf moves, as the height to return to.
  const float closed = leaf ? leaf->LocalPosition().y : 0;
  if (leaf) Tween::MoveLocalY(leaf, closed + Height, Slides);
  co_await Seconds(Open);
  if (leaf) Tween::MoveLocalY(leaf, closed, Slides);
  // Each object is asked for again after a wait, since it may have vanished meanwhile.
  if (mind) mind->SetEnabled(true);
  if (monster) Tween::MoveLocalY(monster, Floor, Settles);
  co_await Seconds(Settles);
  for (const Ref<Collider>& part : body)
    if (part) part->SetEnabled(true);
  if (legs) legs->SetEnabled(true);
  // Until now out held the beaten one; only with its successor in place may OnFrame look again.
  out[door] = monster;
  busy[door] = false;
}

void NewerTrainMonsterManager::OnFrame() {
  if (!runs) return;
  for (size_t door = 0; door < std::min(Monsters.size(), out.size()); ++door) {
    if (busy[door] || !MonstersManager::IsGone(out[door])) continue;
    busy[door] = true;
    Killed(++_killNum);
    Run(Transport(door));
  }
  if (IsComplete()) runs = false;
}
