// A beam out of a cannon that its fighter leaves behind: hurts every opponent near a line that has no end.
#pragma once

#include "fight/harm/StrikeController.h"

class InkstrikeController : public StrikeController {
 public:
  FIELDS()
  void InitWithInkstrikeInfo(const BulletInfo& bullet, const Ref<AudioSource>& sound);
  void BeginEffect();

 protected:
  void LeadIsOver() override;
  void Over() override;
  float HarmAt(Vec3 place) const override;
  bool IsFelt(const PlayerControllerManager& own) const override;
  virtual Vec3 Aim() const { return willEndPos; }

 private:
  void ShowBeam(bool strikes) const;
  float FromBeam(Vec3 place) const;
  Vec3 willEndPos{0};
  Ref<SceneObject> effectObject;
};
