// The list of custom rooms.
#pragma once

#include "lobby/GameRoomList.h"

class FightGameList : public GameRoomList {
 public:
  // What the player chose before there was a room; sent once the room is there.
  static inline FightStyle gFightStyle = FightStyle::默认;
  static inline int gMapId = 0;

  static inline Ref<FightGameList> FInstance;  // the newest one
  static void Show(bool isInGuider);
  static void ShowByType(FightStyle vFightStyle, int vMapId);  // for a room of that style on that map

  // For the tutorial: it leads the player's finger to the button for a quick start.
  bool isInited = false;
  void BinkGuiderClick(std::function<void()> clickBtnCallback);
  Ref<SceneObject> GetFastJoinTransform() const;
  void GuiderFastJoin();

  void OnCreated() override;
  void OnStarted() override;

 protected:
  void RoomInfoUIShow() override;
};

// The same rooms, for brawls: one that is made here is turned into one as soon as it is there.
class LuanDouGameList : public GameRoomList {
 public:
  LuanDouGameList() { mRoomType = RoomMatchType::大乱斗; }
  static void Show(FightStyle style = FightStyle::限时击败);

 protected:
  bool Lists(const Room& room) const override;
  void Create(OnReply reply) override;
  void FastJoin(OnReply reply) override;
  Words Says() const override { return {"大乱斗", "现在没有房间。创建一个，机器人会来陪你！"}; }
  void RoomInfoUIShow() override;
  void ShowFound() override;  // any room

 private:
  static void Preset();
  static inline FightStyle chosen = FightStyle::限时击败;
};
