// The same for brawls: everybody has a stand and a colour of his own, and may move to a free one.
#pragma once

#include "lobby/marry/FightMarryRoomUI.h"

class FightLDMarryRoomUIMono : public MarryRoomMono {
 public:
  // Seat 1 first
  std::vector<Ref<RoomInfoUserInfoMono>> NameInfoList;
  std::vector<Ref<SceneObject>> stands;
  std::vector<Ref<LuanDouChangeLoc>> LuanDouChangeLocs;
  FIELDS_AFTER(MarryRoomMono, NameInfoList, stands, LuanDouChangeLocs)
};

class FightLDMarryRoomUI : public FightMarryRoomUI {
 public:
  static void Show(std::function<void()> LoadedCallBack = {});
  void Change() override;

 protected:
  void CreatePlatform() override;
  void SetBgColor() override;
  void RoomUserShow() override;
  void UpdateInfo(SceneObject& playerObj, const RoomUserInfo& rInfo) override;
  Colour GetSelfColor(const RoomUserInfo& rInfo) const override;
  const std::vector<Ref<RoomInfoUserInfoMono>>& Plates() const override { return Mono().NameInfoList; }

 private:
  const FightLDMarryRoomUIMono& Mono() const { return static_cast<const FightLDMarryRoomUIMono&>(*View); }
};
