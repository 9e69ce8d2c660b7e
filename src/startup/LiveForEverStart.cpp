// The way from the first screen to the login.
#include "core/BundleStore.h"
#include "core/Debuger.h"
#include "core/ExternalBehaviorType.h"
#include "core/LiveForEver.h"
#include "data/DataTables.h"
#include "data/GameCache.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/behaviour/tasks.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/scene/scenes.h"
#include "login/LoginUI.h"
#include "login/StartUI.h"
#include "net/LoginData.h"
#include "net/LoginServiceManager.h"
#include "net/ShowPing.h"
#include "startup/DownLoadDataMgr.h"
#include "startup/LuaHotFixManager.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/Loading.h"

namespace {

constexpr float PassportTime = 10;  // seconds
constexpr float Begun = 0.12f;      // of the bar, before anything else is loaded
constexpr const char *DataBundle = "Data/Data.rs", *DataStamp = "/dataVersionDown.txt";
constexpr std::string_view EnteringGame = "正在进入游戏";

void Tell(std::string_view what) { LiveForEver::LoadMsg = Format("<color=white>{}</color>", what); }

}  // namespace

// Where the servers are

void LiveForEver::LoadLoginData(int serverID) {
  LoginDataUrl = Format("/passport.jsp?platform={}&channel={}&version={}&server={}", "and",
                        EscapeQuery(GameCache::ServerKey), EscapeQuery(GameCache::intVersion), serverID);
  Run(WWWLoginData());
}

Routine LiveForEver::WWWLoginData() {
  LoadMsg = "正在连接服务器...";
  while (true) {
    // By its address, or by its name where only that leads there.
    for (const std::string& host : {LoginData::KeloNetWorkIP, LoginData::KeloNetWork}) {
      Debuger::Log("{}{}", host, LoginDataUrl);
      const WebRequest request = WebRequest::Get(host + LoginDataUrl, {.timeout = PassportTime, .limit = 1 << 16});
      co_await Until([request] { return request.Done(); });
      const auto data = std::make_shared<LoginData>();
      if (request.Ok() && data->SetLoginData(request.Text(), host) && !data->LoginURL.empty()) {
        GLoginData = data;
        LogInfo("the servers are known");
        LoginServiceManager::SubmitStatusToServer(SubmitStatus::获取passport成功);
        ShowPing::Show();
        co_return;
      }
      Debuger::LogError("获取登录信息失败：{}", request.Error());
    }
    co_await StartUI::Ask("无法连接服务器，请检查网络后重试", "重试");
  }
}

Routine LiveForEver::WatiLoginData() {
  co_await Until([] { return GLoginData != nullptr; });
  InitData();
}

// Bringing files up to date

void LiveForEver::InitData() {
  localResourceUrl = DownLoadDataMgr::LocalDataPathParent() + "/Data";
  dataResourceUrl = GLoginData->ResURL + "Data";
  if (isDownLoadResource) {
    DownLoadDataMgr& updater = *Object().Add<DownLoadDataMgr>();
    updater.CheckVersion.Add(this, &LiveForEver::CheckVersion);
    updater.CheckVersionOver.Add(this, &LiveForEver::CheckVersionOver);
    updater.UpdateDataProgress.Add(this, &LiveForEver::UpdateDataProgress);
    updater.UpdateDataOver.Add(this, &LiveForEver::UpdateDataOver);
    updater.LoadError.Add(this, &LiveForEver::LoadError);
  } else if (isNeedCheckTableData) {
    Run(LoadDataVersion());
  } else {
    DoLoadDataResources();
  }
}

// Empty until a script replaces them.
void LiveForEver::CheckVersion(int, int) {}
void LiveForEver::CheckVersionOver() {}
void LiveForEver::LoadError(const std::string&) {}

void LiveForEver::UpdateDataProgress(int number, int count, const std::string&, float done) {
  Tell(Format("正在更新资源...{}/{}", number, count));
  progress = done + Begun;
}

void LiveForEver::UpdateDataOver() {
  Debuger::LogError("Start : {}", Time::Real());
  AssetBundleLoaderMgr::Instance->SetEnabled(true);
  StartLoadNew();
}

Routine LiveForEver::LoadDataVersion() {
  constexpr double Pause = 0.5;
  while (Device::Reachability() == Network::None) {
    Debuger::LogError("没有网络");
    co_await Seconds(Pause);
  }
  const WebRequest request = WebRequest::Get(dataResourceUrl + "/dataVersion.txt", {.limit = 64});
  co_await Until([request] { return request.Done(); });
  if (request.Ok() && ParseInt(request.Text())) {
    StartDownloadData(request.Text());
  } else {
    Debuger::LogError("{}", request.Error());
    NoFindDataVersion();
  }
}

void LiveForEver::NoFindDataVersion() {
  isNeedCheckTableData = false;
  DoLoadDataResources();
}

void LiveForEver::StartDownloadData(const std::string& dataversiontime) {
  const int64_t here = ToLong(Files::ReadText(localResourceUrl + DataStamp).value_or("0"));
  Run(StartDownLoadDataResource(here < ToLong(dataversiontime), dataversiontime));
}

// The stamp tells what is here, so it comes last.
Routine LiveForEver::StartDownLoadDataResource(bool isDownload, std::string dataversiontime) {
  if (isDownload) {
    const WebRequest request = WebRequest::Get(dataResourceUrl + "/Data.rs");
    const WebRequest list = WebRequest::Get(GLoginData->ResURL + "Version.txt", {.limit = 8 << 20});
    co_await Until([=] { return request.Done() && list.Done(); });
    if (!request.Ok())
      Debuger::LogError("{}", request.Error());
    else if (!DownLoadDataMgr::IsReleased(list.Text(), DataBundle, request.Body()))
      LogError("the host's tables are not those that its makers signed");
    else if (Files::Write(localResourceUrl + "/Data.rs", request.Body()))
      Files::Write(localResourceUrl + DataStamp, dataversiontime);
  }
  DoLoadDataResources();
}

// What every part of the game uses

struct LiveForEver::CoreBundle {
  const char* path;
  void (LiveForEver::*loaded)(const std::shared_ptr<Bundle>& bundle);
  const std::shared_ptr<Bundle>* needed = nullptr;  // the start doesn't go on while this is empty
};

std::span<const LiveForEver::CoreBundle> LiveForEver::CoreBundles() {
  static constexpr CoreBundle bundles[] = {
      {DataBundle, &LiveForEver::OnLoadDataAllInOne, &GameCache::DataAssetBundle},
      {"Resource/atlas_t", &LiveForEver::OnLoadAtlas},
      {"Controllers/OverrideController.rs", &LiveForEver::OnLoadController},
      {"UI/PaintTextures.rs", &LiveForEver::OnLoadPaintTextures},
      {"Model/Tires/Tires.rs", &LiveForEver::OnLoadTires},
      {"ExternalBehavior/ExternalBehavior.rs", &LiveForEver::OnLoadExternalBehavior},
      {"LuaScripts/LuaScripts.rs", &LiveForEver::OnLoadLuaScripts},
  };
  return bundles;
}

// Which files have a downloaded copy. Without the update only the tables do, after their check.
void LiveForEver::GetRs() {
  BundleStore::useDownloaded = true;
  BundleStore::downloadedRoot = DownLoadDataMgr::LocalDataPathParent();
  if (isDownLoadResource)
    for (const std::string& file : Files::List(BundleStore::downloadedRoot, true)) BundleStore::downloaded.insert(file);
  else if (isNeedCheckTableData && Files::Exists(localResourceUrl + "/Data.rs"))
    BundleStore::downloaded.insert(DataBundle);
}

bool LiveForEver::GetIsContainsRs(const std::string& path) { return BundleStore::IsDownloaded(path); }

void LiveForEver::StartLoadNew() {
  GetRs();
  Tell("正在加载界面资源...1/3 (此过程不消耗流量)");
  Run(LoadQueueBoth(CoreBundles(), &LiveForEver::OnLoadTableAndLuaFinished));
}

void LiveForEver::DoLoadDataResources() {
  GetRs();
  Tell("正在加载DATA资源...0/3 (此过程不消耗流量)");
  Run(LoadQueueBoth(CoreBundles().first(isNeedCheckTableData ? 1 : 0), &LiveForEver::DoLoadResources));
}

void LiveForEver::DoLoadResources() {
  Tell("正在加载界面资源...1/3 (此过程不消耗流量)");
  Run(LoadQueueBoth(CoreBundles().subspan(isNeedCheckTableData ? 1 : 0), &LiveForEver::OnLoadTableAndLuaFinished));
}

// Read side by side, taken in their order. Of each file the downloaded copy counts, or the shipped one.
Routine LiveForEver::LoadQueueBoth(std::span<const CoreBundle> queue, void (LiveForEver::*finish)()) {
  const auto read = [](const CoreBundle& core) {
    const bool isThere = core.needed || Files::Exists(BundleStore::FileOf(core.path));
    return isThere ? BundleStore::Request(core.path) : BundleRequest();
  };
  std::vector<BundleRequest> requests;
  for (const CoreBundle& core : queue) requests.push_back(read(core));
  for (size_t i = 0; i < queue.size();) {
    while (!requests[i].Done()) {
      progress = Contains(LoadMsg, EnteringGame) ? 1 : requests[i].Progress() + Begun;
      co_await NextFrame();
    }
    const CoreBundle& core = queue[i];
    (this->*core.loaded)(requests[i].Result());
    if (!core.needed || *core.needed) {
      ++i;
      continue;
    }
    // The copy that came with the application may be better.
    if (!BundleStore::downloaded.erase(core.path)) co_await StartUI::Ask("游戏资源损坏，请重新安装或更新游戏", "重试");
    requests[i] = read(core);
  }
  (this->*finish)();
}

void LiveForEver::OnLoadDataAllInOne(const std::shared_ptr<Bundle>& bundle) {
  if (!bundle) return;
  Debuger::Log("LoadData--{}", DataBundle);
  const auto textOf = [&](std::string_view name) {
    return bundle->Has(name) ? std::optional(bundle->Text(name)) : std::nullopt;
  };
  if (!DataTables::Load(textOf)) GameCache::DataAssetBundle = bundle;
}

void LiveForEver::OnLoadAtlas(const std::shared_ptr<Bundle>& bundle) {
  if (bundle) AssetBundleLoaderMgr::Instance->Keep("atlas_t", bundle);
}

void LiveForEver::OnLoadController(const std::shared_ptr<Bundle>& bundle) {
  GameCache::ControllerAssetBundle = bundle;
  Tell("正在加载武器资源...2/3 (此过程不消耗流量)");
}

void LiveForEver::OnLoadPaintTextures(const std::shared_ptr<Bundle>& bundle) {
  GameCache::PaintTexturesAssetBundle = bundle;
}

void LiveForEver::OnLoadTires(const std::shared_ptr<Bundle>& bundle) {
  GameCache::TiresAssetBundle = bundle;
  Tell("正在加载挂件资源...3/3 (此过程不消耗流量)");
}

void LiveForEver::OnLoadExternalBehavior(const std::shared_ptr<Bundle>& bundle) {
  using Trees = ExternalBehaviorType;
  for (const char* const tree : {Trees::BehaviorDtsStep1, Trees::BehaviorDtsStep2, Trees::BehaviorAIMoveAttack})
    if (bundle) GameCache::externalBehavior[tree] = bundle->Load<TreeAsset>(tree);
  Tell(Format("{}...", EnteringGame));
}

void LiveForEver::OnLoadLuaScripts(const std::shared_ptr<Bundle>& bundle) {
  GameCache::LuaScriptsAssetBundle = bundle;
  if (hotFixLuaScriptsFrom == HotFixLuaScriptsFrom::Local) {
    LogInfo("使用本地Lua文件开始热更新");
    Object().Add<LocalHotFixManagerByLuaAtPath>();
  } else if (hotFixLuaScriptsFrom == HotFixLuaScriptsFrom::AssetLoad && bundle) {
    LogInfo("使用加载的文件开始热更新");
    Object().Add<LuaHotFixManager>();
  } else {
    LogInfo("不使用热更新");
  }
}

// What is read later, if at all

void LiveForEver::OnLoadMonster(const std::shared_ptr<Bundle>& bundle) { GameCache::MonsterAssetBundle = bundle; }
void LiveForEver::OnLoadAdImage(const std::shared_ptr<Bundle>& bundle) {
  GameCache::AdImageAssetBundle = bundle;
  Tell("正在加载角色控制器...4/9 (此过程不消耗流量");
}
void LiveForEver::OnLoadIcon(const std::shared_ptr<Bundle>& bundle) {
  GameCache::IconAssetBundle = bundle;
  Tell("正在加载角色控制器...2/3 (此过程不消耗流量)");
}
void LiveForEver::OnLoadEquips(const std::shared_ptr<Bundle>& bundle) {
  GameCache::EquipsAssetBundle = bundle;
  Tell("正在加载衣服资源...6/9 (此过程不消耗流量)");
}
void LiveForEver::OnLoadClothes(const std::shared_ptr<Bundle>& bundle) {
  GameCache::ClothsAssetBundle = bundle;
  Tell("正在加载鞋子资源...7/9 (此过程不消耗流量)");
}
void LiveForEver::OnLoadShoes(const std::shared_ptr<Bundle>& bundle) {
  GameCache::ShoesAssetBundle = bundle;
  Tell("正在加载头带资源...8/9 (此过程不消耗流量)");
}
void LiveForEver::OnLoadMapCollder(const std::shared_ptr<Bundle>& bundle) {
  GameCache::MapSkyColldierAssetBundle = bundle;
  Tell("正在加载挂件资源...9/9 (此过程不消耗流量)");
}
void LiveForEver::OnLoadPendants(const std::shared_ptr<Bundle>& bundle) {
  GameCache::PendantsAssetBundle = bundle;
  Tell("正在进入游戏...");
}
void LiveForEver::OnLoadUGCItems(const std::shared_ptr<Bundle>& bundle) { GameCache::UGCItemsAssetBundle = bundle; }
void LiveForEver::OnLoadUGCItemsLightMap(const std::shared_ptr<Bundle>& bundle) {
  GameCache::UGCLightMapsAssetBundle = bundle;
}

// The login

void LiveForEver::OnLoadTableAndLuaFinished() {
  LogInfo("tables and core bundles are there");
  OnLoadResourcesFinished();
}

void LiveForEver::OnLoadResourcesFinished() {
  progress = 1;
  Run(LoadAllSound());
}

// Sounds are read when they are first played; this has kept its name.
Routine LiveForEver::LoadAllSound() {
  co_await NextFrame();  // patches are in force before the login
  co_await Until([] { return !StartUI::Instance || !StartUI::Instance->Warns(); });
  if (Loading::Instance) Loading::Instance->Close();
  Scenes::Load("login");
  co_await Until([] { return static_cast<bool>(LoginUI::Instance); });  // never an empty screen
  if (StartUI::Instance) StartUI::Instance->Close();
}
