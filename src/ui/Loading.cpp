/*
 * Carries the game from one scene to the next behind a covering window. Show notes the target in
 * lastMapName and opens the window; Begin then clears away the old scene, and LoadScene fetches
 * the bundle, if it is not kept yet, and loads the scene from it. LoadScene runs apart from the
 * window and reports to whichever one is in shown. A load that no longer matches lastMapName gives
 * up. The window does not close when loading ends: that takes a call to Finish.
 */
#include "ui/Loading.h"

#include "core/BundleStore.h"
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/RoomInfo.h"
#include "data/TextRows.h"
#include "engine/assets/bundle.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/renderers.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/IconsBundleManager.h"
#include "ui/RTTManager.h"
#include "ui/ScreenScaleManager.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

namespace {

const RegisterComponent<LoadingMono> view;
const RegisterComponent<ProgramModel> program;
const RegisterComponent<ScenesProgram> programs;

constexpr int SortOrder = 100;
constexpr float miniY = -155, maxY = 0;  // of the fill, empty and full
constexpr float ReadShare = 0.75f, Full = 0.99f;
constexpr float WaveSpeed = 0.3f;  // pictures a second
constexpr float timeJiange = 5;    // seconds for each tip
constexpr double BeforeTeams = 2;  // seconds until the teams are shown

const char* WindowOf(LoadingType ltp) {
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  const bool wasLevel = style == FightStyle::闯关 || style == FightStyle::自制地图单人关卡;
  switch (ltp) {
    case LoadingType::进入战斗:
    case LoadingType::战阶房间:
      return "loadingui3";
    case LoadingType::退出战斗:
      return wasLevel ? "loadingui3" : "loadingui4";
    default:
      return "loadingui2";
  }
}

Ref<Loading> shown;  // the one that covers everything now

}  // namespace

void Loading::Show(std::function<void()> LoadedCallBack, const std::string& mapName, LoadingType ltp) {
  // Set before the window exists, so that others see the change from the first moment; OnDestroyed
  // takes it back.
  MapAction::gLoadingUIShow = true;
  // Changed at once, which tells an earlier LoadScene still waiting for its bundle that it was
  // overtaken.
  lastMapName = ltp == LoadingType::返回登录 ? "login" : mapName;
  const auto change = [mapName = lastMapName] { LiveForEver::Instance->Run(LoadScene(mapName)); };
  // The last argument does the same clean-up and change without a Loading window, so the way to
  // the new scene does not depend on having one.
  Open(
      WindowOf(ltp),
      [=](Loading& window) {
        window.ltp = ltp;
        window.Begin(LoadedCallBack);
        change();
      },
      {.aboveWindows = true},
      [=] {
        LoadedCallBack();
        change();
      });
}

void Loading::Finish() {
  if (shown) shown->Close();
}

void Loading::Begin(const std::function<void()>& cleanUp) {
  // shown must point to this window before the old one is destroyed: OnDestroyed of the old one
  // then sees another in place and leaves gLoadingUIShow on.
  const Ref<Loading> before = std::exchange(shown, this);
  if (before) before->Object().DestroyNow();
  cleanUp();
  EffectRecoveryManager::ClearAll();  // bombs would go off after their throwers have gone
  if (LeadsToFight(ltp)) PrepareFight();
  // The way out of a level has the picture of the way in.
  if (ltp == LoadingType::退出战斗) (*Window())["Title"]->SetText("返回主城");
  GameCache::CameraAndLiveforEver();
  if (const Ref<Camera> camera = Camera::Main()) camera->SetEnabled(false);  // nobody sees the old scene any more
  RTTManager::DestroyAllUnits();
}

void Loading::PrepareFight() {
  EquipmentBundleManager::ClearModelDic();
  if (GameCache::RoomInfo->Rules().start == FightRules::Start::Teams) Run(WaitSceneOk());
}

Routine Loading::WaitSceneOk() {
  co_await Seconds(BeforeTeams);
  Screens::Open("LoadProcess");
}

void Loading::OnStarted() {
  Object().GetOrAdd<Canvas>()->SetOrder(SortOrder);
  View->mFill->SetAnchoredPosition({0, miniY});
}

bool Loading::IsDontRemove(std::string_view abundleName) {
  constexpr std::string_view Kept[] = {"zhucheng2D_2017", "Insignia", "Combat_Room", "dabachang"};
  return std::ranges::find(Kept, abundleName) != std::end(Kept);
}

void Loading::RemoveAsset(const std::string& abundleName) {
  if (!IsDontRemove(abundleName) && SceneAssetbundle.erase(abundleName))
    Debuger::Log("RemoveAsset----------------{}", abundleName);
}

// The bundle accounts for the first three quarters: half of it read gives 0.375.
void Loading::OnLoadingScene(const BundleRequest& request) { process = request.Progress() * ReadShare; }

// On the root object: a change of scene goes on whatever becomes of its window.
Routine Loading::LoadScene(std::string mapName) {
  const bool isLogin = mapName == "login";
  const size_t dot = mapName.find('.');
  // "A.B" means scene B in bundle A. Without a dot the bundle is "Fuben" and the whole text is the
  // scene, since npos + 1 wraps round to 0 in the next line.
  const std::string name(dot == mapName.npos ? "Fuben" : Trim(mapName.substr(0, dot)));
  const std::string scene(Trim(mapName.substr(dot + 1)));
  if (!isLogin && !SceneAssetbundle.contains(name)) {
    const BundleRequest request = BundleStore::Request(Format("Scenes/{}.rs", name));
    while (!request.Done()) {
      // Asked anew in each round, as the window can be closed or replaced during the wait.
      if (shown) shown->OnLoadingScene(request);
      co_await NextFrame();
    }
    const std::shared_ptr<Bundle> bundle = request.Result();
    if (!bundle) {
      Failed(mapName);
      co_return;
    }
    // Kept even if this change has been overtaken, so a later visit need not read it again. A
    // failed bundle never gets here, and a retry requests it afresh.
    SceneAssetbundle[name] = bundle;
  }
  if (mapName != lastMapName) co_return;  // another change came in between
  // From here OnFrame moves the bar by time, no longer by the bundle's progress.
  if (shown) shown->isSceneLoading = true;
  const SceneLoad load = Scenes::LoadAsync(isLogin ? mapName : name + "." + scene);
  co_await Until([load] { return load.Done(); });
  // Only after the load, which still needs the bundle. For "A.A" the entry A is dropped; for "A.B"
  // it stays.
  RemoveAsset(scene);  // bundles of several scenes are named otherwise, and stay
  if (load.Failed()) Failed(mapName);
}

void Loading::Failed(const std::string& mapName) {
  // Nobody is asked about a scene that is no longer wanted. The retry below passes the same name,
  // so it still matches lastMapName.
  if (mapName != lastMapName) return;
  const bool isLobby = MapAction::gGammeScenesStat == GammeScenesStat::主城;
  TishiSelectUI::Show(
      "场景加载失败，是否重试？", [mapName] { LiveForEver::Instance->Run(LoadScene(mapName)); },
      [isLobby] { isLobby ? MapAction::BackLogin() : MapAction::BackToMain(); }, "重试",
      isLobby ? "返回登录" : "返回主城");
}

void Loading::OnFrame() {
  // A full bar a second: from 0.75 it reaches 0.99 in about a quarter of a second and waits there.
  if (isSceneLoading) process = std::min(Full, process + Time::UnscaledDelta());
  View->mFill->SetAnchoredPosition({0, miniY + (maxY - miniY) * process});
  // Half the picture is one wave, so jumping back by 0.5 cannot be seen: 0.49 + 0.02 goes on at
  // 0.01.
  const float wave = std::fmod(View->mFillImage->area.min.x + WaveSpeed * Time::UnscaledDelta(), 0.5f);
  View->mFillImage->SetArea({{wave, 0}, {wave + 0.5f, 1}});  // the picture holds two waves
  // The min above yields exactly Full, so this is reached; asking Playing keeps a new fade from
  // starting every frame.
  if (process >= Full && !fillTw.Playing())
    fillTw = Tween::Fade(View->mFillImage->Object(), 0.3f, 1).From(1.0f).Ease(Linear).Loops(-1);

  // Starts at 0, so the first tip comes with the first frame, or as soon as there are tips.
  time -= Time::UnscaledDelta();
  if (time > 0 || GameCache::Tips.empty()) return;
  time = timeJiange;
  View->mTips->Set(
      std::next(GameCache::Tips.begin(), Random::Range(0, static_cast<int>(GameCache::Tips.size())))->Content);
}

void Loading::OnDestroyed() {
  if (!shown || shown.Get() == this) MapAction::gLoadingUIShow = false;
  UISingletonMono::OnDestroyed();
}

void Loading::ResetBgSize() {
  UISingletonMono::ResetBgSize();
  const Vec3 margin(ScreenScaleManager::offset.y, ScreenScaleManager::offset.x, 0);
  for (const Ref<SceneObject>& node : {Object().Find("Image"), Ref(View->mTips->Object())})
    if (node) node->SetLocalPosition(node->LocalPosition() + margin);
}

// Needs three passes, since an object shared by variants A and B must survive when B is chosen:
// all are hidden, those of B shown, and what is still hidden is destroyed. The others cannot be
// brought back, so a second call can only choose among what is left. A name that no variant has
// destroys all listed objects and leaves pm as it was.
void ScenesProgram::ShowProgram(std::string_view ProgramStr) {
  const auto each = [this](auto&& call) {
    for (const Ref<ProgramModel>& model : ProgramList)
      for (const Ref<SceneObject>& object : model->ProgramObjList)
        if (object) call(*model, *object);
  };
  // An object can belong to several variants.
  each([](ProgramModel&, SceneObject& object) { object.SetActive(false); });
  each([&](ProgramModel& model, SceneObject& object) {
    if (model.ProgramStr == ProgramStr) object.SetActive(true);
  });
  each([](ProgramModel&, SceneObject& object) {
    if (!object.ActiveSelf()) object.Destroy();
  });
  for (const Ref<ProgramModel>& model : ProgramList)
    if (model->ProgramStr == ProgramStr) pm = model;
}
