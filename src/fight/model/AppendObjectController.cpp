/*
 * Finds and makes the points of a character's model that other code hangs things on, and changes
 * how its parts are drawn. Init prepares a fighter's model in a fixed order: the bones come first,
 * because the toe points are made as children of the feet found there. CopyValueToThis instead
 * fits out a model after another one, matching nodes by name through the reflected fields.
 */
#include "fight/model/AppendObjectController.h"

#include "core/MapAction.h"
#include "data/RoomInfo.h"
#include "engine/anim/animator.h"
#include "engine/render/joined.h"
#include "fight/fighter/FootprintCollision.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<AppendObjectController> registered;

void AppendObjectController::Init(PlayerControllerManager& fighter) {
  GetAllNeedBone();
  personplayercolliders = PersonObject->AllBelow<PlayerColliderController>();
  cuttleFishplayercolliders = cuttlefishObject->AllBelow<PlayerColliderController>();
  CreateFootprintCollision(fighter);
  CreateCamFlowObj();
  // Friends of the main player get no outline, and on the safe island nobody does.
  if (!fighter.PlayerInfo->IsMainPlayerFriendly && !MapAction::IsOnSafeIsland()) StandOut();
}

// Opponents are in the colour of the ink around them.
void AppendObjectController::StandOut() {
  const Ref<Joined> figure = PersonObject->Get<Joined>();
  if (!figure) return;
  figure->outline = 0.002f;
  figure->rim = Colour(1, 1, 1, 1);
}

void AppendObjectController::CopyValueToThis(const AppendObjectController& appendFrom) {
  std::map<std::string_view, SceneObject*> nodes;  // the first of each name
  Object().Walk([&](SceneObject& node) {
    // A name already present is not replaced, so the first in walking order counts. The keys are
    // views and not copies of the names, so no node may be renamed or destroyed while the map is
    // in use.
    nodes.emplace(node.Name(), &node);
    return true;
  });
  const auto follow = [&](const ::Type& type, void* own, const void* other) {
    // A reference that is empty in the other model leaves this one's own as it was.
    Tracked* const part = type.target(other);
    if (!part) return;
    auto* const component = dynamic_cast<Component*>(part);
    // Both models need the same node names: at() throws if this one has no node of that name.
    SceneObject& node = *nodes.at(component ? component->Object().Name() : dynamic_cast<SceneObject&>(*part).Name());
    if (!component) type.point(own, &node);
    // For a component, the namesake's components are tried in turn until one fits the field's
    // type. For a plain node the line above has done the work, and this loop changes nothing.
    for (Component* const same : node.Components())
      if (component && type.point(own, same)) break;
  };
  for (const Field& field : TypeOf<AppendObjectController>().fields) {
    // These two keep what they point to here. Bones and points made at run time aren't in the
    // FIELDS list, so they aren't touched either.
    if (field.name == "JiJiaObject" || field.name == "MoyuProjector") continue;
    const ::Type& type = field.type();
    // Both objects are of the same class, so one offset reaches the same field in each. The const
    // is cast away only for the arithmetic; the other model is just read.
    char *const own = reinterpret_cast<char*>(this) + field.offset,
                *const other = reinterpret_cast<char*>(const_cast<AppendObjectController*>(&appendFrom)) + field.offset;
    if (type.kind != Kind::List) {
      follow(type, own, other);
      continue;
    }
    // The list takes the other's length first, so that each item has a slot: with 2 here and 3
    // there, it ends with 3.
    type.resize(own, type.count(other));
    for (size_t i = 0; i < type.count(other); ++i) follow(type.element(), type.item(own, i), type.item(other, i));
  }
}

void AppendObjectController::GetAllNeedBone() {
  const std::pair<std::string_view, Ref<SceneObject> AppendObjectController::*> bones[] = {
      {"Bip001 Head", &AppendObjectController::Bip001Head},
      {"Bone009", &AppendObjectController::Bone009},
      {"Bip001 L Foot", &AppendObjectController::LeftToe},
      {"Bip001 R Foot", &AppendObjectController::RightToe}};
  PersonObject->Walk([&](SceneObject& node) {
    for (const auto& [name, member] : bones)
      if (node.Name() == name) this->*member = node;
    if (node.Name() == "Bip001 R Hand" && !Bip001RHand) Bip001RHand = node;  // what it holds may have hands too
    return true;
  });
}

Ref<SceneObject> AppendObjectController::MakePoint(const char* name, Ref<SceneObject> parent, Vec3 place) {
  const Ref<SceneObject> point = SceneObject::Make(name, parent);
  // The place is relative to the parent, so the point follows it.
  point->SetLocalPosition(place);
  return point;
}

// Prints are left by the player, and by whose outfit has some.
void AppendObjectController::CreateFootprintCollision(PlayerControllerManager& fighter) {
  // Calling again makes no second set of points.
  if (leftToeObj) return;
  leftToeObj = MakePoint("LeftToe", LeftToe, {-0.09f, 0, 0});
  leftfToeObj = MakePoint("leftfToe", LeftToe, {-0.09f, 0.21f, 0});
  rightToeObj = MakePoint("RightToe", RightToe, {-0.09f, 0, 0});
  rightfToeObj = MakePoint("rightfToe", RightToe, {-0.09f, 0.232f, 0});
  const Ref<RoomUserInfo> seat = fighter.PlayerInfo->ORoomUserInfo;
  // All fighters get the points, but only these get the collision on them. The seat may be
  // missing, so it is tested before its outfit is read.
  if (fighter.PlayerInfo->IsMain() || (seat && seat->UserEquips.FootEffID)) {
    leftToeObj->Add<FootprintCollision>()->Init(fighter, leftfToeObj);
    rightToeObj->Add<FootprintCollision>()->Init(fighter, rightfToeObj);
  }
  BombPosObj = MakePoint("BombPosObj", PersonObject, {0, 1, 0.68f});
  BombPosObj->SetLocalEuler({0, 270, 0});
}

void AppendObjectController::CreateCamFlowObj() { CamFlowObj = MakePoint("CamFlowObj", Object(), Vec3(0)); }
void AppendObjectController::CreatePetPosObj() {
  // Init doesn't make this point, so PetTargetObj stays empty until a caller asks for it.
  PetTargetObj = MakePoint("PetTargetObj", PersonObject, {0.56f, 1.5f, 0});
}

void AppendObjectController::SetRimColor(bool isShow) {
  IsCanBeSee = isShow;
  // Read once from a new material; parts go back to this queue when the outline is switched off.
  static const int usual = Material().queue;
  // Both forms are changed, whichever is showing, so the outline outlasts a change of form. The
  // ink-fish gets the wider line.
  const std::pair<Ref<SceneObject>, float> forms[] = {{PersonObject, 0.005f}, {cuttlefishObject, 0.007f}};
  for (const auto& [form, width] : forms)
    for (const Ref<Visual>& part : form->AllBelow<Visual>()) {
      Material& material = part->OwnMaterial();
      material.Set("_RimColor", isShow ? Colour(1, 0, 0, 1) : Colour(0, 0, 0, 1));
      material.Set("_Outline", isShow ? width : 0.0f);
      material.queue = isShow ? Material::ThroughWalls : usual;
    }
}

std::vector<Ref<Visual>> AppendObjectController::Body() const {
  std::vector<Ref<Visual>> parts;
  PersonObject->Walk([&](SceneObject& node) {
    // Leaves out the effect together with what hangs below it.
    if (node.Get<RecoveryTime>()) return false;
    if (const Ref<Visual> part = node.Get<Visual>()) parts.push_back(part);
    return true;
  });
  return parts;
}

void AppendObjectController::SetPersonObjectLocalEulerAnglesZero() { PersonObject->SetLocalEuler(Vec3(0)); }
void AppendObjectController::SetPersonObjectLocalPositionZero() { PersonObject->SetLocalPosition(Vec3(0)); }

void AppendObjectController::AddRenderToList(SceneObject& effect) {
  // Nothing here looks for duplicates: an effect added twice has its parts listed twice.
  for (const Ref<Visual>& part : effect.AllBelow<Visual>(false)) PersonEffectRenders.push_back(part);
}
