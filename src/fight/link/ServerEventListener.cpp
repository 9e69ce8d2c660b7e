/*
 * Acts on what servers tell about a fight and about the players in ZhuchengInfo.
 * ConnectToFightServer keeps the address and leads through EnterFight into the map, at once or
 * after the loading screen. ShowFightResult remembers how things stood before the fight and leaves
 * the rest to a routine that waits for the end of the fight to play out. Messages are rebuilt as
 * pushes for SocketLogic, and news of players is merged into the stored entries, with events for
 * what was told.
 */
#include "fight/link/ServerEventListener.h"
#include "events/NearGoals.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/ZhuchengUserInfo.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/net/game_object.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FinishUI.h"
#include "fight/settlement/FightResult12.h"
#include "net/SocketLogic.h"
#include "ui/AudioManager.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/RemindTiShiUI.h"

namespace {

// Chooses the way into the map by the room: a map name together with a style in the range of
// self-made maps comes first, then 大逃杀, but that only in the state right after matching.
// Everything else is looked up by mapId. The range goes by the order of the FightStyle values, so
// a style inserted between its ends is taken for a self-made map too.
void EnterMap() {
  constexpr int FightBegins = 60005;
  AudioManager::PlayAudio(FightBegins);
  const RoomInfo& room = *GameCache::RoomInfo;
  if (!room.ugcMapName.empty() && room.MFightStyle() >= FightStyle::自制地图占地 &&
      room.MFightStyle() <= FightStyle::自制地图单人关卡)
    return MapAction::FetchUGC();
  if (room.MFightStyle() == FightStyle::大逃杀 && room.state == RoomStatus::匹配成功进入房间)
    return MapAction::EnterDaTaoSha();
  MapAction::EnterMap(GameCache::Map.Find(room.mapId));
}

// The room is read after the wait, so a change made to it meanwhile counts.
Routine WaitLoading() {
  while (Loading::Instance) co_await FixedStep();
  EnterMap();
}

}  // namespace

void ServerEventListener::EnterFight() {
  RoomInfo& room = *GameCache::RoomInfo;
  room.SetAlivePlayerCount(0);
  room.lastFightStyle = room.MFightStyle();
  if (Loading::Instance)
    StartRoutine(*LiveForEver::Instance, WaitLoading());
  else
    EnterMap();
}

// Opens no connection itself. The log line changes nothing in the course: with or without a fight
// server the fight is entered, unless the room has no users yet; then just the address is kept.
void ServerEventListener::ConnectToFightServer(const Json& start) {
  RoomInfo& room = *GameCache::RoomInfo;
  room.serverIpPort = start["serverIpPort"].String();
  if (room.IsNotConnectToFightServer()) Debuger::Log("-------》》》》是否全是机器人 , 不用连接战斗服");
  if (!room.RoomUserList.empty()) EnterFight();
}

void ServerEventListener::ShowFightResult(const Json& settlement) {
  if (RemindTiShiUI::Instance) RemindTiShiUI::Instance->Close();
  // While a result is already there, another settlement must not overwrite what was remembered
  // from before the fight.
  if (!FightResult12::Instance || !FightResult12::Instance->HasResult()) {
    FightResult12::Before = GameCache::GameUserInfo->lastRoleInfo;
    NearGoals::Remember();
  }
  StartRoutine(*LiveForEver::Instance, WaitFinishUI(settlement));
}

// Takes the settlement by value, because the routine goes on after its caller has returned, when a
// reference could dangle.
Routine ServerEventListener::WaitFinishUI(Json settlement) {
  co_await Until([] { return !FinishUI::Instance && !(FightBaseUI::BInstance && FightBaseUI::BInstance->IsEnding()); });
  // The wait also ends when the fight's UI is gone altogether; then there is nothing to show the
  // result on.
  if (!FightBaseUI::BInstance) co_return;
  FightBaseUI::BInstance->ShowResult(settlement);
  FightBaseUI::BInstance->FinishFight();
  // Leaving the fight ends this wait too, or it would go on forever if no FightResult12 appeared.
  // Hence the check of Instance after it.
  co_await Until([] { return FightResult12::Instance || MapAction::gGammeScenesStat != GammeScenesStat::战斗; });
  if (FightResult12::Instance) FightResult12::Instance->ShowResult(settlement);
}

// They go the way of those that the logic server pushes.
void ServerEventListener::ProcessSendMessage(const GameObject& message) {
  enum Kind { Nothing = 0, Announcement = 5, Silent = 6, Voice = 8 };
  constexpr int ChatPush = 24;
  // Shown whatever the kind is, even for messages that go no further.
  if (const std::string& notice = message.GetText("closeinfo"); !notice.empty()) Msg::ShowMsgErr(notice);
  const int kind = message.GetInt("rg");
  if (kind == Nothing || kind == Silent || !SocketLogic::Instance) return;
  // A voice message has its id under another key, and an announcement gets the number that
  // ChatType has for it; other kinds keep theirs.
  Json push = Json::Of({{"mg", message.GetText("msg")},
                        {"id", message.GetInt(kind == Voice ? "svid" : "id")},
                        {"nm", message.GetText("nm")},
                        {"tnm", message.GetText("tnm")},
                        {"tp", kind == Announcement ? static_cast<int>(ChatType::滚动公告) : kind}});
  if (kind == Voice) push.Set("voice", message.GetInt("voice"));
  // Copied only if present, so that the push doesn't claim a 0 that nobody sent.
  for (const char* const key : {"num", "interval", "type", "grid", "rtp", "vi", "vil"})
    if (message.Has(key)) push.Set(key, message.GetInt(key));
  for (const char* const key : {"endtime", "url"})
    if (message.Has(key)) push.Set(key, message.GetText(key));
  SocketLogic::Instance->ProcessResponse(ChatPush, push);
}

// Returns the stored entry itself, or null for news about somebody who isn't known: such news
// creates no entry.
const ZhuchengUserInfo* ServerEventListener::ZhuchengUserInfoFmt(const GameObject& user) {
  constexpr int News = 2;
  constexpr float Around = 6;  // metres
  const Vec3 entrance(7.46f, 0.211f, 13.4f);
  const std::pair<std::string_view, const Event<int>*> changes[] = {
      {"tire", &GameCache::OnTiresChange},        {"cloth", &GameCache::OnClothsChange},
      {"shoes", &GameCache::OnShoesChange},       {"pendant", &GameCache::OnPendantsChange},
      {"sitID", &GameCache::OnSitChange},         {"name", &GameCache::OnNameOrTittleChange},
      {"title", &GameCache::OnNameOrTittleChange}};
  auto& all = ZhuchengUserInfo::ZhuchengInfo;
  const int gid = user.GetInt("gid");
  // Has to be asked before all[gid], which inserts a missing entry.
  const bool isKnown = all.contains(gid);
  const bool isNews = user.GetInt("zc") == News;
  if (!isKnown && isNews) return nullptr;
  ZhuchengUserInfo& info = all[gid];
  if (user.Has("x")) {
    info.pos = {user.GetFloat("x"), user.GetFloat("y"), user.GetFloat("z")};
    if (Near(info.pos, Vec3(0))) info.pos = entrance;
    // sitID is still the one from before this message, since the fields are visited further down.
    // Whoever sits raises no change of place.
    if (info.sitID == 0) GameCache::OnCoordChange(gid);
  } else if (!isKnown) {
    // A new one without coordinates is put up to 6 metres from the entrance along x and along z,
    // at the same height. A known one just keeps his place.
    info.pos = entrance + Vec3(Random::Range(0.0f, Around), 0, Random::Range(0.0f, Around));
  }
  // Fields that the message lacks keep their value. Each value is stored before its event is
  // raised, so listeners find it in the entry, though fields visited later are still the old ones.
  // Events come even if the value is the same as before. Those for name and title need news, and
  // news with both raises their shared event twice.
  ZhuchengUserInfo::VisitFields(info, [&]<class Value>(std::string_view field, Value& value) {
    const Value* const told = user.Get<Value>(field);
    if (!told) return;
    value = *told;
    for (const auto& [name, change] : changes)
      if (name == field && (isNews || change != &GameCache::OnNameOrTittleChange)) change->Raise(gid);
  });
  return &info;
}
