/*
 * Writes JSON values and parses them again, then tries texts that must be refused and values read
 * as another type. Whatever a value holds, its text has to parse. Parsing is strict about syntax,
 * while the getters convert where they can and otherwise give the caller's fallback.
 */
#include "engine/base/json.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

TEST(JsonValues, ComeBackAsTheyWereWritten) {
  const Json json = Json::Of({{"z", 1},
                              {"a", Json::List({nullptr, true, -2.5, "墨\"\\\n\x01"})},
                              {"empty", Json(Json::Object())},
                              {"long", INT64_MIN},
                              {"third", 1.0 / 3}});
  EXPECT_EQ(Json::Parse(json.Text()), json);
  // Indentation must not change the value.
  EXPECT_EQ(Json::Parse(json.Text(2)), json);
  // Members keep the order they were given in, and a float is written with its own few digits, not
  // those of the double it widens to.
  EXPECT_EQ(Json::Of({{"z", 1}, {"a", Json::List({0.1f, 2})}}).Text(), R"({"z":1,"a":[0.1,2]})");
  EXPECT_EQ(Json::Of({{"z", Json::List({1})}}).Text(1), "{\n \"z\": [\n  1\n ]\n}");
}

// A record that can be written but not read again is lost.
TEST(JsonValues, CanAlwaysBeReadAgain) {
  const double most = std::numeric_limits<double>::infinity();
  // JSON has no infinity and no NaN, and both strings break off inside a character of three bytes.
  const Json json = Json::Of({{"infinite", most}, {"none", std::nan("")}, {"cut\xE5", "墨\xE5\xA2"}, {"kept", 7}});
  const auto read = Json::Parse(json.Text());
  ASSERT_TRUE(read) << json.Text();
  EXPECT_EQ((*read)["kept"].Int(), 7);
  EXPECT_EQ((*read)["infinite"].Number(), 0);
  // Each stray byte becomes one replacement character, in keys as in values.
  EXPECT_EQ((*read)["cut\uFFFD"].String(), "墨\uFFFD\uFFFD");
}

TEST(JsonValues, RefuseWhatIsNoJson) {
  const auto nested = [](size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  // 200 levels are the limit. It also has to stop the 100000 brackets below before the stack runs
  // out.
  EXPECT_TRUE(Json::Parse(nested(200)));
  for (const std::string& text : {std::string(), std::string("{"), std::string("[1,]"), std::string("{} x"),
                                  std::string("\"\xE5\""), std::string("1e999"), nested(201), std::string(100000, '[')})
    EXPECT_FALSE(Json::Parse(text)) << text.substr(0, 20);
}

TEST(JsonValues, AreReadLeniently) {
  const Json json = *Json::Parse(
      R"( {"text":"12","part":"1.5","big":18446744073709551615,"on":"True","word":"x","no":null,"n":3.9,"n":4.9} )");
  EXPECT_EQ(json["text"].Int(), 12);
  EXPECT_EQ(json["part"].Float(), 1.5f);
  EXPECT_EQ(json["big"].Number(), 18446744073709551615.0);
  // 2^64 - 1 fits a double roughly but no signed 64-bit integer, so the fallback is returned.
  EXPECT_EQ(json["big"].Int(-1), -1) << "beyond its range";
  EXPECT_TRUE(json["on"].Bool());
  EXPECT_EQ(json["word"].Int(5), 5);
  EXPECT_EQ(json["no"].String("none"), "none");
  EXPECT_EQ(json["n"].Int(), 4) << "the last of two";
  EXPECT_EQ(json["n"].String(), "4.9");
  // A missing member reads as an empty value that can be indexed further.
  EXPECT_EQ(json["missing"]["deeper"][3].Int(), 0);
}

}  // namespace
