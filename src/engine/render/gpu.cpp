/*
 * Draws the scene with OpenGL: makes the context, copies textures and meshes to the card when they
 * are first needed, and draws visuals, joined groups, shadows, sky and filters into the window or
 * into a texture. The handles that belong to no texture or mesh are kept in `gpu`; `picture`
 * carries the size, direction and shadow matrix of what is being drawn to the shader code. Start
 * has to come first. Shadows are drawn between BeginShadows and EndShadows, then BeginCamera
 * chooses the frame, Draw fills it, EndCamera brings it to where it can be read, and Present shows
 * it. Drawing functions count on GL_LESS and back face culling, so whoever changes these for a
 * moment sets them back.
 */
#include "engine/render/gpu.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/device/window.h"
#include "engine/render/particles.h"
#include "engine/render/shaders.h"
#include "engine/render/surface.h"
#include "engine/scene/engine.h"

namespace {

// Side of the square shadow picture. Its storage and the viewport of BeginShadows must agree on
// it.
constexpr int shadowPixels = 2048;

// A zero handle means not made yet. Most of these are made at first use, and the functions that do
// so test for zero.
struct State {
  SDL_GLContext context = nullptr;
  GLsync shown = nullptr;  // the last picture, once it is done
  // The array holds no vertices; the picture is DrawFilter's copy of what was drawn.
  uint32_t filterArray = 0, filterPicture = 0;
  uint32_t parts = 0;  // places and colours of what is joined
  // FreeShadows sets both back to zero, by which BeginShadows knows that it has to make them
  // again.
  uint32_t shadowFrame = 0, shadowPicture = 0;
  // Soft edges: the window's picture with several samples a pixel
  bool soft = false;
  // The buffers are colour, then depth. `softSize` is the window size they were last made for;
  // WindowFrame makes their storage anew when it differs.
  uint32_t softFrame = 0, softBuffers[2]{};
  Vec2 softSize{0};
} gpu;

constexpr size_t mostBones = 70;  // as in the shader

// Reads RGBA from the frame bound for reading. OpenGL hands out the bottom row first, so
// `bottomFirst` swaps rows from both ends towards the middle: of 5 rows, 0 changes with 4 and 1
// with 3, and row 2 stays.
std::vector<uint8_t> ReadPixels(int width, int height, bool bottomFirst) {
  std::vector<uint8_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  if (bottomFirst) {
    const size_t row = static_cast<size_t>(width) * 4;
    for (int y = 0; y < height / 2; ++y)
      std::swap_ranges(&pixels[static_cast<size_t>(y) * row], &pixels[static_cast<size_t>(y) * row] + row,
                       &pixels[static_cast<size_t>(height - 1 - y) * row]);
  }
  return pixels;
}

}  // namespace

bool Gpu::Ready() { return gpu.context != nullptr; }
// The two names are those of Mesa's drivers that draw on the processor.
bool Gpu::HasCard() { return Ready() && !Contains(Name(), "llvmpipe") && !Contains(Name(), "softpipe"); }

// When drawing is off or no context can be made, `gpu.context` stays null. Ready then answers
// false, and Present and the Free functions do nothing.
void Gpu::Start() {
  if (!Engine::Settings().drawing) return;
  // At each graphics function's first call their loader asks whether this is loaded, and searches the disk if it isn't.
  SDL_LoadObject("libGL.so.1");
  auto* const window = static_cast<SDL_Window*>(Window::Open());
  gpu.context = window ? SDL_GL_CreateContext(window) : nullptr;
  if (!gpu.context) {
    LogError("no graphics: {}", std::string_view(SDL_GetError()));
    return;
  }
  SDL_GL_SetSwapInterval(1);
  // Rows of RGB pixels needn't end on a multiple of four bytes: 5 pixels take 15. With OpenGL's
  // usual alignment of 4 the next row would be looked for at byte 16.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glGenBuffers(1, &gpu.parts);
}

// With the context forgotten, textures and meshes that are destroyed later make no more graphics
// calls in Free.
void Gpu::Stop() {
  // Window and context go with the process: taking a graphics driver apart by hand only risks a crash at the end.
  gpu = State();
}

void Gpu::Present() {
  if (!gpu.context) return;
  SDL_GL_SwapWindow(static_cast<SDL_Window*>(Window::Handle()));
  // One picture may wait while the next one is made. Without a screen that sets the pace, a slow card would get ever
  // more of them, and each takes memory.
  constexpr uint64_t Patience = 1'000'000'000;  // nanoseconds
  // The new fence marks the end of this picture, but the wait is for the one before, so processor
  // and card can work at the same time. After a second it goes on regardless. The flush bit makes
  // sure the old fence has reached the card, as it might otherwise not be signalled. At the first
  // picture there is no old fence, and deleting a null one does nothing.
  GLsync const shown = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  if (gpu.shown) glClientWaitSync(gpu.shown, GL_SYNC_FLUSH_COMMANDS_BIT, Patience);
  glDeleteSync(std::exchange(gpu.shown, shown));
}

std::string Gpu::Name() {
  return gpu.context ? reinterpret_cast<const char*>(glGetString(GL_RENDERER)) : std::string("none");
}

int64_t Gpu::ShaderMemory() { return ProgramMemory(); }

// Brings the texture's copy on the card up to date and leaves it bound to `unit`. What changed
// since the last call is sent here: filter settings, a range of rows, then single parts.
void Gpu::Bind(Texture& texture, int unit) {
  glActiveTexture(static_cast<GLenum>(GL_TEXTURE0 + unit));
  const bool fresh = !texture.handle;
  if (fresh) {
    glGenTextures(1, &texture.handle);
    // A new texture object expects smaller copies of itself by default and counts as incomplete
    // without them, so the filter must be set at least once.
    texture.filterStale = true;
  }
  glBindTexture(GL_TEXTURE_2D, texture.handle);
  if (texture.filterStale) {
    const int filter = texture.smooth ? GL_LINEAR : GL_NEAREST, wrap = texture.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    texture.filterStale = false;
  }
  // A target gets its contents by being drawn into. It needs storage once, and no pixels are sent.
  if (texture.target) {
    if (fresh)
      glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    return;
  }
  const GLenum format = texture.format == PixelFormat::Rgb ? GL_RGB : GL_RGBA;
  // A fresh texture is sent whole, which covers stale rows too. Without pixels it only gets
  // storage.
  if (fresh) {
    glTexImage2D(GL_TEXTURE_2D, 0, texture.format == PixelFormat::Rgb ? GL_RGB8 : GL_RGBA8, texture.width,
                 texture.height, 0, format, GL_UNSIGNED_BYTE, texture.pixels.empty() ? nullptr : texture.pixels.data());
  } else if (texture.staleFrom < texture.staleTo) {
    // Bytes in a row, to find the first stale one: at 64 RGB pixels a row has 192 bytes, so row 10
    // starts at byte 1920. `staleTo` is the row after the last.
    const size_t row = static_cast<size_t>(texture.width) * (format == GL_RGB ? 3 : 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture.staleFrom, texture.width, texture.staleTo - texture.staleFrom, format,
                    GL_UNSIGNED_BYTE, &texture.pixels[row * static_cast<size_t>(texture.staleFrom)]);
  }
  texture.staleFrom = texture.staleTo = 0;
  // Parts go after the rows, so they win where both touch the same place. The exchange empties the
  // list, or they would be sent again at the next Bind.
  for (const Texture::Part& part : std::exchange(texture.parts, {}))
    glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, format, GL_UNSIGNED_BYTE,
                    part.pixels.data());
}

// The handles keep their old numbers, so the texture must not be bound again afterwards.
void Gpu::Free(Texture& texture) {
  if (!gpu.context || !texture.handle) return;
  glDeleteTextures(1, &texture.handle);
  // MakeFrames makes both frames and the buffers together, so one handle tells whether any of them
  // exist.
  if (!texture.frameHandle) return;
  glDeleteFramebuffers(1, &texture.frameHandle);
  glDeleteFramebuffers(1, &texture.drawHandle);
  glDeleteRenderbuffers(2, texture.drawBuffers);
}

// The first handle is the vertex array, the other two are the buffers for vertices and indices, as
// Store makes them.
void Gpu::Free(Mesh& mesh) {
  if (!gpu.context || !mesh.handles[0]) return;
  glDeleteVertexArrays(1, &mesh.handles[0]);
  glDeleteBuffers(2, &mesh.handles[1]);
}

// Shapes are uploaded one by one when a distance calls for them, so some may have no handles.
void Gpu::Free(Joined::Group& group) {
  for (const Joined::Group::Shape& shape : group.shapes) {
    if (!gpu.context || !shape.handles[0]) continue;
    glDeleteVertexArrays(1, &shape.handles[0]);
    glDeleteBuffers(2, &shape.handles[1]);
  }
}

// Reads the resolved frame, so EndCamera must have run for the drawing to be in it. A target that
// was never drawn into gives zeros. Rows aren't swapped, because targets are drawn upside down.
std::vector<uint8_t> Gpu::ReadTarget(const Texture& texture) {
  if (!gpu.context || !texture.frameHandle)
    return std::vector<uint8_t>(static_cast<size_t>(texture.width) * static_cast<size_t>(texture.height) * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, texture.frameHandle);
  std::vector<uint8_t> pixels = ReadPixels(texture.width, texture.height, false);
  // Colours in a target are already multiplied by their alpha; this divides it out again. A part
  // of 64 at alpha 128 becomes 64 * 255 / 128 = 127. Pixels with alpha 0 are left alone, which
  // also avoids dividing by zero.
  for (size_t i = 0; i < pixels.size(); i += 4)
    for (size_t part = i; part < i + 3 && pixels[i + 3]; ++part)
      pixels[part] = static_cast<uint8_t>(std::min(255, pixels[part] * 255 / pixels[i + 3]));
  return pixels;
}

// Reads the window itself. With soft edges it holds only what EndCamera has brought there.
std::vector<uint8_t> Gpu::ReadScreen() {
  if (!gpu.context) return std::vector<uint8_t>(static_cast<size_t>(Screen::Width() * Screen::Height()) * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  return ReadPixels(Screen::Width(), Screen::Height(), true);
}

// Storage with several samples a pixel for the bound frame: colour and depth.
static void AttachBuffers(const uint32_t buffers[2], GLenum colour, int width, int height) {
  // Needs the frame bound already. Called again for the same buffers it replaces their storage,
  // which is how the window's frame follows a new size.
  const auto attach = [=](uint32_t buffer, GLenum format, GLenum place) {
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, 4, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  attach(buffers[0], colour, GL_COLOR_ATTACHMENT0);
  attach(buffers[1], GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
}

// Leaves them bound to go on: what is copied comes from `to`, what is drawn goes to `from`.
static void Resolve(uint32_t from, uint32_t to, int width, int height) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  // Copying from several samples to one averages them. OpenGL allows that only between rectangles
  // of equal size. Depth stays behind in `from`.
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, to);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, from);
}

// Gives a target two frames: `drawHandle` with several samples and depth to draw into, and
// `frameHandle` around the texture itself, which EndCamera fills from the first. Bind comes first,
// since it makes the texture that is attached.
void Gpu::MakeFrames(Texture& target) {
  Bind(target, 0);
  glGenFramebuffers(1, &target.frameHandle);
  glBindFramebuffer(GL_FRAMEBUFFER, target.frameHandle);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.handle, 0);
  glGenFramebuffers(1, &target.drawHandle);
  glBindFramebuffer(GL_FRAMEBUFFER, target.drawHandle);
  glGenRenderbuffers(2, target.drawBuffers);
  AttachBuffers(target.drawBuffers, GL_RGBA8, target.width, target.height);
}

// Without a graphics card they cost too much.
void Gpu::SetSoftEdges(bool on) { gpu.soft = on && gpu.context && HasCard(); }

// What is drawn into for the window: itself, or with soft edges a frame that EndCamera brings to it.
static uint32_t WindowFrame() {
  const Vec2 size(Screen::Width(), Screen::Height());
  // The frame is kept while the window keeps its size; otherwise its storage is made and tried out
  // below.
  if (!gpu.soft || gpu.softSize == size) return gpu.soft ? gpu.softFrame : 0;
  gpu.softSize = size;
  if (!gpu.softFrame) {
    glGenFramebuffers(1, &gpu.softFrame);
    glGenRenderbuffers(2, gpu.softBuffers);
  }
  // The alpha bits asked for are those of the bound frame, so the window must be bound for the
  // question.
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  int alpha = 0;  // both must have the same format
  glGetIntegerv(GL_ALPHA_BITS, &alpha);
  glBindFramebuffer(GL_FRAMEBUFFER, gpu.softFrame);
  AttachBuffers(gpu.softBuffers, alpha ? GL_RGBA8 : GL_RGB8, Screen::Width(), Screen::Height());
  // Takes away errors left from before, so that the check below speaks for the trial copy.
  while (glGetError() != GL_NO_ERROR) {
  }
  // A trial: if the card can't copy from this frame to the window, soft edges are switched off and
  // drawing goes straight to the window.
  Resolve(gpu.softFrame, 0, Screen::Width(), Screen::Height());
  if (glGetError() == GL_NO_ERROR) return gpu.softFrame;
  LogWarning("no soft edges on {}", Gpu::Name());
  gpu.soft = false;
  return 0;
}

// A target is always resolved, the window only with soft edges. Drawing can go on afterwards into
// the same frame, as Resolve leaves it bound.
void Gpu::EndCamera(const Camera& camera) {
  if (const Texture* const target = camera.target.get())
    Resolve(target->drawHandle, target->frameHandle, target->width, target->height);
  else if (gpu.soft)
    Resolve(gpu.softFrame, 0, Screen::Width(), Screen::Height());
}

// Binds the camera's frame, limits drawing to its part and sets the depth and culling state that
// the draw functions start from. A target's frames are made the first time a camera draws into it.
void Gpu::BeginCamera(const Camera& camera) {
  Texture* target = camera.target.get();
  ++picture.number;
  picture.flipped = target != nullptr;
  if (target) {
    if (!target->frameHandle) MakeFrames(*target);
    glBindFramebuffer(GL_FRAMEBUFFER, target->drawHandle);
    picture.size = Vec2(target->width, target->height);
  } else {
    glBindFramebuffer(GL_FRAMEBUFFER, WindowFrame());
    picture.size = Vec2(Screen::Width(), Screen::Height());
  }
  const Vec2 min = camera.view.min * picture.size, size = camera.PixelSize();
  // Adding a half before cutting off rounds to the nearest pixel. In a target y is counted from
  // the other end: the lower half of a picture 100 high starts at 100 - 0 - 50 = 50.
  const int x = Truncate(min.x + 0.5f), y = Truncate((target ? picture.size.y - min.y - size.y : min.y) + 0.5f);
  const int width = Truncate(size.x + 0.5f), height = Truncate(size.y + 0.5f);
  glViewport(x, y, width, height);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  // Front faces turn clockwise on the screen, and the other way round in upside-down targets.
  glFrontFace(picture.flipped ? GL_CCW : GL_CW);
  // Clearing depth obeys this mask too, so it must be on before glClear.
  glDepthMask(GL_TRUE);
  if (camera.clear == CameraClear::Nothing) return;
  // glClear takes no notice of the viewport. Without the scissor it would wipe the parts of other
  // cameras in the same frame.
  glEnable(GL_SCISSOR_TEST);
  glScissor(x, y, width, height);
  const Colour& colour = camera.clearColour;
  // Targets hold colours multiplied by alpha, so the clear colour has to be as well: red 0.8 at
  // alpha 0.5 is stored as 0.4. For the window it is taken as it is.
  const float strength = target ? colour.a : 1;
  glClearColor(colour.r * strength, colour.g * strength, colour.b * strength, colour.a);
  glClear(static_cast<GLbitfield>(camera.clear == CameraClear::Colour ? GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT
                                                                      : GL_DEPTH_BUFFER_BIT));
  glDisable(GL_SCISSOR_TEST);
}

// Clears the colour of the whole frame, whatever parts the cameras cover. Depth is left to
// BeginCamera.
void Gpu::ClearScreen() {
  glBindFramebuffer(GL_FRAMEBUFFER, WindowFrame());
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

// Makes the shadow picture if there is none, then directs drawing to it. `box` is kept in
// `picture.shadowPlace`, from which DrawShadow takes its matrix.
void Gpu::BeginShadows(const Mat4& box) {
  if (!gpu.shadowFrame) {
    glGenTextures(1, &gpu.shadowPicture);
    glActiveTexture(GL_TEXTURE2);  // nothing else uses this unit
    glBindTexture(GL_TEXTURE_2D, gpu.shadowPicture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, shadowPixels, shadowPixels, 0, GL_DEPTH_COMPONENT,
                 GL_UNSIGNED_INT, nullptr);
    // With the compare mode on, a lookup gives the result of comparing depths instead of the
    // depth, and linear filtering blends the results of neighbouring pixels.
    const std::pair<GLenum, int> ways[] = {
        {GL_TEXTURE_MIN_FILTER, GL_LINEAR},    {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
        {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE}, {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE},
        {GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL},  {GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE}};
    for (const auto& [way, value] : ways) glTexParameteri(GL_TEXTURE_2D, way, value);
    glGenFramebuffers(1, &gpu.shadowFrame);
    glBindFramebuffer(GL_FRAMEBUFFER, gpu.shadowFrame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, gpu.shadowPicture, 0);
  }
  picture.shadowPlace = box;
  glBindFramebuffer(GL_FRAMEBUFFER, gpu.shadowFrame);
  glViewport(0, 0, shadowPixels, shadowPixels);
  glDepthMask(GL_TRUE);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glFrontFace(GL_CW);
  glDisable(GL_BLEND);
  glEnable(GL_POLYGON_OFFSET_FILL);
  // Pushes the stored depth a little away from the sun. Otherwise lit surfaces would throw shadows
  // on themselves in stripes where depths are nearly equal.
  glPolygonOffset(1.5f, 3);
  glClear(GL_DEPTH_BUFFER_BIT);
}

// The viewport keeps the size of the shadow picture and the window's own frame is bound, so
// BeginCamera has to follow before anything else is drawn.
void Gpu::EndShadows() {
  glDisable(GL_POLYGON_OFFSET_FILL);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

// Machines that draw no shadows have better uses for the memory; others make it anew.
void Gpu::FreeShadows() {
  glDeleteFramebuffers(1, &gpu.shadowFrame);
  glDeleteTextures(1, &gpu.shadowPicture);
  gpu.shadowFrame = gpu.shadowPicture = 0;
}

void Gpu::NoShadows() { picture.shadowPlace = Nowhere; }

void Gpu::ClearDepth() {
  // While the mask is off, as ShowHidden sets it, glClear would leave the depth as it was.
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
}

// The line around a figure, as handed to DrawWithOutline. A width in the material itself goes
// before it.
struct Outline {
  float width = 0;  // 0: none
  Colour colour;
};

// A program keeps its uniforms from one use to the next, so colour, width and level are all set
// each time, even for a width of 0.
static const Program& UseOutline(const Camera& camera, const Outline& outline, Form form) {
  Program& program = FindProgram("outline", form);
  Use(program, camera);
  SetColour(program.colour, outline.colour);
  glUniform1f(program.outline, outline.width);
  glUniform1f(program.level, Unlimited);
  return program;
}

namespace {

// The one layout for meshes and joined groups alike. Store describes it to the card field by
// field, so a change here needs one there.
struct Vertex {
  Vec3 position, normal;
  Vec2 uv, uv2;
  uint32_t colour;
  uint8_t bones[4], weights[4];
};

// Appends, so whoever joins several meshes must shift their indices. Each list may be missing or
// shorter than the positions; the gaps get an upward normal, the first coordinates in place of the
// second, and full weight on bone 0.
void AddVertices(std::vector<Vertex>& vertices, const Mesh& mesh) {
  const auto at = [](const auto& list, size_t i, auto otherwise) { return i < list.size() ? list[i] : otherwise; };
  for (size_t i = 0; i < mesh.positions.size(); ++i) {
    Vertex& vertex = vertices.emplace_back();
    vertex.position = mesh.positions[i];
    vertex.normal = at(mesh.normals, i, Up);
    vertex.uv = at(mesh.uv, i, Vec2(0));
    vertex.uv2 = at(mesh.uv2, i, vertex.uv);
    vertex.colour = PackColour(at(mesh.colours, i, Colour()));
    const Mesh::Weights weights = at(mesh.weights, i, Mesh::Weights{{0}, {255}});
    std::copy_n(weights.bone, 4, vertex.bones);
    std::copy_n(weights.weight, 4, vertex.weights);
  }
}

// Makes the handles the first time and afterwards replaces the contents under the same ones.
void Store(uint32_t (&handles)[3], std::span<const Vertex> vertices, std::span<const uint32_t> indices) {
  if (!handles[0]) {
    glGenVertexArrays(1, &handles[0]);
    glGenBuffers(2, &handles[1]);
  }
  // The vertex array must be bound first: it remembers the index buffer and the attributes set
  // below, and drawing later binds nothing else.
  glBindVertexArray(handles[0]);
  glBindBuffer(GL_ARRAY_BUFFER, handles[1]);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), GL_STATIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, handles[2]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(), GL_STATIC_DRAW);
  const auto attribute = [](GLuint index, int count, GLenum type, bool normalised, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, normalised, sizeof(Vertex), reinterpret_cast<const void*>(offset));
  };
  attribute(0, 3, GL_FLOAT, false, offsetof(Vertex, position));
  attribute(1, 3, GL_FLOAT, false, offsetof(Vertex, normal));
  attribute(2, 2, GL_FLOAT, false, offsetof(Vertex, uv));
  attribute(3, 2, GL_FLOAT, false, offsetof(Vertex, uv2));
  attribute(4, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, colour));
  // Not normalised: bone 3 arrives as 3. Colours and weights are, so that 255 arrives as 1.
  attribute(5, 4, GL_UNSIGNED_BYTE, false, offsetof(Vertex, bones));
  attribute(6, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, weights));
}

}  // namespace

// Sends the whole mesh again when its version has moved on. A change that doesn't raise the
// version stays unseen on the card.
void Gpu::Upload(Mesh& mesh) {
  if (mesh.uploaded == mesh.version && mesh.handles[0]) return;
  std::vector<Vertex> vertices;
  vertices.reserve(mesh.positions.size());
  AddVertices(vertices, mesh);
  Store(mesh.handles, vertices, mesh.indices);
  mesh.uploaded = mesh.version;
}

// Builds one shape of a group, with all its parts in a single pair of buffers. That happens once:
// parts that change later don't alter a shape that has handles. If all parts are left out, the
// handles are still made and the shape simply draws no indices.
void Gpu::Upload(Joined::Group& group, size_t shape) {
  if (group.shapes[shape].handles[0]) return;
  const float off = Joined::Group::Off[shape];
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  for (size_t part = 0; part < group.parts.size(); ++part) {
    const MeshVisual& visual = *group.parts[part];
    const float scale = std::max(1.0f, glm::length(Vec3(visual.Object().LocalToWorld()[1])));  // it may still grow
    Vec3 min, max;
    visual.mesh->Bounds(min, max);
    // A part smaller across than the fault this shape may have is left out: a diagonal of 0.05 at
    // scale 2 is 0.1, too little where `off` is 0.2.
    if (glm::distance(min, max) * scale < off) continue;
    // The fault is asked for in the mesh's own measure: `off` 0.2 at scale 2 allows 0.1 there.
    // Shape 0 takes the full mesh, as do meshes that offer nothing coarser.
    const std::shared_ptr<Mesh> coarse = shape && visual.mesh->coarse ? visual.mesh->coarse(off / scale) : nullptr;
    const Mesh& mesh = coarse ? *coarse : *visual.mesh;
    const size_t first = vertices.size();
    AddVertices(vertices, mesh);
    // Joined meshes have no bones, so the first bone carries the number of the part, by which its
    // rows are found. As a byte it can tell 256 parts apart.
    for (size_t i = first; i < vertices.size(); ++i) vertices[i].bones[0] = static_cast<uint8_t>(part);
    // Indices count from the start of their own mesh: index 2 of a part whose vertices begin at
    // 100 becomes 102.
    for (const uint32_t index : mesh.indices) indices.push_back(index + static_cast<uint32_t>(first));
  }
  Store(group.shapes[shape].handles, vertices, indices);
  group.shapes[shape].indices = static_cast<int>(indices.size());
}

// Three rows of each matrix are enough.
static void SetBones(const Program& program, std::span<const Mat4> bones) {
  // Matrices are stored by columns, so each row is gathered across them. The fourth row is the
  // same for all places and isn't sent; 70 bones make 210 rows, and bones beyond that are dropped.
  std::vector<Vec4> rows;
  for (const Mat4& bone : bones.first(std::min(bones.size(), mostBones)))
    for (int row = 0; row < 3; ++row) rows.emplace_back(bone[0][row], bone[1][row], bone[2][row], bone[3][row]);
  if (!rows.empty()) glUniform4fv(program.bones, static_cast<int>(rows.size()), &rows[0].x);
}

static bool showsHidden = false;

// GL_GREATER lets through only what lies behind the depth already there. That depth must stay as
// it is, so writing it is switched off meanwhile.
void Gpu::ShowHidden(bool on) {
  showsHidden = on;
  glDepthFunc(on ? GL_GREATER : GL_LESS);
  glDepthMask(!on);
  glDisable(GL_BLEND);
}

// Runs `draw` with the material's program and, if there is a line, again with the outline's.
// `draw` gets the program in use so that it can set its own uniforms. While hidden parts are
// shown, only one flat pass in the rim colour is made.
template <class Call>
static void DrawWithOutline(const Camera& camera, const Visual& visual, const Material& material, Form form, Call draw,
                            Outline outline = {}) {
  if (showsHidden) return draw(UseOutline(camera, {0, material.GetColour("_RimColor")}, form));
  draw(UseMaterial(camera, visual, material, form));
  // The material's own width replaces the one passed in. Materials without the property get no
  // line at all, even if the caller asks for one.
  if (const float own = material.GetFloat("_Outline"); own > 0) outline = {own, material.GetColour("_RimColor")};
  if (outline.width <= 0 || !material.Has("_Outline")) return;
  // The back of a slightly larger copy shows around the edge.
  glCullFace(GL_FRONT);
  draw(UseOutline(camera, outline, form));
  glCullFace(GL_BACK);
}

// Fills in depth alone, with the shadow program seen from the camera. It sends no bones, so it
// suits only meshes that stand still in themselves.
template <class Call>
static void DrawDepth(const Camera& camera, const Mat4& place, Call draw) {
  const Program& program = FindProgram("shadow");
  Use(program);
  const Mat4 viewProjection = ViewProjection(camera);
  glUniformMatrix4fv(program.viewProjection, 1, GL_FALSE, &viewProjection[0][0]);
  glUniformMatrix4fv(program.place, 1, GL_FALSE, &place[0][0]);
  glDepthMask(GL_TRUE);
  glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
  draw();
  // Left off, the mask would keep all later drawing from showing.
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

void Gpu::DrawMesh(const Camera& camera, Visual& visual, Mesh& mesh, const Mat4& place, std::span<const Mat4> bones) {
  if (mesh.indices.empty()) return;
  static const Material plain;
  // A mesh without parts counts as a single one over all its indices.
  const std::vector<Mesh::Part> whole = {{0, static_cast<uint32_t>(mesh.indices.size())}};
  const std::vector<Mesh::Part>& parts = mesh.parts.empty() ? whole : mesh.parts;
  // Asked before Upload, which makes the versions equal: the warning comes when a mesh is new or
  // changed and not at each picture.
  if (bones.size() > mostBones && mesh.uploaded != mesh.version)
    LogWarning("model {} ({}): {} bones, of which only {} can move it", visual.Object().Root()->Name(), visual.Name(),
               bones.size(), mostBones);
  Upload(mesh);
  for (size_t i = 0; i < parts.size(); ++i) {
    const auto& materials = visual.materials;
    // If there are more parts than materials, the last one serves for the rest: with 2 materials,
    // parts 1 to 4 all take the second.
    const std::shared_ptr<Material> own = materials.empty() ? nullptr : materials[std::min(i, materials.size() - 1)];
    const Material& material = own ? *own : plain;
    const auto drawPart = [&] {
      glBindVertexArray(mesh.handles[0]);
      // The start is given in bytes, four to an index: 300 becomes 1200.
      glDrawElements(GL_TRIANGLES, static_cast<int>(parts[i].count), GL_UNSIGNED_INT,
                     reinterpret_cast<const void*>(static_cast<size_t>(parts[i].first) * 4));
    };
    const auto draw = [&](const Program& program) {
      glUniformMatrix4fv(program.place, 1, GL_FALSE, &place[0][0]);
      SetBones(program, bones);
      drawPart();
    };
    // Ink takes most of the work of a picture: none is done where something hides it.
    const bool depthFirst = bones.empty() && material.shader == "ink";
    if (depthFirst) {
      DrawDepth(camera, place, drawPart);
      // The visible surface now has exactly the depth already stored, which GL_LESS would refuse.
      glDepthFunc(GL_LEQUAL);
    }
    DrawWithOutline(camera, visual, material, bones.empty() ? Form::Whole : Form::Skinned, draw);
    if (depthFirst) glDepthFunc(GL_LESS);
  }
}

// One buffer holds the rows of all groups, and each call replaces it whole. It must come before
// the groups are drawn, with each `firstRow` matching its place in `rows`.
void Gpu::PlaceParts(std::span<const Vec4> rows) {
  glBindBuffer(GL_UNIFORM_BUFFER, gpu.parts);
  glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(rows.size_bytes()), rows.data(), GL_STREAM_DRAW);
}

static void DrawParts(const Joined::Group& group, size_t shape) {
  constexpr size_t Row = sizeof(Vec4);
  // Shows the shader only this group's rows: `firstRow` 16 starts at byte 256. The range is that
  // of a full group, four rows a part, however many parts there are. Its start must be a multiple
  // of the alignment the card asks for uniform buffers.
  glBindBufferRange(GL_UNIFORM_BUFFER, 0, gpu.parts, static_cast<GLintptr>(group.firstRow * Row),
                    static_cast<GLsizeiptr>(Joined::Most * 4 * Row));
  glBindVertexArray(group.shapes[shape].handles[0]);
  glDrawElements(GL_TRIANGLES, group.shapes[shape].indices, GL_UNSIGNED_INT, nullptr);
}

// The coarsest one whose faults are smaller than a pixel.
static size_t ShapeFor(const Camera& camera, const Joined::Group& group) {
  constexpr float Seen = 0.7f;  // pixels
  const Vec3 eye = camera.Position();
  // Distance to the nearest point of the group's box, which is 0 when the camera is inside.
  const float away = glm::distance(glm::clamp(eye, group.min, group.max), eye);
  const float metres = Seen * MetresOfPixel(camera, away);
  // Starts at the finest and stops at the first that is too coarse, so `Off` has to rise. If a
  // pixel covers 0.1 metres the limit is 0.07: a shape that is off by 0.05 is taken, one by 0.08
  // isn't.
  size_t shape = 0;
  while (shape + 1 < Joined::Group::Off.size() && Joined::Group::Off[shape + 1] <= metres) ++shape;
  return shape;
}

void Gpu::Draw(const Camera& camera, Joined::Group& group) {
  static const Material plain;
  // Particles and trails still waiting belong before this group and must be drawn first to keep
  // the order.
  DrawQuads(camera);
  const size_t shape = ShapeFor(camera, group);
  Upload(group, shape);
  // Parts drawn through the group don't pass through Draw for a visual, so they are marked here.
  for (MeshVisual* const part : group.parts)
    if (Joined::Shows(*part)) MarkDrawn(*part);
  // The first part's material serves for the whole group, which therefore mustn't be empty.
  MeshVisual& first = *group.parts[0];
  const std::shared_ptr<const Material> material = first.SharedMaterial();
  constexpr float Farthest = 40;  // metres; beyond, a figure is too small for a line of its own
  const bool isNear = glm::distance((group.min + group.max) * 0.5f, camera.Position()) < Farthest;
  DrawWithOutline(camera, first, material ? *material : plain, Form::Joined,
                  [&](const Program&) { DrawParts(group, shape); },
                  {isNear ? group.figure->outline : 0, group.figure->rim});
}

void Gpu::DrawSky(const Camera& camera, const Sky& sky) {
  static const std::shared_ptr<Mesh> box = Mesh::Box(Vec3(1));
  const Material& material = *sky.SharedMaterial();
  const Program& program = UseMaterial(camera, sky, material);
  // Round the camera, and mirrored: it is seen from inside.
  Mat4 place(-camera.farClip);
  // Moving with the camera, the box can't be approached. The negative scale turns its faces round,
  // so culling keeps the insides.
  place[3] = Vec4(camera.Position(), 1);
  glUniformMatrix4fv(program.place, 1, GL_FALSE, &place[0][0]);
  SetColour(glGetUniformLocation(program.id, "uAbove"), material.GetColour("_Color"));
  SetColour(glGetUniformLocation(program.id, "uHorizon"), material.GetColour("_TintColor"));
  glUniform1f(glGetUniformLocation(program.id, "uTurn"), glm::radians(material.GetFloat("_Rotation")));
  Upload(*box);
  glBindVertexArray(box->handles[0]);
  // Only where nothing else was drawn.
  glDepthRangef(1, 1);
  // All of the sky lies at depth 1, the value that cleared depth has. GL_LESS would refuse it
  // there; this lets it pass and still fail wherever something nearer was drawn.
  glDepthFunc(GL_LEQUAL);
  glDrawElements(GL_TRIANGLES, static_cast<int>(box->indices.size()), GL_UNSIGNED_INT, nullptr);
  glDepthFunc(GL_LESS);
  glDepthRangef(0, 1);
}

// Draws the visual's mesh a second time with the projector's material. The mesh must be there; a
// projector without a material gets a dark round spot, made once and kept.
void Gpu::Project(const Camera& camera, const Projector& projector, const Mat4& box, const MeshVisual& visual) {
  static const Material spot = [] {
    Material made;
    made.shader = "projection";
    made.Set("_Color", Colour{0.05f, 0.05f, 0.15f, 0.45f});
    made.Set("_MainTex", Texture::Disc(32, 0.8f));
    return made;
  }();
  const Material& material = projector.material ? *projector.material : spot;
  const Program& program = UseMaterial(camera, visual, material);
  glUniformMatrix4fv(program.place, 1, GL_FALSE, &visual.Object().LocalToWorld()[0][0]);
  glUniformMatrix4fv(glGetUniformLocation(program.id, "uProjection"), 1, GL_FALSE, &box[0][0]);
  Upload(*visual.mesh);
  glBindVertexArray(visual.mesh->handles[0]);
  // The same mesh gives the same depth again, so equal must pass. The negative offset below pulls
  // it slightly nearer, against rounding differences.
  glDepthFunc(GL_LEQUAL);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(-1, -1);
  glDrawElements(GL_TRIANGLES, static_cast<int>(visual.mesh->indices.size()), GL_UNSIGNED_INT, nullptr);
  glDisable(GL_POLYGON_OFFSET_FILL);
  glDepthFunc(GL_LESS);
}

// Copies what the camera has drawn into a texture and draws it back over the same place through
// the filter's program.
void Gpu::DrawFilter(const CameraFilter& filter) {
  if (!gpu.filterArray) {
    glGenVertexArrays(1, &gpu.filterArray);
    glGenTextures(1, &gpu.filterPicture);
  }
  // The viewport set by BeginCamera tells which part of the frame is the camera's.
  GLint view[4];
  glGetIntegerv(GL_VIEWPORT, view);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, gpu.filterPicture);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // Copies from the frame bound for reading, which can't be one with several samples. With a
  // target or soft edges EndCamera must therefore come just before: it leaves the resolved frame
  // for reading and the other for drawing.
  glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, view[0], view[1], view[2], view[3], 0);
  const Program& program = FindProgram(filterSources[static_cast<size_t>(filter.kind)].name);
  Use(program);
  glUniform1f(glGetUniformLocation(program.id, "uAge"), filter.Seconds());
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glBindVertexArray(gpu.filterArray);
  // Four corners without any vertex data; the empty array is bound because OpenGL's core profile
  // draws nothing without one.
  glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
}

// Only plain and skinned meshes throw shadows here. Materials and parts don't matter for depth, so
// the mesh goes in one call.
void Gpu::DrawShadow(Visual& visual) {
  auto* const skinned = dynamic_cast<SkinnedVisual*>(&visual);
  auto* const whole = dynamic_cast<MeshVisual*>(&visual);
  const std::shared_ptr<Mesh> mesh = skinned ? skinned->mesh : whole ? whole->mesh : nullptr;
  if (!mesh || mesh->indices.empty()) return;
  Upload(*mesh);
  const Program& program = FindProgram("shadow", skinned ? Form::Skinned : Form::Whole);
  Use(program);
  glUniformMatrix4fv(program.viewProjection, 1, GL_FALSE, &picture.shadowPlace[0][0]);
  glUniformMatrix4fv(program.place, 1, GL_FALSE, &visual.Object().LocalToWorld()[0][0]);
  if (skinned) SetBones(program, skinned->BonePlaces());
  glBindVertexArray(mesh->handles[0]);
  glDrawElements(GL_TRIANGLES, static_cast<int>(mesh->indices.size()), GL_UNSIGNED_INT, nullptr);
}

void Gpu::DrawShadow(Joined::Group& group) {
  // Fixed instead of chosen by distance, so all cameras share one shape for shadows. `Off` needs
  // at least four entries for it.
  constexpr size_t Shape = 3;  // a pixel of shadows is wider
  Upload(group, Shape);
  const Program& program = FindProgram("shadow", Form::Joined);
  Use(program);
  glUniformMatrix4fv(program.viewProjection, 1, GL_FALSE, &picture.shadowPlace[0][0]);
  DrawParts(group, Shape);
}

static Mesh& ShownFrom(const Camera& camera, const MeshVisual& visual) {
  if (!visual.afar) return *visual.mesh;
  Vec3 min, max;
  visual.mesh->Bounds(min, max);
  // The camera is brought into the visual's own space, where the mesh's bounds can be used as they
  // are. The coarser mesh is taken once a pixel at the nearest point covers more than its fault.
  const Vec3 eye = visual.Object().ToLocal(camera.Position());
  return MetresOfPixel(camera, glm::distance(eye, glm::clamp(eye, min, max))) > MeshVisual::Off ? *visual.afar
                                                                                                : *visual.mesh;
}

void Gpu::MarkDrawn(Visual& visual) { visual.lastDrawnFrame = Time::Frame(); }

void Gpu::Draw(const Camera& camera, Visual& visual) {
  MarkDrawn(visual);
  // Particles and trails return before DrawQuads, since they are what it gathers. Anything else
  // has the waiting ones drawn first, so that the order is kept.
  if (auto* particles = dynamic_cast<Particles*>(&visual)) return DrawParticles(camera, *particles);
  if (auto* trail = dynamic_cast<Trail*>(&visual)) return DrawTrail(camera, *trail);
  DrawQuads(camera);
  if (auto* mesh = dynamic_cast<MeshVisual*>(&visual)) {
    if (mesh->mesh) DrawMesh(camera, visual, ShownFrom(camera, *mesh), visual.Object().LocalToWorld(), {});
  } else if (auto* sky = dynamic_cast<Sky*>(&visual)) {
    DrawSky(camera, *sky);
  } else if (auto* skinned = dynamic_cast<SkinnedVisual*>(&visual)) {
    if (!skinned->mesh) return;
    std::vector<Mat4> bones = skinned->BonePlaces();
    DrawMesh(camera, visual, *skinned->mesh, visual.Object().LocalToWorld(), bones);
  }
}
