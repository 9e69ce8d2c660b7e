// A beam out of a cannon that its fighter leaves behind: hurts every opponent near a line that has no end.
#pragma once

#include "fight/harm/StrikeController.h"

class InkstrikeController : public StrikeController {
 public:
  static constexpr float WindUp = 2;  // seconds before it strikes
  FIELDS()
  void InitWithInkstrikeInfo(const BulletInfo& bullet);
  void BeginEffect(float windUp = WindUp);
  void OnDisabled() override;

 protected:
  void WillToPos() override;
  void SkillEffectInTime() override;
  float HarmAt(Vec3 place) const override;
  bool IsFelt(const PlayerControllerManager& own) const override;
  virtual Vec3 Aim() const { return willEndPos; }
  void PlaceBeam() const;

 private:
  void ShowBeam(bool strikes) const;
  float FromBeam(Vec3 place) const;
  Vec3 willEndPos{0};
  Ref<SceneObject> effectObject;
};

// The pulse: its beam goes where its fighter looks, and leaves a strip of ink.
class MaiChongController : public InkstrikeController {
 public:
  FIELDS()
  void OnFrame() override;

 private:
  void WillToPos() override;  // throws him back
  Vec3 Aim() const override;
  void Paint(PlayerInfo& caster) override;
};
