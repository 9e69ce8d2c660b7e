// What an ultimate sets going: after a lead it strikes every 0.6 seconds, for as long as its row says, and returns to
// the pool. Every client shows it; hits count where the fighter runs.
#pragma once

#include "data/Skill.h"
#include "engine/scene/component.h"
#include "fight/paint/BulletInfo.h"

class PlayerInfo;

class StrikeController : public Component {
 public:
  // Pooled objects change hands.
  bool IsOf(const PlayerControllerManager& fighter) const { return shot.PCM.Get() == &fighter; }
  void OnFrame() override;
  void OnDisabled() override;

 protected:
  void Ready(const BulletInfo& bullet);
  void Begin(float lead);

  virtual void WillToPos() {}
  virtual void SkillEffectInTime();  // one strike
  virtual void Over();
  virtual void Paint(PlayerInfo& caster) {}
  virtual float HarmAt(Vec3 place) const = 0;  // 0: out of reach
  virtual bool IsFelt(const PlayerControllerManager& own) const = 0;
  void ShakeCam() const;

  // In the fighter's colour.
  Ref<SceneObject> Show(int artId, Vec3 place, Quat turn = Quat(1, 0, 0, 0)) const;
  static void End(const Ref<SceneObject>& effect);

  BulletInfo shot;
  Skill row;  // as it was at the start
  float shake = 0.03f;

 private:
  enum class Phase : uint8_t { Idle, Lead, Strikes };
  Phase phase = Phase::Idle;
  float lead = 0;
  double since = 0, next = 0;
};
