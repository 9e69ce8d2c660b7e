/*
 * Sets a fighter up for a fight, carries its state from frame to frame and books its hits, deaths
 * and return. Init, or InitWithRobotEmeny for a level's monster, has to come first: it fills the
 * property table, from which meters, speeds and hit points are then drawn, and installs the
 * PlayerMode that Form() reads. After that UpdateModel drives each frame: timers, brush, then for
 * a fighter run by this client the ground probe, whose PRayCollision decides speed and slope
 * limit. Hits and deaths come in through SetAttackID and UpdateKillAndScore, which also reach the
 * HUD and the killer's own PlayerInfo.
 */
#include "fight/fighter/PlayerInfo.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/ActivityRows.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TextRows.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/store/store.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/BloodScreenController.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/HurtFrom.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/model/WeaponEventController.h"

namespace {

constexpr int RobotLevels = 36;  // row of the settings from the server
// Seconds handed back by the three methods that switch a protection on. No timer runs in this
// class, so the caller has to call the matching DisAppear method when they are over.
constexpr float ProtectionTime = 10;

}  // namespace

void PlayerInfo::Tell(std::shared_ptr<BaseMessage> message) const {
  // A robot enemy passes RunsHere on every client, so without the second test each of them would
  // send the same message.
  if (RunsHere() && !isRobotEnemy) Fight::Now()->referee->Tell(*this, std::move(message));
}

// Set-up

void PlayerInfo::SetUserId(int id) {
  UserId = id;
  isMain = id == Role::OwnId();
  // Needs pcm to be set already, which is why both set-up methods assign it first. A bare info has
  // an id but no fighter, and then nothing is registered.
  if (isMain && pcm) GameCache::SetMainPlayer(pcm);
}

// The order matters: property before the meters and Hp that are computed from it, SetUserId before
// the uses of isMain, Group before the comparison with the local player's.
void PlayerInfo::Init(RoomUserInfo& seat, PlayerControllerManager& fighter) {
  pcm = fighter;
  property.Init(seat);
  ORoomUserInfo = seat;
  SetUserId(seat.gid);
  if (const auto projector = fighter.appendObjectController->MoyuProjector) projector->SetActive(isMain);
  weaponID = seat.UserEquips.WeaponID;
  PWeapon = Item::GetItemByID(weaponID);
  const RoomInfo& room = *GameCache::RoomInfo;
  // In a brawl each seat is its own side, and in battle royale the team number is. Otherwise the
  // parity of the seat decides: seat 4 gives side 0, seat 5 gives side 1.
  Group = room.IsDaLuanDouMode()                     ? seat.Loc()
          : room.MFightStyle() == FightStyle::大逃杀 ? seat.teamNumber
                                                     : seat.Loc() % 2;
  SetMeters();
  SetColours(seat);
  // An index outside the table takes the nearest end, so -1 becomes 0 and one past the last
  // becomes the last.
  CharacterColor = SettingUtil::skinTrueColors[static_cast<size_t>(
      std::clamp(seat.characterColor, 0, static_cast<int>(std::size(SettingUtil::skinTrueColors)) - 1))];
  // The comparison needs a main player whose Group is already set. Until there is one, just the
  // local player himself counts as friendly here.
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  IsMainPlayerFriendly = isMain || (own && own->PlayerInfo && own->PlayerInfo->Group == Group);
  SetChangeMode(BasePlayerMode::Make(SelfMode::人形, fighter));
  Hp.emplace(fighter, property.getBloodMax());
  BloodSpeed = 0;
}

// Gives a monster no seat, so ORoomUserInfo stays empty and IsOwnerRobot is false for it;
// isRobotEnemy is what makes RunsHere true. Its side 2 can't come out of the parity rule in Init,
// so in a two-sided fight it belongs to neither team. Hit points come from the monster's row and
// not from the property.
void PlayerInfo::InitWithRobotEmeny(PlayerControllerManager& fighter, const MonsterData& monsterData, int userId) {
  constexpr int Weapon = 10003, Cloth = 30003, Tire = 20003, Shoes = 40003, EnemySide = 2;
  isRobotEnemy = true;
  pcm = fighter;
  property.Init(Weapon, {Cloth}, {Tire}, {Shoes}, {});
  SetUserId(userId);
  PWeapon = Item::GetItemByID(monsterData.GunDataID);
  if (!PWeapon) {
    Debuger::Log("找不到武器，头发动作默认设置为机枪");
    // The ID is read right below, so the fallback weapon has to exist in the item table.
    PWeapon = Item::GetItemByID(Weapon);
  }
  weaponID = PWeapon->ID;
  Group = EnemySide;
  SetMeters();
  BombFillAmount = 1;
  SelfColor = GameCache::RoomInfo->RightColor;
  OtherColor = GameCache::RoomInfo->LeftColor;
  CharacterColor = SettingUtil::skinTrueColors[0];
  SetChangeMode(BasePlayerMode::Make(SelfMode::人形, fighter));
  Hp.emplace(fighter, static_cast<float>(monsterData.Hp));
}

// Energy starts empty and has to be earned, while ink starts full. The ink rate is that of a
// person on neutral ground. Call it after property.Init, because every value but the jump ratio is
// read from there.
void PlayerInfo::SetMeters() {
  Energy.Max = Energy.BeginMax = static_cast<float>(property.energyMaxValue);
  Energy.Cur = 0;
  EnergySpeed = property.getEnergySpeed();
  Ink.Max = Ink.BeginMax = Ink.Cur = property.getInkValueMax();
  InkValueSpeed = property.InkSpeed(false, NoInk);
  JumpMoveRatio = PersionJMoveRatio;
}

// Two-sided fights keep two sets: the real colours of the room for display, and red or green marks
// that stand in the paint textures. Classify compares pixels with SelfPaintColor, so it has to
// equal what this fighter's side paints. Brawls and battle royale have no single opponent, and
// OtherColor isn't set here for them.
void PlayerInfo::SetColours(const RoomUserInfo& seat) {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.IsDaLuanDouMode()) {
    SelfColor = SelfPaintColor = TeamColours::GetDLDQxColor(seat.Loc());
  } else if (room.MFightStyle() == FightStyle::大逃杀) {
    SelfColor = SelfPaintColor = TeamColours::GetDTSQxColor(seat.teamColorIdx);
  } else {
    SelfColor = seat.IsLeftGroup ? room.LeftColor : room.RightColor;
    OtherColor = seat.IsLeftGroup ? room.RightColor : room.LeftColor;
    SelfPaintColor = seat.IsLeftGroup ? RedPaintColor : GreenPaintColor;
    OtherPaintColor = seat.IsLeftGroup ? GreenPaintColor : RedPaintColor;
  }
}

// "1,10,2,3;11,20,4,5": up to which of the player's levels friends and foes are how good.
void PlayerInfo::ChooseRobotLevel() {
  // Needs ORoomUserInfo, so call it after Init. Without an own seat or a settings row, robotLevel
  // keeps its value.
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  const Config* const row = GameCache::Config.Find(RobotLevels);
  if (own && row)
    for (const std::string_view entry : Split(row->context, ";")) {
      const auto numbers = Split(entry, ",");
      const int level = GameCache::GameUserInfo->roleInfo->level;
      // The first range that holds the level wins; entries with fewer than four numbers are passed
      // over. With the row above, level 12 fails 1 to 10 and fits 11 to 20, so a friend gets 4 and
      // a foe 5.
      if (numbers.size() < 4 || level < ToInt(numbers[0]) || level > ToInt(numbers[1])) continue;
      robotLevel = ToInt(numbers[ORoomUserInfo->Loc() % 2 == own->Loc() % 2 ? 2 : 3]);
      break;
    }
  Debuger::LogError("AI ->> {}", robotLevel);
}

// Monsters and bare infos have no seat, so the test for it comes first and makes them false.
bool PlayerInfo::IsOwnerRobot() const { return ORoomUserInfo && ORoomUserInfo->IsRobotController; }

// Locks and protection

bool PlayerInfo::IsCanMove() const { return !locks.Has(Locks::Move); }
bool PlayerInfo::IsCanRotate() const { return !locks.Has(Locks::Turn); }
bool PlayerInfo::IsCloudNotDoAct() const { return locks.Has(Locks::Act); }
// The fighter passes itself to Add here and to Remove in SetCanDoAnything, so the two calls belong
// together as a pair.
void PlayerInfo::SetCannotDoAnything() { locks.Add(*this); }
void PlayerInfo::SetCanDoAnything() { locks.Remove(*this); }

void PlayerInfo::SetDisCharacterMotor(bool off) { DisCharacterMotor = off; }

// Invincibility has two sources, the base and the skill, and IsInvincible is true while either
// holds. Whoever leaves the base with the skill still running stays invincible.
void PlayerInfo::SetBaseInOrOut(bool inside) {
  isBaseIn = inside;
  IsInvincible = inside || isSkillInvincible;
}
float PlayerInfo::SetInvicibleAndGetTime() {
  isSkillInvincible = IsInvincible = true;
  return ProtectionTime;
}
void PlayerInfo::SetInvicibleDisAppear() {
  isSkillInvincible = false;
  // Falls back to the base's protection instead of false, for a skill that runs out while the
  // fighter is at home.
  IsInvincible = isBaseIn;
}
// Returns the seconds it lasts, 10, and not the 80 points, which stand in shieldValue. A second
// call fills the shield up to 80 again and doesn't add to it.
float PlayerInfo::SetShieldAndGetValue() {
  isShield = true;
  shieldValue = 80;
  return ProtectionTime;
}
void PlayerInfo::SetShieldDisAppear() {
  isShield = false;
  shieldValue = 0;
}
float PlayerInfo::SetProtectEnergyAndGetTime() {
  isProtectEnergy = true;
  ProtectEnergyValue = 100;
  return ProtectionTime;
}
void PlayerInfo::SetProtectEnergyDisAppear() {
  isProtectEnergy = false;
  ProtectEnergyValue = 0;
}

// Each frame

void PlayerInfo::UpdateModel() {
  UpdateTime();
  BrushEffect();
  // Fighters run by other clients need just the timers and the brush here. Monsters stop here too,
  // so they get no ground probe or speed from this method.
  if (!RunsHere() || isRobotEnemy) return;
  // The probe fills PRayCollision, UpdateSpeed chooses the ground from it, and PersonMoveSpeed
  // then scales MoveSpeed in place. MoveSpeed has to be set anew before that last step, or the
  // weapon's factor would pile up frame after frame.
  CheckCollisionDirction();
  UpdateSpeed();
  PersonMoveSpeed();
}

void PlayerInfo::UpdateTime() {
  for (float* const left : {&inkTime, &engTime, &cannotDownTime, &coolingTishiTime})
    if (*left > 0) *left -= Time::Delta();
}

static bool IsBrush(const Item* weapon) {
  return weapon && static_cast<TbItemSubType2>(weapon->Subtype2) == TbItemSubType2::刷子;
}

void PlayerInfo::BrushEffect() {
  if (!IsBrush(PWeapon)) return;
  // Looked up when first needed and again each frame until it is found. Until then lastInkEnough
  // stays as it is, so the change is still reported afterwards.
  if (!weaponEventController) weaponEventController = pcm->Object().GetBelow<WeaponEventController>();
  if (!weaponEventController) return;
  // The two limits differ so that the brush doesn't flicker. It runs dry when the ink warning
  // starts, and gets wet again once the warning is over and ink is above 5 percent. With Max 100,
  // a dry brush stays dry at 4 and is wet at 6, while a wet one at 4 stays wet.
  const bool dry = inkTime > 0 || (!lastInkEnough && Ink.Cur <= 0.05f * Ink.Max);
  if (dry && lastInkEnough) weaponEventController->BrushNotInk();
  if (!dry && !lastInkEnough) weaponEventController->BrushHaveInk();
  lastInkEnough = !dry;
}

void PlayerInfo::ResetBrush() {
  // Pretends that the brush was dry, so that the next BrushEffect sends BrushHaveInk if there is
  // ink enough.
  if (IsBrush(PWeapon)) lastInkEnough = false;
}

void PlayerInfo::UpdateSpeed() {
  // What is neither own nor enemy ink counts as neutral, and so does having nothing within reach.
  const Ground ground = IsSelfColor() ? OwnInk : IsEnemyColor() ? EnemyInk : NoInk;
  const MsgInkLocation ink = ground == OwnInk     ? MsgInkLocation::己方
                             : ground == EnemyInk ? MsgInkLocation::敌方
                                                  : MsgInkLocation::空地;
  PlayerMode->UpdateSpeed(ground);
  ChangeSelfModeForSlopmit(ground != OwnInk, Form());
  pcm->SetMsgState(MsgLocation::敌方己方, static_cast<int>(ink));
  SetMoyuPorjector(ink);
}

// Only an ink-fish on its own ink gets up walls.
void PlayerInfo::ChangeSelfModeForSlopmit(bool isLimit45, SelfMode willSelfMode) {
  // The slope limit is written just when one of the two inputs has changed, and not every frame.
  if (isLimit45 != lastIsLimit45 || willSelfMode != lastSelfMode)
    pcm->mCharactrerController->slopeLimit = !isLimit45 && willSelfMode == SelfMode::墨鱼 ? 90 : 45;
  lastIsLimit45 = isLimit45;
  lastSelfMode = willSelfMode;
}

void PlayerInfo::SetMoyuPorjector(MsgInkLocation ink) {
  const Ref<SceneObject> projector = pcm->appendObjectController->MoyuProjector;
  // Hidden for the local player while he is an ink-fish on his own ink, and shown otherwise. Other
  // fighters' projectors are left as Init switched them, off.
  if (isMain && projector) projector->SetActive(Form() != SelfMode::墨鱼 || ink != MsgInkLocation::己方);
}

void PlayerInfo::PersonMoveSpeed() {
  if (Form() != SelfMode::人形 || !PWeapon) return;
  const AnimatorController& body = *pcm->AnimatorController;
  bool used = false;
  // Each kind of weapon has its own sign of being in use: a charged shot, plain fire, either of
  // them, or for the brush its movement. A kind not listed returns at once and leaves MoveSpeed
  // unscaled.
  switch (static_cast<TbItemSubType2>(PWeapon->Subtype2)) {
    case TbItemSubType2::狙击枪:
    case TbItemSubType2::榴弹枪:
      used = body.IsXuliFire;
      break;
    case TbItemSubType2::机枪:
    case TbItemSubType2::泡泡枪:
    case TbItemSubType2::毛笔:
      used = body.GetIsFire();
      break;
    case TbItemSubType2::刷子:
      used = pcm->playerCharatorController->IsBrushMoving();
      break;
    case TbItemSubType2::加特林:
      used = body.IsXuliFire || body.GetIsFire();
      break;
    default:
      return;
  }
  MoveSpeed *= used ? PWeapon->Speed2 : PWeapon->Speed1;
}

void PlayerInfo::ChangeColorBecauseOfBloodChange() { PlayerMode->ChangeColorBecauseOfBloodChange(); }

// Death and return

void PlayerInfo::SetAttackID(int id) {
  // Kept even if nobody with that id is found, so AttackID may name a fighter that is gone.
  attackID = id;
  const Ref<PlayerControllerManager> attacker = GameCache::GetPlayerPCM(id);
  // The pointer to the attacker is left out for harm done to oneself and once the victim is dead.
  if (isMain && HurtFrom::Instance && attacker && attacker != pcm && !Hp->IsDie()) HurtFrom::Instance->Show(*attacker);
  // An attacker without a seat, such as a monster, has no colour to lend, so the overlay stays as
  // it is.
  if (!isMain || !BloodScreenController::Instance || !attacker || !attacker->PlayerInfo->ORoomUserInfo) return;
  const RoomUserInfo& seat = *attacker->PlayerInfo->ORoomUserInfo;
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.IsDaLuanDouMode())
    BloodScreenController::Instance->OClor = TeamColours::GetDLDQxColor(seat.Loc());
  else if (room.MFightStyle() == FightStyle::大逃杀)
    BloodScreenController::Instance->OClor =
        pcm->isDuQuan() ? TeamColours::GetDTSPoisonColor() : TeamColours::GetDTSQxColor(seat.teamColorIdx);
  else
    return;
  // Starts the two seconds in which IsCanColor holds the ink's colour back. Two-sided fights have
  // returned before this.
  colorTime = Time::Now();
}

void PlayerInfo::SetInDuQuan(bool inside) {
  isInDuQuan = inside;
  if (!inside || !isMain || !BloodScreenController::Instance) return;
  BloodScreenController::Instance->OClor = TeamColours::GetDTSPoisonColor();
  colorTime = Time::Now();
}

bool PlayerInfo::IsCanColor() const {
  // The attacker's colour gets two seconds before the ink underfoot may replace it, and then just
  // while hit points are draining. A hit at second 30 blocks it at 31.5 and no longer at 32.1.
  return GameCache::RoomInfo->IsDaLuanDouMode() && BloodSpeed < 0 && Time::Now() - colorTime > 2;
}

void PlayerInfo::UpdateKillAndScore(int AttackerID) {
  if (ScenesManager::SGameStaue() == GameStaue::结束) return;  // the result is on its way
  Debuger::LogError("UpdateKillAndScore：{}", AttackerID);
  ++PDie;
  // After a lost connection the count goes on.
  if (isMain) {
    Debuger::Log("保存死亡次数：{}", PDie);
    Store::Set(Format("{}pDie", UserId), PDie);
  }
  // Comes before the look for a killer, so a death by one's own hand or by nobody also changes the
  // energy, though nobody is rewarded.
  DieLoseEnergy();
  const Ref<PlayerControllerManager> killer = GameCache::GetPlayerPCM(AttackerID);
  if (!killer || killer == pcm) return;
  PlayerInfo& winner = *killer->PlayerInfo;
  // The reward is read from the victim's property but is a percentage of the killer's meter: with
  // a Max of 200 and a killEnergy of 15 he gets 30.
  winner.Energy.Add(winner.Energy.Max * static_cast<float>(property.killEnergy) * 0.01f);
  ++winner.PKill;
  winner.KillScore += static_cast<float>(property.killScore);
  if (FightingUI::Instance && winner.ORoomUserInfo)
    FightingUI::Instance->DLDUpdateKill(winner.ORoomUserInfo->Loc(), winner.PKill);
  if (winner.isMain && CrosshairController::Instance) CrosshairController::Instance->ShowKillState();
}

float PlayerInfo::KDI(float score, int kills, int deaths) {
  // Kills per death is a division of whole numbers, so 7 kills and 2 deaths count as 3. With a
  // score of 3000 that makes 3 * (1 + 0.6) = 4.8. Without deaths the kills count as they are,
  // which also avoids a division by zero.
  return 3 * (score / 3000 + 0.2f * static_cast<float>(deaths > 0 ? kills / deaths : kills));
}

void PlayerInfo::DieLoseEnergy() { Energy.Add(Energy.Cur * property.getReliveLoseEnergy()); }

void PlayerInfo::Relive() {
  // Hit points and energy aren't restored here; just the ink is.
  Ink.Cur = Ink.Max;
  BloodSpeed = cannotDownTime = 0;
  PRayCollision = {};  // he has left where he fell
}

void PlayerInfo::SetDisconnectPDie() { DisconnectPDie = PDie; }
void PlayerInfo::SetChangeMode(std::shared_ptr<BasePlayerMode> form) { PlayerMode = std::move(form); }
