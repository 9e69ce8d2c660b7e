// Who is out looks on while his mates fight.
#pragma once

#include "data/RoomInfo.h"
#include "ui/UILogic.h"

class Image;
class MapView;
class DTSPlayInfoItem;
class Text;

class DTSWatchFightUIMono : public UIMonoBase {
 public:
  Ref<Text> SurplusNum, KillNum, UserInfo_LookName, BloodValue_Text;
  Ref<Image> BloodValue_Field;
  Ref<UIWrapper> BackBtn, UserInfo_ChangeBtn, UserInfo_List;
  Ref<MapView> MiniMap;
  Ref<SceneObject> TargetArea, CurrentArea;
  std::vector<Ref<SceneObject>> FightSigns;
  std::vector<Ref<DTSPlayInfoItem>> UserInfo_UserItem;
  FIELDS_AFTER(UIMonoBase, SurplusNum, KillNum, UserInfo_LookName, BloodValue_Text, BloodValue_Field, BackBtn,
               UserInfo_ChangeBtn, UserInfo_List, MiniMap, TargetArea, CurrentArea, FightSigns, UserInfo_UserItem)
};

class DTSWatchFightUI : public UISingletonMono<DTSWatchFightUI, DTSWatchFightUIMono> {
 public:
  static void Show(const RoomInfo::Seat& mate);
  static RoomInfo::Seat FindFighter();  // a mate who still stands
  void OnStarted() override;
  void OnFrame() override;

 private:
  void Look(const RoomInfo::Seat& mate);
  void UpAliveInfo();
  void UpdateBlood();        // and looks at another one, or leaves, when he is out
  void DTSReliveCallBack();  // he is back in the fight
  void CreateUserItem();     // one for each mate
  void Leave();
  RoomInfo::Seat watched;
  bool isLeaving = false;
  bool isOnce = true;  // he hasn't been led out yet: that happens once, then it's his choice
};
