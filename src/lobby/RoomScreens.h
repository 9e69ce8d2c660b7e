// Screens of other kinds of rooms: RoomInfoUI, each with a row of its own.
#pragma once

#include "lobby/RoomInfoUI.h"
#include "lobby/marry/FightLDMarryRoomUI.h"

template <RoomInfoUIType Type>
struct RoomInfoUIOf {
  static void Show(std::function<void()> LoadedCallBack = {}) { RoomInfoUI::Show(std::move(LoadedCallBack), Type); }
};
using LuanDouRoomInfoUI = RoomInfoUIOf<RoomInfoUIType::大乱斗>;
using GuildTeamUI = RoomInfoUIOf<RoomInfoUIType::战队>;
using UGCRoomInfoUI = RoomInfoUIOf<RoomInfoUIType::UGC多人对战赛>;
