// Text and numbers, the same on every machine and in every language setting.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// One argument of Format, whatever its type.
class FormatArg {
 public:
  template <class T>
  FormatArg(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      kind = Bool, integer = value;
    } else if constexpr (std::is_same_v<T, char>) {
      kind = Char, integer = value;
    } else if constexpr (std::is_enum_v<T>) {
      kind = Integer, integer = static_cast<int64_t>(value);
    } else if constexpr (std::is_integral_v<T>) {
      kind = std::is_unsigned_v<T> && sizeof(T) == 8 ? Unsigned : Integer, integer = static_cast<int64_t>(value);
    } else if constexpr (std::is_floating_point_v<T>) {
      kind = sizeof(T) == 4 ? Float : Double, number = static_cast<double>(value);
    } else {
      kind = Text, text = value;
    }
  }

 private:
  friend std::string FormatList(std::string_view, std::span<const FormatArg>);
  enum Kind { Bool, Char, Integer, Unsigned, Float, Double, Text } kind;
  int64_t integer = 0;
  double number = 0;
  std::string_view text;
};

std::string FormatList(std::string_view format, std::span<const FormatArg> args);

// "{}" and "{0}" take arguments, "{{" and "}}" are braces. A colon brings a form: "D2" zero-padded whole number, "F1"
// fixed decimals, "0.0", "#0.00", "X2" hexadecimal. A placeholder without its argument stands as it is.
template <class... Args>
std::string Format(std::string_view format, const Args&... args) {
  const FormatArg list[sizeof...(Args) + 1] = {FormatArg(args)..., FormatArg(0)};
  return FormatList(format, {list, sizeof...(Args)});
}

// Shortest text that reads back as the same float, at most 7 significant digits, always with ".".
std::string FloatText(float value);

// Pieces between separators, empty ones included: "a||b" on "|" has three. An empty text has one empty piece.
// `separators` holds whole characters, also Chinese ones.
std::vector<std::string_view> Split(std::string_view text, std::string_view separators);
std::string Join(std::span<const std::string> pieces, std::string_view separator);
std::string_view Trim(std::string_view text);
std::string Replace(std::string text, std::string_view from, std::string_view to);
std::string Lower(std::string_view text);
std::string Upper(std::string_view text);
bool Contains(std::string_view text, std::string_view part);

// Strict: the whole text, blanks around it allowed, or nothing.
std::optional<int64_t> ParseInt(std::string_view text);
std::optional<double> ParseFloat(std::string_view text);
// Lenient: 0 when the text is no number of that range.
int32_t ToInt(std::string_view text);
int64_t ToLong(std::string_view text);
float ToFloat(std::string_view text);

// Unicode: characters of a UTF-8 text, broken bytes read as U+FFFD.
std::u32string ToCodepoints(std::string_view text);
std::string FromCodepoints(std::u32string_view text);
size_t CharacterCount(std::string_view text);
bool IsValidUtf8(std::string_view text);

std::string Hex(std::span<const uint8_t> bytes);
std::optional<std::vector<uint8_t>> FromHex(std::string_view text);
std::string Base64(std::span<const uint8_t> bytes);
std::optional<std::vector<uint8_t>> FromBase64(std::string_view text);
