/*
 * Shows a model inside an interface node: a camera of its own films it at a remote place and draws
 * into a texture that the node's RawImage shows. The first Show with a model sets this up, later
 * ones only swap the model. The stage owns model and camera and ends both with itself, which also
 * frees its slot for others.
 */
#include "engine/base/text.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

// Each stage stands in a place of its own, far below everything else.
static std::set<int> takenSlots;
static constexpr float stageDepth = -10000, stageDistance = 50;

void Stage::Show(Ref<SceneObject> shown) {
  // Showing the same model again must not destroy it.
  if (model && model != shown) model->Destroy();
  model = shown;
  if (!model) return;
  if (!camera) {
    while (takenSlots.contains(slot)) ++slot;
    takenSlots.insert(slot);
    const Ref<SceneObject> eye = SceneObject::Make(Format("Stage{}", slot));
    eye->SetPosition(Vec3(static_cast<float>(slot) * stageDistance, stageDepth + height, -distance));
    camera = eye->Add<Camera>();
    camera->fieldOfView = fieldOfView;
    camera->farClip = distance * 2 + 5;
    camera->clearColour = {0, 0, 0, 0};
    // Measured once: the target keeps this size for later models.
    const Vec2 pixels = (Object().GetRect() ? Object().GetRect()->Size() : Vec2(200)) * Interface::PixelsPerUnit();
    camera->target = Texture::MakeTarget(Truncate(pixels.x), Truncate(pixels.y));
    Object().GetOrAdd<RawImage>()->SetTexture(camera->target);
  }
  model->SetParent({}, Keep::Local);
  model->SetPosition(Vec3(static_cast<float>(slot) * stageDistance, stageDepth, 0));
}

void Stage::OnEnabled() {
  if (camera) camera->SetEnabled(true);
}

void Stage::OnDisabled() {
  if (camera) camera->SetEnabled(false);
}

void Stage::OnDestroyed() {
  if (model) model->Destroy();
  if (!camera) return;
  camera->Object().Destroy();
  takenSlots.erase(slot);
}
