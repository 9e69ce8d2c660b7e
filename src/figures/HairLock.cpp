// A lock of hair that hangs from its object: it lags behind every move of the head, swings out and comes to rest.
#include "engine/base/clock.h"
#include "engine/scene/component.h"

class HairLock : public Component {
 public:
  void OnStarted() override { rest = Object().LocalRotation(); }
  void OnEnabled() override { hangs = false; }
  void OnLateFrame() override;

 private:
  Quat rest{1, 0, 0, 0};
  Vec3 tip{0}, speed{0};  // in the world
  bool hangs = false;     // tip is known
};

static const RegisterComponent<HairLock> registered;

void HairLock::OnLateFrame() {
  constexpr float Length = 0.3f, Pull = 160, Drag = 9, Most = 42, Jump = 1;
  Object().SetLocalRotation(rest);
  const Quat still = Object().Rotation();
  const Vec3 root = Position(), down = still * -Up, aim = root + down * Length;
  if (!hangs || glm::distance(tip, aim) > Jump) tip = aim, speed = Vec3(0);  // it was put somewhere else
  hangs = true;
  const float dt = std::min(Time::Delta(), 0.05f);
  speed += ((aim - tip) * Pull - speed * Drag) * dt;
  tip += speed * dt;
  const Quat swung = RotateTowards(still, FromTo(down, tip - root) * still, Most);
  tip = root + swung * -Up * Length;
  Object().SetRotation(swung);
}
