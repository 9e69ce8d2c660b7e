/*
 * Gives the match room its brawl form: the base class keeps the window, the countdown and the
 * drawing order, and calls the overrides here for stage, colours and places. A player's seat
 * number picks both his stand and his colour.
 */
#include "lobby/marry/FightLDMarryRoomUI.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<FightLDMarryRoomUIMono> view;

void FightLDMarryRoomUI::Show(std::function<void()> LoadedCallBack) {
  ShowAs(ComponentTypeOf<FightLDMarryRoomUI>(), "fightldmarryroomui", std::move(LoadedCallBack));
}

void FightLDMarryRoomUI::Change() {
  FightMarryRoomUI::Change();
  ShowFreeStands(Mono().LuanDouChangeLocs);
}

void FightLDMarryRoomUI::CreatePlatform() {
  RoomStage::CreatePlatform("LuandouRoomInfoPlatform", -1500, *View);
  PaintStands(Mono().stands);
  ShowStage();
}

void FightLDMarryRoomUI::SetBgColor() {
  const RoomInfo::Seat ruinfo = GameCache::RoomInfo->GetSelfInfo();
  if (ruinfo) RoomStage::SetBgColor(*View, GetSelfColor(*ruinfo), GetSelfColor(*ruinfo));
}

// A stand may be somebody else's soon.
void FightLDMarryRoomUI::RoomUserShow() {
  // The base method only adds and overwrites by role, so without this a player who left would
  // still hold a stand that another has taken.
  standing.clear();
  FightMarryRoomUI::RoomUserShow();
}

void FightLDMarryRoomUI::UpdateInfo(SceneObject& playerObj, const RoomUserInfo& rInfo) {
  // Seat 1 is stand 0; seat 0 would wrap to a huge number, and is logged instead of placed.
  const size_t stand = static_cast<size_t>(rInfo.Loc() - 1);
  if (stand < Mono().stands.size()) return StandOn(Mono().stands[stand], playerObj);
  Debuger::Log("---:{}", rInfo.Loc());
}

Colour FightLDMarryRoomUI::GetSelfColor(const RoomUserInfo& rInfo) const {
  return TeamColours::GetDLDQxColor(rInfo.Loc()).ToColor();
}
