#include "fight/settlement/FightResult3C.h"

#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/settlement/FightResultCj2.h"
#include "fight/settlement/FightResultExp2.h"
#include "fight/settlement/FightResultList2.h"
#include "fight/settlement/LdFightResultList.h"
#include "fight/settlement/RightFightResultExp2.h"

void FightResult3C::Show(const Json& settlement) {
  Open("fightresult3", [=](FightResult3C& window) { window._content = settlement; }, {.once = true});
}

void FightResult3C::OnStarted() {
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::训练关卡2) FightingUI::LookFromAbove(24);
  ShowFightResultCj();
}

// The settlement names no achievements: those are the lobby's news.
void FightResult3C::ShowFightResultCj() {
  FightResultCj2::Show({}, [this] { ShowFightResultExp(); });
}

void FightResult3C::ShowFightResultExp() {
  const auto next = [this] { ShowFightResultList(); };
  if (GameCache::RoomInfo->MFightStyle() != FightStyle::战阶) return FightResultExp2::Show(_content, next);
  RightFightResultExp2::Show([this, next] { FightResultExp2::Show(_content, next); });
}

void FightResult3C::ShowFightResultList() {
  if (FightRules::Of(GameCache::RoomInfo->lastFightStyle).brawl) return LdFightResultList::Show();
  // A new day has other fight styles: the lobby tells of them first.
  FightResultList2::Show(GameCache::daymodel == GameCache::olddaymodel ? ExitToRoom : nullptr);
}

// A team stays together; a room that the player made waits for him in the lobby.
void FightResult3C::ExitToRoom() {
  RoomInfo& room = *GameCache::RoomInfo;
  const bool isRank = room.MFightStyle() == FightStyle::战阶, isRoyale = room.MFightStyle() == FightStyle::大逃杀;
  const bool inTeam = GameCache::TeamInfos->Tid >= 1;
  if (room.MFightStyle() == FightStyle::随机武器)  // in the room everybody has his own one again
    for (const RoomInfo::Seat& seat : room.RoomUserList)
      seat->UserEquips = UserEquipeds::GetUserEquipeds(seat->UserEquips.Equipids);
  if (isRank || isRoyale || room.MRoomMatchType == RoomMatchType::匹配赛) {
    if (isRank) {
      room.isPVE = false;
      GameCache::isJoinRank = inTeam;
    }
    room.Clean();
    if (inTeam && isRank) return MapAction::EnterZhanJieScene();
    if (inTeam) return MapAction::EnterMatchScene();
    GameCache::TeamInfos->Clean();
  }
  MapAction::EnterMain(LoadingType::退出战斗);
}
