// What the shaders are compiled to. Each program is made when something first needs it.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/maths.h"

enum class Form : uint8_t { Whole, Skinned, Joined };

struct Program {
  uint32_t id = 0;
  int viewProjection, place, eye, texturePlace, bones, outline, colour, selfColour, glow, team, paint, wet, level,
      height, multiplied, sunDirection, sun, ambient, lightmapPlace, shadowPlace, time, far, haze, seen;
  uint32_t view = 0;  // whose camera and light it knows
};

Program& FindProgram(std::string_view name, Form form = Form::Whole);
void Use(const Program& program);
void SetColour(int place, const Colour& colour);
int64_t ProgramMemory();  // bytes of all
