// Every shader, and the values that materials may set on it.
#pragma once

#include <string_view>

struct ShaderSource {
  std::string_view name;
  std::string_view values;    // for Material::Has, between blanks
  std::string_view fragment;  // gives `vec4 Surface()`
  bool blends;
  bool adds;
};

inline constexpr std::string_view shaderHeader = R"(#version 300 es
precision highp float;
uniform mat4 uViewProjection;
uniform mat4 uPlace;
uniform vec3 uEye;
uniform vec4 uTexturePlace;
)";

inline constexpr std::string_view vertexShader = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec2 aUv2;
layout(location = 4) in vec4 aColour;
layout(location = 5) in vec4 aBones;
layout(location = 6) in vec4 aWeights;
out vec3 vPosition;
out vec3 vNormal;
out vec2 vUv;
out vec2 vUv2;
out vec4 vColour;
#ifdef SKINNED
uniform vec4 uBones[210];
vec3 Bend(vec4 point) {
  vec3 sum = vec3(0.0);
  for (int i = 0; i < 4; ++i) {
    int first = int(aBones[i]) * 3;
    sum += aWeights[i] * vec3(dot(uBones[first], point), dot(uBones[first + 1], point), dot(uBones[first + 2], point));
  }
  return sum;
}
#endif
void main() {
#ifdef SKINNED
  vec3 position = Bend(vec4(aPosition, 1.0));
  vec3 normal = Bend(vec4(aNormal, 0.0));
#else
  vec3 position = (uPlace * vec4(aPosition, 1.0)).xyz;
  vec3 normal = mat3(uPlace) * aNormal;
#endif
  vPosition = position;
  vNormal = normal;
  vUv = aUv * uTexturePlace.xy + uTexturePlace.zw;
  vUv2 = aUv2;
  vColour = aColour;
  gl_Position = uViewProjection * vec4(position, 1.0);
}
)";

inline constexpr std::string_view fragmentHeader = R"(
in vec3 vPosition;
in vec3 vNormal;
in vec2 vUv;
in vec2 vUv2;
in vec4 vColour;
out vec4 oColour;
uniform sampler2D uMainTexture;
uniform sampler2D uLightmap;
uniform vec4 uLightmapPlace;
uniform vec4 uColour;
uniform vec4 uSelfColour;
uniform vec4 uGlow;
uniform vec4 uTeam[3];
uniform vec4 uNumbers;
uniform vec3 uSunDirection;
uniform vec4 uSun;
uniform vec4 uAmbient;
vec3 Lit(vec3 base, vec3 normal, float wet) {
  vec3 eye = normalize(uEye - vPosition);
  float sun = clamp(dot(normal, -uSunDirection) * 0.6 + 0.4, 0.0, 1.0);
  vec3 light = mix(uAmbient.rgb * vec3(0.80, 0.78, 0.92), uAmbient.rgb * 1.15, normal.y * 0.5 + 0.5) + uSun.rgb * sun;
  float rim = pow(1.0 - max(dot(normal, eye), 0.0), 3.0) * 0.22;
  vec3 between = normalize(eye - uSunDirection);
  float shine = pow(max(dot(normal, between), 0.0), mix(18.0, 70.0, wet)) * mix(0.10, 0.75, wet);
  return base * light + (rim + shine) * vec3(1.0, 0.98, 0.94);
}
)";

inline constexpr std::string_view fragmentFooter = R"(
void main() {
  oColour = Surface();
  if (oColour.a < 0.004) discard;
}
)";

inline constexpr ShaderSource shaderSources[] = {
    {"lit", " _Color _MainTex _EmisColor _SelfColor _Outline _OpacityClip_L ", R"(
vec4 Surface() {
  vec4 base = texture(uMainTexture, vUv) * vColour * uColour * uSelfColour;
  return vec4(Lit(base.rgb, normalize(vNormal), uNumbers.x) + uGlow.rgb, base.a);
}
)",
     false, false},
    {"transparent", " _Color _MainTex _EmisColor _SelfColor _TintColor _OpacityClip_L ", R"(
vec4 Surface() {
  vec4 base = texture(uMainTexture, vUv) * vColour * uColour * uSelfColour;
  return vec4(Lit(base.rgb, normalize(vNormal), 0.6) + uGlow.rgb, base.a);
}
)",
     true, false},
    {"unlit", " _Color _MainTex _TintColor ", R"(
vec4 Surface() { return texture(uMainTexture, vUv) * vColour * uColour; }
)",
     true, false},
    {"additive", " _Color _MainTex _TintColor ", R"(
vec4 Surface() { return texture(uMainTexture, vUv) * vColour * uColour; }
)",
     true, true},
    // Map surfaces: the paint texture's channels say how much ink of each colour lies there.
    {"ink", " _Color _MainTex _Color_1 _Color_2 _Color_3 _PaintColor _PaintValue ", R"(
vec4 Surface() {
  vec2 texel = 1.0 / vec2(textureSize(uMainTexture, 0));
  vec3 paint = texture(uMainTexture, vUv2).rgb;
  vec3 right = texture(uMainTexture, vUv2 + vec2(texel.x, 0.0)).rgb;
  vec3 up = texture(uMainTexture, vUv2 + vec2(0.0, texel.y)).rgb;
  float amount = max(max(paint.r, paint.g), paint.b);
  float covered = smoothstep(0.42, 0.58, amount);
  vec3 colour = (uTeam[0].rgb * paint.r + uTeam[1].rgb * paint.g + uTeam[2].rgb * paint.b) / max(amount, 0.01);
  vec2 slope = vec2(max(max(right.r, right.g), right.b), max(max(up.r, up.g), up.b)) - amount;
  vec3 normal = normalize(vNormal - covered * 0.8 * vec3(slope.x, 0.0, slope.y));
  vec3 base = mix((vColour * uColour).rgb, colour, covered);
  return vec4(Lit(base, normal, covered), 1.0);
}
)",
     false, false},
};

inline constexpr std::string_view interfaceVertexShader = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColour;
out vec2 vUv;
out vec4 vColour;
void main() {
  vUv = aUv;
  vColour = aColour;
  gl_Position = uViewProjection * vec4(aPosition, 1.0);
}
)";

inline constexpr std::string_view interfaceFragmentShader = R"(
in vec2 vUv;
in vec4 vColour;
out vec4 oColour;
uniform sampler2D uMainTexture;
uniform vec4 uColour;
void main() { oColour = texture(uMainTexture, vUv) * vColour * uColour; }
)";
