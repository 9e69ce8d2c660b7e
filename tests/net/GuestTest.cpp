/*
 * Takes a client from its first screen to the lobby, and on into a fight that exists on the
 * servers alone. SetUp points the client at the test's own host, which has to happen before Begin
 * shows the start screen. AtLogin, LogInAsGuest and BeginFight then build on one another in that
 * order, while Ask turns a callback into a returned value.
 */
#include "tests/net/GuestTest.h"

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/scene/scenes.h"
#include "lobby/ZhuChengUI.h"
#include "login/LoginUI.h"
#include "login/StartUI.h"
#include "net/LoginData.h"
#include "net/ServerAPI.h"

void GuestTest::SetUp() {
  ClientTest::SetUp();
  GameCache::runModel = RunModel::对外测试;
  LoginData::KeloNetWorkIP = LoginData::KeloNetWork = host.Address();
}

void GuestTest::Begin() {
  LiveForEver::Make();
  StartUI::Show();
}

bool GuestTest::AtLogin() {
  return RunUntil([] { return LoginUI::Instance && Scenes::Current() == "login"; });
}

bool GuestTest::InLobby() { return Scenes::Current() == "zhucheng2D_2017.zhucheng2D_2017"; }

bool GuestTest::LogInAsGuest() {
  RunSeconds(0.6);
  const std::string panel = "Canvas/UIParent/login(Clone)/Center/";
  const Ref<SceneObject> known = SceneObject::FindPath(panel + "LoginBg");
  // An active LoginBg means that the client knows an account and can log in with it; otherwise a
  // guest is registered.
  Press(panel + (known && known->Active() ? "LoginBg/Login" : "SwitchNumBg/FastRegister"));
  return RunUntil([this] {
    Press(HostProcess::CharacterIsMade);
    // Before that, the lobby takes a room that he makes for one that he comes back to.
    return InLobby() && ZhuChengUI::Instance && !MapAction::gLoadingUIShow;
  });
}

int GuestTest::BeginFight() {
  constexpr int Start = 9;
  const RoomInfo& room = *GameCache::RoomInfo;
  host.Rule("fight", "seconds:0", -1);
  // Grid 0 means that he has no room yet; a room that he is in already is used again.
  if (room.grid == 0) ServerAPI::CreateGameRoom([](const Reply&) {});
  EXPECT_TRUE(RunUntil([&] { return room.grid > 0; }));
  host.Rule(Format("push:12:{}", Start), "silent");  // the client stays where it is
  ServerAPI::RoomCmdOpr(Start);
  return room.grid;
}

Json GuestTest::Ask(const std::function<void(OnReply)>& request) {
  std::optional<Reply> answer;
  // The callback fills the answer by reference, so the wait below sees it. NotSent empties it and
  // asks again; a timeout or a refusal ends in an empty Json.
  const auto ask = [&] { request({*LiveForEver::Instance, [&](const Reply& reply) { answer = reply; }}); };
  ask();
  EXPECT_TRUE(RunUntil([&] {
    // The lobby asks for much by itself, and nobody asks for the same twice at once.
    if (answer && answer->outcome == Outcome::NotSent) answer.reset(), ask();
    return answer && answer->outcome != Outcome::NotSent;
  }));
  return answer && *answer ? answer->json : Json();
}
