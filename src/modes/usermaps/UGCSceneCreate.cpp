#include "modes/usermaps/UGCSceneCreate.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/PaintTextureController.h"
#include "fight/paint/QXFight.h"
#include "modes/LevelController.h"
#include "modes/MapTables.h"
#include "modes/usermaps/DeviceIO.h"
#include "modes/usermaps/MapItems.h"
#include "ui/AudioManager.h"
#include "ui/Loading.h"
#include "ui/Msg.h"

static const RegisterComponent<UGCSceneCreate> registered;

namespace {

// What others made was fetched for this fight; the own ones are tried where they lie.
std::optional<UserMap> Find(const std::string& name) {
  std::optional<UserMap> map = DeviceIO::Load(DeviceIO::Played, name);
  return map ? map : DeviceIO::Load(DeviceIO::Own, name);
}

// The scene has a place to start for each side. The map may put them elsewhere.
bool MoveStart(const UGCData& record) {
  if (record.ugcItem != UGCData::Relive1 && record.ugcItem != UGCData::Relive2) return false;
  const char* const name = record.ugcItem == UGCData::Relive1 ? "fuhuodian1_1" : "fuhuodian2_1";
  if (const Ref<SceneObject> start = SceneObject::FindActive(name))
    start->Place(record.ugcPosition, Euler(record.ugcEuler));
  return true;
}

// What is set to lies in the ink of the side that starts nearer to it.
Routine PaintThings(UserMap map) {
  constexpr int AutoInk = 10002;
  co_await Until([] { return static_cast<bool>(GameCache::MainPlayer()); });
  const Ref<SceneObject> left = SceneObject::FindActive("fuhuodian1_1"),
                         right = SceneObject::FindActive("fuhuodian2_1");
  for (const UGCData& thing : map.things) {
    const UgcElement* const row = GameCache::ugcelements.Find(thing.ugcItem);
    if (!row || !MapItems::TakesInk(thing.ugcItem) || !thing.Get(AutoInk)) continue;
    const bool isLeft =
        glm::distance(thing.ugcPosition, left->Position()) < glm::distance(thing.ugcPosition, right->Position());
    const Vec3 size = Vec3(row->Long, row->high, row->Wide) * thing.ugcScale;
    const Quat turn = Euler(thing.ugcEuler);
    PaintTextureController::ConfigureDraw(thing.ugcPosition + turn * Vec3(-size.x / 2, size.y + 0.5f, -size.z / 2),
                                          turn * Right, turn * Forward, -Up, size.z, size.x,
                                          Painter(QXFight::InkOf(isLeft ? 0 : 1), isLeft, 0));
  }
}

// For as long as the fight runs.
Routine Play(int music) {
  co_await Until([] { return ScenesManager::IsGameRun(); });
  AudioManager::ChangeMusic(music);
}

}  // namespace

void UGCSceneCreate::OnCreated() {
  Instance = this;
  LoadOneMap(GameCache::RoomInfo->ugcMapName);
}

void UGCSceneCreate::LoadOneMap(const std::string& name) {
  const std::optional<UserMap> map = Find(name);
  if (!map) {
    Debuger::LogError("there is no map \"{}\"", name);
    StartRoutine(*LiveForEver::Instance, Leave());
    return;
  }
  std::map<int, Ref<SceneObject>> made;
  for (const UGCData& record : map->things)
    if (!MoveStart(record)) made[record.dataID] = MapItems::InstanceObject(record, Object());
  for (const UGCData& record : map->things)
    if (const int size = MapItems::GetPaintSize(record.ugcItem); size && made[record.dataID]) {
      const Ref<MapTable> table = made[record.dataID]->GetBelow<MapTable>();
      mechanisms.push_back({table ? Ref<SceneObject>(table->Object()) : made[record.dataID], size, size});
    }
  PaintColorController::UserMadeItems = Mechanisms;
  for (const UGCData& record : map->things) MapItems::Join(record, made);
  if (GameCache::RoomInfo->Rules().returns == FightRules::Return::Checkpoint)
    Object().Add<LevelController>()->beatsAll = true;
  if (const Ref<SceneObject> around = SceneObject::FindActive("Surroundings"))
    for (size_t i = 0; i < around->ChildCount(); ++i)
      around->Child(i)->SetActive(static_cast<int>(i) + 1 == map->environ);
  Run(PaintThings(*map));
  Run(Play(map->music));
}

// Until now they were platforms, so that the ground leaves them alone. Stamps of ink know 255 pictures, the ground's
// among them: what is beyond that stays a platform.
std::vector<PaintColorController::Paintable> UGCSceneCreate::Mechanisms() {
  constexpr size_t Most = 254;
  if (!Instance) return {};
  std::vector<PaintColorController::Paintable> all = std::move(Instance->mechanisms);
  if (all.size() > Most) all.resize(Most);
  for (const PaintColorController::Paintable& item : all)
    for (const Ref<MeshCollider>& part : item.object->AllBelow<MeshCollider>())
      part->Object().SetLayer(SettingUtil::floorObjectLayer);
  return all;
}

// A map that can't be read ends the fight before it begins.
Routine UGCSceneCreate::Leave() {
  co_await Until([] { return !Loading::Instance; });
  GameCache::LeaveFight();
  co_await Until([] { return !Loading::Instance; });
  Msg::ShowMsgErr("地图不存在或已损坏");
}

void UGCSceneCreate::OnStarted() {
  // Whoever fills his map with the largest blocks waits for a second, not for minutes.
  const std::vector<uint8_t> mesh = NavMesh::Bake(*Object().Root(), {.mostCells = 3'000'000});
  if (!mesh.empty()) Nav::SetMesh(NavMesh::Load(mesh));
}
