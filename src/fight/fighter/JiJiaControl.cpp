/*
 * Puts a fighter into a mech and takes him out again, and moves its legs and guns. `JiJiaCall`
 * makes the mech a child of the fighter, who keeps moving as before, and `Carry` swaps which of
 * the two can be seen and hit. `JiJiaLeave` undoes this, leaves the wreck behind to smoke and
 * vanish, and lets the fighter leap clear. The mech that counts is the one in `jijiaControll`;
 * both calls keep it up to date.
 */
#include "fight/fighter/JiJiaControl.h"

#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "data/SmallTables.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/link/UpProtocolItem.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<JiJiaControl> registered;

namespace {

// Out of the open mech, ahead; walls stop him.
Routine JumpOff(Ref<PlayerControllerManager> fighter) {
  constexpr float Takes = 2, Far = 8, High = 8;  // seconds, metres
  const Vec3 ahead = fighter->Object().ForwardAxis();
  // Switched off so that it does not move him as well during the leap. It comes back on after the
  // loop, even if he dies in the air.
  fighter->rpcPlayerManager->SetEnabled(false);
  for (float time = 0; time < Takes && !fighter->PlayerInfo->Hp->IsDie(); time += Time::Delta()) {
    // The slope of an arc that peaks at `High` halfway: 16 at the start, 0 after 1 second and -16
    // at the end. Ahead he goes 4 metres a second, 8 in all.
    const float rise = 4 * High / Takes * (1 - 2 * time / Takes);  // metres a second
    fighter->mCharactrerController->Move((ahead * (Far / Takes) + Up * rise) * Time::Delta());
    co_await NextFrame();
  }
  fighter->rpcPlayerManager->SetEnabled(true);
}

}  // namespace

// He may change to a mech of another type, but not call the one he is in.
bool JiJiaControl::JijiaCanCallStatus(const PlayerControllerManager& fighter, JiJiaType type) {
  const Ref<JiJiaControl> mech = fighter.appendObjectController->jijiaControll;
  return SmallTables::Mechs.Find(static_cast<int>(type)) && !fighter.PlayerInfo->Hp->IsDie() &&
         (!mech || mech->jijiaType != type);
}

bool JiJiaControl::JiJiaCall(PlayerControllerManager& fighter, JiJiaType type) {
  if (!JijiaCanCallStatus(fighter, type)) return false;
  AppendObjectController& nodes = *fighter.appendObjectController;
  const Arm* const row = SmallTables::Mechs.Find(static_cast<int>(type));
  Ref<SceneObject> made;
  // The callback writes into a local variable, so it has to run before this call returns. Without
  // a mech the function gives up before it has changed anything on the fighter.
  ScenesManager::GetNewGameObject(Format("Model/Models/{}.rs", ArtUrl(row->Model)),
                                  [&](Ref<SceneObject> mech) { made = mech; });
  const Ref<JiJiaControl> mech = made ? made->Get<JiJiaControl>() : nullptr;
  if (!mech) return false;
  fighter.CutSkills();
  if (const Ref<JiJiaControl> before = nodes.jijiaControll) {
    // The old mech has to give him back his size first. Shrunk twice he would be at 0.0001, and
    // one `Carry(false)` would bring him only to 0.01.
    before->Carry(false);
    before->Object().Destroy();
    fighter.LeaveJijia();
  }
  if (fighter.PlayerInfo->RunsHere() && fighter.PlayerInfo->Form() == SelfMode::墨鱼) fighter.AddChangeModeMsgToCache();
  made->SetParent(fighter.Object(), Keep::Local);
  made->SetLocalPosition(Vec3(0));
  made->SetLocalEuler(Vec3(0));
  nodes.JiJiaObject = made;
  nodes.jijiaControll = mech;
  // `Carry` works through `pcm`, so this is set before it.
  mech->pcm = fighter;
  mech->jijiaType = type;
  mech->pace = static_cast<float>(row->RunSpeed) / 100;
  mech->Carry(true);
  fighter.InitTakeJijia(static_cast<int>(type));
  EffectRecoveryManager::ShowAt(
      fighter.Position(), EffectRecoveryManager::GetEffectGameObject("call_Mech", fighter.PlayerInfo->SelfTrueColor()));
  return true;
}

bool JiJiaControl::JiJiaLeave(PlayerControllerManager& fighter) {
  AppendObjectController& nodes = *fighter.appendObjectController;
  // Clearing the entry first makes a second call, or one without a mech, return false and do
  // nothing.
  const Ref<JiJiaControl> mech = std::exchange(nodes.jijiaControll, nullptr);
  if (!mech) return false;
  fighter.LeaveJijia();
  mech->Carry(false);
  // Cut loose, the wreck stays where he left it while he moves on.
  nodes.JiJiaObject->SetParent(nullptr);
  nodes.JiJiaObject = nullptr;
  mech->JiJiaDestroy();
  // Only the client that runs him moves him, and only if he lives.
  if (fighter.PlayerInfo->RunsHere() && !fighter.PlayerInfo->Hp->IsDie()) fighter.Run(JumpOff(fighter));
  return true;
}

// What can be seen and hit is the mech, or the fighter: he goes on moving in it, too small to be seen.
void JiJiaControl::Carry(bool on) {
  // The size is multiplied and later divided, so calls must alternate between on and off.
  constexpr float Hidden = 0.01f;
  const AppendObjectController& nodes = *pcm->appendObjectController;
  const Vec3 size = nodes.PersonObject->LocalScale();
  nodes.PersonObject->SetLocalScale(on ? size * Hidden : size / Hidden);
  for (const Ref<PlayerColliderController>& part : nodes.personplayercolliders)
    if (part) part->Object().SetActive(!on);
  // The mech's colliders are tied to the fighter, so hits on it are hits on him. They go off when
  // he leaves, and the wreck takes none.
  for (const Ref<PlayerColliderController>& part : Object().AllBelow<PlayerColliderController>())
    on ? part->OnInit(*pcm) : part->Object().SetActive(false);
  for (const Ref<MeshVisual>& part : Object().AllBelow<MeshVisual>())
    if (on && part->Object().Name() == "Team") part->OwnMaterial().Set("_Color", pcm->PlayerInfo->SelfTrueColor());
  if (!pcm->PlayerInfo->IsMain() || !LiveForEver::CameraFlow) return;
  CameraFlowFighting& view = *LiveForEver::CameraFlow;
  on ? view.SetMechCameraMoveLimit() : view.SetPersonCameraMoveLimit();
}

void JiJiaControl::JiJiaDestroy() {
  constexpr double Smokes = 1.5, Gone = 3;  // seconds
  if (Shield) Shield->SetActive(false);
  const Colour colour = pcm->PlayerInfo->SelfTrueColor();
  // Must come before the mech is gone after 3 seconds, since it needs its position.
  After(Smokes, [this, colour] {
    EffectRecoveryManager::ShowAt(Position(), EffectRecoveryManager::GetEffectGameObject("Destroy_Eff", colour));
  });
  Object().Destroy(Gone);
}

void JiJiaControl::OnCreated() {
  // The pose at rest, taken before any aiming turns the guns. The second gun is optional, the
  // first is not.
  xuanZhuangReset1 = Bone_xuanzhuang1->LocalEuler();
  if (Bone_xuanzhuang2) xuanZhuangReset2 = Bone_xuanzhuang2->LocalEuler();
}

void JiJiaControl::JijiaBone_XuanZhuangReset() {
  Bone_xuanzhuang1->SetLocalEuler(xuanZhuangReset1);
  if (Bone_xuanzhuang2) Bone_xuanzhuang2->SetLocalEuler(xuanZhuangReset2);
}

void JiJiaControl::JijiaBone_XuanZhuang(Vec3 target) {
  turnedAt = Time::Now();
  // A target within half a metre of a gun is ignored, as the direction would jump about; that gun
  // keeps its aim.
  for (const Ref<SceneObject>& gun : {Bone_xuanzhuang1, Bone_xuanzhuang2})
    if (const Vec3 way = gun ? target - gun->Position() : Vec3(0); glm::length(way) > 0.5f)
      gun->SetRotation(LookRotation(way));
}

float JiJiaControl::GetAttackAngleY() const {
  // The angle runs from 0 to 360 and grows downwards. 350 is 10 up and gives +10, 20 gives -20,
  // each added to `FlatAim`.
  const float down = Bone_xuanzhuang1->LocalEuler().x;
  return UpProtocolItem::FlatAim + (down > 180 ? 360 - down : -down);
}

void JiJiaControl::OnFrame() {
  constexpr float DegreesAMetre = 100, Swing = 24, Bob = 0.06f;
  // Once the fighter has no mech, the one he left stops walking.
  if (!pcm || !pcm->appendObjectController->jijiaControll) return;
  const Vec3 way = pcm->rpcPlayerManager->isMove ? Vec3(pcm->PlayerInfo->MoveSpeed, 0, 0) : Vec3(0);
  // A full cycle takes 3.6 metres: at 5 metres a second a frame of 0.02 seconds adds 10 degrees.
  // Standing still sets it to 0, which straightens the legs.
  stride = way == Vec3(0) ? 0 : std::fmod(stride + glm::length(way) * Time::Delta() * DegreesAMetre, 360.0f);
  const float swing = std::sin(glm::radians(stride));
  // Odd legs swing against even ones, up to 24 degrees each way. The hull rises with either swing,
  // so twice in a cycle.
  for (size_t i = 0; i < Legs.size(); ++i) Legs[i]->SetLocalEuler({(i % 2 ? -swing : swing) * Swing, 0, 0});
  if (Hull) Hull->SetLocalPosition({0, std::abs(swing) * Bob, 0});
}
