/*
 * Brings the stored files in line with an XML list from the server by comparing it with the list
 * kept from an earlier run. UpdateVersion starts Update, which decides by the setting, the network
 * and the stored list whether to read the first files, copy the shipped ones or ask the server. On
 * the server's path a small first group is fetched and read before the rest. OldVersion,
 * NewVersion and `failed` belong to the one run under way; Finish saves the new list without the
 * failed names, clears all three and raises the last event.
 */
#include "startup/VersionComparer.h"

#include <pugixml.hpp>
#include <sstream>

#include "core/Debuger.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "startup/ResourceDownloader.h"

namespace {

const RegisterComponent<VersionComparer> registered;

constexpr const char *ListFile = "BundleVersion.xml", *PlatformFolder = "android", *Switch = "UseServerAssets";
// Values of the "UseServerAssets" setting: 1 asks the server, 2 copies the shipped files as long
// as no list is stored here and asks the server after that.
enum AssetMode { FromServer = 1, CopyThenServer = 2 };

// What is read first when no list says so.
const VersionComparer::Texts BuiltInFirst = {"/begin/begin.rs", "/begin/Font/simhei.rs", "/begin/Font/fzzy.rs",
                                             "/begin/Font/mnjcqt.rs", "/begin/Font/fight.rs"};

// With one "/" between them, whichever brings it.
std::string CombineUrl(std::string_view url, std::string_view path) {
  // At most one separator goes from each side, and backslashes turn into slashes: "res\" and
  // "/a\b.rs" give "res/a/b.rs".
  if (url.ends_with('/') || url.ends_with('\\')) url.remove_suffix(1);
  if (path.starts_with('/') || path.starts_with('\\')) path.remove_prefix(1);
  return Replace(Format("{}/{}", url, path), "\\", "/");
}

std::string LocalList() { return ResourceDownloader::StoredPath(ListFile); }

VersionComparer::FileVersions ReadGroup(const pugi::xml_node& group) {
  VersionComparer::FileVersions files;
  // pugixml gives an empty text for a missing child, so an incomplete entry is still listed.
  for (const pugi::xml_node& file : group.children("FileVersion"))
    files.push_back({file.child_value("UrlName"), file.child_value("FileName"), file.child_value("MD5")});
  return files;
}

void WriteGroup(pugi::xml_node group, const VersionComparer::FileVersions& files) {
  for (const FileVersion& file : files) {
    pugi::xml_node entry = group.append_child("FileVersion");
    entry.append_child("UrlName").text() = file.UrlName.c_str();
    entry.append_child("FileName").text() = file.FileName.c_str();
    entry.append_child("MD5").text() = file.MD5.c_str();
  }
}

VersionComparer::Texts NamesOf(const VersionComparer::FileVersions& files) {
  VersionComparer::Texts names;
  for (const FileVersion& file : files) names.push_back(file.FileName);
  return names;
}

}  // namespace

void VersionComparer::OnCreated() {
  Instance = this;
  if (BuiltIn::Has("config"))
    _config = LoadFromString(BuiltIn::Text("config"));
  else
    Debuger::LogError("文件不存在");
}

VersionComparer::Config VersionComparer::LoadFromString(std::string_view text) {
  Config config;
  for (const std::string_view line : Split(text, "\n")) {
    const std::string_view content = Trim(line);
    const size_t sign = content.find('=');
    if (sign == content.npos || content.starts_with('#') || content.starts_with("//")) continue;
    // Only the first "=" divides, so "a=b=c" gives "a" the value "b=c". A repeated key keeps its
    // last value.
    config[std::string(Trim(content.substr(0, sign)))] = Trim(content.substr(sign + 1));
  }
  return config;
}

bool VersionComparer::IsSwitchOn(std::string_view name) {
  const auto found = _config.find(name);
  // A missing key is off; any value but "0" is on, an empty one included.
  return found != _config.end() && found->second != "0";
}

bool VersionComparer::IsSwitchOff(std::string_view name) { return !IsSwitchOn(name); }

int VersionComparer::GetAssetMode(std::string_view name) {
  const auto found = _config.find(name);
  return found == _config.end() ? 0 : ToInt(found->second);
}

std::optional<BundleVersion> VersionComparer::LoadBundleVersionFromContent(const std::string& content) {
  pugi::xml_document document;
  // A text that doesn't parse and one without a "Bundle" root both end as a null node and give no
  // version. Missing groups merely come out empty.
  const pugi::xml_node root = document.load_string(content.c_str()) ? document.child("Bundle") : pugi::xml_node();
  if (!root) return {};
  return BundleVersion{ToInt(root.child_value("Version")), ReadGroup(root.child("PreFiles")),
                       ReadGroup(root.child("Files"))};
}

std::optional<BundleVersion> VersionComparer::LoadBundleVersion(const std::string& path) {
  const std::optional<std::string> content = Files::ReadText(path);
  return content ? LoadBundleVersionFromContent(*content) : std::nullopt;
}

bool VersionComparer::SaveBundleVersion(const std::string& path, const BundleVersion& version) {
  // The element names must stay those that LoadBundleVersionFromContent and ReadGroup look for, as
  // the next run reads this list back.
  pugi::xml_document document;
  pugi::xml_node root = document.append_child("Bundle");
  root.append_child("Version").text() = version.Version;
  WriteGroup(root.append_child("PreFiles"), version.PreFiles);
  WriteGroup(root.append_child("Files"), version.Files);
  std::ostringstream text;
  document.save(text);
  return Files::Write(path, text.str());
}

std::string VersionComparer::GetBundleVersionFileURL(std::string_view serverURL) {
  return CombineUrl(serverURL, Format("{}/{}", PlatformFolder, ListFile));
}

// Goes by name and listed digest. With old a:1, b:2 and new a:1, b:3, c:4 the result is b and c,
// and also a if its stored file is gone. Without an old list everything is returned; names that
// only the old list has are ignored.
VersionComparer::FileVersions VersionComparer::CompareFileVersion(const FileVersions* oldVersion,
                                                                  const FileVersions& newVersion) {
  std::map<std::string_view, std::string_view> known;
  if (oldVersion)
    for (const FileVersion& file : *oldVersion) known[file.FileName] = file.MD5;
  FileVersions changed;
  for (const FileVersion& file : newVersion) {
    const auto old = known.find(file.FileName);
    if (old == known.end() || old->second != file.MD5 || !Files::Exists(ResourceDownloader::StoredPath(file.FileName)))
      changed.push_back(file);
  }
  return changed;
}

void VersionComparer::UpdateVersion(std::string serverURL) {
  // Ends a run still under way and clears ServerURL, so the new address has to be set after it.
  StopUpdate();
  ServerURL = std::move(serverURL);
  if (!ResourceDownloader::Instance) Object().Add<ResourceDownloader>();
  run = Run(Update());
}

// Raises no event and saves no list, so new or changed files that a stopped run had already
// fetched are fetched again by the next one.
void VersionComparer::StopUpdate() {
  run.Stop();
  ServerURL.clear();
  OldVersion.reset();
  NewVersion.reset();
  failed.clear();
}

void VersionComparer::Clear() {
  StopUpdate();
  PreDownloadLoadingEvent.Clear();
  PreDownloadLoadFinishedEvent.Clear();
  DownloadingEvent.Clear();
  DownloadFinishedEvent.Clear();
}

Routine VersionComparer::Update() {
  const int mode = GetAssetMode(Switch);
  OldVersion = LoadBundleVersion(LocalList());
  // Nothing is compared or fetched on this path, and the stored list stays as it is.
  if (IsSwitchOff(Switch) || Device::Reachability() == Network::None) {
    co_await ReadFirst(BuiltInFirst);
  } else if (mode == CopyThenServer && !OldVersion) {
    co_await CopyBuiltIn();
  } else if (mode == FromServer || mode == CopyThenServer) {
    const WebRequest list = WebRequest::Get(GetBundleVersionFileURL(ServerURL));
    co_await Until([list] { return list.Done(); });
    // Stays empty when the list can't be had or read. Then the old list's first group is still
    // read, but nothing is fetched.
    if (list.Ok()) NewVersion = LoadBundleVersionFromContent(list.Text());
    if (!NewVersion && !OldVersion) Debuger::LogError("游戏信息加载失败");
    if (NewVersion)
      co_await Fetch(CompareFileVersion(OldVersion ? &OldVersion->PreFiles : nullptr, NewVersion->PreFiles), false);
    if (NewVersion || OldVersion) co_await ReadFirst(NamesOf((NewVersion ? NewVersion : OldVersion)->PreFiles));
    if (NewVersion)
      co_await Fetch(CompareFileVersion(OldVersion ? &OldVersion->Files : nullptr, NewVersion->Files), true);
  }
  Finish();
}

Routine VersionComparer::ReadFirst(Texts paths) {
  Texts addresses;
  for (const std::string& path : paths) {
    const std::string stored = ResourceDownloader::StoredPath(path);
    // A downloaded copy goes before the shipped one.
    const std::string file = Files::Exists(stored) ? stored : Files::Shipped() + "/" + path;
    const WebRequest request = WebRequest::Get("file://" + file);
    co_await Until([request] { return request.Done(); });
    // An unreadable file is left out of the addresses, but the closing event comes all the same.
    if (!request.Ok()) continue;
    addresses.push_back("file://" + file);
    PreDownloadLoadingEvent(request);
  }
  PreDownloadLoadFinishedEvent(addresses);
}

Routine VersionComparer::Fetch(FileVersions files, bool tell) {
  Texts addresses;
  for (const FileVersion& file : files) addresses.push_back(CombineUrl(ServerURL, file.UrlName));
  if (tell) DownloadCount = static_cast<int>(files.size());
  Texts missing = NamesOf(files);
  // The downloader gets its own copy of `missing`, so names can be erased here as their files are
  // stored. What is left afterwards has failed.
  co_await ResourceDownloader::Instance->Fetch(addresses, missing, [&](const std::string& name) {
    std::erase(missing, name);
    if (tell) DownloadingEvent(name);
  });
  failed.insert(failed.end(), missing.begin(), missing.end());
}

// Everything that came with the application, and its list last: a run that breaks off begins anew.
Routine VersionComparer::CopyBuiltIn() {
  co_await ReadFirst(BuiltInFirst);
  const std::optional<BundleVersion> shipped = LoadBundleVersion(Format("{}/{}", Files::Shipped(), ListFile));
  if (!shipped) co_return;
  Texts names = NamesOf(shipped->PreFiles);
  for (const FileVersion& file : shipped->Files) names.push_back(file.FileName);
  names.emplace_back(ListFile);
  // The list itself counts too: 5 first files and 20 others make 26. A file that fails raises no
  // event, so fewer than that may come.
  DownloadCount = static_cast<int>(names.size());
  co_await ResourceDownloader::Instance->Fetch(ResourceDownloader::BuiltInUrls(names), names,
                                               [this](const std::string& name) { DownloadingEvent(name); });
}

void VersionComparer::Finish() {
  // Empty when the server wasn't asked or gave no usable list; the stored list is then left alone.
  if (NewVersion) {
    // Files that failed are asked for again the next time.
    for (FileVersions* const group : {&NewVersion->PreFiles, &NewVersion->Files})
      std::erase_if(
          *group, [this](const FileVersion& file) { return std::ranges::find(failed, file.FileName) != failed.end(); });
    SaveBundleVersion(LocalList(), *NewVersion);
  }
  // Cleared before the event, so listeners find no address and no versions, while DownloadCount
  // keeps its value.
  ServerURL.clear();
  OldVersion.reset();
  NewVersion.reset();
  failed.clear();
  DownloadFinishedEvent();
}
