// From one place of the game to another: login, lobby, match lobby, fights.
#pragma once

#include <string>

#include "core/GameEnums.h"

struct GameMap;

class MapAction {
 public:
  static inline GammeScenesStat gGammeScenesStat = GammeScenesStat::登录界面;
  static inline bool gLoadingUIShow = false;  // a loading screen is open

  static void BackLogin();  // ends the login
  static void EnterMain(LoadingType type = LoadingType::登录游戏);
  static void BackToMain();     // out of what doesn't go on, a fight included
  static void EnterZhucheng();  // the walkable city
  static void EnterMatchScene();
  static void EnterZhanJieScene();                                          // the room of the rank battle
  static void EnterDaBaChang();                                             // the shooting range
  static void EnterUGCCreate();                                             // the map editor, for a new map
  static void EnterUGCChangeCreate(const std::string& name);                // and for one of his own
  static void EnterMap(const GameMap* map, const std::string& scene = {});  // `scene` when there is no row
  static void EnterUGCLoad();                                               // a map that a player made, to fight there
  static void FetchUGC();                                                   // the same for the room's, wherever it is
  static void EnterDaTaoSha();                                              // the safe island, before a battle royale
  static void TestEnterDaTaoSha();                                          // and from there into the battle
  static bool IsOnSafeIsland();
  static void PlayAudio(int audioID);  // goes on while places change
  static void SendToGetMapData();      // asks the fight server for the room's map
  // For developers: without servers, against robots with that weapon
  static void EnterTestScene(int mapId, int WeaponId, int robotNum, FightStyle modelType);

  static void CleanUI();                 // closes every window except those that accompany the player everywhere
  static void CleanUIWithoutZhucheng();  // all but the square and rooms
};
