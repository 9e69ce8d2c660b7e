/*
 * Compares the host's version list with the local one and downloads what differs, as a chain of
 * routines that OnStarted sets going: date, list, local list, comparison, files. Each step awaits
 * the next, so one that returns early falls back to Update, which then calls UpdateOver. downVDP
 * holds what the host offers and localVDP what is here. localVDP gains an entry once its file is
 * in place and is written out at once, so an interrupted update goes on at the next start.
 */
#include "startup/DownLoadDataMgr.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/Settings.h"
#include "data/GameCache.h"
#include "engine/assets/files.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/store/cipher.h"
#include "login/StartUI.h"
#include "net/LoginData.h"
#include "net/LoginServiceManager.h"
#include "startup/MD5Tools.h"

namespace {

const RegisterComponent<DownLoadDataMgr> registered;

constexpr const char *List = "/Version.txt", *Stamp = "/VersionDate.txt";
constexpr float StallTime = 15;  // seconds without a byte
constexpr int64_t LongestList = 8 << 20;
constexpr float ListTime = 120;  // for the whole list
constexpr int Tries = 3;
constexpr int MostWrong = 3;  // files one after the other, until nobody believes the host any more
constexpr const char* NotSafe = "更新未通过安全验证，已保留现有版本";
constexpr uintmax_t FullDisk = 16 << 20;  // bytes that are left

// A part carries the hash of its version in its name, so bytes of one version aren't continued
// with bytes of another. The hash also keeps the version's own characters out of the file name.
std::string PartOf(const std::string& file, const std::string& version) {
  return Format("{}.{}.part", file, Md5Hex({reinterpret_cast<const uint8_t*>(version.data()), version.size()}));
}

// When the files that came with the application were released.
int64_t ShippedStamp() { return VersionDataPool::Parse(Files::ReadText(Files::Shipped() + List).value_or("")).stamp; }

}  // namespace

// "a:1|b:2|:1700:xy" gives the entries a and b and the stamp 1700, as the last piece has three
// parts with an empty first one. The signature isn't checked here; that is up to FromHost.
VersionDataPool VersionDataPool::Parse(std::string_view text) {
  VersionDataPool pool;
  for (const std::string_view piece : Split(text, "|")) {
    const std::vector<std::string_view> parts = Split(piece, ":");
    if (parts.size() == 3 && parts[0].empty()) pool.stamp = ToLong(parts[1]);
    if (parts.size() != 2 || parts[0].empty()) continue;
    if (Files::IsSafeRelative(parts[0]))
      pool.Set({std::string(parts[0]), std::string(parts[1])});
    else
      LogWarning("Version list: \"{}\" is no path below the folder", parts[0]);
  }
  return pool;
}

std::optional<VersionDataPool> VersionDataPool::FromHost(std::string_view text) {
  VersionDataPool pool = Parse(text);
  // Stamp 0 means that there is no signature to check: a build for players refuses such a list,
  // other builds take it as it is.
  if (!pool.stamp) return Settings::ForPlayers ? std::nullopt : std::optional(std::move(pool));
  // A line end behind the signature would otherwise be taken as part of it.
  text = Trim(text);
  // All before the last colon is signed, the stamp included: of "a:1|:1700:xy" that is
  // "a:1|:1700", and "xy" is the signature. A stamp was found, so there is a colon.
  const size_t end = text.rfind(':');
  if (!MD5Tools::IsSigned({reinterpret_cast<const uint8_t*>(text.data()), end}, text.substr(end + 1)))
    return std::nullopt;
  // Whoever kept an old list could bring old faults back with it.
  return pool.stamp < ShippedStamp() ? std::nullopt : std::optional(std::move(pool));
}

// Stamp and signature are dropped, so a list saved from here reads back with stamp 0.
std::string VersionDataPool::Text() const {
  std::string text;
  for (const VersionData& entry : values) text += Format("{}{}:{}", text.empty() ? "" : "|", entry.key, entry.version);
  return text;
}

// The pointer leads into values, so it holds until a Set adds an entry and the vector may move.
const VersionDataPool::VersionData* VersionDataPool::Find(std::string_view key) const {
  const auto found = index.find(key);
  return found == index.end() ? nullptr : &values[found->second];
}

void VersionDataPool::Set(const VersionData& entry) {
  // The size before the insertion is the position that a new entry gets. A known key keeps its old
  // position, and its entry there is overwritten, so index and values stay in step and duplicates
  // in a list end with the last version.
  const auto [place, added] = index.emplace(entry.key, values.size());
  if (added)
    values.push_back(entry);
  else
    values[place->second] = entry;
}

std::string DownLoadDataMgr::LocalDataPathParent() { return Files::Data() + "/" + GameCache::intVersion; }

bool DownLoadDataMgr::IsReleased(std::string_view list, std::string_view key, std::span<const uint8_t> bytes) {
  const std::optional<VersionDataPool> pool = VersionDataPool::FromHost(list);
  // An accepted list without a stamp has no digests to compare with, so its files pass; a refused
  // list lets nothing pass.
  if (!pool || !pool->stamp) return pool.has_value();
  const VersionData* const file = pool->Find(key);
  return file && file->version == Sha256Hex(bytes);
}

void DownLoadDataMgr::OnCreated() {
  localSavePath = LocalDataPathParent();
  // GLoginData has to be filled before this component is created: LiveForEver::OnCreated sets it
  // to null, and it is dereferenced here.
  address = LiveForEver::GLoginData->ResURL;
}

void DownLoadDataMgr::OnStarted() { Run(Update()); }

// Whatever happens in between, the start goes on.
Routine DownLoadDataMgr::Update() {
  try {
    co_await WaitNetReawchable();
    // Without an address the update is skipped and goes straight to UpdateOver.
    if (!address.empty()) co_await LoadServerVersionDate();
  } catch (...) {
    LogCaught("update");
  }
  UpdateOver();
}

Routine DownLoadDataMgr::WaitNetReawchable() {
  constexpr double Pause = 0.5;
  for (int i = 1; Device::Reachability() == Network::None; ++i) {
    // The tenth check comes after nine pauses of half a second, so the message shows after about
    // 4.5 seconds. The waiting itself has no limit.
    if (i == 10) LiveForEver::LoadMsg = "无法连接网络";
    co_await Seconds(Pause);
  }
}

Routine DownLoadDataMgr::LoadServerVersionDate() {
  LiveForEver::LoadMsg = "正在检测是否有更新";
  // The file name is put directly behind the address, which therefore has to bring its own slash.
  const WebRequest request = WebRequest::Get(address + "VersionDate.txt", {.timeout = StallTime, .limit = 64});
  do {
    co_await NextFrame();
    LiveForEver::progress = request.Progress();
  } while (!request.Done());
  // A failed request and a text that is no number end alike: no stamp, and the update stops with
  // the files as they are.
  const std::optional<int64_t> stamp = request.Ok() ? ParseInt(request.Text()) : std::nullopt;
  if (!stamp) {
    Debuger::LogError("服务器无版本日期文件");
    co_return;
  }
  // This stamp comes without a signature; InitDownVDP puts the one from a signed list in its
  // place.
  serverVersionDateUnixTimeStamp = *stamp;
  Debuger::Log("服务端更新时间戳downLoadVersionDateUnixTimeStamp：{}", serverVersionDateUnixTimeStamp);
  co_await LoadLocalVersionDate();
}

Routine DownLoadDataMgr::LoadLocalVersionDate() {
  const std::optional<std::string> stamp = Files::ReadText(localSavePath + Stamp);
  localVersionDateUnixTimeStamp = ToLong(stamp.value_or(""));
  if (stamp)
    Debuger::Log("本地最后一次更新时间戳localVersionDateUnixTimeStamp：{}", localVersionDateUnixTimeStamp);
  else
    Debuger::LogError("本地无版本日期文件");
  // Equal stamps count as up to date: with 1700 on the host, 1699 here loads the list and 1700
  // here ends the update.
  if (localVersionDateUnixTimeStamp < serverVersionDateUnixTimeStamp)
    co_await LoadServerVersion();
  else
    Debuger::Log("无更新");
}

Routine DownLoadDataMgr::LoadServerVersion() {
  const WebRequest list =
      WebRequest::Get(address + "Version.txt", {.timeout = ListTime, .stallTimeout = StallTime, .limit = LongestList});
  co_await Until([list] { return list.Done(); });
  if (!list.Ok()) {
    Debuger::LogError("下载版本信息错误：{}", list.Error());
    co_return;
  }
  downVersionText = list.Text();
  if (InitDownVDP())
    co_await LoadLocalVersion();
  else if (serverVersionDateUnixTimeStamp >= ShippedStamp())
    co_await StartUI::Ask(NotSafe, "确定");
  else
    Debuger::Log("无更新");  // the application is newer
}

bool DownLoadDataMgr::InitDownVDP() {
  Debuger::Log("{}", downVersionText);
  const std::optional<VersionDataPool> list = VersionDataPool::FromHost(downVersionText);
  // An equal stamp passes. An older one would take files back to an earlier release, even though
  // its signature is good.
  if (!list || (list->stamp && list->stamp < localVersionDateUnixTimeStamp)) {
    LogError("the host's version list is old, or others than its makers signed it");
    return false;
  }
  downVDP = *list;
  // SaveVersionDate writes this value later, so the next start compares against the stamp that was
  // signed.
  if (list->stamp) serverVersionDateUnixTimeStamp = list->stamp;
  return true;
}

Routine DownLoadDataMgr::LoadLocalVersion() {
  std::optional<std::string> list = Files::ReadText(localSavePath + List);
  const bool isKnown = list.has_value();
  if (!isKnown) {
    Debuger::LogError("{}{}", localSavePath, List);
    LoadError(localSavePath + List);
    // Nobody knows any more which tables these are.
    for (const std::string& file : Files::List(localSavePath + "/Data", true))
      Files::Remove(localSavePath + "/Data/" + file);
    // Starting from the shipped list spares the download of files that haven't changed since the
    // application was built.
    list = Files::ReadText(Files::Shipped() + List);
  }
  Debuger::Log("{}", list ? std::string_view(*list) : "本地不存在版本信息");
  // Without a saved list, entries whose file lies in the folder get an empty version below. That
  // differs from a version the host names, so CheckUpDate fetches those files again.
  localVDP = VersionDataPool::Parse(list.value_or(""));
  // The same goes for other files that hide what came with the application.
  for (VersionData& entry : localVDP.values)
    if (!isKnown && Files::Exists(localSavePath + "/" + entry.key)) entry.version.clear();
  for (const VersionData& entry : localVDP.values)
    if (Contains(entry.key, "Data.rs")) Debuger::Log("key:{}version:{}size:{}", entry.key, entry.version, entry.size);
  co_await CheckUpDate();
}

Routine DownLoadDataMgr::CheckUpDate() {
  co_await NextFrame();
  UpdayeResourceUrlList.clear();
  const int count = static_cast<int>(downVDP.values.size());
  // The host's entries lead the comparison, so a file that is just in the local list stays
  // untouched.
  for (int i = 0; i < count;) {
    const VersionData& entry = downVDP.values[static_cast<size_t>(i)];
    const VersionData* const have = localVDP.Find(entry.key);
    if (!have || have->version != entry.version) UpdayeResourceUrlList.push_back(entry);
    // The increment sits in the call: listeners get a count from 1, and the loop moves on. With 45
    // entries and 20 in one go, it pauses after 20 and after 40. CheckVersionPer must not be 0, as
    // it is a divisor.
    CheckVersion(++i, count);
    if (i % CheckVersionPer == 0) co_await FixedStep();
  }
  CheckVersionOver();

  if (Device::Reachability() != Network::Mobile) {
    co_await WaitNetReawchable();
  } else if (!UpdayeResourceUrlList.empty()) {
    bool agreed = false;
    co_await StartUI::Ask(Format("需要下载{}个文件，您未连接WiFi，是否下载？", UpdayeResourceUrlList.size()), "确定",
                          &agreed);
    // No stamp is written on this way out, so the next start finds the same differences and asks
    // again.
    if (!agreed) co_return;  // closed: another time
  }
  // Also reached with nothing to fetch: the loop there is then skipped, and the host's list and
  // stamp are saved.
  co_await DownLoadUpdateResource();
}

// The list names a file's new version only once the file is there.
Routine DownLoadDataMgr::DownLoadUpdateResource() {
  const auto isDiskFull = [this] {
    std::error_code fault;
    // When the query fails, available holds the largest value of its type, so an unknown disk
    // doesn't count as full.
    return std::filesystem::space(localSavePath, fault).available < FullDisk;
  };
  Debuger::LogError("总共需要更新资源数量： {}", UpdayeResourceUrlList.size());
  bool all = true;
  int number = 0, wrong = 0;
  for (const VersionData& file : UpdayeResourceUrlList) {
    Debuger::Log("更新资源{}", file.key);
    Fetched how = Fetched::No;
    co_await Fetch(file, ++number, &how);
    bool fetched = how == Fetched::Whole;
    if (fetched) {
      localVDP.Set(file);
      // Saving after each file means that a crash costs the file in progress, not those before it.
      // If the list can't be written, the file counts as not fetched.
      fetched = SaveVersion(localVDP.Text());
    }
    all = all && fetched;
    // Counts wrong files in a row: wrong, wrong, unreachable, wrong leaves it at 1, and the third
    // in a row ends the loop. Other failures let the remaining files have their turn, unless the
    // disk is full.
    wrong = how == Fetched::Wrong ? wrong + 1 : 0;
    if (wrong == MostWrong || (!fetched && isDiskFull())) break;
  }
  // Saves the host's text rather than the pool's, which would lose stamp and signature. The date
  // goes last: once it is written, the next start sees nothing to do, so files and list must be
  // complete by then.
  if (all && SaveVersion(downVersionText)) {
    SaveVersionDate();
    Debuger::Log("更新资源结束，保存版本信息");
    // Parts of versions that nobody asks for any more.
    for (const std::string& file : Files::List(localSavePath, true))
      if (file.ends_with(".part")) Files::Remove(localSavePath + "/" + file);
    co_return;
  }
  // Keeps what did arrive. The date stays old, so the next start compares again and fetches the
  // rest.
  SaveVersion(localVDP.Text());
  if (isDiskFull())
    co_await StartUI::Ask("存储空间不足，部分资源未更新", "确定");
  else if (wrong == MostWrong)
    co_await StartUI::Ask(NotSafe, "确定");
}

// A file that broke off goes on where it ended, also after a restart: its part belongs to this version alone.
Routine DownLoadDataMgr::Fetch(VersionData file, int number, Fetched* how) {
  // HTTP's answer to a range that begins at or behind the end of the file: the part on disk
  // already is as long as the file, or longer.
  constexpr int PartIsWhole = 416;
  const int count = static_cast<int>(UpdayeResourceUrlList.size());
  const std::string from = address + EscapePath(file.key), to = localSavePath + "/" + file.key;
  const std::string part = PartOf(to, file.version);
  std::error_code fault;
  UpdateDataProgress(number, count, file.key, 0);
  for (int i = 0; i < Tries; ++i) {
    // A missing part sets fault, and the request starts at 0; a part of 3000 bytes makes it go on
    // from byte 3000.
    const auto size = std::filesystem::file_size(part, fault);
    const WebRequest request = WebRequest::Get(
        from, {.stallTimeout = StallTime, .resumeFrom = fault ? 0 : static_cast<int64_t>(size), .toFile = part});
    while (!request.Done()) {
      UpdateDataProgress(number, count, file.key, request.Progress());
      co_await NextFrame();
    }
    // Reads the part from disk, as the digest covers the whole file, with the bytes of earlier
    // tries.
    const std::optional<Bytes> bytes = request.Ok() ? Files::Read(part) : std::nullopt;
    // Versions in an unsigned list are no digests, so there a finished download is enough.
    if (bytes && (!downVDP.stamp || Sha256Hex(*bytes) == file.version)) {
      *how = Fetched::Whole;
      break;
    }
    // Wrong bytes are thrown away, or the next try would go on behind them. The result stays Wrong
    // if later tries merely break off, and turns to Whole if one succeeds.
    if (bytes || request.IsTooLong()) {
      *how = Fetched::Wrong;
      std::filesystem::remove(part, fault);
    }
    Debuger::LogError("更新资源 error: {}:{}", request.Error(), from);
    // What the host says instead of the file is no part of it, and one that always sends the whole file can't go on.
    constexpr int Whole = 200;
    if (request.Answered() && (request.Status() >= 400 || request.Status() == Whole))
      std::filesystem::remove(part, fault);
    // 416 may try again: its part was removed above, so the next request starts at 0. Other
    // statuses from 400 on and a file that is too long end the tries.
    if (request.IsTooLong() || (request.Answered() && request.Status() >= 400 && request.Status() != PartIsWhole))
      break;
  }
  UpdateDataProgress(number, count, file.key, 1);
  if (*how != Fetched::Whole) co_return;
  // Until here the old file stayed in place; the new one replaces it after its check.
  std::filesystem::rename(part, to, fault);
  if (!fault) co_return;
  LogError("{}: {}", to, fault.message());
  *how = Fetched::No;
}

bool DownLoadDataMgr::SaveVersion(const std::string& text) { return Files::Write(localSavePath + List, text); }

void DownLoadDataMgr::SaveVersionDate() {
  Debuger::Log("SaveVersionDate保存服务端资源更新时间戳：{}", serverVersionDateUnixTimeStamp);
  Files::Write(localSavePath + Stamp, std::to_string(serverVersionDateUnixTimeStamp));
}

void DownLoadDataMgr::UpdateOver() {
  // The empty pool tells OnDestroyed that the update is through. Otherwise it would write the
  // pool's text over the host's signed list.
  localVDP = {};
  UpdateDataOver();
  LoginServiceManager::SubmitStatusToServer(SubmitStatus::热更新资源完成);
}

void DownLoadDataMgr::OnDestroyed() {
  // The pool is empty before LoadLocalVersion has filled it and after UpdateOver, so a list is
  // written here just for an update that was cut off in between.
  if (localVDP.values.empty()) return;
  Debuger::Log("更新中途断线");
  SaveVersion(localVDP.Text());
}
