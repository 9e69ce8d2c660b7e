/*
 * Opens the two room lists and carries a choice of style and map over to the room. The choice lies
 * in the statics gFightStyle and gMapId: Show clears it, ShowByType and the brawl list fill it,
 * and AddChoice, added to ServerAPI::ChosenForRoom, moves it into a request and clears it. The
 * brawl list keeps its style in a static of its own as well, since the shared one is used up by
 * each request.
 */
#include "lobby/FightGameList.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/CmdRoom.h"
#include "data/FightRules.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "lobby/RoomScreens.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/Screens.h"

static const Screens::Is rooms("FightGameList", [](int) { FightGameList::Show(false); });
static const Screens::Is brawls("LuanDouGameList", [](int) { LuanDouGameList::Show(); });
// A grid above 0 counts as having a room, and its window opens at once. Otherwise the style is set
// before the room is asked for, so that AddChoice finds it, and the window waits for a good reply.
static const Screens::Is ugc("UGCRoomInfoUI", [](int) {
  if (GameCache::RoomInfo->grid > 0) return UGCRoomInfoUI::Show();
  FightGameList::gFightStyle = FightStyle::自制地图占地;
  ServerAPI::CreateGameRoom({*LiveForEver::Instance, [](const Reply& reply) {
                               if (reply) UGCRoomInfoUI::Show();
                             }});
});

static void AddChoice(Json& request) {
  const FightStyle chosen = FightGameList::gFightStyle;
  // The default style stands for the one the room already has: it isn't sent, but the map is still
  // looked up under it.
  const FightStyle style = chosen == FightStyle::默认 ? GameCache::RoomInfo->MFightStyle() : chosen;
  if (chosen != FightStyle::默认) request.Set("model", static_cast<int>(chosen));
  // gMapId holds a MapSID, which is matched together with the style; what goes into the request is
  // the ID of the row found. Without a match no map is set.
  if (FightGameList::gMapId != 0)
    for (const GameMap& map : GameCache::Map)
      if (map.Type == static_cast<int>(style) && map.MapSID == FightGameList::gMapId) request.Set("map", map.ID);
  // They are for this room, whatever the server thinks of them.
  FightGameList::gFightStyle = FightStyle::默认;
  FightGameList::gMapId = 0;
}

// A scope that lasts as long as the program, so the hook stays. It stands above the line that uses
// it because statics in one file are built in order.
static const Scope always;
static const bool adds = (ServerAPI::ChosenForRoom.Add(always, AddChoice), true);

void FightGameList::Show(bool isInGuider) {
  gFightStyle = FightStyle::默认;
  gMapId = 0;
  OpenAs(ComponentTypeOf<FightGameList>(), isInGuider);
}

void FightGameList::ShowByType(FightStyle vFightStyle, int vMapId) {
  gFightStyle = vFightStyle;
  gMapId = vMapId;
  OpenAs(ComponentTypeOf<FightGameList>());
}

void FightGameList::OnCreated() {
  GameRoomList::OnCreated();
  FInstance = this;
}

void FightGameList::OnStarted() {
  GameRoomList::OnStarted();
  // Set last, so whoever sees it true finds the start of the base class done.
  isInited = true;
}

void FightGameList::RoomInfoUIShow() { RoomInfoUI::Show(); }

void LuanDouGameList::Show(FightStyle style) {
  chosen = style;
  OpenAs(ComponentTypeOf<LuanDouGameList>());
}

void LuanDouGameList::Preset() {
  // FightGameList uses the same statics and AddChoice empties them, so the brawl's style is put
  // back before every create and quick join.
  FightGameList::gFightStyle = chosen;
  FightGameList::gMapId = 0;
}

void LuanDouGameList::Create(OnReply reply) {
  Preset();
  GameRoomList::Create(std::move(reply));
}

// Without a room that waits he gets one of his own.
void LuanDouGameList::FastJoin(OnReply reply) {
  Preset();
  GameRoomList::FastJoin(std::move(reply));
}

bool LuanDouGameList::Lists(const Room& room) const { return FightRules::Of(room.style).brawl; }

void LuanDouGameList::RoomInfoUIShow() { LuanDouRoomInfoUI::Show(); }
void LuanDouGameList::ShowFound() { RoomInfoUI::Show(); }

// In the tutorial InitBindClick binds nothing, which leaves the button to this handler. The
// callback runs first, then the join.
void FightGameList::BinkGuiderClick(std::function<void()> clickBtnCallback) {
  View->FastJoinBtn->BindClick(
      [this, clickBtnCallback = std::move(clickBtnCallback)] {
        if (clickBtnCallback) clickBtnCallback();
        GuiderFastJoin();
      },
      false);
}

Ref<SceneObject> FightGameList::GetFastJoinTransform() const { return View->FastJoinBtn->Object(); }

void FightGameList::GuiderFastJoin() {
  constexpr int AnyRoom = 0;
  AudioManager::PlayAudio(AudioName::快速加入);
  // Further taps are dropped until a reply, good or bad, clears the flag.
  if (isFastJoin) return;
  isFastJoin = true;
  Debuger::Log("引导快速加入");
  ServerAPI::JoinGameRoom(AnyRoom, {*this, [this](const Reply& reply) {
                                      isFastJoin = false;
                                      if (reply) RoomInfoUI::Show();
                                    }});
}
