/*
 * Plays a second client without any UI: it fetches a session over HTTP, sends it as the first
 * frame on a TCP link and then exchanges JSON messages by command number. Everything received
 * passes through Listen, which keeps the full order in heard and the newest message of each
 * command in last. There is no thread behind it, so messages are taken in, and the sign of life is
 * sent, only while some method is listening.
 */
#include "tests/net/OtherPlayer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/base/text.h"
#include "engine/net/web.h"

namespace {
constexpr int LoginAccount = 9, Register = 10, Login = 1, Time = 800;

// Polls every 2 ms for at most 120 seconds. The condition is evaluated once more for the result,
// so it has to stay true once it was.
bool Wait(const std::function<bool()>& condition) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(120);
  while (!condition() && std::chrono::steady_clock::now() < end)
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  return condition();
}
}  // namespace

Json OtherPlayer::Enter(const HostProcess& host, bool registers, const std::string& name, const std::string& password) {
  constexpr size_t Head = 9;
  const Json request = Json::Of({{"username", name}, {"passwd", password}});
  const WebRequest answer = WebRequest::Post(
      host.Address() + "/login", *Frames::Login("@", "", registers ? Register : LoginAccount, request.Text()), {});
  Wait([&] { return answer.Done(); });
  const std::string text = answer.Text();
  EXPECT_GT(text.size(), Head) << answer.Status();
  // An answer of exactly 9 characters leaves an empty text to parse, a shorter one never reaches
  // substr, and what cannot be parsed becomes null.
  return text.size() < Head ? Json() : Json::Parse(text.substr(Head)).value_or(Json());
}

static std::string SessionOf(const HostProcess& host, const std::string& name, const std::string& password) {
  Json account = OtherPlayer::Enter(host, true, name, password);
  // A name that is taken makes registering fail, and then the same password is tried as a login.
  if (account["succ"].Int() <= 0) account = OtherPlayer::Enter(host, false, name, password);
  EXPECT_GT(account["succ"].Int(), 0) << account.Text();
  return account["sessionid"].String();
}

OtherPlayer::OtherPlayer(const HostProcess& host, const std::string& name, const std::string& password)
    : OtherPlayer(host, Session{SessionOf(host, name, password)}) {}

OtherPlayer::OtherPlayer(const HostProcess& host, const Session& session)
    : session(session.text), link(TcpSocket::Connect("127.0.0.1", host.logic)) {
  link->Send(*Frames::Login("@" + session.text, "", Login, "{}"));
  // While id is still 0, Listen sends no Time, so nothing gets ahead of the login.
  Wait([&] { return !Last(Login).IsNull(); });
  login = last[Login];
  id = login["roleId"].Int();
  EXPECT_GT(id, 0) << login.Text();
  Ask(Time, Json::Of({}));  // and all that follows the login
}

void OtherPlayer::Says(int command, const Json& request) { link->Send(*Frames::Request(command, request.Text())); }

Json OtherPlayer::Ask(int command, const Json& request) {
  // What has already arrived is read before the erase, so that an older message is not taken for
  // the answer.
  Listen();
  last.erase(command);
  Says(command, request);
  // Pushes can share the command, so tp must match as well. If the request has none, the answer
  // must have none either.
  const auto isAnswered = [&] { return !Last(command).IsNull() && last[command]["tp"] == request["tp"]; };
  Wait([&] { return isAnswered() || !IsConnected(); });
  return isAnswered() ? last[command] : Json();
}

int OtherPlayer::FightWith(OtherPlayer& guest) {
  enum { AllRooms = 1, Create, Join, Start = 9 };
  constexpr int Room = 11, RoomNews = 12;
  Does(Create);
  // Takes the first room listed, so no other room may stand before the one just created.
  const Json room = Ask(Room, Json::Of({{"tp", AllRooms}}))["list"][0]["grid"];
  guest.Ask(Room, Json::Of({{"tp", Join}, {"grid", room}}));
  Does(Start);
  Wait([&] { return guest.Last(RoomNews).Has("serverIpPort"); });
  const std::string server = guest.last[RoomNews]["serverIpPort"].String();
  EXPECT_NE(server, "");
  return server.empty() ? 0 : ToInt(Split(server, ":")[1]);
}

Json OtherPlayer::Last(int command) {
  Listen();
  return last[command];
}

bool OtherPlayer::Hears(std::string_view words) {
  Listen();
  return std::ranges::any_of(
      heard, [&](const auto& message) { return message.second.Text().find(words) != std::string::npos; });
}

void OtherPlayer::Listen() {
  constexpr std::chrono::seconds Pause(5);  // who says nothing for long is gone
  if (const auto now = std::chrono::steady_clock::now(); now - spoke > Pause) {
    spoke = now;
    if (id) Says(Time, Json::Of({}));
  }
  stream.Add(link->Receive());
  while (const auto message = stream.Next()) {
    // Unreadable JSON is kept as null, which Last cannot tell from nothing heard.
    heard.emplace_back(message->command, Json::Parse(message->json).value_or(Json()));
    last[message->command] = heard.back().second;
  }
}
