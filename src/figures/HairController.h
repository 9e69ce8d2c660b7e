// On what somebody wears on his head: colours it, and passes on to its own animator, which soft things have, what the
// body does.
#pragma once

#include "engine/base/names.h"
#include "figures/AnimatorBase.h"

// The set of moves that its animator gets.
ENUM(HairAnimatorController, 无 = 0, Equip_head004 = 1, HairBoy_3 = 2, HairBoy_4 = 3, OC_BlackSergeantCap = 4,
     Equip_Dbz_boy = 5, HairBoy_5 = 7)
// Where its wearer is: in the lobby, in a fight with a weapon of some family, or about to begin one.
ENUM(HairAnimationType, 主城 = 1, 同机枪 = 2, 刷子 = 3, 狙击枪 = 4, 加特林 = 5, 榴弹炮 = 6, 笔刷 = 7, 备战房间 = 100)

class HairController : public AnimatorBase {
 public:
  HairAnimatorController hairAnimatorController = HairAnimatorController::无;
  bool IsNeedHideHead = false;  // the head doesn't show below it
  FIELDS_AFTER(AnimatorBase, hairAnimatorController, IsNeedHideHead, MHAType, MatchRoomWalk, mSpeed)
  void OnCreated() override;
  void OnEnabled() override;

  void SetSkinColor(const Colour& colour);  // of what it shows of a face
  void SetHairColor(const Colour& colour);  // of what shows the team's ink
  void ShowHideSkins(bool show);

  void SetMHAType(HairAnimationType type);
  void SetAnimationType(HairAnimationType aType);
  void SetArmType(int aType);  // 1 to 7 for the families of weapons

  void SetRun(Vec2 speed);           // sideways, ahead
  void SetMatchRoomWalk(float way);  // 1 while he walks in a hall
  void SetWalk(bool walk);
  void SetJump();
  void SetJumpSky();
  void SetJumpDown();

  void SetBrushMove(bool move);
  void SetGunFire(bool fire);
  void SetBiShuaFire(bool fire);
  void SetJTLFire(bool fire);
  void SetJJQXL();
  void SetJJQFire();
  void SetLDPFire();
  void SetFenghou();
  void SetHuojiang();
  void SetThrow();

  // Poses; `armsType` is an item's Subtype2.
  void SetWin();
  void SetLose();
  void SetDZHArmsType(int armsType);
  void setZJSPos(int armsType, int pos);  // 1 to 4: the places of a team before a rank battle

 private:
  void Paint(std::string_view part, const Colour& colour) const;
  HairAnimationType MHAType{};
  Vec2 mSpeed{0};
  float MatchRoomWalk = 0;
};
