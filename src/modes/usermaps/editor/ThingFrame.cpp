/*
 * Draws a wire box around one thing by joining twelve thin boxes into a single mesh. The frame
 * object is made at the first thing shown and reused afterwards; an empty reference only hides it.
 * The mesh fits the bounds as they are at the call, so Show has to be called again after the thing
 * moves or turns.
 */
#include "modes/usermaps/editor/ThingFrame.h"

#include "engine/render/renderers.h"
#include "modes/usermaps/MapItems.h"

void ThingFrame::Show(const Ref<SceneObject>& thing) {
  constexpr float Thick = 0.09f, Beside = 0.07f;  // metres
  if (frame) frame->SetActive(static_cast<bool>(thing));
  if (!thing) return;
  if (!frame) {
    frame = SceneObject::Make("ThingFrame");
    Material& material = frame->Add<MeshVisual>()->OwnMaterial();
    material.shader = "unlit";
    material.Set("_Color", Colour::Hex("#ffe14a"));
  }
  const MapItems::Space space = MapItems::SpaceOf(*thing);
  const Vec3 size = space.max - space.min + 2 * Beside;
  const auto mesh = std::make_shared<Mesh>();
  for (int along = 0; along < 3; ++along)
    for (const float a : {-0.5f, 0.5f})
      for (const float b : {-0.5f, 0.5f}) {
        Vec3 edge(Thick), place(0);
        // Lengthened by Thick so that the bars overlap at the corners: a thing one metre long has
        // size 1.14 and gets bars of 1.23.
        edge[along] = size[along] + Thick;
        place[(along + 1) % 3] = a * size[(along + 1) % 3];
        place[(along + 2) % 3] = b * size[(along + 2) % 3];
        mesh->Append(*Mesh::Box(edge), glm::translate(Mat4(1), place));
      }
  frame->Get<MeshVisual>()->mesh = mesh;
  frame->SetPosition((space.min + space.max) * 0.5f);
}
