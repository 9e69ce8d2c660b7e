/*
 * Opens a connection step by step, each begun by the event of the one before: connect, log in,
 * start UDP, join the room, and only then Open. A failure at a step ends in Close, and Closed is
 * final. FightLinkUtil::IsLogined is set at login and cleared on closing or destruction.
 */
#include "net/BaseFightLinkClient.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/scene/routine.h"
#include "net/FightLinkUtil.h"
#include "ui/Msg.h"

BaseFightLinkClient::BaseFightLinkClient() {
  constexpr double OpeningTime = 5;  // seconds
  link.connected.Add(*this, [this](bool success) { OnConnected(success); });
  link.loggedIn.Add(*this, [this](const GameObject::Ptr&) { OnLogin(); });
  link.loginRefused.Add(*this, [this](const GameObject::Ptr& answer) { OnLoginError(*answer); });
  link.udpStarted.Add(*this, [this](bool success) { OnUdpInit(success); });
  link.ended.Add(*this, [this](const std::string&) { Close(); });
  // One limit for all steps together: a server that connects but never finishes login or UDP fails
  // here too.
  After(*this, OpeningTime, [this] {
    if (state == State::Connecting) OnConnectFightLinkFail();
  });
}

BaseFightLinkClient::~BaseFightLinkClient() { FightLinkUtil::IsLogined = false; }

void BaseFightLinkClient::ConnectToFightLinkServer(std::string_view server) {
  const auto parts = Split(server, ":");
  // Four parts are required, as in "host:9000:7:zone"; a missing part or a port outside 1 to 65535
  // closes the client without trying. TCP and UDP use the same host and port.
  const std::optional<int64_t> port = parts.size() == 4 ? ParseInt(parts[1]) : std::nullopt;
  if (!port || *port <= 0 || *port > 65535) {
    Debuger::LogError("没有战斗服:{}", server);
    return Close();
  }
  const std::string host(parts[0]);
  const int number = static_cast<int>(*port);
  Debuger::Log("[服务器信息] 服务器ID={}, IP={}, 端口={}", parts[2], host, number);
  link.Connect({.host = host, .zone = std::string(parts[3]), .udpHost = host, .port = number, .udpPort = number});
}

void BaseFightLinkClient::OnConnected(bool success) {
  if (!success) return OnConnectFightLinkFail();
  link.Login(std::to_string(Role::OwnId()), GameCache::credential);
}

void BaseFightLinkClient::OnConnectFightLinkFail() {
  Msg::ShowMsgErr("连接服务器失败");
  Debuger::LogError("连接失败");
  Close();
}

void BaseFightLinkClient::OnLogin() {
  FightLinkUtil::IsLogined = true;
  link.StartUdp();
}

void BaseFightLinkClient::OnLoginError(const GameObject& answer) {
  Debuger::LogError("登录战斗服失败:{}", answer.GetText("errorMessage"));
  // Set before Close(), so that code run by closing can already see the refusal.
  refused = true;
  Close();
}

void BaseFightLinkClient::OnUdpInit(bool success) {
  // UDP may report after the time limit has closed the client, which must not open it again.
  if (state != State::Connecting) return;
  if (!success) return Close();
  link.JoinRoom("world");
  state = State::Open;
}

void BaseFightLinkClient::Close() {
  // Only the first call does the work. Disconnecting can lead to ended and so back here, where the
  // state is already Closed.
  if (std::exchange(state, State::Closed) == State::Closed) return;
  FightLinkUtil::IsLogined = false;
  link.Disconnect();
}
