/*
 * Shows the picture of an overhead camera in a window and keeps marks in place on it. MapPicture
 * owns the render target and decides when to redraw; each MapView cuts out its own section, given
 * by middle and part as shares of the picture. PlaceOf and GroundAt convert between the world and
 * the node through these two, so marks, taps and dragging agree. Marks are stored as functions and
 * run from OnFrame after the picture is refreshed. On maps without the camera the views have no
 * picture and their marks never run.
 */
#include "fight/hud/MapView.h"

#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/atlas.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"

static const RegisterComponent<MapView> registered;
static const RegisterComponent<MapRing> ring;

// What the camera above the ground drew.
struct MapPicture {
  // An island is as wide as it is long; arenas aren't, whatever the screen.
  const bool square = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
  // Applies to an island only when its picture isn't live; see Refresh.
  const double pause = square ? 1.5 : 2;  // seconds between two pictures

  Ref<Camera> eye;
  std::shared_ptr<Texture> texture = square ? Texture::MakeTarget(768, 768) : Texture::MakeTarget(1024, 576);
  double drawnAt = -pause;
  float reach = 0;  // metres that it shows

  explicit MapPicture(Ref<Camera> camera) : eye(camera) {
    eye->target = texture;
    // Drawing is left to Refresh, which calls Draw itself when a new picture is due.
    eye->SetEnabled(false);
  }
  ~MapPicture() {
    if (eye) eye->target = nullptr;
  }

  // The one that others show already, or a new one; null on maps without such a camera.
  static std::shared_ptr<MapPicture> Get() {
    // Held weakly, so the views alone keep the picture alive. When the last of them goes, the
    // destructor takes the target off the camera, and the next view makes a new one.
    static std::weak_ptr<MapPicture> shown;
    if (const auto known = shown.lock(); known && known->eye) return known;
    const Ref<SceneObject> above = SceneObject::FindActive("ImgCamera");
    if (!above) return nullptr;
    const auto made = std::make_shared<MapPicture>(above->Get<Camera>());
    shown = made;
    return made;
  }

  void Refresh() {
    if (!eye || MapAction::gLoadingUIShow) return;
    // That of an island is live, unless the machine is slow, or nobody looks.
    const bool rests = !square || GameCache::DeviceEffectLevel == EffectLevel::低级 || Screen::Kept();
    // Stores the new reach while comparing it with the old one. A camera that has been resized is
    // redrawn at once, without waiting for the pause, as the old picture would no longer fit the
    // marks.
    const bool reachesAsFar = std::exchange(reach, eye->orthographicSize) == eye->orthographicSize;
    if (rests && reachesAsFar && Time::Now() - drawnAt < pause) return;
    drawnAt = Time::Now();
    eye->Draw();
  }
};

void MapView::OnCreated() {
  image = Get<RawImage>();
  picture = MapPicture::Get();
  if (image && picture) image->SetTexture(picture->texture);
  Look(Vec3(0), 0);
}

// What it shows

Vec2 MapView::Half() const { return Object().GetRect()->Size() * 0.5f; }

void MapView::Look(Vec3 point, float reach) {
  if (!picture || !picture->eye) return;
  const Vec2 half = Half();
  // With a camera size of 200, a reach of 50 shows a quarter of the picture; 0, or anything from
  // 200 up, shows it whole.
  const float share = reach > 0 ? std::min(1.0f, reach / picture->eye->orthographicSize) : 1;
  // How much wider the node is than the picture, in proportion. The longer side gets the full
  // share and the other is cut, so nothing is stretched: a 200 by 100 node on a square picture
  // gives wide 2 and, at full share, part (0.5, 0.25).
  const float wide = half.x / half.y / picture->eye->Aspect();
  part = 0.5f * share * (wide > 1 ? Vec2(1, 1 / wide) : Vec2(wide, 1));
  middle = Vec2(picture->eye->WorldToViewport(point));
  Clamp();
}

void MapView::Clamp() {
  // Keeps the section inside the picture. Since part is at most 0.5, the lower bound can't pass
  // the upper one; at 0.5 the middle is fixed at 0.5.
  middle = glm::clamp(middle, part, 1.0f - part);
  Show();
}

void MapView::Show() {
  if (image && (image->area.min != middle - part || image->area.max != middle + part))
    image->SetArea({middle - part, middle + part});
}

Vec3 MapView::Middle() const { return picture->eye->ViewportToWorld({middle, 1}); }

Vec2 MapView::PlaceOf(Vec3 point) const {
  if (!picture || !picture->eye) return Vec2(0);
  // With middle 0.5, part 0.25 and half a width of 100, a point at 0.625 of the picture lies 50
  // units right of the node's middle.
  return (Vec2(picture->eye->WorldToViewport(point)) - middle) / part * Half();
}

Hit MapView::GroundAt(Vec2 place) const {
  constexpr float Depth = 1000;
  const Vec2 half = Half();
  if (!picture || !picture->eye || std::abs(place.x) > half.x || std::abs(place.y) > half.y) return {};
  // The reverse of PlaceOf, from units back to a share of the picture; a change to one needs the
  // same in the other.
  const Camera::Line look = picture->eye->RayThroughViewport(middle + place / half * part);
  return Physics::Ray(look.origin, look.direction, Depth);
}

bool MapView::MayLand(const Hit& ground) {
  constexpr int closed[] = {SettingUtil::skyCollider, SettingUtil::enemyBaseObjectLayer, SettingUtil::waterObjectLayer,
                            SettingUtil::taiziLayer};
  return ground && !std::ranges::count(closed, ground.Object().Layer());
}

// Fingers

void MapView::OnPointerClick(const PointerEvent& event) {
  if (!dragged) tapped(Interface::ToUnits(event.position) - Vec2(Position()));
}

void MapView::OnDrag(const PointerEvent& event) {
  constexpr float Steady = 1.5f;  // units that a tap may move
  const Vec2 moved = event.moved / Interface::PixelsPerUnit();
  // Stays set until the next press, so the click that ends a drag isn't reported as a tap.
  if (glm::length(moved) > Steady) dragged = true;
  if (!pans || !dragged) return;
  // Subtracted, so that the ground goes along with the finger: moving right uncovers what lies to
  // the left.
  middle -= moved / Half() * part;
  Clamp();
}

// Marks

void MapView::Place(SceneObject& node, std::optional<Vec3> point, bool atEdge) const {
  if (!point) return node.SetActive(false);
  const Vec2 half = Half(), place = PlaceOf(*point), shown = glm::clamp(place, -half, half);
  // The two are equal only inside the map. With a half of 100, a place at (130, 20) is held at
  // (100, 20) and shown there only if atEdge is set.
  node.SetActive(atEdge || place == shown);
  node.GetRect()->SetAnchoredPosition(shown);
}

void MapView::Mark(Ref<SceneObject> node, Where where, bool atEdge) {
  // The function keeps a plain pointer to this view, which is fine as long as only the view's own
  // OnFrame runs it.
  marks.push_back([this, node, where = std::move(where), atEdge] { Place(*node, where(), atEdge); });
}

void MapView::MarkTurning(Ref<SceneObject> node, std::function<Ref<SceneObject>()> who) {
  marks.push_back([this, node, who = std::move(who)] {
    const Ref<SceneObject> shown = who();
    if (!shown) return node->SetActive(false);
    Place(*node, shown->Position(), true);
    // The direction comes from two places on the map, so it is right however the camera above is
    // turned.
    const Vec2 way = PlaceOf(shown->Position() + shown->ForwardAxis()) - PlaceOf(shown->Position());
    // The picture on the node points up at angle 0, while atan2 counts from the right: a way of
    // (0, 1) gives 90 - 90 = 0.
    node->SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x)) - 90});
  });
}

void MapView::Ring(Ref<SceneObject> node, Where centre, std::function<float()> radius) {
  marks.push_back([this, node, centre = std::move(centre), radius = std::move(radius)] {
    const std::optional<Vec3> point = centre();
    node->SetActive(point.has_value());
    if (!point) return;
    Rect& area = *node->GetRect();
    area.SetAnchoredPosition(PlaceOf(*point));
    // The radius is measured on the map, by placing a point that far from the centre, so the ring
    // follows the zoom. The size is a diameter, hence the 2.
    area.SetSizeDelta(Vec2(2 * glm::distance(PlaceOf(*point + Forward * radius()), PlaceOf(*point))));
  });
}

void MapView::Line(Ref<SceneObject> node, Where from, Where to) {
  marks.push_back([this, node, from = std::move(from), to = std::move(to)] {
    const std::optional<Vec3> start = from(), end = to();
    node->SetActive(start && end);
    if (!start || !end) return;
    const Vec2 a = PlaceOf(*start), way = PlaceOf(*end) - a;
    Rect& area = *node->GetRect();
    // The node sits halfway between the ends, is as wide as they are apart, and is turned to lie
    // along them.
    area.SetAnchoredPosition(a + way * 0.5f);
    area.SetWidth(glm::length(way));
    node->SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
  });
}

void MapView::OnFrame() {
  constexpr int Pause = 2;  // frames
  if (!picture) return;
  picture->Refresh();
  if (Time::Frame() % Pause == 0)
    for (const auto& mark : marks) mark();
}

// The circle

void MapRing::Build(GraphicMesh& mesh, const Rectangle& area) {
  constexpr int Corners = 72;
  // A ring wider than its radius becomes a full disc instead of turning inside out.
  const float outer = area.Size().x / 2, inner = std::max(0.0f, outer - width);
  const uint32_t paint = PackColour(colour);
  const AtlasPlace plain = Atlas::White();
  mesh.UseTexture(plain.page);
  for (uint32_t i = 0; i < Corners; ++i) {
    const float angle = 2 * Pi * static_cast<float>(i) / Corners;
    const Vec2 way(std::cos(angle), std::sin(angle));
    for (const float radius : {outer, inner})
      mesh.vertices.push_back({Vec3(area.Centre() + way * radius, 0), plain.area.Centre(), paint});
    // Each corner has two vertices, the outer at an even index and the inner right after it. Two
    // triangles join a corner to the next; the remainder closes the circle, as corner 71 has a =
    // 142 and b = 0.
    const uint32_t a = 2 * i, b = 2 * ((i + 1) % Corners);
    for (const uint32_t corner : {a, b, b + 1, a, b + 1, a + 1}) mesh.indices.push_back(corner);
  }
}
