// The player's own team for matchmaking.
#pragma once

#include <string>
#include <vector>

#include "data/Outfit.h"

class Json;

enum class TeamMatchType : int { Solo = 1, More = 2 };

struct TeamItemData : WornParts {
  int Gid = 0, Loc = 0;
  bool Ready = false;
  RoleBaseInfo baseinfo;
  int TitleID = 0;
  std::string equip, info;
  void SetInfo(std::string text);
  void SetEquip(std::string text);
};

class TeamInfo {
 public:
  TeamMatchType ttp{};
  int Tid = 0;       // below 1: no team; -1 the local one of a tutorial
  int State = 0;     // 5 while matching
  int mstate = 0;    // 1 or more: matching can't be stopped any more
  int Toid = 0;      // the owner's role id
  int teammode = 0;  // FightStyle
  std::string teamname = "备战房间";
  int map = 0;
  std::string isPw;  // the password, empty for none
  std::vector<TeamItemData> UserList;

  void RefresData(const Json& data);
  void Clean();
  bool IsRoomOwner() const;
  bool IsDaLuanDouMode() const;
  int Places() const { return ttp == TeamMatchType::Solo ? 1 : IsDaLuanDouMode() ? 3 : 4; }  // for members
  TeamItemData* Find(int gid);

 private:
  void Update(const Json& entry, int tp);
  static void Say(const std::string& notice);
};
