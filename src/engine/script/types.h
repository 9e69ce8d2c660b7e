// C++ types as scripts know them: by their names, as the compiler writes them, so that no method costs code of its own.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"

// A parameter or a result as it is declared.
struct Passed {
  explicit Passed(std::string_view declared);
  bool Nothing() const { return name == "void" && !pointer; }
  // A reference through which a method gives something back that scripts hold as a value.
  bool GivesBack() const;

  std::string name;            // without const, & and *
  const Type* type = nullptr;  // null: scripts can only hold it and pass it on
  bool constant = false, reference = false, pointer = false;
  bool tracked = false;  // a Ref can hold it
};

struct Signature {
  Passed result;
  std::vector<Passed> parameters;
};
const Signature* SignatureOf(std::string_view function);  // "void (bool, const Json &)"

// A type that only its name tells; null when scripts can't make sense of it.
const Type* FindType(std::string_view name);
// What stands between < and >.
std::string_view Inner(std::string_view name);
const Type& ItemType(const Type& list);
// Pieces between top-level commas: "int, std::map<int, int>" has two.
std::vector<std::string_view> SplitTypes(std::string_view list);
// Where a class is hidden doesn't matter to those who know its name.
std::string WithoutHidden(std::string name);

// Lists that are none of the others: eight flags share a byte, and who looks at bytes has none of his own.
using Flags = std::vector<bool>;
using ByteView = std::span<const uint8_t>;

// Templates have one layout for all element types.
using AnyReference = Ref<Tracked>;
using AnyAsset = std::shared_ptr<void>;
struct AnyList {
  char *begin, *end, *room;
};
// The standard library hands on every argument of a function by address, so this one can stand for all with up to five
// parameters and a result that fits a register.
using AnyFunction = std::function<int64_t(char&, char&, char&, char&, char&)>;
constexpr size_t MaxParameters = 5;
static_assert(sizeof(AnyFunction) == sizeof(std::function<void()>) && sizeof(AnyList) == sizeof(std::vector<int>));
// An optional is its item, then whether it is there.
bool IsOptional(const Type& type);
bool& IsThere(const Type& optional, void* value);

std::shared_ptr<void> MakeValue(const Type& type);
std::shared_ptr<void> CopyValue(const Type& type, const void* value);  // null when it can't be copied
void Destroy(const Type& type, void* value);
// Leaves `count` fresh items.
void Refill(const Type& item, AnyList& list, size_t count);

// The class of an object and its base classes, the nearest first, each with the part of the object that is of it. Ends
// when `visit` returns true.
using ClassVisit = std::function<bool(const std::string& name, void* part)>;
bool VisitClasses(Tracked& object, const ClassVisit& visit);
const std::string& ClassName(const Tracked& object);
void* PartOf(Tracked& object, std::string_view className);  // null when it is none
// From the address of an object of any class that derives from Tracked.
Tracked* AsTracked(void* object);
