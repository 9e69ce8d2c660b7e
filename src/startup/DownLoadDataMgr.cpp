#include "startup/DownLoadDataMgr.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "engine/assets/files.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/store/cipher.h"
#include "net/LoginData.h"
#include "net/LoginServiceManager.h"
#include "startup/LiveForEver.h"
#include "ui/TishiSelectUI.h"

namespace {

const RegisterComponent<DownLoadDataMgr> registered;

constexpr const char *List = "/Version.txt", *Stamp = "/VersionDate.txt";
constexpr float StallTime = 15;  // seconds without a byte
constexpr int64_t LongestList = 8 << 20;
constexpr int Tries = 3;

// A file that broke off goes on where it ended, also after a restart: its part belongs to this version alone.
Routine Fetch(std::string from, std::string to, std::string version, float filesDone, size_t files, bool* fetched) {
  constexpr int PartIsWhole = 416;
  const std::string part =
      Format("{}.{}.part", to, Md5Hex({reinterpret_cast<const uint8_t*>(version.data()), version.size()}));
  std::error_code fault;
  std::filesystem::create_directories(std::filesystem::path(part).parent_path(), fault);
  for (int i = 0; i < Tries && !*fetched; ++i) {
    const auto size = std::filesystem::file_size(part, fault);
    const WebRequest request = WebRequest::Get(
        from, {.stallTimeout = StallTime, .resumeFrom = fault ? 0 : static_cast<int64_t>(size), .toFile = part});
    while (!request.Done()) {
      LiveForEver::progress = (filesDone + request.Progress()) / static_cast<float>(files);
      co_await NextFrame();
    }
    *fetched = request.Ok();
    if (*fetched) break;
    LogWarning("更新资源 error: {} {}:{}", request.Status(), request.Error(), from);
    // What the host says instead of the file is no part of it.
    if (request.Answered() && request.Status() >= 400) std::filesystem::remove(part, fault);
    if (request.Answered() && request.Status() >= 400 && request.Status() != PartIsWhole) break;
  }
  if (!*fetched) co_return;
  std::filesystem::rename(part, to, fault);
  if (fault) LogError("{}: {}", to, fault.message());
  *fetched = !fault;
}

}  // namespace

VersionDataPool VersionDataPool::Parse(std::string_view text) {
  VersionDataPool pool;
  for (const std::string_view piece : Split(text, "|")) {
    const std::vector<std::string_view> parts = Split(Trim(piece), ":");
    if (parts.size() != 2 || parts[0].empty()) continue;
    if (Files::IsSafeRelative(parts[0]))
      pool.Set({std::string(parts[0]), std::string(parts[1])});
    else
      LogWarning("Version list: \"{}\" is no path below the folder", parts[0]);
  }
  return pool;
}

std::string VersionDataPool::Text() const {
  std::string text;
  for (const VersionData& entry : values) text += Format("{}{}:{}", text.empty() ? "" : "|", entry.key, entry.version);
  return text;
}

const std::string* VersionDataPool::Find(std::string_view key) const {
  const auto found = index.find(key);
  return found == index.end() ? nullptr : &values[found->second].version;
}

void VersionDataPool::Set(const VersionData& entry) {
  const auto [place, added] = index.emplace(entry.key, values.size());
  if (added)
    values.push_back(entry);
  else
    values[place->second].version = entry.version;
}

std::string DownLoadDataMgr::LocalDataPathParent() { return Files::Data() + "/" + GameCache::intVersion; }

Routine DownLoadDataMgr::Update() {
  address = LiveForEver::GLoginData->ResURL;
  if (!address.empty()) co_await Ask();
  LoginServiceManager::SubmitStatusToServer(SubmitStatus::热更新资源完成);
}

Routine DownLoadDataMgr::WaitForNetwork() {
  constexpr double Pause = 0.5;
  for (int i = 1; Device::Reachability() == Network::None; ++i) {
    if (i == 10) LiveForEver::LoadMsg = "无法连接网络";
    co_await Seconds(Pause);
  }
}

Routine DownLoadDataMgr::Ask() {
  co_await WaitForNetwork();
  LiveForEver::LoadMsg = "正在检测是否有更新";
  const WebRequest stamp = WebRequest::Get(address + "VersionDate.txt", {.stallTimeout = StallTime, .limit = 64});
  co_await Until([stamp] { return stamp.Done(); });
  const auto newStamp = stamp.Ok() ? ParseInt(stamp.Text()) : std::nullopt;
  if (!newStamp) {
    LogInfo("服务器无版本日期文件");
    co_return;
  }
  const std::string folder = LocalDataPathParent();
  if (ToLong(Files::ReadText(folder + Stamp).value_or("")) >= *newStamp) {
    Debuger::Log("无更新");
    co_return;
  }
  const WebRequest list = WebRequest::Get(address + "Version.txt", {.stallTimeout = StallTime, .limit = LongestList});
  co_await Until([list] { return list.Done(); });
  if (!list.Ok()) {
    LogWarning("下载版本信息错误：{}", list.Error());
    co_return;
  }
  auto local = Files::ReadText(folder + List);
  if (!local) local = Files::ReadText(Files::Shipped() + List);
  localVDP = VersionDataPool::Parse(local.value_or(""));

  std::vector<VersionDataPool::VersionData> changed;
  for (const VersionDataPool::VersionData& entry : VersionDataPool::Parse(list.Text()).values)
    if (const std::string* const have = localVDP.Find(entry.key); !have || *have != entry.version)
      changed.push_back(entry);

  if (!changed.empty() && Device::Reachability() == Network::Mobile) {
    bool answered = false;
    TishiSelectUI::RsShowOK(Format("需要下载{}个文件，您未连接WiFi，是否下载？", changed.size()),
                            [&answered] { answered = true; });
    co_await Until([&answered] { return answered || !TishiSelectUI::Instance; });
  }
  co_await WaitForNetwork();
  co_await Download(std::move(changed), std::to_string(*newStamp));
}

// The list names a file's new version only once the file is there.
Routine DownLoadDataMgr::Download(std::vector<VersionDataPool::VersionData> files, std::string stamp) {
  const std::string folder = LocalDataPathParent();
  bool all = true;
  for (size_t i = 0; i < files.size(); ++i) {
    LiveForEver::LoadMsg = Format("<color=white>正在更新资源...{}/{}</color>", i + 1, files.size());
    bool fetched = false;
    co_await Fetch(address + EscapePath(files[i].key), folder + "/" + files[i].key, files[i].version,
                   static_cast<float>(i), files.size(), &fetched);
    all = all && fetched;
    if (!fetched) continue;
    localVDP.Set(files[i]);
    if (!Files::Write(folder + List, localVDP.Text())) {
      LiveForEver::LoadMsg = "存储空间不足，部分资源未更新";
      co_return;
    }
  }
  Files::Write(folder + List, localVDP.Text());
  if (!all) co_return;
  Files::Write(folder + Stamp, stamp);
  // Parts of versions that nobody asks for any more.
  for (const std::string& file : Files::List(folder, true))
    if (file.ends_with(".part")) Files::Remove(folder + "/" + file);
}
