// What a fighter does with a weapon, a grenade or an ultimate. Each kind derives from this and registers itself under
// its class's name, in its own .cpp:
//
//   const BaseSkill::Is<GrenadeSkill> grenade("GrenadeSkill");
//
// Buttons and robots call the UserSkill operations on the client that runs the fighter. These check what the fighter
// may and can afford, and pass a message to DoAction, which every client runs.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "data/Skill.h"
#include "engine/base/event.h"
#include "engine/scene/routine.h"
#include "fight/skills/SkillMessage.h"

class ItemBuffBase;
class PlayerControllerManager;

class BaseSkill : public Tracked, public std::enable_shared_from_this<BaseSkill> {
 public:
  explicit BaseSkill(const Skill& row) : Data(row), Data2(row) {}
  virtual ~BaseSkill() = default;

  // Belongs to this fighter from now on. Subscriptions with `bound` as their owner end with RemoveAction.
  virtual void SetAction(PlayerControllerManager& fighter);
  virtual void RemoveAction();
  virtual void PlayerDie(int attacker);
  // What is under way can't go on: the fighter dives, dies or gets another skill. Nothing of it may stay.
  virtual void Cut();

  virtual void UserSkillStart() {}              // the button goes down
  virtual void UserSkillStart(Vec3 vEndPos) {}  // robots
  static constexpr Vec3 StraightDown{1000};     // as a target
  virtual void UserSkill() {}                   // while it is held; ultimates: a tap
  virtual void UserSkillEnd() {}                // and up
  virtual void UserSkillEnd(Vec3 vEndPos) {}
  virtual void TimeIsUp() {}  // the energy that it lasted for is spent, or its fighter has fallen
  virtual void StartPassive() {}
  virtual bool WaitsForPress() const { return false; }  // what it threw lies there until then
  virtual void GameOverSkillEnd() {}

  // One step of the action, on every client. A kind does its own work and ends with this.
  virtual void DoAction(const std::shared_ptr<SkillMessage>& skillMessage);

  // The own row, with all values for its fighter. Data2: the second way to attack, or the same.
  Skill Data, Data2;
  float LuodianDistance = 0;  // how far the last bullet came down

  bool IsEnoughInk(bool warn) const;
  virtual bool isRobotEnoughCost() const;
  // Pays, too, or a share of it. Only who runs the fighter does.
  bool IsEnoughCostInk(bool isSkill2 = false, float share = 1);
  bool IsCanDoSkill() const;
  bool IsDoSkillCanDo() const;  // go on with what holds him
  bool ChangeToPerson();

  using Maker = std::shared_ptr<BaseSkill> (*)(const Skill& row);
  // Whether fighters can do something with rows of this kind.
  static bool HasKind(int skillEnum);
  // A skill without behaviour when there is no such class, or none is named.
  static std::shared_ptr<BaseSkill> Make(const char* className, const Skill& row);
  template <class T>
  struct Is {
    explicit Is(std::string_view className) {
      Register(className, [](const Skill& row) -> std::shared_ptr<BaseSkill> { return std::make_shared<T>(row); });
    }
  };

 protected:
  std::shared_ptr<SkillMessage> Message(SkillState state, std::optional<Vec3> end = {}) const;
  int CountAction();  // its number, which no other fighter's has
  // Tells the others in the next frames, and counts the action.
  void AddTempToSend(const std::shared_ptr<SkillMessage>& message);
  void AddTempToSend(const std::shared_ptr<SkillMessage>& message, SkillState state);  // now, when it runs here
  // Where a shot at this point ends: no farther from the muzzle than the weapon reaches.
  Vec3 WithinReach(Vec3 target) const;
  void BeginOpenMirror();  // looks closer
  void StopOpenMirror();
  void PlaySkillVoice() const;
  virtual void ShowBanner() const;  // of an ultimate, to the fighter's side

  // Some ultimates take the fighter's hands and feet: he lands, stands still, and begins. All that belongs to `hold`
  // ends with it, the lock included.
  void BeginOnGround();
  virtual bool MayBegin() const;  // he has landed
  void DoSkillEnd();              // and has his weapon and his hands again
  bool Holds() const;
  Scope hold;

  Ref<PlayerControllerManager> pcm;
  Scope bound;

 private:
  Routine WaitIsOnGround();
  enum class Gauge : uint8_t { None, Ink, Energy, FullEnergy, Grenade, Never };
  struct Cost {
    Gauge gauge;
    float amount;
  };
  Cost CostOf(const Skill& row) const;
  bool Has(const Cost& cost) const;
  void Warn(const Cost& cost) const;
  std::shared_ptr<ItemBuffBase> GetGuardBuff() const;
  static void Register(std::string_view className, Maker maker);
  static bool IsRegistered(std::string_view className);
};
