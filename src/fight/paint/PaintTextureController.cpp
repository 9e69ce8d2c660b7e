/*
 * Turns a placed shape, burst, ring or grid into rays, and the rays into queued ink stamps. The
 * constructor looks the shape up by name; the placing methods then set up a Spray with direction,
 * length and stamp size, and call its From once per origin. From is the one way into the queue of
 * PaintColorController, so its checks hold for all of them. Where a shape or grid is laid, the
 * reach given to the Spray comes from the gap between neighbouring origins, so a changed step has
 * to be changed in both places.
 */
#include "fight/paint/PaintTextureController.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Skill.h"
#include "engine/render/texture.h"
#include "engine/scene/object.h"
#include "fight/link/SharedInk.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/QXFight.h"

namespace {

constexpr float Texel = 0.08f;               // how far two texels of a shape lie apart
constexpr float BrushTexel = 0.04f;          // the same for brushes
constexpr float Middle = 32;                 // texel that comes to the splat's centre
constexpr int Step = 12;                     // every such texel sends a ray
constexpr float FloorUpTo = 30;              // degrees: steeper is a wall
constexpr int Drop = 0, Spot = 1, Blot = 2;  // radius of stamps

// Rays of one kind. What is no floor or wall stops them without taking ink.
struct Spray {
  // Held by reference, so a Spray must not outlive the painter it was given.
  const Painter& painter;
  Vec3 direction;
  float length;
  int radius;   // of the stamps, in pixels, and
  float reach;  // in metres: to the next ray, so that fine pictures have no holes
  float score = 1;
  // This default reads `painter`, which works because that member is declared, and so initialised,
  // before this one.
  LayerMask mask = QXFight::willPaintRayLayer(painter.friendly);

  void From(Vec3 origin) const {
    if (!PaintColorController::Instance) return;
    if (painter.rayPlayerInfo && SharedInk::HasTold(*painter.rayPlayerInfo)) return;
    const Hit hit = Physics::Ray(origin, direction, length, mask);
    if (!hit || hit.Object().Layer() != SettingUtil::floorObjectLayer) return;
    if (const auto mark = UVToolsController::DetaiBeginWithRaycastHit(hit, painter, radius, reach, score))
      PaintColorController::Instance->AddListInQueueWithRayVerts(*mark);
  }
};

struct Axes {
  Vec3 right, up;
};

// Of the plane of a surface that an object touches.
Axes AxesOn(const SceneObject& object, Vec3 normal) {
  // The turn that points the object's forward into the surface carries its right and up along.
  // They come to lie in the surface, and the splat keeps the object's roll.
  const Quat onto = FromTo(object.ForwardAxis(), -normal);
  return {onto * object.RightAxis(), onto * object.UpAxis()};
}

// A slope of exactly 30 degrees already counts as a wall, and so does a ceiling at 180.
bool IsFloor(Vec3 normal) { return Angle(normal, Up) < FloorUpTo; }

// Six ways level, six down and six up, then straight down from the same place.
void Burst(Vec3 centre, const Painter& painter, float length, float score, float around, float below) {
  // The stamp radius is cut to whole pixels while the reach keeps the fraction: 1.5 pixels give a
  // radius of 1 but a reach of 1.5 usual pixels.
  const auto spray = [&](Vec3 direction, float length, float pixels) {
    Spray{painter, direction, length, static_cast<int>(pixels), pixels * PaintUtil::UsualPixel, score}.From(centre);
  };
  for (int yaw = 0; yaw < 360; yaw += 60)
    for (const float pitch : {0.0f, 60.0f, -60.0f})
      spray(Euler(pitch, static_cast<float>(yaw), 0) * Forward, length, around);
  // This ray is 100 long whatever `length` is, so a burst high in the air still marks the floor
  // below it.
  spray(-Up, 100, below);
}

// Points one unit apart.
std::vector<Vec2> Ring(float radius) {
  std::vector<Vec2> ring;
  const auto plot = [&ring](float x, float y) {
    for (const Vec2& point :
         {Vec2(x, y), Vec2(y, x), Vec2(y, -x), Vec2(x, -y), Vec2(-x, -y), Vec2(-y, -x), Vec2(-x, y), Vec2(-y, x)})
      if (std::find(ring.begin(), ring.end(), point) == ring.end()) ring.push_back(point);
  };
  // Midpoint circle: x and y walk one eighth of the ring, and plot mirrors each point into the
  // other seven. Radius 2 plots (0, 2), (1, 2) and (2, 1), which leaves 12 points, because mirror
  // images on the axes and the repeated diagonal pair are dropped.
  float x = 0, y = radius, error = 3 - 2 * radius;
  plot(x, y);
  while (x < y) {
    error += error < 0 ? 4 * x + 6 : 4 * (x - y--) + 10;
    plot(++x, y);
  }
  return ring;
}

// Points over [0, width) and [0, length].
constexpr float GridStep = 0.5f;
template <class Visit>
void Grid(Vec3 right, Vec3 forward, float length, float width, Visit&& visit) {
  // The width is half open and the length is closed: width 2 and length 3 give 4 by 7 points. A
  // width of 0 gives none. Both axes must be unit vectors for the points to lie GridStep apart.
  for (int i = 0; static_cast<float>(i) * GridStep < width; ++i)
    for (int j = 0; static_cast<float>(j) * GridStep <= length; ++j)
      visit((right * static_cast<float>(i) + forward * static_cast<float>(j)) * GridStep);
}

}  // namespace

// Which texels of a picture are ink.
struct PaintTextureController::Shape {
  int width = 0, height = 0;
  std::vector<bool> texels;

  explicit Shape(const Texture& texture) : width(texture.Width()), height(texture.Height()) {
    // Row by row, the order that Inked relies on when it computes its index.
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) {
        const Colour colour = texture.Pixel(x, y);
        // Bright texels are ink, by weighted brightness: full green alone gives 0.587 and counts,
        // full red alone gives 0.299 and does not.
        texels.push_back(0.299f * colour.r + 0.587f * colour.g + 0.114f * colour.b > 0.5f);
      }
  }
  bool Inked(int x, int y) const {
    // A y past the last row reads the last row, which the brush needs because its loop runs up to
    // and including the height. x is not clamped and must stay below the width.
    return texels[static_cast<size_t>(std::min(y, height - 1)) * static_cast<size_t>(width) + static_cast<size_t>(x)];
  }
  // The inked points of a splat around its centre.
  template <class Visit>
  void Points(Axes axes, float scale, Visit&& visit) const {
    // A picture 64 wide is sampled at 0, 12, up to 60, so at scale 1 the points run from -2.56 to
    // 2.24 around the centre.
    for (int x = 0; x < width; x += Step)
      for (int y = 0; y < height; y += Step)
        if (Inked(x, y))
          visit((axes.right * (static_cast<float>(x) - Middle) + axes.up * (static_cast<float>(y) - Middle)) *
                (Texel * scale));
  }
};

PaintTextureController::PaintTextureController(const std::string& shapeTextureName) {
  // Shared by all controllers and kept for the whole run. Pointers to the elements of an
  // unordered_map stay valid when it grows, so `shape` may point into it.
  static std::unordered_map<std::string, Shape> shapes;
  static const Shape none{*Texture::Make(0, 0)};
  auto known = shapes.find(shapeTextureName);
  if (known == shapes.end())
    if (const std::shared_ptr<Texture> texture = QXFight::GetWillPaintTexture(shapeTextureName))
      known = shapes.emplace(shapeTextureName, *texture).first;
  // An unknown name gets the empty shape, whose zero width ends the loops before Inked is called.
  // The failure is not stored here, so the next controller of that name asks again.
  shape = known == shapes.end() ? &none : &known->second;
}

void PaintTextureController::GenuarateVertList(const SceneObject& bullet, Vec3 vCenter, Vec3 hitNormal,
                                               const Painter& painter, float scale, float score) const {
  constexpr float Length = 6;
  const bool floor = IsFloor(hitNormal);
  // On floors the rays start 3 above the bullet and end 3 below it, and `vCenter` is not used. On
  // walls they start at `vCenter`, so it has to lie in front of the wall by less than Length.
  const Vec3 centre = floor ? bullet.Position() + Up * (Length / 2) : vCenter;
  const Spray spray{painter, floor ? -Up : -hitNormal, Length, Spot, Step * Texel * scale, score};
  shape->Points(floor ? Axes{Right, Forward} : AxesOn(bullet, hitNormal), scale,
                [&](Vec3 point) { spray.From(centre + point); });
}

void PaintTextureController::GenuarateVertListWithLineShoot(const SceneObject& shot, const Skill& skill,
                                                            const Painter& painter) const {
  // The rays are 1 long, so the shot marks just what is directly ahead of it at this moment.
  const Spray spray{painter, shot.ForwardAxis(), 1, Spot, Step * Texel * skill.DyeingScale, skill.DyeingInkMark};
  shape->Points({shot.RightAxis(), shot.UpAxis()}, skill.DyeingScale,
                [&](Vec3 point) { spray.From(shot.Position() + point); });
}

void PaintTextureController::GenuarateVertListWithRocket(Vec3 vCenter, const Painter& painter, float scale,
                                                         float score) const {
  const Spray spray{painter, -Up, 100, Blot, Step * Texel * scale, score};
  shape->Points({Right, Forward}, scale, [&](Vec3 point) { spray.From(vCenter + point); });
}

void PaintTextureController::GenuarateVertListWithBrush(Vec3 vCenter, Vec3 forward, Vec3 right, const Painter& painter,
                                                        float scale, float score) const {
  // The floor must be less than 1 below `vCenter`, or the stroke leaves nothing.
  const Spray spray{painter, -Up, 1, Spot, 8 * BrushTexel * scale, score};
  // Columns are 8 texels apart and centred on the brush; rows are 4 apart and start 8 texels
  // behind `vCenter`, which is 0.32 at scale 1.
  for (int x = 0; x < shape->width; x += 8)
    for (int y = 0; y <= shape->height; y += 4)
      if (shape->Inked(x, y))
        spray.From(vCenter + (right * static_cast<float>(x - shape->width / 2) + forward * static_cast<float>(y - 8)) *
                                 (BrushTexel * scale));
}

// The shape's first rows are the strip's start; what follows repeats along it.
void PaintTextureController::GenuarateVertListWithBuildup(Vec3 start, Vec3 forward, Vec3 right, float length,
                                                          float width, float scale, const Painter& painter,
                                                          float score) const {
  constexpr int Rows = 64, RepeatFrom = 16;
  const Vec3 base = start - forward;
  const Spray below{painter, -Up, 50, Spot, 10 * Texel, score};
  // A length of 8 gives 20 steps, so i runs from 0 to 20 by twos. At 0.4 per unit of i the rows
  // lie 0.8 apart, the reach of the stamps, from 1 behind the start to 7 ahead of it.
  const int steps = static_cast<int>(2 * (length + 2));
  int row = 0;
  for (int x = 0; x < shape->width; x += 8)
    for (int i = 0; i <= steps; i += 2, row += 4) {
      if (row >= Rows) row = RepeatFrom;
      if (shape->Inked(x, row))
        below.From(base + right * (width * 0.05f * scale * (static_cast<float>(x) - Middle)) +
                   forward * (static_cast<float>(i) * 5 * Texel));
    }
  // One ray along the shot, from 1 behind its start to 1 past its length, marks a surface that
  // stands in the way.
  Spray{painter, forward, length + 2, Spot, 10 * Texel, score}.From(base);
}

void PaintTextureController::GenuarateVertListInkLeakage(Vec3 pos, const Painter& painter) {
  // The drops start 1 above `pos`, so they reach 5 below it.
  const Spray spray{painter, -Up, 6, Drop, 0.3f};
  for (const Vec2& side : {Vec2(0, 0), Vec2(1, 1), Vec2(-1, 1), Vec2(1, -1), Vec2(-1, -1)})
    spray.From(pos + Vec3(side.x * 0.3f, 1, side.y * 0.3f));
}

void PaintTextureController::GenuarateVertListWithBomb(Vec3 pos, float radius, const Painter& painter, float score) {
  // With radius 3 the centre rises by 2, and a ray 3 long at 60 degrees down drops 2.6, enough to
  // meet level ground at `pos`.
  Burst(pos + Up * (radius / 1.5f), painter, radius, score, radius * 0.5f, radius);
}

void PaintTextureController::GenuarateVertListWithPaoPao(Vec3 pos, float radius, const Painter& painter, float score) {
  Burst(pos + Up * (radius / 10), painter, radius, score, radius / 3, radius / 3);
}

void PaintTextureController::GenuarateVertListWithInkSpread(const SceneObject& centre, float radius,
                                                            const Painter& painter, float score) {
  // Starting 1 off the surface keeps the origins out of it; the object's own up axis stands in for
  // the surface normal.
  const Vec3 up = centre.UpAxis(), from = centre.Position() + up;
  const Axes axes = IsFloor(up) ? Axes{Right, Forward} : AxesOn(centre, up);
  Spray{painter, -up, 5, Drop, 1, score}.From(from);
  const Spray spray{painter, -up, 20, Spot, 1, score};
  for (const Vec2& point : Ring(radius)) spray.From(from + axes.right * point.x + axes.up * point.y);
}

void PaintTextureController::ConfigureDraw(Vec3 corner, Vec3 right, Vec3 forward, Vec3 direction, float length,
                                           float width, const Painter& painter) {
  const Spray spray{painter, direction, 6, Drop, GridStep};
  Grid(right, forward, length, width, [&](Vec3 point) { spray.From(corner + point); });
}

void PaintTextureController::ClockTableDraw(Vec3 centre, const std::vector<Ref<SceneObject>>& arms, float length,
                                            float width) {
  constexpr int RightSide = 1;
  const Painter painter(QXFight::InkOf(RightSide), false);
  // The mask is given outright and does not follow the painter. It is the one that
  // willPaintRayLayer picks for an unfriendly side.
  const Spray spray{painter, -Up, 2, Drop, GridStep, 1, SettingUtil::paintFriendlyPlayerAndFloorRayLayer};
  for (const Ref<SceneObject>& arm : arms)
    Grid(arm->RightAxis(), -arm->ForwardAxis(), length, width, [&](Vec3 point) { spray.From(centre + point); });
}
