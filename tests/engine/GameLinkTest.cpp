// Typed objects on the wire, and the link against a small server.
#include "engine/net/game_link.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/base/random.h"
#include "tests/Fixture.h"

namespace {

// One field for each kind of value the tests send. The same inner object stands under "object" and
// twice in "objects", so a reader must give back a full child at each place.
GameObject Everything() {
  GameObject inner, object;
  inner.Put("x", 1.5f);
  const auto shared = std::make_shared<GameObject>(inner);
  object.Put("bool", true).Put("byte", uint8_t{200}).Put("short", int16_t{-7}).Put("int", -70000);
  object.Put("long", int64_t{1} << 40).Put("double", 0.1).Put("text", std::string("墨")).Put("raw", Bytes{1, 2, 3});
  object.Put("bits", std::vector<bool>{true, false}).Put("shorts", std::vector<int16_t>{1, -1});
  object.Put("texts", std::vector<std::string>{"a", ""}).Put("object", shared);
  object.Put("objects", std::vector<GameObject::Ptr>{shared, shared}).Put("nothing", std::monostate());
  return object;
}

TEST(GameObject, ComesBackAsItWasAndFallsForNothing) {
  Bytes bytes;
  Everything().WriteTo(bytes);
  const GameObject::Ptr read = GameObject::ReadFrom(bytes);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Keys(), Everything().Keys());
  EXPECT_EQ(read->GetLong("long"), int64_t{1} << 40);
  EXPECT_EQ(read->GetText("text"), "墨");
  EXPECT_EQ(read->GetObjects("objects")[1]->GetFloat("x"), 1.5f);
  EXPECT_EQ(read->GetInt("text"), 0) << "another type is a missing one";
  Bytes again;
  read->WriteTo(again);
  // Writing what was read must give the same bytes, which also covers the fields not looked at one
  // by one above.
  EXPECT_EQ(again, bytes);

  // Every shorter piece has to be refused, the empty one included.
  for (size_t size = 0; size < bytes.size(); ++size) EXPECT_FALSE(GameObject::ReadFrom({bytes.data(), size})) << size;
  // Up to three bytes are replaced in each round. Some results may still be readable, so none is
  // checked: the point is that reading ends without a crash. The upper bounds given to Range must
  // be exclusive, as the first result is used as an index.
  for (int round = 0; round < 20000; ++round) {
    Bytes broken = bytes;
    for (int i = 0; i < 3; ++i)
      broken[static_cast<size_t>(Random::Range(0, static_cast<int>(broken.size())))] =
          static_cast<uint8_t>(Random::Range(0, 256));
    GameObject::ReadFrom(broken);
  }
}

class GameLinkTest : public ClientTest {};

// Answers the login, then sends every request back as a response.
TEST_F(GameLinkTest, LogsInAndAsks) {
  const int listener = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof(address);
  // The port in address is still 0, so the system picks a free one. getsockname reads it back for
  // Connect below.
  ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
  // Listening starts before the thread does, so a connection waits in the queue even if accept
  // comes later.
  listen(listener, 1);
  getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
  // Joined when the test ends. It is declared before link, so link goes first, and a closed
  // connection is what ends the loop in recv.
  std::jthread server([listener] {
    const int client = accept(listener, nullptr, nullptr);
    uint8_t head[5];
    while (recv(client, head, sizeof(head), MSG_WAITALL) == sizeof(head)) {
      // Bytes 2 and 3 hold the length, high byte first, and it counts the kind in head[4], which
      // has been read already. For example 1 and 4 mean 260, so 259 bytes are still to come.
      Bytes rest(static_cast<size_t>(head[2] << 8 | head[3]) - 1);
      recv(client, rest.data(), rest.size(), MSG_WAITALL);
      head[4] = head[4] == 0 ? 3 : 7;  // login: logged in; request: response
      send(client, head, sizeof(head), 0);
      // The body goes back untouched, so the client meets its own user name and its own n in the
      // answers.
      send(client, rest.data(), rest.size(), 0);
    }
    close(client);
  });
  GameLink link;
  std::string story;
  link.connected.Add(scope, [&](bool open) { story += open ? "open " : "closed "; });
  link.loggedIn.Add(scope, [&](const GameObject::Ptr& reply) { story += reply->GetText("user") + " "; });
  link.response.Add(scope, [&](const std::string& command, const GameObject::Ptr& p) {
    story += command + std::to_string(p->GetInt("n")) + " ";
  });
  link.ended.Add(scope, [&](const std::string& reason) { story += reason; });
  // Nothing waits between these calls, yet the story must come out in order: open, login,
  // response.
  link.Connect({.host = "127.0.0.1", .port = ntohs(address.sin_port)});
  link.Login("12", "");
  const auto parameters = std::make_shared<GameObject>();
  parameters->Put("n", 5);
  link.Request("JoinServer", parameters);
  // "open" comes from connected, "12" is the user name sent back, and "JoinServer5" is the command
  // followed by n.
  EXPECT_TRUE(RunUntil([&] { return story == "open 12 JoinServer5 "; })) << story;
  link.Disconnect();
  // No frame runs after Disconnect, so the reason has to be told within that call.
  EXPECT_TRUE(story.ends_with("client"));
  close(listener);
}

}  // namespace
