// A player alone with the made-up neighbours: friends, letters, a guild, achievements, chat.
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/audio/audio.h"
#include "engine/audio/recorder.h"
#include "engine/ui/pointer.h"
#include "lobby/InviteTool.h"
#include "net/ServerAPI.h"
#include "social/VoiceChatBridge.h"
#include "social/friends/FriendInfoUI.h"
#include "social/mail/MailInfoUI.h"
#include "startup/LiveForEver.h"
#include "tests/net/GuestTest.h"
#include "ui/RefreshUI.h"
#include "ui/Screens.h"

namespace {

constexpr int Neighbour = 502, OpenGuild = 2, JoinedAGuild = 3201, Private = 7, VoiceLine = 8;

class NeighboursTest : public GuestTest {
 protected:
  // What the server says: true when it was done.
  bool Ask(const std::function<void(OnReply)>& ask) {
    // Waits for the reply and turns it into a yes or no. No reply in time is a failure of its own
    // and counts as no, so a test that expects a refusal can't pass on silence.
    std::optional<bool> done;
    ask({scope, [&done](const Reply& reply) { done = static_cast<bool>(reply); }});
    EXPECT_TRUE(RunUntil([&done] { return done.has_value(); }));
    return done.value_or(false);
  }
  // Looked up at each use, since the role can be replaced while a test runs.
  static Role& Me() { return *GameCache::GameUserInfo; }
  static std::string Achieved(const char* key) { return Me().roleAchive[key].String(); }
};

TEST_F(NeighboursTest, AListThatLooksAgainTakesNoPressAway) {
  host.Rule("1:0", "level:14");
  ASSERT_TRUE(Play());
  FriendInfoUI::Show(FriendOprType::好友);
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FriendInfoUI::Instance); }));
  RunSeconds(2);
  // The waiting cover has to be gone first, so that the press reaches the button below it.
  ASSERT_TRUE(RunUntil([] { return !RefreshUI::Instance->Object().Active(); }));
  // Press and release are told apart here, with a refresh of the list in between. The button must
  // survive the refresh, or the release would find nothing to click and the window would stay
  // open.
  Pointers::Down(0, Pointers::PixelOf(FriendInfoUI::Instance->View->Back->Object()));
  RunFrames();
  GameDelegateMgr::CallFriendChange(RoleFriend());  // somebody else does something now
  Pointers::Up(0);
  RunSeconds(1);
  EXPECT_FALSE(FriendInfoUI::Instance);
}

TEST_F(NeighboursTest, OneIsNeverAlone) {
  ASSERT_TRUE(Play());
  // A yes means that the request was taken. The friendship itself comes later, which is why it is
  // waited for near the end of the test.
  EXPECT_TRUE(Ask([](OnReply then) { ServerAPI::FriendOPAddFriend(Neighbour, then); }));
  EXPECT_TRUE(Ask(
      [](OnReply then) { ServerAPI::ChatOp(Json::Of({{"tp", Private}, {"id", Neighbour}, {"msg", "你好"}}), then); }));
  // 900 characters are refused, and the reply says so.
  EXPECT_FALSE(Ask([](OnReply then) {
    ServerAPI::ChatOp(Json::Of({{"tp", Private}, {"id", Neighbour}, {"msg", std::string(900, 'x')}}), then);
  })) << "too long";

  // Letters: a plain one is read by looking, a gift is taken once.
  EXPECT_EQ(GameCache::newMailNum, 2);
  // Looking at letter 1 leaves both letters in the list and lowers the number of new ones from 2
  // to 1. Reply and change of state may come one after the other, so the state is waited for
  // separately.
  EXPECT_TRUE(Ask([](OnReply then) { ServerAPI::MailOp(1, -1, then); }));
  EXPECT_TRUE(RunUntil([] { return GameCache::MaiList.size() == 2 && GameCache::newMailNum == 1; }));
  // Noted before the gift is taken, to compare with afterwards: 500 more, once. The second try
  // must be refused.
  const int gold = Me().roleSocial->copper;
  EXPECT_TRUE(Ask([](OnReply then) { ServerAPI::MailOp(2, 1, then); }));
  EXPECT_TRUE(RunUntil([gold] { return Me().roleSocial->copper == gold + 500 && GameCache::newMailNum == 0; }));
  EXPECT_FALSE(Ask([](OnReply then) { ServerAPI::MailOp(2, 1, then); }));

  // Joining a guild is an achievement, which pays once.
  EXPECT_TRUE(Ask([](OnReply then) { ServerAPI::GuildOpGetJoinGuild(OpenGuild, then); }));
  EXPECT_TRUE(RunUntil([] { return GameCache::MyGuild->ID == OpenGuild; }));
  // Finished achievements are listed by id, each followed by a comma, so the comma is part of what
  // is searched for.
  EXPECT_TRUE(RunUntil([] { return Contains(Achieved("completeAchieve"), Format("{},", JoinedAGuild)); }));
  EXPECT_TRUE(Ask([](OnReply then) { ServerAPI::RewardOP(13, JoinedAGuild, then); }));
  // The reward has to have arrived before it is asked for again; then the second request is
  // refused for having been paid.
  EXPECT_TRUE(RunUntil([] { return Achieved("achieveLv") == "1,5"; }));
  EXPECT_FALSE(Ask([](OnReply then) { ServerAPI::RewardOP(13, JoinedAGuild, then); }));
  // He is still in the guild at this point, so it is his post that forbids it. Leaving comes
  // after, and ID 0 means no guild.
  EXPECT_FALSE(Ask([](OnReply then) { ServerAPI::GuildOpKickMember(503, then); })) << "no leader";
  EXPECT_TRUE(Ask([](OnReply then) { ServerAPI::GuildOpLeaveGuild(then); }));
  EXPECT_TRUE(RunUntil([] { return GameCache::MyGuild->ID == 0; }));

  EXPECT_TRUE(RunUntil([] { return Me().FindFriend(Neighbour) != nullptr; })) << "he agrees";
  // It is enough that some line in the chat was sent by the neighbour; what he says doesn't
  // matter.
  const auto answered = [] {
    return std::ranges::any_of(Me().roleChat, [](const ChatInfo& line) { return line.sendId == Neighbour; });
  };
  EXPECT_TRUE(RunUntil(answered));
  TakeLog();
}

TEST_F(NeighboursTest, ALetterByItselfGoesOnceItIsEmpty) {
  constexpr int Gifts = 1;  // 500 gold and two hammers
  ASSERT_TRUE(Play());
  Screens::Open("MailInfoUI", Gifts);
  ASSERT_TRUE(RunUntil([] { return MailInfoUI::Instance && MailInfoUI::Instance->isReward; }));
  UIWrapper& letter = *MailInfoUI::Instance->Window();
  // Money has a label of its own and takes no item's place. The hammers are therefore item1, and
  // item2 stays hidden.
  EXPECT_EQ(letter["Under/money/num"]->text(), "+500");
  EXPECT_EQ(letter["item1/Num"]->text(), "+2");
  EXPECT_FALSE(letter["item2"]->IsShow());

  const int gold = Me().roleSocial->copper;
  letter["Receive"]->Click();
  // The window stays open after the gift is taken, so both the gold and the window's own mark are
  // waited for.
  EXPECT_TRUE(RunUntil([gold] { return Me().roleSocial->copper == gold + 500 && !MailInfoUI::Instance->isReward; }));
  // Taking the gift doesn't remove the letter yet. It goes when its window is closed, which brings
  // the list from 2 to 1.
  EXPECT_EQ(GameCache::MaiList.size(), 2u);
  letter["Close"]->Click();
  EXPECT_TRUE(RunUntil([] { return !MailInfoUI::Instance && GameCache::MaiList.size() == 1; }));
  TakeLog();
}

TEST_F(NeighboursTest, ARoomCallsAndItsVoicesCount) {
  ASSERT_TRUE(Play());
  EXPECT_TRUE(Ask([](OnReply then) { ServerAPI::CreateGameRoom(then); }));
  // The reply to the request isn't enough: the invitation needs the room's number, which is above
  // 0 once the room is known.
  ASSERT_TRUE(RunUntil([] { return GameCache::RoomInfo->grid > 0; }));
  InviteTool::SendInviteToChat();
  // The call comes back as a chat line that carries the number of the room, by which others can
  // find it.
  EXPECT_TRUE(RunUntil([] {
    return std::ranges::any_of(Me().roleChat,
                               [](const ChatInfo& line) { return line.grid == GameCache::RoomInfo->grid; });
  }));
  for (int i = 0; i < 2; ++i)
    EXPECT_TRUE(Ask([](OnReply then) { ServerAPI::ChatOp(Json::Of({{"tp", VoiceLine}, {"voice", 72001}}), then); }));
  // Two voice lines make the second number 2. The same form is used by both counters, so one check
  // serves the lasting one and the daily one.
  const auto used = [](const Json& counters) { return counters["voice"].String() == "0,2"; };
  EXPECT_TRUE(RunUntil([used] { return used(Me().roleConfig) && used(Me().dayConfig); }))
      << "for good, and for today's task";
  TakeLog();
}

TEST_F(NeighboursTest, VoiceMessagesAreKeptAndHeard) {
  Begin();
  // Voices are stored at the test's own host, so its address has to be set before anything is
  // recorded or loaded.
  VoiceChatBridge::store = host.Address() + "/";
  Sound::Decode(Bytes{'R', 'I', 'F', 'F'});  // opens the device, as the first sound of a game does
  ASSERT_TRUE(Recorder::Start()) << "the silent device has a microphone, too";
  // Recording goes by real time, so the test sleeps instead of running frames.
  std::this_thread::sleep_for(std::chrono::milliseconds(400));
  const VoiceChatBridge::Recording recording = VoiceChatBridge::StopVoice();
  ASSERT_FALSE(recording.empty());
  std::string address;
  // The length is told in whole seconds, rounded up: 0.4 seconds are told as 1. The address comes
  // with the callback and is needed for loading.
  VoiceChatBridge::RecordVoice(recording, [&](const std::string& url, int seconds) {
    address = url;
    EXPECT_EQ(seconds, std::ceil(Recorder::Seconds(recording)));
  });
  ASSERT_TRUE(RunUntil([&] { return !address.empty(); }));
  // Two layers tell two things apart: an empty optional means no answer yet, an empty pointer
  // inside it means an answer without a sound.
  std::optional<std::shared_ptr<Sound>> heard, foreign;
  VoiceChatBridge::LoadVoiceFromNet(address, [&](std::shared_ptr<Sound> sound) { heard = sound; });
  VoiceChatBridge::LoadVoiceFromNet("http://example.com/a.wav", [&](std::shared_ptr<Sound> sound) { foreign = sound; });
  ASSERT_TRUE(RunUntil([&] { return heard.has_value(); }));
  ASSERT_TRUE(*heard);
  // What comes back has to be as long as what was recorded, measured on the sound itself and not
  // on the rounded number.
  EXPECT_NEAR((*heard)->Seconds(), Recorder::Seconds(recording), 0.05f);
  EXPECT_TRUE(foreign && !*foreign) << "other addresses are never asked";
  TakeLog();
}

}  // namespace
