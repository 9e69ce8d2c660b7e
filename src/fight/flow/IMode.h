// What a kind of fight is about: the car that is pushed, the area that is held, the level that is passed. One object of
// the map's layout runs it. Derive from it, put it into the layout, and the fight does the rest: begins it, shows and
// reports its score in place of painted ground, leads robots to what matters, and ends with it.
#pragma once

#include <optional>

#include "engine/scene/component.h"

class MeshVisual;
class MonsterCtrl;
class PlayerControllerManager;
class PlayerInfo;
class GameObject;
struct BaseMessage;
struct ChickDownProtocol;
struct MonsterFireMessage;
struct TowerDownProtocol;

class IMode : public Component {
 public:
  static inline Ref<IMode> Instance;  // of the running fight; empty where ground and kills decide
  // What the last passed level took, and the best before; empty once another one begins.
  static inline std::string Record;

  virtual void InitComplete() {}  // everybody is there, and nobody moves yet
  bool hasBegun = false;          // before, it hears of nothing
  virtual void OnUpdate() {}      // each frame of the running fight
  struct Standing {
    int left = 0, right = 0;
  };
  virtual std::optional<Standing> Score() const { return std::nullopt; }  // nothing: ground and kills count
  virtual std::optional<int> ScoreOf(const PlayerInfo&) const {
    return std::nullopt;
  }  // one fighter's; nothing: his ink
  virtual bool IsOver() const { return false; }  // before its time is up
  // Where a robot goes that has no opponent; nothing: to the other side and back.
  virtual std::optional<Vec3> Goal(const PlayerControllerManager&) const { return std::nullopt; }
  // Where he stays although he sees an opponent, since the place matters more; nothing: he goes after him.
  virtual std::optional<Vec3> Post(const PlayerControllerManager&) const { return std::nullopt; }
  // What he shoots at on his way; nothing: the ground.
  virtual std::optional<Vec3> Prey(const PlayerControllerManager&) const { return std::nullopt; }
  virtual bool PreyFightsBack() const { return false; }
  virtual void TakeNear(const PlayerControllerManager&) {}  // the player's program takes what it wants where it stands
  virtual bool Carries() const { return false; }            // bombs that lie on it ride along
  virtual std::optional<Vec3> WayOut(Vec3) const { return std::nullopt; }  // from a place that is about to be struck

  // Over a fight server one client decides, and tells the others what changes. Who has just come has missed all that.
  virtual void TellAll() {}
  virtual void Hear(const PlayerInfo&, const BaseMessage&) {}  // from somebody's client
  // The server decides about battle royales and where towers are pushed.
  virtual void ReceiveMseeageByChick(const ChickDownProtocol&) {}
  virtual void ReceiveMseeagePerFrame(const TowerDownProtocol&) {}
  virtual void ProcessTowerCannonData(const GameObject&) {}
  virtual std::vector<int16_t> getInitDataShortArray() const { return {}; }  // what it has to know of the map
  // Who is hurt, down and out is told that way, too, and what fighters do counts at once; else the server says it.
  virtual bool KeepsHealth() const { return false; }

  virtual void SendMonsterFire(MonsterCtrl& monster, const MonsterFireMessage& attack);  // on each client, or here

  // What a fighter does to things happens on his client at once, and on the others when they hear of it.
  enum DeedKind : int16_t { HitsMonster, UsesCannon, FindsLife, BossStrikes };
  using Deed = std::vector<int16_t>;  // first its kind
  static void Do(PlayerInfo& by, const Deed& deed);
  static void HearOf(PlayerInfo& by, const Deed& deed);

  void OnEnabled() override { Instance = this; }
  void OnDisabled() override;

 protected:
  virtual void Happen(PlayerInfo&, const Deed&) {}         // what isn't a hit
  static bool Decides();                                   // this client does, and the others follow it
  static void Tell(std::shared_ptr<BaseMessage> message);  // to them
  // How far it seems to him: farther when one of his side is nearer to it, so that not all run for the same.
  static float Away(const PlayerControllerManager& fighter, Vec3 place);
  // Where he goes to shoot at what stands there: so far from it, in sight, to and fro.
  static Vec3 Around(const PlayerControllerManager& fighter, Vec3 place, float apart);
  // Copies of `dot` along a line, so many metres apart.
  static std::vector<Ref<MeshVisual>> Mark(const SceneObject& dot, const std::vector<Vec3>& line, float apart);
};

// One that others ask for by its own class: T::Instance, while its fight runs.
template <class T>
class ModeOf : public IMode {
 public:
  static inline Ref<T> Instance;
  void OnEnabled() override {
    IMode::OnEnabled();
    Instance = static_cast<T*>(this);
  }
  void OnDisabled() override {
    IMode::OnDisabled();
    Instance = nullptr;
  }
};
