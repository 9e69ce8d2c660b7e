// The buttons of the older lobby's window, in six rows. The square stands on it, or the bar alone.
#pragma once

#include "ui/UILogic.h"

class FightRightJoy;

class ZhuchengUIOld : public UIMonoBase {
 public:
  static inline Ref<ZhuchengUIOld> Instance;
  Ref<UIWrapper> mBack;
  Ref<::FightRightJoy> FightRightJoy;   // looks around
  Ref<SceneObject> LeftJoy1, LeftJoy2;  // both kinds of the stick
  Ref<SceneObject> Square;              // what only the square has
  // What holds a button, where that is more than the button
  Ref<UIWrapper> JJCImg, DTSImg;
  // Each leads where the template says, until a window binds it.
  Ref<UIWrapper> MailBtn, FriendBtn, SetBtn, BingoBtn, HDBtn, GradeActivityBtn, WeekLoginBtn, FuzionBtn, XNHDBtn,
      WuYiActivetyBtn, RankBtn, QDBtn, DailyHDBtn, VoiceBtn, ShopBtn, CJBtn, AchieveBtn, BagBtn, ZDBtn, RuneInfoBtn,
      ZjsBtn, JJCBtn, PVEBtn, XuanGBtn, RecastBtn, DTSBtn;
  Ref<SceneObject> ListBg;  // slides away to the left, and back
  Ref<UIWrapper> ListBtn, ListEjectBtn;
  FIELDS_AFTER(UIMonoBase, mBack, FightRightJoy, LeftJoy1, LeftJoy2, Square, JJCImg, DTSImg, MailBtn, FriendBtn, SetBtn,
               BingoBtn, HDBtn, GradeActivityBtn, WeekLoginBtn, FuzionBtn, XNHDBtn, WuYiActivetyBtn, RankBtn, QDBtn,
               DailyHDBtn, VoiceBtn, ShopBtn, CJBtn, AchieveBtn, BagBtn, ZDBtn, RuneInfoBtn, ZjsBtn, JJCBtn, PVEBtn,
               XuanGBtn, RecastBtn, DTSBtn, ListBg, ListBtn, ListEjectBtn)

  static void SetJJCEff();  // lights up the way into fights for as long as functions are new
  static void LeaveOrBackToRoom();
  static bool CheckLeaveRoomToGuide();  // something has opened that he hasn't been shown
  static void EneterDaBaChang();
  void OnCreated() override { Instance = this; }
  void OnStarted() override;
  void OnFrame() override { UpdateKey(); }

 private:
  static void UpdateKey();
  Ref<SceneObject> JJCEff;
};
