// What a fighter does with a weapon, a grenade or an ultimate. Each kind derives from this and registers itself under
// its class's name, in its own .cpp:
//
//   const BaseSkill::Is<GrenadeSkill> grenade("GrenadeSkill");
#pragma once

#include <memory>
#include <string_view>

class PlayerControllerManager;
struct Skill;

class BaseSkill {
 public:
  explicit BaseSkill(Skill* row) : Data(row), Data2(row) {}
  virtual ~BaseSkill() = default;
  virtual void SetAction(PlayerControllerManager&) {}  // belongs to this fighter from now on
  virtual void RemoveAction() {}

  Skill* Data;
  Skill* Data2;  // the second way to attack, or the same row

  using Maker = std::shared_ptr<BaseSkill> (*)(Skill* row);
  // A skill without behaviour when there is no such class yet.
  static std::shared_ptr<BaseSkill> Make(const char* className, Skill* row);
  template <class T>
  struct Is {
    explicit Is(std::string_view className) {
      Register(className, [](Skill* row) -> std::shared_ptr<BaseSkill> { return std::make_shared<T>(row); });
    }
  };

 private:
  static void Register(std::string_view className, Maker maker);
};
