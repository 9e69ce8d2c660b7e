/*
 * Keeps the link going frame by frame: a ping when due, then what has arrived, then the time
 * limits, and last the reconnecting. Requests wait in a map under a key of command and
 * sub-operation; a message whose key is found there is the reply, the others are pushes. An entry
 * leaves the map before its callbacks run, so that they may ask the same again. Whoever still
 * waits when the link closes is told Lost.
 */
#include "core/Debuger.h"
#include "data/PrefsService.h"
#include "engine/base/clock.h"
#include "net/SocketLogic.h"

namespace {
constexpr int PingCommand = 800;
}  // namespace

void SocketBase::ConnectSocket(const std::string& domain, const std::string& ip, int port) {
  this->domain = domain;
  this->ip = ip;
  this->port = port;
  ReConnect();
}

void SocketBase::ReConnect() {
  // The old link goes first: its waiting callbacks hear Lost before the new connection exists. The
  // stream is emptied after it, or half a message from the old link would run into the bytes of
  // the new one.
  CloseReceiveThread();
  Debuger::Log(" ip:{} port:{}", ip, port);
  stream = {};
  silentSince.reset();
  wasReset = false;
  socket = TcpSocket::Connect(ip.empty() ? domain : ip, port, ConnectTime, ip.empty() ? "" : domain);
  lastSendPingTime = Time::Real();
}

void SocketBase::CloseReceiveThread() {
  if (socket) socket->Close();
  // Cleared before anybody is told, so a callback that looks at Connected() already finds the link
  // gone.
  socket = nullptr;
  TellLost();
}

void SocketBase::Waiting::Tell(const Reply& reply) const {
  for (const OnReply& callBack : callBacks) Guarded("reply", [&] { callBack(reply); });
}

bool SocketBase::AddEventListener(const std::string& key, const Bytes& frame, OnReply callBack) {
  // An older entry under this key stays as it was, with its own frame and its own start for
  // AnswerTime.
  const bool added = waiting.try_emplace(key, frame, std::vector{std::move(callBack)}, Time::Real()).second;
  if (added) StartWaitingEvent();
  return added;
}

bool SocketBase::ListenAlong(const std::string& key, const Bytes& frame, const OnReply& callBack) {
  const auto found = waiting.find(key);
  // The key is not enough: two requests with the same command and "tp" can name different items,
  // so the whole frames are compared.
  if (found == waiting.end() || found->second.frame != frame) return false;
  std::vector<OnReply>& callBacks = found->second.callBacks;
  if (std::ranges::any_of(callBacks, [&](const OnReply& other) { return other.IsOfOwner(callBack); })) return false;
  callBacks.push_back(callBack);
  return true;
}

void SocketBase::BeginSendMessage(Bytes frame) {
  if (socket) socket->Send(std::move(frame));
}

void SocketBase::OnFrame() {
  StartSendPing();
  ProcessMsg();
  EndSilence();
  EndOverdue();
  ProcessReConnect();
}

void SocketBase::StartSendPing() {
  if (!IsLogined || !Connected() || Time::Real() - lastSendPingTime < PingTime) return;
  lastSendPingTime = Time::Real();
  // Only the first ping without an echo sets this. Pings at 10, 13 and 16 seconds leave it at 10,
  // so the link ends at 40; set anew by each ping, it would never reach SilenceTime. Whatever
  // bytes arrive clear it.
  if (!silentSince) silentSince = Time::Real();
  if (auto frame = Frames::Request(PingCommand, Json::Of({{"username", PrefsService::GetUser()}}).Text()))
    BeginSendMessage(std::move(*frame));
}

// Replies first, then pushes. What a handler does to the link, closing it included, counts from the next frame on.
void SocketBase::ProcessMsg() {
  if (!socket) return;
  const std::shared_ptr<TcpSocket> source = socket;
  const Bytes received = source->Receive();
  if (!received.empty()) silentSince.reset();
  stream.Add(received);
  // Everything is read and sorted before the first handler runs, because a handler may close the
  // link and with it empty `stream` or `waiting`.
  std::vector<std::pair<std::string, Json>> replies;
  std::vector<std::pair<int, Json>> pushes;
  while (const auto message = stream.Next()) {
    // An empty body counts as an empty object. One that can't be parsed is skipped alone; the
    // messages after it are still read.
    const std::optional<Json> json = message->json.empty() ? Json::Of({}) : Json::Parse(message->json);
    if (!json || !json->IsObject()) {
      LogWarning("Logic server: message {} is no object", message->command);
      continue;
    }
    const Json* const tp = json->Find("tp");
    // Without "tp" the sub-operation is 0, as in Send, so an answer to command 8 that lacks it is
    // looked up as "8:0".
    std::string key = Frames::Key(message->command, tp ? tp->String() : "0");
    if (waiting.contains(key))
      replies.emplace_back(std::move(key), *json);
    else
      pushes.emplace_back(message->command, *json);
  }
  if (stream.Broken()) {
    LogError("Logic server: a message of an impossible length");
    source->Close();
  }
  for (const auto& [key, json] : replies) Guarded("reply", [&] { Deliver(key, json); });
  for (const auto& [command, json] : pushes) Guarded("push", [&] { ProcessResponse(command, json); });
}

void SocketBase::EndSilence() {
  if (!Connected() || !silentSince || Time::Real() - *silentSince < SilenceTime) return;
  LogWarning("Logic server: silent for {} seconds", SilenceTime);
  // Only closes: ProcessReConnect finds the closed socket, tells those who wait and tries again.
  socket->Close();
}

void SocketBase::Deliver(const std::string& key, const Json& json) {
  EndWaitingEvent();
  const auto found = waiting.find(key);
  if (found == waiting.end()) return;  // answered twice
  const Waiting request = std::move(found->second);
  waiting.erase(found);
  if (Debuger::EnableLog) Debuger::Log("msg:{}", json.Text());
  if (json.Has("msg")) Refusal(json["msg"].String());
  request.Tell({json["succ"].Int() > 0 ? Outcome::Done : Outcome::Refused, json});
}

void SocketBase::EndOverdue() {
  // Collected first and told after the loop, since a callback may send a new request and so change
  // the map that is being walked.
  std::vector<Waiting> overdue;
  std::erase_if(waiting, [&](auto& entry) {
    if (Time::Real() - entry.second.since < AnswerTime) return false;
    LogWarning("Logic server: no answer to {}", entry.first);
    overdue.push_back(std::move(entry.second));
    return true;
  });
  if (!overdue.empty()) EndWaitingEvent(), NoAnswer();
  for (const Waiting& request : overdue) request.Tell({Outcome::Lost, {}});
}

void SocketBase::TellLost() {
  if (waiting.empty()) return;
  EndWaitingEvent();
  // The exchange leaves an empty map behind, so requests made by these callbacks are not lost with
  // the old ones.
  for (const auto& [key, request] : std::exchange(waiting, {})) request.Tell({Outcome::Lost, {}});
}

void SocketBase::ProcessReConnect() {
  if (socket && socket->State() != SocketState::Closed) return;
  // Runs once for each lost socket, as CloseReceiveThread clears it; later frames go straight to
  // the wait below. `wasReset` is a field because those later tries still report how the
  // connection ended.
  if (socket) {
    const SocketEnd end = socket->End();
    wasReset = end == SocketEnd::ResetByPeer || end == SocketEnd::Refused;
    Debuger::Log("Failed to clientSocket server.");
    CloseReceiveThread();
    if (!IsLogined) return ConnectFailed();
  }
  // `lastConnectTime` starts at -100, so the first loss is reported without waiting; further tries
  // are 5 seconds apart.
  if (!IsLogined || Time::Real() - lastConnectTime < ReconnectTime) return;
  lastConnectTime = Time::Real();
  LostReConnect(wasReset);
}
