/*
 * Stores named, typed values in the order they were first put, and turns them into bytes and back.
 * The type number on the wire is the index of the alternative in Value: Write chooses the layout
 * from the type at compile time, Reader::Any finds the type from the number at run time. Both
 * recurse for nested objects. ReadFrom gives an object only when the bytes were well formed and
 * used up to the last one.
 */
#include "engine/net/game_object.h"

#include <algorithm>

#include "engine/net/bytes.h"

// Objects: a count of members; each its name, the number of its type, its value. Lists carry their length.

namespace {

using Value = GameObject::Value;

// Bounds the recursion of Reader, so that received bytes can't use up the stack.
constexpr int deepest = 16;        // objects within objects
constexpr int mostMembers = 1000;  // of one object

template <class T>
constexpr bool isList = false;
template <class T>
constexpr bool isList<std::vector<T>> = true;

// A null object is written as an empty one, a count of 0, and so comes back empty and not null.
template <class T>
void Write(ByteWriter& writer, const T& value) {
  // Nothing to write: the type number in front says it all.
  if constexpr (std::is_same_v<T, std::monostate>) {
  } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, uint8_t>) {
    writer.U8(value);
  } else if constexpr (std::is_same_v<T, int16_t>) {
    writer.I16(value);
  } else if constexpr (std::is_same_v<T, int32_t>) {
    writer.I32(value);
  } else if constexpr (std::is_same_v<T, int64_t>) {
    writer.I64(value);
  } else if constexpr (std::is_same_v<T, float>) {
    writer.F32(value);
  } else if constexpr (std::is_same_v<T, double>) {
    writer.F64(value);
  } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, Bytes>) {
    // Values have lengths of 32 bits, names of 16.
    writer.I32(static_cast<int32_t>(value.size()));
    writer.Raw(value);
  } else if constexpr (isList<T>) {
    writer.I32(static_cast<int32_t>(value.size()));
    // Naming the type makes each item of a vector<bool> a plain bool, whatever the library hands
    // out, so that it finds the bool branch above.
    for (const typename T::value_type item : value) Write(writer, item);
  } else {
    (value ? *value : GameObject()).WriteTo(writer.bytes);
  }
}

// Reads one object from the front of the bytes. Once broken is set, every enclosing object comes
// out null.
class Reader {
 public:
  explicit Reader(std::span<const uint8_t> bytes) : reader(bytes) {}
  GameObject::Ptr Object() {
    auto object = std::make_shared<GameObject>();
    // The outermost object is depth 1, so 16 levels pass and the 17th gives null. The early
    // returns leave depth raised, which doesn't matter: a null makes the whole read fail.
    if (++depth > deepest) return nullptr;
    const int count = reader.U16();
    if (count > mostMembers) return nullptr;  // each name is compared with all before it
    for (int left = count; left > 0 && !broken; --left) {
      // Read in a statement of its own, because the order in which arguments are evaluated is
      // open, and the name must leave the reader before the type and the value.
      const std::string name = Text(reader.U16());
      object->Put(name, Any(reader.U8(), std::make_index_sequence<std::variant_size_v<Value>>()));
      broken |= reader.Failed();
    }
    --depth;
    return broken || reader.Failed() ? nullptr : object;
  }
  bool AtEnd() const { return reader.Left() == 0; }

 private:
  std::string Text(size_t size) {
    // A size beyond the end gives an empty span, so a false one allocates nothing.
    const auto bytes = reader.Raw(size);
    return {bytes.begin(), bytes.end()};
  }
  // A negative length counts as 0.
  size_t Size() { return static_cast<size_t>(std::max(reader.I32(), 0)); }

  // Compares the number with every index and reads the one type that matches: 4 reads an int32_t,
  // 8 a string. From 19 on nothing matches; the value stays empty and broken is set.
  template <size_t... Indices>
  Value Any(size_t type, std::index_sequence<Indices...>) {
    Value value;
    broken |= type >= sizeof...(Indices);
    ((type == Indices ? void(value = One<std::variant_alternative_t<Indices, Value>>()) : void()), ...);
    return value;
  }
  template <class T>
  T One() {
    if constexpr (std::is_same_v<T, std::monostate>) {
      return {};
    } else if constexpr (std::is_same_v<T, bool>) {
      return reader.U8() != 0;
    } else if constexpr (std::is_same_v<T, uint8_t>) {
      return reader.U8();
    } else if constexpr (std::is_same_v<T, int16_t>) {
      return reader.I16();
    } else if constexpr (std::is_same_v<T, int32_t>) {
      return reader.I32();
    } else if constexpr (std::is_same_v<T, int64_t>) {
      return reader.I64();
    } else if constexpr (std::is_same_v<T, float>) {
      return reader.F32();
    } else if constexpr (std::is_same_v<T, double>) {
      return reader.F64();
    } else if constexpr (std::is_same_v<T, std::string>) {
      return Text(Size());
    } else if constexpr (std::is_same_v<T, Bytes>) {
      const auto bytes = reader.Raw(Size());
      return {bytes.begin(), bytes.end()};
    } else if constexpr (isList<T>) {
      T list;
      // Every item takes a byte at least: a false length ends with the bytes.
      for (size_t left = Size(); left > 0 && !broken && !reader.Failed(); --left)
        list.push_back(One<typename T::value_type>());
      return list;
    } else {
      GameObject::Ptr object = Object();
      broken |= !object;
      return object;
    }
  }

  ByteReader reader;
  bool broken = false;
  int depth = 0;
};

// The getters that return references need something to refer to when the key is missing: one zero
// per type, which lives as long as the program.
template <class T>
const T& OrZero(const T* value) {
  static const T zero{};
  return value ? *value : zero;
}

}  // namespace

// A linear search, which keeps the members in order and suits small objects.
const Value* GameObject::Find(std::string_view key) const {
  for (const auto& [name, value] : members)
    if (name == key) return &value;
  return nullptr;
}

// A known key keeps its place and gets the new value. So when received bytes name a member twice,
// the later one counts.
GameObject& GameObject::Put(std::string_view key, Value value) {
  if (const Value* const known = Find(key))
    *const_cast<Value*>(known) = std::move(value);
  else
    members.emplace_back(key, std::move(value));
  return *this;
}

bool GameObject::Has(std::string_view key) const { return Find(key) != nullptr; }
std::vector<std::string> GameObject::Keys() const {
  std::vector<std::string> keys;
  for (const auto& [name, value] : members) keys.push_back(name);
  return keys;
}
bool GameObject::GetBool(std::string_view key) const { return OrZero(Get<bool>(key)); }
uint8_t GameObject::GetByte(std::string_view key) const { return OrZero(Get<uint8_t>(key)); }
int16_t GameObject::GetShort(std::string_view key) const { return OrZero(Get<int16_t>(key)); }
int32_t GameObject::GetInt(std::string_view key) const { return OrZero(Get<int32_t>(key)); }
int64_t GameObject::GetLong(std::string_view key) const { return OrZero(Get<int64_t>(key)); }
float GameObject::GetFloat(std::string_view key) const { return OrZero(Get<float>(key)); }
double GameObject::GetDouble(std::string_view key) const { return OrZero(Get<double>(key)); }
// Refers into the object: a later Put may replace the text or move the members.
const std::string& GameObject::GetText(std::string_view key) const { return OrZero(Get<std::string>(key)); }
const Bytes& GameObject::GetBytes(std::string_view key) const { return OrZero(Get<Bytes>(key)); }
const std::vector<GameObject::Ptr>& GameObject::GetObjects(std::string_view key) const {
  return OrZero(Get<std::vector<Ptr>>(key));
}
// An object found is shared with this one, so changes to it show here. The empty one is new each
// time and belongs to the caller alone.
GameObject::Ptr GameObject::GetObject(std::string_view key) const {
  const Ptr* const object = Get<Ptr>(key);
  return object && *object ? *object : std::make_shared<GameObject>();
}

void GameObject::WriteTo(Bytes& bytes) const {
  ByteWriter writer;
  // Borrows the caller's buffer, so nested objects append to the same bytes without copies. What
  // was in it stays in front, which GameLink needs for the head of its frame.
  writer.bytes.swap(bytes);
  writer.I16(static_cast<int16_t>(members.size()));
  for (const auto& [name, value] : members) {
    writer.I16(static_cast<int16_t>(name.size()));
    writer.Raw(name);
    // New alternatives of Value belong at its end, or the numbers of the others shift.
    writer.U8(static_cast<uint8_t>(value.index()));
    std::visit([&](const auto& known) { Write(writer, known); }, value);
  }
  writer.bytes.swap(bytes);
}

GameObject::Ptr GameObject::ReadFrom(std::span<const uint8_t> bytes) {
  Reader reader(bytes);
  Ptr object = reader.Object();
  // Bytes left over make the whole input malformed, even after a good object.
  return reader.AtEnd() ? object : nullptr;
}
