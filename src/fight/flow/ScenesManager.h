// The running fight: its state, and how its fighters come to be.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/ref.h"
#include "engine/scene/routine.h"
#include "fight/flow/Fight.h"

class BaseBombController;
class PlayerControllerManager;
class RoomUserInfo;
class SceneObject;

class ScenesManager {
 public:
  static GameStaue SGameStaue();  // 开始 outside of fights
  static void SetGameStaue(GameStaue state);
  static bool IsGameRun();

  // The steps of a fight's start, in their order. Fight::Run takes them.
  static void ReSetRoomInfo();                // the fight's own list of seats, and no score yet
  static Routine CreateAllPlayer();           // the fighters, the own one first
  static void AddPlayer(RoomUserInfo& seat);  // unless his fighter is there
  static void EnterSceneInit();  // effects are loaded ahead, the map's variant shows, relive points get their colours
  static void SetBaseSkyCollider();  // each side's base keeps the other one out
  static void NomoraPosPlayer();     // everybody where he starts
  static void InitCameraFlow();      // behind the own fighter
  static Routine EnterScene();       // the loading screen is gone
  static void InitFightStyle();      // and what is fought about begins
  static Routine CloseLoading();
  static void StartFight();
  static Routine DTSFlyToTarget();  // battle royale: everybody down to his place
  static void DTSFlyPlayer();

  // A copy of a model by its bundle, such as "Model/Models/PlayerBoy.rs"; the next one comes from memory.
  static void GetNewGameObject(const std::string& assetPath, const std::function<void(Ref<SceneObject>)>& callBack);
  // Effects by their art, the second one as a copy in this colour.
  static void PreLoadEffBySkillID(int skillID, const Colour& colour);
  static void PreLoadEffObject(int skillEffID);
  static void PreLoadEffObjectWithColor(int skillEffID, const Colour& colour);

  static inline std::vector<Ref<BaseBombController>> BuffBaseBombs;  // spring traps that lie there

 private:
  static void Dress(PlayerControllerManager& fighter, const RoomUserInfo& seat);
  static void PreLoadEffect();
  static Routine PreLoadSkillEff();
  static Routine RandomWeaponPreLoadSkillEff();
  static Routine LoadOtherResources();
  static Routine PreLoadAudio();
  static void ShowProgram();
  static void RelivePointColor();
};
