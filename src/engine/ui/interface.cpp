/*
 * Turns the trees of interface nodes into a flat list of things to draw, from back to front, and
 * draws it in batches. Everything hangs on one change counter: Items walks the canvases again only
 * when it has moved, and Draw then rebuilds its vertices, indices and batches from the items.
 * Items and batches refer to clip rectangles by index into a shared list, which is filled by the
 * same walk. At layout, a change of the window's size adapts the camera and marks the roots as
 * moved.
 */
#include "engine/ui/interface.h"

#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/scene/world.h"
#include "engine/ui/widgets.h"

namespace {

// The size in units that fits on every screen; PixelsPerUnit derives the scale from it.
constexpr Vec2 reference{960, 540};
constexpr int interfaceLayer = 5;

// Known is set once a type was examined, so 0 means not yet asked, and a type without roles isn't
// examined again.
enum Role : uint8_t { Known = 1, IsGraphic = 2, IsVisual = 4, IsGroup = 8, IsMask = 16, IsCanvas = 32 };

// The answer is kept with the component's type, so the casts run once per type and not for each
// component in each walk.
uint8_t Roles(const Component& component, uint8_t& kept) {
  if (kept) return kept;
  kept = Known;
  if (dynamic_cast<const Graphic*>(&component)) kept |= IsGraphic;
  if (dynamic_cast<const Visual*>(&component)) kept |= IsVisual;
  if (dynamic_cast<const Group*>(&component)) kept |= IsGroup;
  if (dynamic_cast<const Mask*>(&component)) kept |= IsMask;
  if (dynamic_cast<const Canvas*>(&component)) kept |= IsCanvas;
  return kept;
}

std::vector<InterfaceItem> items;
// An index of -1 in an item stands for no clipping.
std::vector<Rectangle> clips;
uint32_t itemsMadeAt = 0;

}  // namespace

// Walks the canvases; a canvas with an order of its own is a section of its own.
class InterfaceWalk {
 public:
  // A subtree that is sorted as a whole. The alpha, touches and clip are the values its walk
  // starts with.
  struct Section {
    int order, age;
    const SceneObject* root;
    float alpha;
    bool touches;
    int clip;
  };

  void Run(std::vector<Section> canvases) {
    sections = std::move(canvases);
    for (size_t i = 0; i < sections.size(); ++i) {
      // The items of section i lie from starts[i] up to starts[i + 1]; the entry added after the
      // loop closes the last one.
      starts.push_back(found.size());
      const Section section = sections[i];  // the list grows while it is walked
      Visit(*section.root, section.alpha, section.touches, section.clip, true);
    }
    starts.push_back(found.size());
    std::vector<size_t> order(sections.size());
    for (size_t i = 0; i < order.size(); ++i) order[i] = i;
    // Lower orders lie further back, and among equals the canvas enabled first. Orders 0, 10, 0
    // with ages 1, 2, 3 give the sections 0, 2, 1.
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
      return std::tie(sections[a].order, sections[a].age) < std::tie(sections[b].order, sections[b].age);
    });
    items.clear();
    for (const size_t section : order)
      items.insert(items.end(), found.begin() + static_cast<std::ptrdiff_t>(starts[section]),
                   found.begin() + static_cast<std::ptrdiff_t>(starts[section + 1]));
  }

 private:
  // A node comes before its children, and these in their order, so later ones lie on top. An
  // inactive node hides its whole subtree.
  void Visit(const SceneObject& object, float alpha, bool touches, int clip, bool isRoot) {
    if (!object.Active()) return;
    // Groups are gathered in a pass of their own, so that they count for graphics on the same node
    // wherever they stand among the components.
    for (const Component* component : object.Components()) {
      const uint8_t roles = Roles(*component, component->Type().roles);
      if (roles == Known || !component->Enabled()) continue;
      if (roles & IsGroup) {
        const auto& group = static_cast<const Group&>(*component);
        alpha *= group.alpha;
        touches = touches && group.takesTouches;
      }
      // The root of a section is let through; otherwise it would be queued again without end.
      if (roles & IsCanvas && !isRoot) {
        const auto& canvas = static_cast<const Canvas&>(*component);
        if (canvas.overrides) {
          // The subtree is left to its own section, so none of its items land in this one.
          sections.push_back({canvas.order, canvas.Age(), &object, alpha, touches, clip});
          return;
        }
      }
    }
    // A mask clips the children but not the graphics on its own node.
    const int outerClip = clip;
    for (Component* component : object.Components()) {
      const uint8_t roles = Roles(*component, component->Type().roles);
      if (!component->Enabled()) continue;
      if (roles & IsGraphic) found.push_back({static_cast<Graphic*>(component), nullptr, alpha, touches, outerClip});
      if (roles & IsVisual) found.push_back({nullptr, static_cast<Visual*>(component), alpha, touches, outerClip});
      if (roles & IsMask && object.GetRect()) clip = AddClip(*object.GetRect(), outerClip);
    }
    for (const SceneObject* child : object.Children()) Visit(*child, alpha, touches, clip, false);
  }

  static int AddClip(const Rect& rect, int outer) {
    Vec3 corners[4];
    rect.WorldCorners(corners);
    // The clip is upright, so a turned rectangle gets the box around its four corners.
    Rectangle area{Vec2(corners[0]), Vec2(corners[0])};
    for (const Vec3& corner : corners) {
      area.min = glm::min(area.min, Vec2(corner));
      area.max = glm::max(area.max, Vec2(corner));
    }
    if (outer >= 0) {
      const Rectangle& around = clips[static_cast<size_t>(outer)];
      area.min = glm::max(area.min, around.min);
      // Keeps the maximum from falling below the minimum: a mask from 20 to 30 inside one from 0
      // to 10 becomes 20 to 20, which is empty.
      area.max = glm::max(area.min, glm::min(area.max, around.max));
    }
    clips.push_back(area);
    return static_cast<int>(clips.size()) - 1;
  }

  std::vector<Section> sections;
  std::vector<size_t> starts;
  std::vector<InterfaceItem> found;
};

const std::vector<InterfaceItem>& Interface::Items() {
  if (itemsMadeAt == changes) return items;
  itemsMadeAt = changes;
  // The walk fills this list anew, and the indices in the old items are replaced along with it.
  clips.clear();
  std::vector<InterfaceWalk::Section> canvases;
  for (const SceneObject* root : World::Get().roots)
    if (root->Active())
      if (const Ref<Canvas> canvas = root->Get<Canvas>())
        canvases.push_back({canvas->order, canvas->Age(), root, 1, true, -1});
  InterfaceWalk().Run(std::move(canvases));
  return items;
}

const std::vector<Rectangle>& Interface::Clips() { return clips; }

float Interface::PixelsPerUnit() {
  // The smaller ratio keeps the whole reference in view: 1920 by 1200 gives 2 pixels per unit and
  // a size of 960 by 600.
  return std::min(static_cast<float>(Screen::Width()) / reference.x,
                  static_cast<float>(Screen::Height()) / reference.y);
}

Vec2 Interface::Size() { return Vec2(Screen::Width(), Screen::Height()) / PixelsPerUnit(); }

// Units count from the middle of the screen: on 1920 by 1080 the pixel (0, 0) is (-480, -270).
Vec2 Interface::ToUnits(Vec2 pixel) { return pixel / PixelsPerUnit() - Size() * 0.5f; }

Vec2 Interface::ToPixels(Vec2 units) { return (units + Size() * 0.5f) * PixelsPerUnit(); }

Ref<SceneObject> Interface::MakeRoot() {
  const Ref<SceneObject> canvas = SceneObject::Make("Canvas");
  canvas->SetLayer(interfaceLayer);
  canvas->Add<Rect>()->SetAnchors(Vec2(0), Vec2(1));
  canvas->GetRect()->Fill();
  canvas->Add<Canvas>();
  const Ref<SceneObject> parent = SceneObject::Make("UIParent", canvas);
  parent->SetLayer(interfaceLayer);
  parent->Add<Rect>()->SetAnchors(Vec2(0), Vec2(1));
  parent->GetRect()->Fill();
  const Ref<SceneObject> view = SceneObject::Make("UICamera");
  view->SetPosition({0, 0, -1000});
  const Ref<Camera> camera = view->Add<Camera>();
  camera->orthographic = true;
  // Half the height in units, so one unit of the scene is one unit of the interface. The layout
  // step below keeps it so, and finds the camera by its name.
  camera->orthographicSize = Size().y * 0.5f;
  camera->farClip = 3000;
  camera->depth = 10;
  camera->mask = 1u << interfaceLayer;
  camera->clear = CameraClear::Depth;
  return canvas;
}

// Drawing

namespace {

// Neighbouring triangles that can go in one draw call, or a single visual.
struct Batch {
  uint32_t first = 0, count = 0;
  std::shared_ptr<Texture> texture;
  std::shared_ptr<Material> material;
  Vec4 height{0};
  int clip = -1;
  Ref<Visual> visual;  // a 3D object between the triangles
};

struct Drawing {
  std::vector<DrawVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Batch> batches;
  std::unique_ptr<DrawBuffer> buffer;
  uint32_t madeAt = 0;
} drawing;

uint32_t Faded(uint32_t colour, float alpha) {
  // Alpha is the top byte: 200 at an alpha of 0.5 becomes 100, and the added half rounds.
  const auto faded = static_cast<uint32_t>(static_cast<float>(colour >> 24) * Clamp01(alpha) + 0.5f);
  return (colour & 0xFFFFFF) | faded << 24;
}

// What turns a point into its share of the node's height, 0 at the bottom and 1 at the top.
Vec4 HeightIn(const Graphic& graphic) {
  const Rect* const rect = graphic.Object().GetRect();
  // Without a material it is zero for all, so plain graphics of different nodes can share a batch;
  // batches are split where this value differs.
  if (!graphic.material || !rect) return Vec4(0);
  Vec3 corners[4];
  rect->WorldCorners(corners);
  const Vec3 up = corners[1] - corners[0];
  // Divided by its squared length, the upward edge gives 1 over its full extent. For a node from y
  // = 100 to 150 the share is 0.02 and the offset -2, so y = 125 gives 0.5.
  const Vec3 share = up / std::max(1e-6f, glm::dot(up, up));
  return {share, -glm::dot(share, corners[0])};
}

bool BelongsToInterface(const Visual& visual) {
  const Ref<SceneObject> root = visual.Object().Root();
  return root->GetRect() != nullptr;
}

}  // namespace

void Interface::BuildDrawing() {
  drawing.vertices.clear();
  drawing.indices.clear();
  drawing.batches.clear();
  for (const InterfaceItem& item : Items()) {
    if (item.visual) {
      // A visual ends the batch before it, which keeps its place between the graphics below and
      // above.
      drawing.batches.push_back({.clip = item.clip, .visual = item.visual});
      continue;
    }
    // Left out before Picture is asked, so an invisible graphic costs no mesh.
    if (item.alpha * item.graphic->colour.a <= 0.001f) continue;
    const GraphicMesh& mesh = item.graphic->Picture();
    const Mat4& place = item.graphic->Object().LocalToWorld();
    const Vec4 height = HeightIn(*item.graphic);
    const auto firstVertex = static_cast<uint32_t>(drawing.vertices.size());
    // Points are moved to world space here, so graphics with different transforms fit in one
    // buffer. An unchanged counter means that these places are reused as they are.
    for (const DrawVertex& vertex : mesh.vertices)
      drawing.vertices.push_back({Vec3(place * Vec4(vertex.position, 1)), vertex.uv, Faded(vertex.colour, item.alpha)});
    for (size_t run = 0; run < mesh.runs.size(); ++run) {
      const uint32_t first = mesh.runs[run].first;
      const auto end =
          run + 1 < mesh.runs.size() ? mesh.runs[run + 1].first : static_cast<uint32_t>(mesh.indices.size());
      if (first == end) continue;
      Batch* last = drawing.batches.empty() ? nullptr : &drawing.batches.back();
      // Only the last batch may grow. Joining an earlier one would draw the graphic beneath what
      // lies between them.
      if (!last || last->visual || last->texture != mesh.runs[run].texture ||
          last->material != item.graphic->material || last->height != height || last->clip != item.clip) {
        drawing.batches.push_back({.first = static_cast<uint32_t>(drawing.indices.size()),
                                   .texture = mesh.runs[run].texture,
                                   .material = item.graphic->material,
                                   .height = height,
                                   .clip = item.clip});
        last = &drawing.batches.back();
      }
      // The mesh counts its vertices from 0, the shared buffer from the first graphic, hence the
      // shift.
      for (uint32_t i = first; i < end; ++i) drawing.indices.push_back(mesh.indices[i] + firstVertex);
      last->count += end - first;
    }
  }
}

void Interface::Draw(const Camera& camera) {
  if (camera.Name() != "UICamera") return;
  if (drawing.madeAt != changes) {
    BuildDrawing();
    drawing.madeAt = changes;
    if (!drawing.buffer) drawing.buffer = std::make_unique<DrawBuffer>();
    drawing.buffer->Write(drawing.vertices, drawing.indices);
  }
  // True while only visuals were drawn since the last clearing, so neighbouring visuals share
  // their depth and can cover each other properly. Triangles set it back.
  bool depthClean = false;
  for (const Batch& batch : drawing.batches) {
    Rectangle area;
    const Rectangle* clip = nullptr;
    if (batch.clip >= 0) {
      const Rectangle& inUnits = clips[static_cast<size_t>(batch.clip)];
      // Clips are kept in units and turned into pixels for each drawing.
      area = {ToPixels(inUnits.min), ToPixels(inUnits.max)};
      clip = &area;
    }
    if (Visual* visual = batch.visual.Get()) {
      if (!visual->visible) continue;
      // Each group of 3D objects lies above all that was drawn before it.
      if (!depthClean) ClearDrawDepth();
      depthClean = true;
      DrawVisual(camera, *visual, clip);
      continue;
    }
    // Also passes over a visual's batch when Get gave nothing, as such a batch has no triangles.
    if (batch.visual != nullptr || !batch.texture) continue;
    depthClean = false;
    drawing.buffer->Draw(camera, batch.first, batch.count, *batch.texture, batch.material.get(), batch.height, clip);
  }
}

int Interface::BatchCount() { return static_cast<int>(drawing.batches.size()); }

namespace {

Vec2 lastSize{0};

const InPhase start(Phase::Start, [] {
  SetInterfaceDrawer(Interface::Draw, [] {
    // Materials can change by themselves.
    return drawing.madeAt == Interface::Changes() &&
           std::ranges::none_of(drawing.batches, [](const Batch& batch) { return batch.material != nullptr; });
  });
  SetInterfaceTest(BelongsToInterface);
});
// A window of another shape changes every stretched rectangle.
const InPhase fit(Phase::Layout, [] {
  const Vec2 size = Interface::Size();
  // The last size starts at 0, so the first layout always goes through.
  if (size == lastSize) return;
  lastSize = size;
  for (Camera* camera : Camera::All())
    if (camera->Name() == "UICamera") camera->orthographicSize = size.y * 0.5f;
  World::Get().MarkRootsMoved();
});
// Lets go of the buffer, textures and materials in the stop phase instead of at the destruction of
// statics.
const InPhase stop(Phase::Stop, [] { drawing = Drawing(); });

}  // namespace
