// A level against monsters: from checkpoint to checkpoint to the creature at its end, with a few lives for each who
// plays it.
#pragma once

#include "fight/flow/IMode.h"

class MonsterCtrl;
enum class Treasure : int32_t;
struct MonsterFireMessage;

class LevelController : public ModeOf<LevelController> {
 public:
  bool beatsAll = false;                // nobody has to be freed: it is passed when no monster is left
  std::vector<Ref<SceneObject>> waves;  // of guards; each comes when the one before it is beaten
  bool growsWithFriends = false;        // as many times the guards as people
  int lives = 3;                        // at the start
  FIELDS(beatsAll, waves, growsWithFriends, lives)
  enum class State : uint8_t { Runs, Passed, Lost };
  State state = State::Runs;
  void Pass();
  bool IsClear() const { return guards == 0; }                   // nobody keeps the creature any more
  static void Find(PlayerInfo& by, Treasure thing, Vec3 place);  // a life or a key, where it lay
  void SendMonsterFire(MonsterCtrl& monster, const MonsterFireMessage& attack) override;
  // These, too, happen on each client.
  static void TellStatue(MonsterCtrl& monster, int statue);
  static void TellStrike(Vec3 place);

  void InitComplete() override;
  void OnUpdate() override;
  void TellAll() override;
  void Hear(const PlayerInfo& by, const BaseMessage& message) override;
  void Happen(PlayerInfo& by, const Deed& deed) override;
  std::optional<Standing> Score() const override;
  bool IsOver() const override { return isOver; }
  std::optional<Vec3> Goal(const PlayerControllerManager& fighter) const override;
  std::optional<Vec3> Prey(const PlayerControllerManager& fighter) const override;
  bool PreyFightsBack() const override { return true; }
  std::optional<Vec3> WayOut(Vec3 place) const override;

 private:
  static Ref<MonsterCtrl> NearestGuard(const PlayerControllerManager& fighter);
  static void KeepTime();
  void Multiply() const;
  void BringWaves();
  void CountGuards();
  void SetLives(int lives);
  void TakeFound(Treasure kind, Vec3 place, PlayerInfo& by) const;
  void SendMonsterFreqMessage(bool all = false) const;  // where the monsters are
  Routine Lose();
  Routine OverAndGO();
  void BringCoins();
  bool hadGuards = false;
  int guards = -1;             // that are left, with those to come; below 0: nobody counted yet
  std::vector<int> began;      // the monsters that there were, and those still to come
  float sinceLastTelling = 0;  // seconds
  bool isOver = false;
};
