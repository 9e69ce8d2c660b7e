// The squads of guilds that look for opponents.
#pragma once

#include "lobby/GameRoomList.h"

// Feeds the general room list with squads of guilds. The overrides say how an entry reads, which
// rows are closed and what each request sends; Show opens it, and OnFrame keeps two buttons in
// step with the player's own squad.
class GuildFightListUI : public GameRoomList {
 public:
  static void Show();
  void OnFrame() override;

 protected:
  Room Read(const Json& entry) const override;
  std::string StateText(const Room& room) const override;
  std::string PeopleText(const Room& room) const override;
  std::string Closed(const Room& room) const override;
  void Ask(const std::string& search, OnReply reply) override;
  void Join(int number, const std::optional<std::string>& password, OnReply reply) override;
  void Create(OnReply reply) override;
  void FastJoin(OnReply reply) override;
  Words Says() const override { return {"战队赛", "现在没有小队。创建一个，叫上战友！", false, "房间号不存在!"}; }
  void RoomInfoUIShow() override;
  void OnInputEndEdit(const std::string& text) override;
};
