/*
 * Keeps a map as a text and a picture under one stem, in a folder for each kind. Load,
 * SaveDataToText, SaveOneTexture, Picture and Remove check the name with UserMap::IsName before
 * they build a path, as a name with slashes or dots could lead out of the folder. A download goes
 * through the parser and SaveDataToText into the played maps, and is read back from there with
 * Load.
 */
#include "modes/usermaps/DeviceIO.h"

#include <algorithm>

#include "engine/assets/files.h"
#include "engine/base/log.h"
#include "engine/net/web.h"
#include "engine/render/texture.h"
#include "fight/paint/PaintText.h"
#include "modes/usermaps/MapPlan.h"

static constexpr const char *Records = ".txt", *Pictures = ".jpg";

std::string DeviceIO::OwnMapDicPath() { return Files::Data() + "/OneMapInfo/"; }
std::string DeviceIO::MapDicPath() { return Files::Cache() + "/MapInfo/"; }

std::string DeviceIO::Folder(Kind kind) {
  return kind == Own ? OwnMapDicPath() : kind == Played ? MapDicPath() : Files::Data() + "/UnsavedMaps/";
}

std::string DeviceIO::FileOf(Kind kind, const std::string& name, const char* ending) {
  return Folder(kind) + name + ending;
}

std::vector<std::string> DeviceIO::Names(Kind kind) {
  std::vector<std::string> names;
  for (const std::string& file : Files::List(Folder(kind))) {
    const std::string name = file.substr(file.rfind('/') + 1);
    if (!name.ends_with(Records)) continue;
    const std::string stem = name.substr(0, name.size() - std::string_view(Records).size());
    // Each text is read and parsed in full here, so a broken file is left out and a long list
    // costs time.
    if (Load(kind, stem)) names.push_back(stem);
  }
  std::ranges::sort(names);
  return names;
}

std::optional<UserMap> DeviceIO::Load(Kind kind, const std::string& name) {
  if (!UserMap::IsName(name)) return {};
  const std::optional<std::string> text = Files::ReadText(FileOf(kind, name, Records));
  return text ? UserMap::ParseUGCListFromString(*text) : std::nullopt;
}

bool DeviceIO::SaveDataToText(Kind kind, const UserMap& map, const std::string& before) {
  // The name is checked first, so with a bad one nothing is written and `before` stays.
  if (!UserMap::IsName(map.name) || !Files::Write(FileOf(kind, map.name, Records), map.UGCDataListToString())) {
    LogError("the map \"{}\" can't be written", map.name);
    return false;
  }
  // With an unchanged name the write has already replaced the old text, and Remove would delete
  // the new one. After a new name the old picture goes too, so a picture has to be saved again
  // under the new name.
  if (!before.empty() && before != map.name) Remove(kind, before);
  return true;
}

void DeviceIO::SaveOneTexture(Kind kind, const std::string& name, const Texture& picture) {
  constexpr int Quality = 30;
  if (UserMap::IsName(name)) Files::Write(FileOf(kind, name, Pictures), picture.EncodeJpeg(Quality));
}

std::shared_ptr<Texture> DeviceIO::Picture(Kind kind, const std::string& name) {
  const std::optional<Bytes> bytes = UserMap::IsName(name) ? Files::Read(FileOf(kind, name, Pictures)) : std::nullopt;
  return bytes ? Texture::Decode(*bytes) : nullptr;
}

void DeviceIO::Remove(Kind kind, const std::string& name) {
  if (!UserMap::IsName(name)) return;
  for (const char* ending : {Records, Pictures}) Files::Remove(FileOf(kind, name, ending));
}

void DeviceIO::Fetch(const Tracked& owner, const std::string& name, std::function<void(bool)> done) {
  constexpr int64_t Largest = 1 << 20;
  if (!UserMap::IsName(name)) return done(false);
  WebRequest::Get(PaintText::store + "ugc/" + EscapeQuery(name) + ".txt", {.limit = Largest})
      .Then(owner, [name, done = std::move(done)](const WebRequest& request) {
        const auto map = request.Ok() ? UserMap::ParseUGCListFromString(request.Text()) : std::nullopt;
        // The text has to carry the name that was asked for, because SaveDataToText files it under
        // map.name and could otherwise write over another map. `done` hears true only once the map
        // is on the disk.
        done(map && map->name == name && SaveDataToText(Played, *map));
      });
}

void DeviceIO::FetchPicture(const Tracked& owner, const std::string& name,
                            std::function<void(std::shared_ptr<Texture>)> done) {
  constexpr int64_t Largest = 1 << 20;
  WebRequest::Get(PaintText::store + "ugc/" + EscapeQuery(name) + ".jpg", {.limit = Largest})
      .Then(owner, [&owner, name, done = std::move(done)](const WebRequest& request) {
        if (auto picture = request.Ok() ? Texture::Decode(request.Body()) : nullptr) return done(std::move(picture));
        // Without a picture that can be decoded, the map's text is fetched and a plan drawn from
        // it. If that fails too, `done` isn't called.
        Fetch(owner, name, [name, done](bool isThere) {
          if (const auto known = isThere ? Load(Played, name) : std::nullopt) done(DrawPlan(*known));
        });
      });
}
