/*
 * Reads and writes values whose types are known only at run time, as text and as JSON, led by each
 * type's description. FromText and FromJson switch on the kind, check the input and write through
 * an untyped pointer; ToText and ToJson go the other way. Lists and structs recurse through the
 * descriptions of their items and fields, and vectors, rotations and colours travel through JSON
 * as text. FindStruct looks up by name the structs that TypeOf has put into a section of the
 * program.
 */
#include "engine/base/fields.h"

#include <cstring>
#include <unordered_map>

#include "engine/base/json.h"
#include "engine/base/text.h"

namespace {

// Numbers of any size by their type's description.
bool FitsWhole(const Type& type, int64_t number) {
  // Eight bytes are settled here because the shifts below would be too wide for them. Of the
  // smaller ones, int8 takes -128 to 127 and uint8 takes 0 to 255.
  if (type.size == 8) return type.kind != Kind::Unsigned || number >= 0;
  const int bits = static_cast<int>(type.size) * 8;
  if (type.kind == Kind::Unsigned) return number >= 0 && number < (int64_t{1} << bits);
  return number >= -(int64_t{1} << (bits - 1)) && number < (int64_t{1} << (bits - 1));
}

// Copies the first bytes of the number, which are its lowest on a little-endian machine. Nothing
// is checked here: what doesn't fit loses its upper bytes.
void PutWhole(const Type& type, void* value, int64_t number) { std::memcpy(value, &number, type.size); }

int64_t TakeWhole(const Type& type, const void* value) {
  int64_t number = 0;
  std::memcpy(&number, value, type.size);
  const int unused = 64 - static_cast<int>(type.size) * 8;
  if (type.kind == Kind::Unsigned || unused == 0) return number;
  // Moves the sign bit to the top and back again, which fills the upper bits with it: an int8 of
  // FF is first read as 255 and becomes -1.
  return static_cast<int64_t>(static_cast<uint64_t>(number) << unused) >> unused;
}

void PutFloat(const Type& type, void* value, double number) {
  if (type.size == 8)
    *static_cast<double*>(value) = number;
  else
    *static_cast<float*>(value) = static_cast<float>(number);
}

// How many floats a vector-like kind holds.
size_t Parts(Kind kind) {
  // The answer 0 also tells that a kind is no vector; ListMark relies on it.
  switch (kind) {
    case Kind::Vec2:
      return 2;
    case Kind::Vec3:
      return 3;
    case Kind::Vec4:
    case Kind::Colour:
    case Kind::Quat:
    case Kind::Rectangle:
      return 4;
    default:
      return 0;
  }
}

}  // namespace

void Type::Add(std::string_view field, ptrdiff_t offset, TypeGetter getter) {
  fields.push_back({field, static_cast<uint32_t>(offset), getter});
}

const Field* Type::Find(std::string_view field) const {
  for (const Field& known : fields)
    if (known.name == field) return &known;
  return nullptr;
}

// The linker knows where the section begins and ends, if the program has one.
extern const KnownStruct firstStruct[] __asm__("__start_structs") __attribute__((weak));
extern const KnownStruct endOfStructs[] __asm__("__stop_structs") __attribute__((weak));

const KnownStruct* FindStruct(std::string_view name) {
  static const std::unordered_map<std::string_view, const KnownStruct*> structs = [] {
    std::unordered_map<std::string_view, const KnownStruct*> found;
    // Without the section both weak symbols are null and the loop ends at once. Of two structs
    // with the same name the later one stays.
    for (const KnownStruct* known = firstStruct; known != endOfStructs; ++known) found[known->name] = known;
    return found;
  }();
  const auto found = structs.find(name);
  return found != structs.end() ? found->second : nullptr;
}

// What stands between the items of a list in a text: items of several numbers have commas of their own.
static char ListMark(const Type& list) {
  // A colour has four parts but is written as one word without commas, so commas can stand between
  // colours.
  const Kind item = list.element().kind;
  return item != Kind::Colour && Parts(item) > 1 ? ';' : ',';
}

bool FromText(const Type& type, void* value, std::string_view text) {
  // Items of a list come through here too, so the blank in "0,0,1; 0,2,1" does no harm. Plain
  // texts lose their outer blanks as well.
  text = Trim(text);
  switch (type.kind) {
    case Kind::Text:
      *static_cast<std::string*>(value) = text;
      return true;
    case Kind::Bool: {
      const bool on = text == "true" || text == "1";
      // Words other than these four are refused instead of being taken for false.
      if (!on && text != "false" && text != "0") return false;
      *static_cast<bool*>(value) = on;
      return true;
    }
    case Kind::Enum:
      // Names are tried first. Anything else must be a number that fits the size, but it need not
      // belong to a member.
      if (const auto number = type.members ? NumberOf(type.members(), text) : std::nullopt) {
        PutWhole(type, value, *number);
        return true;
      }
      [[fallthrough]];
    case Kind::Int:
    case Kind::Unsigned: {
      const auto number = ParseInt(text);
      if (!number || !FitsWhole(type, *number)) return false;
      PutWhole(type, value, *number);
      return true;
    }
    case Kind::Float: {
      const auto number = ParseFloat(text);
      if (number) PutFloat(type, value, *number);
      return number.has_value();
    }
    case Kind::Colour:
      // Either #rrggbb or #rrggbbaa. The length comes first, so that text[0] exists.
      if (text.size() != 7 && text.size() != 9) return false;
      if (text[0] != '#' || !FromHex(text.substr(1))) return false;
      *static_cast<Colour*>(value) = Colour::Hex(text);
      return true;
    case Kind::Quat: {
      // A rotation is written as three angles in degrees, not as its four parts. As with other
      // vectors, a single number stands for all three.
      Vec3 degrees;
      if (!FromText(TypeOf<Vec3>(), &degrees, text)) return false;
      *static_cast<Quat*>(value) = Euler(degrees);
      return true;
    }
    case Kind::Vec2:
    case Kind::Vec3:
    case Kind::Vec4:
    case Kind::Rectangle: {
      const std::vector<std::string_view> pieces = Split(text, ",");
      const size_t parts = Parts(type.kind);
      // Gathered here first, so that a bad last piece leaves the value untouched.
      float numbers[4];
      // One number stands for all.
      if (pieces.size() != parts && pieces.size() != 1) return false;
      for (size_t i = 0; i < parts; ++i) {
        const auto number = ParseFloat(pieces[pieces.size() == 1 ? 0 : i]);
        if (!number) return false;
        numbers[i] = static_cast<float>(*number);
      }
      // Relies on these kinds being nothing but floats in a row, in the order of the text.
      std::memcpy(value, numbers, parts * sizeof(float));
      return true;
    }
    case Kind::List: {
      const char mark = ListMark(type);
      const std::vector<std::string_view> pieces = Split(text, {&mark, 1});
      // An empty text is an empty list, not a list of one empty item.
      const size_t count = text.empty() ? 0 : pieces.size();
      type.resize(value, count);
      bool whole = true;
      // A bad item doesn't stop those after it: of "1,x,3" the first and third are stored, and the
      // answer is false.
      for (size_t i = 0; i < count; ++i) whole &= FromText(type.element(), type.item(value, i), pieces[i]);
      return whole;
    }
    default:
      return false;
  }
}

std::string ToText(const Type& type, const void* value) {
  switch (type.kind) {
    case Kind::Text:
      return *static_cast<const std::string*>(value);
    case Kind::Bool:
      return *static_cast<const bool*>(value) ? "true" : "false";
    case Kind::Enum:
      // A number without a name falls through and is written as digits, which FromText reads back.
      if (type.members)
        if (const auto name = NameOf(type.members(), static_cast<int32_t>(TakeWhole(type, value))); !name.empty())
          return std::string(name);
      [[fallthrough]];
    case Kind::Int:
    case Kind::Unsigned:
      return std::to_string(TakeWhole(type, value));
    case Kind::Float:
      return type.size == 8 ? Format("{}", *static_cast<const double*>(value))
                            : FloatText(*static_cast<const float*>(value));
    case Kind::Colour: {
      const auto& colour = *static_cast<const Colour*>(value);
      std::string text = "#";
      // Adding a half rounds to the nearest step: 0.5 * 255 + 0.5 is 128. Parts outside 0 to 1 are
      // clamped first, so each fits two digits.
      for (const float part : {colour.r, colour.g, colour.b, colour.a})
        text += Lower(Format("{:X2}", Truncate(Clamp01(part) * 255.0f + 0.5f)));
      return text;
    }
    case Kind::Quat: {
      const Vec3 degrees = EulerAngles(*static_cast<const Quat*>(value));
      return ToText(TypeOf<Vec3>(), &degrees);
    }
    case Kind::Vec2:
    case Kind::Vec3:
    case Kind::Vec4:
    case Kind::Rectangle: {
      std::string text;
      for (size_t i = 0; i < Parts(type.kind); ++i) {
        if (i) text += ',';
        text += FloatText(static_cast<const float*>(value)[i]);
      }
      return text;
    }
    case Kind::List: {
      std::string text;
      for (size_t i = 0, count = type.count(value); i < count; ++i) {
        if (i) text += ListMark(type);
        // The cast is needed because `item` takes a list that may be changed; here it is only
        // read.
        text += ToText(type.element(), type.item(const_cast<void*>(value), i));
      }
      return text;
    }
    default:
      return {};
  }
}

bool FromJson(const Type& type, void* value, const Json& json) {
  switch (type.kind) {
    case Kind::Struct: {
      if (!json.IsObject()) return false;
      bool whole = true;
      // Goes by the struct's fields, so unknown keys in the JSON are passed over. One bad member
      // makes the answer false, but the others are still read.
      for (const Field& field : type.fields)
        if (const Json* member = json.Find(field.name))
          whole &= FromJson(field.type(), static_cast<char*>(value) + field.offset, *member);
      return whole;
    }
    case Kind::List: {
      if (!json.IsArray()) return false;
      // Emptied first so that each item starts from its defaults. Otherwise keys missing in the
      // new items would keep the values of the old ones at the same index.
      type.resize(value, 0);
      type.resize(value, json.Size());
      bool whole = true;
      for (size_t i = 0; i < json.Size(); ++i) whole &= FromJson(type.element(), type.item(value, i), json[i]);
      return whole;
    }
    case Kind::Bool:
      // Asked with opposite defaults, a readable value answers the same twice; different answers
      // mean that only the default came back.
      if (json.IsNull() || json.IsArray() || json.IsObject() || json.Bool(true) != json.Bool(false)) return false;
      *static_cast<bool*>(value) = json.Bool();
      return true;
    case Kind::Text:
      if (json.IsNull() || json.IsArray() || json.IsObject()) return false;
      *static_cast<std::string*>(value) = json.String();
      return true;
    case Kind::Int:
    case Kind::Unsigned:
    case Kind::Enum: {
      // A number, or digits in a text.
      const int64_t number = json.Long(0);
      // The same test with the defaults 0 and 1, before the range is checked.
      if (json.IsArray() || json.IsObject() || number != json.Long(1) || !FitsWhole(type, number)) return false;
      PutWhole(type, value, number);
      return true;
    }
    case Kind::Float: {
      const double number = json.Number(0);
      if (json.IsArray() || json.IsObject() || number != json.Number(1)) return false;
      PutFloat(type, value, number);
      return true;
    }
    default:
      // An array is joined and read as text: [1,2,3] becomes "1,2,3", so the rules of FromText for
      // the number of parts hold here too.
      if (json.IsArray()) {
        std::string text;
        for (const Json& item : json) text += (text.empty() ? "" : ",") + item.String();
        return FromText(type, value, text);
      }
      return json.IsText() && FromText(type, value, json.String());
  }
}

Json ToJson(const Type& type, const void* value) {
  switch (type.kind) {
    case Kind::Struct: {
      Json json{Json::Object()};
      for (const Field& field : type.fields) {
        Json member = ToJson(field.type(), static_cast<const char*>(value) + field.offset);
        // References, assets and unknown kinds come back as null and get no key, so reading the
        // JSON again leaves those members as they are.
        if (!member.IsNull()) json.Set(field.name, std::move(member));
      }
      return json;
    }
    case Kind::List: {
      Json json{Json::Array()};
      for (size_t i = 0, count = type.count(value); i < count; ++i)
        json.Add(ToJson(type.element(), type.item(const_cast<void*>(value), i)));
      return json;
    }
    case Kind::Bool:
      return *static_cast<const bool*>(value);
    case Kind::Int:
    case Kind::Unsigned:
    case Kind::Enum:
      // Enumerations go out as numbers, since FromJson doesn't look up the names of members.
      return TakeWhole(type, value);
    case Kind::Float:
      return type.size == 8 ? Json(*static_cast<const double*>(value)) : Json(*static_cast<const float*>(value));
    case Kind::Text:
      return *static_cast<const std::string*>(value);
    case Kind::Other:
    case Kind::Reference:
    case Kind::Asset:
      return {};
    default:
      return ToText(type, value);
  }
}
