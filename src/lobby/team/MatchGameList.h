// The teams that wait for more members. Nobody lists them for now: they are found by number, or by chance.
#pragma once

#include "lobby/GameRoomList.h"

class MatchGameList : public GameRoomList {
 public:
  static void Show(std::function<void()> callback = {});
  void OnStarted() override;

 protected:
  Room Read(const Json& entry) const override;
  std::string StateText(const Room& room) const override;
  std::string Closed(const Room& room) const override;
  void Ask(const std::string& search, OnReply reply) override;
  void Join(int number, const std::optional<std::string>& password, OnReply reply) override;
  void Create(OnReply reply) override;
  void FastJoin(OnReply reply) override;
  Words Says() const override { return {"队伍", "输入队伍的号码，或者快速加入一支队伍！"}; }
  void RoomInfoUIShow() override;
};
