/*
 * Opens the fight's screen for an onlooker: after the common start it hides what belongs to a
 * player and orders the heads by seat.
 */
#include "fight/hud/WatchFightUI.h"

#include <algorithm>

#include "data/GameCache.h"
#include "data/RoomInfo.h"

void WatchFightUI::Show() { OpenAs<WatchFightUI>(); }

void WatchFightUI::OnStarted() {
  FightingUI::OnStarted();
  OnInitWithWatchStyle();
  for (const char* const own : {"MiniMap/FlyEmpty", "FightVoiceChatOp", "YoumeTalk"}) (*Window())[own]->Hide();
  (*Window())["Look"]->Show();
  CloseUp();
}

// From the highest seat of a side down.
int WatchFightUI::PlaceOfHead(const RoomUserInfo& seat) const {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.IsDaLuanDouMode()) return seat.Loc();
  // The seats of one side are all odd or all even. With 1, 3 and 5 taken, seat 5 gets place 1 and
  // seat 3 place 3.
  const int side = seat.Loc() % 2;
  const auto above = std::ranges::count_if(room.FightRoomUserList, [&](const RoomInfo::Seat& other) {
    return other->Loc() % 2 == side && other->Loc() > seat.Loc();
  });
  return 2 * static_cast<int>(above) + 2 - side;
}
