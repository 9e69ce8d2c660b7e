/*
 * Keeps lists of the enabled visuals, cameras, lights, skies and projectors, and makes the frame's
 * picture from them. Components enter a list when enabled and leave it when disabled; the lists
 * hold plain pointers, so that pairing must hold. DrawFrame gathers what can be drawn, renders the
 * sun's shadows, then draws the cameras, those with a target first. Each camera drops what it
 * can't see, sorts the rest by queue and draws solid things, projectors, blended things, filters
 * and the interface in that order. The conversions between world, view and pixels are here too, as
 * is the merging of still scenery.
 */
#include "engine/render/renderers.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/cutaway.h"
#include "engine/render/draw.h"
#include "engine/render/gpu.h"
#include "engine/render/joined.h"
#include "engine/render/particles.h"
#include "engine/scene/engine.h"

namespace {

std::vector<Visual*> visuals;
std::vector<Camera*> cameras;
std::vector<Light*> lights;
std::vector<Sky*> skies;
std::vector<Projector*> projectors;
// These three are null until the interface sets them, and each is tested before it is called.
void (*drawInterface)(const Camera&);
bool (*interfaceStill)();
bool (*isInterface)(const Visual&);

const RegisterComponent<MeshVisual> meshVisual;
const RegisterComponent<SkinnedVisual> skinnedVisual;
const RegisterComponent<Sky> sky;
const RegisterComponent<Merged> merged;
const RegisterComponent<Light> light;
const RegisterComponent<Camera> camera;
const RegisterComponent<CameraFilter> cameraFilter;
const RegisterComponent<Cutaway> cutaway;
const RegisterComponent<Projector> projector;
const RegisterComponent<Particles> particles;
const RegisterComponent<Trail> trail;

}  // namespace

void SetInterfaceDrawer(void (*draw)(const Camera&), bool (*still)()) {
  drawInterface = draw;
  interfaceStill = still;
}
void SetInterfaceTest(bool (*belongs)(const Visual&)) { isInterface = belongs; }

// Visuals

void Visual::OnEnabled() { visuals.push_back(this); }
void Visual::OnDisabled() { std::erase(visuals, this); }

// The reference holds until the slot gets another material, so fetch it anew rather than keep it.
Material& Visual::OwnMaterial(size_t index) {
  if (materials.size() <= index) materials.resize(index + 1);
  if (own.size() <= index) own.resize(index + 1);
  // A copy of this object shares even what was its own.
  if (!own[index] || materials[index].use_count() != 1) {
    // An empty slot has a use count of 0, so it comes through here too and gets a fresh material.
    materials[index] = materials[index] ? materials[index]->Copy() : std::make_shared<Material>();
    own[index] = true;
  }
  return *materials[index];
}

std::shared_ptr<const Material> Visual::SharedMaterial(size_t index) const {
  return index < materials.size() ? materials[index] : nullptr;
}

void Visual::SetMaterial(std::shared_ptr<Material> material, size_t index) {
  if (materials.size() <= index) materials.resize(index + 1);
  // The new material may be shared, so the next OwnMaterial() has to copy it again. A slot beyond
  // the end of `own` counts as not owned.
  if (index < own.size()) own[index] = false;
  materials[index] = std::move(material);
}

void Visual::BakeSkylight(int pixels) {
  // Visuals of other kinds, or without a mesh, are left as they are. The bake uses the object's
  // place at this moment.
  if (auto* const whole = dynamic_cast<MeshVisual*>(this); whole && whole->mesh)
    lightmap = Gpu::BakeSkylight(*whole->mesh, Object().LocalToWorld(), pixels);
}

// Bones found by name are kept in `bones`, so the search is repeated only for those still missing.
// A bone that isn't found takes the place of the visual's own object.
std::vector<Mat4> SkinnedVisual::BonePlaces() {
  const size_t count = mesh ? mesh->bones.size() : 0;
  if (bones.size() != count) bones.resize(count);
  const SceneObject& home = rootBone ? *rootBone : Object().Parent() ? *Object().Parent() : Object();
  std::vector<Mat4> places(count, Object().LocalToWorld());
  for (size_t i = 0; i < count; ++i) {
    if (!bones[i])
      home.Walk([&](SceneObject& below) {
        // Testing bones[i] here keeps the first match if several objects have the same name.
        if (!bones[i] && below.Name() == mesh->bones[i]) bones[i] = below;
        return !bones[i];
      });
    // Read from right to left: the bind pose takes a point from the mesh's space to the bone's,
    // and the bone takes it to the world.
    if (bones[i]) places[i] = bones[i]->LocalToWorld() * (i < mesh->bindPoses.size() ? mesh->bindPoses[i] : Mat4(1));
  }
  return places;
}

// Gives all of the part's corners one colour, whatever colours it brings. With 100 corners present
// and 20 added, the colours are cut or filled to 100, then filled to 120 with `colour`.
static void Append(Mesh& all, const Mesh& part, const Mat4& place, Colour colour) {
  const size_t before = all.positions.size();
  all.colours.resize(before);
  all.Append(part, place);
  all.colours.resize(before);
  all.colours.resize(all.positions.size(), colour);
}

// Gathers the lit and the opaque unlit shapes below into one mesh per square, and switches the
// originals off. Squares let the view test drop distant parts of the scenery, which a single mesh
// would not allow.
void Merged::OnCreated() {
  constexpr int Behind = 2500;     // after what stands before it, which hides most of it
  constexpr float Wide = 64;       // metres of a square, of which all is drawn or nothing
  constexpr float Unseen = 0.01f;  // metres by which a shape may be off
  struct Square {
    std::shared_ptr<Mesh> whole = std::make_shared<Mesh>(), afar = std::make_shared<Mesh>();
  };
  std::map<std::pair<int, int>, Square> squares;
  const Mat4 toHere = glm::inverse(Object().LocalToWorld());
  for (const Ref<MeshVisual>& part : Object().AllBelow<MeshVisual>(false)) {
    const std::shared_ptr<const Material> material = part->SharedMaterial();
    const Colour colour = material ? material->GetColour("_Color") : Colour();
    const bool shines = material && material->shader == "unlit" && colour.a >= 1;
    if (material && material->shader != "lit" && !shines) {
      // Other materials can't be merged. Their shapes stay separate and come just after the merged
      // ones, at 2501; Queue() still lifts those that blend to 3000. OwnMaterial() keeps the
      // change from other users of the material.
      part->OwnMaterial().queue = Behind + 1;
      continue;
    }
    if (!part->mesh) continue;
    const Mat4 place = toHere * part->Object().LocalToWorld();
    Vec3 min, max;
    part->mesh->Bounds(min, max);
    // The middle of its box decides the square, and the shape goes there whole even if it sticks
    // out. Rounding is downwards: 70 m falls in square 1, -10 m in square -1.
    const Vec3 middle = Vec3(place * Vec4((min + max) * 0.5f, 1)) / Wide;
    const Square& square = squares[{Truncate(std::floor(middle.x)), Truncate(std::floor(middle.z))}];
    // Alpha tells the two kinds apart in the merged mesh: 0 for unlit, 1 for lit.
    const Colour seen = colour.Alpha(shines ? 0 : 1);
    // The largest stretch of the three axes, kept above zero because it is divided by. An error of
    // 0.15 at scale 3 allows 0.05 in the mesh's own units.
    const float scale = std::max({glm::length(place[0]), glm::length(place[1]), glm::length(place[2]), 0.01f});
    const auto within = [&](float metres) {
      return part->mesh->coarse ? part->mesh->coarse(metres / scale) : part->mesh;
    };
    Append(*square.whole, *within(Unseen), place, seen);
    // Shapes with a diagonal of 0.3 m or less are left out of the distant mesh altogether.
    if (glm::distance(min, max) * scale > 2 * MeshVisual::Off)
      Append(*square.afar, *within(MeshVisual::Off), place, seen);
    // Left on, it would be drawn a second time on top of its merged copy.
    part->SetEnabled(false);
  }
  // All squares share one material, so DrawCamera sorts them by distance and the near ones hide
  // those behind.
  const auto material = std::make_shared<Material>();
  material->shader = "scenery";
  material->queue = Behind;
  for (const auto& [place, square] : squares) {
    MeshVisual& visual = *Object().Add<MeshVisual>();
    visual.mesh = square.whole;
    visual.afar = square.afar;
    visual.SetMaterial(material);
  }
}

void Sky::OnEnabled() {
  Visual::OnEnabled();
  skies.push_back(this);
  // A sky with materials keeps them, also when switched on again. The two colours are read only
  // here, so later changes belong in the material.
  if (!materials.empty()) return;
  const auto day = std::make_shared<Material>();
  day->shader = "sky";
  day->Set("_Color", above);
  day->Set("_TintColor", horizon);
  SetMaterial(day);
}

void Sky::OnDisabled() {
  Visual::OnDisabled();
  std::erase(skies, this);
}

Colour Sky::Haze() {
  return skies.empty() ? Colour{0.79f, 0.93f, 1, 1} : skies.front()->SharedMaterial()->GetColour("_TintColor");
}

// Lights and cameras

bool FineDrawing::IsCheap() { return Gpu::HasCard(); }
void FineDrawing::Set(bool on) { Gpu::fine = on; }
void FineDrawing::SoftenEdges(bool on) { Gpu::SetSoftEdges(on); }

void Light::OnEnabled() { lights.push_back(this); }
void Light::OnDisabled() { std::erase(lights, this); }
// The list is in order of enabling: a sun that is switched off and on again goes to the end, and
// another light takes over.
const Light* Light::Sun() { return lights.empty() ? nullptr : lights.front(); }

void Camera::OnEnabled() { cameras.push_back(this); }
void Camera::OnDisabled() { std::erase(cameras, this); }
const std::vector<Camera*>& Camera::All() { return cameras; }

Ref<Camera> Camera::Main() {
  for (Camera* camera : cameras)
    if (camera->Object().Tag() == "MainCamera") return camera;
  return {};
}

Vec2 Camera::PixelSize() const {
  // The view is a fraction of the whole, so half the width of a 1920 by 1080 screen gives 960 by
  // 1080.
  const Vec2 whole = target ? Vec2(target->Width(), target->Height()) : Vec2(Screen::Width(), Screen::Height());
  return view.Size() * whole;
}

float Camera::Aspect() const {
  const Vec2 size = PixelSize();
  // A view without height counts as square, which avoids a division by zero.
  return size.y > 0 ? size.x / size.y : 1;
}

Mat4 Camera::ViewMatrix() const {
  // Without the object's scale.
  const Quat turn = glm::inverse(Object().Rotation());
  // glm::translate multiplies on the right, so a point is first moved relative to the camera and
  // then turned.
  return glm::translate(glm::mat4_cast(turn), -Position());
}

// Left-handed, so that +z lies ahead, with depth from -1 to 1 as OpenGL has it by default.
Mat4 Camera::ProjectionMatrix() const {
  if (orthographic) {
    const float half = orthographicSize, wide = half * Aspect();
    return glm::orthoLH_NO(-wide, wide, -half, half, nearClip, farClip);
  }
  return glm::perspectiveLH_NO(glm::radians(fieldOfView), Aspect(), nearClip, farClip);
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
  const Vec4 seen = ViewMatrix() * Vec4(point, 1);
  const Vec4 clip = ProjectionMatrix() * seen;
  // In perspective w is the distance ahead, which is 0 for points level with the eye; the tiny
  // value avoids dividing by it.
  const float w = clip.w != 0 ? clip.w : 1e-6f;
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
  // Half the height of what is seen at that distance: 60 degrees at 10 m give 0.577 * 10 = 5.77 m.
  // In perspective a distance of 0 puts every point at the camera itself.
  const float half = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) * 0.5f) * point.z;
  const Vec3 seen((point.x * 2 - 1) * half * Aspect(), (point.y * 2 - 1) * half, point.z);
  return Position() + Object().Rotation() * seen;
}

// Of a target's own pixels, or the screen's.
static Vec2 Origin(const Camera& camera) {
  return camera.view.min * (camera.target ? Vec2(camera.target->Width(), camera.target->Height())
                                          : Vec2(Screen::Width(), Screen::Height()));
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  const Vec3 seen = WorldToViewport(point);
  return Vec3(Origin(*this) + Vec2(seen) * PixelSize(), seen.z);
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  // The view's corner comes off before the division: in the right half of a 1920 wide screen,
  // pixel 1440 becomes (1440 - 960) / 960 = 0.5.
  return ViewportToWorld(Vec3((Vec2(point) - Origin(*this)) / PixelSize(), point.z));
}

Camera::Line Camera::RayThroughViewport(Vec2 point) const {
  if (orthographic) return {ViewportToWorld(Vec3(point, 0)), Object().ForwardAxis()};
  // Distance 1 serves only to get a direction; at 0 all points would coincide with the eye.
  // Orthographic rays are parallel instead, and start beside the camera.
  return {Position(), Normalise(ViewportToWorld(Vec3(point, 1)) - Position())};
}

Camera::Line Camera::RayThroughScreen(Vec2 pixel) const {
  return RayThroughViewport((pixel - Origin(*this)) / PixelSize());
}

void CameraFilter::OnEnabled() { begun = Time::Now(); }
float CameraFilter::Seconds() const { return static_cast<float>(Time::Now() - begun); }

void Projector::OnEnabled() { projectors.push_back(this); }
void Projector::OnDisabled() { std::erase(projectors, this); }

// The picture of one camera

namespace {

// False means that no box is known, as for particles and trails. Sees() then keeps the visual,
// while Takes() refuses it.
bool Bounds(const Visual& visual, Vec3& min, Vec3& max) {
  if (auto* mesh = dynamic_cast<const MeshVisual*>(&visual)) {
    if (!mesh->mesh) return false;
    mesh->mesh->Bounds(min, max);
    return true;
  }
  if (auto* skinned = dynamic_cast<const SkinnedVisual*>(&visual)) {
    if (!skinned->mesh) return false;
    skinned->mesh->Bounds(min, max);
    // Limbs reach out of the pose in which the mesh was made.
    const Vec3 room = (max - min) * 0.5f;
    // Half the size is added on both sides, so a figure 2 m high gets a box of 4 m.
    min -= room;
    max += room;
    return true;
  }
  return false;
}

// Whether the box lies outside one side of the view.
bool OutOfSight(const Mat4& viewProjection, const Mat4& place, Vec3 min, Vec3 max) {
  const Mat4 all = viewProjection * place;
  // Counts the corners beyond each of the six sides. Only all eight beyond the same side hide the
  // box, so one past a corner of the view may be kept, but nothing visible is dropped. Comparing
  // with w instead of dividing by it also works for corners behind the eye.
  int outside[6] = {};
  for (int corner = 0; corner < 8; ++corner) {
    // The bits of the number choose the corner: 5 is 101 in binary, so max x, min y and max z.
    const Vec4 clip = all * Vec4(corner & 1 ? max.x : min.x, corner & 2 ? max.y : min.y, corner & 4 ? max.z : min.z, 1);
    for (int axis = 0; axis < 3; ++axis) {
      outside[axis * 2] += clip[axis] < -clip.w;
      outside[axis * 2 + 1] += clip[axis] > clip.w;
    }
  }
  return std::any_of(std::begin(outside), std::end(outside), [](int count) { return count == 8; });
}

// Visuals of the interface are left out here because drawInterface draws them later, after the
// filters.
bool LooksAt(const Camera& camera, const Visual& visual) {
  return camera.mask >> visual.Object().Layer() & 1 && !(isInterface && isInterface(visual)) &&
         !(camera.leftOut && visual.Object().IsBelow(*camera.leftOut));
}

// The matrix need not be the camera's own: DrawShadows passes the sun's box, while layers and
// `leftOut` still go by the camera.
bool Sees(const Camera& camera, const Mat4& viewProjection, const Visual& visual) {
  if (!visual.visible || !LooksAt(camera, visual)) return false;
  if (dynamic_cast<const Sky*>(&visual))
    return !camera.orthographic && camera.clear == CameraClear::Colour && camera.clearColour.a == 1;
  Vec3 min, max;
  return !Bounds(visual, min, max) || !OutOfSight(viewProjection, visual.Object().LocalToWorld(), min, max);
}

bool Sees(const Camera& camera, const Mat4& viewProjection, const Joined::Group& group) {
  // The first part stands for the group in the tests of layer, interface and `leftOut`. The
  // group's box is already in world space, hence the identity matrix below.
  const MeshVisual& first = *group.parts[0];
  return LooksAt(camera, first) && !OutOfSight(viewProjection, Mat4(1), group.min, group.max);
}

// Solid things stay below 3000, the sky comes after them at 2999, and blending starts at 3000. An
// "unlit" material with queue 2501 is lifted to 3000, while "scenery" keeps its 2500.
int Queue(const Visual& visual) {
  if (dynamic_cast<const Sky*>(&visual)) return 2999;
  if (!visual.materials.empty() && visual.materials[0]) {
    const Material& material = *visual.materials[0];
    static constexpr std::string_view solid[] = {"lit", "ink", "sea", "scenery"};
    const bool blends = std::ranges::find(solid, material.shader) == std::end(solid);
    return blends && material.queue < 3000 ? 3000 : material.queue;
  }
  return dynamic_cast<const MeshVisual*>(&visual) || dynamic_cast<const SkinnedVisual*>(&visual) ? 2000 : 3000;
}

// What a projector reaches, as -1..1.
Mat4 BoxOf(const Projector& projector) {
  const SceneObject& object = projector.Object();
  // Only the x scale counts, for the width as for the reach: size 0.5 at scale 2 covers 1 m to
  // each side.
  const float half = projector.size * object.Scale().x, far = projector.reach * object.Scale().x;
  const Mat4 toProjector = glm::translate(glm::mat4_cast(glm::inverse(object.Rotation())), -object.Position());
  return glm::orthoLH_NO(-half, half, -half, half, 0.0f, far) * toProjector;
}

// The projector's box takes the part of a view matrix here, so OutOfSight() serves for both.
bool Takes(const MeshVisual& visual, const Projector& projector, const Mat4& box) {
  Vec3 min, max;
  return projector.mask >> visual.Object().Layer() & 1 && Bounds(visual, min, max) &&
         !OutOfSight(box, visual.Object().LocalToWorld(), min, max);
}

// All that cameras may see.
struct Drawn {
  // Members are set before the constructor's body runs, so the groups are brought up to date
  // before Joined::Draws() is asked about single visuals.
  std::vector<Joined::Group*> groups = Joined::Follow();
  std::vector<Visual*> single;
  Drawn() {
    std::ranges::copy_if(visuals, std::back_inserter(single),
                         [](const Visual* visual) { return visual->visible && !Joined::Draws(*visual); });
  }
};

void DrawCamera(const Camera& camera, const Drawn& drawn) {
  Gpu::BeginCamera(camera);
  const Mat4 viewProjection = camera.ProjectionMatrix() * camera.ViewMatrix();
  struct Item {
    int queue;
    float distance;
    const void* material;
    Visual* visual;
    Joined::Group* group;
  };
  std::vector<Item> items;
  const Vec3 eye = camera.Position();
  const auto add = [&](Visual& visual, Joined::Group* group) {
    const Vec3 away = visual.Position() - eye;
    // The squared distance sorts just like the distance itself and needs no root.
    items.push_back({Queue(visual), glm::dot(away, away), visual.SharedMaterial().get(), &visual, group});
  };
  for (Visual* visual : drawn.single)
    if (Sees(camera, viewProjection, *visual)) add(*visual, nullptr);
  for (Joined::Group* group : drawn.groups)
    if (Sees(camera, viewProjection, *group)) add(*group->parts[0], group);
  // Blended things go from far to near, so that each mixes with what lies behind it. Solid ones
  // are grouped by material to save switches, then go from near to far so that hidden pixels can
  // be skipped.
  std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) {
    if (a.queue != b.queue) return a.queue < b.queue;
    if (a.queue >= 3000) return a.distance > b.distance;
    return a.material != b.material ? a.material < b.material : a.distance < b.distance;
  });
  const auto blended = std::find_if(items.begin(), items.end(), [](const Item& item) { return item.queue >= 3000; });
  const auto draw = [&](const Item& item) {
    item.group ? Gpu::Draw(camera, *item.group) : Gpu::Draw(camera, *item.visual);
  };
  // Works only on the sorted items. Those of this queue are drawn twice: once with ShowHidden on,
  // when the queues before them are already in the picture, and once more in the usual way below.
  const auto through = std::ranges::equal_range(items.begin(), blended, Material::ThroughWalls, {}, &Item::queue);
  std::for_each(items.begin(), through.begin(), draw);
  if (!through.empty()) {
    Gpu::ShowHidden(true);
    std::ranges::for_each(through, draw);
    Gpu::ShowHidden(false);
  }
  std::for_each(through.begin(), blended, draw);
  // Projectors come after the solid things, which take their pictures, and before the blended
  // ones, which must lie over them.
  for (const Projector* projector : projectors) {
    if (!(camera.mask >> projector->Object().Layer() & 1)) continue;
    const Mat4 box = BoxOf(*projector);
    const auto project = [&](const Visual* visual) {
      if (const auto* mesh = dynamic_cast<const MeshVisual*>(visual); mesh && Takes(*mesh, *projector, box))
        Gpu::Project(camera, *projector, box, *mesh);
    };
    for (auto item = items.begin(); item != blended; ++item)
      if (!item->group)
        project(item->visual);
      else if (projector->mask >> item->visual->Object().Layer() & 1)
        for (const MeshVisual* part : item->group->parts)
          if (Joined::Shows(*part)) project(part);
  }
  std::for_each(blended, items.end(), draw);
  Gpu::DrawQuads(camera);
  for (Component* component : camera.Object().Components())
    if (const auto* filter = dynamic_cast<const CameraFilter*>(component); filter && filter->ActiveAndEnabled()) {
      // With filters, EndCamera() is called once for each and again at the end, so it has to bear
      // several calls after one BeginCamera().
      Gpu::EndCamera(camera);
      Gpu::DrawFilter(*filter);
    }
  if (drawInterface) drawInterface(camera);
  Gpu::EndCamera(camera);
}

// The shadows that the main camera may see, in steps of a pixel: their edges stand still while it moves.
void DrawShadows(const Drawn& drawn) {
  const Light* sun = Light::Sun();
  const Ref<Camera> eye = Camera::Main();
  if (!sun || !eye || sun->reach <= 0 || !Gpu::fine) return Gpu::NoShadows();
  // The width of one shadow pixel: a reach of 40 gives 80 m / 2048, about 0.039 m.
  const float reach = sun->reach, step = 2 * reach / 2048;
  const Quat turn = glm::inverse(sun->Object().Rotation());
  // Flattened, so looking up or down doesn't shift the box. Its middle lies 0.7 of the reach
  // ahead, 28 m of 40, which spends less of it behind the camera.
  const Vec3 ahead = eye->Object().ForwardAxis() * Vec3(1, 0, 1);
  Vec3 middle = turn * (eye->Position() + Normalise(ahead) * reach * 0.7f);
  // Rounded in the sun's own space, where x and y run along the pixels. Depth needs no rounding,
  // as it doesn't move their edges.
  middle.x = std::round(middle.x / step) * step;
  middle.y = std::round(middle.y / step) * step;
  const Mat4 box = glm::orthoLH_NO(middle.x - reach, middle.x + reach, middle.y - reach, middle.y + reach,
                                   middle.z - 2 * reach, middle.z + 2 * reach) *
                   glm::mat4_cast(turn);
  Gpu::BeginShadows(box);
  for (Visual* visual : drawn.single)
    if (Queue(*visual) < 2999 && Sees(*eye, box, *visual)) Gpu::DrawShadow(*visual);
  for (Joined::Group* group : drawn.groups)
    if (Queue(*group->parts[0]) < 2999 && Sees(*eye, box, *group)) Gpu::DrawShadow(*group);
  Gpu::EndShadows();
}

void DrawCameras() {
  const Drawn drawn;
  DrawShadows(drawn);
  Gpu::ClearScreen();
  // A copy is sorted, because Main() relies on the order of enabling. The stable sort keeps that
  // order for cameras of equal depth.
  std::vector<Camera*> order = cameras;
  std::stable_sort(order.begin(), order.end(), [](const Camera* a, const Camera* b) {
    // What others show is drawn first.
    return (a->target != nullptr) != (b->target != nullptr) ? a->target != nullptr : a->depth < b->depth;
  });
  for (const Camera* camera : order) DrawCamera(*camera, drawn);
}

// Without 3D objects the screen changes only with the interface, and the cards can rest.
bool NothingMoved() {
  static std::vector<Camera*> drawn;
  static uint32_t pictures = 0;
  // TakeLost() stands last because asking resets it; it is asked only when all else is still.
  const bool still = visuals.empty() && drawn == cameras && pictures == Texture::Writes() && interfaceStill &&
                     interfaceStill() && !Screen::TakeLost();
  drawn = cameras;
  pictures = Texture::Writes();
  return still;
}

void DrawFrame() {
  // NothingMoved() remembers what it compares, so it comes last: changes made while the screen is
  // kept are still noticed afterwards.
  if (!Gpu::Ready() || Screen::Kept() || NothingMoved()) return;
  DrawCameras();
  Gpu::Present();
}

const InPhase start(Phase::Start, Gpu::Start, -100);
const InPhase draw(Phase::Draw, DrawFrame);
const InPhase stop(Phase::Stop, Gpu::Stop, 100);

}  // namespace

void Camera::Draw() const {
  // Gathers everything anew for this one camera and doesn't renew the shadows.
  if (Gpu::Ready()) DrawCamera(*this, {});
}

bool Visual::DrawnSinceLastFrame() const {
  // A visual drawn in frame 41 still counts when asked in frame 42, before that frame is drawn.
  // The start value of -10 keeps a new one from counting in the first frames.
  if (Gpu::Ready() && !Screen::Kept()) return lastDrawnFrame >= Time::Frame() - 1;
  // Nothing is being drawn, so the enabled cameras are asked whether they would see it.
  return ActiveAndEnabled() && std::any_of(cameras.begin(), cameras.end(), [this](const Camera* camera) {
           return Sees(*camera, camera->ProjectionMatrix() * camera->ViewMatrix(), *this);
         });
}

// Neither asks Kept() nor presents, so a picture can be taken while the window stays as it is.
std::shared_ptr<Texture> Screen::Picture() {
  // What was presented can't be read any more, so it is drawn once more.
  if (Gpu::Ready()) DrawCameras();
  auto picture = Texture::Make(Width(), Height());
  picture->Write(Gpu::ReadScreen());
  return picture;
}

bool Screen::Save(const std::string& path) {
  return Files::Write(path, std::span<const uint8_t>(Picture()->EncodePng()));
}
