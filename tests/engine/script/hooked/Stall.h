// A class as the game has many, for the tests of patch scripts.
#pragma once

#include <functional>

#include "engine/base/json.h"
#include "engine/base/own.h"
#include "engine/scene/component.h"

enum class Mood : uint8_t { Calm, Angry };

// Plain data that is copied by value. Price reads hidden although FIELDS leaves it out, so a ware
// rebuilt from its listed fields alone can have another price.
struct Ware {
  int id = 0;
  std::string name;
  std::vector<int> sizes;
  int hidden = 0;  // not for scripts
  FIELDS(id, name, sizes)

  int Price(int count) const;
};

class Stall : public Component {
 public:
  int coins = 100;
  Ref<Stall> next;
  std::vector<Ware> wares;
  // Lists only part of the state: title, opened and fieldsSet are left out. A new member has to be
  // added here as well if it is to be listed.
  FIELDS(coins, next, wares)

  int Add(int a, int b);
  int Add(int a, int b, int c);
  static int Twice(int number);
  std::string Greet(const std::string& name, bool loudly) const;
  const std::string& Title();
  Vec3 Shift(Vec3 place, float by);
  Mood Worse(Mood mood);
  Ref<Stall> Neighbour(Ref<Stall> from);
  Stall* Richer(Stall& other);
  std::string Describe(const Ware& ware);
  void Rename(Ware& ware, std::string_view name);
  // The parameter hides the field of the same name here. The definition calls it amount, which
  // lets it reach both.
  bool Take(int& coins, std::vector<std::string>& receipt);
  std::vector<Ware> Sorted(std::vector<Ware> wares);
  Json Answer(const Json& question);
  void Ask(int number, std::function<void(bool, const Json&)> answer);
  int Count(std::function<int(const std::string&)> count);
  std::shared_ptr<Ware> Wrap(std::shared_ptr<Ware> ware, Own<Ware> paper);
  std::optional<std::string> Maybe(std::optional<int> number);
  void Fail();
  Routine Open(int steps);
  Routine OpenTwice(int steps);
  // Counts the calls, so a test can tell whether the hook ran once, twice or not at all.
  void OnFieldsSet() override { ++fieldsSet; }

  std::string title = "stall";
  int opened = 0, fieldsSet = 0;

 private:
  int Secret(int number);
};
