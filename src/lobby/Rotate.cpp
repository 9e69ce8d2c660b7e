// Turns its object for ever about the upright, as steeply as it stands.
#include "engine/base/clock.h"
#include "engine/scene/component.h"

class Rotate : public Component {
 public:
  void OnStarted() override;
  void OnFrame() override;
  FIELDS()

 private:
  Vec3 angle{0};  // degrees
};

static const RegisterComponent<Rotate> registered;

void Rotate::OnStarted() { angle = Object().EulerDegrees(); }

void Rotate::OnFrame() {
  constexpr float Turning = 100;  // degrees a second
  angle.y += Turning * Time::Delta();
  Object().SetEulerDegrees(angle);
}
