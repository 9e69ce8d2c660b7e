/*
 * Sets up the graphics state for drawing one visual with one material. UseMaterial picks the
 * program for the shader and form, has Use send what depends on the camera and the light, once for
 * each program and picture, and then sends the material's own values and textures at every call.
 * The draw call has to follow before another program or material is put to use, because all of
 * this is state of the graphics context.
 */
#include "engine/render/surface.h"

#include <epoxy/gl.h>

#include "engine/base/clock.h"
#include "engine/render/cutaway.h"
#include "engine/render/gpu.h"
#include "engine/render/renderers.h"
#include "engine/render/shaders.h"

namespace {

// Sends the way to what is seen divided by its squared length, so that a dot product in the shader
// gives the share of the way: for a target 10 metres ahead that is 0.1 for each metre, and a point
// 5 metres ahead gets 0.5. Without a cut all four are 0, which keeps the shader from opening
// anything.
void TellCut(const Program& program, const Camera& camera) {
  const Ref<Cutaway> cut = camera.Object().Get<Cutaway>();
  const Vec3 way = cut && cut->clear > 0 ? cut->seen - camera.Position() : Vec3(0);
  const Vec3 share = way / std::max(glm::dot(way, way), 0.01f);
  glUniform4f(program.seen, share.x, share.y, share.z, cut ? cut->clear : 0);
}

// Multiplying by white changes nothing, so it can be bound wherever a texture is missing.
Texture& WhiteTexture() {
  static const std::shared_ptr<Texture> white = [] {
    auto made = Texture::Make(1, 1);
    made->Write(std::vector<uint8_t>(4, 255));
    return made;
  }();
  return *white;
}

}  // namespace

Mat4 ViewProjection(const Camera& camera) {
  Mat4 projection = camera.ProjectionMatrix();
  if (picture.flipped)
    for (int column = 0; column < 4; ++column) projection[column][1] = -projection[column][1];
  return projection * camera.ViewMatrix();
}

float MetresOfPixel(const Camera& camera, float away) {
  // Half the height in view, in metres: 60 degrees at 10 metres give 5.77, so each of 1080 pixels
  // is 0.0107 high.
  const float half =
      camera.orthographic ? camera.orthographicSize : away * std::tan(glm::radians(camera.fieldOfView) * 0.5f);
  return 2 * half / camera.PixelSize().y;
}

void Use(Program& program, const Camera& camera) {
  Use(program);
  // A program keeps its uniforms, so they are sent once for each picture.number. Another camera
  // needs a new number, or it would draw with the view of the one before.
  if (std::exchange(program.view, picture.number) == picture.number) return;
  const Mat4 viewProjection = ViewProjection(camera);
  glUniformMatrix4fv(program.viewProjection, 1, GL_FALSE, &viewProjection[0][0]);
  const Vec3 eye = camera.Position();
  glUniform3f(program.eye, eye.x, eye.y, eye.z);
  // What windows show by itself looks the same by day and night: the light comes over the camera's shoulder.
  const bool alone = camera.clearColour.a == 0;
  const Light* light = alone ? nullptr : Light::Sun();
  const Vec3 direction =
      light ? light->Object().ForwardAxis() : camera.Object().DirectionToWorld(Normalise(Vec3(0.4f, -0.8f, 0.9f)));
  const Colour sun = light ? light->colour : Colour{1, 0.97f, 0.9f, 1},
               ambient = light ? light->ambient : Colour{0.55f, 0.54f, 0.56f, 1};
  const float strength = light ? light->strength : 0.62f;
  glUniform3f(program.sunDirection, direction.x, direction.y, direction.z);
  glUniform4f(program.sun, sun.r * strength, sun.g * strength, sun.b * strength, 1);
  SetColour(program.ambient, ambient);
  if (program.shadowPlace >= 0) glUniformMatrix4fv(program.shadowPlace, 1, GL_FALSE, &picture.shadowPlace[0][0]);
  if (program.far >= 0) {
    const bool sky = !camera.orthographic && !camera.target && camera.clear == CameraClear::Colour;
    // At 0, Hazy leaves colours alone.
    glUniform1f(program.far, Light::Sun() && sky ? camera.farClip : 0);
  }
  if (program.haze >= 0) SetColour(program.haze, Sky::Haze());
  // Wrapped while still a double, since a large float would lose the small steps between pictures.
  if (program.time >= 0) glUniform1f(program.time, static_cast<float>(std::fmod(Time::Now(), 3600.0)));
  if (program.seen >= 0) TellCut(program, camera);
}

const Program& UseMaterial(const Camera& camera, const Visual& visual, const Material& material, Form form) {
  const ShaderSource& source = FindShader(material.shader);
  // After the fallback source.name may differ from material.shader.
  Program& program = FindProgram(source.name, form);
  Use(program, camera);
  if (source.blends) {
    glEnable(GL_BLEND);
    // Alpha has GL_ONE as its factor, so that a clear target ends up with the true cover: 0.5 over
    // 0 gives 0.5, not 0.25.
    glBlendFuncSeparate(GL_SRC_ALPHA, source.adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
  } else {
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
  }
  // Joined parts bring their colours in uParts, so the material's isn't multiplied in again.
  SetColour(program.colour,
            form == Form::Joined ? Colour() : material.GetColour("_Color") * material.GetColour("_TintColor"));
  SetColour(program.selfColour, material.GetColour("_SelfColor"));
  SetColour(program.glow, material.GetColour("_EmisColor", {0, 0, 0, 0}));
  SetColour(program.paint, material.GetColour("_PaintColor").Alpha(Clamp01(material.GetFloat("_PaintValue"))));
  glUniform1f(program.wet, material.GetFloat("_Wet", 0.25f));
  glUniform1f(program.level, material.GetFloat("_OpacityClip_L", Unlimited));
  if (program.team >= 0) {
    const Colour team[] = {material.GetColour("_Color_1"), material.GetColour("_Color_2"),
                           material.GetColour("_Color_3")};
    // Sent as twelve floats in a row, so Colour has to stay four floats without gaps.
    glUniform4fv(program.team, 3, &team[0].r);
  }
  // Textures count from the top.
  const auto setPlace = [](int place, Vec2 scale, Vec2 offset) {
    // A scale of 0.5 with offset 0 means the upper half, so v becomes v * 0.5 + 0.5.
    glUniform4f(place, scale.x, scale.y, offset.x, 1 - scale.y - offset.y);
  };
  setPlace(program.texturePlace, material.textureScale, material.textureOffset);
  setPlace(program.lightmapPlace, Vec2(visual.lightmapPlace), {visual.lightmapPlace.z, visual.lightmapPlace.w});
  const std::shared_ptr<Texture> texture = material.GetTexture("_MainTex");
  Gpu::Bind(visual.lightmap ? *visual.lightmap : WhiteTexture(), 1);
  Gpu::Bind(texture ? *texture : WhiteTexture(), 0);
  return program;
}
