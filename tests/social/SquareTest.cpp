// What friends on the square tell each other, and who hears it.
#include <gtest/gtest.h>

#include "tests/net/OtherPlayer.h"

namespace {

// Command numbers. Under ByName a message is told apart by the name in its "tp"; under Friends
// "tp" is itself a number.
constexpr int ByName = 70, Friends = 53;

struct Square : testing::Test {
  HostProcess host;
  OtherPlayer anna{host, "anna"}, berta{host, "berta"}, stranger{host, "fremder"};

  static Json Message(const char* name, Json more) { return Json::Of({{"tp", name}, {"param", std::move(more)}}); }
  static Json Step(Json place) {
    return Message("JoystickInfoMessage",
                   Json::Of({{"joy", 2}, {"v", Json::List({0, 1})}, {"place", std::move(place)}}));
  }
  static Json Says(const std::string& text) {
    return Message("JsonMessage", Json::Of({{"messageNumber", 1}, {"contentString", text}}));
  }
  // Once the host has answered him, it has read all that he said before.
  static void Settle(OtherPlayer& player) { player.Ask(Friends, Json::Of({{"tp", 4}})); }
  // Three steps in a fixed order: Anna asks, Berta looks up her requests, and Berta accepts with
  // the "logid" she found there. The first request in the list is taken for Anna's, so call this
  // before anyone else asks Berta.
  void Befriend() {
    anna.Ask(Friends, Json::Of({{"tp", 1}, {"id", berta.id}}));
    const Json letter = berta.Ask(Friends, Json::Of({{"tp", 6}}))["list"][0];
    berta.Ask(Friends, Json::Of({{"tp", 9}, {"id", anna.id}, {"logid", letter["logid"]}}));
  }
  // A first step puts a player on the square. Each is settled before the next one comes, so on
  // return the host has read all three steps.
  void EverybodyComes() {
    for (OtherPlayer* const player : {&anna, &berta, &stranger}) {
      player->Says(ByName, Step(Json::List({0, 0, 0})));
      Settle(*player);
    }
  }
  // Settles the listener, but the sender has to be settled before that, or the host may not have
  // read the message yet. Steps count as well as words, hence the comparisons with an earlier
  // count.
  static size_t Count(OtherPlayer& player) {
    Settle(player);
    return static_cast<size_t>(
        std::ranges::count(player.Heard(), ByName, [](const auto& message) { return message.first; }));
  }
};

TEST_F(Square, OnlyFriendsWhoAreThereHearEachOther) {
  Befriend();
  anna.Says(ByName, Says("early"));
  Settle(anna);
  EXPECT_EQ(Count(berta), 0u) << "she isn't on the square";
  EverybodyComes();
  anna.Says(ByName, Says("hello"));
  Settle(anna);
  EXPECT_GT(Count(berta), 0u);
  EXPECT_EQ(berta.Last(ByName)["contentString"].String(), "hello");
  EXPECT_EQ(berta.Last(ByName)["id"].Int(), anna.id);
  EXPECT_EQ(Count(stranger), 0u);

  berta.Ask(Friends, Json::Of({{"tp", 3}, {"id", anna.id}}));  // she wants no more of her
  const size_t before = Count(berta);
  anna.Says(ByName, Says("still there?"));
  Settle(anna);
  EXPECT_EQ(Count(berta), before);
}

TEST_F(Square, NobodyIsSentFarAwayOrFlooded) {
  Befriend();
  EverybodyComes();
  // Numbers are cut to the edge, 1e300 to 60 and -1e300 to -60, and the text in third place must
  // not keep the step from arriving.
  anna.Says(ByName, Step(Json::List({1e300, -1e300, "x"})));
  Settle(anna);
  Settle(berta);
  const Json place = berta.Last(ByName)["place"];
  EXPECT_EQ(place[0].Int(), 60) << place.Text();
  EXPECT_EQ(place[1].Int(), -60) << place.Text();
  size_t before = Count(berta);
  // 65 characters are too many to be passed on, so Berta's count stays as it was.
  anna.Says(ByName, Says(std::string(65, 'x')));
  Settle(anna);
  EXPECT_EQ(Count(berta), before);
  for (int i = 0; i < 200; ++i) anna.Says(ByName, Says("flood"));
  Settle(anna);
  EXPECT_LT(Count(berta) - before, 100u);
}

TEST_F(Square, FriendsAreCalledFromAnywhereAndStrangersAreNot) {
  const auto call = [](int role) {
    return Message("SomeOneCallYou", Json::Of({{"id", role}, {"remotePoint", Json::List({3, 0, -900})}}));
  };
  EXPECT_NE(anna.Ask(ByName, call(berta.id))["succ"].Int(), 1);
  Befriend();
  EXPECT_EQ(anna.Ask(ByName, call(berta.id))["succ"].Int(), 1);
  Settle(berta);
  EXPECT_EQ(berta.Last(ByName)["inviteid"].Int(), anna.id);
  // -900 is cut to -60, the same edge as for steps.
  EXPECT_EQ(berta.Last(ByName)["remotePoint"][2].Int(), -60);

  // Reads "fs" of the first friend listed: 0 while Berta is away, 2 once she has come.
  const auto does = [this] { return anna.Ask(ByName, Message("GetUsers", Json::Of({})))["list"][0]["fs"].Int(); };
  EXPECT_EQ(does(), 0);
  EverybodyComes();
  EXPECT_EQ(does(), 2) << "she is there, too";
}

}  // namespace
