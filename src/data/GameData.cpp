/*
 * Loads the built-in tables by path and answers lookups of settings and servers. Init fills the
 * tables one after another through one shared template; the getters and setters then work on the
 * copies in memory. Number settings are kept as text and converted on each call, so the string
 * versions do the real work.
 */
#include "data/GameData.h"

#include "data/GameCache.h"
#include "data/TableUtil.h"
#include "data/TextRows.h"

// The first row of a key counts.
template <class Table>
static void Fill(Table& table, std::string_view path) {
  // Emptying first makes a repeated load start afresh; for the settings it also drops what
  // SetConfigString changed.
  table.Clear();
  for (auto& row : TableUtil::ReadTable<typename Table::Row>(path)) {
    Guarded(path, [&] { table.Add(std::move(row)); });
  }
}

void GameData::Init() {
  InitConfigs();
  InitArea();
  InitServers();
  InitGuiders();
}

void GameData::InitConfigs() { Fill(ConfigDict, "Data/ConfigData"); }
void GameData::InitArea() { Fill(areaDict, "Data/area"); }
void GameData::InitServers() { Fill(ServerDict, "Data/ServerData"); }
void GameData::InitGuiders() { Fill(GameCache::GuiderDatas, "Data/GuiderData"); }

std::string GameData::GetConfigString(const std::string& name) {
  const ConfigData* const setting = ConfigDict.Find(name);
  return setting ? setting->Value : std::string();
}

int GameData::GetConfigInt(const std::string& name) { return ToInt(GetConfigString(name)); }
float GameData::GetConfigFloat(const std::string& name) { return ToFloat(GetConfigString(name)); }

void GameData::SetConfigString(const std::string& name, const std::string& value) {
  // Changes only the table in memory. An unknown name becomes a new row whose ID is the row count
  // before adding: with 12 rows it gets 12.
  if (ConfigData* const setting = ConfigDict.Find(name))
    setting->Value = value;
  else
    ConfigDict.Add({static_cast<int>(ConfigDict.size()), name, value, ""});
}

void GameData::SetConfigInt(const std::string& name, int value) { SetConfigString(name, std::to_string(value)); }
void GameData::SetConfigFloat(const std::string& name, float value) { SetConfigString(name, FloatText(value)); }

// Scans ServerDict, not areaDict, and returns the first match or null. The pointer leads into the
// table, so don't keep it across InitServers.
static const ServerData* FindServer(std::string ServerData::* member, std::string_view text) {
  const auto found = std::ranges::find(GameData::ServerDict, text, member);
  return found == GameData::ServerDict.end() ? nullptr : &*found;
}

const ServerData* GameData::GetServerByName(std::string_view name) { return FindServer(&ServerData::Name, name); }
const ServerData* GameData::GetServerByIP(std::string_view ip) { return FindServer(&ServerData::IP, ip); }
