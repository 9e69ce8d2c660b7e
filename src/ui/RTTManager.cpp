/*
 * Draws models off to the side of the world into textures that windows can show. Named units are
 * live: each keeps a stage with a camera and one model until it is destroyed. Portraits are drawn
 * once on a stage of their own, copied into a plain texture and kept in GameCache under a key made
 * from the look. ShowHead puts such a portrait into a node and copes with nodes that are given
 * another player while the model still loads.
 */
#include "ui/RTTManager.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "ui/UIService.h"
#include "ui/UIWrapper.h"

namespace {

constexpr Vec3 origin{0, -10000, 0};
constexpr float interval = 50;

constexpr int headLayer = 15;
constexpr int headSize = 128;  // pixels
constexpr Vec3 headAngles{0, 197, 0};
constexpr float headFieldOfView = 25, chin = 1.09f,
                crown = 1.91f;  // what a portrait shows at least, from the ground up

Ref<Camera> MakeCamera(Ref<SceneObject> stage, Vec3 offset, Vec3 eulerAngles) {
  const Ref<SceneObject> eye = SceneObject::Make("Camera", stage);
  eye->SetLocalPosition(offset);
  eye->SetLocalEuler(eulerAngles);
  const Ref<Camera> camera = eye->Add<Camera>();
  camera->clearColour = {0, 0, 0, 0};
  // Less than the 50 units between two stages, so a camera close to its own model doesn't reach
  // the next one.
  camera->farClip = 10;
  return camera;
}

// So far away that a tall hat and a wide one fit as well.
void AimAtHead(Camera& camera, const SceneObject& figure) {
  // The camera must have its final angles by now: its right axis measures the width here, its
  // forward axis sets the distance below.
  const Vec3 right = camera.Object().DirectionToWorld({1, 0, 0});
  // Without anything above the crown, half the picture is (1.91 - 1.09) / 2 = 0.41 high, and the
  // width starts with the same value.
  float top = crown, width = (crown - chin) / 2;
  for (const Ref<MeshVisual>& part : figure.AllBelow<MeshVisual>(false)) {
    if (!part->visible || !part->mesh) continue;
    const Mat4 place = part->Object().LocalToWorld();
    for (const Vec3& point : part->mesh->positions) {
      const Vec3 at = Vec3(place * Vec4(point, 1)) - figure.Position();
      if (at.y < crown) continue;  // only what is up there may make the face smaller
      top = std::max(top, at.y + 0.02f);
      width = std::max(width, std::abs(glm::dot(at, right)) + 0.02f);
    }
  }
  // The picture is square, so one half serves both directions, and the larger need wins. A hat up
  // to 2.31 gives top 2.33 and half 0.62, unless it is wider than that.
  const float half = std::max((top - chin) / 2, width);
  // The upper edge of the picture stays at `top`; a wide hat adds room below the chin. The
  // distance is half / tan(12.5°): about 1.85 for 0.41, about 2.8 for 0.62.
  camera.Object().SetPosition(figure.Position() + Vec3(0, top - half, 0) -
                              camera.Object().ForwardAxis() * half / std::tan(glm::radians(headFieldOfView / 2)));
}

}  // namespace

// Stages

RTTUnit::RTTUnit(int width, int height, Vec3 offset, Vec3 eulerAngles, int place) {
  root = SceneObject::Make("RTTUnit");
  root->KeepAcrossScenes();
  SetPlace(place);
  camera = MakeCamera(root, offset, eulerAngles);
  AdjustRenderTarget(width, height);
}

// Camera and model hang below the root and go with it. The texture is shared, so a window that
// still holds it keeps the last picture.
RTTUnit::~RTTUnit() {
  if (root) root->Destroy();
}

// Slot 3 lies at x = 150, at the depth of all stages. Camera and model are children of the root
// and move along.
void RTTUnit::SetPlace(int newPlace) {
  place = newPlace;
  SetPosition(origin + Vec3(static_cast<float>(place) * interval, 0, 0));
}

Ref<SceneObject> RTTUnit::Root() const { return root; }
Ref<Camera> RTTUnit::RTTCamera() const { return camera; }
std::shared_ptr<Texture> RTTUnit::Texture() const { return texture; }
Ref<SceneObject> RTTUnit::Target() const { return target; }

// Giving the same model again must change nothing, as the old target is destroyed before the new
// one is taken. Null just empties the stage. Position, angles and scale that the model brought
// along are reset.
void RTTUnit::SetTarget(Ref<SceneObject> model) {
  if (!root || model == target) return;
  if (target) target->DestroyNow();
  target = model;
  if (!target) return;
  target->SetParent(root, Keep::Local);
  target->SetLocalPosition(Vec3(0));
  target->SetLocalEuler(Vec3(0));
  target->SetLocalScale(1);
}

Vec3 RTTUnit::Position() const { return root ? root->LocalPosition() : Vec3(0); }

void RTTUnit::SetPosition(Vec3 position) {
  if (root) root->SetLocalPosition(position);
}

void RTTUnit::AdjustCamera(Vec3 offset, Vec3 eulerAngles) {
  if (!camera) return;
  camera->Object().SetLocalPosition(offset);
  camera->Object().SetLocalEuler(eulerAngles);
}

// Makes a new texture. Whoever shows the old one has to fetch Texture() again.
void RTTUnit::AdjustRenderTarget(int width, int height) {
  if (camera) camera->target = texture = Texture::MakeTarget(width, height);
}

std::shared_ptr<Texture> RTTManager::CreateUnit(const std::string& name, int width, int height, Vec3 offset,
                                                Vec3 eulerAngles, Ref<SceneObject> target) {
  // This puts an empty entry into the map when the name is new, which is why the search for a slot
  // below has to check for null.
  std::unique_ptr<RTTUnit>& unit = units[name];
  if (unit) {
    // A known unit keeps its texture, so windows that show it needn't be told; width and height
    // count only for a new one.
    unit->AdjustCamera(offset, eulerAngles);
  } else {
    // The lowest slot that is free.
    int place = 1;
    // With slots 1 and 3 taken, a new stage gets 2.
    const auto taken = [&](const auto& known) { return known.second && known.second->Place() == place; };
    while (std::any_of(units.begin(), units.end(), taken)) ++place;
    unit = std::make_unique<RTTUnit>(width, height, offset, eulerAngles, place);
  }
  unit->SetTarget(target);
  return unit->Texture();
}

RTTUnit* RTTManager::GetUnit(const std::string& name) {
  const auto found = units.find(name);
  return found != units.end() ? found->second.get() : nullptr;
}

bool RTTManager::Exists(const std::string& name) { return GetUnit(name) != nullptr; }

void RTTManager::DestroyUnit(const std::string& name) { units.erase(name); }
void RTTManager::DestroyAllUnits() { units.clear(); }

// Numbers the stages anew in the order of their names, from 0 on, which closes the gaps that
// destroyed units left.
void RTTManager::Update() {
  int place = 0;
  for (const auto& [name, unit] : units) unit->SetPlace(place++);
}

// Portraits

std::string RTTManager::HeadKey(const CharacterLook& look) {
  // Two looks with the same key share one portrait, so whatever changes the picture has to be part
  // of it.
  return Format("{}_{}_{}_{}_{}_{}_{}_{}", look.sex, look.worn.TireID, look.worn.ClothID, look.body.r, look.body.g,
                look.body.b, look.characterColor, look.eyeColor);
}

std::shared_ptr<Texture> RTTManager::GetHeadTexture(const CharacterLook& look) {
  const auto known = GameCache::HeadTexs.find(HeadKey(look));
  return known == GameCache::HeadTexs.end() ? nullptr : known->second;
}

std::shared_ptr<Texture> RTTManager::GetDefaultTex() {
  return GameCache::HeadTexs.empty() ? nullptr : GameCache::HeadTexs.begin()->second;
}

void RTTManager::CreateHeadTexture(const CharacterLook& look, std::function<void(std::shared_ptr<Texture>)> ready) {
  if (const std::shared_ptr<Texture> known = GetHeadTexture(look)) return ready(known);
  CharacterLook head = look;
  // Of what is worn, only the two ids that the key names are passed on; otherwise the first look
  // drawn would decide what all others with its key show.
  head.worn = {.TireID = look.worn.TireID, .ClothID = look.worn.ClothID};
  // Made and kept also when the window closes.
  CharacterModel::Make(*LiveForEver::Instance, head, [=](Ref<SceneObject> model) {
    if (!model) return ready(nullptr);
    static int count = 0;
    const Ref<SceneObject> stage = SceneObject::Make("headObj");
    // Each portrait gets a place 5 units further on, so its model doesn't stand where an earlier
    // one stood.
    stage->SetPosition({5 * static_cast<float>(++count), 20, 0});
    model->SetParent(stage, Keep::Local);
    model->SetLocalPosition(Vec3(0));
    model->SetLocalEuler(Vec3(0));
    model->SetLayerBelow(headLayer);
    const Ref<Camera> camera = MakeCamera(stage, Vec3(0), headAngles);
    camera->fieldOfView = headFieldOfView;
    AimAtHead(*camera, *model);
    // Bit 15 alone: the camera sees just the layer that the model was moved to above.
    camera->mask = 1u << headLayer;
    camera->target = Texture::MakeTarget(headSize, headSize);
    camera->SetEnabled(false);  // one picture is enough
    camera->Draw();
    const std::shared_ptr<Texture> portrait = Texture::Make(headSize, headSize);
    // The pixels are copied because the render target belongs to the camera, which goes with the
    // stage right after.
    portrait->Write(camera->target->Read());
    stage->Destroy();
    GameCache::HeadTexs[HeadKey(look)] = portrait;
    ready(portrait);
  });
}

void RTTManager::ShowHead(Ref<UIWrapper> node, const CharacterLook& look, std::function<void()> callBack) {
  const auto show = [node](const std::shared_ptr<Texture>& picture) {
    node->SetTexture(picture);
    node->SetSprite(picture ? Sprite::Of(picture) : nullptr);
  };
  const std::string key = HeadKey(look);
  // A row may show another player by then.
  if (node && std::exchange(node->awaitedHead, key) != key) show(UIService::GetUITexture("nobody"));
  CreateHeadTexture(look, [=](const std::shared_ptr<Texture>& picture) {
    // A late portrait for a node that waits for another key by now is dropped, though it stays in
    // the cache. The callback runs in either case, also when no portrait could be made.
    if (node && picture && node->awaitedHead == key) show(picture);
    if (callBack) callBack();
  });
}
