/*
 * Takes a fighter through falls and returns, and turns the orders of each kind of fight into these
 * steps. A fall stops a return under way, marks him dead and raises `PlayerDie`, on which his
 * parts react. Then a timer or a picture from the fight server calls `Return`, which raises
 * `PlayerRelive`; its last subscriber here starts the routine that lifts him off the pad and gives
 * him back to the player or to the robot's brain. The state changes before either event goes out,
 * so a subscriber that asks `HpUtil` gets the new answer.
 */
#include "fight/fighter/FighterLife.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/anim/animator.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/AudioController.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/LuanDouFuhuodian.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/BeKilledInfor.h"
#include "fight/hud/ContinuityKillInfoUI.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/KillInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/model/FallenPieces.h"
#include "fight/paint/QXFightRange.h"
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "figures/HujiaController.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// Added to the revive time, because `Fall` starts the protection at once and not at the return.
// With a revive time of 5 it lasts 10.5 seconds from the fall.
constexpr float AfterReturn = 5.5f;  // seconds that nobody can hurt who is back where no base protects him

// In brawls and levels opponents wait where one comes back.
bool ReturnsAmongOpponents() {
  const FightRules& rules = GameCache::RoomInfo->Rules();
  return rules.brawl || rules.returns == FightRules::Return::Checkpoint;
}

// The end has the screen, and the camera.
bool IsOver() { return FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver(); }

// `UntilPad` takes nine tenths of this, so the return begins a little before the wait in `fTime`
// is over: a revive time of 5 gives 5.5 here and a return after 4.95 seconds.
float ReliveWait(const PlayerInfo& info) { return info.property.getReliveTime() + 0.5f; }

// Hat, shoes and weapon lie where he fell.
void DropThings(PlayerControllerManager& fighter) {
  // A fighter without a `ClothController` still drops his weapon.
  std::vector<Ref<SceneObject>> worn =
      fighter.ClothController ? fighter.ClothController->Loose() : std::vector<Ref<SceneObject>>();
  worn.push_back(fighter.EquipController->Weapon);
  // Kept because `Return` destroys the pieces when he comes back.
  fighter.TempData.dieNeedObj = DropPieces(worn);
}

// The player's own fall: he watches who did it.
void LookAtKiller(PlayerControllerManager& own, int killer) {
  // Killer 0 is nobody, so the director gets no new target then. Director and camera are each
  // optional, and the buttons go off even where there is no camera.
  const Ref<DoPathManager> director = DoPathManager::Instance;
  if (director) {
    if (killer != 0) director->SetAttackID(killer);
    director->SetActivityButton(own, false);
  }
  const Ref<CameraFlowFighting> camera = LiveForEver::CameraFlow;
  if (!camera) return;
  // The camera component is on just for the shake and goes off again before the director turns to
  // the killer. Both are checked once more in the timer, since either may be gone 0.3 seconds
  // later.
  camera->SetEnabled(true);
  camera->NormalShake(0.25f, 0.2f);
  After(own, 0.3, [camera, director] {
    if (camera) camera->SetEnabled(false);
    if (director) director->CameraFollowByAttack();
  });
}

void CheerOwnKill(const PlayerControllerManager& beaten) {
  constexpr int Beaten = 60102;
  const Ref<RoomUserInfo> seat = beaten.PlayerInfo->ORoomUserInfo;
  KillFlag::Show(beaten.Object());
  KillInfo::Show(seat ? seat->name : "");
  AudioManager::PlayAudio(Beaten);
}

}  // namespace

// Each part sees the fighter as the ones before it left it.
FighterLife::FighterLife(PlayerControllerManager& fighter) : fighter(fighter) {
  // When these run the state is already `Dead` and the hit points are 0. Order matters for whoever
  // adds a part: the pieces are dropped before `EquipController->Die`, for instance.
  fighter.PlayerDie.Add(*this, [&fighter](int) { fighter.head->HideXray(); });
  fighter.PlayerDie.Add(*this, [&fighter](int killer) { fighter.PlayerInfo->UpdateKillAndScore(killer); });
  fighter.PlayerDie.Add(*this, [&fighter](int killer) { fighter.playerCharatorController->Die(killer); });
  fighter.PlayerDie.Add(*this, [&fighter](int) { fighter.AnimatorController->Die(); });
  fighter.PlayerDie.Add(*this, [&fighter](int) { fighter.audioController->Silence(); });
  fighter.PlayerDie.Add(*this, [&fighter](int) { DropThings(fighter); });
  fighter.PlayerDie.Add(*this, [&fighter](int killer) { fighter.EquipController->Die(killer); });
  fighter.PlayerDie.Add(*this, [&fighter](int killer) { fighter.rpcPlayerManager->PlayerDie(killer); });
  fighter.PlayerDie.Add(*this, [&fighter](int) { fighter.EndActiveSkillTime(); });
  // `Brain` is asked at each fall instead of once here, as its answer depends on who owns the
  // robot at that moment.
  fighter.PlayerDie.Add(*this, [this](int) {
    if (const Ref<RobotBehaviorManager> brain = Brain()) brain->ResetOfDie();
  });
  fighter.PlayerDie.Add(*this, [this](int killer) { ShowFall(killer); });
  // Weapon, `PlayerInfo` and hit points are restored while he is still in `Returns`. `GoToPad`
  // comes last, since it starts the routine that ends that state.
  fighter.PlayerRelive.Add(*this, [&fighter] { fighter.EquipController->Relive(); });
  fighter.PlayerRelive.Add(*this, [&fighter] { fighter.PlayerInfo->Relive(); });
  fighter.PlayerRelive.Add(*this, [&fighter] { fighter.PlayerInfo->Hp->ReliveHp(); });
  fighter.PlayerRelive.Add(*this, [this] { GoToPad(); });
  // `state` is `Fights` already, so the picture over his head is left alone and only the seat's
  // `HpDieState` is written.
  Become(State::Fights);  // his seat may have left the last fight dead
}

// The one place that writes `state`, so that picture and seat stay in step with it. The picture
// changes only on the way into or out of `Dead`; `Returns` therefore shows as alive, and the seat
// has no value of its own for it. A fighter without a seat just skips that part.
void FighterLife::Become(State next) {
  const bool wasDead = state == State::Dead, isDead = next == State::Dead;
  state = next;
  if (isDead != wasDead) fighter.head->SetUIHead(isDead);
  if (const Ref<RoomUserInfo> seat = fighter.PlayerInfo->ORoomUserInfo)
    seat->HpDieState = next == State::Down ? DieState::倒地 : next == State::Dead ? DieState::死亡 : DieState::未死亡;
}

// Down

void FighterLife::GoDown() {
  // Being down is not death: the hit points are 0, but `IsDie` asks for the state and stays false,
  // so a later fall still counts.
  PlayerInfo& info = *fighter.PlayerInfo;
  Become(State::Down);
  ++info.ORoomUserInfo->rescueCount;
  // Only the client that runs him queues the change of form, and only if he is still 人形. `GetUp`
  // queues one under the opposite condition, so neither turns him when he already has the right
  // form.
  if (info.RunsHere() && info.Form() == SelfMode::人形) fighter.AddChangeModeMsgToCache();
  if (info.IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->ToMoyuHurt();
  After(*this, 0.2, [this] { fighter.appendObjectController->cuttleFishAnimator->Set("IsHurt", true); });
  info.Hp->SetCur(0);
  if (info.RunsHere() && fighter.robotBehaviorManager) fighter.robotBehaviorManager->StopNavAgent();
}

// The state goes first, then the hit points that the caller grants him; `SetCur` does not cap them
// at `Max`.
void FighterLife::GetUp(float hitPoints) {
  PlayerInfo& info = *fighter.PlayerInfo;
  Become(State::Fights);
  info.Hp->SetCur(hitPoints);
  fighter.appendObjectController->cuttleFishAnimator->Set("IsHurt", false);
  if (info.RunsHere() && info.Form() == SelfMode::墨鱼) fighter.AddChangeModeMsgToCache();
}

// Dead

void FighterLife::Fall(int killer, int weapon) {
  // He may fall again while still returning. The timer and the pad routine have to stop first, or
  // the old return would lift a dead man back into the fight.
  PlayerInfo& info = *fighter.PlayerInfo;
  wait.Stop();
  way.Stop();
  LightPad(false);
  // State and hit points are set before the event, because its subscribers may ask for both.
  Become(State::Dead);
  info.Hp->SetCur(0);
  fighter.PlayerDie(killer);
  // `PlayerDie` has no part in this: the protection begins with the fall and outlasts the wait, so
  // he is covered from the first moment back.
  if (ReturnsAmongOpponents()) Protect(info.property.getReliveTime() + AfterReturn);
  info.SetAttackID(killer);
  info.fTime = ReliveWait(info);
  if (fighter.flyController) fighter.flyController->SetEnabled(false);
  // From here on it is the window that tells the player who beat him with what; others need none.
  if (!info.IsMain()) return;
  BeKilledInfor::SetInfo(weapon, killer);
  BeKilledInfor::Show();
}

// Another fighter's fall is cheered only if this client's player did it. A player who beats
// himself gets the view of his own fall and no cheer.
void FighterLife::ShowFall(int killer) {
  const PlayerInfo& info = *fighter.PlayerInfo;
  const Ref<RoomUserInfo> seat = info.ORoomUserInfo;
  if (info.IsMain())
    LookAtKiller(fighter, killer);
  else if (killer == Role::OwnId())
    CheerOwnKill(fighter);

  // The killer may have no seat, or a seat but no body here. Without a seat the message is left
  // out; without a body there is no ink either, and the effect takes the colour of the one who
  // fell.
  const RoomInfo::Seat by = GameCache::RoomInfo->GetRoomUser(killer, RoomInfo::InFight);
  if (by && seat) ContinuityKillInfoUI::Show(by->gid, by->name, seat->gid, seat->name);
  const Ref<PlayerControllerManager> winner = by ? GameCache::GetPlayerPCM(killer) : nullptr;
  if (winner) LibsDyeInk::DyeInk(*winner->PlayerInfo, "Brush_1", fighter.Position() + Up * 2.0f, 1);
  const Colour colour = (winner ? *winner->PlayerInfo : info).SelfTrueColor();
  EffectRecoveryManager::ShowAt(fighter.Position(), EffectRecoveryManager::GetEffectGameObject("dead_eff", colour));
  // Whom he beat himself, a player hears however far away that was.
  if (seat)
    AudioManager::PlayAudio(seat->sex == 1 ? AudioName::人_男_死亡 : AudioName::人_女_死亡,
                            killer == Role::OwnId() ? nullptr : fighter.AudioSource);
}

// The way back

float FighterLife::UntilPad() const { return ReliveWait(*fighter.PlayerInfo) * 0.9f; }

// The timer goes through the same door as a server's picture, and `Return` lets only the first of
// them in. `Fall` stops the timer, so a wait never reaches into the next death.
void FighterLife::ReturnInTime() {
  wait = After(*this, UntilPad(), [this] { fighter.WaitViceCharactrerRelive(); });
}

// Does nothing unless he is dead, so calling it twice is harmless: the first call moves him to
// `Returns`. The timer is stopped in case the return was ordered before it ran out.
void FighterLife::Return() {
  if (state != State::Dead) return;
  wait.Stop();
  // The list is emptied as it is taken, so the next fall starts with none of these. A piece may
  // have gone by itself meanwhile.
  for (const Ref<SceneObject>& piece : std::exchange(fighter.TempData.dieNeedObj, {}))
    if (piece) piece->Destroy();
  fighter.PlayerInfo->lastFtime = Time::Now();
  // Must precede `PlayerRelive`: its subscribers should find him returning, no longer dead.
  Become(State::Returns);
  fighter.SetMsgState(MsgLocation::人形墨鱼, static_cast<int>(SelfMode::人形));
  fighter.PlayerRelive();
}

// Goes to the pad without raising `PlayerRelive`, so the subscribers that restore weapon and hit
// points do not run. What a fall would have ended, flying, sliding and energy, is settled here
// instead.
void FighterLife::StartOnPad() {
  PlayerInfo& info = *fighter.PlayerInfo;
  info.IsFlying = info.IsSliding = false;
  info.DieLoseEnergy();
  Become(State::Returns);
  GoToPad();
}

// Once the game is over nobody is brought back, and he stays in `Returns`. The same holds without
// a director, as the routine that makes him rise runs on it.
void FighterLife::GoToPad() {
  if (IsOver()) return;
  fighter.rpcPlayerManager->Relive();
  LightPad(true);
  const Ref<DoPathManager> director = DoPathManager::Instance;
  if (!director) return;
  if (fighter.PlayerInfo->IsMain()) {
    BeKilledInfor::HideWindow();
    director->ReLiveView(fighter);
  }
  // Two of these routines on one fighter would raise him twice, so the former is stopped first.
  way.Stop();
  way = StartRoutine(*director, LeavePad());  // which ends with the scene, too
}

// Others have their glow, and the pad its peace, when one sees them; the player when he fights.
Routine FighterLife::LeavePad() {
  // The player rises after 2.2 seconds and has control after 3.5; others rise after 2 and robots
  // think again after 3. The player's pad stays lit until he has control, that of others goes calm
  // as they rise.
  const bool isMain = fighter.PlayerInfo->IsMain();
  co_await Seconds(2);
  // Both models go back to the fighter's own origin before `Rise` picks the form to show.
  for (const Ref<SceneObject>& model :
       {fighter.appendObjectController->cuttlefishObject, fighter.rpcPlayerManager->FishToPersonObj})
    model->SetLocalPosition(Vec3(0));
  if (isMain) co_await Seconds(0.2);
  Rise();
  if (isMain) {
    if (!IsOver()) DoPathManager::Instance->Follow(fighter.appendObjectController->CamFlowObj);
  } else {
    DoPathManager::Instance->ReliveViewOfOther(fighter);
    LightPad(false);
  }
  co_await Seconds(isMain ? 1.3 : 1);
  isMain ? TakeControl() : ThinkAgain();
}

// Until here `IsReliving` is true; from here he counts as fighting, though player and robot get
// control a moment later. He comes back as 人形, whatever he was when he fell.
void FighterLife::Rise() {
  PlayerInfo& info = *fighter.PlayerInfo;
  info.SetChangeMode(BasePlayerMode::Make(SelfMode::人形, fighter));
  fighter.rpcPlayerManager->ChangeModeWithSelfMode(!info.IsMain());
  Become(State::Fights);
  EffectRecoveryManager::ShowOn(fighter.Object(),
                                EffectRecoveryManager::GetEffectGameObject("hudunsuilie", info.SelfTrueColor()));
}

// The game can stop or end during the wait in `LeavePad`, and then controls and buttons stay as
// they are.
void FighterLife::TakeControl() {
  if (!ScenesManager::IsGameRun() || IsOver()) return;
  fighter.PlayerInfo->SetCanDoAnything();
  fighter.mCharactrerController->SetEnabled(true);
  DoPathManager::Instance->SetActivityButton(fighter, true);
  LightPad(false);
}

// A robot that this client runs.
Ref<RobotBehaviorManager> FighterLife::Brain() const {
  // Null for a player, for another client's robot and when merely watching, so callers check the
  // result and do nothing.
  const bool thinks = fighter.PlayerInfo->IsOwnerRobot() && !GameCache::RoomInfo->isWatchBattleStyle;
  return thinks ? fighter.robotBehaviorManager : nullptr;
}

void FighterLife::ThinkAgain() {
  const Ref<RobotBehaviorManager> brain = Brain();
  if (!brain) return;
  // The fresh start has to come before `ResetOfRelive`, which every robot run here gets in any
  // style.
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::随机武器) {  // as its new weapon asks
    brain->OnInit();
    brain->InitAndBegin();
  }
  brain->ResetOfRelive();
}

// A pad's lights run while somebody returns on it.
void FighterLife::LightPad(bool on) {
  constexpr float Busy = -20, Calm = -1.59f;
  // Remembers what this fighter last asked for, so repeated calls change nothing. The counts below
  // rely on it: `Fall` switches off even a pad that was never lit, which would otherwise take one
  // too many.
  if (std::exchange(isPadLit, on) == on) return;
  const PlayerInfo& info = *fighter.PlayerInfo;
  // In this mode the pad has a light of its own, so nothing is counted; it takes the colour of the
  // seat's place before it starts.
  if (GameCache::RoomInfo->IsDaLuanDouMode()) {
    const Ref<LuanDouFuhuodian> pad = fighter.rpcPlayerManager->LDFuhuodian();
    if (!pad) return;
    if (!on) return pad->TaiziFuhuoEnd();
    pad->ChangeTaiziColor(info.ORoomUserInfo->Loc());
    return pad->TaiziFuhuoStart();
  }
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  if (style == FightStyle::大逃杀 || style == FightStyle::训练关卡2) return;
  // The counts are shared by all fighters of a group, and the pad calms down only at 0. If two
  // mates return, the count goes 1, 2; when the first leaves it is 1 and still `Busy`, and the
  // second makes it 0 and `Calm`. Any group but 1 uses the other count.
  int& others = info.Group == 1 ? RPCPlayerManager::ReliveCountGroup1 : RPCPlayerManager::ReliveCountGroup0;
  others += on ? 1 : -1;
  fighter.rpcPlayerManager->SetTaiziSpeed(others ? Busy : Calm);
}

void FighterLife::Protect(float seconds) {
  // An earlier protection would end the new one too soon. After a fall at 0 seconds with 10.5 to
  // run and another at 6, the first timer would switch it off at 10.5 instead of 16.5.
  protection.Stop();
  fighter.PlayerInfo->SetBaseInOrOut(true);
  protection = After(*this, seconds, [this] { fighter.PlayerInfo->SetBaseInOrOut(false); });
}

// By the rules of each kind of fight

void PlayerControllerManager::DoNormalDie(int attacker, int weaponType, int relivePad, int newWeapon) {
  // Here the client times the return itself. A pad or weapon of 0 means no change: he keeps the
  // pad he had and starts no change of weapon.
  life->Fall(attacker, weaponType);
  if (relivePad) rpcPlayerManager->FuhodianLoc = relivePad;
  if (newWeapon) Run(DieChangeWeapon(newWeapon));
  WaitViceCharactrerReliveOne();
}

// Each picture of a fight server tells how many hit points are left.
void PlayerControllerManager::TakeHealth(int percent, int killer, int weaponType, int relivePad, int newWeapon) {
  // A dead fighter with points left returns, a living one with none dies, and otherwise only a
  // difference counts. The own share is rounded up before comparing: 0.4 of 200 is 0.2 percent and
  // counts as 1, so somebody barely alive is not taken for 0.
  const bool dead = PlayerInfo->Hp->IsDie();
  if (percent > 0 && dead)
    WaitViceCharactrerRelive();
  else if (percent == 0 && !dead)
    DieDealWith(killer, weaponType, relivePad, newWeapon);
  else if (!dead && percent != Truncate(std::ceil(PlayerInfo->Hp->GetProportion() * 100)))
    ChangeBlood(static_cast<float>(percent));
}

// Unlike `DoNormalDie` it takes the pad as given, even 0, and starts no timer: a later picture
// with points above 0 brings him back.
void PlayerControllerManager::DieDealWith(int killer, int weaponType, int relivePad, int newWeapon) {
  life->Fall(killer, weaponType);
  rpcPlayerManager->FuhodianLoc = relivePad;
  if (GameCache::RoomInfo->MFightStyle() != FightStyle::随机武器) return;
  // Looked up for the log alone; the change of weapon is made for every fighter in this style,
  // known item or not.
  const Item* const weapon = Item::GetItemByID(newWeapon);
  if (PlayerInfo->IsMain() && weapon)
    Debuger::Log("{} isDie:{}---随机武器 更换武器：{}", PlayerInfo->ORoomUserInfo->name, PlayerInfo->Hp->IsDie(),
                 weapon->Name);
  SJWQChangeWeapon(newWeapon);
}

void PlayerControllerManager::DoDTSHurt() {
  Debuger::Log("倒地");
  // Out of the mech first: it gives him back his size and his own colliders, and a mate has to
  // find him.
  JiJiaControl::JiJiaLeave(*this);
  life->GoDown();
}

// He stays out, unless a mate brings his plate home.
void PlayerControllerManager::DoDTSDie(int killer) {
  // A repeated order must stop here, or the count of the living would drop twice for one man.
  if (PlayerInfo->Hp->IsDie()) return;
  // He is still alive at this point, so leaving may start `JumpOff`; that ends by itself once
  // `Fall` has marked him dead.
  JiJiaControl::JiJiaLeave(*this);
  life->Fall(killer, 0);
  GameCache::RoomInfo->SetAlivePlayerCount(GameCache::RoomInfo->AlivePlayerCount() - 1);
  if (PlayerInfo->RunsHere()) Debuger::LogError("死亡掉落");
  if (PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->FinishFight();
  if (HJController) HJController->ChangeHujia(nullptr);
  // No timer was started, so both forms are hidden and stay so until something else brings him
  // back.
  appendObjectController->PersonObject->SetActive(false);
  appendObjectController->cuttlefishObject->SetActive(false);
}

void PlayerControllerManager::WaitViceCharactrerRelive() { life->Return(); }
void PlayerControllerManager::WaitViceCharactrerReliveOne() { life->ReturnInTime(); }
