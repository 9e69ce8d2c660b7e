// The lights on a pad's rim run round it: quickly while somebody comes back there.
#include "engine/base/clock.h"
#include "engine/render/renderers.h"

class PadLights : public Component {
 public:
  void OnFrame() override {
    constexpr float Calm = -1.59f, Degrees = 10;  // a second, for each unit of speed
    const Ref<MeshVisual> light = Object().GetBelow<MeshVisual>();
    Object().Turn(light->OwnMaterial().GetFloat("_speed", Calm) * Degrees * Time::Delta());
  }
  FIELDS()
};

static const RegisterComponent<PadLights> registered;
