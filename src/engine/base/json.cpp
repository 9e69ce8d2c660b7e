/*
 * Reads JSON text into Json values, writes them back and converts between their kinds. Parse feeds
 * the parser's events to Builder, which keeps a stack of open arrays and objects and hands each
 * finished one to its parent; Text walks a value recursively through Append. The typed readers
 * fall back when a value can't be converted, and lookups that miss return references to shared
 * empty values. Objects are vectors of pairs, so order is kept and finding a key is a linear scan.
 */
#include "engine/base/json.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/base/maths.h"
#include "engine/base/text.h"

namespace {

// Builds our value from the parser's events. Deeper texts than this are refused: nobody sends them in good faith.
constexpr size_t depthLimit = 200;

class Builder final : public nlohmann::json_sax<nlohmann::json> {
 public:
  Json result;

  bool null() override { return Put(nullptr); }
  bool boolean(bool value) override { return Put(value); }
  bool number_integer(int64_t value) override { return Put(value); }
  bool number_unsigned(uint64_t value) override {
    // The integer kind is signed: 9223372036854775808, one above INT64_MAX, becomes a double, and
    // larger numbers may be rounded.
    return value <= INT64_MAX ? Put(static_cast<int64_t>(value)) : Put(static_cast<double>(value));
  }
  bool number_float(double value, const std::string&) override { return Put(value + 0.0); }  // no "-0"
  bool string(std::string& value) override { return Put(Json(std::move(value))); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(false); }
  bool key(std::string& value) override {
    // The key waits in its own level while a nested value is built in the levels above, until Put
    // joins the two.
    open.back().key = std::move(value);
    return true;
  }
  bool end_object() override { return Close(); }
  bool start_array(size_t) override { return Open(true); }
  bool end_array() override { return Close(); }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }

 private:
  struct Level {
    bool isArray;
    Json::Array items;
    Json::Object members;
    std::string key;  // of the member that comes next
  };
  // Stores a finished value: with no level open it is the whole result, otherwise it goes into the
  // innermost one. Returning true lets the parser go on; false from a handler stops it and makes
  // Parse return nothing.
  bool Put(Json value) {
    if (open.empty())
      result = std::move(value);
    else if (open.back().isArray)
      open.back().items.push_back(std::move(value));
    else
      open.back().members.emplace_back(std::move(open.back().key), std::move(value));
    return true;
  }
  bool Open(bool isArray) {
    // With 200 levels open, the next bracket ends the parse. This also bounds how deep Append
    // recurses for a parsed value.
    if (open.size() >= depthLimit) return false;
    open.push_back({.isArray = isArray});
    return true;
  }
  bool Close() {
    // The level must leave the stack first, so that Put finds the parent on top and not the level
    // being closed.
    Level level = std::move(open.back());
    open.pop_back();
    if (level.isArray) return Put(std::move(level.items));
    JoinEqual(level.members);
    return Put(std::move(level.members));
  }
  // Of members with one key, the last value counts, in the place of the first.
  static void JoinEqual(Json::Object& members) {
    std::unordered_map<std::string_view, size_t> places;
    size_t kept = 0;
    for (Json::Member& member : members) {
      const auto known = places.find(member.first);
      if (known != places.end()) {
        // For a:1, b:2, a:3 the third member puts 3 into place 0 and `kept` stays 2, so the resize
        // leaves a:3, b:2.
        members[known->second].second = std::move(member.second);
        continue;
      }
      // Until a duplicate turns up, a member is already in its place, and moving it onto itself
      // could empty it.
      if (&members[kept] != &member) members[kept] = std::move(member);
      // The map holds views into the keys, so a key is entered after its move. Places below `kept`
      // get new values but their keys stay put, which keeps the views valid.
      places.emplace(members[kept].first, kept);
      ++kept;
    }
    members.resize(kept);
  }
  std::vector<Level> open;
};

// Broken characters are replaced: with them nobody could read any of the JSON again.
void AppendText(std::string& out, const std::string& text) {
  out += '"';
  for (const char c : IsValidUtf8(text) ? text : FromCodepoints(ToCodepoints(text))) {
    switch (c) {
      case '"':
        out += "\\\"";
        break;
      case '\\':
        out += "\\\\";
        break;
      case '\n':
        out += "\\n";
        break;
      case '\r':
        out += "\\r";
        break;
      case '\t':
        out += "\\t";
        break;
      case '\b':
        out += "\\b";
        break;
      case '\f':
        out += "\\f";
        break;
      default:
        // Where char is signed, the bytes of a multi-byte character are negative; without the cast
        // they would count as control characters.
        if (static_cast<uint8_t>(c) < 0x20)
          out += Format("\\u00{:X2}", static_cast<int>(c));
        else
          out += c;
    }
  }
  out += '"';
}

void AppendLine(std::string& out, int indent, int level) {
  if (indent < 0) return;
  out += '\n';
  out.append(static_cast<size_t>(indent * level), ' ');
}

void Append(std::string& out, const Json& json, int indent, int level) {
  // JSON can't express NaN or infinity, so both are written as null and their value is lost on
  // reading back.
  if (json.IsNull() || (json.IsNumber() && !std::isfinite(json.Number()))) {
    out += "null";
  } else if (json.IsText()) {
    AppendText(out, json.String());
  } else if (json.IsArray() || json.IsObject()) {
    const bool isArray = json.IsArray();
    out += isArray ? '[' : '{';
    bool first = true;
    const auto separate = [&] {
      if (!first) out += ',';
      first = false;
      AppendLine(out, indent, level + 1);
    };
    // One of these two loops runs empty, as Items and Members give an empty list for the other
    // kind.
    for (const Json& item : json.Items()) {
      separate();
      Append(out, item, indent, level + 1);
    }
    for (const auto& [key, member] : json.Members()) {
      separate();
      AppendText(out, key);
      out += indent < 0 ? ":" : ": ";
      Append(out, member, indent, level + 1);
    }
    // Skipped when nothing was written, so empty ones stay [] and {} even with an indent.
    if (!first) AppendLine(out, indent, level);
    out += isArray ? ']' : '}';
  } else {
    // Only booleans and finite numbers get here. String must not call Text for them, or the two
    // would recurse without end.
    out += json.String();
  }
}

// Returned by reference for a miss, so a chain of lookups through missing keys stays valid and
// ends in null.
const Json nothing;

}  // namespace

Json::Json(const Json& other) = default;
Json::Json(Json&& other) noexcept = default;
Json& Json::operator=(const Json& other) = default;
Json& Json::operator=(Json&& other) noexcept = default;
Json::~Json() = default;
Json Json::Of(std::initializer_list<Member> members) { return Json(Object(members)); }
Json Json::List(std::initializer_list<Json> items) { return Json(Array(items)); }

// The shortest text that reads back as this float, so that 0.1f doesn't become 0.10000000149.
Json::Json(float number) : value(ParseFloat(FloatText(number)).value_or(0)) {}

std::optional<Json> Json::Parse(std::string_view text) {
  Builder builder;
  if (!nlohmann::json::sax_parse(text.begin(), text.end(), &builder)) return std::nullopt;
  return std::move(builder.result);
}

std::string Json::Text(int indent) const {
  std::string out;
  Append(out, *this, indent, 0);
  return out;
}

int Json::Int(int fallback) const {
  const int64_t number = Long(fallback);
  // The cast there and back shows whether the number fits: 3000000000 comes back as -1294967296,
  // so the fallback is given instead.
  return number == static_cast<int>(number) ? static_cast<int>(number) : fallback;
}

int64_t Json::Long(int64_t fallback) const {
  if (const auto* number = std::get_if<int64_t>(&value)) return *number;
  // Out of range doubles are clamped to the ends of int64_t and NaN gives 0, not the fallback.
  if (const auto* number = std::get_if<double>(&value)) return TruncateLong(*number);
  if (const auto* flag = std::get_if<bool>(&value)) return *flag ? 1 : 0;
  if (const auto* text = std::get_if<std::string>(&value)) {
    // Integers are tried first because a double would round large ones, such as 9007199254740993.
    if (const auto number = ParseInt(*text)) return *number;
    if (const auto number = ParseFloat(*text)) return TruncateLong(*number);
  }
  return fallback;
}

double Json::Number(double fallback) const {
  if (const auto* number = std::get_if<double>(&value)) return *number;
  if (const auto* text = std::get_if<std::string>(&value)) return ParseFloat(*text).value_or(fallback);
  // Past the test only integers and booleans are left, and Long reads both without needing its
  // fallback.
  return IsNull() || IsArray() || IsObject() ? fallback : static_cast<double>(Long());
}

bool Json::Bool(bool fallback) const {
  if (const auto* flag = std::get_if<bool>(&value)) return *flag;
  if (const auto* text = std::get_if<std::string>(&value)) {
    const std::string lower = Lower(*text);
    if (lower == "true") return true;
    if (lower == "false") return false;
    // Other text counts by its number, zero being false; text that is no number gives the
    // fallback.
    const auto number = ParseFloat(*text);
    return number ? *number != 0 : fallback;
  }
  return IsNumber() ? Number() != 0 : fallback;
}

std::string Json::String(std::string_view fallback) const {
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
  if (const auto* number = std::get_if<int64_t>(&value)) return std::to_string(*number);
  if (const auto* number = std::get_if<double>(&value)) {
    char text[32];
    // to_chars writes the shortest form that reads back the same, without a closing zero, hence
    // the length from `ptr`. 2.0 becomes 2, which Parse would read as an integer.
    return std::string(text, std::to_chars(text, text + 32, *number).ptr);
  }
  return IsNull() ? std::string(fallback) : Text();
}

// The pointer leads into the vector of members, so adding or removing members can invalidate it.
const Json* Json::Find(std::string_view key) const {
  for (const auto& [name, member] : Members())
    if (name == key) return &member;
  return nullptr;
}

const Json& Json::operator[](std::string_view key) const {
  const Json* member = Find(key);
  return member ? *member : nothing;
}

// A negative int index arrives here as a huge size_t and therefore gives null.
const Json& Json::operator[](size_t index) const {
  const Array& items = Items();
  return index < items.size() ? items[index] : nothing;
}

// `member` is a value of its own, so a member of this same object can be passed although the
// vector may reallocate.
Json& Json::Set(std::string_view key, Json member) {
  if (!IsObject()) value = Object();
  auto& members = std::get<Object>(value);
  for (auto& [name, old] : members)
    if (name == key) {
      old = std::move(member);
      return *this;
    }
  members.emplace_back(key, std::move(member));
  return *this;
}

void Json::Remove(std::string_view key) {
  if (auto* members = std::get_if<Object>(&value))
    std::erase_if(*members, [&](const Member& member) { return member.first == key; });
}

void Json::Add(Json item) {
  if (!IsArray()) value = Array();
  std::get<Array>(value).push_back(std::move(item));
}

// Texts, numbers, booleans and null have size 0.
size_t Json::Size() const { return IsObject() ? Members().size() : Items().size(); }

const Json::Array& Json::Items() const {
  static const Array none;
  const auto* items = std::get_if<Array>(&value);
  return items ? *items : none;
}

const Json::Object& Json::Members() const {
  static const Object none;
  const auto* members = std::get_if<Object>(&value);
  return members ? *members : none;
}
