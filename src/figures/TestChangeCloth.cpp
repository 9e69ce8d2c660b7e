/*
 * Each press copies the template clothes, lets the copy's ClothData dress the figure and destroys
 * the copy, keeping the template.
 */
#include "figures/TestChangeCloth.h"

#include "engine/render/renderers.h"
#include "figures/ClothData.h"

static const RegisterComponent<TestChangeCloth> registered;

void TestChangeCloth::OnStarted() {
  AddButton("Change", {10, 10}, {150, 100}, [this] {
    const Ref<SceneObject> clothes = SceneObject::Copy(*clothObj);
    clothes->Get<ClothData>()->PutOn(*ClothSkinMeshRender, Object());
    clothes->Destroy();
  });
}
