// Fixed numbers of the fight: layers, what rays look for, camera, aim, and the colours of skin and eyes.
#pragma once

#include <string_view>

#include "engine/base/maths.h"

template <class... Numbers>
constexpr uint32_t MaskOf(Numbers... layers) {
  return ((1u << layers) | ...);
}

class SettingUtil {
 public:
  // Layers of scene objects. Of fighters there are two: their person and their ink-fish form.
  static constexpr int uiLayer = 5, waterObjectLayer = 4, effectObjectLayer = 9, TransportTowerObjectLayer = 10,
                       floorObjectLayer = 11,  // floors and walls that take ink
      taiziLayer = 12,                         // platforms
      PlayerLayer = 13,                        // players on the square whom the camera may leave out
      friendlyEffLayer = 14, friendPlayLayer = 15, enemyEffLayer = 16, enemyPlayLayer = 17,
                       moyuEnterLayer = 18,  // what an ink-fish can enter
      skyCollider = 19, friendlyBaseObjectLayer = 20, enemyBaseObjectLayer = 21, friendFishLayer = 22,
                       enemyFishLayer = 23, boxEnemy = 24, friendCollider = 25, enemyCollider = 26,
                       neutralObjectLayer = 27, neutralColliderLayer = 28, enemyShieldsLayer = 29, MechCollider = 30,
                       enemyMechCollider = 31;
  static int LayerNamed(std::string_view name);  // 0 for unknown names

  // What rays look for, as LayerMask
  static constexpr uint32_t defaultObjectRayLayer = 0, uiRayLayer = MaskOf(5), TransportTowerRayLayer = MaskOf(10),
                            floorRayLayer = MaskOf(11), taiziRayLayer = MaskOf(12), moyuEnterRayLayer = MaskOf(18),
                            cameraRayHitLayer = MaskOf(0, 11, 12), LandMindRayLayer = MaskOf(11, 12, 18),
                            rayEnemyPlayerLayer = MaskOf(17, 22, 24, 27), rayfriendlyPlayerLayer = MaskOf(15, 23, 27),
                            paintEnemyPlayerAndFloorRayLayer = MaskOf(11, 12, 24, 26, 28),
                            paintFriendlyPlayerAndFloorRayLayer = MaskOf(11, 12, 25, 28),
                            paintFriendlyPlayerRayLayer = MaskOf(22, 25, 27),
                            paintEnemyPlayerRayLayer = MaskOf(23, 26, 28), enemyHarmRayLayer = MaskOf(24, 26, 27, 31),
                            friendHarmRayLayer = MaskOf(24, 25, 27, 30), enemyHarmRayLayerExt = MaskOf(24, 25, 26, 27),
                            crossHairRayLayer = MaskOf(11, 17, 24, 26, 27, 31),
                            friendEffectSimulationRayLayer = MaskOf(10, 11, 12, 24, 26, 27),
                            enemyEffectSimulationRayLayer = MaskOf(10, 11, 12, 24, 25, 27),
                            friendEffectNoFloorSimulationRayLayer = MaskOf(26, 27),
                            enemyEffectNoFloorSimulationRayLayer = MaskOf(25, 27),
                            friendBrushSimulationRayLayer = MaskOf(10, 24, 26, 27),
                            enemyBrushSimulationRayLayer = MaskOf(10, 24, 25, 27),
                            monsterMoveRayLayer = MaskOf(8, 11, 12, 18, 19, 20, 21, 24, 27, 28);

  static constexpr float moveContinuedTime = 30,  // seconds that one stick position moves a lobby walker
      rotateContinuedTime = 0.2f, leftDragBoundPre = 0.333f;
  static constexpr float ChangeToCuttleFishMoveDistance = 150, ChangeToCuttleFishMoveTime = 0.3f;

  // Camera: metres, and how far it tilts in degrees
  static constexpr float CameraminDistance = 1, CameramaxDistance = 5, CameraH = 2, CameraupRotateDegree = 30,
                         CameradownRotateDegree = -30;
  static constexpr Vec4 autoCrossHair{0.5f, 0.5f, 0.1f, 0.1f};  // where aim help works: centre and size, 0..1
  // How much less the aim turns while a weapon charges or a gatling fires
  static constexpr float XuliXsecRadio = 0.4f, XuliYsecRadio = 0.8f, GatlingFireXsecRadio = 0.6f,
                         GatlingFireYsecRadio = 0.8f;

  // Jumps in metres a second: of the ink-fish, and of a person by what it holds, charging or not
  static constexpr float CuttleFishJumpSpeed = 5, PersonMachineGunJumpSpeed = 5, PersonBrushJumpSpeed = 5,
                         PersonBrushPenJumpSpeed = 5, PersonXuliNormalJumpSpeed = 5, PersonXuliingJumpSpeed = 3.93f;

  // Weapons: seconds and metres
  static constexpr float GunCDTime = 1 / 6.0f, RayCastMaxDistance = 1;
  static constexpr float XuliTime = 1.5f, XuliScaleValue = 0.54f, XuliScaleTime = 0.1f, XuliContinueTime = 0;
  static constexpr float BrushWidth = 1.5f;                     // between two strokes
  static constexpr float slGrayValue = 15, selfGrayValue = 70;  // m/s²; the first is how fast flying bombs fall
  static constexpr float personPaintDeadValue = 2, cuttleFishPaintDeadValue = 0.6f;
  static constexpr int StationSendTimeCount = 3;

  // What each attribute can reach
  static constexpr int AttributeMaxSpeed = 28, AttributeMaxSafetime = 42, AttributeMaxEnergy = 56,
                       AttributeMaxRecover = 17, AttributeMaxInk = 34, AttributeMaxAttack = 7, AttributeMaxBlood = 18,
                       AttributeMaxAttSpeed = 15, AttributeMaxSliptime = 8, AttributeMaxPurify = 8,
                       AttributeMaxInkstorage = 9, AttributeMaxFishSpeed = 8, AttributeMaxExp = 20;

  // Colours to choose a character's eyes and skin from.
  static constexpr Colour eyeColors[] = {
      Colour::Bytes(69, 70, 66),   Colour::Bytes(108, 91, 83), Colour::Bytes(185, 41, 139), Colour::Bytes(182, 129, 13),
      Colour::Bytes(194, 180, 13), Colour::Bytes(7, 136, 105), Colour::Bytes(15, 25, 174)};
  static constexpr Colour skinTrueColors[] = {Colour::Bytes(255, 130, 108), Colour::Bytes(253, 114, 95),
                                              Colour::Bytes(199, 102, 82),  Colour::Bytes(154, 88, 66),
                                              Colour::Bytes(111, 79, 68),   Colour::Bytes(93, 61, 50),
                                              Colour::Bytes(69, 42, 35)};
  // The swatches of the same.
  static constexpr Colour skinColors[] = {Colour::Bytes(202, 198, 189), Colour::Bytes(199, 179, 155),
                                          Colour::Bytes(199, 155, 106), Colour::Bytes(140, 106, 69),
                                          Colour::Bytes(104, 70, 32),   Colour::Bytes(64, 43, 12),
                                          Colour::Bytes(52, 32, 21)};

  // Whether fighters pass through neutral objects; each fight style sets it.
  static void SetPlayerAndNetuareCollider(bool isIgnore);
};

class EnumUtil {
 public:
  static constexpr std::string_view MonthcardItemId = "kelo_monthcard";  // of the recharge
};
