#include "lobby/city/MainScene.h"

#include "core/AudioManager.h"
#include "core/GameDelegateMgr.h"
#include "data/Item.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/flow/MapAction.h"
#include "lobby/MatchRoomJHItem.h"
#include "lobby/TouchRotate.h"
#include "lobby/city/CameraIn2DZhucheng.h"
#include "lobby/city/NPCUI.h"
#include "lobby/city/ZhuchengPlayerManager.h"
#include "lobby/walk/StickWalker.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<MainSceneMono> view;
static const Screens::Is profile("OwnFigure", [](int) { MainScene::Instance->ShowSelf(); });

static const Screens::Is gestures("SquareGestures", [](int) { MainScene::Instance->ShowGestures(); });

void MainScene::OnStarted() {
  constexpr float Slowly = 0.25f;
  View->mBack->BindClick([] { MapAction::EnterMain(LoadingType::退出战斗); });
  View->mTurn->OnTurned.Add(*this, [](float degrees) { CameraIn2DZhucheng::Instance->Turn(degrees * Slowly); });
  StickWalker::Bind(*this, *View->UILeftJoy1, *View->UILeftJoy2,
                    [](Vec2 stick) { ZhuchengPlayerManager::Instance->Push(stick); });
  View->mGestures->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    node->Get<MatchRoomJHItem>()->Show(*gestures[static_cast<size_t>(index)]);
  });
  GameDelegateMgr::RegItemChange(*this, [this](const std::vector<RoleItem>&) { ListGestures(); });
  Every(*this, 0, 0.2, [this] { Look(); });
  if (ready) ready();
}

// Whatever was opened at somebody's side has gone.
void MainScene::OnEnabled() {
  UISingletonMono::OnEnabled();
  AudioManager::ChangeMusic(AudioName::主界面);
  if (CameraIn2DZhucheng::Instance) CameraIn2DZhucheng::Instance->Return();
}

Ref<UIWrapper> MainScene::AddPlate(const Ref<SceneObject>& point, const std::string& name,
                                   std::function<void()> touched, bool onlyNear) {
  const Ref<SceneObject> node = SceneObject::Copy(*View->mPlate, View->mPlates);
  node->SetActive(true);
  const Ref<UIWrapper> plate = node->GetOrAdd<UIWrapper>();
  constexpr float Edges = 24;
  (*plate)["Name"]->SetText(Plain(name));
  node->GetRect()->SetWidth(Text::Width(name, node->Find("Name")->Get<Text>()->size) + Edges);
  plate->BindClick(std::move(touched));
  plate->FollowTarget(point);
  plates.push_back({.point = point, .node = plate, .name = name, .onlyNear = onlyNear});
  return plate;
}

void MainScene::Ring(const Ref<SceneObject>& point) {
  constexpr double Rings = 15;
  const auto plate = std::ranges::find(plates, point, &Plate::point);
  if (plate != plates.end()) plate->ringsUntil = Time::Now() + Rings;
}

void MainScene::Look() {
  constexpr float Reach = 6, Smallest = 0.65f;
  const Ref<ZhuchengPlayerManager> self = ZhuchengPlayerManager::Instance;
  if (!self) return;
  const bool isClose = CameraIn2DZhucheng::Instance->IsClose();
  View->mPlates->SetActive(!isClose);
  std::erase_if(plates, [](const Plate& plate) {
    if (!plate.point && plate.node) plate.node->Object().Destroy();
    return !plate.point;
  });
  for (Plate& plate : plates) {
    const float distance = glm::distance(plate.point->Position(), self->Position());
    plate.near = distance < Reach || Time::Now() < plate.ringsUntil;
    plate.node->Object().SetLocalScale(plate.near ? 1 : std::max(Reach / distance, Smallest));
    plate.node->SetShow((plate.near || !plate.onlyNear) && plate.point->Active());
    plate.node->Object().GetOrAdd<Group>()->SetTakesTouches(plate.near);
    (*plate.node)["Near"]->SetShow(plate.near);
  }
}

Ref<SceneObject> MainScene::PlateOf(const std::string& name) const {
  for (const Plate& plate : plates)
    if (plate.name == name && plate.node && plate.near) return plate.node->Object();
  return {};
}

void MainScene::Talk(std::vector<std::string_view> lines) {
  lines.empty() ? View->mTalk->Show() : View->mTalk->Say(std::move(lines));
}

// The camera goes up to the player before his profile opens, and comes back when that has gone.
void MainScene::ShowSelf() {
  constexpr float Eyes = 1.2f, Away = 2.6f, Way = 0.7f;
  const Ref<ZhuchengPlayerManager> self = ZhuchengPlayerManager::Instance;
  if (!self || CameraIn2DZhucheng::Instance->IsClose()) return;
  self->Push(Vec2(0));
  CameraIn2DZhucheng::Instance->Approach(self->Object(), Eyes, Away);
  After(Way, [] { Screens::Open("PersonUI"); });
}

void MainScene::ShowGestures() {
  SceneObject& list = View->mGestures->Object();
  list.SetActive(!list.ActiveSelf());
  ListGestures();
}

void MainScene::ListGestures() {
  if (!View->mGestures->Object().ActiveSelf()) return;
  gestures = MatchRoomJHItem::All(TbItemSubType2::单人交互);
  View->mGestures->Init(static_cast<int>(gestures.size()));
}

void MainScene::StayFor(double seconds) {
  stay.Stop();
  stay = After(seconds, [] {
    if (CameraIn2DZhucheng::Instance) CameraIn2DZhucheng::Instance->Return();
  });
}
