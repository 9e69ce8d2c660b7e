/*
 * Two tools worked by a toggle: one swaps the shader of an object's materials and back, the other
 * sends a camera's picture into a texture and reports pauses. Both remember what they replace, so
 * that switching back can restore it.
 */
#include "dev/TestScenes.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "dev/TestReadouts.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"

namespace {
const RegisterComponent<TestShader> shader;
const RegisterComponent<TestMinMap> map;
const RegisterComponent<TestShowTris> tris;
}  // namespace

void TestShader::OnStarted() {
  AddToggle("更换shader到默认的shader", {0, 200}, {100, 100}, true, [this](bool on) { Change(on); });
}

// The toggle starts on, so the first change is to the plain shader, and that fills kept for the
// way back.
void TestShader::Change(bool toNew) {
  const Ref<MeshVisual> visual = Get<MeshVisual>();
  kept.resize(visual->materials.size());
  for (size_t i = 0; i < kept.size(); ++i) {
    Material& material = visual->OwnMaterial(i);
    if (toNew) {
      // Must come before _MainTex is overwritten: under the plain shader that holds the object's
      // own picture, which the ink shader expects in _ObjectTex.
      material.Set("_ObjectTex", material.GetTexture("_MainTex"));
      material.shader = newShader;
      material.Set("_MainTex", kept[i].main);
      for (const char* const value : {"_NormalMap", "_FloorNormalMap"}) material.Set(value, kept[i].normal);
      material.Set("_Cube", kept[i].cube);
      material.Set("_Color", Colour{});
      material.Set("_Value", 0.5f);
    } else {
      // Read before the last line of this branch replaces _MainTex.
      kept[i] = {material.GetTexture("_MainTex"), material.GetTexture("_NormalMap"), material.GetTexture("_Cube")};
      material.shader = diffuseShader;
      material.Set("_MainTex", material.GetTexture("_ObjectTex"));
    }
    Debuger::Log("{} {}", toNew, kept.size());
  }
}

void TestMinMap::OnStarted() {
  AddToggle("保存地图", {0, 200}, {100, 100}, false, [this](bool on) { Keep(on); });
}

void TestMinMap::Keep(bool on) {
  constexpr int Size = 512;
  if (on) {
    camera = SceneObject::FindActive("ImgCamera")->Get<Camera>();
    // Remembered so that switching off can give the camera its former target.
    before = camera->target;
    picture = camera->target = Texture::MakeTarget(Size, Size);
  } else {
    picture = nullptr;
    // The exchange also empties before, so the old target is not held any longer than needed.
    // Without a camera there is nothing to restore.
    if (camera) camera->target = std::exchange(before, nullptr);
  }
}

void TestMinMap::Tell(bool away) {
  if (picture && camera) {
    // Only while the toggle is on: the target is set again at each pause and return, and a pause
    // also puts the picture on the map.
    camera->target = picture;
    const Ref<SceneObject> map = SceneObject::FindActive("MiniMap"), image = map ? map->Find("MapImg") : nullptr;
    if (away && image) image->Get<RawImage>()->SetTexture(picture);
  }
  if (!lines) lines = SceneObject::Copy(*perfabShowLabelObject, GameCache::UIParent)->Get<TestShowLabel>();
  lines->AddLabel(Format("OnApplicationFocus  : {}", away ? "False" : "True"));
  lines->AddLabel(Format("OnApplicationPause  : {}", away ? "True" : "False"));
}
