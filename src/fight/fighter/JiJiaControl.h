// The mech that a fighter drives. It stands in his place: its guns are his, and what hits it hurts him.
#pragma once

#include <vector>

#include "fight/fighter/PlayerControllerManager.h"

enum class JiJiaType : int32_t { None = 0, 重袭者 = 219000, 劫掠者 = 219010, 守护者 = 219020 };  // items
enum class JiJiaMessageType : int32_t { None = 0, 重袭者 = 1, 劫掠者 = 2, 守护者 = 3 };          // the same

class JiJiaControl : public Component {
 public:
  static constexpr JiJiaType Types[] = {JiJiaType::重袭者, JiJiaType::劫掠者, JiJiaType::守护者};

  Ref<PlayerControllerManager> pcm;  // who drives it
  JiJiaType jijiaType = JiJiaType::None;
  float pace = 1;                                         // of his own speed
  Ref<SceneObject> mech_shootGunPos1, mech_shootGunPos2;  // muzzles: left, right
  Ref<SceneObject> Bone_xuanzhuang1, Bone_xuanzhuang2;    // what the barrels turn on
  Ref<SceneObject> Hull, Shield;                          // the second may be missing
  std::vector<Ref<SceneObject>> Legs;                     // they swing in turn
  FIELDS(mech_shootGunPos1, mech_shootGunPos2, Bone_xuanzhuang1, Bone_xuanzhuang2, Hull, Shield, Legs)

  // Not when he sits in one of that type already.
  static bool JijiaCanCallStatus(const PlayerControllerManager& fighter, JiJiaType type);
  static bool JiJiaCall(PlayerControllerManager& fighter, JiJiaType type);  // instead of the one that he has
  static bool JiJiaLeave(PlayerControllerManager& fighter);  // it bursts behind him; false when he has none

  void JijiaBone_XuanZhuang(Vec3 target);  // the barrels turn there
  void JijiaBone_XuanZhuangReset();        // and back
  double turnedAt = -1e9;                  // the last time that they were turned
  float GetAttackAngleY() const;           // how steep they stand, as records tell it: degrees up, and 100
  void OnCreated() override;
  void OnFrame() override;

 private:
  void Carry(bool on);
  void JiJiaDestroy();
  Vec3 xuanZhuangReset1{0}, xuanZhuangReset2{0};  // the barrels at rest, degrees
  float stride = 0;
};
