// What a fighter does with a weapon, a grenade or an ultimate. Each kind derives from this and registers itself under
// its class's name, in its own .cpp:
//
//   const BaseSkill::Is<GrenadeSkill> grenade("GrenadeSkill");
#pragma once

#include <memory>
#include <string_view>

#include "data/Skill.h"

class PlayerControllerManager;

class BaseSkill {
 public:
  explicit BaseSkill(const Skill& row) : Data(row), Data2(row) {}
  virtual ~BaseSkill() = default;
  virtual void SetAction(PlayerControllerManager&) {}  // belongs to this fighter from now on
  virtual void RemoveAction() {}
  virtual void StartPassive() {}

  // The own row, with all values for its fighter. Data2: the second way to attack, or the same.
  Skill Data, Data2;

  using Maker = std::shared_ptr<BaseSkill> (*)(const Skill& row);
  // A skill without behaviour when there is no such class yet.
  static std::shared_ptr<BaseSkill> Make(const char* className, const Skill& row);
  template <class T>
  struct Is {
    explicit Is(std::string_view className) {
      Register(className, [](const Skill& row) -> std::shared_ptr<BaseSkill> { return std::make_shared<T>(row); });
    }
  };

 private:
  static void Register(std::string_view className, Maker maker);
};
