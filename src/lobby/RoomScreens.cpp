/*
 * Three short entrances to RoomInfoUI::Show, which hand the callback on and differ in the type of
 * room they ask for.
 */
#include "lobby/RoomScreens.h"

void LuanDouRoomInfoUI::Show(std::function<void()> LoadedCallBack) {
  RoomInfoUI::Show(std::move(LoadedCallBack), RoomInfoUIType::大乱斗);
}

void GuildTeamUI::Show(std::function<void()> LoadedCallBack) {
  RoomInfoUI::Show(std::move(LoadedCallBack), RoomInfoUIType::战队);
}

void UGCRoomInfoUI::Show(std::function<void()> LoadedCallBack) {
  RoomInfoUI::Show(std::move(LoadedCallBack), RoomInfoUIType::UGC多人对战赛);
}
