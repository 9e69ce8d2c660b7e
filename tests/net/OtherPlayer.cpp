#include "tests/net/OtherPlayer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/net/web.h"

namespace {
constexpr int LoginAccount = 9, Register = 10, Login = 1;

bool Wait(const std::function<bool()>& condition) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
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
  return text.size() < Head ? Json() : Json::Parse(text.substr(Head)).value_or(Json());
}

OtherPlayer::OtherPlayer(const HostProcess& host, const std::string& name, const std::string& password)
    : link(TcpSocket::Connect("127.0.0.1", host.logic)) {
  Json account = Enter(host, true, name, password);
  if (account["succ"].Int() <= 0) account = Enter(host, false, name, password);
  session = account["sessionid"].String();
  link->Send(*Frames::Login("@" + session, "", Login, R"({"sex":1})"));
  Wait([&] { return !Last(Login).IsNull(); });
  login = last[Login];
  id = login["roleId"].Int();
  EXPECT_GT(id, 0) << account.Text() << login.Text();
}

void OtherPlayer::Says(int command, const Json& request) { link->Send(*Frames::Request(command, request.Text())); }

Json OtherPlayer::Ask(int command, const Json& request) {
  Listen();
  last.erase(command);
  Says(command, request);
  const auto isAnswered = [&] { return !Last(command).IsNull() && last[command]["tp"] == request["tp"]; };
  Wait([&] { return isAnswered() || !IsConnected(); });
  return isAnswered() ? last[command] : Json();
}

Json OtherPlayer::Last(int command) {
  Listen();
  return last[command];
}

bool OtherPlayer::Hears(std::string_view words) {
  Listen();
  return heard.find(words) != heard.npos;
}

void OtherPlayer::Listen() {
  stream.Add(link->Receive());
  while (const auto message = stream.Next()) {
    heard += message->json;
    last[message->command] = Json::Parse(message->json).value_or(Json());
  }
}
