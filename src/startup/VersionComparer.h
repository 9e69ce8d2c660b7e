// Another way to bring files up to date, by a list with a digest for each file. A small group comes first. The built-in
// text "config" says whether the server is asked at all.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"

class WebRequest;

struct FileVersion {
  std::string UrlName, FileName;  // on the server, and here
  std::string MD5;                // as the list states it
  FIELDS(UrlName, FileName, MD5)
};

struct BundleVersion {
  int Version = 0;
  std::vector<FileVersion> PreFiles, Files;
};

class VersionComparer : public Component {
 public:
  using Texts = std::vector<std::string>;
  using FileVersions = std::vector<FileVersion>;
  static inline Ref<VersionComparer> Instance;

  Event<const WebRequest&> PreDownloadLoadingEvent;  // one of the first group was read
  Event<const Texts&> PreDownloadLoadFinishedEvent;  // all of them, by address
  Event<const std::string&> DownloadingEvent;        // one of the others was fetched
  Event<> DownloadFinishedEvent;                     // the run is over, in any case
  std::string ServerURL;
  std::optional<BundleVersion> OldVersion, NewVersion;  // here, and on the server
  int DownloadCount = 0;

  void UpdateVersion(std::string serverURL);
  void StopUpdate();
  void Clear();  // forgets the run and all who listen

  // Settings: lines of "key=value"; "#" and "//" begin comments.
  using Config = std::map<std::string, std::string, std::less<>>;
  static Config LoadFromString(std::string_view text);
  static bool IsSwitchOn(std::string_view name);
  static bool IsSwitchOff(std::string_view name);
  static int GetAssetMode(std::string_view name);

  static std::optional<BundleVersion> LoadBundleVersion(const std::string& path);
  static std::optional<BundleVersion> LoadBundleVersionFromContent(const std::string& content);
  static bool SaveBundleVersion(const std::string& path, const BundleVersion& version);
  static std::string GetBundleVersionFileURL(std::string_view serverURL);
  // What is missing here or changed on the server.
  static FileVersions CompareFileVersion(const FileVersions* oldVersion, const FileVersions& newVersion);

  void OnCreated() override;

 private:
  Routine Update();
  Routine ReadFirst(Texts paths);
  Routine Fetch(FileVersions files, bool tell);
  Routine CopyBuiltIn();
  void Finish();
  static inline Config _config;
  Texts failed;  // names of files that could not be fetched
  Running run;
};
