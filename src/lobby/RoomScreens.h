// Screens of other kinds of rooms: RoomInfoUI, each with a row of its own.
#pragma once

#include "lobby/RoomInfoUI.h"
#include "lobby/marry/FightLDMarryRoomUI.h"

struct LuanDouRoomInfoUI {
  static void Show(std::function<void()> LoadedCallBack = {});
};
struct GuildTeamUI {
  static void Show(std::function<void()> LoadedCallBack = {});
};
struct UGCRoomInfoUI {
  static void Show(std::function<void()> LoadedCallBack = {});
};
