// JSON values. Objects keep the order of their keys.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// Reading never fails: a missing key is a null, a null is 0, false or an empty text, digits in a text count as a
// number and numbers read as text. Outside input is tested with Has and the Is... operations where it matters.
class Json {
 public:
  using Array = std::vector<Json>;
  using Member = std::pair<std::string, Json>;
  using Object = std::vector<Member>;

  Json() = default;
  Json(const Json& other);
  Json(Json&& other) noexcept;
  Json& operator=(const Json& other);
  Json& operator=(Json&& other) noexcept;
  ~Json();
  Json(std::nullptr_t) {}
  Json(bool value) : value(value) {}
  Json(int value) : value(static_cast<int64_t>(value)) {}
  Json(int64_t value) : value(value) {}
  Json(uint32_t value) : value(static_cast<int64_t>(value)) {}
  Json(double value) : value(value) {}
  Json(float value);
  Json(const char* text) : value(std::string(text)) {}
  Json(std::string_view text) : value(std::string(text)) {}
  Json(std::string text) : value(std::move(text)) {}
  Json(Array items) : value(std::move(items)) {}
  Json(Object members) : value(std::move(members)) {}
  // Json::Of({{"tp", 2}, {"grid", 12}})
  static Json Of(std::initializer_list<Member> members);
  static Json List(std::initializer_list<Json> items);

  // Nothing when the text is not JSON; blanks around it are allowed.
  static std::optional<Json> Parse(std::string_view text);
  // `indent` below 0: one line without blanks.
  std::string Text(int indent = -1) const;

  bool IsNull() const { return value.index() == 0; }
  bool IsBool() const { return std::holds_alternative<bool>(value); }
  bool IsNumber() const { return std::holds_alternative<int64_t>(value) || std::holds_alternative<double>(value); }
  bool IsText() const { return std::holds_alternative<std::string>(value); }
  bool IsArray() const { return std::holds_alternative<Array>(value); }
  bool IsObject() const { return std::holds_alternative<Object>(value); }

  // `fallback` when this is null or can't be read as what was asked.
  int Int(int fallback = 0) const;
  int64_t Long(int64_t fallback = 0) const;
  double Number(double fallback = 0) const;
  float Float(float fallback = 0) const { return static_cast<float>(Number(fallback)); }
  bool Bool(bool fallback = false) const;
  // Numbers, objects and lists give their JSON text.
  std::string String(std::string_view fallback = {}) const;

  bool Has(std::string_view key) const { return Find(key) != nullptr; }
  const Json* Find(std::string_view key) const;
  const Json& operator[](std::string_view key) const;  // null when missing
  const Json& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
  const Json& operator[](size_t index) const;
  const Json& operator[](int index) const { return (*this)[static_cast<size_t>(index)]; }
  // A key that is set again keeps its place. Turns anything else into an object.
  Json& Set(std::string_view key, Json member);
  void Remove(std::string_view key);
  void Add(Json item);  // turns anything else into an array
  size_t Size() const;

  const Array& Items() const;     // empty when this is no array
  const Object& Members() const;  // empty when this is no object
  auto begin() const { return Items().begin(); }
  auto end() const { return Items().end(); }

  bool operator==(const Json&) const = default;

 private:
  std::variant<std::monostate, bool, int64_t, double, std::string, Array, Object> value;
};
