/*
 * Takes what the servers say of the player and puts it where the rest of the client reads it.
 * Begin builds a new Role from the login reply, Refresh brings the present one up to date, and
 * both leave the shared remainder to TakeWorld. Friends come along with a refresh, but have to be
 * asked for after a login. Refresh calls its listeners at the end, when role, world and friends
 * are in place.
 */
#include "login/PlayerState.h"

#include <set>

#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/Take.h"
#include "net/ServerAPI.h"
#include "net/SyncTime.h"

namespace {

void TakeFriends(const Json& state, std::string_view key) {
  std::vector<RoleFriend> friends;
  for (const Json& entry : ListUnder(state, key)) friends.push_back(RoleFriend::FromJson(entry));
  GameCache::GameUserInfo->RoleFriends = friends;
  for (const RoleFriend& person : friends) GameDelegateMgr::CallFriendChange(person);
}

// What isn't his own: the clock, running events, the modes of the day.
void TakeWorld(const Json& state) {
  SyncTime::Now().Hear(state["servertime"].Long());
  GameCache::newMailNum = state["newMail"].Int();
  DataChaneg::DoDataChaneg(state);
  // Emptied before Take is asked, so none of the earlier modes stays when it returns false. "3,,5"
  // gives 3 and 5.
  GameCache::RoomMode.clear();
  if (Take(state, "daymodel", GameCache::daymodel))
    for (const std::string_view mode : Split(GameCache::daymodel, ","))
      if (!mode.empty()) GameCache::RoomMode.push_back(ToInt(mode));
  constexpr int OrdinaryWeapon = 10101;
  GameCache::dayweapon = state["dayweapon"].Int(OrdinaryWeapon);
}

const SocketLogic::OnPush everything(56, PlayerState::Refresh);

}  // namespace

void PlayerState::Begin(const Json& login) {
  constexpr int Belongings = 6;
  GameCache::GameUserInfo = Role::FromLogin(login);
  // These pushes came before there was a role to take them, so the role has to be set first. The
  // exchange empties the list before the first of them is processed.
  for (const Json& push : std::exchange(SocketLogic::Instance->toldEarly, {}))
    SocketLogic::Instance->ProcessResponse(Belongings, push);
  TakeWorld(login);
  SyncTime::Now().syncTime();
  ServerAPI::FriendOPGetFriendList([](const Reply& reply) {
    // The role is looked for again, as it may be gone by the time the reply comes.
    if (reply && GameCache::GameUserInfo) TakeFriends(reply.json, "list");
  });
}

void PlayerState::Refresh(const Json& state) {
  // Without a role, or with another player's id, nothing is touched.
  if (!GameCache::GameUserInfo || GameCache::GameUserInfo->roleId != state["roleId"].Int()) return;
  Role& role = *GameCache::GameUserInfo;
  // Noted before and after the update: with events 1 and 2 before and 2 and 3 after, the listeners
  // of 1, 2 and 3 are called, each once.
  std::set<int> events;  // those that are over, too
  const auto note = [&] {
    for (const auto& [id, event] : role.CommonActivityDataList) events.insert(id);
  };
  note();
  role.Refresh(state);
  note();
  TakeWorld(state);
  TakeFriends(state, "friends");
  using News = GameDelegateMgr;
  News::CallRoleInfoChange();
  News::CallVoiceChange();
  News::CallEquipChange();
  News::CallBingoChange(state["info"]);
  News::CallCurrencyChange();
  News::CallAchieveChange();
  News::CallDayTaskChange(state["daytask"]);
  News::CallTrinketChange();
  News::CallConfigChange();
  News::CallDayConfigChange();
  News::CallActivityChange();
  News::CallLevelTaskChange();
  News::CallTeamInfoChange();  // its modes are those of the day
  for (const int id : events) News::CallCommonActivityChange(id);
}
