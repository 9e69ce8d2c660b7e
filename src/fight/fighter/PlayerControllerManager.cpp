/*
 * Builds a fighter out of its components and drives them each frame. Both set-up paths find the
 * parts of the model, create the state object and only then initialise the parts, since these read
 * that state and reach each other through this object. While the game state is 运行, a frame goes to
 * the follower of another client's data, then to the subscribers of the two update events, then to
 * the state and the parts. Hits, falls and heals are handed to the referee of the current fight.
 * The rest keeps small shared state, such as the action counter and the bubbles that can be called
 * back.
 */
#include "fight/fighter/PlayerControllerManager.h"

#include "core/Debuger.h"
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/anim/animator.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/bombs/PaoPaoMarkController.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/AudioController.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/FightController.h"
#include "fight/flow/MapItemBehaviour.h"
#include "fight/flow/ScenesManager.h"
#include "fight/link/LeftJoyOperating.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/model/WeaponEventController.h"
#include "fight/skills/SkillMessage.h"
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "figures/HujiaController.h"
#include "figures/PersonColorController.h"
#include "ui/UITool.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<PlayerControllerManager> registered;

// Defined here and not in the header, which only forward-declares FighterLife and
// LeftJoyOperating: the unique_ptr members need the complete types to destroy them.
PlayerControllerManager::PlayerControllerManager() = default;
PlayerControllerManager::~PlayerControllerManager() = default;

// Set-up

void PlayerControllerManager::Init(RoomUserInfo& seat) {
  Object().KeepAcrossScenes();
  // Has to come first, because appendObjectController is used a few lines on, before SetUpParts.
  FindParts();
  PlayerInfo = Own<::PlayerInfo>::Make();
  PlayerInfo->Init(seat, *this);
  seat.Binding(*PlayerInfo, *this);
  appendObjectController->Init(*this);
  // The first fighter under a gid keeps the entry. A duplicate is logged and still set up in full,
  // but a lookup by gid finds the earlier one.
  if (GameCache::playerDic.contains(seat.gid))
    Debuger::LogError("playerDic已存在：{}----{}", seat.gid, seat.name);
  else
    GameCache::playerDic[seat.gid] = *this;
  // Without a weapon the fighter gets no skills here, not even the weapon-changing one, which
  // SetSkill makes.
  if (const Item* const weapon = PlayerInfo->PWeapon) SetSkill(*weapon);
  SetUpParts();
  if (PlayerInfo->IsMain()) {
    Object().SetTag("Player");
    Object().SetName("CloudControllerPlayer");
  } else if (GameCache::IsRobot(seat.gid)) {
    Object().SetTag("Player");
    Object().SetName(Format("RobotID{}", seat.gid));
  }
  life = std::make_unique<FighterLife>(*this);
  InitOtherPlayer();
}

// Leaves out what Init does for a seat: no entry in playerDic, no life object and no follower. The
// monster data must lead to a weapon, since PWeapon is read directly.
void PlayerControllerManager::InitWithRobotEnemy(const MonsterData& monsterData, int userId, int sex) {
  constexpr int Grenade = 50008, Shield = 50006;
  FindParts();
  PlayerInfo = Own<::PlayerInfo>::Make();
  PlayerInfo->InitWithRobotEmeny(*this, monsterData, userId);
  appendObjectController->Init(*this);
  UITool::SetSkillInfo(*this, PlayerInfo->PWeapon->SkillID1, PlayerInfo->PWeapon->SkillID4);
  // These two come from fixed ids, whatever the weapon's own row names for its other skills.
  for (const int skill : {Shield, Grenade}) UITool::SetSkillInfo(*this, skill);
  SetUpParts();
  // Must follow SetUpParts, which may only now have added the EquipController. Its Init leaves Sex
  // alone when there is no seat.
  EquipController->Sex = sex;
  Object().SetTag("Player");
  Object().SetName(Format("RobotEnemyID{}", userId));
}

// The first five parts have to be on the model already, as later set-up calls through most of them
// without a test. The audio source and the head are added when missing.
void PlayerControllerManager::FindParts() {
  appendObjectController = Get<AppendObjectController>();
  rpcPlayerManager = Get<RPCPlayerManager>();
  playerCharatorController = Get<PlayerCharatorController>();
  mCharactrerController = Get<CharacterBody>();
  AnimatorController = Get<::AnimatorController>();
  AudioSource = Object().GetOrAdd<::AudioSource>();
  head = Object().GetOrAdd<FighterHead>();
}

Ref<HairController> PlayerControllerManager::mHairController() const {
  return ClothController ? ClothController->mHairController : nullptr;
}

// Adds the missing parts before the first Init call, so that an Init can reach the others through
// the fighter. The buff controller is the exception: it is added only after the equipment is
// initialised.
void PlayerControllerManager::SetUpParts() {
  SceneObject& body = Object();
  if (!flyController) flyController = body.GetOrAdd<FlyController>();
  flyController->SetEnabled(false);
  if (!EquipController) EquipController = body.GetOrAdd<EquipsController>();
  if (!audioController) audioController = body.GetOrAdd<AudioController>();
  if (!ClothController) ClothController = body.GetOrAdd<ClothesController>();
  if (!HJController) HJController = body.GetOrAdd<HujiaController>();
  // Optional: a model without this component keeps its colours.
  if (const Ref<PersonColorController> colours = body.Get<PersonColorController>())
    colours->ChangeColorOfAll(PlayerInfo->SelfTrueColor());
  audioController->Init(*this);
  playerCharatorController->Init(*this);
  rpcPlayerManager->Init(*this);
  EquipController->Init(*this);
  playerBuffController = body.GetOrAdd<PlayerBuffController>();
  playerBuffController->OnInit(*this);
  InitPlayerColliders();
  flyController->Init(*this);
  head->Init(*this);
}

// What a fighter holds is in his colour, and he feels it.
void EquipsController::Init(PlayerControllerManager& fighter) {
  pcm = fighter;
  body = fighter.appendObjectController->personAnimator;
  if (fighter.PlayerInfo->ORoomUserInfo) Sex = fighter.PlayerInfo->ORoomUserInfo->sex;
  // The handler runs at later Taken events, not now, and holds the fighter by reference, so the
  // subscription must not outlive the fighter.
  Taken.Add(fighter, [this, &fighter](const Item& item) {
    ChangeColorOfWeapon(fighter.PlayerInfo->SelfTrueColor());
    if (const auto brush = Weapon ? Weapon->GetBelow<WeaponEventController>() : nullptr) brush->Init(fighter);
    fighter.rpcPlayerManager->CWeaponType = item.Subtype2;
    const Skill* const attack = GameCache::BaseSkills.Find(item.SkillID1);
    const auto hands = Object().GetBelow<AnimationEventController>();
    // Without a base skill for SkillID1, or without hands on the model, the recoil stays as the
    // previous weapon left it.
    if (attack && hands) hands->InitRecoilForce(*attack);
  });
}

void PlayerControllerManager::InitPlayerColliders() {
  // Both forms are prepared at once, whichever one the fighter begins in. Empty entries in the
  // lists are passed over.
  for (const auto* form :
       {&appendObjectController->personplayercolliders, &appendObjectController->cuttleFishplayercolliders})
    for (const Ref<PlayerColliderController>& part : *form)
      if (part) part->OnInit(*this);
}

void PlayerControllerManager::InitOtherPlayer() {
  // Fighters that run here get no follower, and OnFrame takes the empty pointer as the sign to
  // skip that step.
  if (PlayerInfo && !PlayerInfo->RunsHere()) oLeftJoyOperating = std::make_unique<LeftJoyOperating>(*this);
}

void PlayerControllerManager::ReMoveComponentUpdate() {
  Debuger::Log("===============把一些事件移除");
  oLeftJoyOperating.reset();
}

// The pointer is weak, so a skill that is destroyed stops counting as lasting without anyone
// having to clear it.
bool PlayerControllerManager::IsActiveSkillTime() const { return !lasting.expired(); }
// Compares the objects, not the ids: another skill made from the same row doesn't match.
bool PlayerControllerManager::IsActiveSkillTime(const BaseSkill& skill) const { return lasting.lock().get() == &skill; }
// Wraps after 254: 253 is followed by 254, then by 0, so 255 is never reached.
void PlayerControllerManager::SetSkillIndex() { SMsgIdx = SMsgIdx == 254 ? 0 : SMsgIdx + 1; }
int PlayerControllerManager::GetSkillIndex() const { return SMsgIdx; }

void PlayerControllerManager::OnDestroyed() {
  // These parts are separate objects and are destroyed explicitly, if they still exist. The shield
  // below is only switched off.
  for (const Ref<SceneObject>& part : TempData.dieNeedObj)
    if (part) part->Destroy();
  if (TempData.HudunEffect) TempData.HudunEffect->SetActive(false);
}

// Each frame

void PlayerControllerManager::OnFrame() {
  // Until Init has made the state, and outside the running game, nothing below happens, the
  // countdown to a return included.
  if (!PlayerInfo || ScenesManager::SGameStaue() != GameStaue::运行) return;
  if (oLeftJoyOperating) oLeftJoyOperating->Update();
  ComponentUpdate();
  OtherUpdate();
  PlayerInfo->UpdateModel();
  if (PlayerInfo->isRobotEnemy) return playerCharatorController->UpdateModel();  // its brain does the rest
  UpdateFuhuoTime();
  rpcPlayerManager->UpdateModel();
  audioController->UpdateModel();
  playerCharatorController->UpdateModel();
}

// Counts down only while the fighter is dead and time is left. Reaching zero triggers nothing
// here.
void PlayerControllerManager::UpdateFuhuoTime() {
  ::PlayerInfo& info = *PlayerInfo;
  if (!info.Hp->IsDie() || info.fTime <= 0) return;
  info.fTime -= Time::Delta();
  // The timer falls every frame, but its text changes at most once a second. The fraction is cut
  // off: a timer of 5 that has just lost 0.02 is shown as 4.
  if (Time::Now() - lastUpdateTime >= 1) {
    lastUpdateTime = Time::Now();
    if (head->UIHead) (*head->UIHead)["DieTime"]->SetText(std::to_string(Truncate(info.fTime)));
  }
}

bool PlayerControllerManager::isGrounded() const { return rpcPlayerManager->isGrounded(); }

bool PlayerControllerManager::isDuQuan() const {
  // Only battle royale has this zone. Standing exactly at the limit of the range still counts as
  // inside.
  return GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 && !MapAction::IsOnSafeIsland() &&
         glm::distance(Position(), MainFightController::SafetyPos) > MainFightController::SafetyRange;
}

float PlayerControllerManager::robotHarmAtten() const {
  // The cap lets a robot's brain weaken harm but never raise it: 0.6 stays 0.6, while 1.3 becomes
  // 1. Every other fighter gets 1.
  return PlayerInfo->IsOwnerRobot() && robotBehaviorManager ? std::min(1.0f, robotBehaviorManager->HarmAttenuation())
                                                            : 1.0f;
}

// Hit points

void PlayerControllerManager::SendHitOfPlayerMessage(PlayerControllerManager& target, float harm, Vec3 point,
                                                     int skillId, int messageIndex, int attloc) {
  // A shield takes the whole hit, unless a robot's.
  if (harm > 0 && PlayerInfo->IsMain() && target.playerBuffController &&
      target.playerBuffController->ProcessingBuffOfDefense(*this, harm))
    return;
  // When the shield takes a hit, the referee hears nothing of it. Shields are asked only for
  // positive harm dealt by the local player; other calls come straight here.
  Fight::Now()->referee->Hit(*this, target, {harm, point, skillId, messageIndex, attloc});
}

void PlayerControllerManager::SendDieToSelf(int attackID, int weaponType) {
  Fight::Now()->referee->Fall(*this, attackID, weaponType);
}

void PlayerControllerManager::SendChnageBlood(float change) { Fight::Now()->referee->Heal(*this, change); }

void PlayerControllerManager::ShowBlood(float hp) {
  // A value that arrives after death is dropped, so a late message can't give a dead fighter hit
  // points again.
  if (!PlayerInfo->Hp->IsDie()) PlayerInfo->Hp->SetCur(hp);
}

void PlayerControllerManager::ChangeBlood(float percent) {
  // Takes a percentage of the maximum: 40 with a maximum of 250 sets 100. Unlike ShowBlood it
  // doesn't ask whether the fighter is dead.
  PlayerInfo->Hp->SetCur(PlayerInfo->Hp->Max * percent * 0.01f);
}

// Slides

void PlayerControllerManager::FinisSlide() {
  // Someone who died in the slide gets neither his freedom to act nor a new action number. The
  // slide flag and animation below are cleared in both cases.
  if (!PlayerInfo->Hp->IsDie()) {
    PlayerInfo->SetCanDoAnything();
    SetMsgState(MsgLocation::攻击状态, 0);
    SetSkillIndex();
  }
  PlayerInfo->IsSliding = false;
  AnimatorController->SetSlide(false);
}

// Item points

void PlayerControllerManager::EnterItemDistence(const MapItemBehaviour& item) const {
  Debuger::LogError("进入地图上item的触发范围 {}", item.BoxID);
}
void PlayerControllerManager::ExitItemDistence(const MapItemBehaviour& item) const {
  Debuger::LogError("离开地图上item的触发范围 {}", item.BoxID);
}

// Bubbles

void PlayerControllerManager::AddHuiXuanPaoPao(size_t max, Ref<PaoPaoMarkController> bubble) {
  // A max of 0 sets no limit. With a max of 3 and three bubbles held, the oldest makes room and
  // the count stays at three.
  if (max > 0 && huiXuanBubbles.size() >= max) {
    // The bubble itself may be gone by now, so its reference is tested. It loses only its mark and
    // isn't destroyed here.
    if (huiXuanBubbles[0]) huiXuanBubbles[0]->RemoveSignAsHuixuan();
    huiXuanBubbles.erase(huiXuanBubbles.begin());
  }
  huiXuanBubbles.push_back(bubble);
}
void PlayerControllerManager::RaisePaopaoHuiXuan(const Skill& recall) {
  // With nobody listening the list is kept. Otherwise it is emptied after the event, so listeners
  // can still read it.
  if (PaopaoHuiXuan.Empty()) return;
  PaopaoHuiXuan(recall);
  huiXuanBubbles.clear();
}

// Buffs

void PlayerControllerManager::ClearBuffs(bool ownToo) {
  if (playerBuffController) playerBuffController->Clear(ownToo);
}
void PlayerControllerManager::UseBuffCount(int buffType) {
  if (playerBuffController) playerBuffController->UseCount(buffType);  // its first skills come before it
}

SkillUser::Bonus PlayerControllerManager::SkillBonus() const {
  // Before set-up there are no properties, and the skill gets a default bonus. Otherwise the
  // result is a snapshot: later property changes show only in a new call.
  if (!PlayerInfo) return {};
  const Property& own = PlayerInfo->property;
  // Designated initialisers must keep the order in which Bonus declares its fields, so a new field
  // has to go in at its declared place.
  return {.MainXuliTimePre = own.GetMainXuliTimePre(),
          .AttactDistancePre = own.GetAttactDistancePre(),
          .MainAttactDistancePre = own.GetMainAttactDistancePre(),
          .AttackDiantanceFixed = own.GetAttackDiantanceFixed(),
          .MainAttackPre = own.GetMainAttackPre(),
          .DeputyAttackPre = own.GetDeputyAttackPre(),
          .AttackFixed = own.GetAttackFixed(),
          .AttactWidthPre = own.GetAttactWidthPre(),
          .MainAttactWidthPre = own.GetMainAttactWidthPre(),
          .SkillCDPre = own.GetSkillCDPre(),
          .SkillCDFixed = own.GetSkillCDFixed(),
          .IsCanCanPenetration = own.IsCanCanPenetration};
}

// Skills under way are not ended here; CutSkills does that.
void PlayerControllerManager::StandStill() {
  MoveEnd(JoystickState::结束);
  playerCharatorController->DisableEnergyFull();
  AnimatorController->SetFire(false);
  audioController->Silence();
}

// Releases only this reference; the message lives on while someone else shares it.
void TemporaryData::ResetSkillMSG() { shot = nullptr; }
