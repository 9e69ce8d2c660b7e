// Every shader, and the values that materials may set on it.
#pragma once

#include <string_view>

// One entry of the table that UseMaterial draws from: FindShader finds it, its name picks the
// program, and the two flags set how the result goes into the picture. The texts are views of
// string literals, so an entry owns nothing and can be constexpr; a view of a string built at run
// time would dangle.
struct ShaderSource {
  // Compared whole and by exact case in FindShader. UseMaterial passes this on to FindProgram
  // instead of the material's own text, so that unknown names share the program of "lit".
  std::string_view name;
  // Each list starts and ends with a blank, so that a name can be looked for together with both of
  // its blanks. In "ink", a bare _Color would also be found inside _Color_1 and _Color_2, but with
  // its blanks it matches just itself. A value added at either end needs its blank as well.
  std::string_view values;    // for Material::Has, between blanks
  // Has to stand between fragmentHeader, whose inputs, uniforms and helpers it uses, and
  // fragmentFooter, whose main calls it. The alpha it gives matters even without blending, since
  // main drops pixels with almost none: "scenery" opens its holes by returning vec4(0.0). A
  // uniform that one shader alone needs, such as uTime of "sea", is declared in its own text.
  std::string_view fragment;  // gives `vec4 Surface()`
  // If set, UseMaterial mixes the result with the picture by its alpha and stops writing depth, so
  // such a surface doesn't hide what is drawn after it. Something farther away that is drawn later
  // is then laid over it, so the order of drawing counts. If unset, alpha only decides whether a
  // pixel is dropped.
  bool blends;
  // Read only where blends is set. What is behind then keeps its full brightness instead of being
  // dimmed by the opacity: a grey of 0.5 at alpha 0.5 over 0.6 gives 0.25 + 0.6 = 0.85, where
  // plain blending gives 0.25 + 0.3 = 0.55.
  bool adds;
};

// GLSL ES wants #version before everything else, even a line break, so the text starts right
// behind the bracket, and switches such as FINE or SKINNED have to come after this header.
// Fragment shaders have no default precision for float, and a uniform declared in both stages
// needs the same one in each; the highp here settles both. uTexturePlace holds a scale in xy and
// an offset in zw.
inline constexpr std::string_view shaderHeader = R"(#version 300 es
precision highp float;
uniform mat4 uViewProjection;
uniform mat4 uPlace;
uniform vec3 uEye;
uniform vec4 uTexturePlace;
)";

// aBones has three meanings. SKINNED: four bone numbers, limited to 69 so that uBones[209] is the
// last row read. JOINED: x is the part, whose four vectors start at x * 4; zeros in the first hide
// it by sending its corners outside the clip space. Otherwise: the face's size in centimetres, low
// byte first, with 128 in w for swapped axes; 44, 1, 10, 130 gives 3.00 and 5.22 metres, swapped.
// UNFOLDED lays the mesh out by aUv2 but leaves vPosition in the world, for the light. OUTLINE at
// w 50 looks half as wide as up to 25.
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
out vec3 vFace;
invariant gl_Position;  // all shaders find the same depth
uniform float uOutline;
#ifdef JOINED
layout(std140) uniform Parts {
  vec4 uParts[4 * PARTS];  // of each three rows of its place, then its colour
};
vec3 Bend(vec4 point) {
  int first = int(aBones.x) * 4;
  return transpose(mat3x4(uParts[first], uParts[first + 1], uParts[first + 2])) * point;  // rounded as uPlace * point
}
#endif
#ifdef SKINNED
uniform vec4 uBones[210];
vec3 Bend(vec4 point) {
  vec3 sum = vec3(0.0);
  for (int i = 0; i < 4; ++i) {
    int first = min(int(aBones[i]), 69) * 3;
    sum += aWeights[i] * vec3(dot(uBones[first], point), dot(uBones[first + 1], point), dot(uBones[first + 2], point));
  }
  return sum;
}
#endif
void main() {
#if defined(SKINNED) || defined(JOINED)
  vec3 position = Bend(vec4(aPosition, 1.0));
  vec3 normal = Bend(vec4(aNormal, 0.0));
#else
  vec3 position = (uPlace * vec4(aPosition, 1.0)).xyz;
  vec3 normal = mat3(uPlace) * aNormal;
  float high = mod(aBones.w, 128.0);
  vFace = vec3(vec2(aBones.x + aBones.y * 256.0, aBones.z + high * 256.0) * 0.01, step(128.0, aBones.w));
#endif
  vPosition = position;
  vNormal = normal;
  vUv = aUv * uTexturePlace.xy + uTexturePlace.zw;
  vUv2 = aUv2;
  vColour = aColour;
  gl_Position = uViewProjection * vec4(position, 1.0);
#ifdef UNFOLDED
  gl_Position = vec4(aUv2 * 2.0 - 1.0, 0.0, 1.0);
#endif
#ifdef OUTLINE
  // As wide far away as it is near, until little else would be left.
  gl_Position += uViewProjection * vec4(normalize(normal) * uOutline * min(gl_Position.w, 25.0), 0.0);
#endif
#ifdef JOINED
  vColour *= uParts[int(aBones.x) * 4 + 3];
  if (uParts[int(aBones.x) * 4] == vec4(0.0)) gl_Position = vec4(9.0, 9.0, 9.0, 1.0);  // hidden
#endif
}
)";

// The light from one part of the sky, as a share of what an open place gets. uWet is one over the number of parts.
inline constexpr std::string_view skylightFragment = R"(
vec4 Surface() {
  vec3 normal = normalize(vNormal);
  float facing = max(dot(normal, -uSunDirection), 0.0) * 4.0 / (1.001 + normal.y);
  return vec4(vec3(SunAt(normal) * facing * uWet), 1.0);
}
)";

// What an outline is drawn with, whatever the surface's shader.
inline constexpr std::string_view outlineFragment = R"(
vec4 Surface() { return vec4(uColour.rgb, 1.0); }
)";

inline constexpr std::string_view fragmentHeader = R"(
in vec3 vPosition;
in vec3 vNormal;
in vec2 vUv;
in vec2 vUv2;
in vec4 vColour;
in vec3 vFace;  // metres of the flat face that this belongs to; 1: its axes are swapped
out vec4 oColour;
uniform sampler2D uMainTexture;
uniform sampler2D uLightmap;
uniform vec4 uLightmapPlace;
uniform vec4 uColour;
uniform vec4 uSelfColour;
uniform vec4 uGlow;
uniform vec4 uTeam[3];
uniform vec4 uPaint;  // ink on the surface: its colour, and how thick it lies, 0 to 1
uniform float uWet;
uniform float uLevel;  // the picture is drawn up to this share of its height
uniform vec3 uSunDirection;
uniform vec4 uSun;
uniform vec4 uAmbient;
uniform highp sampler2DShadow uShadows;  // how far the sun's light gets
uniform mat4 uShadowPlace;
uniform float uFar;  // metres that the camera sees; 0 without a sky
uniform vec4 uHaze;  // the colour of what is far away
// The share of the sun that reaches this point; a little before the surface, so that it doesn't shade itself.
#ifdef FINE
float SunAt(vec3 normal) {
  if (uShadowPlace[3].x > 5.0) return 1.0;  // there are none
  if (dot(normal, uSunDirection) >= 0.0) return 0.0;
  vec3 place = (uShadowPlace * vec4(vPosition + normal * 0.07, 1.0)).xyz * 0.5 + 0.5;
  vec3 rim = abs(place - 0.5);
  if (max(rim.x, max(rim.y, rim.z)) > 0.5) return 1.0;
  vec2 texel = 0.8 / vec2(textureSize(uShadows, 0));
  float light = 0.0;
  for (int i = 0; i < 4; ++i) {
    vec2 side = vec2(i < 2 ? 1.0 : -1.0, i % 2 == 0 ? 1.0 : -1.0);
    light += texture(uShadows, vec3(place.xy + (side + 0.4 * side.yx * vec2(1.0, -1.0)) * texel, place.z));
  }
  return mix(light * 0.25, 1.0, smoothstep(0.42, 0.5, max(rim.x, rim.y)));
}
#else
float SunAt(vec3 normal) { return 1.0; }
#endif
vec3 LightOn(vec3 normal, float reached) {
  float facing = dot(normal, -uSunDirection);
  float sun = clamp(facing, 0.0, 1.0) * reached + 0.18 * clamp(facing * 0.5 + 0.5, 0.0, 1.0);
  vec3 sky = uAmbient.rgb * mix(vec3(0.82, 0.80, 0.92), vec3(1.12), normal.y * 0.5 + 0.5);
  return (sky + uSun.rgb * sun) * texture(uLightmap, vUv2 * uLightmapPlace.xy + uLightmapPlace.zw).rgb;
}
// Bright colours keep their hue instead of turning white.
vec3 Tamed(vec3 colour) {
  float most = max(colour.r, max(colour.g, colour.b));
  float over = max(most - 0.75, 0.0);
  return colour * ((most - over + 0.25 * over / (over + 0.25)) / max(most, 0.001));
}
vec3 Hazy(vec3 colour) {
  float away = length(uEye - vPosition);
  float haze = max(0.75 * smoothstep(50.0, 330.0, away), smoothstep(0.92 * uFar, uFar, away));
  return uFar > 0.0 ? mix(colour, uHaze.rgb, haze) : colour;
}
vec3 Lit(vec3 base, vec3 normal, float wet, float reached) {
  vec3 eye = normalize(uEye - vPosition);
  float rim = pow(1.0 - max(dot(normal, eye), 0.0), 3.0) * 0.2;
  vec3 between = normalize(eye - uSunDirection);
  float shine = pow(max(dot(normal, between), 0.0), mix(18.0, 160.0, wet)) * mix(0.10, 0.5, wet) * reached;
  return Tamed(base * LightOn(normal, reached)) + (rim + shine) * vec3(1.0, 0.98, 0.94);
}
vec4 Body(float wet) {
  vec4 base = texture(uMainTexture, vUv) * vColour * uColour * uSelfColour;
  vec3 painted = mix(base.rgb, uPaint.rgb, uPaint.a);
  return vec4(Hazy(Tamed(Lit(painted, normalize(vNormal), mix(wet, 1.0, uPaint.a), SunAt(normalize(vNormal))) + uGlow.rgb)), base.a);
}
)";

// Surface runs first, so that a shader can cut holes by its alpha. The limit lies just above 1/255
// = 0.0039, one step of an 8-bit picture, and a dropped pixel writes no depth either. The second
// test cuts by vUv2: with uLevel 0.4, what has a vUv2.y of 0.6 or more stays. Whoever draws with
// this has to set uLevel, to Unlimited for the whole surface, because a uniform that was never set
// is 0 and would drop all below vUv2.y = 1.
inline constexpr std::string_view fragmentFooter = R"(
void main() {
  oColour = Surface();
  if (oColour.a < 0.004 || 1.0 - vUv2.y > uLevel) discard;
}
)";

// "lit" has to stay first, since FindShader falls back to it. In "ink", vColour.a holds the
// material: 0.75 gives int(0.25 * 8.0 + 0.5) = 2, planks. The amount of ink is a sum over 3 by 3
// texels whose weights add up to 1 (0.125, 0.75, 0.125 across at part.x 0.5), and it covers from
// about 0.36 on. A texture one texel wide counts as bare, because UseMaterial binds a white one
// where a material has none. Ground is worked out only where ink leaves some of it open. Nine
// squarings raise the sun's mirror image to the power 512, a small spot.
inline constexpr ShaderSource shaderSources[] = {
    {"lit", " _Color _MainTex _EmisColor _SelfColor _PaintColor _PaintValue _Outline _RimColor _OpacityClip_L ", R"(
vec4 Surface() { return Body(uWet); }
)",
     false, false},
    {"transparent", " _Color _MainTex _EmisColor _SelfColor _TintColor _PaintColor _PaintValue _OpacityClip_L ", R"(
vec4 Surface() { return Body(0.6); }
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
    // A drop of ink as a round particle: dark at its rim, with a shine at its upper left.
    {"drop", " _Color _TintColor ", R"(
vec4 Surface() {
  vec2 at = vUv * 2.0 - 1.0;
  float away = length(at), soft = fwidth(away) * 1.5;
  vec4 colour = vColour * uColour;
  vec3 body = colour.rgb * mix(1.0 + 0.12 * at.y, 0.6, smoothstep(0.68, 0.92, away));
  float shine = smoothstep(0.26, 0.14, length((at - vec2(-0.3, 0.4)) * vec2(0.8, 1.25)));
  return vec4(mix(body, vec3(1.0), shine * 0.9), min(colour.a * 5.0, 1.0) * (1.0 - smoothstep(1.0 - soft, 1.0, away)));
}
)",
     true, false},
    // Ink in the air: thick as on the ground.
    {"wet", " _Color ", R"(
vec4 Surface() {
  vec3 normal = normalize(vNormal), eye = normalize(uEye - vPosition);
  float facing = max(dot(normal, eye), 0.0);
  vec3 body = vColour.rgb * uColour.rgb * (0.92 + 0.12 * normal.y) * mix(0.55, 1.0, smoothstep(0.1, 0.45, facing));
  float shine = smoothstep(0.86, 0.94, dot(normal, normalize(eye - uSunDirection * 0.7 + vec3(0.0, 0.4, 0.0))));
  return vec4(Hazy(mix(body, vec3(1.0), shine * 0.9)), 1.0);
}
)",
     false, false},
    // Map surfaces under ink. What lies in a texel of the paint texture comes out in the colours of its three channels;
    // a black texel is bare, and so is everything without a texture. Between texels the ink flows together, with round
    // rims and drops around them.
    {"ink", " _Color _MainTex _Color_1 _Color_2 _Color_3 _PaintColor _PaintValue ", R"(
vec2 Scatter(vec2 cell) {
  vec3 mixed = fract(cell.xyx * vec3(0.1031, 0.1030, 0.0973));
  mixed += dot(mixed, mixed.yzx + 33.33);
  return fract((mixed.xx + mixed.yz) * mixed.zy);
}
vec2 Wander(vec2 place) {
  vec2 cell = floor(place), part = place - cell;
  part = part * part * (3.0 - 2.0 * part);
  return mix(mix(Scatter(cell), Scatter(cell + vec2(1, 0)), part.x),
             mix(Scatter(cell + vec2(0, 1)), Scatter(cell + vec2(1, 1)), part.x), part.y) - 0.5;
}
#ifdef FINE
// The edges of flat faces are cut off a little, so that they catch the light.
vec3 Bevelled(vec3 normal) {
  vec2 at = vUv * 2.5, near = min(at, vFace.xy - at);
  float rim = min(near.x, near.y), width = 0.1;
  if (vFace.x < 0.3 || rim > width) return normal;
  vec3 right = abs(normal.y) > 0.9 ? vec3(1.0, 0.0, 0.0) : normalize(cross(vec3(0.0, 1.0, 0.0), normal));
  vec3 up = cross(normal, right), outwards = near.x < near.y ? right : up;
  if (vFace.z > 0.5) outwards = near.x < near.y ? up : right;
  float way = near.x < near.y ? sign(at.x - near.x - 0.001) : sign(at.y - near.y - 0.001);
  return normalize(normal + outwards * way * 0.9 * clamp(width / (fwidth(rim) + 0.001) * 0.5, 0.0, 1.0));
}
#else
vec3 Bevelled(vec3 normal) { return normal; }
#endif
float Line(float place, float width) {  // dark where place is near a whole number
  float part = abs(fract(place + 0.5) - 0.5), blur = fwidth(place);
  return 1.0 - (1.0 - smoothstep(width, width + blur * 1.5 + 0.001, part)) * clamp(1.0 - blur * 3.0, 0.0, 1.0);
}
// What the face is made of: 0 slabs, 1 sheet metal, 2 planks, 3 masonry, 4 leaves, 5 something round, 6 sand or snow,
// 7 small tiles. `normal` follows its relief.
vec3 Material(inout vec3 normal) {
  vec3 base = vColour.rgb * uColour.rgb;
  float grain = 0.0;
  int kind = int((1.0 - vColour.a) * 8.0 + 0.5);
#ifdef FINE
  bool upright = abs(normal.y) < 0.7;
  vec3 side = upright ? normalize(cross(vec3(0.0, 1.0, 0.0), normal)) : vec3(1.0, 0.0, 0.0);
  vec2 at = vec2(dot(vPosition, side), upright ? vPosition.y : vPosition.z);
  grain = Wander(at * 1.5).x * 0.08;
  if (kind == 1) {
    float wave = at.x * 2.4, blur = clamp(1.0 - fwidth(wave) * 1.5, 0.0, 1.0);
    normal = normalize(normal + side * clamp(sin(wave * 6.2832) * 1.6, -0.55, 0.55) * blur);
    return base * (1.0 + grain + 0.1 * blur * clamp(cos(wave * 6.2832) * 2.0, -1.0, 1.0));
  }
  if (kind == 2) {
    float board = at.y * 2.2, tone = Scatter(vec2(floor(board), 3.0)).x - 0.5;
    return base * (1.0 + tone * 0.2 + Wander(vec2(at.x * 1.5, at.y * 16.0)).x * 0.12) * mix(0.62, 1.0, Line(board, 0.03));
  }
  if (kind == 3) {
    float row = at.y * 1.6, column = at.x * 0.8 + 0.5 * mod(floor(row), 2.0);
    float tone = Scatter(vec2(floor(column), floor(row))).x - 0.5;
    float joint = min(Line(row, 0.03), Line(column, 0.015));
    return base * (1.0 + tone * 0.13 + grain) * mix(0.8, 1.0, joint);
  }
  if (kind == 4 && !upright) {  // mown in stripes
    vec2 blades = Wander(at * vec2(5.0, 9.0));
    float stripe = smoothstep(-0.12, 0.12, sin(at.x * 2.1));
    return base * (0.97 + 0.1 * stripe + 0.1 * blades.x + 0.08 * Wander(at * 0.4).x);
  }
  if (kind == 4) {
    vec2 leaves = Wander(at * 2.2) + Wander(at * 4.7) * 0.6;
    normal = normalize(normal + side * leaves.x * 0.9 + vec3(0.0, leaves.y * 0.9, 0.0));
    return base * (1.15 + leaves.x * 0.5);
  }
  if (kind == 5) return base * (1.0 + grain) * mix(0.85, 1.0, upright ? Line(vPosition.y * 0.8, 0.02) : 1.0);
  if (kind == 6) {  // blown into ripples
    float ripple = sin(at.y * 7.0 + Wander(at * 0.7).x * 9.0) * clamp(1.0 - fwidth(at.y) * 4.0, 0.0, 1.0);
    return base * (1.0 + 2.0 * grain + 0.025 * ripple + 0.1 * Wander(at * 0.25).x);
  }
  if (kind == 7) {
    float tone = Scatter(floor(at * 1.25)).x - 0.5;
    return base * (1.0 + tone * 0.08) * mix(0.82, 1.0, min(Line(at.x * 1.25, 0.02), Line(at.y * 1.25, 0.02)));
  }
#endif
  if (kind == 6) return base;
  vec2 slab = floor(vUv);
  float joint = min(Line(vUv.x, 0.008), Line(vUv.y, 0.008));
  return base * (1.0 + (Scatter(slab).x - 0.5) * 0.09 + grain) * mix(0.8, 1.0, joint);
}
// Dry ground doesn't shine.
vec3 Ground(float reached) {
  vec3 normal = normalize(vNormal);
  vec3 base = Material(normal);
  normal = Bevelled(normal);
  vec3 dry = Tamed(base * LightOn(normal, reached));
  return uPaint.a > 0.0 ? mix(dry, Lit(uPaint.rgb, normal, 1.0, reached), uPaint.a) : dry;
}
// Thick and wet: it keeps its colour in the shade, and what stands up in it mirrors the sky.
vec3 Ink(vec3 colour, vec3 flatly, vec3 normal, float reached) {
  vec3 eye = normalize(uEye - vPosition), light = LightOn(normal, reached);
  float bright = min(max(light.r, max(light.g, light.b)) * 0.85, 1.0), ahead = dot(normal, eye);
  float raised = 2.0 * (ahead * normal.y - dot(flatly, eye) * flatly.y);  // how much higher it looks in its mirror
  vec3 body = colour * mix(sqrt(colour), vec3(1.0), bright) * mix(0.68, 1.0, bright);
  body *= 1.0 - 0.35 * smoothstep(0.03, 0.45, -raised);
  float sun = max(dot(eye, uSunDirection) - 2.0 * ahead * dot(normal, uSunDirection), 0.0);
  for (int i = 0; i < 9; ++i) sun *= sun;
  return mix(body, vec3(1.0), min(0.6 * smoothstep(0.2, 0.45, raised) + 0.8 * sun * reached, 0.8));
}
vec4 Surface() {
  ivec2 size = textureSize(uMainTexture, 0);
  vec2 place = vUv2 * vec2(size);
  vec2 bent = place + Wander(place * 0.6) * 1.1;
#ifdef FINE
  bent += Wander(place * 1.5) * 0.3;
#endif
  vec2 middle = floor(bent), part = bent - middle;
  vec3 across = vec3(0.5 * (1.0 - part.x) * (1.0 - part.x), 0.0, 0.5 * part.x * part.x);
  vec3 down = vec3(0.5 * (1.0 - part.y) * (1.0 - part.y), 0.0, 0.5 * part.y * part.y);
  across.y = 1.0 - across.x - across.z;
  down.y = 1.0 - down.x - down.z;
  vec4 inks[9];  // colour and amount
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 9; ++i) {
    ivec2 step = ivec2(i % 3, i / 3);
    vec3 texel = texelFetch(uMainTexture, clamp(ivec2(middle) + step - 1, ivec2(0), size - 1), 0).rgb;
    float amount = size.x > 1 && texel.r + texel.g + texel.b > 0.0 ? across[step.x] * down[step.y] : 0.0;
    inks[i] = vec4(uTeam[0].rgb * texel.r + uTeam[1].rgb * texel.g + uTeam[2].rgb * texel.b, amount);
    sum += vec4(inks[i].rgb * amount, amount);
  }
  // Drops: one in each cell, larger the nearer the ink is.
  vec2 cell = floor(place * 0.8), chance = Scatter(cell + 7.0);
  float drop = length(place * 0.8 - cell - 0.35 - 0.3 * chance) - 0.4 * (chance.x * 1.5 - 0.5) * smoothstep(0.0, 0.12, sum.a);
  float soft = clamp(fwidth(place.x) + fwidth(place.y), 0.02, 0.5);
  float covered = max(smoothstep(0.36 - soft * 0.5, 0.36 + soft * 0.5, sum.a), 1.0 - smoothstep(-soft, soft, drop));
  float reached = SunAt(normalize(vNormal));
  vec3 ground = covered < 1.0 ? Ground(reached) : vec3(0.0);
  if (covered <= 0.0 || sum.a <= 0.0) return vec4(Hazy(ground), 1.0);
  // Of several inks the nearest to the mean one: a clear border, as smooth as the rim.
  vec3 mean = sum.rgb / sum.a;
  vec4 ink = vec4(0.0);
  for (int i = 0; i < 9; ++i) {
    vec3 away = inks[i].rgb - mean;
    float weight = step(0.0001, inks[i].a) * exp2(-60.0 * dot(away, away)) + inks[i].a * 0.0001;
    ink += vec4(inks[i].rgb, 1.0) * weight;
  }
  // It stands up at its rim.
  float height = smoothstep(0.25, 0.45, sum.a) * 0.12 + Wander(place * 0.7).x * 0.16;
  vec3 sideways = dFdx(vPosition), along = dFdy(vPosition), normal = Bevelled(normalize(vNormal));
  vec3 one = cross(along, normal), other = cross(normal, sideways);
  float area = dot(sideways, one);
  vec3 slope = sign(area) * (dFdx(height) * one + dFdy(height) * other);
  area = abs(area);
  vec3 raised = normalize(area * normal - slope * min(1.0, 0.6 * area / max(length(slope), 1e-9)));
  return vec4(Hazy(mix(ground, Ink(ink.rgb / ink.a, normal, raised, reached), covered)), 1.0);
}
)",
     false, false},
    {"sky", " _Color _TintColor _Rotation ", R"(
uniform vec4 uAbove;
uniform vec4 uHorizon;
uniform float uTurn;
float Spot(vec2 cell) { return fract(sin(dot(cell, vec2(127.1, 311.7))) * 43758.5453); }
float Puffs(vec2 place) {
  vec2 cell = floor(place), within = smoothstep(0.0, 1.0, fract(place));
  return mix(mix(Spot(cell), Spot(cell + vec2(1.0, 0.0)), within.x),
             mix(Spot(cell + vec2(0.0, 1.0)), Spot(cell + vec2(1.0, 1.0)), within.x), within.y);
}
vec4 Surface() {
  vec3 way = normalize(vPosition - uEye);
  vec3 sky = mix(uHorizon.rgb, uAbove.rgb, smoothstep(0.0, 0.55, way.y));
  vec2 ahead = mat2(cos(uTurn), sin(uTurn), -sin(uTurn), cos(uTurn)) * way.xz;
  vec2 place = ahead / (max(way.y, 0.0) + 0.18) * 1.6;
  float cloud = 0.6 * Puffs(place) + 0.28 * Puffs(place * 2.3) + 0.12 * Puffs(place * 5.1);
  float white = smoothstep(0.56, 0.64, cloud) * smoothstep(0.02, 0.2, way.y) * 0.9;
  return vec4(mix(sky, min(vec3(1.0), uHorizon.rgb * 1.27), white), 1.0);
}
)",
     true, false},
    // What stands around a map: no shine, no shadows, little work.
    {"scenery", " _Color ", R"(
uniform vec4 uSeen;  // the way from the eye to whom it follows, over its square; metres that it opens there
bool Hides() {
  vec3 here = vPosition - uEye;
  float share = dot(here, uSeen.xyz);
  if (share > 0.9) return false;  // nearly all of it
  float soft = 0.3 * fract(dot(floor(gl_FragCoord.xy), vec2(0.25, 0.5)));
  return length(here - uSeen.xyz * (share / dot(uSeen.xyz, uSeen.xyz))) < uSeen.w * (2.0 - share - soft);
}
vec4 Surface() {
  if (uSeen.w > 0.0 && Hides()) return vec4(0.0);
  vec3 normal = normalize(vNormal);
  vec3 light = uAmbient.rgb * (0.95 + 0.15 * normal.y) + uSun.rgb * max(dot(normal, -uSunDirection), 0.0);
  vec3 colour = vColour.rgb * uColour.rgb;
  return vec4(Hazy(vColour.a < 0.5 ? colour : Tamed(colour * light)), 1.0);  // or it shines by itself
}
)",
     false, false},
    // Water to the horizon: bands of light that wander, and foam at the walls of a map.
    {"sea", " _Color ", R"(
uniform float uTime;
vec2 Spread(vec2 cell) { return fract(sin(vec2(dot(cell, vec2(127.1, 311.7)), dot(cell, vec2(269.5, 183.3)))) * 43758.55); }
float Waves(vec2 place) {
  vec2 cell = floor(place), part = smoothstep(0.0, 1.0, fract(place));
  return mix(mix(Spread(cell).x, Spread(cell + vec2(1, 0)).x, part.x),
             mix(Spread(cell + vec2(0, 1)).x, Spread(cell + vec2(1, 1)).x, part.x), part.y);
}
vec4 Surface() {
  vec2 place = vPosition.xz, away = abs(place) - vec2(54.0, 34.0);
  float shore = length(max(away, 0.0)), far = clamp(length(uEye.xz - place) / 320.0, 0.0, 1.0);
  float foam = smoothstep(0.5, 0.35, abs(fract(shore * 0.22 - uTime * 0.22) - 0.5) + shore * 0.045) * step(shore, 11.0) * step(0.01, shore);
  float swell = 1.0, glint = 0.0;
#ifdef FINE
  swell = Waves(place * 0.11 + uTime * 0.25) + Waves(place * 0.23 - uTime * 0.3);
  glint = smoothstep(0.03, 0.0, abs(swell - 1.0)) * (1.0 - far) * 0.5;
#endif
  vec3 colour = mix(uColour.rgb * (0.8 + 0.2 * swell), uHaze.rgb, far * far);
  return vec4(Hazy(mix(colour, vec3(1.0), max(glint, foam * 0.7))), 1.0);
}
)",
     false, false},
    // What projectors throw onto other things.
    {"projection", " _Color _MainTex ", R"(
uniform mat4 uProjection;
vec4 Surface() {
  vec3 place = (uProjection * vec4(vPosition, 1.0)).xyz;
  vec3 ahead = vec3(uProjection[0].z, uProjection[1].z, uProjection[2].z);
  if (any(greaterThan(abs(place), vec3(1.0))) || dot(vNormal, ahead) >= 0.0) return vec4(0.0);
  vec4 picture = texture(uMainTexture, place.xy * vec2(0.5, -0.5) + 0.5) * uColour;
  return vec4(picture.rgb, picture.a * (1.0 - smoothstep(0.0, 1.0, place.z)));
}
)",
     true, false},
};

// What camera filters do to a finished picture.
inline constexpr std::string_view filterVertexShader = R"(
out vec2 vUv;
void main() {
  vUv = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(vUv * 2.0 - 1.0, 0.0, 1.0);
}
)";
// Goes with filterVertexShader, which needs no vertex buffer: the numbers 0 to 3 give vUv (0, 0),
// (1, 0), (0, 1), (1, 1), an order that fits a triangle strip. So vUv runs from 0 to 1 over the
// whole picture, and a read at vUv gives the pixel's own colour. With uAge a filter can start
// softly or fade without keeping anything between pictures.
inline constexpr std::string_view filterFragmentHeader = R"(
in vec2 vUv;
out vec4 oColour;
uniform sampler2D uMainTexture;
uniform float uAge;  // seconds since the filter was switched on
)";
// A filter brings its whole main, not a Surface as ShaderSource does, so fragmentFooter mustn't
// follow it: there would be two.
struct FilterSource {
  // The fragment counts on filterFragmentHeader standing before it, for vUv, oColour, uMainTexture
  // and uAge.
  std::string_view name, fragment;
};
// The blur averages 20 reads on the way to the middle: i / 19 runs from 0, the pixel itself, to 1,
// the full reach. Within 0.1 of the middle the reach is 0 and the picture stays sharp; at a
// corner, 0.71 away, it is 0.2 of the way in, once 0.3 seconds have passed. The flash starts all
// white, is down to exp(-5.0) = 0.007 after a second, and leaves a pale rim of at most half white.
// Taking the larger of the two, not their sum, keeps the share within 1.
inline constexpr FilterSource filterSources[] = {
    // as in FilterKind
    {"focus blur", R"(
void main() {
  vec2 away = vUv - 0.5;
  float reach = 0.2 * smoothstep(0.1, 0.6, length(away)) * smoothstep(0.0, 0.3, uAge);
  vec3 sum = vec3(0.0);
  for (int i = 0; i < 20; ++i) sum += texture(uMainTexture, vUv - away * reach * float(i) / 19.0).rgb;
  oColour = vec4(sum / 20.0, 1.0);
}
)"},
    {"white flash", R"(
void main() {
  float rim = 0.5 * smoothstep(0.25, 0.75, length(vUv - 0.5));
  oColour = vec4(mix(texture(uMainTexture, vUv).rgb, vec3(1.0), max(rim, exp(-5.0 * uAge))), 1.0);
}
)"},
};

// Names that nothing is known of are drawn as "lit".
inline const ShaderSource& FindShader(std::string_view name) {
  // The first match wins, so a second entry of the same name would never be found. The fragments
  // for skylight and outlines stand outside the table: asking for "skylight" here gives "lit".
  for (const ShaderSource& source : shaderSources)
    if (source.name == name) return source;
  // An empty or misspelt name ends here too, so callers needn't test for a missing shader. The
  // reference points into the table itself and stays good for the whole run.
  return shaderSources[0];
}

// Its attributes are numbered differently from vertexShader's (here 1 is aUv and 2 is aColour), so
// a vertex array set up for one doesn't fit the other. There is no uPlace: positions must already
// be in the space that uViewProjection starts from. uHeight turns a position into a height, its w
// being a plain offset: with (0, 0.5, 0, 0.25), y = 1 gives 0.75. That is linear in the position,
// so values worked out at the corners are right in between as well.
inline constexpr std::string_view interfaceVertexShader = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColour;
uniform vec4 uHeight;
out vec2 vUv;
out vec4 vColour;
out float vHeight;
void main() {
  vUv = aUv;
  vColour = aColour;
  vHeight = dot(uHeight, vec4(aPosition, 1.0));
  gl_Position = uViewProjection * vec4(aPosition, 1.0);
}
)";

inline constexpr std::string_view interfaceFragmentShader = R"(
in vec2 vUv;
in vec4 vColour;
in float vHeight;
out vec4 oColour;
uniform sampler2D uMainTexture;
uniform vec4 uColour;
uniform float uLevel;
uniform float uMultiplied;  // 1: the texture's colours are multiplied by their opacity
void main() {
  if (vHeight > uLevel) discard;
  vec4 picture = texture(uMainTexture, vUv);
  picture.rgb /= mix(1.0, max(picture.a, 0.001), uMultiplied);
  oColour = picture * vColour * uColour;
}
)";
