// What has other vertices in each frame: the interface, particles and trails.
#include "engine/render/draw.h"

#include <epoxy/gl.h>

#include "engine/base/clock.h"
#include "engine/render/cutaway.h"
#include "engine/render/gpu.h"
#include "engine/render/particles.h"
#include "engine/render/surface.h"

namespace {

// The array object remembers the index buffer and, for each attribute, the vertex buffer bound at
// the call, so both are bound first. The slots are for position, uv and colour in that order.
void MakeStream(uint32_t& array, uint32_t buffers[2], const std::array<GLuint, 3>& attributes) {
  glGenVertexArrays(1, &array);
  glGenBuffers(2, buffers);
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
  const auto attribute = [](GLuint index, int count, GLenum type, bool normalised, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, normalised, sizeof(DrawVertex), reinterpret_cast<const void*>(offset));
  };
  attribute(attributes[0], 3, GL_FLOAT, false, offsetof(DrawVertex, position));
  attribute(attributes[1], 2, GL_FLOAT, false, offsetof(DrawVertex, uv));
  attribute(attributes[2], 4, GL_UNSIGNED_BYTE, true, offsetof(DrawVertex, colour));
}

void FillStream(uint32_t array, const uint32_t buffers[2], std::span<const DrawVertex> vertices,
                std::span<const uint32_t> indices) {
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
  // glBufferData gives the buffer fresh storage, so nothing waits for a frame still being drawn.
  // The index buffer needs no binding: the array brought it.
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
}

// While it lives, nothing is drawn outside of the rectangle, if there is one.
class Scissors {
 public:
  explicit Scissors(const Rectangle* clip) : on(clip != nullptr) {
    if (!on) return;
    glEnable(GL_SCISSOR_TEST);
    const Vec2 size = clip->Size();
    // In a flipped picture 1080 high, a clip from 100 to 300 starts at 780, counted from the other
    // edge. A negative size would be a GL error, so it becomes 0.
    glScissor(Truncate(clip->min.x), Truncate(picture.flipped ? picture.size.y - clip->max.y : clip->min.y),
              std::max(0, Truncate(size.x + 0.5f)), std::max(0, Truncate(size.y + 0.5f)));
  }
  // Turns the test off instead of restoring it, so two of these with a clip must not be nested.
  ~Scissors() {
    if (on) glDisable(GL_SCISSOR_TEST);
  }
  Scissors(const Scissors&) = delete;

 private:
  const bool on;
};

// Particles and trails that follow each other with the same material take one call.
struct {
  std::vector<DrawVertex> vertices;
  std::vector<uint32_t> indices;
  // Borrowed until DrawQuads has drawn the batch, so both must live that long.
  const Visual* visual = nullptr;
  const Material* material = nullptr;
} quads;
uint32_t quadArray = 0, quadBuffers[2]{};

}  // namespace

// Red goes into the lowest byte, which comes first in memory on little-endian machines, as the
// attribute reads it: (1, 0.5, 0, 1) becomes 0xFF0080FF. Clamping keeps a part from spilling into
// the next.
uint32_t PackColour(const Colour& colour) {
  const auto byte = [](float part) { return static_cast<uint32_t>(Clamp01(part) * 255.0f + 0.5f); };
  return byte(colour.r) | byte(colour.g) << 8 | byte(colour.b) << 16 | byte(colour.a) << 24;
}

// The interface

DrawBuffer::~DrawBuffer() {
  if (!Gpu::Ready() || !vertexArray) return;
  glDeleteVertexArrays(1, &vertexArray);
  glDeleteBuffers(2, buffers);
}

void DrawBuffer::Write(std::span<const DrawVertex> vertices, std::span<const uint32_t> indices) {
  // Made on the first write, so constructing a buffer needs no GL.
  if (!vertexArray) MakeStream(vertexArray, buffers, {0, 1, 2});
  FillStream(vertexArray, buffers, vertices, indices);
}

void DrawBuffer::Draw(const Camera& camera, uint32_t first, uint32_t count, Texture& texture, const Material* material,
                      Vec4 height, const Rectangle* clip) {
  Program& program = FindProgram("interface");
  Use(program, camera);
  SetColour(program.colour, material ? material->GetColour("_Color") : Colour());
  glUniform1f(program.multiplied, texture.IsTarget() ? 1 : 0);
  glUniform1f(program.level, material ? material->GetFloat("_OpacityClip_L", Unlimited) : Unlimited);
  glUniform4f(program.height, height.x, height.y, height.z, height.w);
  glEnable(GL_BLEND);
  // Alpha gets weights of its own so that coverage adds up: 0.5 over 0.5 leaves 0.75, where the
  // colour's weights would leave 0.5.
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  const Scissors scissors(clip);
  Gpu::Bind(texture, 0);
  glBindVertexArray(vertexArray);
  glDrawElements(GL_TRIANGLES, static_cast<int>(count), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(static_cast<size_t>(first) * 4));
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
}

void DrawVisual(const Camera& camera, Visual& visual, const Rectangle* clip) {
  const Scissors scissors(clip);
  Gpu::Draw(camera, visual);
  // Whatever waits in quads has to go out while the scissors are still on.
  Gpu::DrawQuads(camera);
}

void ClearDrawDepth() { Gpu::ClearDepth(); }

// Particles and trails

void Gpu::DrawQuads(const Camera& camera) {
  if (!quads.indices.empty()) {
    const Program& program = UseMaterial(camera, *quads.visual, *quads.material);
    // The vertices are already in world coordinates.
    const Mat4 none(1);
    glUniformMatrix4fv(program.place, 1, GL_FALSE, &none[0][0]);
    if (!quadArray) MakeStream(quadArray, quadBuffers, {0, 2, 4});
    FillStream(quadArray, quadBuffers, quads.vertices, quads.indices);
    glDisable(GL_CULL_FACE);
    glDrawElements(GL_TRIANGLES, static_cast<int>(quads.indices.size()), GL_UNSIGNED_INT, nullptr);
    glEnable(GL_CULL_FACE);
  }
  quads.vertices.clear();
  quads.indices.clear();
}

static void BeginQuads(const Camera& camera, const Visual& visual) {
  static const Material plain = [] {
    Material made;
    made.shader = "unlit";
    return made;
  }();
  const Material& material = visual.materials.empty() || !visual.materials[0] ? plain : *visual.materials[0];
  // What waits is drawn with the old material before the pointers change. Visuals without a
  // material share plain's address and so a batch too.
  if (&material != quads.material) Gpu::DrawQuads(camera);
  quads.material = &material;
  quads.visual = &visual;
}

void Gpu::DrawParticles(const Camera& camera, Particles& particles) {
  BeginQuads(camera, particles);
  auto& [vertices, indices, visual, material] = quads;
  // Ripples lie flat along their object's own right and forward axes; other particles face the
  // camera.
  const SceneObject& facing = particles.ripples ? particles.Object() : camera.Object();
  const Vec3 across = facing.RightAxis(), upwards = particles.ripples ? facing.ForwardAxis() : facing.UpAxis(),
             ahead = camera.Object().ForwardAxis();
  const float scale = particles.Object().Scale().x;
  const Mat4& place = particles.Object().LocalToWorld();
  // Caps the half size as a share of the distance: with largest at 0.5, a particle 4 metres away
  // is at most 2 across.
  const float most = camera.orthographic ? Unlimited : particles.largest * 0.5f;
  // What bursts before an eye that looks at somebody is gone.
  constexpr float Gone = 0.25f, Whole = 0.65f;  // of the way to him
  const Ref<Cutaway> cut = camera.Object().Get<Cutaway>();
  const float sight = cut && cut->clear > 0 ? glm::distance(cut->seen, camera.Position()) : 0;
  for (const Particles::Particle& particle : particles.particles) {
    const float fraction = particle.age / particle.lifetime;
    const Vec3 centre = particles.worldSpace ? particle.position : Vec3(place * Vec4(particle.position, 1));
    const float away = glm::distance(centre, camera.Position());
    // A particle keeps its own proportion: with size 2 and endSize 1, one born at 3 ends at 1.5.
    // With a Cutaway the cap shrinks near the eye: for a sight of 10 it is 0 up to 2.5 away, half
    // at 4.5 and whole from 6.5.
    const float half = std::min(
        Lerp(particle.size, particle.size * (particles.size > 0 ? particles.endSize / particles.size : 0), fraction) *
            0.5f * scale,
        most * away * (sight > 0 ? Clamp01((away / sight - Gone) / (Whole - Gone)) : 1));
    const uint32_t colour = PackColour(Lerp(particles.startColour, particles.endColour, fraction));
    Vec3 right = across, up = upwards;
    if (particles.stretch > 0) {
      const Vec3 way = particle.velocity - ahead * glm::dot(particle.velocity, ahead);
      const float longer = std::min(glm::length(way) * particles.stretch * 0.5f, most * away);
      // Slow ones stay square. Otherwise up is lengthened: half 0.1 and longer 0.3 give it a
      // length of 4, so the quad reaches 0.4 each way.
      if (longer > half * 0.2f) {
        up = Normalise(way) * (1 + longer / half);
        right = Normalise(glm::cross(way, ahead));
      }
    }
    const auto first = static_cast<uint32_t>(vertices.size());
    for (int corner = 0; corner < 4; ++corner) {
      const Vec2 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1);
      vertices.push_back({centre + right * side.x * half + up * side.y * half, side * 0.5f + 0.5f, colour});
    }
    // Corners 0 to 3 are lower left, lower right, upper left and upper right; the two triangles
    // share the diagonal from 1 to 2.
    for (const uint32_t index : {0u, 1u, 2u, 2u, 1u, 3u}) indices.push_back(first + index);
  }
}

void Gpu::DrawTrail(const Camera& camera, Trail& trail) {
  BeginQuads(camera, trail);
  auto& [vertices, indices, visual, material] = quads;
  const Vec3 eye = camera.Position();
  const auto& points = trail.points;
  for (size_t i = 0; i < points.size() && points.size() > 1; ++i) {
    // The direction runs between both neighbours, which smooths the bends; at the ends the point
    // itself replaces the missing one. A single point draws nothing.
    const Vec3 along = points[std::min(i + 1, points.size() - 1)].position - points[i ? i - 1 : 0].position;
    // Square to the trail and to the line of sight, so the ribbon turns its flat side to the eye.
    const Vec3 side = Normalise(glm::cross(along, eye - points[i].position));
    const float age = Clamp01(static_cast<float>(Time::Now() - points[i].time) / trail.seconds);
    const float half = Lerp(trail.width, trail.endWidth, age) * 0.5f * trail.Object().Scale().x;
    const uint32_t colour = PackColour(Lerp(trail.startColour, trail.endColour, age));
    vertices.push_back({points[i].position + side * half, Vec2(age, 0), colour});
    vertices.push_back({points[i].position - side * half, Vec2(age, 1), colour});
    const auto last = static_cast<uint32_t>(vertices.size());
    // Joins this pair of vertices to the one before: with 4 vertices that is 0 1 2 and 2 1 3. The
    // first point joins nothing, so trails in one batch stay apart.
    if (i)
      for (const uint32_t back : {4u, 3u, 2u, 2u, 3u, 1u}) indices.push_back(last - back);
  }
}
