/*
 * Builds the walkable square and peoples it. At the start it makes the player's own object, opens
 * the window over the square and hands that window a callback that adds townspeople, benches and
 * plates to click. The server is then asked for friends who are online and, after its answer, for
 * a ranking; both answers pass one filter into a map kept by role, which also takes in friends who
 * are looked up singly. The size of that map decides how many figures may come and where the next
 * one stands. Plates belong to the window, so nothing that adds one may run before it exists.
 */
#include "lobby/ZhuchengController.h"

#include "core/Debuger.h"
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/CombatRows.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/Take.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/render/renderers.h"
#include "lobby/LobbyBar.h"
#include "lobby/city/MainScene.h"
#include "lobby/city/NPCController.h"
#include "lobby/city/OtherPlayerController.h"
#include "lobby/city/SquareFriends.h"
#include "lobby/city/ZhuchengPlayerManager.h"
#include "net/ServerAPI.h"
#include "ui/ItemFacts.h"
#include "ui/Loading.h"
#include "ui/NewGuiderUI.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

namespace {
const RegisterComponent<ZhuchengController> registered;
const Screens::Is screen("MainScene", [](int) { MapAction::EnterZhucheng(); });
}  // namespace

void ZhuchengController::OnCreated() {
  Instance = this;
  // Bound to the setting and also called at once, so that the shadow is right before anybody
  // changes anything.
  const auto show = [this] {
    if (CCityShadow) CCityShadow->SetActive(GameCache::DeviceEffectLevel != EffectLevel::低级);
  };
  PrefsService::EffectLevelChanged.Add(*this, show);
  show();
}

// The place waits in a static, because the controller that reads it starts only with the scene
// that is entered here.
void ZhuchengController::MeetAt(Vec3 place) {
  meeting = place;
  MapAction::EnterZhucheng();
}

void ZhuchengController::Shade(const Ref<SceneObject>& head) {
  // Mesh and material are made at the first call and shared by all shades, so a change to either
  // shows under every figure.
  static const std::shared_ptr<Mesh> plane = Mesh::Plane(Vec2(1.3f));
  static const std::shared_ptr<Material> spot = [] {
    const auto made = std::make_shared<Material>();
    made->shader = "unlit";
    made->Set("_Color", Colour{0.05f, 0.05f, 0.15f, 0.45f});
    made->Set("_MainTex", Texture::Disc(32, 0.8f));
    return made;
  }();
  constexpr float OverInk = 0.07f;
  const Ref<SceneObject> shade = SceneObject::Make("Shade", head);
  // Takes the head's own height off again. A head at 1.8 gets its shade at 0.07 - 1.8 = -1.73,
  // which is 0.07 above the origin of the head's parent, just clear of the ground. This holds
  // while the head is neither scaled nor tilted.
  shade->SetLocalPosition({0, OverInk - head->LocalPosition().y, 0});
  shade->SetLayer(SettingUtil::PlayerLayer);
  const Ref<MeshVisual> visual = shade->Add<MeshVisual>();
  visual->mesh = plane;
  visual->SetMaterial(spot);
}

void ZhuchengController::OnStarted() {
  constexpr float Beside = 1.4f;
  // Friends who come at the same time don't stand in each other.
  const float aside = static_cast<float>(Role::OwnId() % 5 - 2) * 0.9f;
  const Ref<SceneObject> self = SceneObject::Make("Self");
  // The remainder of the role's number gives one of five places from -1.8 to 1.8. Role 1003 has 3,
  // so 3 - 2 = 1 puts him 0.9 to the side of Start.
  self->SetPosition(Start->ToWorld({aside, 0, 0}));
  self->SetRotation(Start->Rotation());
  // The exchange empties the static, so the next ordinary visit begins at Start again. Where no
  // walkable spot is found beside the friend, the place set above stays.
  if (const auto friendly = std::exchange(meeting, {}))  // at his side, so that both see each other
    if (const auto beside = Nav::Sample(*friendly + Start->RightAxis() * Beside, 2)) self->SetPosition(*beside);
  self->Add<ZhuchengPlayerManager>();
  MainScene::Show([this] { Furnish(); });
}

// What has opened since he was last shown something: one thing a visit.
Routine ZhuchengController::ZhuchengOpenGuider() {
  const RoleInfo& own = *GameCache::GameUserInfo->roleInfo;
  Debuger::Log("Guide:{}", own.guide);
  // Whoever has no name yet is asked for one and shown nothing else on this visit.
  if (own.name.empty()) {
    co_await NewGuiderUI::AskForName();
    co_return;
  }
  using F = FunctionType;
  // The order is the priority: the first new entry wins. With shop and friends both new, the shop
  // is shown now and friends must wait for another visit.
  constexpr F Shown[] = {F::邮箱, F::背包,     F::商城, F::竞技场, F::每日任务,
                         F::好友, F::语音轮盘, F::符文, F::成就,   F::战阶};
  const auto next = std::ranges::find_if(Shown, FunctionOpenData::IsNew);
  if (next == std::end(Shown)) co_return;
  // The icon's flight would be lost behind the loading screen, so it waits until that is gone.
  co_await Until([] { return !Loading::Instance; });
  co_await MainScene::Instance->Get<LobbyBar>()->Introduce(*next);
  NewGuiderUI::ShowFunction(*next);
}

// Shade and plate both hang on NamePoint: the shade works its way down from that point's height,
// the plate stays with it.
Ref<NPCController> ZhuchengController::AddNpc(const NPCData& npcData) {
  const Ref<NPCController> made = NPCController::Make(npcData);
  Shade(made->NamePoint);
  MainScene::Instance->AddPlate(made->NamePoint, npcData.Name, [made] { made->Talk(); });
  return made;
}

void ZhuchengController::Furnish() {
  constexpr int Here = 0;  // the map's number
  // Decides between two greetings that would get in each other's way: on the first visit the mayor
  // speaks after a second, on later ones a new function may be introduced.
  const bool isFirst = NewGuiderUI::IsFirstVisit();
  for (const NPCData& row : GameCache::NPCDatas)
    if (row.MapID == Here) {
      const Ref<NPCController> made = AddNpc(row);
      if (row.Type == NPCController::Mayor && isFirst) made->After(1, [made] { made->Talk(); });
    }
  if (!isFirst) Run(ZhuchengOpenGuider());
  MainScene::Instance->AddPlate(Tower, "涂鸦塔", [] { UITool::GetGotoByFunctionType(FunctionType::竞技场); });
  for (const auto& [id, chair] : ChairAndHandrailController::ChairAndHandrails)
    MainScene::Instance->AddPlate(
        chair->Object(), "坐下", [chair] { ZhuchengPlayerManager::Instance->SitDown(*chair); }, true);
  Object().Add<SquareFriends>();
  // Friends who are online, and then whoever is well known.
  ServerAPI::FriendOPGetOnLineFriendList({*this, [this](const Reply& friends) {
                                            constexpr int Levels = 1, Everybody = 1;
                                            if (friends) AddOtherPlayers(friends.json);
                                            // Asked only from within the first answer, even when
                                            // that one failed, so that friends get the few places
                                            // before strangers do.
                                            ServerAPI::CommonRank(Levels, Everybody,
                                                                  {*this, [this](const Reply& known) {
                                                                     if (known) AddOtherPlayers(known.json);
                                                                   }});
                                          }});
}

void ZhuchengController::AddOtherPlayers(const Json& reply) {
  constexpr size_t Most = 5;
  for (const Json& entry : ListUnder(reply, "list")) {
    const RoleFriend person = RoleFriend::FromJson(entry);
    // The limit counts everybody in the map, not this answer alone: after three friends the
    // ranking can add two at most.
    if (ZhuchengInfo.size() >= Most) return;
    // Leaves out the player himself, entries without a name, and whoever stands here already, such
    // as a friend who is in the ranking too.
    if (person.FriendID != Role::OwnId() && !person.baseinfo.name.empty() && !ZhuchengInfo.contains(person.FriendID))
      Add(person, entry["title"].Int());
  }
}

// Has a higher limit than the lists, so a friend can still come when those have filled their five
// places. The result is also null when sixteen are here and he isn't among them.
Ref<OtherPlayerController> ZhuchengController::FriendOf(int role) {
  constexpr size_t Most = 16;
  const RoleFriend* const person = GameCache::GameUserInfo->FindFriend(role);
  if (!person || person->FStatus() != FriendStatus::好友) return {};
  if (const auto found = ZhuchengInfo.find(role); found != ZhuchengInfo.end()) return found->second;
  return ZhuchengInfo.size() < Most ? Add(*person) : nullptr;
}

Ref<OtherPlayerController> ZhuchengController::Add(const RoleFriend& person, int titleId) {
  constexpr Vec3 Places[] = {{-5, 0, 48}, {5, 0, 38}, {-10, 0, 40}, {10, 0, 47}, {2, 0, 33}};
  Debuger::Log("主城添加角色 Name:{} Cloth:{}", person.baseinfo.name, person.ClothId);
  const Ref<SceneObject> root = SceneObject::Make(person.baseinfo.name);
  // The count before he is entered picks the place, so this must come before the map is written.
  // The sixth figure has 5 % 5 = 0 and gets the first place again.
  root->SetPosition(Places[ZhuchengInfo.size() % std::size(Places)]);
  root->SetEulerDegrees({0, static_cast<float>(Random::Range(0, 360)), 0});
  const Ref<OtherPlayerController> made = root->Add<OtherPlayerController>();
  made->Wear(CharacterLook::Of(person.baseinfo, person));
  Shade(made->NamePoint);
  made->GameUserID = person.FriendID;
  ZhuchengInfo[person.FriendID] = made;
  made->plate = MainScene::Instance->AddPlate(made->NamePoint, person.baseinfo.name, [made] { Meet(made); });
  UIWrapper& title = *(*made->plate)["Title"];
  title.SetSprite(ItemFacts::Icon(titleId));
  title.SetShow(title.sprite() != nullptr);
  return made;
}

std::vector<Ref<CityPerson>> ZhuchengController::Players() const {
  // His own figure comes first, the others follow in order of their role numbers.
  std::vector<Ref<CityPerson>> players{ZhuchengPlayerManager::Instance};
  for (const auto& [role, other] : ZhuchengInfo) players.emplace_back(other);
  return players;
}

// Who is here himself is greeted, and may greet back. Of the others one sees who they are.
void ZhuchengController::Meet(const Ref<OtherPlayerController>& other) {
  if (other->IsHere()) return SquareFriends::Instance->Greet(*other);
  other->ZCClick();
  MainScene::Instance->ShowPerson(other->Object(), other->GameUserID);
}
