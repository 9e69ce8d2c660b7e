// The link to a fight server, and what is told over it. Each client speaks for the fighters that it runs.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/Cell.h"
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/scene/scenes.h"
#include "engine/store/store.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/IMode.h"
#include "fight/flow/LuanDouFuhuodian.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/link/FightFrames.h"
#include "fight/link/FightProtocol.h"
#include "fight/link/FightVoice.h"
#include "fight/link/NetComponent.h"
#include "fight/link/ServerEventListener.h"
#include "fight/link/SharedInk.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/QXFight.h"
#include "figures/EquipsController.h"
#include "net/FightLinkClient2.h"
#include "net/FightLinkKeys.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "net/ShowPing.h"
#include "net/SocketLogic.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/RefreshUI.h"

namespace {

// A change of scene takes all messages with it.
Routine TellInLobby(std::string message) {
  co_await Until([fight = Scenes::Current()] { return Scenes::Current() != fight && !Loading::Instance; });
  Msg::ShowMsgErr(message);
}

// There the server decides what the mode is about, and no client does.
bool PushesTowers() { return GameCache::RoomInfo->MFightStyle() == FightStyle::推塔; }

// What one does to towers and cannon.
void Tell(const PlayerInfo& by, const IMode::Deed& deed, FightFrames& frames) {
  enum Step { Board, Aim, Fire };
  const auto target = static_cast<uint8_t>(deed.size() > 2 ? deed[2] : 0);
  const auto wish = std::make_shared<GameObject>();
  wish->Put("loc", static_cast<uint8_t>(by.ORoomUserInfo->Loc()));
  if (deed[0] == IMode::HitsMonster) {
    const Ref<MonsterCtrl> tower = MonstersManager::Find(GameCache::MinMonsterID + deed[1]);
    if (tower) frames.SaveHitInfoInCache(*by.pcm, tower->Position(), static_cast<float>(-deed[2]) / 10);
  } else if (deed[0] == IMode::UsesCannon) {
    if (deed[1] == Board) wish->Put("isSit", true);
    if (deed[1] == Aim) wish->Put("turnToMonsterLoc", target);
    if (deed[1] == Fire) wish->Put("attackToMonsterLoc", target);
    FightLinkUtil::SendFightMessage2("TowerCannonData", wish);
  }
}

bool IsTimeOver() { return FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver(); }

bool HasEnded() { return Fight::Now()->state == GameStaue::结束 || IsTimeOver(); }

// "1001,3;-5,2": a number for each fighter. Those that can't be read are left out.
void ForEach(const std::string& text, const std::function<void(PlayerControllerManager&, int)>& take) {
  for (const std::string_view entry : Split(text, Semicolons)) {
    const auto parts = Split(entry, Commas);
    const std::optional<int64_t> id = ParseInt(parts[0]), value = parts.size() > 1 ? ParseInt(parts[1]) : std::nullopt;
    const Ref<PlayerControllerManager> fighter = id ? GameCache::GetPlayerPCM(static_cast<int>(*id)) : nullptr;
    if (fighter && value) take(*fighter, static_cast<int>(*value));
  }
}

// What happened while this client was away.
void Restore(const FightNews& news) {
  using Fighter = PlayerControllerManager;
  ForEach(news.die.value_or(""), [](Fighter& fighter, int count) { fighter.PlayerInfo->PDie = count; });
  ForEach(news.kill.value_or(""), [](Fighter& fighter, int count) { fighter.PlayerInfo->PKill = count; });
  ForEach(news.weaponId.value_or(""), [](Fighter& fighter, int weapon) {
    if (fighter.EquipController->EquipID != weapon) fighter.SJWQChangeWeapon(weapon);
  });
  if (news.relivePoint) GameCache::MainPlayer()->rpcPlayerManager->FuhodianLoc = *news.relivePoint;
}

bool FellMeanwhile() {
  const PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
  return own.PDie > own.DisconnectPDie;
}

// Who fell while he was away, and is back by now, begins where he would have.
void ComeBack() {
  const PlayerControllerManager& own = *GameCache::MainPlayer();
  if (FellMeanwhile() && !own.PlayerInfo->Hp->IsDie()) own.life->StartOnPad();
}

// The server can't be reached: the player sees it and waits, and others run his robots.
class Lost {
 public:
  Lost() {
    constexpr int Nobody = -1;
    for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
      if (seat->IsRobotController) seat->SetController(Nobody);
      if (seat->PlayerInfo) seat->PlayerInfo->SetDisconnectPDie();
    }
    Hold(true);
  }
  ~Lost() {
    if (!IsTimeOver()) Hold(false);
  }
  Lost(const Lost&) = delete;

 private:
  static void Hold(bool on) {
    const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
    if (!own || !own->PlayerInfo->IsMain() || !DoPathManager::Instance || !ScenesManager::IsGameRun()) return;
    if (!own->life->IsOut()) DoPathManager::Instance->SetActivityButton(*own, !on);
  }
  const RefreshUI::Hold waits{RefreshUI::For::Fight};
};

// Another run of this client was in this fight: "12.5,0,-3".
void StandWhereHeWas(const FightNews& news) {
  const std::string text = news.xyz.value_or("");
  const auto parts = Split(text, Commas);
  Vec3 place{0};
  for (int i = 0; i < 3; ++i) {
    const auto number =
        static_cast<size_t>(i) < parts.size() ? ParseFloat(parts[static_cast<size_t>(i)]) : std::nullopt;
    if (!number) return;
    place[i] = static_cast<float>(*number);
  }
  GameCache::MainPlayer()->mCharactrerController->Teleport(place);
}

}  // namespace

void Referee::GiveUp(const std::string& why) {
  GameCache::LeaveFight();
  StartRoutine(*LiveForEver::Instance, TellInLobby(why.empty() ? "连接服务器失败" : why));
}

ServerReferee::ServerReferee(std::string server)
    : server(std::move(server)),
      frames(std::make_unique<FightFrames>()),
      messages(std::make_unique<NetComponent>()),
      voice(std::make_unique<FightVoice>()) {}
ServerReferee::~ServerReferee() = default;

// Joining

Routine ServerReferee::Join() {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (!room.isWatchBattleStyle) {
    co_await WaitForOthers();
    if (room.state != RoomStatus::战斗) co_return co_await WaitForEnd();
    PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
    const std::string deaths = Format("{}pDie", own.UserId);
    room.IsRejoinFight ? void(own.DisconnectPDie = Store::GetInt(deaths)) : Store::Set(deaths, 0);
  }
  // Who looks on gets all the ink so far, as somebody who comes back does.
  co_await GoIn(room.IsRejoinFight || room.isWatchBattleStyle);
}

Routine ServerReferee::GoIn(bool comesBack) {
  StartRoutine(*this, StayJoined(comesBack));
  co_await Until([this] { return wasIn || HasEnded(); });
}

// Everybody begins at the same time. The link may be lost meanwhile, and with it that this client is ready.
Routine ServerReferee::WaitForOthers() {
  constexpr double Patience = 60, Pause = 1, LongestWait = 35;  // seconds
  const auto begins = [] { return GameCache::RoomInfo->state == RoomStatus::战斗; };
  for (double end = Time::Now() + Patience; !begins() && Time::Now() < end;) {
    const auto told = std::make_shared<std::optional<Outcome>>();
    ServerAPI::RoomCmdOpr(CmdRoom::LoadCompleted, {}, {*this, [told](const Reply& reply) {
                                                         if (!reply)
                                                           Debuger::Log("LoadCompleted:{}", reply.json.Text());
                                                         *told = reply.outcome;
                                                       }});
    co_await Until([told] { return told->has_value(); });
    if (**told == Outcome::Refused) co_return;
    const bool known = **told == Outcome::Done;
    if (known) end = Time::Now() + Patience;
    const double next = Time::Now() + (known ? LongestWait : Pause);
    co_await Until([begins, next] { return begins() || Time::Now() > next; });
  }
}

// The fight is over, or out of reach: what is left is its result.
Routine ServerReferee::WaitForEnd() {
  DoPathManager::Instance->AskForResult(0);
  co_await Until(HasEnded);
}

// One try: a new link, and a place in the fight.
Routine ServerReferee::TryToJoin(bool comesBack, GameObject::Ptr& answer) {
  answer = nullptr;
  IsJoinFightServer = false;
  link = std::make_unique<FightLinkClient2>(server);
  co_await Until([this] { return link->IsOpen() || link->IsClosed() || IsGone(); });
  if (!link->IsOpen()) co_return;
  link->told.Add(*link, [this](const std::string& command, const GameObject::Ptr& message) {
    OnExtensionCallBack(command, message);
  });
  const auto told = std::make_shared<std::optional<GameObject::Ptr>>();
  FightLinkUtil::Send2("JoinServer", "JoinServer", JoinRequest(comesBack),
                       [told](const GameObject::Ptr& data) { *told = data; });
  co_await Until([this, told] { return told->has_value() || IsGone(); });
  answer = told->value_or(nullptr);
  // It lets him in and doesn't want him: the fight has ended there.
  forgotten |= told->has_value() && !answer && !link->IsClosed();
}

// Through losses, until the fight ends. Who was in it comes back as long as its clock runs.
Routine ServerReferee::StayJoined(bool comesBack) {
  constexpr double ForFirst = 12, ForBack = 30, Pause = 3, OnItsWay = 2;  // seconds
  const double patience = Time::Now() + (comesBack ? ForBack : ForFirst);
  std::optional<Lost> lost;
  while (!IsGone() && (wasIn || Time::Now() < patience)) {
    const double next = Time::Real() + Pause;
    GameObject::Ptr answer;
    if (wasIn) Debuger::Log("尝试重新连接战斗服 Time:{}", Time::Now());
    co_await TryToJoin(comesBack, answer);
    forgotten |= link->IsRefused();
    if (answer) {
      const double since = Time::Real();
      const bool anew = !std::exchange(wasIn, true);
      IsJoinFightServer = true;
      Welcome(*answer, comesBack, anew);
      if (!anew) co_await Until([this, since] { return link->IsClosed() || frames->HeardAt() > since; });
      lost.reset();
      if (!anew) ComeBack();
      comesBack = true;
      const auto isLost = [this, since] { return link->IsClosed() || IsSilent(since) || forgotten; };
      co_await Until(isLost);
      // Where somebody has won before the time was up, the link ends a little before the result is here.
      co_await Until([result = Time::Real() + OnItsWay] { return HasEnded() || Time::Real() > result; });
      if (!HasEnded() && !forgotten) {
        Debuger::LogWarning("与战斗服失去连接");
        lost.emplace();
      }
    }
    co_await Until([this, next] { return IsGone() || Time::Real() >= next; });
  }
  lost.reset();
  IsGone() ? EndHere() : GiveUp(link->Refusal());
}

// What happened before he came, or while he was away. `anew`: to this run of his client.
void ServerReferee::Welcome(const GameObject& answer, bool comesBack, bool anew) {
  Obtain(answer);
  if (comesBack) {
    const auto news = answer.As<FightNews>();
    if (news.clock) frames->GoOnFrom(*news.clock);
    Restore(news);
    wasHere |= !news.xyz.value_or("").empty();
    if (anew && !FellMeanwhile()) StandWhereHeWas(news);
    messages->Repeat(Time::Real());
  }
  SendSetFightRoomInfo();
}

bool ServerReferee::IsGone() const { return forgotten || HasEnded(); }

void ServerReferee::EndHere() {
  const RoomInfo& room = *GameCache::RoomInfo;
  const bool countedDown = IsTimeOver() && !room.Rules().brawl;  // and so ends by itself
  if (Fight::Now()->state != GameStaue::结束 && !countedDown) FightBaseUI::BInstance->FinishFight();
}

// What the server has to know of the map.
void ServerReferee::SendSetFightRoomInfo() {
  const RoomInfo& room = *GameCache::RoomInfo;
  const bool hasTowers = PushesTowers() && IMode::Instance;
  if (!room.IsRoomOwner() || (!room.IsDaLuanDouMode() && !hasTowers)) return;
  const auto told = std::make_shared<GameObject>();
  if (hasTowers) {
    told->Put("pos", IMode::Instance->getInitDataShortArray());
  } else {
    Debuger::Log("___复活点个数mlc:{}", LuanDouFuhuodian::Count());
    told->Put("mlc", LuanDouFuhuodian::Count());
  }
  FightLinkUtil::Send2("SetFightRoomInfo", "SetFightRoomInfo", told, [hasTowers](const GameObject::Ptr& answer) {
    if (hasTowers && answer) Debuger::Log("SMdata::::::::{}", answer->Keys().size());
  });
}

GameObject::Ptr ServerReferee::JoinRequest(bool rejoin) const {
  JoinServer request{.grid = GameCache::RoomInfo->grid, .gid = Role::OwnId(), .ms = ShowPing::AveragePing()};
  if (rejoin)
    request.reconnect = true, request.since = frames->ServerClock();
  else if (request.grid < 0)
    request.isGuild = true;
  return GameObject::Of(request);
}

// Packets may stop while the connection still seems to be there.
bool ServerReferee::IsSilent(double joinedAt) const {
  constexpr double LongestPause = 5;
  return frames->HeardAt() > 0 && Time::Real() - std::max(frames->HeardAt(), joinedAt) > LongestPause;
}

// The message that came fastest tells best: one waits while a frame takes long. Clocks drift apart a little.
void ServerReferee::Obtain(const GameObject& data) {
  constexpr double Drift = 1e-3;
  const auto news = data.As<FightNews>();
  if (news.ow) decider = *news.ow, knowing.clear();  // somebody may look on now
  if (news.crt) {
    Debuger::Log("---FightTime---{}", *news.crt);
    const double end = Time::Real() + *news.crt;
    endsAt = endsAt > 0 ? std::min(endsAt + Drift, end) : end;
    endIsNews = true;
  }
  GameCache::ExtractRoomUserInfoList(data);
}

// What servers pass on, or tell by themselves, comes under any of three commands.
void ServerReferee::DataForward(const GameObject& message) {
  const GameObject::Ptr news = message.GetObject("dt");
  if (news->Has("cnt1") || news->Has("iswin")) EndHere();
  if (const std::string& other = news->GetText("server"); news->GetText("info").starts_with("start") && other != server)
    MoveTo(other);
  NetComponent::ReciveMessage(message);
  if (message.Has(PushesTowers() ? "TowerDataForward" : "ar")) frames->Take(message);
}

// The fight goes on there.
void ServerReferee::MoveTo(const std::string& other) {
  if (other.empty()) return;
  server = other;
  link->Close();
}

void ServerReferee::OnExtensionCallBack(const std::string& command, const GameObject::Ptr& message) {
  if (command == Command::DataForwardFreqCMD || command == Command::DataForwardCMD ||
      command == Command::TowerDataForwardCmd)
    return DataForward(*message);
  if (command == "v") return voice->Hear(message->As<VoiceNews>());
  if (command == "TowerCannonData" && IMode::Instance && IMode::Instance->hasBegun)
    return IMode::Instance->ProcessTowerCannonData(*message);
  if (command == "SendMessage") return ServerEventListener::ProcessSendMessage(*message->GetObject("dt"));
  if (command == "ObtainSomething") return Obtain(*message->GetObject("dt"));
  Debuger::Log("战斗服:{}", command);
}

// The running fight

// All clients have the server's clock: who came late, too, and machines that draw few frames. Who looks on may be there
// before the fighters.
void ServerReferee::KeepTime() {
  const uint32_t now = frames->ServerTime();
  Fight& fight = *Fight::Now();
  if (now == 0 && GameCache::RoomInfo->isWatchBattleStyle) fight.ServerMSGClockTime = 0;
  if (now == 0) return;
  fight.ServerMSGClockTime = static_cast<float>(now) / 1000;
  if (std::exchange(endIsNews, false)) fight.SetLeft(static_cast<float>(endsAt - Time::Real()));
}

// Everybody has just moved: the time that is told is that of their places.
void ServerReferee::EachFrame() {
  Referee::EachFrame();
  KeepTime();
  if (!IsJoinFightServer || !link->IsOpen() || GameCache::RoomInfo->isWatchBattleStyle) return;
  TellMode();
  voice->EachFrame();
  messages->Send();
  if (!IsTimeOver()) frames->SendPlayerAndRobotData();
}

// Who has come, or come back, doesn't know how it stands.
void ServerReferee::TellMode() {
  const Ref<IMode> mode = IMode::Instance;
  const bool tells = mode && mode->hasBegun && DecidesMode();
  std::set<int> here;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList)
    if (tells && !seat->isRobot && seat->pcm && seat->pcm->IsOnline) here.insert(seat->gid);
  if (!std::ranges::includes(std::exchange(knowing, here), here)) mode->TellAll();
}

void ServerReferee::Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) {
  if (by.PlayerInfo->RunsHere()) frames->SaveHitInfoInCache(by, victim, blow, HarmOf(by, blow));
}

void ServerReferee::Heal(PlayerControllerManager& fighter, float change) {
  if (fighter.PlayerInfo->RunsHere()) frames->Change(fighter, 0, change);
}

// The server sees from what he does that he is in the water, or before a train.
void ServerReferee::Fall(PlayerControllerManager&, int, int) {}

void ServerReferee::Bite(PlayerControllerManager& fighter, int monster, int weapon, float harm) {
  if (!fighter.PlayerInfo->RunsHere()) return;
  if (PushesTowers())
    frames->AddHitInfo(QXFight::SeatOfTower(monster), fighter);
  else
    frames->Change(fighter, weapon, -harm);
}

void ServerReferee::Tell(const PlayerInfo& sender, std::shared_ptr<BaseMessage> message) {
  const auto deed = std::dynamic_pointer_cast<DeedMessage>(message);
  if (deed && PushesTowers() && link) return ::Tell(sender, deed->numbers, *frames);
  messages->AddMessageInCacheList(sender.UserId, std::move(message));
}

bool ServerReferee::Paint(const InkSpot& spot, PlayerInfo& painter) {
  SharedInk::Paint(spot, painter, frames->ServerTime());
  return true;
}

// Others drive the robots meanwhile.
void ServerReferee::Away(bool away) { ServerAPI::ChangeRobotController(away); }

bool ServerReferee::Decides(int role) const {
  return !PushesTowers() && role == (decider ? decider : GameCache::RoomInfo->groid);
}

// How it ended, the server tells by itself, unless the link was lost then.
void ServerReferee::Finish() {
  constexpr double OnItsWay = 5;
  DoPathManager::Instance->AskForResult(OnItsWay);
}

// The last shots still land, and everybody sees their ink.
void ServerReferee::AfterEnd() {
  if (IsJoinFightServer && link->IsOpen() && !GameCache::RoomInfo->isWatchBattleStyle) messages->Send();
}

void ServerReferee::LeaveFightServer() {
  AfterEnd();
  FightLinkUtil::Send2("LeaveServer", "LeaveServer", std::make_shared<GameObject>(), {});
}

// Who looks on isn't expected, and stays.
void ServerReferee::Forgotten() { forgotten |= wasIn && !GameCache::RoomInfo->isWatchBattleStyle; }
