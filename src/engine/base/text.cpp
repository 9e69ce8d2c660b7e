/*
 * Formats, parses, cuts and encodes UTF-8 text alike under every locale, because numbers pass
 * through to_chars and from_chars and case changes touch ASCII letters only. FormatList copies
 * plain text and writes each placeholder by the kind of its argument and its form, with the Append
 * helpers for numbers. The strict parsers demand that the whole trimmed text is a number, and the
 * lenient ones turn a failure into 0. ToCodepoints is the one UTF-8 decoder; counting and
 * validating are built on it. Split and Trim return views into the caller's text, which must
 * outlive them.
 */
#include "engine/base/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

namespace {

// More than anybody shows: formats come from tables too.
constexpr int mostDigits = 50;

// Length of a character by its first byte.
size_t CharacterLength(char first) {
  // A stray continuation byte counts as 2 here. ToCodepoints therefore tests the first byte
  // itself, and Split cuts the length at the end of the text.
  const auto byte = static_cast<uint8_t>(first);
  return byte < 0x80 ? 1 : byte < 0xE0 ? 2 : byte < 0xF0 ? 3 : 4;
}

// Takes ASCII blanks only: the space, and tab to carriage return. A full-width space stays.
std::string_view TrimSpaces(std::string_view text) {
  while (!text.empty() && (text.front() == ' ' || (text.front() >= '\t' && text.front() <= '\r')))
    text.remove_prefix(1);
  while (!text.empty() && (text.back() == ' ' || (text.back() >= '\t' && text.back() <= '\r'))) text.remove_suffix(1);
  return text;
}

// Without blanks, and without the plus that from_chars doesn't know.
std::string_view NumberText(std::string_view text) {
  text = TrimSpaces(text);
  // "+-5" keeps its plus, so that from_chars refuses it instead of reading -5.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  return text;
}

void AppendInteger(std::string& out, int64_t value, bool isUnsigned = false, int base = 10) {
  char digits[24];
  // Unsigned 64-bit values travel as the bits of an int64_t and are turned back here. The longest
  // result, the smallest int64_t in decimal, takes 20 characters.
  const auto end = isUnsigned ? std::to_chars(digits, digits + 24, static_cast<uint64_t>(value), base)
                              : std::to_chars(digits, digits + 24, value, base);
  out.append(digits, end.ptr);
}

// Halves are rounded away from zero, as people do.
void AppendFixed(std::string& out, double value, int decimals) {
  // The largest double has 309 digits before the point; sign, point and 50 decimals still fit.
  char digits[400];
  decimals = std::min(decimals, mostDigits);
  const double scale = std::pow(10.0, decimals);
  const double scaled = value * scale;
  // to_chars alone would write 0.125 with two decimals as 0.12, since it sends exact ties to the
  // even digit. Here 12.5 is rounded to 13 first, which gives 0.13. From 1e15 on hardly any
  // fraction is left to round, and the test also keeps infinity and NaN out.
  if (std::abs(scaled) < 1e15) value = std::round(scaled) / scale;
  // Rounding -0.001 to two decimals leaves a negative zero, which would print as "-0.00".
  const auto end = std::to_chars(digits, digits + 400, value == 0 ? 0.0 : value, std::chars_format::fixed, decimals);
  out.append(digits, end.ptr);
}

// "0.0", "#0.00", "000": digits before and after the point; "#" after the point drops trailing zeros.
void AppendPattern(std::string& out, double value, std::string_view pattern) {
  const size_t point = pattern.find('.');
  const std::string_view whole = pattern.substr(0, point);
  const std::string_view fraction = point == std::string_view::npos ? std::string_view() : pattern.substr(point + 1);
  // The value is first written with as many decimals as the pattern has characters after the
  // point, then cut back to the zeros: "0.0#" turns 2.5 into "2.50" and then "2.5".
  const auto needed = static_cast<size_t>(std::count(fraction.begin(), fraction.end(), '0'));
  std::string text;
  AppendFixed(text, value, static_cast<int>(fraction.size()));
  if (!fraction.empty()) {
    const size_t dot = text.find('.');
    while (text.size() - dot - 1 > needed && text.back() == '0') text.pop_back();
    // With "0.#" a 3 has become "3." by now.
    if (text.back() == '.') text.pop_back();
  }
  const auto digits = static_cast<size_t>(std::count(whole.begin(), whole.end(), '0'));
  const size_t sign = text[0] == '-' ? 1 : 0;
  const size_t length = std::min(text.find('.'), text.size()) - sign;
  // Zeros go in behind the sign: "000" makes -7 into "-007".
  if (length < digits) text.insert(sign, digits - length, '0');
  // A pattern without a zero before the point shows none: "#.00" writes 0.5 as ".50".
  if (digits == 0 && text.substr(sign, 2) == "0.") text.erase(sign, 1);
  out += text;
}

}  // namespace

std::string FormatList(std::string_view format, std::span<const FormatArg> args) {
  std::string out;
  out.reserve(format.size() + args.size() * 8);
  size_t next = 0;
  for (size_t i = 0; i < format.size();) {
    const size_t brace = format.find_first_of("{}", i);
    out.append(format.substr(i, brace - i));
    if (brace == std::string_view::npos) break;
    if (brace + 1 < format.size() && format[brace + 1] == format[brace]) {
      out += format[brace];
      i = brace + 2;
      continue;
    }
    // A lone "}" or a "{" that is never closed is ordinary text.
    const size_t close = format[brace] == '{' ? format.find('}', brace) : std::string_view::npos;
    if (close == std::string_view::npos) {
      out += format[brace];
      i = brace + 1;
      continue;
    }
    const std::string_view inside = format.substr(brace + 1, close - brace - 1);
    const size_t colon = inside.find(':');
    const std::string_view number = inside.substr(0, colon);
    const std::string_view form = colon == std::string_view::npos ? std::string_view() : inside.substr(colon + 1);
    size_t index = next;
    bool known = number.empty();
    if (!known) {
      // The number must fill the whole place before the colon, so "{name}" and "{1x}" stay as they
      // stand.
      const auto read = std::from_chars(number.data(), number.data() + number.size(), index);
      known = read.ec == std::errc() && read.ptr == number.data() + number.size();
    }
    if (!known || index >= args.size()) {
      out.append(format.substr(brace, close - brace + 1));
      i = close + 1;
      continue;
    }
    // Numbered placeholders don't move the count: "{} {0} {}" takes arguments 0, 0 and 1.
    if (number.empty()) ++next;
    i = close + 1;

    const FormatArg& arg = args[index];
    const int digits = form.size() > 1 ? std::clamp(ToInt(form.substr(1)), 0, mostDigits) : 0;
    const bool isNumber = arg.kind != FormatArg::Text && arg.kind != FormatArg::Bool && arg.kind != FormatArg::Char;
    const bool isFloat = arg.kind == FormatArg::Float || arg.kind == FormatArg::Double;
    if (!form.empty() && isNumber) {
      const double value = isFloat ? arg.number : static_cast<double>(arg.integer);
      if ((form[0] == 'D' || form[0] == 'X') && !isFloat) {
        std::string text;
        AppendInteger(text, arg.integer, arg.kind == FormatArg::Unsigned || form[0] == 'X', form[0] == 'X' ? 16 : 10);
        const size_t sign = text[0] == '-' ? 1 : 0;
        // The sign is not counted as a digit: "D3" makes -7 into "-007".
        if (text.size() - sign < static_cast<size_t>(digits))
          text.insert(sign, static_cast<size_t>(digits) - text.size() + sign, '0');
        out += form[0] == 'X' ? Upper(text) : text;
      } else if (form[0] == 'F') {
        AppendFixed(out, value, form.size() > 1 ? digits : 2);
      } else {
        AppendPattern(out, value, form);
      }
      continue;
    }
    switch (arg.kind) {
      case FormatArg::Bool:
        out += arg.integer ? "true" : "false";
        break;
      case FormatArg::Char:
        out += static_cast<char>(arg.integer);
        break;
      case FormatArg::Integer:
        AppendInteger(out, arg.integer);
        break;
      case FormatArg::Unsigned:
        AppendInteger(out, arg.integer, true);
        break;
      case FormatArg::Float:
        out += FloatText(static_cast<float>(arg.number));
        break;
      case FormatArg::Double: {
        char text[32];
        out.append(text, std::to_chars(text, text + 32, arg.number).ptr);
        break;
      }
      case FormatArg::Text:
        out.append(arg.text);
        break;
    }
  }
  return out;
}

std::string FloatText(float value) {
  char text[32];
  return std::string(text,
                     std::to_chars(text, text + 32, value == 0 ? 0.0f : value, std::chars_format::general, 7).ptr);
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> pieces;
  size_t start = 0;
  for (size_t i = 0; i < text.size();) {
    // Steps by whole characters, so that one byte of a Chinese separator can't match inside
    // another character. The limit covers a character cut off at the end of the text.
    const size_t length = std::min(CharacterLength(text[i]), text.size() - i);
    if (separators.find(text.substr(i, length)) != std::string_view::npos) {
      pieces.push_back(text.substr(start, i - start));
      start = i + length;
    }
    i += length;
  }
  // The rest is added even when empty, so "a," on "," gives two pieces and an empty text gives
  // one.
  pieces.push_back(text.substr(start));
  return pieces;
}

std::string Join(std::span<const std::string> pieces, std::string_view separator) {
  std::string out;
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (i) out += separator;
    out += pieces[i];
  }
  return out;
}

std::string_view Trim(std::string_view text) { return TrimSpaces(text); }

std::string Replace(std::string text, std::string_view from, std::string_view to) {
  // An empty `from` is found at every position, so with an empty `to` the loop would never
  // advance.
  if (from.empty()) return text;
  // The search goes on behind the inserted text; otherwise replacing "a" by "aa" would never end.
  for (size_t i = text.find(from); i != std::string::npos; i = text.find(from, i + to.size()))
    text.replace(i, from.size(), to);
  return text;
}

std::string Lower(std::string_view text) {
  std::string out(text);
  for (char& c : out)
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 32);
  return out;
}

std::string Upper(std::string_view text) {
  std::string out(text);
  for (char& c : out)
    if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 32);
  return out;
}

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

std::optional<int64_t> ParseInt(std::string_view text) {
  text = NumberText(text);
  int64_t value;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
  if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return std::nullopt;
  return value;
}

std::optional<double> ParseFloat(std::string_view text) {
  text = NumberText(text);
  double value;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
  // from_chars also reads "inf" and "nan", which are no numbers for the callers.
  if (read.ec != std::errc() || read.ptr != text.data() + text.size() || !std::isfinite(value)) return std::nullopt;
  return value;
}

int32_t ToInt(std::string_view text) {
  // Read with 64 bits first, so that 3000000000 is seen as out of range and gives 0 instead of a
  // wrapped number.
  const int64_t value = ParseInt(text).value_or(0);
  return value < std::numeric_limits<int32_t>::min() || value > std::numeric_limits<int32_t>::max()
             ? 0
             : static_cast<int32_t>(value);
}

int64_t ToLong(std::string_view text) { return ParseInt(text).value_or(0); }

float ToFloat(std::string_view text) {
  text = NumberText(text);
  // Read as a float at once: rounding twice may differ in the last digit.
  float value;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
  return read.ec == std::errc() && read.ptr == text.data() + text.size() && std::isfinite(value) ? value : 0;
}

std::u32string ToCodepoints(std::string_view text) {
  std::u32string out;
  out.reserve(text.size());
  for (size_t i = 0; i < text.size();) {
    const auto first = static_cast<uint8_t>(text[i]);
    const size_t length = CharacterLength(text[i]);
    char32_t code = first;
    // C0 and C1 could only start forms that are too long, and F5 upwards lies beyond the last
    // character.
    bool valid = first < 0x80 || (first >= 0xC2 && first < 0xF5 && i + length <= text.size());
    if (valid && length > 1) {
      code = first & (0xFF >> (length + 1));
      for (size_t k = 1; k < length; ++k) {
        const auto byte = static_cast<uint8_t>(text[i + k]);
        if ((byte & 0xC0) != 0x80) valid = false;
        // Each further byte adds six bits: E4 B8 AD gives 4, then 0x138, then 0x4E2D.
        code = code << 6 | (byte & 0x3F);
      }
      // Too long a form, surrogates, beyond the last character.
      if ((length == 3 && code < 0x800) || (length == 4 && code < 0x10000) || code > 0x10FFFF ||
          (code >= 0xD800 && code < 0xE000))
        valid = false;
    }
    out += valid ? code : U'\uFFFD';
    // After a broken start only one byte is skipped, so that a good character right behind it is
    // still read.
    i += valid ? length : 1;
  }
  return out;
}

std::string FromCodepoints(std::u32string_view text) {
  std::string out;
  for (const char32_t code : text) {
    if (code < 0x80) {
      out += static_cast<char>(code);
    } else if (code < 0x800) {
      out += static_cast<char>(0xC0 | code >> 6);
      out += static_cast<char>(0x80 | (code & 0x3F));
    } else if (code < 0x10000) {
      out += static_cast<char>(0xE0 | code >> 12);
      out += static_cast<char>(0x80 | (code >> 6 & 0x3F));
      out += static_cast<char>(0x80 | (code & 0x3F));
    } else {
      out += static_cast<char>(0xF0 | code >> 18);
      out += static_cast<char>(0x80 | (code >> 12 & 0x3F));
      out += static_cast<char>(0x80 | (code >> 6 & 0x3F));
      out += static_cast<char>(0x80 | (code & 0x3F));
    }
  }
  return out;
}

size_t CharacterCount(std::string_view text) { return ToCodepoints(text).size(); }

// Decoding and encoding again gives back valid text byte for byte, whereas a broken byte returns
// as the three bytes of U+FFFD. A U+FFFD that was really in the text survives and counts as valid.
bool IsValidUtf8(std::string_view text) {
  const std::u32string codes = ToCodepoints(text);
  return FromCodepoints(codes) == text;
}

std::string Hex(std::span<const uint8_t> bytes) {
  static constexpr char digits[] = "0123456789abcdef";
  std::string out;
  out.reserve(bytes.size() * 2);
  for (const uint8_t byte : bytes) {
    out += digits[byte >> 4];
    out += digits[byte & 15];
  }
  return out;
}

std::optional<std::vector<uint8_t>> FromHex(std::string_view text) {
  if (text.size() % 2) return std::nullopt;
  std::vector<uint8_t> out(text.size() / 2);
  for (size_t i = 0; i < out.size(); ++i) {
    const char* digits = text.data() + i * 2;
    const auto read = std::from_chars(digits, digits + 2, out[i], 16);
    // Both digits must be consumed: from_chars would accept "4g" as 4 and stop.
    if (read.ec != std::errc() || read.ptr != digits + 2) return std::nullopt;
  }
  return out;
}

static constexpr std::string_view base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64(std::span<const uint8_t> bytes) {
  std::string out;
  for (size_t i = 0; i < bytes.size(); i += 3) {
    const size_t left = std::min<size_t>(3, bytes.size() - i);
    const uint32_t group =
        static_cast<uint32_t>(bytes[i]) << 16 | (left > 1 ? bytes[i + 1] : 0) << 8 | (left > 2 ? bytes[i + 2] : 0);
    // A group of n bytes needs n + 1 digits, the rest is padding: the single byte 0x41 gives
    // "QQ==".
    for (size_t k = 0; k < 4; ++k) out += k <= left ? base64Digits[group >> (18 - 6 * k) & 63] : '=';
  }
  return out;
}

std::optional<std::vector<uint8_t>> FromBase64(std::string_view text) {
  text = TrimSpaces(text);
  if (text.size() % 4) return std::nullopt;
  size_t padding = 0;
  while (padding < 2 && !text.empty() && text.back() == '=') {
    text.remove_suffix(1);
    ++padding;
  }
  std::vector<uint8_t> out;
  uint32_t group = 0;
  int bits = 0;
  for (const char c : text) {
    const size_t digit = base64Digits.find(c);
    if (digit == std::string_view::npos) return std::nullopt;
    group = group << 6 | static_cast<uint32_t>(digit);
    bits += 6;
    if (bits >= 8) {
      bits -= 8;
      // The cast keeps the newest whole byte, and older bits may run off the top of the group. For
      // "QQ==" 12 bits hold 0x410, which yields 0x41; the four bits left over are dropped.
      out.push_back(static_cast<uint8_t>(group >> bits));
    }
  }
  return out;
}
