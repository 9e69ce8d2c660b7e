// How a room comes to its fight: everybody gets ready, robots fill the seats, the owner starts. Who keeps the others
// waiting has to go.
#include "core/Debuger.h"
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "lobby/RoomInfoUI.h"
#include "lobby/marry/FightMarryRoomUI.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/NewGuiderUI.h"
#include "ui/RefreshUI.h"

namespace {

constexpr int CoolTimes = 20;  // seconds to get ready, and then to start
using Begin = RoomScreen::Begin;

bool IsFull() {
  const RoomInfo& room = *GameCache::RoomInfo;
  return static_cast<int>(room.RoomUserList.size()) == room.PersonLimit;
}

Json OfRoom() { return Json::Of({{"grid", GameCache::RoomInfo->grid}}); }

// The clock's number has its place in the gap.
const std::string Gap(8, ' ');
std::string GetReadyMessage() { return "请于" + Gap + "秒内点击准备按钮"; }
std::string StartMessage() {
  if (GameCache::RoomInfo->IsRoomOwner()) return "请于" + Gap + "秒内点击开始按钮";
  return Gap + "秒未开始游戏，房主将会被请出房间";
}

bool IsMatching() { return GameCache::RoomInfo->state == RoomStatus::匹配; }

}  // namespace

void RoomInfoUI::BindStart() {
  View->GameStartBtn->BindClick([this] { DoStart(); }, false);
  View->RobotAddBtn->BindClick([this] { AddRobot(); });
}

void RoomInfoUI::SetStartReadyCancelBtn() {
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  const bool squad = Kind().begins == Begin::Match;
  // In a squad everybody sees the start button, because its text also tells whether opponents are
  // being looked for. DoStart lets only the owner act on it.
  const bool owner = squad || GameCache::RoomInfo->IsRoomOwner(), ready = self && self->Ready;
  View->StartBtn->SetShow(owner);
  View->ReadyBtn->SetShow(!owner && !ready);
  View->CancleBtn->SetShow(!owner && ready);
  View->PenImg->SetShow(GameCache::RoomInfo->IsRoomOwner());
  (*View->StartBtn)["Text"]->SetText(!squad ? "开 始" : IsMatching() ? "匹配中" : "匹 配");
}

void RoomInfoUI::DoStart() {
  // A squad's owner looks for opponents, or stops that again.
  if (Kind().begins == Begin::Match) {
    constexpr int Stop = 0, Look = 10;
    // One button does both: while the room is matching it sends 0 to stop, otherwise 10 to look.
    // Other members' clicks end here without a message.
    if (GameCache::RoomInfo->IsRoomOwner())
      FightLinkUtil::Send("ReadyBeginGame",
                          Json::Of({{"tp", IsMatching() ? Stop : Look}, {"rt", static_cast<int>(Type())}}), {});
    return;
  }
  if (GameCache::RoomInfo->IsRoomOwner()) return RoomOwnerStart();
  AudioManager::PlayAudio(AudioName::点击);
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  if (!self) return;
  // The two ways count in opposite senses. By name goes the state he is in, otherwise the state he
  // wants: a player who is ready and takes it back sends 1 here and 0 below.
  if (Kind().asksByName)
    FightLinkUtil::Send("ReadyBeginGame", Json::Of({{"tp", self->Ready ? 1 : 0}}), {});  // how he was
  else
    ServerAPI::ReadyBeginGame(self->Ready ? 0 : 1);
}

void RoomInfoUI::RoomOwnerStart() {
  constexpr double Pause = 6;
  const RoomInfo& room = *GameCache::RoomInfo;
  // Each check returns the reason against starting, or an empty text when the fight may begin. The
  // brawl is asked about first, so its own rule holds in whatever kind of room it is played.
  const std::string refusal = room.IsDaLuanDouMode() ? room.DLDCanStart()
                              : IsUGC()              ? room.IsMarryCanStart()  // no robots fill its sides
                                                     : room.IsCanStart();
  if (!refusal.empty()) return Msg::ShowMsgErr(refusal);
  // A second start within six seconds is dropped, for instance a double click. Refused attempts
  // have returned before this and do not use up the pause.
  if (Time::Now() - lastDoStartTime < Pause) return Debuger::Log("已经点开始");
  lastDoStartTime = Time::Now();
  ShowMask();
  Kind().asksByName ? FightMarryRoomUI::DoStartGame() : ServerAPI::RoomCmdOpr(CmdRoom::StartFight);
}

void RoomInfoUI::SendForceStart() { ServerAPI::RoomCmdOpr(CmdRoom::AllLoadCompleted); }

// The clock

void RoomInfoUI::TimeCountDown() {
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  // Only a full room that its owner starts has a clock. It counts towards the start once all are
  // ready, and before that only for a player who is not; whoever waits for the others sees none.
  Counting wanted = Counting::Nothing;
  if (self && IsFull() && Kind().begins == Begin::Owner) {
    const bool isAllReady = GameCache::RoomInfo->IsMarryCanStart().empty();
    if (isAllReady)
      wanted = Counting::CountDownStart;
    else if (!self->Ready)
      wanted = Counting::CountDownReady;
  }
  // Set even if the count just goes on, because the text depends on who owns the room, and that
  // may change while the state stays the same.
  if (wanted != Counting::Nothing) ShowMessage(wanted == Counting::CountDownStart ? StartMessage() : GetReadyMessage());
  // Being called again in the same state must not give anybody a fresh 20 seconds.
  if (wanted == counting) return;
  counting = wanted;
  ResetCoolTime();
  if (wanted == Counting::Nothing) return;
  if (wanted == Counting::CountDownReady) Debuger::Log("CountDownReady");
  // These rooms show 20 at once. In the others the first number to appear is 19, one second later.
  if (IsUGC() || (wanted == Counting::CountDownReady && rInfoType == RoomInfoUIType::大乱斗))
    View->HeartBeat(_coolTimes);
  clock =
      Every(*this, 1, 1, [this, wanted] { wanted == Counting::CountDownStart ? CountDownStart() : CountDownReady(); });
}

void RoomInfoUI::ResetCoolTime() {
  _coolTimes = CoolTimes;
  clock.Stop();
  View->Time->Hide();
}

void RoomInfoUI::ShowMessage(const std::string& message) {
  const auto width = [this](std::string_view text) { return Text::Width(text, View->TimeText->size); };
  View->TimeText->Set(message);
  // The middle of the gap, measured from the middle of the text: with 60 before the gap, a gap of
  // 40 and 240 in all it is 60 + 20 - 120 = -40, left of the centre. The message has to contain
  // Gap, or the whole text would count as the part before it.
  const float gap = width(message.substr(0, message.find(Gap))) + width(Gap) / 2 - width(message) / 2;
  for (const Ref<UIWrapper>& number : {View->_originText, View->_shadowText})
    number->Object().SetLocalPosition({gap, 0, 0});
}

// True means that the caller has nothing to do: seconds are left, or loading has begun and the
// clock is stopped. False comes on the twentieth tick, after the clock has been stopped, so the
// caller acts once.
bool RoomInfoUI::CountDown() {
  if (Loading::Instance) return clock.Stop(), true;
  if (--_coolTimes > 0) return View->HeartBeat(_coolTimes), true;
  clock.Stop();
  View->Time->Hide();  // an owner among robots stays
  return false;
}

void RoomInfoUI::CountDownReady() {
  if (!CountDown()) Debuger::Log("倒计时0--------");
}

void RoomInfoUI::CountDownStart() {
  // Who is shown the way into his first room has time; a brawl begins by itself.
  const bool isGuided = NewGuiderUI::IsOpen(), isNeedCountDown = !isGuided || rInfoType == RoomInfoUIType::大乱斗;
  // CountDown takes this one off again, so zero is not reached while the guide is open.
  if (!isNeedCountDown) ++_coolTimes;  // the number stays
  if (CountDown()) return;
  Debuger::LogError("倒计时0");
  // A guided player gets here only in a brawl, since his number stands still everywhere else.
  if (isGuided) return RoomOwnerStart();
  const RefreshUI::Unasked unasked;
  SendKickout(GameCache::RoomInfo->groid);
}

void RoomInfoUI::OnFrame() {
  constexpr int KickEvery = 30;  // frames
  if (Kind().begins != Begin::Owner) return;
  const RefreshUI::Unasked unasked;
  // Stands before the question for the owner, so each member's window looks for late players, the
  // owner among them. What follows is done by the owner's window alone.
  if (Time::Frame() % KickEvery == 0) KickLate();
  if (!GameCache::RoomInfo->IsRoomOwner()) return;
  // Runs on below zero in a room with a password. Once the password is lifted, the next frame can
  // therefore ask for a robot at once.
  AddRebootTime -= Time::Delta();
  const bool onlyFriends = GameCache::RoomInfo->isPasswordRoom && Type() != RoomInfoUIType::大乱斗;
  if (AddRebootTime > 0 || onlyFriends) return;
  AddRobot();
  // The wait starts again even if AddRobot has declined, for example because the room is full;
  // otherwise it would be tried on each frame.
  ResetAddRebootTime();
}

void RoomInfoUI::KickLate() {
  if (!IsFull()) return;
  // Ready players are spared however late it is, and KickLate does nothing until the last seat is
  // taken.
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->RoomUserList)
    if (!seat->Ready && seat->readyFinalTime < Time::Now()) SendKickout(seat->gid);
}

void RoomInfoUI::SendKickout(int chid) {
  // Once the start is marked, a countdown or a late check that still runs can no longer remove
  // anybody.
  if (IsStart) return;
  Debuger::Log("_________SendKickOut~~~~");
  if (Kind().asksByName)
    return FightLinkUtil::Send("KickoutGameRoom", Json::Of({{"koid", chid}, {"tp", 2}, {"gid", Role::OwnId()}}), {});
  ServerAPI::RoomCmdOpr(CmdRoom::KickGameRoom, OfRoom().Set("koid", chid), [](const Reply&) {});
}

// Robots

void RoomInfoUI::AddRobot() {
  constexpr double ReadyAfter = 2;
  const RoomInfo& room = *GameCache::RoomInfo;
  const bool isLevel = room.Rules().start == FightRules::Start::AtOnce;  // people pass it
  // The button calls this directly, without the checks in OnFrame, so the conditions have to be
  // tested here as well.
  if (!room.IsRoomOwner() || IsFull() || isLevel || IsUGC()) return;
  const auto added = [](const Reply& reply) {
    // The window may have closed before the reply comes, so it is looked up instead of captured.
    // The robots are then set ready two seconds after the reply.
    if (reply && Instance) Instance->After(ReadyAfter, SetRobotReadyState);
  };
  Kind().asksByName ? FightLinkUtil::Send("AddRobot", Json::Of({}), added)
                    : ServerAPI::RoomCmdOpr(CmdRoom::AddRobot, OfRoom(), added);
}

static const auto RobotsAreSet = [](const Reply& reply) {
  if (reply) Debuger::Log("设置机器人成功");
};

void RoomInfoUI::SetRobotReadyState() {
  const RefreshUI::Unasked unasked;
  Kind().asksByName ? FightLinkUtil::Send("ChangeRobotState", Json::Of({}), RobotsAreSet)
                    : ServerAPI::RoomCmdOpr(CmdRoom::ChangeRobotState, OfRoom(), RobotsAreSet);
}

static void SendRobotState(int whose) { FightLinkUtil::Send("SetRobotState", Json::Of({{"tp", whose}}), RobotsAreSet); }

void RoomInfoUI::SetRobotState(float WaitTime) {
  After(WaitTime, [] { SendRobotState(1); });
}

void RoomInfoUI::SetOneRobotState(float WaitTime) {
  After(WaitTime, [] { SendRobotState(4); });
}

void RoomInfoUI::ResetAddRebootTime() {
  constexpr int Beginner = 10;  // level
  // Level 10 still counts as a beginner and waits 10 seconds for a robot; from level 11 on it is
  // 30.
  AddRebootTime = GameCache::GameUserInfo->roleInfo->level > Beginner ? 30 : 10;
}
