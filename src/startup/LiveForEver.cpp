#include "startup/LiveForEver.h"

#include "core/AudioManager.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/PrefsService.h"
#include "data/DataTables.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/scene/scenes.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "net/HttpServerUI.h"
#include "net/LoginData.h"
#include "net/LoginServiceManager.h"
#include "net/LoginUI.h"
#include "net/ServerAPI.h"
#include "net/ShowPing.h"
#include "net/ZOBRSDKManager.h"
#include "startup/DownLoadDataMgr.h"
#include "startup/GameData.h"
#include "startup/LuaHotFixManager.h"
#include "startup/SceneFiles.h"
#include "startup/Settings.h"
#include "startup/StartUI.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/BundleStore.h"
#include "ui/ScreenScaleManager.h"
#include "ui/TishiExitUI.h"
#include "ui/TishiSelectUI.h"

std::shared_ptr<LoginData> LiveForEver::GLoginData;

namespace {

const RegisterComponent<LiveForEver> registered;

constexpr int ScreenChatOrder = 11, ExitOrder = 301;
constexpr float ScreenChatSpeed = 80;  // units a second
constexpr float PassportTime = 10;     // seconds

bool LoadTables(const std::shared_ptr<Bundle>& bundle) {
  GameCache::DataAssetBundle = bundle;
  return !DataTables::Load(
      [&](std::string_view name) { return bundle->Has(name) ? std::optional(bundle->Text(name)) : std::nullopt; });
}

// What every part of the game uses stays open. `keep` returns false when the bundle is of no use.
struct CoreBundle {
  const char *path, *message;
  bool (*keep)(const std::shared_ptr<Bundle>& bundle);
  bool needed = false;
};
template <std::shared_ptr<Bundle>& Place>
bool Keep(const std::shared_ptr<Bundle>& bundle) {
  Place = bundle;
  return true;
}
bool AddPatches(const std::shared_ptr<Bundle>& bundle) {
  GameCache::LuaScriptsAssetBundle = bundle;
  if (LiveForEver::hotFixLuaScriptsFrom != HotFixLuaScriptsFrom::AssetLoad) return true;
  LogInfo("使用加载的文件开始热更新");
  LiveForEver::Root()->Add<LuaHotFixManager>();
  return true;
}
constexpr CoreBundle CoreBundles[] = {
    {"Data/Data.rs", "正在加载DATA资源...", LoadTables, true},
    {"Controllers/OverrideController.rs", "正在加载界面资源...1/3", Keep<GameCache::ControllerAssetBundle>},
    {"UI/PaintTextures.rs", "正在加载武器资源...2/3", Keep<GameCache::PaintTexturesAssetBundle>},
    {"Model/Tires/Tires.rs", "正在加载挂件资源...3/3", Keep<GameCache::TiresAssetBundle>},
    {"LuaScripts/LuaScripts.rs", "正在进入游戏...", AddPatches},
};

// Every file below the folder, by its path in there.
void FindDownloaded() {
  BundleStore::useDownloaded = true;
  BundleStore::downloadedRoot = DownLoadDataMgr::LocalDataPathParent();
  for (const std::string& file : Files::List(BundleStore::downloadedRoot, true)) BundleStore::downloaded.insert(file);
}

// One message with one way on.
Routine Ask(std::string message, std::string button) {
  auto answered = std::make_shared<bool>(false);
  TishiSelectUI::RsShowOK(message, [answered] { *answered = true; }, button);
  co_await Until([answered] { return *answered || !TishiSelectUI::Instance; });
}

}  // namespace

void LiveForEver::Make() {
  SceneFiles::Use();
  const Ref<SceneObject> canvas = Interface::MakeRoot();
  GameCache::Canvas = canvas->Get<Canvas>();
  GameCache::UIParent = canvas->Find("UIParent");
  GameCache::UIParent->Add<ScreenScaleManager>();
  const Ref<SceneObject> view = SceneObject::FindPath("UICamera");
  GameCache::UICamera = view->Get<Camera>();
  const Ref<SceneObject> root = SceneObject::Make("LiveForEver");
  for (const Ref<SceneObject>& kept : {canvas, view, root}) kept->KeepAcrossScenes();
  root->Add<AssetBundleLoaderMgr>();
  root->Add<AssetBundleLoaderEffectMgr>();
  root->Add<AssetBundleLoaderModelMgr>();
  root->Add<ZOBRSDKManager>();
  root->Add<LiveForEver>();
}

void LiveForEver::OnCreated() {
  Instance = this;
  progress = 0;
  LoadMsg.clear();
  GLoginData = nullptr;
  GameData::Init();
  const int effects = PrefsService::GetEffectLevel();
  GameCache::DeviceEffectLevel = static_cast<EffectLevel>(effects);
  GameCache::playerVoiceOnBattle = static_cast<PlayerVoiceOnBattle>(PrefsService::GetBattleVoiceLevel());
  SelectServerID = PrefsService::GetServerId();
  Device::SetVerticalSync(effects == static_cast<int>(EffectLevel::高级) ? 1 : 2);
  Device::SetKeepAwake(true);

  MusicSource = Object().Add<AudioSource>();
  EffectSource = Object().Add<AudioSource>();
  AudioManager::InitSet();

  NameAndTitles = SceneObject::Make("NameAndTitles", GameCache::UIParent);
  ScreenChats = SceneObject::Make("ScreenChats", GameCache::UIParent);
  for (const Ref<SceneObject>& layer : {NameAndTitles, ScreenChats}) {
    layer->Add<Rect>()->SetAnchors(Vec2(0), Vec2(1));
    layer->GetRect()->Fill();
  }
  ScreenChats->Add<Canvas>()->SetOrder(ScreenChatOrder);
}

void LiveForEver::OnStarted() {
  ZOBRSDKManager::Instance->Init();
  ZOBRSDKManager::Instance->InitADSDK();
}

void LiveForEver::LoadLoginData(int serverID) {
  LoginDataUrl = Format("/passport.jsp?platform={}&channel={}&version={}&server={}", "and",
                        EscapeQuery(GameCache::ServerKey), EscapeQuery(GameCache::intVersion), serverID);
  if (!std::exchange(passportAsked, true)) Run(StartUp());
}

Routine LiveForEver::StartUp() {
  progress = 0.12f;
  LoadMsg = "正在连接服务器...";
  while (!GLoginData) {
    // By its address, or by its name where only that leads there.
    for (const std::string& host : {LoginData::KeloNetWorkIP, LoginData::KeloNetWork}) {
      const WebRequest request = WebRequest::Get(host + LoginDataUrl, {.timeout = PassportTime, .limit = 1 << 16});
      co_await Until([request] { return request.Done(); });
      const auto data = std::make_shared<LoginData>();
      if (request.Ok() && data->SetLoginData(request.Text()) && !data->LoginURL.empty()) {
        GLoginData = data;
        break;
      }
      LogInfo("获取登录信息失败：{}", request.Error());
    }
    if (!GLoginData) co_await Ask("无法连接服务器，请检查网络后重试", "重试");
  }
  LogInfo("the servers are known");
  LoginServiceManager::SubmitStatusToServer(SubmitStatus::获取passport成功);
  ShowPing::Show();
  if (isDownLoadResource) co_await UpdateResources();
  co_await LoadCoreBundles();
  LogInfo("tables and core bundles are there");
  if (hotFixLuaScriptsFrom == HotFixLuaScriptsFrom::Local) {
    LogInfo("使用本地Lua文件开始热更新");
    Object().Add<LocalHotFixManagerByLuaAtPath>();
  }
  co_await NextFrame();  // patches are in force before the login
  progress = 1;
  Scenes::Load("login");
  if (StartUI::Instance) StartUI::Instance->Close();
}

Routine LiveForEver::UpdateResources() {
  const Ref<DownLoadDataMgr> updater = Object().Add<DownLoadDataMgr>();
  co_await updater->Update();
  FindDownloaded();
  Object().Remove(*updater);
}

Routine LiveForEver::LoadCoreBundles() {
  constexpr float Count = std::size(CoreBundles);
  for (size_t i = 0; i < std::size(CoreBundles);) {
    const CoreBundle& core = CoreBundles[i];
    if (!core.needed && !Files::Exists(BundleStore::FileOf(core.path))) {
      ++i;
      continue;
    }
    LoadMsg = Format("<color=white>{} (此过程不消耗流量)</color>", core.message);
    const BundleRequest request = BundleStore::Request(core.path);
    while (!request.Done()) {
      progress = (static_cast<float>(i) + request.Progress()) / Count;
      co_await NextFrame();
    }
    const std::shared_ptr<Bundle> bundle = request.Result();
    if ((bundle && core.keep(bundle)) || !core.needed) {
      ++i;
    } else {
      co_await Ask("游戏资源损坏，请重新安装或更新游戏", "重试");
    }
  }
}

float LiveForEver::ServerMSGClockTime() const {
  constexpr float ServerTick = 0.07f, LocalTick = 0.02f;
  return serverMSGClock * (GameCache::RoomInfo->IsNeedConnectToFightServer() ? ServerTick : LocalTick);
}

void LiveForEver::OnFrame() {
  if (ScreenChats->Active())
    ScreenChats->SetLocalPosition(ScreenChats->LocalPosition() - Vec3(ScreenChatSpeed * Time::Delta(), 0, 0));
  if (!Keys::WentDown(Keys::Escape)) return;
  if (GameCache::IsSDK()) return ZOBRSDKManager::Instance->ExitGame();
  TishiExitUI::Show("是否确定退出游戏？", [] { Engine::Quit(); }, {}, "确定", "取消", ExitOrder);
}

void LiveForEver::OnPaused() {
  LastPauseTime = Time::Real();
  ServerAPI::ChangeRobotController(true);
}

void LiveForEver::OnResumed() {
  ServerAPI::ChangeRobotController(false);
  OnResetTime();
}

void LiveForEver::ChangeAccount(const std::string& message) {
  IsChangeAccount = true;
  Run(WaitChangeAccount(message));
}

Routine LiveForEver::WaitChangeAccount(std::string message) {
  co_await Seconds(1);
  co_await Until([] { return static_cast<bool>(LoginUI::Instance); });
  // Without a session there is nothing to log in with: the player does it.
  if (GameCache::runModel == RunModel::X7SY || message.empty()) {
    co_await NextFrame();
    ZOBRSDKManager::Instance->Login();
  } else {
    HttpServerUI::Show(ZOBRSDKManager::UserOf(message), std::string(Settings::ChannelPassword), message);
  }
}
