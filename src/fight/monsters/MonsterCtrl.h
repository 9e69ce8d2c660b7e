// What can be hit in a fight and is no fighter: monsters, towers, balloons, targets and gadgets. How one looks is a
// part of monsters.xml, what it can take a row of the monsters' table, and what it does a class derived from this one.
#pragma once

#include <optional>

#include "data/CombatRows.h"
#include "engine/scene/component.h"
#include "fight/fighter/HpUtil.h"

class Animator;
class PlayerInfo;
struct MonsterFireMessage;
struct Painter;

// How often it moves: never by itself, now and then, all the time. So often the others hear where it is.
enum class MonsterType : uint8_t { 一直静止物体 = 1, 偶尔移动物体 = 2, 经常移动物体 = 3 };

// What it is up to.
enum class MonsterStatue : uint8_t {
  巡逻 = 0,      // patrols
  战斗 = 1,      // fights
  战斗等待 = 2,  // waits for one who hid
  回置 = 3,      // goes back
  看手雷 = 4,    // looks at a grenade
};

// What falls out of it and flies to who felled it.
class Loot : public Component {
 public:
  virtual void TakeBy(PlayerInfo& fighter) = 0;
};

class MonsterCtrl : public Component {
 public:
  int MonsterDataID = 0;                      // its row; 0: hostile, with 100 hit points
  std::string DeathEffect = "shouleibaozha";  // in the colour of the other side, or
  bool DeathInOwnColour = false;
  float GoneAfter = 1.1f;   // seconds from its death on
  Ref<SceneObject> Figure;  // what moves, and is hidden at its death
  int DropType = 0;         // beside its coins: 1 the tornado, 2 one more life
  FIELDS(MonsterDataID, DeathEffect, DeathInOwnColour, GoneAfter, Figure, DropType)

  MonsterData Data;
  std::optional<HpUtil> Hp;
  int UserId = 0;  // among those of the fighters
  MonsterStatue monsterStatue = MonsterStatue::巡逻;
  int MonsterID() const;

  virtual bool IsDead() const;
  virtual bool IsGuard() const { return false; }        // has to be beaten before a level's creature is free
  virtual bool IsFree() const { return false; }         // such a creature, once they are
  virtual bool Flies() const { return false; }          // a robot; the server knows its deeds by numbers of their own
  void BeHitWithBasicInfo(const PlayerInfo& attacker);  // who hits it next
  void Hurt(float hitValue);                            // a hit by a fighter that this client runs; below 0
  void SetHurt(float hitValue, bool falls = false);     // what somebody's client says of one: whether it fell there
  void SetLeft(float share);                            // of its hit points, where the server counts them
  void Vanish();                                        // it fell while nobody here could see it
  bool IsToTell();                                      // where it is now
  void MonsterRotate(Vec3 place);                       // towards it, for a frame: slower the less is left
  void SetPlace(Vec3 place, float turn);                // as that client has it; degrees
  // It attacks that way now: with a shot, with a spell, or with a grenade, which flies as far as the way is long.
  virtual void FireTarget(Vec3) {}
  virtual void FireMagicTarget(Vec3) {}
  virtual void FireSpecialTarget(Vec3) {}
  void SetFireTarget(const MonsterFireMessage& attack);  // one of these, as the message says
  virtual void GVEMonsterChangeStatue(int) {}            // a flying robot is up to something else
  virtual float Left() const { return dead ? 0 : Hp->GetProportion(); }
  virtual void HurtByMonster(float hitValue);
  virtual bool Feels(int skill) const { return true; }  // a fighter's hit with it
  virtual void Play(std::string_view move) const;       // of its figure: Fire, Shouji, Jingjue

  void OnCreated() override { InitMonster(); }
  void OnDestroyed() override;

 protected:
  virtual void InitMonster();
  void Fire(Vec3 way, float thrown = 0);  // on each client; `thrown`: a grenade, so many metres
  void Attack(const MonsterFireMessage& attack);
  virtual const char* Moves() const { return "monster"; }  // the controller of its figure
  virtual bool FallsBy(float hitValue) const { return Hp->Cur() + hitValue <= 0; }
  virtual void DeHit(float hitValue);  // counts, on every client
  bool CheckDead();                    // falls when nothing is left of it
  virtual void Flinch() { Play("Shouji"); }
  virtual void Die();
  virtual void Walk(bool walks) const;
  void GoAsTold();        // each frame, where another client decides
  void Recover();         // each frame, where this one does
  static bool Decides();  // this client does what it does, and the others follow it

  Ref<PlayerInfo> currentPlayerInfo() const;        // who hit it last, if he is still there; else the own fighter
  void Splat(const char* shape, float size) const;  // in the ink of who hit it
  void Splat(const Painter& painter, const char* shape, float size) const;
  Ref<SceneObject> EffectToTfPosition(const std::string& effect, const Colour& colour) const;
  void DeathDropItem() const;
  MonsterType monsterType = MonsterType::一直静止物体;
  bool dead = false;

 private:
  void InitData();  // its row, and what it can take
  void SendMonsterHurt(PlayerInfo& by, float hitValue, bool falls) const;
  struct Place {
    Vec3 place{0};
    Quat from, to;    // it turns
    float since = 0;  // seconds
  };
  std::optional<Place> told;
  Vec3 lastPosition{0};
  int attacker = 0;
};
