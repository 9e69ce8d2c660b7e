/*
 * Runs the window over the square: it passes sticks and buttons on to the player manager, hangs
 * name plates over people and things, and moves the camera for other windows. AddPlate fills
 * `plates`, and Look brings them up to date five times a second. Friends, bag and person go
 * through Frame, which stops the walk, hides the other players and takes the camera from
 * CameraFlow. SeeAllPerson undoes this when the window is enabled again.
 */
#include "lobby/city/MainScene.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/hud/FightJoy.h"
#include "fight/hud/ScreenChatUI.h"
#include "lobby/FightGameList.h"
#include "lobby/MatchRoomJHItem.h"
#include "lobby/ZhuchengController.h"
#include "lobby/city/ZhuchengPlayerManager.h"
#include "lobby/walk/StickWalker.h"
#include "ui/AudioManager.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<MainSceneMono> view;
// Opening this name shows the gesture list or hides it again; MainScene::Instance has to exist by
// then.
static const Screens::Is gestures("SquareGestures", [](int) { MainScene::Instance->ShowGestures(); });

void MainScene::Show(std::function<void()> ready) {
  Open("zhucheng", [ready](MainScene& window) { window.ready = ready; }, {.once = true});
}

void MainScene::OnStarted() {
  square = View->Square->Get<MainSceneMono>();
  View->mBack->BindClick([] { MapAction::EnterMain(LoadingType::退出战斗); });
  View->FightRightJoy->OnJoyStickTouchMove.Add(*this,
                                               [](Vec2 drag) { ZhuchengPlayerManager::Instance->RotateCamera(drag); });
  StickWalker::Bind(*this, *View->LeftJoy1, *View->LeftJoy2, [](Vec2 stick) {
    if (ZhuchengPlayerManager::Instance) ZhuchengPlayerManager::Instance->Move(stick);  // it goes before the window
  });
  square->mGestures->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    node->Get<MatchRoomJHItem>()->Show(*gestures[static_cast<size_t>(index)]);
  });
  GameDelegateMgr::RegItemChange(*this, [this](const std::vector<RoleItem>&) { ListGestures(); });
  Every(*this, 0, 0.2, [this] { Look(); });
  BindClick();
  OpenByFade(0.3f);
  // Runs once the sticks, buttons and the plates' timer are set up, so the callback can use the
  // window.
  if (ready) ready();
  ZhuchengUIOld::LeaveOrBackToRoom();
}

// What isn't here leads where it leads in the lobby.
void MainScene::BindClick() {
  constexpr Vec3 Arena(0, 2.36f, 15.01f), Levels(-26.34f, 0.36f, 51.26f);
  const auto self = [] { return ZhuchengPlayerManager::Instance; };
  (*Window())["TopLeft"]->BindClick([=, this] { ShowPerson(self()->Object()); });
  View->FriendBtn->BindClick([this] { OpenFriend(); });
  View->BagBtn->BindClick([this] { BagOpen(); });
  // He walks to the place only when EnterAgain returns false; the PVE button works the same way.
  View->JJCBtn->BindClick([=] {
    if (!self()->EnterAgain("jjc")) self()->FindPathAndMove(Arena);
  });
  View->ShopBtn->BindClick([=] { self()->GoShopping(); });
  View->PVEBtn->BindClick([=] {
    if (!self()->EnterAgain("PVECF")) self()->FindPathAndMove(Levels);
  });
}

void MainScene::OnEnabled() {
  UISingletonMono::OnEnabled();
  AudioManager::ChangeMusic(AudioName::主界面);
  ScreenChatUI::FlyOver();
  // Also the way back from a window opened through Frame: the camera and the other players return
  // here.
  SeeAllPerson();
}

void MainScene::OnDisabled() {
  HideLeftJoy();
  UISingletonMono::OnDisabled();
}

// For developers, beside those of the buttons
void MainScene::UpdateKey() {
  if (Debuger::EnableLog && !Keys::Writing() && Keys::WentDown('g')) LuanDouGameList::Show();
}

void MainScene::HideLeftJoy() {
  // Lets go of both sticks as if the finger had been lifted, so that he doesn't walk on behind
  // another window.
  for (const Ref<SceneObject>& stick : {View->LeftJoy1, View->LeftJoy2}) stick->GetBelow<FightLeftJoy>()->OnPointerUp();
  if (ZhuchengPlayerManager::Instance) ZhuchengPlayerManager::Instance->StopMoveMent();
}

Ref<UIWrapper> MainScene::AddPlate(const Ref<SceneObject>& point, const std::string& name,
                                   std::function<void()> touched, bool onlyNear) {
  const Ref<SceneObject> node = SceneObject::Copy(*square->mPlate, square->mPlates);
  node->SetActive(true);
  const Ref<UIWrapper> plate = node->GetOrAdd<UIWrapper>();
  constexpr float Edges = 24;
  (*plate)["Name"]->SetText(Plain(name));
  // The plate grows with its name: a text 80 wide gives a plate of 104.
  node->GetRect()->SetWidth(Text::Width(name, node->Find("Name")->Get<Text>()->size) + Edges);
  (*plate)["Below"]->SetShow(!onlyNear);  // whom or what it names takes touches, too; a bench is above
  plate->BindClick(std::move(touched));
  plate->FollowTarget(point);
  // Its size, visibility and touches are first set by the next Look, up to 0.2 s later.
  plates.push_back({.point = point, .node = plate, .name = name, .onlyNear = onlyNear});
  return plate;
}

void MainScene::Ring(const Ref<SceneObject>& point) {
  constexpr double Rings = 15;
  const auto plate = std::ranges::find(plates, point, &Plate::point);
  // Until then Look treats the plate as near at any distance: full size, shown while its point is
  // active, and open to touches. A point without a plate is passed over.
  if (plate != plates.end()) plate->ringsUntil = Time::Now() + Rings;
}

void MainScene::Look() {
  constexpr float Reach = 6, Smallest = 0.65f, Far = 30;
  const Ref<ZhuchengPlayerManager> self = ZhuchengPlayerManager::Instance;
  if (!self) return;
  // Plates whose point is gone are dropped first, along with their nodes, since the loop below
  // uses plate.point unchecked.
  std::erase_if(plates, [](const Plate& plate) {
    if (!plate.point && plate.node) plate.node->Object().Destroy();
    return !plate.point;
  });
  for (Plate& plate : plates) {
    const Vec3 way = plate.point->Position() - self->Position();
    const float distance = glm::length(Vec2(way.x, way.z));  // plates hang at any height
    plate.near = distance < Reach || Time::Now() < plate.ringsUntil;
    // Beyond the reach of 6 a plate shrinks with distance, but not below 0.65: at 8 it has 6 / 8 =
    // 0.75, at 15 it would have 0.4 and gets 0.65. A distance of 0 counts as near, so nothing is
    // divided by it.
    plate.node->Object().SetLocalScale(plate.near ? 1 : std::max(Reach / distance, Smallest));
    // At a distance of 10 a plate marked onlyNear is hidden, while another still shows, up to 30.
    // Neither shows while its point is switched off.
    plate.node->SetShow((plate.near || (!plate.onlyNear && distance < Far)) && plate.point->Active());
    // A distant plate lets touches through to what lies beneath it.
    plate.node->Object().GetOrAdd<Group>()->SetTakesTouches(plate.near);
    (*plate.node)["Near"]->SetShow(plate.near);
  }
}

// Finds only plates that the last Look held to be near; for others the result is empty, so callers
// have to check it.
Ref<SceneObject> MainScene::PlateOf(const std::string& name) const {
  for (const Plate& plate : plates)
    if (plate.name == name && plate.node && plate.near) return plate.node->Object();
  return {};
}

// The camera

void MainScene::Approach(const SceneObject& whom, const Sight& sight, std::function<void()> there) {
  SceneObject& eye = LiveForEver::CameraFlow->Object();
  Camera& camera = *eye.Get<Camera>();
  // CameraFlow would go on steering the camera against the tweens below, so it rests until
  // SeeAllPerson.
  LiveForEver::CameraFlow->SetEnabled(false);
  // sight.place is given in the person's own axes, so the view is the same whichever way he faces.
  Tween::Move(eye, whom.Position() + whom.Rotation() * sight.place, sight.seconds).Ease(Linear);
  // `there` hangs on this tween alone, which is enough because all three take the same time.
  Tween::Rotate(eye, EulerAngles(whom.Rotation() * Euler(sight.turn)), sight.seconds)
      .Ease(Linear)
      .Then(std::move(there));
  Tween::Value(
      camera, sight.fieldOfView, sight.seconds, [&camera] { return camera.fieldOfView; },
      [&camera](float field) { camera.fieldOfView = field; }, &camera.fieldOfView)
      .Ease(Linear);
}

void MainScene::NotSeeOtherPlayer(const SceneObject& whom) {
  // Every player's layer is set anew, as `whom` may be another one than last time. Whoever is
  // shown goes to layer 0, and the layer of the rest is taken out of the camera's mask.
  for (const Ref<CityPerson>& player : ZhuchengController::Instance->Players())
    player->SetLayer(&player->Object() == &whom ? 0 : SettingUtil::PlayerLayer);
  LiveForEver::CameraFlow->Get<Camera>()->mask &= ~MaskOf(SettingUtil::PlayerLayer);
}

static void ShowChairs(bool shown) {
  for (const auto& [id, chair] : ChairAndHandrailController::ChairAndHandrails) chair->Object().SetActive(shown);
}

void MainScene::SeeAllPerson() {
  constexpr float Usual = 60;
  // CameraFlow may be missing when the window is enabled; then there is nothing to restore.
  if (!LiveForEver::CameraFlow) return;
  ShowChairs(true);
  SceneObject& eye = LiveForEver::CameraFlow->Object();
  Camera& camera = *eye.Get<Camera>();
  // The tweens have to end before the values are set, or one still running would overwrite them.
  // Place and rotation hang on the object, the field of view on the camera, hence two calls.
  Tween::KillAll(eye);
  Tween::KillAll(camera);
  camera.fieldOfView = Usual;
  camera.mask |= MaskOf(SettingUtil::PlayerLayer);
  LiveForEver::CameraFlow->SettingPargamForModel();
  LiveForEver::CameraFlow->SetEnabled(true);
}

// He stands on the left, beside what is opened.
void MainScene::Frame(const SceneObject& whom, std::function<void()> there, float seconds) {
  HideLeftJoy();
  NotSeeOtherPlayer(whom);
  // The camera stands 5.45 before him and looks back. 180 degrees would face him squarely; the
  // 21.2 more move him out of the middle.
  Approach(whom, {.place = {0.36f, 0.87f, 5.45f}, .turn = {0, 201.2f, 0}, .fieldOfView = 30, .seconds = seconds},
           std::move(there));
}

void MainScene::MoveCameraShowUI(std::function<void()> callBack) {
  Frame(ZhuchengPlayerManager::Instance->Object(), std::move(callBack));
}

void MainScene::OpenFriend() {
  // The window opens only when the camera has arrived; the bag does the same.
  MoveCameraShowUI([] { Screens::Open("FriendInfoUI", 1); });
}
void MainScene::BagOpen() {
  MoveCameraShowUI([] { Screens::Open("BagUI3"); });
}
void MainScene::ShowPerson(const SceneObject& whom, int role) {
  // Nothing waits for the camera here: the person's window opens at once, while it is still on its
  // way.
  Frame(whom, {}, role ? 0.5f : 0.6f);
  if (role) ShowChairs(false);  // they may stand before him
  Screens::Open("PersonUI", role);
}

// Gestures

void MainScene::ShowGestures() {
  SceneObject& list = square->mGestures->Object();
  list.SetActive(!list.ActiveSelf());
  // After hiding the list this does nothing, as ListGestures leaves a hidden one alone.
  ListGestures();
}

void MainScene::ListGestures() {
  UIWarpContent& list = *square->mGestures;
  if (!list.Object().ActiveSelf()) return;
  // Filled before Init, because the row callback reads `gestures` by index.
  gestures = MatchRoomJHItem::All(TbItemSubType2::单人交互);
  list.Init(static_cast<int>(gestures.size()));
}
