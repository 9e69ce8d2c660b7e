/*
 * Shows what lies on a battle royale map and tells the pick-up UI what the own player can reach.
 * The item lists are the truth: `shown` maps a key, a box or a loose thing, to its object, and
 * Show brings one key in line with the lists, whether it is called at the start or after a change.
 * Places that the room reports as a whole are kept apart in `points`. Every few frames LookAround
 * finds the nearest object within reach, stores it in `near` and calls the UI if something is
 * different. New equipment also restarts a robot's brain.
 */
#include "modes/royale/DTSMapItemManager.h"

#include <ranges>
#include <set>

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/MapItemBehaviour.h"
#include "fight/flow/ScenesManager.h"
#include "figures/ClothesController.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DtsItems.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UITool.h"

static const RegisterComponent<DTSMapItemManager> registered;

namespace {

// Below the place, or as near to it as there is ground.
std::optional<Vec3> FloorAt(Vec3 place) {
  constexpr int Widest = 10;  // metres
  constexpr float Depth = 1000;
  constexpr LayerMask ground = MaskOf(SettingUtil::floorObjectLayer, SettingUtil::moyuEnterLayer);
  constexpr LayerMask solid = ground | MaskOf(SettingUtil::taiziLayer, SettingUtil::waterObjectLayer);
  const auto below = [&](Vec3 aside) -> std::optional<Vec3> {
    // The ray starts 1 m above the place and takes the first solid thing. If that is water or
    // another layer outside `ground`, the place is refused, even if there is floor beneath.
    const Hit hit = Physics::Ray(place + aside + Up, -Up, Depth, solid);
    return hit && (ground & MaskOf(hit.Object().Layer())) ? std::optional(hit.point) : std::nullopt;
  };
  if (const auto floor = below(Vec3(0))) return floor;
  // The circle widens metre by metre, so the first floor found is about the nearest. At worst this
  // takes 41 rays.
  for (int way = 1; way <= Widest; ++way)
    for (const Vec3& side : {Right, -Right, Forward, -Forward})
      if (const auto floor = below(side * static_cast<float>(way))) return floor;
  return {};
}

// A helmet or a grenade on the ground, large enough to be seen in passing.
Ref<SceneObject> Lay(const Ref<SceneObject>& piece) {
  constexpr float Size = 2, Above = 0.4f;
  if (!piece) return nullptr;
  // The outer object stands on the floor and can be placed freely, while the piece inside keeps
  // its height and size.
  const Ref<SceneObject> place = SceneObject::Make("DTSItem");
  piece->SetParent(place, Keep::Local);
  piece->SetLocalPosition(Up * Above);
  piece->SetLocalScale(Size);
  return place;
}

// A grenade as it is thrown, but it neither falls nor bursts, and it stays.
Ref<SceneObject> Harmless(const std::string& name) {
  const Ref<SceneObject> effect = name.empty() ? nullptr : EffectRecoveryManager::GetEffectObject(name);
  if (!effect) return nullptr;
  // Parts it doesn't have are skipped. They are removed before the effect is switched on below, so
  // that none of them gets to act.
  for (const Ref<Component>& part :
       std::initializer_list<Ref<Component>>{effect->Get<BaseBombController>(), effect->Get<Body>(),
                                             effect->Get<Collider>(), effect->Get<RecoveryTime>()})
    if (part) effect->Remove(*part);
  effect->SetActive(true);
  return effect;
}

Ref<SceneObject> ModelOf(int item) {
  const Item* const row = Item::GetItemByID(item);
  Ref<SceneObject> model;
  if (row && row->Is(TbItemSubType1::武器))
    ScenesManager::GetNewGameObject("Model/Equips/" + row->GetModelUrl() + ".rs",
                                    [&](Ref<SceneObject> made) { model = made; });
  else if (row)
    model = Lay(row->Type == static_cast<int>(TbItemType::装备) ? ClothesController::Piece(row->ID)
                                                                : Harmless(row->GetModelUrl()));
  // An unknown item or a missing model still gets a box, so that the thing can be seen and picked
  // up.
  return model ? model : EffectRecoveryManager::GetEffectObject("DTS_IBox");
}

// A box, or a loose thing, is his who touches the air right above it.
bool PickBoxCheck(Vec3 box, Vec3 fighter) {
  constexpr float Side = 1, High = 1;                // half its width; metres
  constexpr float BodySide = 0.4f, BodyHigh = 1.7f;  // a fighter's
  const Vec3 way = fighter - box;
  // A square, not a circle: less than 1.4 m away along x and along z. In height he may be up to 1
  // m above the box or 1.7 m, his own height, below it.
  return std::abs(way.x) < Side + BodySide && std::abs(way.z) < Side + BodySide && way.y < High && way.y > -BodyHigh;
}

}  // namespace

void DTSMapItemManager::OnCreated() {
  Instance = this;
  // A map may have no zone; then there are no places for airdrops. The items are filled in here
  // because OnStarted already shows them.
  const Ref<DTSNarrowSafetyRangeManager> zone = DTSNarrowSafetyRangeManager::Instance;
  DtsItems::Fill(GameCache::RoomInfo->DtsItemPlan, zone ? zone->Plan().AirdropPosList : std::vector<Vec3>());
}

void DTSMapItemManager::OnStarted() {
  // The callbacks are registered before CreatItems runs, since that takes several frames and
  // changes may come in between.
  GameDelegateMgr::RegDTSFightItemUDPChange(
      *this, [this](const std::vector<DTSItem>& changes) { DTSFightItemUDPChangeCallBack(changes); });
  GameDelegateMgr::RegDTSFightPlayerEquipChange(
      *this, [this](const std::vector<uint8_t>& seats) { DTSFightPlayerEquipChangeCallBack(seats); });
  GameDelegateMgr::RegDTSFightItemChange(*this,
                                         [this](const DTSMapItemData& point) { DTSFightItemChangeCallBack(point); });
  Run(CreatItems());
  Run(PreLoadWeaponAndSkills());
}

// Whoever takes one later doesn't stall the fight.
Routine DTSMapItemManager::PreLoadWeaponAndSkills() {
  // A copy, because the list may change while this waits between frames.
  const std::vector<const Item*> weapons = GameCache::DTSWeaponItems;
  for (const Item* weapon : weapons) {
    Debuger::Log("<color=red>预加载：</color>{}", weapon->Name);
    ScenesManager::GetNewGameObject("Model/Equips/" + weapon->GetModelUrl() + ".rs", [](Ref<SceneObject> made) {
      // Making it once is enough to have it loaded; the object itself isn't needed.
      if (made) made->Destroy();
    });
    co_await NextFrame();
    // Asked anew for each weapon, as the own seat may have changed or gone during the wait.
    const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
    for (const int skill : {weapon->SkillID1, weapon->SkillID2, weapon->SkillID3, weapon->SkillID4})
      if (own && skill) ScenesManager::PreLoadEffBySkillID(skill, own->selfColor);
    co_await NextFrame();
  }
}

std::vector<const DTSItem*> DTSMapItemManager::In(Key key) const {
  // The first half of a key says whether the second is a box's ID or a loose thing's index. A
  // thing that somebody holds or that lies in a box gives an empty list under its loose key.
  if (key.first) return DtsItems::InBox(key.second);
  const DTSItem* const item = DtsItems::Find(key.second);
  return item && DtsItems::IsFree(*item) && !item->Boxid ? std::vector{item} : std::vector<const DTSItem*>();
}

Routine DTSMapItemManager::CreatItems() {
  constexpr int InAFrame = 10;
  Debuger::Log("初始化显示地图上的道具箱子");
  // The set makes a box with several things appear once. The keys are gathered before the first
  // wait, and Show looks up each one's contents afresh, so changes in between do no harm.
  std::set<Key> keys;
  for (const auto& [index, item] : GameCache::DTSItemList)
    if (DtsItems::IsFree(item)) keys.insert(KeyOf(item));
  int made = 0;
  for (const Key key : keys) {
    Show(key);
    if (++made % InAFrame == 0) co_await NextFrame();
  }
  Debuger::Log("创建物品完成--------------------");
}

// Whatever happened to it: there is one where something lies, and none where nothing does.
void DTSMapItemManager::Show(Key key) {
  // This makes an entry if there is none. Where no floor or model is found it stays with an empty
  // object, which is why the other loops test `object`; the next Show of that key tries again.
  Ref<SceneObject>& object = shown[key];
  const std::vector<const DTSItem*> items = In(key);
  if (items.empty()) {
    if (object) object->Destroy();
    shown.erase(key);
    return;
  }
  if (!object) {
    // All things of a box share one place, so the first stands for them.
    const std::optional<Vec3> floor = FloorAt(items[0]->Point);
    if (!floor) return;
    object = key.first ? EffectRecoveryManager::GetEffectObject("DTS_MaterialBox") : ModelOf(items[0]->ItemId);
    if (!object) return;
    object->SetParent(Object());
    object->SetActive(true);
    object->SetPosition(*floor);
    if (key.first)
      object->GetOrAdd<MapItemBehaviour>()->BoxID = key.second;
    else
      object->SetName(Format("DTSItem{}", key.second));
  }
  // The things take over the place where the object stands, which may be metres from the planned
  // one. The list is const, so each is looked up again to be changed.
  for (const DTSItem* item : items) DtsItems::Find(item->Index)->Point = object->Position();
}

void DTSMapItemManager::DTSFightItemUDPChangeCallBack(const std::vector<DTSItem>& changes) {
  std::set<Key> keys;
  for (const DTSItem& change : changes) {
    // Both keys are needed. If thing 7 goes into box 3, the box has to appear under its key, and
    // the loose object under {false, 7} has to vanish.
    keys.insert(KeyOf(change));
    keys.insert({false, change.Index});
  }
  // Where things went from is known by what is shown there.
  for (const auto& [key, object] : shown)
    if (In(key).empty()) keys.insert(key);
  // Not done inside the loop above, because Show erases from `shown`.
  for (const Key key : keys) Show(key);
}

// Of some places the room tells as a whole: what somebody dropped there, and how much of it was taken.
void DTSMapItemManager::DTSFightItemChangeCallBack(const DTSMapItemData& point) {
  // A place at zero is the sign that something was taken; any other place says where the things
  // lie.
  const bool isTaking = point.MapPosition == Vec3(0);
  if (isTaking && !points.contains(point.ID)) return;  // who came later doesn't know what lay there
  const auto [known, isNew] = points.try_emplace(point.ID);
  auto& [left, object] = known->second;
  if (isNew) {
    left = point.ItemIdList;
    object = CreateItemBox(point);
  }
  // The first message for a place just lays things out; later ones are subtracted. Without an
  // object, as when no floor was found, there is nothing to update.
  if (isNew || !object) return;
  for (const DTSItemData& taken : point.ItemIdList) {
    const auto thing = std::ranges::find(left, taken.itemId, &DTSItemData::itemId);
    // Of 3 pieces with 2 taken, 1 is left and the model stays. When that one goes too, the count
    // reaches 0 and the entry and its model are removed.
    if (thing == left.end() || (thing->itemNum -= taken.itemNum) > 0) continue;
    left.erase(thing);
    const Item* const item = Item::GetItemByID(taken.itemId);
    // CreateItemBox named the models by this number, which is how the right one is found.
    if (const Ref<SceneObject> model = item ? object->Find(std::to_string(item->Model)) : nullptr) model->Destroy();
  }
  // The entry in `points` stays, so a later message with this ID doesn't lay the things out again.
  if (left.empty()) object->Destroy();
}

// Clothes lie beside each other there.
Ref<SceneObject> DTSMapItemManager::CreateItemBox(const DTSMapItemData& point) {
  constexpr float Sky = 100, Steps[] = {0, 0.5f, -0.5f};
  // The height in the message isn't used: the search starts at 100 m, so the topmost floor there
  // is taken.
  const std::optional<Vec3> floor = FloorAt({point.MapPosition.x, Sky, point.MapPosition.z});
  if (!floor) return {};
  const Ref<SceneObject> object = SceneObject::Make(Format("DTSItem{}", point.ID));
  object->SetParent(Object());
  object->SetPosition(*floor);
  for (size_t i = 0; i < point.ItemIdList.size(); ++i) {
    const Item* const item = Item::GetItemByID(point.ItemIdList[i].itemId);
    const Ref<SceneObject> model = item ? ModelOf(item->ID) : nullptr;
    if (!model) continue;
    const bool isWorn = item->Type == static_cast<int>(TbItemType::装备) && !item->Is(TbItemSubType1::武器);
    model->SetName(std::to_string(item->Model));
    model->SetParent(object, Keep::Local);
    // Three columns and three rows, half a metre apart: the fifth thing, i = 4, lies at 0.5, 0.5.
    // From the tenth on the last row is used again. Whatever isn't worn lies in the middle.
    model->SetLocalPosition(isWorn ? Vec3(Steps[i % 3], 0, Steps[std::min<size_t>(i / 3, 2)]) : Vec3(0));
    model->SetActive(true);
  }
  return object;
}

// A robot thinks as its new weapon asks.
void DTSMapItemManager::DTSFightPlayerEquipChangeCallBack(const std::vector<uint8_t>& seats) {
  constexpr double Changed = 0.2;
  for (const uint8_t loc : std::views::reverse(seats)) {
    const RoomInfo::Seat seat = GameCache::RoomInfo->GetRoomUserByLoc(loc, RoomInfo::InFight);
    if (!seat || !seat->pcm || seat->HpDieState == DieState::死亡) continue;
    // Remembered before ChangeEquipDTS, to tell afterwards whether the weapon is a new one.
    const int before = seat->UserEquips.WeaponID;
    UITool::ChangeEquipDTS(seat.get());
    const DTSItem* const weapon = DtsItems::Worn(loc, static_cast<int>(TbItemSubType1::武器));
    // The brain starts again just for robots that run here and whose weapon is another; new
    // clothes alone don't disturb it.
    if (!weapon || weapon->ItemId == before || !seat->pcm->robotBehaviorManager || !seat->PlayerInfo->RunsHere())
      continue;
    seat->pcm->After(Changed, [brain = seat->pcm->robotBehaviorManager] {
      // Asked after the wait, because in 0.2 s the robot may have gone or the game ended.
      if (!brain || !brain->Enabled() || !ScenesManager::IsGameRun()) return;
      brain->OnInit();
      brain->InitAndBegin();
    });
  }
}

// Within reach

// Of plates, only mates' are of use.
static bool IsOthersPlate(const DTSItem& item) {
  // A plate's index is minus its owner's seat: -5 belongs to seat 5.
  return item.ItemId == DtsItems::RevivePlate &&
         std::ranges::none_of(GameCache::RoomInfo->MyDtsTeamGroup,
                              [&](const RoomInfo::Seat& mate) { return mate->Loc() == -item.Index; });
}

std::vector<CharacterItem> DTSMapItemManager::Near() {
  std::vector<CharacterItem> items;
  if (!Instance || !Instance->near) return items;
  for (const DTSItem* item : Instance->In(*Instance->near))
    if (!IsOthersPlate(*item))
      items.push_back({.ID = item->Index, .CharacterID = item->HP, .ItemID = item->ItemId, .Qty = 1});
  return items;
}

void DTSMapItemManager::OnFrame() {
  constexpr int Pause = 6;  // frames
  if (Time::Frame() % Pause == 0) LookAround();
}

void DTSMapItemManager::LookAround() {
  constexpr float Known = 70;
  // Without an own fighter both loops below skip everything, so `away` is never called without
  // one.
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  boxes.clear();
  const auto away = [&own](Vec3 place) { return glm::distance(place, own->Position()); };
  for (const auto& [key, object] : shown)
    if (own && object && key.first && away(object->Position()) < Known) boxes.push_back(object->Position());
  // Nearest first, for whoever reads `boxes`.
  std::ranges::sort(boxes, {}, away);
  std::optional<Key> nearest;
  // Once he is down or dead nothing is within reach, which also closes the UI.
  if (own && own->PlayerInfo->ORoomUserInfo->HpDieState == DieState::未死亡)
    for (const auto& [key, object] : shown)
      if (object && PickBoxCheck(object->Position(), own->Position()) &&
          (!nearest || away(object->Position()) < away(shown[*nearest]->Position())))
        nearest = key;
  // `near` has to be set before Near() is called below, since that reads it.
  const bool isElsewhere = std::exchange(near, nearest) != nearest;
  if (isElsewhere && nearest)
    for (const DTSItem* item : In(*nearest))
      if (IsOthersPlate(*item)) Debuger::LogError("过滤非队友铭牌{}", item->Index);
  const std::vector<CharacterItem> items = Near();
  // The UI is called when he comes to another object or when the contents of this one change, not
  // at every look. The exchange stands first, so that `told` is brought up to date in either case.
  if (std::exchange(told, items) == items && !isElsewhere) return;
  if (!nearest) return GameDelegateMgr::CallOnExitBox();
  GameDelegateMgr::CallOnEnterBox(items);
  Debuger::Log("开启捡物品的UI");
}
