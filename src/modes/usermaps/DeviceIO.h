// Maps on this machine: the player's own, which stay, those of others that he plays, which can be fetched again, and
// what he changed and hasn't saved yet. Each is a text beside a picture of the same name.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "modes/usermaps/UGCData.h"

class Texture;
class Tracked;

class DeviceIO {
 public:
  enum Kind { Own, Played, Unsaved };
  static std::vector<std::string> Names(Kind kind);  // of those that can be read, by name
  static std::optional<UserMap> Load(Kind kind, const std::string& name);
  // The new one stands before the old one goes: `before` is the name that it had.
  static bool SaveDataToText(Kind kind, const UserMap& map, const std::string& before = {});
  static void SaveOneTexture(Kind kind, const std::string& name, const Texture& picture);
  static std::shared_ptr<Texture> Picture(Kind kind, const std::string& name);  // null when there is none
  // What somebody shared, among the played ones; false when there is none.
  static void Fetch(const Tracked& owner, const std::string& name, std::function<void(bool)> done);
  // As its builder saw it, or else a plan of it.
  static void FetchPicture(const Tracked& owner, const std::string& name,
                           std::function<void(std::shared_ptr<Texture>)> done);
  static void Remove(Kind kind, const std::string& name);
  static std::string FileOf(Kind kind, const std::string& name, const char* ending);

 private:
  static std::string OwnMapDicPath();
  static std::string MapDicPath();  // of others' maps
  static std::string Folder(Kind kind);
};
