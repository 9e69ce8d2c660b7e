/*
 * Bakes how much of the open sky reaches each point of a mesh into a texture that can serve as its
 * lightmap. For each of many directions over the upper half it draws the mesh's shadows from
 * there, then adds that direction's light onto a picture of the mesh. The sum is read back, spread
 * over the rims of the faces and raised by a fixed share for bounced light. It uses the shared
 * shadow state and gives it up at the end, so shadows for a view have to be drawn anew afterwards.
 */
#include <epoxy/gl.h>

#include "engine/render/gpu.h"
#include "engine/render/mesh.h"
#include "engine/render/surface.h"
#include "engine/render/texture.h"

std::shared_ptr<Texture> Gpu::BakeSkylight(Mesh& mesh, const Mat4& place, int pixels) {
  if (!Ready()) return nullptr;
  const int parts = HasCard() ? 48 : 16;
  if (!HasCard()) pixels /= 2;
  Vec3 min, max;
  mesh.Bounds(min, max);
  const Vec3 centre = Vec3(place * Vec4((min + max) * 0.5f, 1));
  // Half the diagonal is the radius of a sphere around the mesh, so it fits from every direction
  // if place doesn't enlarge it. The 1.2 puts its rim 0.5 / 1.2 = 0.417 from the shadow map's
  // middle, just inside the 0.42 where SunAt starts to fade to full sun.
  const float reach = glm::distance(min, max) * 0.5f * 1.2f;
  Upload(mesh);
  uint32_t frame, sum;
  glGenTextures(1, &sum);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, sum);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixels, pixels, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glGenFramebuffers(1, &frame);
  const auto drawMesh = [&](const Program& program) {
    glUniformMatrix4fv(program.place, 1, GL_FALSE, &place[0][0]);
    glBindVertexArray(mesh.handles[0]);
    glDrawElements(GL_TRIANGLES, static_cast<int>(mesh.indices.size()), GL_UNSIGNED_INT, nullptr);
  };
  for (int i = 0; i < parts; ++i) {
    // Spread evenly over the upper half.
    const float height = (static_cast<float>(i) + 0.5f) / static_cast<float>(parts),
                turn = 2.39996f * static_cast<float>(i), wide = std::sqrt(1 - height * height);
    const Vec3 from(wide * std::cos(turn), height, wide * std::sin(turn));
    const Mat4 look = glm::lookAtLH(centre, centre - from, std::abs(height) > 0.99f ? Right : Up);
    BeginShadows(glm::orthoLH_NO(-reach, reach, -reach, reach, -reach, reach) * look);
    const Program& shadow = FindProgram("shadow");
    Use(shadow);
    glUniformMatrix4fv(shadow.viewProjection, 1, GL_FALSE, &picture.shadowPlace[0][0]);
    drawMesh(shadow);
    EndShadows();
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    // Cleared for the first direction only, since the others add to what is there.
    if (!i) {
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, sum, 0);
      glClearColor(0, 0, 0, 0);
      glClear(GL_COLOR_BUFFER_BIT);
    }
    glViewport(0, 0, pixels, pixels);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE);
    const Program& sky = FindProgram("skylight");
    Use(sky);
    glUniformMatrix4fv(sky.shadowPlace, 1, GL_FALSE, &picture.shadowPlace[0][0]);
    glUniform3f(sky.sunDirection, -from.x, -from.y, -from.z);
    glUniform1f(sky.wet, 0.5f / static_cast<float>(parts));  // half, so that open places have room above
    // The footer would otherwise cut the picture off by vUv2.
    glUniform1f(sky.level, Unlimited);
    drawMesh(sky);
  }
  std::vector<uint8_t> light(static_cast<size_t>(pixels) * static_cast<size_t>(pixels) * 4);
  glReadPixels(0, 0, pixels, pixels, GL_RGBA, GL_UNSIGNED_BYTE, light.data());
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glDeleteFramebuffers(1, &frame);
  glDeleteTextures(1, &sum);
  NoShadows();
  FreeShadows();
  // Over the rims of the faces, for what is read between two pixels.
  for (int round = 0; round < 2; ++round) {
    // Read from a copy, so that a round grows the faces by one pixel instead of running on along
    // the loops.
    const std::vector<uint8_t> before = light;
    for (int y = 1; y + 1 < pixels; ++y)
      for (int x = 1; x + 1 < pixels; ++x) {
        const auto at = [&](int right, int down) { return static_cast<size_t>((y + down) * pixels + x + right) * 4; };
        // Alpha marks covered pixels: drawing adds 1 to it, while the clear left 0.
        if (before[at(0, 0) + 3]) continue;
        for (const auto& [right, down] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
          if (before[at(right, down) + 3]) std::copy_n(&before[at(right, down)], 4, &light[at(0, 0)]);
      }
  }
  constexpr int Bounced = 112;  // of 255: what the surfaces around throw back reaches every corner
  for (size_t i = 0; i < light.size(); i += 4)
    for (size_t part = 0; part < 4; ++part) {
      // Doubling undoes the half in wet: an open place read as 127 gives 254, then 112 + 142 =
      // 254. Without any sky it stays at 112.
      const int sky = std::min(255, light[i + part] * 2);
      light[i + part] = static_cast<uint8_t>(part == 3 ? 255 : Bounced + sky * (255 - Bounced) / 255);
    }
  auto made = Texture::Make(pixels, pixels);
  made->Write(light);
  return made;
}
