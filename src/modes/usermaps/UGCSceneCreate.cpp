#include "modes/usermaps/UGCSceneCreate.h"

#include "core/AudioManager.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/nav/nav.h"
#include "fight/flow/ScenesManager.h"
#include "modes/LevelController.h"
#include "modes/usermaps/MapItems.h"
#include "modes/usermaps/MapStore.h"
#include "startup/LiveForEver.h"
#include "startup/Loading.h"
#include "ui/Msg.h"

static const RegisterComponent<UGCSceneCreate> registered;

namespace {

// What others made was fetched for this fight; the own ones are tried where they lie.
std::optional<UserMap> Find(const std::string& name) {
  std::optional<UserMap> map = MapStore::Load(MapStore::Played, name);
  return map ? map : MapStore::Load(MapStore::Own, name);
}

// The scene has a place to start for each side. The map may put them elsewhere.
bool MoveStart(const MapRecord& record) {
  if (record.item != MapRecord::Relive1 && record.item != MapRecord::Relive2) return false;
  const char* const name = record.item == MapRecord::Relive1 ? "fuhuodian1_1" : "fuhuodian2_1";
  if (const Ref<SceneObject> start = SceneObject::FindActive(name)) start->Place(record.place, Euler(record.angles));
  return true;
}

// For as long as the fight runs.
Routine Play(int music) {
  co_await Until([] { return ScenesManager::IsRunning(); });
  AudioManager::ChangeMusic(music);
}

}  // namespace

void UGCSceneCreate::OnCreated() {
  Instance = this;
  const std::string& name = GameCache::RoomInfo->ugcMapName;
  const std::optional<UserMap> map = Find(name);
  if (!map) {
    Debuger::LogError("there is no map \"{}\"", name);
    StartRoutine(*LiveForEver::Instance, Leave());
    return;
  }
  std::map<int, Ref<SceneObject>> made;
  for (const MapRecord& record : map->things)
    if (!MoveStart(record)) made[record.id] = MapItems::Make(record, Object());
  for (const MapRecord& record : map->things) MapItems::Join(record, made);
  if (GameCache::RoomInfo->Rules().returns == FightRules::Return::Checkpoint)
    Object().Add<LevelController>()->beatsAll = true;
  if (const Ref<SceneObject> around = SceneObject::FindActive("Surroundings"))
    for (size_t i = 0; i < around->ChildCount(); ++i)
      around->Child(i)->SetActive(static_cast<int>(i) + 1 == map->environ);
  Run(Play(map->music));
}

// A map that can't be read ends the fight before it begins.
Routine UGCSceneCreate::Leave() {
  co_await Until([] { return !Loading::Instance; });
  GameCache::LeaveFight();
  co_await Until([] { return !Loading::Instance; });
  Msg::ShowMsgErr("地图不存在或已损坏");
}

void UGCSceneCreate::OnStarted() {
  const std::vector<uint8_t> mesh = NavMesh::Bake(*Object().Root());
  if (!mesh.empty()) Nav::SetMesh(NavMesh::Load(mesh));
}
