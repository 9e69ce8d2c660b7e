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

  static constexpr float moveContinuedTime = 30;                // seconds that one stick position moves a lobby walker
  static constexpr Vec4 autoCrossHair{0.5f, 0.5f, 0.1f, 0.1f};  // where aim help works: centre and size, 0..1
  static constexpr float CuttleFishJumpSpeed = 5;               // metres a second
  // How much less the aim turns while a weapon charges or a gatling fires
  static constexpr float XuliXsecRadio = 0.4f, XuliYsecRadio = 0.8f, GatlingFireXsecRadio = 0.6f,
                         GatlingFireYsecRadio = 0.8f;
  static constexpr float BrushWidth = 1.5f;  // metres between two strokes
  static constexpr float slGrayValue = 15;   // how fast flying bombs fall, m/s²

  // Colours to choose a character's eyes from, and what each number of a skin looks like
  static constexpr Colour eyeColors[] = {
      Colour::Bytes(69, 70, 66),   Colour::Bytes(108, 91, 83), Colour::Bytes(185, 41, 139), Colour::Bytes(182, 129, 13),
      Colour::Bytes(194, 180, 13), Colour::Bytes(7, 136, 105), Colour::Bytes(15, 25, 174)};
  static constexpr Colour skinTrueColors[] = {Colour::Bytes(255, 130, 108), Colour::Bytes(253, 114, 95),
                                              Colour::Bytes(199, 102, 82),  Colour::Bytes(154, 88, 66),
                                              Colour::Bytes(111, 79, 68),   Colour::Bytes(93, 61, 50),
                                              Colour::Bytes(69, 42, 35)};

  // Whether fighters pass through neutral objects; each fight style sets it.
  static void SetPlayerAndNetuareCollider(bool isIgnore);
};

class EnumUtil {
 public:
  static constexpr std::string_view MonthcardItemId = "kelo_monthcard";  // of the recharge
};
