// Tables that are built into the application: needed before any bundle or server is reached.
#pragma once

#include <string>

#include "data/KeyedTable.h"

struct ConfigData {
  int ID = 0;
  std::string Name, Value, Desc;
  FIELDS(ID, Name, Value, Desc)
};

struct ServerData {
  int ID = 0;
  std::string Name, IP;
  int Port = 0;
  std::string Zone;
  int Debug = 0;
  FIELDS(ID, Name, IP, Port, Zone, Debug)
};

class GameData {
 public:
  static inline KeyedTable<ConfigData, &ConfigData::Name> ConfigDict;
  static inline KeyedTable<ServerData, &ServerData::ID> ServerDict;  // game servers
  static inline KeyedTable<ServerData, &ServerData::ID> areaDict;    // server areas
  static void Init();
  static void InitConfigs();
  static void InitArea();
  static void InitServers();
  static void InitGuiders();

  // 0 or empty when there is no such setting.
  static std::string GetConfigString(const std::string& name);
  static int GetConfigInt(const std::string& name);
  static float GetConfigFloat(const std::string& name);
  static void SetConfigString(const std::string& name, const std::string& value);
  static void SetConfigInt(const std::string& name, int value);
  static void SetConfigFloat(const std::string& name, float value);
  static const ServerData* GetServerByName(std::string_view name);
  static const ServerData* GetServerByIP(std::string_view ip);
};
