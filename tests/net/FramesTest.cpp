/*
 * Pins down the bytes of strings, requests and answers by comparing them with literal hex, then
 * shows that the stream readers find the messages again however the bytes are cut. Whole frames
 * are joined and handed over through Add, and Next is drained after each Add because one piece can
 * end several messages.
 */
#include "net/Frames.h"

#include <gtest/gtest.h>

#include "engine/base/text.h"

namespace {

Bytes Of(std::string_view hex) { return FromHex(hex).value(); }

TEST(Frames, TextsOnTheWire) {
  // A zero byte becomes c080, and a character beyond ffff becomes two surrogates of three bytes
  // each: U+1F600 is d83d de00, so six bytes.
  const struct {
    std::string text;
    const char* hex;
  } cases[] = {
      {"", "0000"}, {std::string(1, '\0'), "0002c080"}, {"中", "0003e4b8ad"}, {"\xF0\x9F\x98\x80", "0006eda0bdedb880"}};
  for (const auto& [text, hex] : cases) {
    Client2ServerWriteBytes writer;
    EXPECT_TRUE(writer.WriteUTF(text));
    EXPECT_EQ(Hex(writer.bytes), hex);
    EXPECT_EQ(Server2ClientReadBytes(writer.bytes).readUTF(), text);
  }
  Client2ServerWriteBytes writer;
  EXPECT_TRUE(writer.WriteUTF(std::string(65535, 'a')));
  EXPECT_FALSE(writer.WriteUTF(std::string(65536, 'a')));
  // In turn: 41 can't continue c0, 80 can't begin a character, three bytes are announced but two
  // come, f0 isn't used in this encoding, and nothing follows the length.
  for (const char* broken : {"0002c041", "000180", "0003e4b8", "0001f0", "0005"})
    EXPECT_FALSE(Server2ClientReadBytes(Of(broken)).readUTF()) << broken;
}

TEST(Frames, Requests) {
  EXPECT_EQ(Hex(*Frames::Request(800, R"({"username":"abc"})")),
            "0017080320"
            "0012"
            "7b22757365726e616d65223a22616263227d");
  // The content is 1 + 2 + 2 + 2 = 7 bytes; a zero byte fills it up to 8 and is counted in the
  // length.
  EXPECT_EQ(Hex(*Frames::Request(7, "{}")),
            "0008"
            "080007"
            "00027b7d"
            "00");
  // Five bytes precede the text, and 65530 + 5 = 65535 is the most that two length bytes hold.
  EXPECT_TRUE(Frames::Request(7, std::string(65530, 'a')));
  EXPECT_FALSE(Frames::Request(7, std::string(65531, 'a')));

  RequestStream stream;
  Bytes all = *Frames::Login("@s1", "quick_#26#1", 1, R"({"a":1})");
  for (const Bytes& more : {*Frames::Request(11, R"({"tp":2})"), *Frames::Request(8, "{}")})
    all.insert(all.end(), more.begin(), more.end());
  std::vector<int> commands;
  for (const uint8_t byte : all) {
    stream.Add({byte});
    while (const auto message = stream.Next()) {
      commands.push_back(message->command);
      if (message->command == 1) {
        EXPECT_EQ(message->session, "s1");
        EXPECT_EQ(message->route, "quick_#26#1");
      }
    }
  }
  EXPECT_EQ(commands, (std::vector{1, 11, 8}));
}

TEST(Frames, AnswersHoweverTheyAreCut) {
  EXPECT_EQ(Hex(Frames::Answer(800, R"({"h":1})")),
            "00"
            "0000000d"
            "0000"
            "0320"
            "0000"
            "7b2268223a317d");
  Bytes all;
  for (int i = 0; i < 3; ++i) {
    const Bytes one = Frames::Answer(i, std::string(static_cast<size_t>(i) * 100, 'x'));
    all.insert(all.end(), one.begin(), one.end());
  }
  // The frames are 11, 111 and 211 bytes long, so pieces of 1, 8, 15 and so on up to 330 bytes cut
  // through headers as well as texts.
  for (size_t piece = 1; piece <= all.size(); piece += 7) {
    AnswerStream stream;
    size_t read = 0;
    for (size_t i = 0; i < all.size(); i += piece) {
      stream.Add(Bytes(all.begin() + static_cast<ptrdiff_t>(i),
                       all.begin() + static_cast<ptrdiff_t>(std::min(i + piece, all.size()))));
      while (const auto message = stream.Next()) {
        EXPECT_EQ(message->command, static_cast<int>(read));
        EXPECT_EQ(message->json.size(), read++ * 100);
      }
    }
    EXPECT_EQ(read, 3u) << piece;
  }
  // Read as signed, the first is -1; 3 is less than the six bytes that precede the text, and the
  // other two are too large. The stream has to report this instead of waiting for more bytes.
  for (const char* length : {"ffffffff", "00000003", "00030d40", "7fffffff"}) {
    AnswerStream stream;
    stream.Add(Of(std::string("00") + length + "0000000000000000"));
    EXPECT_FALSE(stream.Next());
    EXPECT_TRUE(stream.Broken()) << length;
  }
}

}  // namespace
