// How a room comes to its fight: everybody gets ready, robots fill the seats, the owner starts. Who keeps the others
// waiting has to go.
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/CmdRoom.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "lobby/RoomInfoUI.h"
#include "net/ServerAPI.h"
#include "startup/Loading.h"
#include "tutorial/NewGuiderUI.h"
#include "ui/Msg.h"
#include "ui/TipUI.h"

namespace {

constexpr int CoolTimes = 20;  // seconds to get ready, and then to start
using Begin = RoomScreen::Begin;

bool IsFull() {
  const RoomInfo& room = *GameCache::RoomInfo;
  return static_cast<int>(room.RoomUserList.size()) == room.PersonLimit;
}

// Robots don't mind to wait, and friends who fill the room with them have time to talk.
bool KeepsPeopleWaiting() { return IsFull() && GameCache::RoomInfo->People() == GameCache::RoomInfo->PersonLimit; }

// Why the fight can't begin; empty when it can.
std::string Refusal() {
  const RoomInfo& room = *GameCache::RoomInfo;
  return room.IsDaLuanDouMode() ? room.DLDCanStart() : room.IsCanStart();
}
bool OnlyRobotsAreMissing() { return !Refusal().empty() && GameCache::RoomInfo->ArePeopleReady(); }

Json OfRoom() { return Json::Of({{"grid", GameCache::RoomInfo->grid}}); }

// The clock's number has its place in the gap.
const std::string Gap(8, ' ');
std::string GetReadyMessage() { return "请于" + Gap + "秒内点击准备按钮"; }
std::string StartMessage() {
  if (GameCache::RoomInfo->IsRoomOwner()) return "请于" + Gap + "秒内点击开始按钮";
  return Gap + "秒未开始游戏，房主将会被请出房间";
}
std::string ClockMessage() { return Gap + "秒后开始战斗"; }

bool IsMatching() { return GameCache::RoomInfo->state == RoomStatus::匹配; }

}  // namespace

void RoomInfoUI::BindStart() {
  View->GameStartBtn->BindClick([this] { DoStart(); });
  View->RobotAddBtn->BindClick([this] { AddRobot(); });
}

void RoomInfoUI::SetStartReadyCancelBtn() {
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  const bool squad = Kind().begins == Begin::Match;
  const bool owner = squad || GameCache::RoomInfo->IsRoomOwner(), ready = self && self->Ready;
  View->GameStartBtn->SetShow(Kind().begins != Begin::Clock);
  View->InviteBtn->SetShow(Kind().invites != RoomMatchType::None);
  View->StartBtn->SetShow(owner);
  View->ReadyBtn->SetShow(!owner && !ready);
  View->CancleBtn->SetShow(!owner && ready);
  View->PenImg->SetShow(GameCache::RoomInfo->IsRoomOwner() && Kind().begins != Begin::Clock);
  const bool gathers = !gathering.Done();
  (*View->StartBtn)["Text"]->SetText(squad ? (IsMatching() ? "匹配中" : "匹 配") : gathers ? "稍 等" : "开 始");
  View->StartHint->Object().SetActive(owner && !squad && (gathers || OnlyRobotsAreMissing()));
  View->StartHint->Set(gathers ? "机器人正在入场，马上开战！" : "随时可以开始，机器人会补上空位");
}

void RoomInfoUI::DoStart() {
  // A squad's owner looks for opponents, or stops that again.
  if (Kind().begins == Begin::Match) {
    return GameCache::RoomInfo->IsRoomOwner() ? ServerAPI::RoomCmdOpr(CmdRoom::StartFight) : TipUI::Show("您不是房主");
  }
  if (GameCache::RoomInfo->IsRoomOwner()) return RoomOwnerStart();
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  if (self) ServerAPI::ReadyBeginGame(self->Ready ? 0 : 1);
}

void RoomInfoUI::RoomOwnerStart() {
  if (!gathering.Done()) return;
  if (!OnlyRobotsAreMissing()) return SendStart();
  gathering = Run(StartWithRobots());
  SetStartReadyCancelBtn();
}

// They are called until the fight can begin.
Routine RoomInfoUI::StartWithRobots() {
  constexpr int Calls = 4;
  constexpr double Patience = 4;  // seconds for robots to come and get ready
  for (int call = 0; call < Calls && OnlyRobotsAreMissing(); ++call) {
    IsFull() ? SetRobotReadyState() : AddRobot();
    const double end = Time::Now() + Patience;
    co_await Until([end] { return Refusal().empty() || Time::Now() > end; });
  }
  gathering = {};
  SetStartReadyCancelBtn();
  SendStart();
}

void RoomInfoUI::SendStart() {
  constexpr double Pause = 6;
  if (const std::string refusal = Refusal(); !refusal.empty()) return Msg::ShowMsgErr(refusal);
  if (Time::Now() - lastDoStartTime < Pause) return Debuger::Log("已经点开始");
  lastDoStartTime = Time::Now();
  ShowMask();
  ServerAPI::RoomCmdOpr(CmdRoom::StartFight);
}

void RoomInfoUI::SendForceStart() { ServerAPI::RoomCmdOpr(CmdRoom::AllLoadCompleted); }

// The clock

void RoomInfoUI::TimeCountDown() {
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  Counting wanted = Counting::Nothing;
  if (Kind().begins == Begin::Clock) {
    if (self) wanted = Counting::Start;
  } else if (self && KeepsPeopleWaiting() && Kind().begins == Begin::Owner) {
    if (GameCache::RoomInfo->IsMarryCanStart().empty())
      wanted = Counting::Start;
    else if (!self->Ready)
      wanted = Counting::Ready;
  }
  if (wanted != Counting::Nothing)
    ShowMessage(Kind().begins == Begin::Clock ? ClockMessage()
                : wanted == Counting::Start   ? StartMessage()
                                              : GetReadyMessage());
  if (wanted == counting) return;
  counting = wanted;
  _coolTimes = CoolTimes;
  clock.Stop();
  View->Time->Hide();
  if (wanted == Counting::Nothing) return;
  clock = Every(*this, 1, 1, [this] { CountDown(); });
}

void RoomInfoUI::ShowMessage(const std::string& message) {
  const auto width = [this](std::string_view text) { return Text::Width(text, View->TimeText->size); };
  View->TimeText->Set(message);
  const float gap = width(message.substr(0, message.find(Gap))) + width(Gap) / 2 - width(message) / 2;
  for (const Ref<UIWrapper>& number : {View->_originText, View->_shadowText})
    number->Object().SetLocalPosition({gap, 0, 0});
}

void RoomInfoUI::CountDown() {
  if (Loading::Instance) return clock.Stop();
  // Who is shown the way into his first room has time.
  if (counting == Counting::Ready || !NewGuiderUI::IsOpen()) --_coolTimes;
  if (_coolTimes > 0) return HeartBeat(_coolTimes);
  clock.Stop();
  if (counting != Counting::Start) return;
  if (Kind().begins != Begin::Clock) return SendKickout(GameCache::RoomInfo->groid);
  // Nobody is kept in a room whose fight doesn't come.
  constexpr double Patience = 15;
  if (GameCache::RoomInfo->IsRoomOwner()) SendStart();
  clock = After(Patience, [this] {
    if (IsOpen() && !Loading::Instance) OnClickBack();
  });
}

void RoomInfoUI::HeartBeat(int seconds) {
  constexpr Colour Grey = Colour::Bytes(165, 165, 165, 165);
  View->Time->Show();
  const Ref<SceneObject> number = View->_originText->Object(), shadow = View->_shadowText->Object();
  for (const Ref<UIWrapper>& text : {View->_originText, View->_shadowText}) text->SetText(std::to_string(seconds));
  shadow->SetLocalScale(1);
  View->_shadowText->SetTextColor(Grey);
  Tween::Scale(number, 1.4f, 0.3f).Then([number] { Tween::Scale(number, 1, 0.3f); });
  Tween::Scale(shadow, 2, 0.4f).Then([shadow] { Tween::Fade(shadow, 0, 0.4f); });
}

void RoomInfoUI::OnFrame() {
  constexpr int KickEvery = 30;  // frames
  if (Kind().begins != Begin::Owner) return;
  if (Time::Frame() % KickEvery == 0) KickLate();
  if (!GameCache::RoomInfo->IsRoomOwner()) return;
  AddRebootTime -= Time::Delta();
  if (AddRebootTime > 0 || GameCache::RoomInfo->isPasswordRoom) return;
  AddRobot();
  ResetAddRebootTime();
}

void RoomInfoUI::KickLate() {
  if (!KeepsPeopleWaiting()) return;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->RoomUserList)
    if (!seat->Ready && seat->readyFinalTime < Time::Now()) SendKickout(seat->gid);
}

void RoomInfoUI::SendKickout(int gid) {
  if (IsStart) return;
  Debuger::Log("_________SendKickOut~~~~");
  ServerAPI::RoomCmdOpr(CmdRoom::KickGameRoom, OfRoom().Set("koid", gid), [](const Reply&) {});
}

// Robots

void RoomInfoUI::AddRobot() {
  constexpr double ReadyAfter = 2;
  const RoomInfo& room = *GameCache::RoomInfo;
  const bool onlyFriends = room.Rules().start == FightRules::Start::AtOnce;  // pass levels
  if (!room.IsRoomOwner() || IsFull() || onlyFriends) return;
  ServerAPI::RoomCmdOpr(CmdRoom::AddRobot, OfRoom(), [](const Reply& reply) {
    if (reply && Instance) Instance->After(ReadyAfter, SetRobotReadyState);
  });
}

void RoomInfoUI::SetRobotReadyState() {
  ServerAPI::RoomCmdOpr(CmdRoom::ChangeRobotState, OfRoom(), [](const Reply& reply) {
    if (reply) Debuger::Log("设置机器人成功");
  });
}

void RoomInfoUI::ResetAddRebootTime() {
  constexpr int Beginner = 10;  // level
  AddRebootTime = GameCache::GameUserInfo->roleInfo->level > Beginner ? 30 : 10;
}
