// The end of a map: nobody gets over its outer walls. These are the parts of its ground with the tag "Border". Over
// each of them stands air as solid as the wall itself.
#include "core/SettingUtil.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"

class MapBorder : public Component {
 public:
  float top = 44.5f;  // metres
  FIELDS(top)
  void OnStarted() override;
};

static const RegisterComponent<MapBorder> registered;

void MapBorder::OnStarted() {
  for (const Ref<MeshVisual>& wall : Object().Parent()->AllBelow<MeshVisual>(true)) {
    if (wall->Object().Tag() != "Border") continue;
    Vec3 min, max;
    wall->mesh->Bounds(min, max);
    const Vec3 place = wall->Position();
    const float foot = place.y + max.y;
    const Ref<SceneObject> air = SceneObject::Make("Air", Object());
    air->SetLayer(SettingUtil::skyCollider);
    air->Place({place.x, (foot + top) / 2, place.z}, wall->Object().Rotation());
    air->Add<BoxCollider>()->SetSize({max.x - min.x, top - foot, max.z - min.z});
  }
}
