#include "lobby/InteractionLogic.h"

#include "data/Item.h"
#include "engine/base/json.h"
#include "lobby/walk/MatchRoomPlayer.h"

// "12001:5,9": a gesture, and the roles that make it.
void InteractionLogic::DoInteraction(const Json& push) {
  const std::string text = push["mg"].String();
  const auto parts = Split(text, Colons);
  const Item* const gesture = Item::GetItemByID(ToInt(parts[0]));
  if (!gesture || parts.size() < 2) return;
  std::vector<int> players;
  for (const std::string_view id : Split(parts[1], Commas))
    if (const auto role = ParseInt(id)) players.push_back(static_cast<int>(*role));
  if (gesture->Subtype2 == static_cast<int>(TbItemSubType2::多人交互))
    MatchRoomPlayer::DoDoubleJH(*gesture, players);
  else
    MatchRoomPlayer::DoSingleJH(*gesture, players);
}
