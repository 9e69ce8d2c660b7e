/*
 * Keeps the list of living and dying monsters, their ids and the gold found, all static and
 * emptied when GameCache is cleared. Monsters enter through AddMonster and leave through
 * RemoveMonster; Number may hand out ids beforehand. Messages find their monster by id through
 * FindTold.
 */
#include "fight/monsters/MonstersManager.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"

static int next = 0;

// Nothing of one fight counts in the next.
struct MonstersOfAFight {
  Scope scope;
  MonstersOfAFight() {
    GameCache::Cleared.Add(scope, [] {
      MonstersManager::MonsterList.clear();
      MonstersManager::GoldCount = MonstersManager::GoldKeyCount = next = 0;
    });
  }
};
static const MonstersOfAFight fight;

static void SetId(MonsterCtrl& monster) {
  // An id once given stays, so a monster numbered with its layout keeps it when AddMonster comes
  // later. The first gets MinMonsterID itself, the next one more.
  if (!monster.UserId) monster.UserId = GameCache::MinMonsterID + next++;
}

void MonstersManager::AddMonster(MonsterCtrl& monster) {
  MonsterList.push_back(monster);
  SetId(monster);
}

void MonstersManager::Number(const SceneObject& layout) {
  for (const Ref<MonsterCtrl>& monster : layout.AllBelow<MonsterCtrl>()) SetId(*monster);
}

void MonstersManager::RemoveMonster(const MonsterCtrl& monster) {
  // Also clears out references whose monster no longer exists.
  std::erase_if(MonsterList, [&](const Ref<MonsterCtrl>& other) { return !other || other.Get() == &monster; });
}

Ref<MonsterCtrl> MonstersManager::Find(int userId) {
  for (const Ref<MonsterCtrl>& monster : MonsterList)
    if (monster && monster->UserId == userId) return monster;
  return nullptr;
}

Ref<MonsterCtrl> MonstersManager::FindTold(int userId) {
  const Ref<MonsterCtrl> monster = Find(userId);
  // Ids below this bound were handed out, so the monster is taken for dead and the message is
  // merely logged. From the bound on the id is unknown here, which is an error.
  if (!monster && userId < GameCache::MinMonsterID + next) Debuger::Log(" 怪物已经死亡   跳过所有消息  : {}", userId);
  if (!monster && userId >= GameCache::MinMonsterID + next)
    Debuger::LogError(" 怪物字典里没有这个怪物    : {}", userId);
  return monster;
}

bool MonstersManager::IsGone(const Ref<SceneObject>& object) {
  // An object with no monsters left below it counts as gone too.
  return !object || std::ranges::all_of(object->AllBelow<MonsterCtrl>(), &MonsterCtrl::IsDead);
}

std::vector<Ref<MonsterCtrl>> MonstersManager::Targets() {
  std::vector<Ref<MonsterCtrl>> targets;
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::推塔) return targets;
  for (const Ref<MonsterCtrl>& monster : MonsterList)
    if (monster && !monster->IsDead() && monster->Object().Active()) targets.push_back(monster);
  return targets;
}

void MonstersManager::AddGold(int count) { GoldCount += count; }
void MonstersManager::AddGoldKey(int count) { GoldKeyCount += count; }
