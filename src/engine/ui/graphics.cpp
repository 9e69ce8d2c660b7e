/*
 * Builds the triangles of pictures and keeps the state that decides how interface nodes are
 * ordered, faded and clipped. Setters that alter a picture mark it stale and report to Interface;
 * the mesh is rebuilt only when Picture is next called. Build then makes the mesh for the node's
 * rectangle, and active modifiers on the same node rework it. Canvas, Group and Mask have no mesh
 * here and only report that the interface changed.
 */
#include "engine/render/atlas.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

namespace {

const RegisterComponent<Image> image;
const RegisterComponent<RawImage> rawImage;
const RegisterComponent<Canvas> canvas;
const RegisterComponent<Group> group;
const RegisterComponent<Mask> mask;

}  // namespace

// Pictures

void GraphicMesh::Clear() {
  vertices.clear();
  indices.clear();
  runs.clear();
}

// A run begins at the current number of indices and lasts until the next one begins, so this must
// be called before the quads that use the texture.
void GraphicMesh::UseTexture(const std::shared_ptr<Texture>& texture) {
  if (runs.empty() || runs.back().texture != texture) runs.push_back({texture, static_cast<uint32_t>(indices.size())});
}

// Corners go clockwise from the upper left. The upper edge gets uv.min.y because textures count
// from the top, while places count upwards. A second quad starts at vertex 4 and adds the indices
// 4, 5, 6, 4, 6, 7.
void GraphicMesh::Quad(const Rectangle& area, const Rectangle& uv, uint32_t top, uint32_t bottom) {
  const auto first = static_cast<uint32_t>(vertices.size());
  vertices.push_back({Vec3(area.min.x, area.max.y, 0), uv.min, top});
  vertices.push_back({Vec3(area.max.x, area.max.y, 0), {uv.max.x, uv.min.y}, top});
  vertices.push_back({Vec3(area.max.x, area.min.y, 0), uv.max, bottom});
  vertices.push_back({Vec3(area.min.x, area.min.y, 0), {uv.min.x, uv.max.y}, bottom});
  for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(first + index);
}

void Graphic::SetColour(Colour newColour) {
  if (colour == newColour) return;
  colour = newColour;
  Changed();
}

void Graphic::SetShade(float newShade) {
  if (shade == newShade) return;
  shade = newShade;
  Changed();
}

// The first call copies the shared material, so changes touch this graphic alone. The interface is
// told on every call, since the caller can alter the material through the reference without
// further notice.
Material& Graphic::OwnMaterial() {
  if (!ownMaterial) material = material ? material->Copy() : std::make_shared<Material>();
  ownMaterial = true;
  Interface::Changed();
  return *material;
}

void Graphic::OnEnabled() { Interface::Changed(); }
void Graphic::OnDisabled() { Interface::Changed(); }
void Graphic::OnFieldsSet() { Changed(); }

void Graphic::Changed() {
  stale = true;
  Interface::Changed();
}

// Rebuilds when something was set, when the rectangle has another size or when the kind of graphic
// itself says so. Moving a node alone doesn't rebuild it, as the mesh is in local units. Modifiers
// run in the order of the components, each on the result of the one before.
const GraphicMesh& Graphic::Picture() {
  const Rectangle area = Object().GetRect() ? Object().GetRect()->Local() : Rectangle();
  if (stale || pictureSize != area.Size() || IsStale()) {
    picture.Clear();
    Build(picture, area);
    for (Component* component : Object().Components())
      if (auto* modifier = dynamic_cast<GraphicModifier*>(component); modifier && modifier->ActiveAndEnabled())
        modifier->Modify(picture);
    pictureSize = area.Size();
    stale = false;
  }
  return picture;
}

void GraphicModifier::Changed() {
  if (const Ref<Graphic> graphic = Get<Graphic>()) graphic->Changed();
}

// Part of a part of a texture.
static Rectangle Within(const Rectangle& outer, const Rectangle& part) {
  // With an outer range of 0.5 to 1, the part 0 to 0.5 becomes 0.5 to 0.75.
  return {outer.min + outer.Size() * part.min, outer.min + outer.Size() * part.max};
}

void Image::SetSprite(std::shared_ptr<Sprite> newSprite) {
  if (sprite == newSprite) return;
  sprite = std::move(newSprite);
  Changed();
}

void Image::SetSprite(int number) {
  // A number outside the list leaves the present sprite.
  if (number >= 0 && number < static_cast<int>(sprites.size())) SetSprite(sprites[static_cast<size_t>(number)]);
}

void Image::SetFill(float newFill) {
  if (fill == newFill) return;
  fill = newFill;
  Changed();
}

void Image::SetFillMethod(FillMethod method) {
  if (fillMethod == method) return;
  fillMethod = method;
  Changed();
}

void Image::SetFillClockwise(bool clockwise) {
  if (fillClockwise == clockwise) return;
  fillClockwise = clockwise;
  Changed();
}

void Image::SetNativeSize() {
  if (sprite && Object().GetRect()) Object().GetRect()->SetSizeDelta(sprite->size);
}

namespace {

// The part of a circle around the middle of `area`, or of the quarter or half circle around `origin`.
void BuildPie(GraphicMesh& mesh, const Rectangle& area, const Rectangle& uv, uint32_t colour, float start, float sweep,
              Vec2 centre) {
  const auto first = static_cast<uint32_t>(mesh.vertices.size());
  const auto add = [&](Vec2 place) {
    // The share of the rectangle at this place, with a lower bound on the size against dividing by
    // zero. The vertical share is turned over for the texture.
    const Vec2 part = (place - area.min) / glm::max(area.Size(), Vec2(0.001f));
    mesh.vertices.push_back(
        {Vec3(place, 0), {Lerp(uv.min.x, uv.max.x, part.x), Lerp(uv.max.y, uv.min.y, part.y)}, colour});
  };
  // Where a ray from the centre leaves the rectangle.
  const auto border = [&](float degrees) {
    // 0 degrees points up and angles grow clockwise, hence sine for x and cosine for y.
    const Vec2 direction(std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees)));
    float length = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 2; ++axis) {
      // A ray that runs along an axis never meets the borders across the other one. Of the rest
      // the nearer border counts: from the middle of a 20 by 20 square, 45 degrees reaches both
      // after 14.14, which is the corner.
      if (std::abs(direction[axis]) < 1e-5f) continue;
      const float room = direction[axis] > 0 ? area.max[axis] - centre[axis] : area.min[axis] - centre[axis];
      length = std::min(length, std::max(0.0f, room / direction[axis]));
    }
    return centre + direction * length;
  };
  add(centre);
  // About one triangle for every 5 degrees: a sweep of 90 gives 18 triangles and 19 border points.
  // Small sweeps still get one.
  const int steps = std::max(1, Truncate(std::abs(sweep) / 5));
  for (int i = 0; i <= steps; ++i) add(border(start + sweep * static_cast<float>(i) / static_cast<float>(steps)));
  for (int i = 0; i < steps; ++i)
    for (const uint32_t index : {0u, static_cast<uint32_t>(i) + 1, static_cast<uint32_t>(i) + 2})
      mesh.indices.push_back(first + index);
}

}  // namespace

void Image::Build(GraphicMesh& mesh, const Rectangle& whole) {
  const bool plain = !sprite || !sprite->texture;
  const AtlasPlace place = plain ? Atlas::White() : Atlas::Find(sprite->texture);
  const Rectangle uv = plain ? place.area : Within(place.area, sprite->area);
  // The shade scales the colour but not the opacity.
  const uint32_t tint = PackColour({colour.r * shade, colour.g * shade, colour.b * shade, colour.a});
  mesh.UseTexture(place.page);
  Rectangle area = whole;
  if (keepAspect && !plain && sprite->size.x > 0 && sprite->size.y > 0) {
    // The smaller ratio lets the whole sprite fit: 200 by 100 in a square of 100 is scaled by 0.5
    // to 100 by 50, in the middle.
    const Vec2 size = sprite->size * std::min(area.Size().x / sprite->size.x, area.Size().y / sprite->size.y);
    area = {area.Centre() - size * 0.5f, area.Centre() + size * 0.5f};
  }
  const float amount = Clamp01(fill);
  // The run begun above stays empty then; drawing skips runs without indices.
  if (filled && amount <= 0) return;
  // The comparison relies on the radial methods coming after the straight ones in the enum. A full
  // radial fill needs no pie and goes on to the plain or sliced picture.
  if (filled && fillMethod >= FillMethod::Radial90 && amount < 1) {
    const float turn = fillClockwise ? 1.0f : -1.0f;
    // Lower left, upper left, upper right, lower right; the sides below go bottom, left, top,
    // right. The start angles of the quarter and half circles are derived from these orders.
    const Vec2 corners[] = {area.min, {area.min.x, area.max.y}, area.max, {area.max.x, area.min.y}};
    const Vec2 sides[] = {{area.Centre().x, area.min.y},
                          {area.min.x, area.Centre().y},
                          {area.Centre().x, area.max.y},
                          {area.max.x, area.Centre().y}};
    // Keeps the index within the four entries.
    const int origin = fillOrigin & 3;
    if (fillMethod == FillMethod::Radial360) {
      // Origins: bottom, right, top, left.
      static constexpr float starts[] = {180, 90, 0, 270};
      BuildPie(mesh, area, uv, tint, starts[origin], 360 * amount * turn, area.Centre());
    } else if (fillMethod == FillMethod::Radial180) {
      // From the bottom and clockwise this starts at -90, pointing left, and sweeps over the top
      // to the right. Anticlockwise it starts at 90 and covers the same half the other way.
      const float start = 90.0f * static_cast<float>(origin) - 90 * turn;
      BuildPie(mesh, area, uv, tint, start, 180 * amount * turn, sides[origin]);
    } else {
      // At the lower left corner the quarter lies between 0 and 90 degrees; clockwise starts at
      // its lower angle, anticlockwise at its upper one. Each further corner turns this by 90.
      const float start = 90.0f * static_cast<float>(origin) + (fillClockwise ? 0.0f : 90.0f);
      BuildPie(mesh, area, uv, tint, start, 90 * amount * turn, corners[origin]);
    }
    return;
  }
  if (filled && amount < 1) {
    const int axis = fillMethod == FillMethod::Horizontal ? 0 : 1;
    Rectangle part{{0, 0}, {1, 1}};
    // Origin 0 fills from the left or the bottom, any other from the opposite side: an amount of
    // 0.25 then shows 0.75 to 1.
    if (fillOrigin == 0)
      part.max[axis] = amount;
    else
      part.min[axis] = 1 - amount;
    // The picture is cut, not squeezed: the same part is taken from the rectangle and the texture.
    // A quarter from the bottom is 0 to 0.25 here and 0.75 to 1 in the texture.
    const Rectangle shown = Within(area, part);
    // Textures count from the top.
    const Rectangle picture{{part.min.x, 1 - part.max.y}, {part.max.x, 1 - part.min.y}};
    mesh.Quad(shown, Within(uv, picture), tint);
    return;
  }
  if (!sliced || plain || sprite->border == Vec4(0)) {
    mesh.Quad(area, uv, tint);
    return;
  }
  // Nine parts; the corners keep their size unless the image is smaller than they are.
  const Vec4 border = sprite->border;
  const Vec2 size = area.Size();
  // One factor for both axes keeps the corners in shape. Borders of 20 and 20 in a width of 30
  // give 0.75, so each takes 15.
  const float squeeze =
      std::min({1.0f, size.x / std::max(1.0f, border.x + border.z), size.y / std::max(1.0f, border.y + border.w)});
  const float xs[] = {area.min.x, area.min.x + border.x * squeeze, area.max.x - border.z * squeeze, area.max.x};
  const float ys[] = {area.min.y, area.min.y + border.y * squeeze, area.max.y - border.w * squeeze, area.max.y};
  const Vec2 own = glm::max(sprite->size, Vec2(1));
  // Cuts in the texture stay at the full border, even when the corners on screen are squeezed.
  // Border holds left, bottom, right and top; vs falls from 1 to 0 because ys goes upwards.
  const float us[] = {0, border.x / own.x, 1 - border.z / own.x, 1};
  const float vs[] = {1, 1 - border.y / own.y, border.w / own.y, 0};
  for (int y = 0; y < 3; ++y)
    for (int x = 0; x < 3; ++x) {
      // When the corners use up all the room, the parts between them have no extent and are left
      // out.
      if (xs[x + 1] <= xs[x] || ys[y + 1] <= ys[y]) continue;
      mesh.Quad({{xs[x], ys[y]}, {xs[x + 1], ys[y + 1]}}, Within(uv, {{us[x], vs[y + 1]}, {us[x + 1], vs[y]}}), tint);
    }
}

void RawImage::SetTexture(std::shared_ptr<Texture> newTexture) {
  if (texture == newTexture) return;
  texture = std::move(newTexture);
  Changed();
}

void RawImage::SetArea(Rectangle newArea) {
  area = newArea;
  Changed();
}

void RawImage::Build(GraphicMesh& mesh, const Rectangle& whole) {
  if (!texture) return;  // not there yet
  mesh.UseTexture(texture);
  // The area counts from the bottom, the texture from the top: 0 to 0.25 becomes 0.75 to 1.
  mesh.Quad(whole, {{area.min.x, 1 - area.max.y}, {area.max.x, 1 - area.min.y}}, PackColour(colour));
}

// What changes the order or the opacity of others

void Canvas::OnEnabled() {
  static int count = 0;
  // Given once, at the first enabling, and kept when the canvas is switched off and on, so
  // canvases of equal order don't change places.
  if (!age) age = ++count;
  Interface::Changed();
}
void Canvas::OnDisabled() { Interface::Changed(); }
void Canvas::SetOrder(int newOrder) {
  order = newOrder;
  // Giving an order also makes a nested canvas a section of its own, sorted apart from its parent.
  overrides = true;
  Interface::Changed();
}

void Group::SetAlpha(float newAlpha) {
  if (alpha == newAlpha) return;
  // Meshes needn't be rebuilt for this: the alpha is multiplied into the vertex colours when the
  // drawing is put together.
  alpha = newAlpha;
  Interface::Changed();
}

void Group::SetTakesTouches(bool takes) {
  if (takesTouches == takes) return;
  takesTouches = takes;
  Interface::Changed();
}

void Mask::OnEnabled() { Interface::Changed(); }
void Mask::OnDisabled() { Interface::Changed(); }

TYPE_HERE(Image)
TYPE_HERE(RawImage)
