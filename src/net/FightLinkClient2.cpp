#include "net/FightLinkClient2.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/scene/routine.h"
#include "net/FightLinkKeys.h"
#include "net/FightLinkUtil.h"
#include "ui/Msg.h"

namespace {
using Keys = FightLinkEventKeys;
constexpr double OpeningTime = 5, AnswerTime = 8;  // seconds
}  // namespace

FightLinkClient2::FightLinkClient2(std::string_view server) {
  Instance = this;
  link.connected.Add(*this, [this](bool success) { OnConnected(success); });
  link.loggedIn.Add(*this, [this](const GameObject::Ptr&) { OnLogin(); });
  link.loginRefused.Add(*this, [this](const GameObject::Ptr& answer) { OnLoginError(*answer); });
  link.udpStarted.Add(*this, [this](bool) { OnUdpInit(); });
  link.ended.Add(*this, [this](const std::string&) { Close(); });
  link.response.Add(
      *this, [this](const std::string& command, const GameObject::Ptr& response) { Respond(command, response); });
  After(*this, OpeningTime, [this] {
    if (state == State::Connecting) Close();
  });
  ConnectToFightLinkServer(server);
}

FightLinkClient2::~FightLinkClient2() { FightLinkUtil::IsLogined = false; }

void FightLinkClient2::ConnectToFightLinkServer(std::string_view server) {
  const auto parts = Split(server, ":");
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

void FightLinkClient2::OnConnected(bool success) {
  if (!success) return Close();
  link.Login(std::to_string(Role::OwnId()), GameCache::credential);
}

void FightLinkClient2::OnLogin() {
  FightLinkUtil::IsLogined = true;
  link.StartUdp();
}

void FightLinkClient2::OnLoginError(const GameObject& answer) {
  Debuger::LogError("登录战斗服失败:{}", answer.GetText("errorMessage"));
  refused = true;
  Close();
}

void FightLinkClient2::OnUdpInit() {
  if (state != State::Connecting) return;
  link.JoinRoom("world");
  state = State::Open;
}

void FightLinkClient2::Close() {
  if (std::exchange(state, State::Closed) == State::Closed) return;
  FightLinkUtil::IsLogined = false;
  link.Disconnect();
  for (const Asked& waiting : std::exchange(asked, {}))
    if (waiting.answer) waiting.answer(nullptr);
}

void FightLinkClient2::Ask(const std::string& command, const std::string& source, GameObject::Ptr request,
                           Answer answer) {
  if (state != State::Open) return answer ? answer(nullptr) : void();
  const int number = ++lastNumber;
  asked.push_back({command, source, number, std::move(answer)});
  if (!source.empty()) request->Put(Keys::SOURCE_KEY, source);
  request->Put(Keys::CHECK_KEY, std::string());
  link.Request(command, std::move(request));
  // Who doesn't answer is gone.
  After(*this, AnswerTime, [this, number] {
    if (std::ranges::count(asked, number, &Asked::number)) Close();
  });
}

void FightLinkClient2::Respond(const std::string& command, const GameObject::Ptr& response) {
  const auto found = std::ranges::find_if(asked, [&](const Asked& one) {
    return one.command == command && (one.source.empty() || response->GetText(Keys::SOURCE_KEY) == one.source);
  });
  if (found == asked.end()) return told(command, response);
  const std::string& why = response->GetText(Keys::DESC_KEY);
  const bool closed = why == "系统正在维护", silent = why == "common_1" || why == "common_2";
  if (silent)
    Debuger::LogError("{} {}", command, why);
  else if (!why.empty())
    Msg::ShowMsgErr(closed ? "服务器正在维护..." : why);
  refusal = closed ? "服务器正在维护" : silent ? "" : why;
  End(found->number,
      response->Has(Keys::DATA_KEY) && !closed && !silent ? response->GetObject(Keys::DATA_KEY) : nullptr);
}

void FightLinkClient2::End(int number, const GameObject::Ptr& data) {
  const auto found = std::ranges::find(asked, number, &Asked::number);
  if (found == asked.end()) return;
  const Answer answer = std::move(found->answer);
  asked.erase(found);
  if (answer) answer(data);
}
