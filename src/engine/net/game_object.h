// What a game server and its clients tell each other: typed key-value objects, and their bytes.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

using Bytes = std::vector<uint8_t>;

// A getter on a missing key, or on another type, gives the zero value.
class GameObject {
 public:
  using Ptr = std::shared_ptr<GameObject>;
  using Value = std::variant<std::monostate, bool, uint8_t, int16_t, int32_t, int64_t, float, double, std::string,
                             Bytes, std::vector<bool>, std::vector<int16_t>, std::vector<int32_t>, std::vector<int64_t>,
                             std::vector<float>, std::vector<double>, std::vector<std::string>, std::vector<Ptr>, Ptr>;

  bool Has(std::string_view key) const;
  std::vector<std::string> Keys() const;
  bool GetBool(std::string_view key) const;
  uint8_t GetByte(std::string_view key) const;
  int16_t GetShort(std::string_view key) const;
  int32_t GetInt(std::string_view key) const;
  int64_t GetLong(std::string_view key) const;
  float GetFloat(std::string_view key) const;
  double GetDouble(std::string_view key) const;
  const std::string& GetText(std::string_view key) const;
  const Bytes& GetBytes(std::string_view key) const;
  Ptr GetObject(std::string_view key) const;  // empty object when missing
  const std::vector<Ptr>& GetObjects(std::string_view key) const;
  template <class T>
  const T* Get(std::string_view key) const {
    const Value* value = Find(key);
    return value ? std::get_if<T>(value) : nullptr;
  }
  GameObject& Put(std::string_view key, Value value);

  // A message as a struct with FIELDS. An optional member is there when it holds something. As leaves a member as it
  // begins when its value is missing, or of another type.
  template <class Message>
  static Ptr Of(const Message& message);
  template <class Message>
  Message As() const;

  void WriteTo(Bytes& bytes) const;
  static Ptr ReadFrom(std::span<const uint8_t> bytes);  // null when they are malformed

 private:
  const Value* Find(std::string_view key) const;
  std::vector<std::pair<std::string, Value>> members;
};

template <class Message>
GameObject::Ptr GameObject::Of(const Message& message) {
  auto object = std::make_shared<GameObject>();
  Message::VisitFields(message, [&](std::string_view name, const auto& member) {
    if constexpr (requires { member.has_value(); }) {
      if (member) object->Put(name, *member);
    } else {
      object->Put(name, member);
    }
  });
  return object;
}

template <class Message>
Message GameObject::As() const {
  Message message;
  Message::VisitFields(message, [this](std::string_view name, auto& member) {
    using Member = std::remove_reference_t<decltype(member)>;
    if constexpr (requires { member.has_value(); }) {
      if (const auto* const value = this->Get<typename Member::value_type>(name)) member = *value;
    } else if (const auto* const value = this->Get<Member>(name)) {
      member = *value;
    }
  });
  return message;
}
