/*
 * Ties named events of animation clips to replaceable callbacks, and steers the hands and the
 * weapon's mount. The handlers are set up once, on creation, and look into their slot only when
 * the event fires, so game code may fill it at any time before. For the weapon, InitRecoilForce
 * has to come first: it finds the mount and the grips, and without a mount the aiming methods do
 * nothing. Point then tilts the mount, and SetHands decides how strongly the arms follow the
 * grips.
 */
#include "fight/model/AnimationEventController.h"

#include "data/GameCache.h"
#include "data/Skill.h"
#include "engine/anim/animator.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/SkillKinds.h"

static const RegisterComponent<AnimationEventController> registered;
static const RegisterComponent<AnimationEvent> registeredFinish;

namespace {

using E = AnimationEventController;

// The slot is a pointer to a member, so one table serves each controller.
struct ClipEvent {
  const char* name;
  E::CallBack E::* slot;
  bool once = false;  // empties the slot
};
// Three names run fireCallBack, but BrushPenFireEvent leaves it filled for the next time.
// Registering names can mislead: BrushFireAddEvent fills the slot of FireEndEvent, and
// BrushAddFireEvent that of BrushFireOnce.
constexpr ClipEvent Events[] = {
    {"FireEvent", &E::fireCallBack, true},
    {"BrushFireEvent", &E::fireCallBack, true},
    {"BrushPenFireEvent", &E::fireCallBack},
    {"FireEndEvent", &E::FireEndCallBack, true},
    {"BrushFireOnce", &E::BrushFireOnceEvent, true},
    {"ChangeWeapon", &E::ChangeWeaponCallBack, true},
    {"ThrowEvent", &E::ThrowCallBack},
    {"FengHouEvent", &E::FengHouPaoCallBack},
    {"MonsterFireEvent", &E::MonsterFireCallBack},
    {"TowerAttackEvent", &E::TowerAttackCallBack},
    {"TowerUpEvent", &E::TowerUpCallBack},
    {"TowerDownEvent", &E::TowerDownCallBack},
    {"PlaceEvent", &E::PlaceCallBack},
    {"HitFloor", &E::HitFloorCallBack},
    {"HackerSkillEvent", &E::HackerSkillCallBack},
    {"Skill_InkinessEvent", &E::InkinessCallBackThrow},
    {"BiologicalBombUp", &E::BiologicalCallBackUp},
    {"BiologicalBombThrow", &E::BiologicalCallBackThrow},
    {"BlackHole", &E::BlackHoleCallBack},
    {"FearBombThrow", &E::FearBombCallBackThrow},
    {"IceBombThrow", &E::IceBombCallBackThrow},
    {"ShowGZ", &E::ShowGZCallBack},
    {"ShowWeapon", &E::ShowWeaponCallBack},
    {"ShowPerson", &E::ShowPersonCallBack},
    {"Hide", &E::HideCallBack},
    {"ShowFish", &E::ShowFishCallBack},
    {"FishFly", &E::FishFlyCallBack},
    {"FishHumanFly", &E::FishHumanFlyCallBack},
    {"ActSkill1", &E::Skill1CallBack},
    {"MasterJump", &E::MasterJumpCallBack},
    {"SecondJump", &E::SecondJumpCallBack},
    {"JumpOver", &E::JumpOverCallBack},
    {"ClusterBombEvent", &E::ClusterBombCallback},
};

}  // namespace

void AnimationEventController::OnCreated() {
  const Ref<Animator> animator = Get<Animator>();
  if (!animator) return;
  for (const ClipEvent& event : Events)
    animator->On(event.name, *this, [this, &event](const std::string&) {
      // Called through a copy, so a callback that replaces its own slot doesn't destroy the
      // function that is running.
      const CallBack callBack = this->*event.slot;
      if (callBack) callBack();
      // Emptied after the call, so a callback can't refill its own once slot from within.
      if (event.once) this->*event.slot = {};
    });
}

// finishAction is looked up at each end of the clip and stays set, so it runs again until somebody
// replaces it.
void AnimationEvent::OnCreated() {
  if (const Ref<Animator> animator = Get<Animator>())
    animator->On("OnFinish", *this, [this](const std::string&) {
      if (finishAction) finishAction();
    });
}

void AnimationEventController::BiologicalBombAddEvent(CallBack up, CallBack thrown) {
  BiologicalCallBackUp = std::move(up);
  BiologicalCallBackThrow = std::move(thrown);
}

// Replaces all five at once: an empty argument silences its event.
void AnimationEventController::ToHumanAddEvent(CallBack showCan, CallBack showWeapon, CallBack showPerson,
                                               CallBack hide, CallBack showFish) {
  ShowGZCallBack = std::move(showCan);
  ShowWeaponCallBack = std::move(showWeapon);
  ShowPersonCallBack = std::move(showPerson);
  HideCallBack = std::move(hide);
  ShowFishCallBack = std::move(showFish);
}

void AnimationEventController::MasterJumpAddEvent(CallBack jump, CallBack second, CallBack over) {
  MasterJumpCallBack = std::move(jump);
  SecondJumpCallBack = std::move(second);
  JumpOverCallBack = std::move(over);
}

// The weapon

void AnimationEventController::InitRecoilForce(const Skill& skill) {
  // Must run before targetTransform changes, so that the mount of the previous weapon is left
  // level.
  StopIKRotation();
  const Ref<AppendObjectController> nodes = Object().GetAbove<AppendObjectController>();
  // Names a member of AppendObjectController, so the kind of skill chooses which node is the
  // mount.
  const auto mount = SkillKind::Of(skill).shot.mount;
  targetTransform = nodes && mount ? (*nodes).*mount : nullptr;
  if (static_cast<SkillEnums>(skill.SkillEnum) == SkillEnums::Zliudanpao) isLeftHandEffect = false;
  if (!targetTransform) return;
  // The grips are nested: the mount's first child is for the right hand, and that one's first
  // child, if there is one, for the left.
  const Ref<SceneObject> rightGrip = targetTransform->Child(0);
  const auto limb = [&](Ref<TwoBoneLimb>& hand, const char* side, Ref<SceneObject> grip) {
    if (!grip) return;
    // The arm's bones are searched by name once; for later weapons only the target changes.
    if (!hand) {
      hand = Object().Add<TwoBoneLimb>();
      Object().Walk([&](SceneObject& bone) {
        if (bone.Name() == Format("Bip001 {} UpperArm", side)) hand->root = bone;
        if (bone.Name() == Format("Bip001 {} Forearm", side)) hand->joint = bone;
        if (bone.Name() == Format("Bip001 {} Hand", side)) hand->tip = bone;
        return true;
      });
    }
    hand->target = grip;
  };
  limb(rightHand, "R", rightGrip);
  limb(leftHand, "L", rightGrip->ChildCount() ? Ref<SceneObject>(rightGrip->Child(0)) : nullptr);
  // The hands stay with the clip until one of the Begin methods gives them weight.
  SetHands(0, 0, 0, 0);
}

// Up or down; the fighter turns by himself.
void AnimationEventController::Point(Vec3 direction, float factor) {
  constexpr float Most = 60;  // degrees
  // The angle above the horizon: direction (0, 1, 1) gives 45 degrees. With factor 1.5 that is
  // 67.5, cut to 60, and upwards is a negative turn about x. Callers make sure that there is a
  // mount.
  const float up = glm::degrees(std::atan2(direction.y, glm::length(Vec2(direction.x, direction.z))));
  targetTransform->SetLocalEuler({-std::clamp(up * factor, -Most, Most), 0, 0});
}

void AnimationEventController::BeginRecoilForce(Vec3 direction) {
  if (!targetTransform) return;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // True only for the controller on the main player's own fighter. There the tilt is exaggerated,
  // 20 degrees becoming 30, and the hands follow the grips less firmly than on others.
  const bool isOwn = own && own->AnimatorController && own->AnimatorController->animationEventController.Get() == this;
  Point(direction, isOwn ? 1.5f : 1);
  if (isOwn)
    SetHands(0.5f, 0.7f, 0.5f, 0.5f);
  else
    SetHands(1, 1, 1, 1);
}

void AnimationEventController::BeginIKRotation(Vec3 direction) {
  if (!targetTransform) return;
  Point(direction);
  // Once a launcher has been held, the left hand stays with the clip.
  const float left = isLeftHandEffect ? 0.9f : 0;
  SetHands(0.9f, 0.9f, left, left);
}

// Only the hands are set; the mount keeps whatever tilt it had.
void AnimationEventController::BeginIKRotationOfBrush() {
  if (targetTransform) SetHands(0.9f, 0.9f, 0.9f, 0.9f);
}

// Undoes both halves of aiming: the mount is level again and the arms are released.
void AnimationEventController::StopIKRotation() {
  if (!targetTransform) return;
  targetTransform->SetLocalEuler(Vec3(0));
  SetHands(0, 0, 0, 0);
}

void AnimationEventController::SetHands(float rightPosition, float rightRotation, float leftPosition,
                                        float leftRotation) {
  // A limb exists only after InitRecoilForce has found a grip for it, so either hand may be
  // missing.
  if (rightHand) rightHand->positionWeight = rightPosition, rightHand->rotationWeight = rightRotation;
  if (leftHand) leftHand->positionWeight = leftPosition, leftHand->rotationWeight = leftRotation;
}
