// From one place of the game to another: login, lobby, match lobby, fights.
#pragma once

#include <string>

#include "core/GameEnums.h"

struct GameMap;

// Why the lobby is entered; loading screens differ by it.
enum class LoadingType : int32_t { 默认 = 0, 退出战斗 = 2 };

class MapAction {
 public:
  static inline GammeScenesStat gGammeScenesStat = GammeScenesStat::登录界面;
  static inline bool gLoadingUIShow = false;  // a loading screen is open

  static void BackLogin();  // ends the login
  static void EnterMain(LoadingType type = LoadingType::默认);
  static void EnterMatchScene();
  static void EnterMap(const GameMap* map, const std::string& scene = {});  // `scene` when there is no row
};
