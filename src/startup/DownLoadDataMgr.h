// Brings the files of the application up to date: asks the resource host what changed, and fetches that.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"

// Which version of each file there is, in the list's order: "path:version|path:version". Lists of tools/release have
// the files' SHA-256 as versions, and go on with "|:stamp:signature".
class VersionDataPool {
 public:
  struct VersionData {
    std::string key, version;
    int64_t size = 0;  // bytes; lists don't tell
  };
  std::vector<VersionData> values;
  int64_t stamp = 0;  // Unix seconds; rises with each release. 0: the list isn't signed

  // Pieces that are no entry, and paths that lead out of the folder, are left out.
  static VersionDataPool Parse(std::string_view text);
  // A host's list. Nothing when others than its makers signed it, or it is older than what came with the application.
  // In a build for players one without a signature is nothing, too.
  static std::optional<VersionDataPool> FromHost(std::string_view text);
  std::string Text() const;
  const VersionData* Find(std::string_view key) const;
  void Set(const VersionData& entry);

 private:
  std::map<std::string, size_t, std::less<>> index;
};

// Runs by itself, once. What could not be fetched is asked for again at the next start.
class DownLoadDataMgr : public Component {
 public:
  using VersionData = VersionDataPool::VersionData;
  // Where downloaded files lie: a folder for each version of the client.
  static std::string LocalDataPathParent();
  // Whether these bytes are the file that a host's list names, as far as that can be told.
  static bool IsReleased(std::string_view list, std::string_view key, std::span<const uint8_t> bytes);

  Event<int, int> CheckVersion;  // entries compared so far, of how many
  Event<> CheckVersionOver;
  Event<int, int, const std::string&, float> UpdateDataProgress;  // file number from 1, of how many; its path; 0..1
  Event<> UpdateDataOver;                                         // once, in any case
  Event<const std::string&> LoadError;                            // the list of what is here can't be read: this file
  int CheckVersionPer = 20;                                       // entries compared in one go

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  // Each step goes on to the next one, or ends the update.
  Routine Update();
  Routine LoadServerVersionDate();
  Routine LoadLocalVersionDate();
  Routine LoadServerVersion();
  Routine LoadLocalVersion();
  Routine CheckUpDate();
  Routine DownLoadUpdateResource();
  void UpdateOver();

  Routine WaitNetReawchable();
  enum class Fetched { No, Whole, Wrong };  // wrong: other bytes than the makers signed
  Routine Fetch(VersionData file, int number, Fetched* how);
  bool InitDownVDP();  // false: no list that counts
  bool SaveVersion(const std::string& text);
  void SaveVersionDate();

  std::string address, localSavePath;  // of the files on the host, and here
  std::string downVersionText;         // the host's list as it came
  VersionDataPool downVDP, localVDP;
  std::vector<VersionData> UpdayeResourceUrlList;  // what is new
  int64_t serverVersionDateUnixTimeStamp = 0, localVersionDateUnixTimeStamp = 0;
};
