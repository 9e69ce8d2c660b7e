// What a game server tells as structs, and requests in packets of their own.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <zlib.h>

#include "engine/base/log.h"
#include "engine/net/bytes.h"
#include "fight/fighter/FightEnums.h"
#include "fight/link/ByteArrayExpand.h"
#include "fight/link/FightLinkExpand.h"
#include "fight/link/FightLinkUpdater.h"

namespace {

// Checks how fight data gets into structs and bytes: FightLinkUpdater::Convert fills structs from
// a GameObject, ByteArrayExpand writes and reads single values, and FightLinkExpand::SendExpand
// turns a request into a packet. Stand and Told are made for Convert, which finds members under
// the names in FIELDS. For SendExpand the sockets are replaced by a function that keeps the last
// packet in sent, and refusals show up in log.
struct Stand {
  float x = 0, y = 0;
  FIELDS(x, y)
};

struct Told {
  int grid = 7;
  std::string name;
  JoystickState joy = JoystickState::无操作;
  double ratio = 0;
  bool here = false;
  Stand stand;
  std::vector<Stand> way;
  FIELDS(grid, name, joy, ratio, here, stand, way)
};

GameObject::Ptr At(float x, float y) {
  const auto stand = std::make_shared<GameObject>();
  stand->Put("x", x).Put("y", y);
  return stand;
}

TEST(FightLinkUpdater, FillsWhatIsTold) {
  GameObject told;
  told.Put("name", std::string("墨")).Put("joy", 2).Put("ratio", 0.5).Put("here", true).Put("stand", At(1, 2));
  // The null entry is left out, so way has two elements and way[1] is (5, 6). The key "more"
  // belongs to no member and is passed over.
  told.Put("way", std::vector<GameObject::Ptr>{At(3, 4), nullptr, At(5, 6)}).Put("more", 1);
  const auto read = FightLinkUpdater::Convert<Told>(told);
  EXPECT_EQ(read.grid, 7) << "isn't told";
  EXPECT_EQ(read.name, "墨");
  EXPECT_EQ(read.joy, JoystickState::移动);
  EXPECT_TRUE(read.ratio == 0.5 && read.here && read.stand.y == 2);
  ASSERT_EQ(read.way.size(), 2U);
  EXPECT_EQ(read.way[1].x, 5);
  EXPECT_EQ(FightLinkUpdater::Convert<Stand>({At(1, 2), At(3, 4)}).back().y, 4);
  EXPECT_TRUE(FightLinkUpdater::Convert<Stand>(std::vector<GameObject::Ptr>()).empty());
}

using Expand = ByteArrayExpand;

TEST(ByteArrayExpand, WhatIsWrittenHasItsBytes) {
  // Numbers go out high byte first. Lists begin with their count, in four bytes for ints and maps
  // but two for shorts, and a text with the length of its UTF-8 bytes, three for 墨. UIVector2 cuts
  // fractions off, -3.7 to -3. An angle takes one byte in steps of 1.5 degrees, rounded: 359.9 /
  // 1.5 is 239.93, so 240.
  const std::pair<std::function<void(ByteWriter&)>, Bytes> cases[] = {
      {[](auto& bytes) { Expand::WriteIntArray(bytes, {}); }, {0, 0, 0, 0}},
      {[](auto& bytes) { Expand::WriteShortArray(bytes, {-1}); }, {0, 1, 255, 255}},
      {[](auto& bytes) { Expand::WriteString(bytes, "墨"); }, {0, 3, 0xe5, 0xa2, 0xa8}},
      {[](auto& bytes) { Expand::WriteUIVector2(bytes, {-3.7f, 12.9f}); }, {255, 253, 0, 12}},
      {[](auto& bytes) { Expand::WriteEulerAngles(bytes, {0, 359.9f, 90}); }, {0, 240, 60}},
      {[](auto& bytes) { Expand::WriteDictionaryOfMap(bytes, {{7, 200, -2}}); },
       {0, 0, 0, 1, 0, 0, 0, 7, 200, 255, 254}},
      {[](auto& bytes) { Expand::WriteIntVector2(bytes, {1, -1}); }, {0, 0, 0, 1, 255, 255, 255, 255}},
      {[](auto& bytes) { Expand::WriteVector2(bytes, {1, -2}); }, {0x3f, 0x80, 0, 0, 0xc0, 0, 0, 0}}};
  for (const auto& [write, told] : cases) {
    ByteWriter bytes;
    write(bytes);
    EXPECT_EQ(bytes.bytes, told);
  }
}

TEST(ByteArrayExpand, ListsThatCantBeThereFail) {
  // A count of -1, a count of 2147483647 with nothing behind it, and a map that holds the key 7
  // twice.
  const Bytes negative{255, 255}, endless{127, 255, 255, 255},
      twice{0, 0, 0, 2, 0, 0, 0, 7, 1, 0, 0, 0, 0, 0, 7, 1, 0, 0};
  ByteReader shorts(negative), ints(endless), map(twice);
  EXPECT_TRUE(Expand::ReadShortArray(shorts).empty() && shorts.Failed());
  EXPECT_TRUE(Expand::ReadIntArray(ints).empty() && ints.Failed());
  Expand::ReadDictionaryOfMap(map);
  EXPECT_TRUE(map.Failed());
}

class FightLinkExpandTest : public testing::Test {
 protected:
  void SetUp() override {
    client.sockets.isConnected = true;
    client.sockets.tcp = client.sockets.udp = [this](const Bytes& packet) { sent = packet; };
    SetLogListener([this](LogLevel, std::string_view line) { log += line; });
  }
  void TearDown() override { SetLogListener({}); }
  static FightLinkExpand::Request Asking(size_t size, bool isUdp = false) {
    FightLinkExpand::Request request{.name = "JoinServer"};
    request.message = {.targetController = 1, .id = 13, .isUdp = isUdp};
    // Nothing in it repeats, so that it stays long.
    Bytes content(size);
    // noise runs through a multiplicative generator, and each byte is taken after dropping the
    // lowest eight bits: 1 becomes 48271, which gives 188. The product needs more than 32 bits, so
    // noise relies on a wide size_t.
    for (size_t i = 0, noise = 1; i < size; ++i)
      content[i] = static_cast<uint8_t>((noise = noise * 48271 % 0x7fffffff) >> 8);
    request.message.content->Put("raw", content);
    return request;
  }
  // The packet behind its head.
  GameObject::Ptr Packet(size_t head) const { return GameObject::ReadFrom(std::span(sent).subspan(head)); }
  FightLinkExpand::Client client;
  Bytes sent;
  std::string log;
};

TEST_F(FightLinkExpandTest, APacketTellsItsLengthAndHowItIsPacked) {
  FightLinkExpand::SendExpand(client, Asking(10));
  // A small packet has a head of three bytes: a zero, then the length of the rest in 16 bits.
  ByteReader head(sent);
  EXPECT_EQ(head.U8(), 0);
  EXPECT_EQ(head.U16(), head.Left());
  ASSERT_TRUE(Packet(3));
  EXPECT_EQ(Packet(3)->GetByte("c"), 1);
  EXPECT_EQ(Packet(3)->GetShort("a"), 13);
  EXPECT_EQ(Packet(3)->GetObject("p")->GetBytes("raw").size(), 10U);

  // UDP requests have a count of their own: the first gets 0 although a request has gone out over
  // TCP before it.
  for (const int64_t number : {0, 1}) {
    FightLinkExpand::SendExpand(client, Asking(10, true));
    EXPECT_EQ(Packet(3)->GetInt("u"), -1);
    EXPECT_EQ(Packet(3)->GetLong("i"), number);
  }

  client.sockets.maxMessageSize = 100000;
  FightLinkExpand::SendExpand(client, Asking(70000));
  // Too long for 16 bits and compressed, this packet has a head of five bytes: a first byte that
  // isn't zero and a 32-bit length.
  ByteReader longer(sent);
  EXPECT_NE(longer.U8(), 0);
  EXPECT_EQ(longer.U32(), longer.Left());
  Bytes plain(80000);
  uLongf size = plain.size();
  ASSERT_EQ(uncompress(plain.data(), &size, sent.data() + 5, sent.size() - 5), Z_OK);
  plain.resize(size);
  EXPECT_TRUE(GameObject::ReadFrom(plain));
}

TEST_F(FightLinkExpandTest, WhatCantBeSentIsLogged) {
  FightLinkExpand::SendExpand(client, Asking(70000));
  EXPECT_THAT(log, testing::ContainsRegex("Message size is too big: 70[0-9]+, the server limit is: 65536"));
  auto wrong = Asking(1);
  wrong.validate = [](const auto&) { throw FightLinkExpand::ValidationError("no room", {"a", "b"}); };
  FightLinkExpand::SendExpand(client, wrong);
  EXPECT_THAT(log, testing::HasSubstr("no room\ta\n\tb\n"));
  client.sockets.isConnected = false;
  FightLinkExpand::SendExpand(client, Asking(1));
  EXPECT_THAT(log, testing::HasSubstr("You are not connected. Request cannot be sent: JoinServer"));
  EXPECT_TRUE(sent.empty());
}

TEST_F(FightLinkExpandTest, OneRoomIsJoinedAtATime) {
  auto join = Asking(1);
  join.joinsRoom = true;
  FightLinkExpand::SendExpand(client, join);
  // Emptying sent here makes the next check see only the second attempt, which is held back
  // because no answer to the first has come.
  EXPECT_FALSE(std::exchange(sent, {}).empty());
  FightLinkExpand::SendExpand(client, join);
  EXPECT_TRUE(sent.empty());
}

}  // namespace
