/*
 * Checks formatting, the reading of numbers, splitting, UTF-8 and the two byte encodings. The
 * Parse functions take a text whole or return nothing, while the To functions give 0 for what does
 * not fit. Broken placeholders and broken bytes must give a bounded, readable result.
 */
#include "engine/base/text.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <clocale>

namespace {

using testing::ElementsAre;

TEST(Texts, TakeArgumentsInTheirForm) {
  // Placeholders without an argument or with an unknown name stay as written. D counts digits
  // without the sign, so -7 becomes -007. F rounds 2.25 up to 2.3, and -0.01 loses its minus when
  // it rounds to zero.
  const std::pair<std::string, std::string> cases[] = {
      {Format("{} and {}", 1, "b"), "1 and b"},
      {Format("{1}{0}{1}", 'a', true), "trueatrue"},
      {Format("{{{}}}", 5), "{5}"},
      {Format("{} {} {2}", 1), "1 {} {2}"},
      {Format("{name} {", 1), "{name} {"},
      {Format("{:D2}:{:D2}", 5, 123), "05:123"},
      {Format("{:D3}", -7), "-007"},
      {Format("{0:F1} {0:F0}", 2.25), "2.3 2"},
      {Format("{:F1}", -0.01), "0.0"},
      {Format("{0:0.0} {0:#0.00} {0:0.##}", 3.5f), "3.5 3.50 3.5"},
      {Format("{:000}", 7), "007"},
      {Format("{:X2}{:X2}", 10, 255), "0AFF"},
      {Format("{}", UINT64_MAX), "18446744073709551615"},
      {Format("{} {} {}", 0.1f, 0.1, 1e10f), "0.1 0.1 1e+10"},
  };
  for (const auto& [made, expected] : cases) EXPECT_EQ(made, expected);
}

// Texts with placeholders come from tables, and so from outside.
TEST(Texts, SurviveSillyForms) {
  // A width taken at its word could ask for two thousand million digits.
  for (const char* format :
       {"{:F999}", "{:F-5}", "{:D-5}", "{:X-1}", "{:D2000000000}", "{:}", "{:?}", "{:.}", "{:#}"}) {
    EXPECT_LT(Format(format, 1).size(), 200u) << format;
    EXPECT_LT(Format(format, -1.5).size(), 200u) << format;
  }
}

TEST(Texts, FloatsHaveAPointInEveryLanguage) {
  // printf and strtod would use a comma in this locale.
  std::setlocale(LC_ALL, "de_DE.UTF-8");
  EXPECT_EQ(FloatText(1.5f), "1.5");
  EXPECT_EQ(FloatText(-0.0f), "0");
  EXPECT_EQ(FloatText(1234567.8f), "1234568");
  EXPECT_EQ(ToFloat(" 1.5 "), 1.5f);
}

TEST(Texts, AreCutAtWholeCharacters) {
  EXPECT_THAT(Split("a||b", "|"), ElementsAre("a", "", "b"));
  EXPECT_THAT(Split("", "|"), ElementsAre(""));
  // Each character of the second text is a separator by itself.
  EXPECT_THAT(Split("红，蓝;绿", "，;"), ElementsAre("红", "蓝", "绿"));
  EXPECT_THAT(Split("，", "；"), ElementsAre("，")) << "they share two bytes of three";
  // What was put in is not searched again, or this would never end.
  EXPECT_EQ(Replace("aaa", "a", "aa"), "aaaaaa");
  EXPECT_EQ(CharacterCount("墨鱼!"), 3u);
}

TEST(Texts, ReadNumbersWholeOrNotAtAll) {
  EXPECT_EQ(ParseInt(" +12 "), 12);
  // The last one is one more than a signed 64-bit integer holds.
  for (const char* text : {"", " ", "1 2", "12a", "0x10", "1.0", "+-5", "9223372036854775808"})
    EXPECT_FALSE(ParseInt(text)) << text;
  EXPECT_EQ(ParseFloat("-1.5e2"), -150);
  for (const char* text : {"", "nan", "inf", "1,5", "1e999", "+-5"}) EXPECT_FALSE(ParseFloat(text)) << text;
  // Too large for 32 bits gives 0 here, not the largest int as Truncate does.
  EXPECT_EQ(ToInt("3000000000"), 0);
  EXPECT_EQ(ToLong("3000000000"), 3000000000);
}

TEST(Texts, TellBrokenBytes) {
  // A lone continuation byte, a cut character, an overlong form, a surrogate, a code point beyond
  // U+10FFFF and a byte that UTF-8 never uses.
  for (const char* text : {"\x80", "\xE5\xA2", "\xC0\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xFF"}) {
    EXPECT_FALSE(IsValidUtf8(text));
    EXPECT_EQ(ToCodepoints(text)[0], U'\uFFFD');
  }
  EXPECT_TRUE(IsValidUtf8("aé墨🦑\uFFFD"));
  EXPECT_EQ(ToCodepoints("\xE5|"), U"\uFFFD|") << "what follows is kept";
}

TEST(Texts, CarryBytes) {
  std::vector<uint8_t> bytes;
  // Lengths 0 to 4 go through every kind of base64 padding.
  for (int i = 0; i < 5; ++i) {
    EXPECT_EQ(FromBase64(Base64(bytes)), bytes);
    EXPECT_EQ(FromHex(Hex(bytes)), bytes);
    bytes.push_back(static_cast<uint8_t>(250 + i));
  }
  // These five bytes bring out both + and /, which differ between the base64 alphabets.
  EXPECT_EQ(Base64(bytes), "+vv8/f4=");
  for (const char* text : {"A", "A===", "AA=A", "AA!A"}) EXPECT_FALSE(FromBase64(text)) << text;
  for (const char* text : {"a", "0g", "-1", "+1"}) EXPECT_FALSE(FromHex(text)) << text;
}

}  // namespace
