/*
 * Builds OpenGL programs on demand and keeps them for the rest of the run. FindProgram looks a
 * name up in one of six maps, picked by form and by whether fine light is on, and on a miss puts
 * the shader text together and hands it to Link. Link compiles both shaders, notes where the
 * uniforms are and leaves the new program current. Link and Use share a record of the current
 * program, so switches must go through them.
 */
#include "engine/render/programs.h"

#include <epoxy/gl.h>

#include "engine/base/log.h"
#include "engine/render/gpu.h"
#include "engine/render/shaders.h"

namespace {

std::map<std::string, Program, std::less<>> all[6];  // by form, with fine light 3 more
// A glUseProgram call that bypasses this record would make Use() skip a switch that is needed.
uint32_t used = 0;

uint32_t Compile(uint32_t kind, std::string_view name, std::string_view body, std::string_view defines) {
  const uint32_t shader = glCreateShader(kind);
  // The defines go in after the header's first line, as GLSL wants a #version line before them.
  // Without a line break npos + 1 wraps to 0, and they precede the whole header.
  std::string text(shaderHeader.substr(0, shaderHeader.find('\n') + 1));
  text += defines;
  text += shaderHeader.substr(shaderHeader.find('\n') + 1);
  text += body;
  const char* source = text.c_str();
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  int compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  // A failure is logged under the program's name, and the shader is returned all the same.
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
  // Attached shaders are only marked here; OpenGL frees them together with the program.
  for (const uint32_t shader : shaders) glDeleteShader(shader);
  // A uniform that the program doesn't use gives -1, which glUniform calls ignore, so one struct
  // fits all programs.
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
  program.seen = place("uSeen");
  // glUniform1i writes to the current program, so this has to come before the texture units are
  // set.
  glUseProgram(program.id);
  glUniform1i(place("uMainTexture"), 0);
  glUniform1i(place("uLightmap"), 1);
  glUniform1i(place("uShadows"), 2);
  if (const uint32_t parts = glGetUniformBlockIndex(program.id, "Parts"); parts != GL_INVALID_INDEX)
    glUniformBlockBinding(program.id, parts, 0);
  used = program.id;
  return program;
}

}  // namespace

Program& FindProgram(std::string_view name, Form form) {
  // Joined with fine light is 2 + 3 = 5, the last map. Switching fine light picks other maps and
  // discards nothing.
  auto& programs = all[static_cast<size_t>(form) + (Gpu::fine ? 3 : 0)];
  if (const auto known = programs.find(name); known != programs.end()) return known->second;
  // Map entries don't move when others are added, so references handed out earlier stay valid.
  Program& program = programs[std::string(name)];
  if (name == "interface") return program = Link(name, interfaceVertexShader, std::string(interfaceFragmentShader), {});
  for (const FilterSource& filter : filterSources)
    if (filter.name == name)
      return program =
                 Link(name, filterVertexShader, std::string(filterFragmentHeader) + std::string(filter.fragment), {});
  std::string defines;
  if (form == Form::Skinned) defines = "#define SKINNED\n";
  // The shader's array size comes from the same constant as the C++ side, so the two can't drift
  // apart.
  if (form == Form::Joined) defines = Format("#define JOINED\n#define PARTS {}\n", Joined::Most);
  if (name == "shadow") return program = Link(name, vertexShader, "void main() {}", defines);
  // These defines replace those of the form, and FINE is set whatever Gpu::fine says.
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
  if (used == program.id) return;
  glUseProgram(program.id);
  used = program.id;
}

void SetColour(int place, const Colour& colour) { glUniform4f(place, colour.r, colour.g, colour.b, colour.a); }

int64_t ProgramMemory() {
  int64_t bytes = 0;
  for (const auto& programs : all)
    for (const auto& [name, program] : programs) {
      // Stays 0 if the query fails, so such a program adds nothing.
      int length = 0;
      glGetProgramiv(program.id, GL_PROGRAM_BINARY_LENGTH, &length);
      bytes += length;
    }
  return bytes;
}
