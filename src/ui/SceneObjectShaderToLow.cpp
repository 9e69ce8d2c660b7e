/*
 * Swaps the shader of every listed material below an object for one simple shader.
 */
#include "ui/SceneObjectShaderToLow.h"

#include "engine/render/renderers.h"

static const RegisterComponent<SceneObjectShaderToLow> registered;

static bool IsCostly(std::string_view shader) {
  return std::ranges::find(WillChangeShaderNames::shaderNames, shader) != std::end(WillChangeShaderNames::shaderNames);
}

static constexpr const char* simple = "Mobile/MoblieUnitLightMapWithChangeColor";

void SceneObjectShaderToLow::ChangeAllShaderToLow() {
  for (const Ref<MeshVisual>& visual : Object().AllBelow<MeshVisual>())
    for (size_t i = 0; i < visual->materials.size(); ++i) {
      const std::shared_ptr<const Material> material = visual->SharedMaterial(i);
      // A material without a main texture keeps its shader. The shared material is only read; the
      // change goes to the visual's own.
      if (material && IsCostly(material->shader) && material->Has("_MainTex")) visual->OwnMaterial(i).shader = simple;
    }
}
