// The running fight: its state, and how its fighters come to be.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/maths.h"
#include "engine/base/ref.h"
#include "engine/scene/routine.h"
#include "fight/flow/Fight.h"

class PlayerControllerManager;
class RoomUserInfo;
class SceneObject;

class ScenesManager {
 public:
  static GameStatue SGameStaue();  // 开始 outside of fights
  static void SetGameStaue(GameStatue state);
  static bool IsRunning() { return SGameStaue() == GameStatue::运行; }

  static void ReSetRoomInfo();              // seats and scores as a fight begins with them
  static void AddPlayerList();              // makes the fighters, the own one first
  static inline bool IsBakeMeshOK = false;  // all are there

  // The scene is there: effects are loaded ahead, the map's variant shows, relive points get their colours ...
  static void EnterSceneInit();
  // ... and everything else is, too: the fight's style is set up, and its start is shown.
  static void EnterScene();
  static void InitCameraFlow();  // behind the own fighter

  // A copy of a model by its bundle, such as "Model/Models/PlayerBoy.rs"; the next one comes from memory.
  static void GetNewSceneObject(const std::string& assetPath, const std::function<void(Ref<SceneObject>)>& callBack);
  static void PreLoadEffBySkillID(int skillID, const Colour& colour);

 private:
  static Routine CreateAllPlayer();
  static void AddPlayer(RoomUserInfo& seat);
  static void Dress(PlayerControllerManager& fighter, const RoomUserInfo& seat);
  static void Place();
  static Routine PreLoadEffects();
  static void ShowProgram();
  static void RelivePointColor();
  static void InitFightStyle();
  static void StartFight();
  static inline bool isCanPos = false;  // the scene has its places
};
