/*
 * Moves a fighter and keeps its figure in step with the ground. Input calls store the stick, and
 * once a frame UpdateModel turns it into walking, climbing or falling. These steps share
 * moveDirection, the velocity that goes to the character controller at the end. A fighter whose
 * oLeftJoyOperating is set skips all that and merely has its ink-fish laid out. Init must come
 * first, as the later calls rely on pcm and on the drop it finds.
 */
#include "fight/fighter/RPCPlayerManager.h"

#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/CharacterMotor.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<RPCPlayerManager> registered;

namespace {

// Together with AirPace this sets the height of a jump: a leap of 6 starts at 6.48 after Springs
// and rises 6.48 * 6.48 / 24, about 1.75 units.
constexpr float Gravity = 24;
constexpr float Springs = 1.08f;                     // the push of the legs, up and ahead
constexpr float AirPace = 2;                         // in the air everything goes twice as fast, up, down and ahead
constexpr float HighFall = 1.4f, NearGround = 0.6f;  // units over the ground
constexpr float PullSpeed = 6;
constexpr float Steep = 70;  // degrees: a wall that an ink-fish climbs
constexpr LayerMask Standing = SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer;

// Answers -1 when there is nothing to stand on within 1000 units, so callers must test for it
// before they compare heights.
float HeightOverGround(Vec3 position) {
  const Hit ground = Physics::Ray(position, -Up, 1000, Standing);
  return ground ? ground.distance : -1;
}

}  // namespace

void RPCPlayerManager::Init(PlayerControllerManager& fighter) {
  pcm = fighter;
  FishToPersonObj = Object().Find("BianShen");
  for (const Ref<Visual>& part : FishToPersonObj->AllBelow<Visual>())
    part->OwnMaterial().Set("_Color", pcm->PlayerInfo->SelfTrueColor());
  // Must be found before BindForms, which hangs its events on this animator.
  change = FishToPersonObj->GetBelow<Animator>();
  BindForms();
  pcm->appendObjectController->cuttlefishObject->SetActive(false);
  FishToPersonObj->SetActive(false);
  // Other fighters get neither the motor with its reports of water and train nor the lines on own
  // ink.
  if (!pcm->PlayerInfo->IsMain()) return;
  AddCharacterMotor();
  // White: they lie on ink of his own.
  ownInkLines = EffectRecoveryManager::ShowOn(pcm->appendObjectController->cuttlefishObject,
                                              EffectRecoveryManager::GetEffectObject("Dynamic_Line"));
  if (ownInkLines) ownInkLines->SetActive(false);
}

void RPCPlayerManager::AddCharacterMotor() {
  CharacterMotor& motor = *Object().GetOrAdd<CharacterMotor>();
  motor.AddFallingToWaterAction([this] { FaillingToWater(); });
  motor.AddHitByTrainAction([this] { HitByTrain(); });
}

// Input

void RPCPlayerManager::LeftStart(Vec2 direction) {
  isMove = true;
  // How far the stick is pushed does not count here, only where to. SetVec takes its vector as it
  // is and leaves isMove alone.
  moveVec = Normalise(direction);
}

void RPCPlayerManager::LeftEnd() {
  isMove = false;
  moveVec = Vec2(0);
  // Told at once, because UpdateMove gives the animator a speed only while isMove is set.
  pcm->AnimatorController->SetSpeed(Vec2(0));
}

void RPCPlayerManager::SetVec(Vec2 direction) { moveVec = direction; }

void RPCPlayerManager::Turn(Vec2 degrees) {
  Object().SetRotation(AngleAxis(degrees.x, Up) * Object().Rotation());
  if (const Ref<CameraFlowFighting> camera = LiveForEver::CameraFlow) camera->Tilt(degrees.y);
}

void RPCPlayerManager::RotateCamera(Vec2 drag) {
  constexpr float Degrees = 1 / 3.0f;  // per unit: a longer frame has a longer way already
  // Drags of one unit or less are taken for a trembling hand. A drag of 30 units turns him by 10
  // degrees.
  if (std::abs(drag.x) > 1) Object().SetRotation(AngleAxis(drag.x * Degrees, Up) * Object().Rotation());
  const Ref<CameraFlowFighting> camera = LiveForEver::CameraFlow;
  if (camera && std::abs(drag.y) > 1) camera->SetCameraAngel(drag);
}

// Each frame

void RPCPlayerManager::UpdateModel() {
  if (!Enabled() || !GameCache::MainPlayer()) return;
  PlayerInfo& info = *pcm->PlayerInfo;
  // While he slides, his place comes from the sliding object, and of its rotation just the yaw is
  // used, so that he stays upright.
  if (info.IsSliding) {
    info.PlayerMode->HideCuttlefish();
    if (info.RunsHere() && pcm->SlideObjTf) {
      pcm->mCharactrerController->Teleport(pcm->SlideObjTf->Position());
      Object().SetEulerDegrees({0, EulerAngles(pcm->SlideObjTf->Rotation()).y, 0});
    }
    MoyuSelfMoMoveEffect();
  }
  StandShootControl();
  ShowWeight();
  // MVec is this frame's working copy. Climbing scales it down, while moveVec keeps what the stick
  // said.
  MVec = moveVec;
  info.moveVec = moveVec;
  if (IsOutMoTime && Time::Now() - OutMoTime >= 2) IsOutMoTime = false;
  if (info.IsMain()) LiveForEver::Root()->SetPosition(Position());
  // Must come before the first isGrounded of the frame, which for other fighters gives back what
  // is found here.
  CheckIsGrounded();
  // Standing keeps a downward push of at most 10, so that the speed of a long fall does not pile
  // up on the ground.
  if (isGrounded()) moveDirection.y = std::max(moveDirection.y, -10.0f);
  if (pcm->oLeftJoyOperating) return UpdateFollowed();
  UpdateMove();
  if (!isMove) SetGround(Vec3(0));
  // A leap starts while the ground is still touched. Without the test for upward speed it would
  // count as standing, and gravity would not act on it.
  const bool stands = isGrounded() && moveDirection.y <= 0;
  if (stands || isCuttleFishMoveOnWall) {
    falls = false;
    if (CanMove()) CharactrerControllerMove(moveDirection);
  } else if (info.IsCanMove() || !info.IsMain()) {
    Fall();
  }
  UpdateSkyType();
}

void RPCPlayerManager::ShowWeight() {
  constexpr float Most = 11;  // degrees: farther, and shots would miss the head that one sees
  const bool person = pcm->PlayerInfo->Form() == SelfMode::人形;
  // Fed every frame and in both forms, so that the next lean or skid does not start from an old
  // position.
  weight.Feel(Position(), isMove);
  SceneObject& figure = *pcm->appendObjectController->PersonObject;
  if (person && !pcm->playerCharatorController->IsBrushMoving()) {
    const Vec3 lean = Object().DirectionToLocal(weight.Lean());
    // The yaw is kept, because BrushMoveSytle turns the figure about it. A lean of 15 degrees is
    // shown as 11.
    figure.SetLocalEuler({std::clamp(lean.z, -Most, Most), figure.LocalEuler().y, std::clamp(-lean.x, -Most, Most)});
  }
  const std::optional<Vec3> way = isGrounded() ? weight.Skid() : std::nullopt;
  if (!way) return;
  if (onMo)
    ShowEffect("skid_ink", InkColour(), Position(), FromTo(Up, Normalise(*way + Up)));
  else if (person)
    ShowEffect("skid_dust", Colour(), Position(), FromTo(Up, Normalise(*way + Up * 0.7f)));
}

// It is where its frames say.
void RPCPlayerManager::UpdateFollowed() {
  moveDirection = Vec3(0);
  // Whether it climbs is taken from the message state, not worked out from the wall it touches.
  isCuttleFishMoveOnWall = pcm->GetMsgState(MsgLocation::跳跃状态) == static_cast<int>(SkyType::爬墙);
  if (pcm->PlayerInfo->Form() != SelfMode::墨鱼) return;
  pcm->PlayerInfo->CheckCollisionDirction();
  LayFishOnGround();
  if (isMove) MoyuMoveEffect();
}

bool RPCPlayerManager::CanMove() const { return !pcm->PlayerInfo->Hp->IsDie() && pcm->PlayerInfo->IsCanMove(); }

Vec3 RPCPlayerManager::Along(Vec2 stick) const {
  return Object().ForwardAxis() * stick.y + Object().RightAxis() * stick.x;
}

void RPCPlayerManager::SetGround(Vec3 velocity) {
  moveDirection.x = velocity.x;
  moveDirection.z = velocity.z;
}

void RPCPlayerManager::UpdateMove() {
  if (!CanMove()) return;
  PlayerInfo& info = *pcm->PlayerInfo;
  const bool onGround = isGrounded();
  // In the air he steps up half as high as on the ground.
  pcm->mCharactrerController->stepHeight = onGround ? 0.3f : 0.15f;
  const bool steered = info.IsMain() || !pcm->robotBehaviorManager;  // other brains walk by themselves
  if (steered && isMove && onGround) {
    SetGround(Along(MVec) * info.MoveSpeed);
    pcm->AnimatorController->SetSpeed(MVec);
  }
  if (info.Form() == SelfMode::墨鱼) {
    LayFishOnGround();
    if (MVec != Vec2(0)) {
      MoyuMoveEffect();
      // The motor is off while the fish swims. It comes back when the stick rests, but not in the
      // middle of a jump.
      info.SetDisCharacterMotor(true);
    } else if (!pcm->AnimatorController->IsJumping()) {
      info.SetDisCharacterMotor(false);
    }
    return GetWillMoveCoordinateSystem();
  }
  // Zero means that no last position is known. Otherwise the next ink-fish would turn towards the
  // way from where the last one swam.
  lastPos = Vec3(0);
  SetOnWall(false);
  if (info.PWeapon && static_cast<TbItemSubType2>(info.PWeapon->Subtype2) == TbItemSubType2::刷子) {
    AnimationEventController& hands = *pcm->AnimatorController->animationEventController;
    if (pcm->playerCharatorController->IsBrushMoving()) {
      BrushMoveSytle();
      hands.BeginIKRotationOfBrush();
    } else {
      hands.StopIKRotation();
    }
  }
}

// An ink-fish lies on what it swims over, and looks where it swims.
void RPCPlayerManager::LayFishOnGround() {
  const bool carried = isGrounded() || isCuttleFishMoveOnWall;
  if (carried && lastPos != Vec3(0)) {
    const Vec3 normal = pcm->PlayerInfo->PRayCollision.rayHitNormal;
    const Vec3 ahead = glm::cross(normal, glm::cross(Normalise(Position() - lastPos), normal));
    SceneObject& fish = *pcm->appendObjectController->cuttlefishObject;
    // Without a way along the surface there is no direction to look in, and the fish keeps its
    // own. It turns by 360 degrees a second at most, which is 7.2 in a frame of 0.02 s.
    if (glm::length(ahead) > 1e-4f)
      fish.SetRotation(RotateTowards(fish.Rotation(), LookRotation(ahead, normal), 360 * Time::Delta()));
  }
  if (isMove && carried) lastPos = Position();
}

// On a wall of its own ink, the part of the stick that pushes into the wall leads up it.
void RPCPlayerManager::GetWillMoveCoordinateSystem() {
  const PlayerInfo& info = *pcm->PlayerInfo;
  const RayCollision& touched = info.PRayCollision;
  const bool steep = Angle(touched.rayHitNormal, Up) >= Steep;
  // Holds for a fish that was on the wall in the last frame and climbs no more; a climb below
  // overwrites it.
  if (isCuttleFishMoveOnWall) moveDirection.y = -10;
  bool climbs = steep;
  // Takes MVec before it is scaled below. With a speed of 5 and a wall on the left, a stick of
  // -0.8 gives 4 units a second upward.
  const auto climb = [&](float push) { moveDirection.y = push * info.MoveSpeed; };
  if (steep && touched.collisionDirction == CollisionDirction::右己方)
    climb(MVec.x);
  else if (steep && touched.collisionDirction == CollisionDirction::左己方)
    climb(-MVec.x);
  else if (steep && touched.collisionDirction == CollisionDirction::前己方)
    climb(MVec.y);
  else
    climbs = false;
  SetOnWall(climbs);
  // The steeper the surface against the way, the less ground speed is left. On a level floor the
  // angle is 90 degrees and the factor 1; straight against a wall it is 180 and 0, so all of that
  // push goes into the climb.
  MVec.y *= std::sin(glm::radians(Angle(touched.rayHitNormal, Object().ForwardAxis())));
  MVec.x *= std::sin(glm::radians(Angle(touched.rayHitNormal, Object().RightAxis())));
  SetGround(Along(MVec) * info.MoveSpeed);
}

// Sends a state just when climbing starts or stops. A jump state is thus not overwritten by the
// frames in which nobody climbs.
void RPCPlayerManager::SetOnWall(bool climbs) {
  const bool told = pcm->GetMsgState(MsgLocation::跳跃状态) == static_cast<int>(SkyType::爬墙);
  isCuttleFishMoveOnWall = climbs;
  if (climbs != told) pcm->SetMsgState(MsgLocation::跳跃状态, static_cast<int>(climbs ? SkyType::爬墙 : SkyType::地面));
}

bool RPCPlayerManager::isGrounded() const {
  return pcm->PlayerInfo->IsMain() ? pcm->mCharactrerController->Grounded() : grounded;
}

bool RPCPlayerManager::IsOnMo() const { return onMo; }
bool RPCPlayerManager::IsOnSelfMo() const { return onSelfMo; }
void RPCPlayerManager::PlayerJump() { Run(Jump()); }

void RPCPlayerManager::CheckIsGrounded() {
  if (pcm->PlayerInfo->IsMain()) return;
  // The ray starts 2 units above the feet and so reaches half a unit below them, plus the way of
  // one frame's fall: at -10 and 0.02 s it is 2.7 units long.
  const float reach = 2.5f - moveDirection.y * Time::Delta();
  grounded =
      static_cast<bool>(Physics::Ray(Position() + Up * 2.0f, -Up, reach, Standing | SettingUtil::moyuEnterRayLayer));
}

void RPCPlayerManager::UpdateSkyType() {
  const bool locked = pcm->PlayerInfo->IsCloudNotDoAct();
  const auto land = [&] {
    if (locked) return;  // it lands when it is free again
    skyType = SkyType::结束;
    pcm->AnimatorController->SetJumpDown(false);
  };
  if (isGrounded()) {
    if (skyType == SkyType::滞空) land();
    return;
  }
  // On the way up nothing changes; the height counts once he sinks.
  if (pcm->mCharactrerController->Velocity().y >= 0) return;
  const float height = HeightOverGround(Position());
  if (height < 0) return;
  const bool flying = skyType == SkyType::滞空;
  // The two heights lie apart so that the pose does not flicker. One who steps off at 2 units gets
  // the sky pose, keeps it at 1 and lands below 0.6.
  if (height > HighFall && !flying && !locked) {
    highJump = true;
    skyType = SkyType::滞空;
    pcm->AnimatorController->SetJumpSky();
  } else if (!flying) {
    skyType = SkyType::结束;
    highJump = false;
  } else if (height < NearGround) {
    land();
  }
}

// Sets the speed and no more; the next frame moves him. He counts as airborne at once, without
// having to pass HighFall.
void RPCPlayerManager::Leap(float speed) {
  moveDirection.y = speed;
  skyType = SkyType::滞空;
}

// Who steps off an edge begins to fall there, however hard he landed before. The drag is told for 30 frames a second;
// an ink-fish steers in the air, and so feels that of one frame only.
void RPCPlayerManager::Fall() {
  // True in the first frame of a fall only. A leap is then made 1.08 times stronger, while one who
  // walks off an edge loses the downward push from standing and starts at 0.
  if (!std::exchange(falls, true)) moveDirection *= moveDirection.y > 0 ? Vec3(Springs) : Vec3(1, 0, 1);
  const PlayerInfo& info = *pcm->PlayerInfo;
  // At 60 frames a second the exponent is 0.5, so two frames together give the full ratio, as one
  // frame would at 30.
  const float frames = info.Form() == SelfMode::墨鱼 ? 1 : Time::Delta() * 30;
  const Vec3 before = moveDirection;
  moveDirection.y -= Gravity * Time::Delta();
  SetGround(moveDirection * std::pow(info.JumpMoveRatio, frames));
  // The mean of the speeds before and after keeps the height of a jump the same at any frame rate.
  // From 6.48, a frame of 0.02 s ends at 6.0, and the mean of 6.24 doubled lifts him by 0.25
  // units.
  CharactrerControllerMove((before + moveDirection) / 2.0f * AirPace);
}

// Once a frame.
void RPCPlayerManager::CharactrerControllerMove(Vec3 velocity) {
  if (pcm->PlayerInfo->Hp->IsDie()) return;
  velocity += SetAttraction();
  if (pcm->mCharactrerController->Enabled() && velocity != Vec3(0))
    pcm->mCharactrerController->Move(velocity * Time::Delta());
}

Vec3 RPCPlayerManager::SetAttraction() {
  // Pulls that have run out go first, so that the loop sees none of them. The first one in range
  // wins; pulls are not added up, and the distance does not change their speed.
  std::erase_if(Attractions, [](const AttractionInfo& pull) { return pull.Until < Time::Now(); });
  for (const AttractionInfo& pull : Attractions) {
    const Vec3 way = pull.AttractionPoint - Position();
    if (glm::length(way) >= pull.Range) continue;
    // A robot's controller may be switched off, and then CharactrerControllerMove would not apply
    // the pull.
    if (pcm->PlayerInfo->ORoomUserInfo && pcm->PlayerInfo->ORoomUserInfo->isRobot)
      pcm->mCharactrerController->SetEnabled(true);
    return Normalise(way) * PullSpeed;
  }
  return Vec3(0);
}

// While the brush paints, the figure looks where it walks, not where the fighter looks.
void RPCPlayerManager::BrushMoveSytle() {
  if (!pcm->PlayerInfo->IsMain()) return;
  SceneObject& person = *pcm->appendObjectController->PersonObject;
  // The stick's angle is measured from straight ahead, clockwise: fully right is 90 degrees, and
  // with the fighter at 30 the figure heads for 120.
  const float heading = glm::degrees(std::atan2(MVec.x, MVec.y)) + EulerAngles(Object().Rotation()).y;
  person.SetRotation(RotateTowards(person.Rotation(), AngleAxis(heading, Up), 160 * Time::Delta()));
}

// A figure that fires without walking stands firm.
void RPCPlayerManager::StandShootControl() {
  const PlayerInfo& info = *pcm->PlayerInfo;
  if (info.Form() == SelfMode::墨鱼 || info.PlayerMode->isCalledJijia()) return;
  AnimatorController& body = *pcm->AnimatorController;
  const bool still = info.moveVec == Vec2(0), firing = body.GetIsFire(), charged = body.IsXuliFire;
  // Which sign of firing counts depends on the weapon: the trigger for some, the charge for
  // others, either one for 加特林. Weapons not listed leave the pose as it is.
  switch (static_cast<TbItemSubType2>(CWeaponType)) {
    case TbItemSubType2::机枪:
    case TbItemSubType2::泡泡枪:
      return body.SetIdleShoot(firing && still);
    case TbItemSubType2::狙击枪:
    case TbItemSubType2::榴弹枪:
      return body.SetShootStand(charged && still);
    case TbItemSubType2::加特林:
      return body.SetShootStand((charged || firing) && still);
    default:
      return;
  }
}
