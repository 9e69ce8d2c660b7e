#include "engine/render/gpu.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/device/window.h"
#include "engine/render/atlas.h"
#include "engine/render/cutaway.h"
#include "engine/render/particles.h"
#include "engine/render/shaders.h"
#include "engine/scene/engine.h"

namespace {

enum class Form : uint8_t { Whole, Skinned, Joined };

struct Program {
  uint32_t id = 0;
  int viewProjection, place, eye, texturePlace, bones, outline, colour, selfColour, glow, team, paint, wet, level,
      height, multiplied, sunDirection, sun, ambient, lightmapPlace, shadowPlace, time, far, haze, walls, cut, seen;
  uint32_t view = 0;  // whose camera and light it knows
};

constexpr int shadowPixels = 2048;
const Mat4 Nowhere = [] {
  Mat4 outside(0);
  outside[3] = Vec4(9, 9, 9, 1);
  return outside;
}();

struct State {
  SDL_GLContext context = nullptr;
  GLsync shown = nullptr;                                   // the last picture, once it is done
  std::map<std::string, Program, std::less<>> programs[6];  // by form, with fine light 3 more
  uint32_t streamArray = 0, streamBuffers[2]{};
  uint32_t filterArray = 0, filterPicture = 0;
  uint32_t parts = 0;  // places and colours of what is joined
  uint32_t usedProgram = 0;
  uint32_t view = 0;  // counts what cameras draw
  uint32_t shadowFrame = 0, shadowPicture = 0;
  Mat4 shadowPlace = Nowhere;
  // Soft edges: the window's picture with several samples a pixel
  bool soft = false;
  uint32_t softFrame = 0, softBuffers[2]{};
  Vec2 softSize{0};
  Vec2 targetSize{1};
  bool flipped = false;  // targets are drawn upside down, so that their row 0 is the top
} gpu;

constexpr size_t mostBones = 70;  // as in the shader
constexpr float Unlimited = 1e9f;

uint32_t Compile(uint32_t kind, std::string_view name, std::string_view body, std::string_view defines) {
  const uint32_t shader = glCreateShader(kind);
  std::string text(shaderHeader.substr(0, shaderHeader.find('\n') + 1));
  text += defines;
  text += shaderHeader.substr(shaderHeader.find('\n') + 1);
  text += body;
  const char* source = text.c_str();
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  int compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (!compiled) {
    char log[1000] = "";
    glGetShaderInfoLog(shader, sizeof(log), nullptr, log);
    LogError("shader {}: {}", name, std::string_view(log));
  }
  return shader;
}

Program Link(std::string_view name, std::string_view vertex, const std::string& fragment, std::string_view defines) {
  Program program;
  program.id = glCreateProgram();
  const uint32_t shaders[] = {Compile(GL_VERTEX_SHADER, name, vertex, defines),
                              Compile(GL_FRAGMENT_SHADER, name, fragment, defines)};
  for (const uint32_t shader : shaders) glAttachShader(program.id, shader);
  glLinkProgram(program.id);
  for (const uint32_t shader : shaders) glDeleteShader(shader);
  const auto place = [&](const char* uniform) { return glGetUniformLocation(program.id, uniform); };
  program.viewProjection = place("uViewProjection");
  program.place = place("uPlace");
  program.eye = place("uEye");
  program.texturePlace = place("uTexturePlace");
  program.bones = place("uBones");
  program.colour = place("uColour");
  program.selfColour = place("uSelfColour");
  program.glow = place("uGlow");
  program.team = place("uTeam");
  program.outline = place("uOutline");
  program.paint = place("uPaint");
  program.wet = place("uWet");
  program.level = place("uLevel");
  program.height = place("uHeight");
  program.multiplied = place("uMultiplied");
  program.sunDirection = place("uSunDirection");
  program.sun = place("uSun");
  program.ambient = place("uAmbient");
  program.lightmapPlace = place("uLightmapPlace");
  program.shadowPlace = place("uShadowPlace");
  program.time = place("uTime");
  program.far = place("uFar");
  program.haze = place("uHaze");
  program.walls = place("uWalls");
  program.cut = place("uCut");
  program.seen = place("uSeen");
  glUseProgram(program.id);
  glUniform1i(place("uMainTexture"), 0);
  glUniform1i(place("uLightmap"), 1);
  glUniform1i(place("uShadows"), 2);
  if (const uint32_t parts = glGetUniformBlockIndex(program.id, "Parts"); parts != GL_INVALID_INDEX)
    glUniformBlockBinding(program.id, parts, 0);
  gpu.usedProgram = program.id;
  return program;
}

Program& FindProgram(std::string_view name, Form form = Form::Whole) {
  auto& programs = gpu.programs[static_cast<size_t>(form) + (Gpu::fine ? 3 : 0)];
  if (const auto known = programs.find(name); known != programs.end()) return known->second;
  Program& program = programs[std::string(name)];
  if (name == "interface") return program = Link(name, interfaceVertexShader, std::string(interfaceFragmentShader), {});
  for (const FilterSource& filter : filterSources)
    if (filter.name == name)
      return program =
                 Link(name, filterVertexShader, std::string(filterFragmentHeader) + std::string(filter.fragment), {});
  std::string defines;
  if (form == Form::Skinned) defines = "#define SKINNED\n";
  if (form == Form::Joined) defines = Format("#define JOINED\n#define PARTS {}\n", Joined::Most);
  if (name == "shadow") return program = Link(name, vertexShader, "void main() {}", defines);
  if (name == "skylight")
    return program = Link(name, vertexShader,
                          std::string(fragmentHeader) + std::string(skylightFragment) + std::string(fragmentFooter),
                          "#define UNFOLDED\n#define FINE\n");
  const bool outline = name == "outline";
  std::string fragment(fragmentHeader);
  fragment += outline ? outlineFragment : FindShader(name).fragment;
  fragment += fragmentFooter;
  if (outline) defines += "#define OUTLINE\n";
  if (Gpu::fine) defines += "#define FINE\n";
  return program = Link(name, vertexShader, fragment, defines);
}

void Use(const Program& program) {
  if (gpu.usedProgram == program.id) return;
  glUseProgram(program.id);
  gpu.usedProgram = program.id;
}

void SetColour(int place, const Colour& colour) { glUniform4f(place, colour.r, colour.g, colour.b, colour.a); }

Mat4 ViewProjection(const Camera& camera) {
  Mat4 projection = camera.ProjectionMatrix();
  if (gpu.flipped)
    for (int column = 0; column < 4; ++column) projection[column][1] = -projection[column][1];
  return projection * camera.ViewMatrix();
}

void TellCut(const Program& program, const Camera& camera) {
  constexpr float InFront = 0.01f;  // of the wall's own face
  const Ref<Cutaway> cut = camera.Object().Get<Cutaway>();
  if (program.seen >= 0)
    cut ? glUniform4f(program.seen, cut->seen.x, cut->seen.y, cut->seen.z, cut->clear)
        : glUniform4f(program.seen, 0, 0, 0, 0);
  if (!cut || cut->walls.empty()) return glUniform4f(program.cut, 0, 0, 0, 0);
  Vec4 planes[2] = {Vec4(0, 0, 0, -1), Vec4(0, 0, 0, -1)};
  for (size_t i = 0; i < std::min(cut->walls.size(), std::size(planes)); ++i) {
    const Cutaway::Wall& wall = cut->walls[i];
    planes[i] = Vec4(wall.normal, glm::dot(wall.point, wall.normal) + InFront);
  }
  glUniform4fv(program.walls, 2, &planes[0][0]);
  glUniform4f(program.cut, cut->place.x, cut->place.y, cut->place.z, cut->reach);
}

// What is the same for all that a camera draws is told once.
void Use(Program& program, const Camera& camera) {
  Use(program);
  if (std::exchange(program.view, gpu.view) == gpu.view) return;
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
  if (program.shadowPlace >= 0) glUniformMatrix4fv(program.shadowPlace, 1, GL_FALSE, &gpu.shadowPlace[0][0]);
  if (program.far >= 0) {
    const bool sky = !camera.orthographic && !camera.target && camera.clear == CameraClear::Colour;
    glUniform1f(program.far, Light::Sun() && sky ? camera.farClip : 0);
  }
  if (program.haze >= 0) SetColour(program.haze, Sky::Haze());
  if (program.time >= 0) glUniform1f(program.time, static_cast<float>(std::fmod(Time::Now(), 3600.0)));
  if (program.cut >= 0) TellCut(program, camera);
}

Texture& WhiteTexture() {
  static const std::shared_ptr<Texture> white = [] {
    auto made = Texture::Make(1, 1);
    made->Write(std::vector<uint8_t>(4, 255));
    return made;
  }();
  return *white;
}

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
bool Gpu::HasCard() { return Ready() && !Contains(Name(), "llvmpipe") && !Contains(Name(), "softpipe"); }

// For vertices that change every frame.
static void MakeStream(uint32_t& array, uint32_t buffers[2], const std::array<GLuint, 3>& attributes) {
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
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  MakeStream(gpu.streamArray, gpu.streamBuffers, {0, 2, 4});
  glGenBuffers(1, &gpu.parts);
}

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
  GLsync const shown = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  if (gpu.shown) glClientWaitSync(gpu.shown, GL_SYNC_FLUSH_COMMANDS_BIT, Patience);
  glDeleteSync(std::exchange(gpu.shown, shown));
}

std::string Gpu::Name() {
  return gpu.context ? reinterpret_cast<const char*>(glGetString(GL_RENDERER)) : std::string("none");
}

int64_t Gpu::ShaderMemory() {
  int64_t bytes = 0;
  for (const auto& programs : gpu.programs)
    for (const auto& [name, program] : programs) {
      int length = 0;
      glGetProgramiv(program.id, GL_PROGRAM_BINARY_LENGTH, &length);
      bytes += length;
    }
  return bytes;
}

void Gpu::Bind(Texture& texture, int unit) {
  glActiveTexture(static_cast<GLenum>(GL_TEXTURE0 + unit));
  const bool fresh = !texture.handle;
  if (fresh) {
    glGenTextures(1, &texture.handle);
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
  if (texture.target) {
    if (fresh)
      glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    return;
  }
  const GLenum format = texture.format == PixelFormat::Rgb ? GL_RGB : GL_RGBA;
  if (fresh) {
    glTexImage2D(GL_TEXTURE_2D, 0, texture.format == PixelFormat::Rgb ? GL_RGB8 : GL_RGBA8, texture.width,
                 texture.height, 0, format, GL_UNSIGNED_BYTE, texture.pixels.empty() ? nullptr : texture.pixels.data());
  } else if (texture.staleFrom < texture.staleTo) {
    const size_t row = static_cast<size_t>(texture.width) * (format == GL_RGB ? 3 : 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture.staleFrom, texture.width, texture.staleTo - texture.staleFrom, format,
                    GL_UNSIGNED_BYTE, &texture.pixels[row * static_cast<size_t>(texture.staleFrom)]);
  }
  texture.staleFrom = texture.staleTo = 0;
  for (const Texture::Part& part : std::exchange(texture.parts, {}))
    glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, format, GL_UNSIGNED_BYTE,
                    part.pixels.data());
}

void Gpu::Free(Texture& texture) {
  if (!gpu.context || !texture.handle) return;
  glDeleteTextures(1, &texture.handle);
  if (!texture.frameHandle) return;
  glDeleteFramebuffers(1, &texture.frameHandle);
  glDeleteFramebuffers(1, &texture.drawHandle);
  glDeleteRenderbuffers(2, texture.drawBuffers);
}

void Gpu::Free(Mesh& mesh) {
  if (!gpu.context || !mesh.handles[0]) return;
  glDeleteVertexArrays(1, &mesh.handles[0]);
  glDeleteBuffers(2, &mesh.handles[1]);
}

void Gpu::Free(Joined::Group& group) {
  if (!gpu.context || !group.handles[0]) return;
  glDeleteVertexArrays(1, &group.handles[0]);
  glDeleteBuffers(2, &group.handles[1]);
}

std::vector<uint8_t> Gpu::ReadTarget(const Texture& texture) {
  if (!gpu.context || !texture.frameHandle)
    return std::vector<uint8_t>(static_cast<size_t>(texture.width) * static_cast<size_t>(texture.height) * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, texture.frameHandle);
  std::vector<uint8_t> pixels = ReadPixels(texture.width, texture.height, false);
  for (size_t i = 0; i < pixels.size(); i += 4)
    for (size_t part = i; part < i + 3 && pixels[i + 3]; ++part)
      pixels[part] = static_cast<uint8_t>(std::min(255, pixels[part] * 255 / pixels[i + 3]));
  return pixels;
}

std::vector<uint8_t> Gpu::ReadScreen() {
  if (!gpu.context) return std::vector<uint8_t>(static_cast<size_t>(Screen::Width() * Screen::Height()) * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  return ReadPixels(Screen::Width(), Screen::Height(), true);
}

// Storage with several samples a pixel for the bound frame: colour and depth.
static void AttachBuffers(const uint32_t buffers[2], GLenum colour, int width, int height) {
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
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, to);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, from);
}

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
  if (!gpu.soft || gpu.softSize == size) return gpu.soft ? gpu.softFrame : 0;
  gpu.softSize = size;
  if (!gpu.softFrame) {
    glGenFramebuffers(1, &gpu.softFrame);
    glGenRenderbuffers(2, gpu.softBuffers);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  int alpha = 0;  // both must have the same format
  glGetIntegerv(GL_ALPHA_BITS, &alpha);
  glBindFramebuffer(GL_FRAMEBUFFER, gpu.softFrame);
  AttachBuffers(gpu.softBuffers, alpha ? GL_RGBA8 : GL_RGB8, Screen::Width(), Screen::Height());
  while (glGetError() != GL_NO_ERROR) {
  }
  Resolve(gpu.softFrame, 0, Screen::Width(), Screen::Height());
  if (glGetError() == GL_NO_ERROR) return gpu.softFrame;
  LogWarning("no soft edges on {}", Gpu::Name());
  gpu.soft = false;
  return 0;
}

void Gpu::EndCamera(const Camera& camera) {
  if (const Texture* const target = camera.target.get())
    Resolve(target->drawHandle, target->frameHandle, target->width, target->height);
  else if (gpu.soft)
    Resolve(gpu.softFrame, 0, Screen::Width(), Screen::Height());
}

void Gpu::BeginCamera(const Camera& camera) {
  Texture* target = camera.target.get();
  ++gpu.view;
  gpu.flipped = target != nullptr;
  if (target) {
    if (!target->frameHandle) MakeFrames(*target);
    glBindFramebuffer(GL_FRAMEBUFFER, target->drawHandle);
    gpu.targetSize = Vec2(target->width, target->height);
  } else {
    glBindFramebuffer(GL_FRAMEBUFFER, WindowFrame());
    gpu.targetSize = Vec2(Screen::Width(), Screen::Height());
  }
  const Vec2 min = camera.view.min * gpu.targetSize, size = camera.PixelSize();
  const int x = Truncate(min.x + 0.5f), y = Truncate((target ? gpu.targetSize.y - min.y - size.y : min.y) + 0.5f);
  const int width = Truncate(size.x + 0.5f), height = Truncate(size.y + 0.5f);
  glViewport(x, y, width, height);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  // Front faces turn clockwise on the screen, and the other way round in upside-down targets.
  glFrontFace(gpu.flipped ? GL_CCW : GL_CW);
  glDepthMask(GL_TRUE);
  if (camera.clear == CameraClear::Nothing) return;
  glEnable(GL_SCISSOR_TEST);
  glScissor(x, y, width, height);
  const Colour& colour = camera.clearColour;
  const float strength = target ? colour.a : 1;
  glClearColor(colour.r * strength, colour.g * strength, colour.b * strength, colour.a);
  glClear(static_cast<GLbitfield>(camera.clear == CameraClear::Colour ? GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT
                                                                      : GL_DEPTH_BUFFER_BIT));
  glDisable(GL_SCISSOR_TEST);
}

void Gpu::ClearScreen() {
  glBindFramebuffer(GL_FRAMEBUFFER, WindowFrame());
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

void Gpu::BeginShadows(const Mat4& box) {
  if (!gpu.shadowFrame) {
    glGenTextures(1, &gpu.shadowPicture);
    glActiveTexture(GL_TEXTURE2);  // nothing else uses this unit
    glBindTexture(GL_TEXTURE_2D, gpu.shadowPicture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, shadowPixels, shadowPixels, 0, GL_DEPTH_COMPONENT,
                 GL_UNSIGNED_INT, nullptr);
    const std::pair<GLenum, int> ways[] = {
        {GL_TEXTURE_MIN_FILTER, GL_LINEAR},    {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
        {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE}, {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE},
        {GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL},  {GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE}};
    for (const auto& [way, value] : ways) glTexParameteri(GL_TEXTURE_2D, way, value);
    glGenFramebuffers(1, &gpu.shadowFrame);
    glBindFramebuffer(GL_FRAMEBUFFER, gpu.shadowFrame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, gpu.shadowPicture, 0);
  }
  gpu.shadowPlace = box;
  glBindFramebuffer(GL_FRAMEBUFFER, gpu.shadowFrame);
  glViewport(0, 0, shadowPixels, shadowPixels);
  glDepthMask(GL_TRUE);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glFrontFace(GL_CW);
  glDisable(GL_BLEND);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(1.5f, 3);
  glClear(GL_DEPTH_BUFFER_BIT);
}

void Gpu::EndShadows() {
  glDisable(GL_POLYGON_OFFSET_FILL);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Gpu::NoShadows() { gpu.shadowPlace = Nowhere; }

void Gpu::ClearDepth() {
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
}

// Makes the surface ready to draw with; the caller adds where it lies.
static const Program& UseMaterial(const Camera& camera, const Visual& visual, const Material& material,
                                  Form form = Form::Whole) {
  const ShaderSource& source = FindShader(material.shader);
  Program& program = FindProgram(source.name, form);
  Use(program, camera);
  if (source.blends) {
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, source.adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
  } else {
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
  }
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
    glUniform4fv(program.team, 3, &team[0].r);
  }
  // Textures count from the top.
  const auto setPlace = [](int place, Vec2 scale, Vec2 offset) {
    glUniform4f(place, scale.x, scale.y, offset.x, 1 - scale.y - offset.y);
  };
  setPlace(program.texturePlace, material.textureScale, material.textureOffset);
  setPlace(program.lightmapPlace, Vec2(visual.lightmapPlace), {visual.lightmapPlace.z, visual.lightmapPlace.w});
  const std::shared_ptr<Texture> texture = material.GetTexture("_MainTex");
  Gpu::Bind(visual.lightmap ? *visual.lightmap : WhiteTexture(), 1);
  Gpu::Bind(texture ? *texture : WhiteTexture(), 0);
  return program;
}

struct Outline {
  float width = 0;  // 0: none
  Colour colour;
};

static const Program& UseOutline(const Camera& camera, const Outline& outline, Form form) {
  Program& program = FindProgram("outline", form);
  Use(program, camera);
  SetColour(program.colour, outline.colour);
  glUniform1f(program.outline, outline.width);
  glUniform1f(program.level, Unlimited);
  return program;
}

namespace {

struct Vertex {
  Vec3 position, normal;
  Vec2 uv, uv2;
  uint32_t colour;
  uint8_t bones[4], weights[4];
};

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

void Store(uint32_t (&handles)[3], std::span<const Vertex> vertices, std::span<const uint32_t> indices) {
  if (!handles[0]) {
    glGenVertexArrays(1, &handles[0]);
    glGenBuffers(2, &handles[1]);
  }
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
  attribute(5, 4, GL_UNSIGNED_BYTE, false, offsetof(Vertex, bones));
  attribute(6, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, weights));
}

}  // namespace

void Gpu::Upload(Mesh& mesh) {
  if (mesh.uploaded == mesh.version && mesh.handles[0]) return;
  std::vector<Vertex> vertices;
  vertices.reserve(mesh.positions.size());
  AddVertices(vertices, mesh);
  Store(mesh.handles, vertices, mesh.indices);
  mesh.uploaded = mesh.version;
}

void Gpu::Upload(Joined::Group& group) {
  if (group.indices) return;
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  for (size_t part = 0; part < group.parts.size(); ++part) {
    const Mesh& mesh = *group.parts[part]->mesh;
    const size_t first = vertices.size();
    AddVertices(vertices, mesh);
    for (size_t i = first; i < vertices.size(); ++i) vertices[i].bones[0] = static_cast<uint8_t>(part);
    for (const uint32_t index : mesh.indices) indices.push_back(index + static_cast<uint32_t>(first));
  }
  Store(group.handles, vertices, indices);
  group.indices = static_cast<int>(indices.size());
}

// Three rows of each matrix are enough.
static void SetBones(const Program& program, std::span<const Mat4> bones) {
  std::vector<Vec4> rows;
  for (const Mat4& bone : bones.first(std::min(bones.size(), mostBones)))
    for (int row = 0; row < 3; ++row) rows.emplace_back(bone[0][row], bone[1][row], bone[2][row], bone[3][row]);
  if (!rows.empty()) glUniform4fv(program.bones, static_cast<int>(rows.size()), &rows[0].x);
}

template <class Call>
static void DrawWithOutline(const Camera& camera, const Visual& visual, const Material& material, Form form, Call draw,
                            Outline outline = {}) {
  draw(UseMaterial(camera, visual, material, form));
  if (const float own = material.GetFloat("_Outline"); own > 0) outline = {own, material.GetColour("_RimColor")};
  if (outline.width <= 0 || !material.Has("_Outline")) return;
  // The back of a slightly larger copy shows around the edge.
  glCullFace(GL_FRONT);
  draw(UseOutline(camera, outline, form));
  glCullFace(GL_BACK);
}

// Ink takes most of the work of a picture: none is done where something hides it.
static bool IsDepthFirst(const Camera& camera, const Material& material) {
  const Ref<Cutaway> cut = camera.Object().Get<Cutaway>();
  return material.shader == "ink" && (!cut || cut->walls.empty());  // what is cut away hides nothing
}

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
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

void Gpu::DrawMesh(const Camera& camera, Visual& visual, Mesh& mesh, const Mat4& place, std::span<const Mat4> bones) {
  if (mesh.indices.empty()) return;
  static const Material plain;
  const std::vector<Mesh::Part> whole = {{0, static_cast<uint32_t>(mesh.indices.size())}};
  const std::vector<Mesh::Part>& parts = mesh.parts.empty() ? whole : mesh.parts;
  if (bones.size() > mostBones && mesh.uploaded != mesh.version)
    LogWarning("model {} ({}): {} bones, of which only {} can move it", visual.Object().Root()->Name(), visual.Name(),
               bones.size(), mostBones);
  Upload(mesh);
  for (size_t i = 0; i < parts.size(); ++i) {
    const auto& materials = visual.materials;
    const std::shared_ptr<Material> own = materials.empty() ? nullptr : materials[std::min(i, materials.size() - 1)];
    const Material& material = own ? *own : plain;
    const auto drawPart = [&] {
      glBindVertexArray(mesh.handles[0]);
      glDrawElements(GL_TRIANGLES, static_cast<int>(parts[i].count), GL_UNSIGNED_INT,
                     reinterpret_cast<const void*>(static_cast<size_t>(parts[i].first) * 4));
    };
    const auto draw = [&](const Program& program) {
      glUniformMatrix4fv(program.place, 1, GL_FALSE, &place[0][0]);
      SetBones(program, bones);
      drawPart();
    };
    const bool depthFirst = bones.empty() && IsDepthFirst(camera, material);
    if (depthFirst) {
      DrawDepth(camera, place, drawPart);
      glDepthFunc(GL_LEQUAL);
    }
    DrawWithOutline(camera, visual, material, bones.empty() ? Form::Whole : Form::Skinned, draw);
    if (depthFirst) glDepthFunc(GL_LESS);
  }
}

void Gpu::PlaceParts(std::span<const Vec4> rows) {
  glBindBuffer(GL_UNIFORM_BUFFER, gpu.parts);
  glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(rows.size_bytes()), rows.data(), GL_STREAM_DRAW);
}

static void DrawParts(const Joined::Group& group) {
  constexpr size_t Row = sizeof(Vec4);
  glBindBufferRange(GL_UNIFORM_BUFFER, 0, gpu.parts, static_cast<GLintptr>(group.firstRow * Row),
                    static_cast<GLsizeiptr>(Joined::Most * 4 * Row));
  glBindVertexArray(group.handles[0]);
  glDrawElements(GL_TRIANGLES, group.indices, GL_UNSIGNED_INT, nullptr);
}

void Gpu::Draw(const Camera& camera, Joined::Group& group) {
  static const Material plain;
  DrawQuads(camera);
  Upload(group);
  for (MeshVisual* const part : group.parts)
    if (Joined::Shows(*part)) MarkDrawn(*part);
  MeshVisual& first = *group.parts[0];
  const std::shared_ptr<const Material> material = first.SharedMaterial();
  DrawWithOutline(camera, first, material ? *material : plain, Form::Joined, [&](const Program&) { DrawParts(group); },
                  {group.figure->outline, group.figure->rim});
}

static void FillStream(uint32_t array, const uint32_t buffers[2], std::span<const DrawVertex> vertices,
                       std::span<const uint32_t> indices) {
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
}

// Particles and trails that follow each other with the same material take one call.
static struct {
  std::vector<DrawVertex> vertices;
  std::vector<uint32_t> indices;
  const Visual* visual = nullptr;
  const Material* material = nullptr;
} quads;

void Gpu::DrawQuads(const Camera& camera) {
  if (!quads.indices.empty()) {
    const Program& program = UseMaterial(camera, *quads.visual, *quads.material);
    const Mat4 none(1);
    glUniformMatrix4fv(program.place, 1, GL_FALSE, &none[0][0]);
    FillStream(gpu.streamArray, gpu.streamBuffers, quads.vertices, quads.indices);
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
  if (&material != quads.material) Gpu::DrawQuads(camera);
  quads.material = &material;
  quads.visual = &visual;
}

void Gpu::DrawParticles(const Camera& camera, Particles& particles) {
  BeginQuads(camera, particles);
  auto& [vertices, indices, visual, material] = quads;
  const Vec3 acrossView = camera.Object().RightAxis(), upView = camera.Object().UpAxis(),
             ahead = camera.Object().ForwardAxis();
  const float scale = particles.Object().Scale().x;
  const Mat4& place = particles.Object().LocalToWorld();
  const float most = camera.orthographic ? Unlimited : particles.largest * 0.5f;
  // What bursts before an eye that looks at somebody is gone.
  constexpr float Gone = 0.25f, Whole = 0.65f;  // of the way to him
  const Ref<Cutaway> cut = camera.Object().Get<Cutaway>();
  const float sight = cut && cut->clear > 0 ? glm::distance(cut->seen, camera.Position()) : 0;
  for (const Particles::Particle& particle : particles.particles) {
    const float fraction = particle.age / particle.lifetime;
    const Vec3 centre = particles.worldSpace ? particle.position : Vec3(place * Vec4(particle.position, 1));
    const float away = glm::distance(centre, camera.Position());
    const float half = std::min(
        Lerp(particle.size, particle.size * (particles.size > 0 ? particles.endSize / particles.size : 0), fraction) *
            0.5f * scale,
        most * away * (sight > 0 ? Clamp01((away / sight - Gone) / (Whole - Gone)) : 1));
    const uint32_t colour = PackColour(Lerp(particles.startColour, particles.endColour, fraction));
    Vec3 right = acrossView, up = upView;
    if (particles.stretch > 0) {
      const Vec3 way = particle.velocity - ahead * glm::dot(particle.velocity, ahead);
      const float longer = std::min(glm::length(way) * particles.stretch * 0.5f, most * away);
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
    for (const uint32_t index : {0u, 1u, 2u, 2u, 1u, 3u}) indices.push_back(first + index);
  }
}

void Gpu::DrawTrail(const Camera& camera, Trail& trail) {
  BeginQuads(camera, trail);
  auto& [vertices, indices, visual, material] = quads;
  const Vec3 eye = camera.Position();
  const auto& points = trail.points;
  for (size_t i = 0; i < points.size() && points.size() > 1; ++i) {
    const Vec3 along = points[std::min(i + 1, points.size() - 1)].position - points[i ? i - 1 : 0].position;
    const Vec3 side = Normalise(glm::cross(along, eye - points[i].position));
    const float age = Clamp01(static_cast<float>(Time::Now() - points[i].time) / trail.seconds);
    const float half = Lerp(trail.width, trail.endWidth, age) * 0.5f * trail.Object().Scale().x;
    const uint32_t colour = PackColour(Lerp(trail.startColour, trail.endColour, age));
    vertices.push_back({points[i].position + side * half, Vec2(age, 0), colour});
    vertices.push_back({points[i].position - side * half, Vec2(age, 1), colour});
    const auto last = static_cast<uint32_t>(vertices.size());
    if (i)
      for (const uint32_t back : {4u, 3u, 2u, 2u, 3u, 1u}) indices.push_back(last - back);
  }
}

void Gpu::DrawSky(const Camera& camera, const Sky& sky) {
  static const std::shared_ptr<Mesh> box = Mesh::Box(Vec3(1));
  const Material& material = *sky.SharedMaterial();
  const Program& program = UseMaterial(camera, sky, material);
  // Round the camera, and mirrored: it is seen from inside.
  Mat4 place(-camera.farClip);
  place[3] = Vec4(camera.Position(), 1);
  glUniformMatrix4fv(program.place, 1, GL_FALSE, &place[0][0]);
  SetColour(glGetUniformLocation(program.id, "uAbove"), material.GetColour("_Color"));
  SetColour(glGetUniformLocation(program.id, "uHorizon"), material.GetColour("_TintColor"));
  glUniform1f(glGetUniformLocation(program.id, "uTurn"), glm::radians(material.GetFloat("_Rotation")));
  Upload(*box);
  glBindVertexArray(box->handles[0]);
  // Only where nothing else was drawn.
  glDepthRangef(1, 1);
  glDepthFunc(GL_LEQUAL);
  glDrawElements(GL_TRIANGLES, static_cast<int>(box->indices.size()), GL_UNSIGNED_INT, nullptr);
  glDepthFunc(GL_LESS);
  glDepthRangef(0, 1);
}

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
  glDepthFunc(GL_LEQUAL);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(-1, -1);
  glDrawElements(GL_TRIANGLES, static_cast<int>(visual.mesh->indices.size()), GL_UNSIGNED_INT, nullptr);
  glDisable(GL_POLYGON_OFFSET_FILL);
  glDepthFunc(GL_LESS);
}

void Gpu::DrawFilter(const CameraFilter& filter) {
  if (!gpu.filterArray) {
    glGenVertexArrays(1, &gpu.filterArray);
    glGenTextures(1, &gpu.filterPicture);
  }
  GLint view[4];
  glGetIntegerv(GL_VIEWPORT, view);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, gpu.filterPicture);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, view[0], view[1], view[2], view[3], 0);
  const Program& program = FindProgram(filterSources[static_cast<size_t>(filter.kind)].name);
  Use(program);
  glUniform1f(glGetUniformLocation(program.id, "uAge"), filter.Seconds());
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glBindVertexArray(gpu.filterArray);
  glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
}

void Gpu::DrawShadow(Visual& visual) {
  auto* const skinned = dynamic_cast<SkinnedVisual*>(&visual);
  auto* const whole = dynamic_cast<MeshVisual*>(&visual);
  const std::shared_ptr<Mesh> mesh = skinned ? skinned->mesh : whole ? whole->mesh : nullptr;
  if (!mesh || mesh->indices.empty()) return;
  Upload(*mesh);
  const Program& program = FindProgram("shadow", skinned ? Form::Skinned : Form::Whole);
  Use(program);
  glUniformMatrix4fv(program.viewProjection, 1, GL_FALSE, &gpu.shadowPlace[0][0]);
  glUniformMatrix4fv(program.place, 1, GL_FALSE, &visual.Object().LocalToWorld()[0][0]);
  if (skinned) SetBones(program, skinned->BonePlaces());
  glBindVertexArray(mesh->handles[0]);
  glDrawElements(GL_TRIANGLES, static_cast<int>(mesh->indices.size()), GL_UNSIGNED_INT, nullptr);
}

void Gpu::DrawShadow(Joined::Group& group) {
  Upload(group);
  const Program& program = FindProgram("shadow", Form::Joined);
  Use(program);
  glUniformMatrix4fv(program.viewProjection, 1, GL_FALSE, &gpu.shadowPlace[0][0]);
  DrawParts(group);
}

std::shared_ptr<Texture> Gpu::BakeSkylight(Mesh& mesh, const Mat4& place, int pixels) {
  if (!Ready()) return nullptr;
  const int parts = HasCard() ? 48 : 16;
  if (!HasCard()) pixels /= 2;
  Vec3 min, max;
  mesh.Bounds(min, max);
  const Vec3 centre = Vec3(place * Vec4((min + max) * 0.5f, 1));
  const float reach = glm::distance(min, max) * 0.5f * 1.2f;
  Upload(mesh);
  uint32_t frame, picture;
  glGenTextures(1, &picture);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, picture);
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
    glUniformMatrix4fv(shadow.viewProjection, 1, GL_FALSE, &gpu.shadowPlace[0][0]);
    drawMesh(shadow);
    EndShadows();
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    if (!i) {
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture, 0);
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
    glUniformMatrix4fv(sky.shadowPlace, 1, GL_FALSE, &gpu.shadowPlace[0][0]);
    glUniform3f(sky.sunDirection, -from.x, -from.y, -from.z);
    glUniform1f(sky.wet, 0.5f / static_cast<float>(parts));  // half, so that open places have room above
    glUniform1f(sky.level, Unlimited);
    drawMesh(sky);
  }
  std::vector<uint8_t> light = ReadPixels(pixels, pixels, false);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glDeleteFramebuffers(1, &frame);
  glDeleteTextures(1, &picture);
  gpu.shadowPlace = Nowhere;
  // Over the rims of the faces, for what is read between two pixels.
  for (int round = 0; round < 2; ++round) {
    const std::vector<uint8_t> before = light;
    for (int y = 1; y + 1 < pixels; ++y)
      for (int x = 1; x + 1 < pixels; ++x) {
        const auto at = [&](int right, int down) { return static_cast<size_t>((y + down) * pixels + x + right) * 4; };
        if (before[at(0, 0) + 3]) continue;
        for (const auto& [right, down] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
          if (before[at(right, down) + 3]) std::copy_n(&before[at(right, down)], 4, &light[at(0, 0)]);
      }
  }
  constexpr int Bounced = 112;  // of 255: what the surfaces around throw back reaches every corner
  for (size_t i = 0; i < light.size(); i += 4)
    for (size_t part = 0; part < 4; ++part) {
      const int sky = std::min(255, light[i + part] * 2);
      light[i + part] = static_cast<uint8_t>(part == 3 ? 255 : Bounced + sky * (255 - Bounced) / 255);
    }
  auto made = Texture::Make(pixels, pixels);
  made->Write(light);
  return made;
}

void Gpu::MarkDrawn(Visual& visual) { visual.lastDrawnFrame = Time::Frame(); }

void Gpu::Draw(const Camera& camera, Visual& visual) {
  MarkDrawn(visual);
  if (auto* particles = dynamic_cast<Particles*>(&visual)) return DrawParticles(camera, *particles);
  if (auto* trail = dynamic_cast<Trail*>(&visual)) return DrawTrail(camera, *trail);
  DrawQuads(camera);
  if (auto* mesh = dynamic_cast<MeshVisual*>(&visual)) {
    if (mesh->mesh) DrawMesh(camera, visual, *mesh->mesh, visual.Object().LocalToWorld(), {});
  } else if (auto* sky = dynamic_cast<Sky*>(&visual)) {
    DrawSky(camera, *sky);
  } else if (auto* skinned = dynamic_cast<SkinnedVisual*>(&visual)) {
    if (!skinned->mesh) return;
    std::vector<Mat4> bones = skinned->BonePlaces();
    DrawMesh(camera, visual, *skinned->mesh, visual.Object().LocalToWorld(), bones);
  }
}

uint32_t PackColour(const Colour& colour) {
  const auto byte = [](float part) { return static_cast<uint32_t>(Clamp01(part) * 255.0f + 0.5f); };
  return byte(colour.r) | byte(colour.g) << 8 | byte(colour.b) << 16 | byte(colour.a) << 24;
}

DrawBuffer::~DrawBuffer() {
  if (!Gpu::Ready() || !vertexArray) return;
  glDeleteVertexArrays(1, &vertexArray);
  glDeleteBuffers(2, buffers);
}

void DrawBuffer::Write(std::span<const DrawVertex> vertices, std::span<const uint32_t> indices) {
  if (!vertexArray) MakeStream(vertexArray, buffers, {0, 1, 2});
  FillStream(vertexArray, buffers, vertices, indices);
}

namespace {

// While it lives, nothing is drawn outside of the rectangle, if there is one.
class Scissors {
 public:
  explicit Scissors(const Rectangle* clip) : on(clip != nullptr) {
    if (!on) return;
    glEnable(GL_SCISSOR_TEST);
    const Vec2 size = clip->Size();
    glScissor(Truncate(clip->min.x), Truncate(gpu.flipped ? gpu.targetSize.y - clip->max.y : clip->min.y),
              std::max(0, Truncate(size.x + 0.5f)), std::max(0, Truncate(size.y + 0.5f)));
  }
  ~Scissors() {
    if (on) glDisable(GL_SCISSOR_TEST);
  }
  Scissors(const Scissors&) = delete;

 private:
  const bool on;
};

}  // namespace

void DrawBuffer::Draw(const Camera& camera, uint32_t first, uint32_t count, Texture& texture, const Material* material,
                      Vec4 height, const Rectangle* clip) {
  Program& program = FindProgram("interface");
  Use(program, camera);
  SetColour(program.colour, material ? material->GetColour("_Color") : Colour());
  glUniform1f(program.multiplied, texture.IsTarget() ? 1 : 0);
  glUniform1f(program.level, material ? material->GetFloat("_OpacityClip_L", Unlimited) : Unlimited);
  glUniform4f(program.height, height.x, height.y, height.z, height.w);
  glEnable(GL_BLEND);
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
  Gpu::DrawQuads(camera);
}

void ClearDrawDepth() { Gpu::ClearDepth(); }
