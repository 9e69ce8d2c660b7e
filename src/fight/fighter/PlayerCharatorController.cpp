/*
 * Shows what a fighter's weapon does and moves his body when it rolls or kicks. Init comes first,
 * since the other methods reach the fighter through pcm. UpdateModel then runs each frame: it
 * refreshes the muzzle position, lays brush strokes, pushes the body by the recoil and switches
 * the energy glow. Shots take their own path: FireWithInstructions settles where the shot starts,
 * mostly from that muzzle position, and Fire makes the drips, the projectile and the flash from
 * the message.
 */
#include "fight/fighter/PlayerCharatorController.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/harm/BaseHarmController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/model/WeaponEventController.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/paint/RenderingController.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillKinds.h"
#include "fight/skills/SkillMessage.h"
#include "figures/EquipsController.h"
#include "figures/HairController.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<PlayerCharatorController> registered;

// A missing node gives null, and then no effect is fetched at all.
static Ref<SceneObject> ShowOn(const std::string& effect, const Colour& colour, Ref<SceneObject> node, Vec3 place) {
  using Effects = EffectRecoveryManager;
  return node ? Effects::ShowOn(node, Effects::GetEffectGameObject(effect, colour), place) : nullptr;
}

void PlayerCharatorController::Init(PlayerControllerManager& fighter) {
  pcm = fighter;
  const Ref<SkinnedVisual> skinRenderer = Object().GetBelow<SkinnedVisual>();
  if (skinRenderer && !fighter.PlayerInfo->IsMainPlayerFriendly)
    skinRenderer->Object().GetOrAdd<RenderingController>();  // whether he is in sight
}

void PlayerCharatorController::UpdateModel() {
  const PlayerInfo& info = *pcm->PlayerInfo;
  // Without a muzzle the last position stays, as shots and strokes go on reading it.
  if (pcm->EquipController && pcm->EquipController->GunPoint) shootGunPos = pcm->EquipController->GunPoint->Position();
  if (brushMoving) {
    // Turning into 墨鱼 ends the rolling; the return also skips recoil and glow for this one frame.
    if (info.Form() == SelfMode::墨鱼) return EndBrushMoving();
    brushTime += Time::Delta();
    const Vec3 way = Position() - lastCharatorPos;
    // Only the way over the ground counts, so a jump on the spot lays no stroke. Stroke moves the
    // mark, and the next one is due after another BrushWidth.
    if (glm::length(Vec2(way.x, way.z)) >= SettingUtil::BrushWidth) Stroke();
  }
  // Recoil is a speed, and Delta turns it into this frame's step. While the controller is disabled
  // the push is lost, not saved up, because the tween fades on regardless.
  if (recoil != Vec3(0) && pcm->mCharactrerController->Enabled())
    pcm->mCharactrerController->Move(recoil * Time::Delta());
  // A gauge of 0 out of 0 would pass the second test, so the first one keeps it from glowing.
  ShowEnergyFull(info.Energy.Max > 0 && info.Energy.Cur >= info.Energy.Max);
}

// Effects of the weapon

Ref<SceneObject> PlayerCharatorController::QiangKouEffect(int artId, const Colour& colour) {
  return ShowOn(ArtUrl(artId), colour, pcm->EquipController->GunPoint, Vec3(0));
}
Ref<SceneObject> PlayerCharatorController::QiangKouEffectParentNull(int artId, const Colour& colour) {
  return ShowOn(ArtUrl(artId), colour, pcm->EquipController->GunPoint, {0, 0, -0.2f});
}
Ref<SceneObject> PlayerCharatorController::ShowOnWeapon(const std::string& effect, Vec3 place) {
  return ShowOn(effect, pcm->PlayerInfo->SelfTrueColor(), pcm->EquipController->GunPoint, place);
}
Ref<SceneObject> PlayerCharatorController::XuliFullEff(const Colour& colour, Ref<SceneObject> place) {
  return ShowOn("qiangkou_xuli", colour, place ? place : pcm->EquipController->GunPoint, Vec3(0));
}

Vec3 PlayerCharatorController::GetFirDirction() const {
  return Normalise(pcm->GetNormalAttackPoint(GameCache::MainPlayer()->attackSkill->Data) - (Position() + Up));
}

void PlayerCharatorController::FengHouPao() {
  constexpr float Strength = 10, Fades = 0.5f;
  const Vec3 back = -Object().ForwardAxis();
  // The vertical part of his facing is dropped, so the kick never lifts him. The tween only fades
  // the value; UpdateModel does the moving.
  recoil = Vec3(back.x, 0, back.z) * Strength;
  Tween::Value(*this, Vec3(0), Fades, [this] { return recoil; }, [this](Vec3 value) { recoil = value; }, &recoil);
  Debuger::Log("发射风吼炮完毕");
  pcm->rpcPlayerManager->moveDirection = Vec3(0);
}

// Brushes

bool PlayerCharatorController::IsBrushMoving() const { return brushMoving; }
void PlayerCharatorController::BeginBrushMoving() { SetBrushMoving(true); }
void PlayerCharatorController::EndBrushMoving() { SetBrushMoving(false); }

// Who rolls is as wide as his roller.
void PlayerCharatorController::SetBrushMoving(bool moving) {
  if (const auto brush = Object().GetBelow<WeaponEventController>())
    moving ? brush->ActiveBrushEffect() : brush->BrushWeaponDisShowEffect();
  // The brush effect above is set again on each call, but what follows happens only on a real
  // change.
  if (moving == brushMoving) return;
  brushMoving = moving;
  brushTime = 0;
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetBrushMove(moving);
  pcm->mCharactrerController->SetRadius(moving ? 1 : 0.5f);
  // Rolling also ends because he became 墨鱼, and that form must not get the measures of the human
  // one.
  if (pcm->PlayerInfo->Form() == SelfMode::人形) pcm->mCharactrerController->SetMeasures(2, {0, 1, moving ? 0.5f : 0});
  const Ref<CrosshairController> guide = pcm->PlayerInfo->IsMain() ? CrosshairController::Instance : nullptr;
  if (guide) moving ? guide->ShowSZAuxiliaryline() : guide->HideSZAuxiliaryline();
}

void PlayerCharatorController::Stroke() {
  lastCharatorPos = Position();
  const std::shared_ptr<BaseSkill> brush = pcm->attackSkill;
  // For a fighter who runs here the skill itself is asked about the ink; for the others an inkTime
  // above 0 counts as dry.
  const bool dry = pcm->PlayerInfo->RunsHere() ? !brush->IsEnoughCostInk(true) : pcm->PlayerInfo->inkTime > 0;
  if (!dry) QXFightRange::BrushPaintWithRay(shootGunPos, Object(), brush->Data2, *pcm->PlayerInfo);
  const std::shared_ptr<SkillMessage> move = pcm->TempData.shot;
  // Only where he runs is the stroke reported. With ink, nothing goes out in the first 0.15
  // seconds of rolling; a dry brush is reported at once.
  if (!pcm->PlayerInfo->RunsHere() || !move || (!dry && brushTime < 0.15f)) return;
  pcm->SetMsgState(MsgLocation::攻击状态, static_cast<int>(SkillState::持续));
  pcm->SetSkillIndex();
  move->CSkillState = SkillState::持续;
  // The ink goes out times 100, so 0.5 is told as 50, and a dry brush as 0.
  move->SkillPargam = dry ? 0 : pcm->PlayerInfo->Ink.Cur * 100;
  // A copy goes out, because `move` is shared with TempData.shot and the next stroke writes into
  // it again.
  pcm->AddSkillMsgToCache(std::make_shared<SkillMessage>(*move));
}

// Shots

void PlayerCharatorController::FireWithInstructions(const std::shared_ptr<SkillMessage>& message, const Skill& row,
                                                    BaseSkill& skill) {
  // The message keeps its own start only while oLeftJoyOperating is set and the place is not (0,
  // 0, 0), which stands for none.
  if (!pcm->oLeftJoyOperating || message->StartPos == Vec3(0)) {
    message->StartPos = shootGunPos;
    // Who leans against cover, or an opponent, has his muzzle in it.
    const Vec3 chest = Position() + Up, arm = shootGunPos - chest;
    const LayerMask inTheWay = SettingUtil::floorRayLayer | QXFight::willRayHarmLayer(*pcm->PlayerInfo);
    // The ray is as long as the way from chest to muzzle, so things beyond the muzzle don't count.
    // After a touch the shot starts 0.1 off the surface, on the side that its normal points to.
    if (const Hit touched = Physics::Ray(chest, arm, glm::length(arm), inTheWay))
      message->StartPos = touched.point + touched.normal * 0.1f;
  }
  Fire(message, row, skill);
}
void PlayerCharatorController::FireWithInstructionsByJijia(const std::shared_ptr<SkillMessage>& message,
                                                           const Skill& row, BaseSkill& skill) {
  // StartPos is taken as it is, so the caller must have set it: shootGunPos follows the hand
  // weapon, not the mech.
  Fire(message, row, skill);
}

void PlayerCharatorController::Fire(const std::shared_ptr<SkillMessage>& message, const Skill& row, BaseSkill& skill) {
  const SkillKind::Shot& muzzle = SkillKind::Of(row).shot;
  // A kind that neither drips nor flashes gets no projectile here either.
  if (!muzzle.drips && !muzzle.flashes) return;
  BulletInfo bullet = BulletInfo::GetBulletInfo(*pcm, message, row, skill.shared_from_this());
  bullet.SkillMsgIdx = message->SkillMsgIdx;
  const Colour colour = pcm->PlayerInfo->SelfTrueColor();
  if (muzzle.drips)
    QXFightRange::DrawInkLeakage(message->StartPos + Vec3(Random::Range(-0.1f, 0.1f), 0, Random::Range(-0.1f, 0.1f)),
                                 *pcm->PlayerInfo);
  const Ref<SceneObject> shot = EffectRecoveryManager::GetEffectGameObject(row.SkillEffect2, colour);
  // The effect may be missing, or lack either component; each part is set up only when it is
  // there.
  if (const Ref<BaseHarmController> flight = shot ? shot->Get<BaseHarmController>() : nullptr)
    flight->InitWithWeaponInfo(bullet);
  if (const Ref<RecoveryTime> sound = shot ? shot->Get<RecoveryTime>() : nullptr)
    sound->OnInitWithAudioSourceAndClip(pcm->AudioSource);
  if (muzzle.flashes) QiangKouEffect(row.SkillEffect1, colour);
}

// Energy

void PlayerCharatorController::DisableEnergyFull() { ShowEnergyFull(false); }

void PlayerCharatorController::ShowEnergyFull(bool full) {
  // UpdateModel asks each frame, so without this check the burst and the sound would start anew
  // all the time.
  if (full == energyFull) return;
  energyFull = full;
  const Colour colour = pcm->PlayerInfo->SelfTrueColor();
  // The glow is made once and then switched on and off. If there was no head to put it on, the
  // next change tries again.
  if (!glow) {
    glow = ShowOn("shuipao", colour, pcm->appendObjectController->Bip001Head, {0, 0.325f, 0});
    if (glow) pcm->appendObjectController->AddRenderToList(*glow);
  }
  if (glow) glow->SetActive(full);
  if (!full) return;
  ShowOn("FullEnergy", colour, Object(), {0, 1.9f, -0.4f});
  if (pcm->PlayerInfo->IsMain()) AudioManager::PlayAudio(AudioName::能量满);
}

// Without this the dead would keep the wide body and the brush effect.
void PlayerCharatorController::Die(int) { SetBrushMoving(false); }
