// Brings the files of the application up to date: asks the resource host what changed, and fetches that.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

// Which version of each file there is, in the list's order: "path:version|path:version".
class VersionDataPool {
 public:
  struct VersionData {
    std::string key, version;
  };
  std::vector<VersionData> values;

  // Pieces that are no entry, and paths that lead out of the folder, are left out.
  static VersionDataPool Parse(std::string_view text);
  std::string Text() const;
  const std::string* Find(std::string_view key) const;
  void Set(const VersionData& entry);

 private:
  std::map<std::string, size_t, std::less<>> index;
};

class DownLoadDataMgr : public Component {
 public:
  // Where downloaded files lie: a folder for each version of the client.
  static std::string LocalDataPathParent();
  // Runs once and always ends; what could not be fetched is asked for again at the next start.
  Routine Update();

 private:
  Routine WaitForNetwork();
  Routine Ask();
  Routine Download(std::vector<VersionDataPool::VersionData> files, std::string stamp);
  std::string address;
  VersionDataPool localVDP;
};
