// What holds in all fights, and the rules of those without a fight server.
#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/IMode.h"
#include "fight/flow/LuanDouFuhuodian.h"
#include "fight/flow/Referee.h"
#include "fight/hud/FightBaseUI.h"

// A static inside the function is built on first use. ForStyle objects of other files register
// while statics are still being set up, in no fixed order, so a plain global might not exist yet.
static std::map<FightStyle, std::pair<Referee::Maker, Referee::ServedMaker>>& Makers() {
  static std::map<FightStyle, std::pair<Referee::Maker, Referee::ServedMaker>> makers;
  return makers;
}
Referee::ForStyle::ForStyle(FightStyle style, Maker make, ServedMaker served) { Makers()[style] = {make, served}; }

std::unique_ptr<Referee> Referee::Make(const RoomInfo& room) {
  const auto own = Makers().find(room.MFightStyle());
  // The first maker serves fights without a fight server, the second gets the server's address. A
  // style that registered neither falls back to the general referee of that sort.
  if (!room.IsNeedConnectToFightServer())
    return own == Makers().end() ? std::make_unique<LocalReferee>() : own->second.first();
  return own == Makers().end() ? std::make_unique<ServerReferee>(room.serverIpPort)
                               : own->second.second(room.serverIpPort);
}

void Referee::EachFrame() {
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) Burn(*fighter);
  if (const Ref<IMode> mode = IMode::Instance) {
    mode->OnUpdate();
    RoomInfo& room = *GameCache::RoomInfo;
    if (const auto score = mode->Score()) room.LeftScore = score->left, room.RightScore = score->right;
  }
}

// Enemy ink hurts, but kills nobody who stands; the own one heals.
void Referee::Burn(PlayerControllerManager& fighter) {
  const PlayerInfo& info = *fighter.PlayerInfo;
  const bool stands = !info.ORoomUserInfo || info.ORoomUserInfo->HpDieState == DieState::未死亡;
  const float hp = info.Hp->Cur(), speed = info.BloodSpeed;
  // Healing stops at Max. Harm goes on only above a tenth of Max for one who stands: with Max 100
  // no further step starts at 10. One who is down loses it until 0.
  if (speed > 0 ? hp < info.Hp->Max : hp > 0 && (hp > 0.1f * info.Hp->Max || !stands))
    fighter.SendChnageBlood(speed * Time::Delta());
}

float Referee::HarmOf(const PlayerControllerManager& by, const Blow& blow) {
  // Cut to whole numbers before and after the factor: 25.9 at 0.5 becomes 25, then 12.5, then 12.
  return std::trunc(std::trunc(blow.harm) * by.robotHarmAtten());
}

Routine LocalReferee::Join() {
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList)
    if (seat->isRobot && seat->pcm) {
      // The level is chosen before the brain starts.
      seat->PlayerInfo->ChooseRobotLevel();
      if (const Ref<RobotBehaviorManager> brain = seat->pcm->robotBehaviorManager) brain->OnInit();
    }
  co_return;
}

void LocalReferee::EachFrame() {
  constexpr int FramesBetweenCounts = 10;
  // While the banner stands, the score stays as it was when the time was up.
  if (Time::Frame() % FramesBetweenCounts == 0 && !Fight::Now()->isGameTimeOver()) Count();
  // Comes after Count, so that a mode with a score of its own replaces the sums of the fighters.
  // The check below then sees the result of both.
  Referee::EachFrame();
  if (IsDecided() && FightBaseUI::BInstance) FightBaseUI::BInstance->FinishFight();
}

// Of fights that no clock ends.
bool LocalReferee::IsDecided() {
  if (IMode::Instance && IMode::Instance->IsOver()) return true;
  const FightRules& rules = GameCache::RoomInfo->Rules();
  const auto hasWon = [&](const RoomInfo::Seat& seat) {
    return seat->PlayerInfo && seat->PlayerInfo->PKill >= rules.kills;
  };
  // A limit of 0 means none; without this test everybody with 0 kills would have won at once.
  if (rules.kills > 0 && std::ranges::any_of(GameCache::RoomInfo->RoomUserList, hasWon)) return true;
  return rules.brawl && Fight::Now()->isGameTimeOver();
}

void LocalReferee::Count() {
  RoomInfo& room = *GameCache::RoomInfo;
  // Summed anew each time, odd seats to the left side and even ones to the right. Each fighter's
  // score is cut before it is added, so 10.6 and 10.6 make 20, not 21.
  room.LeftScore = room.RightScore = 0;
  for (const RoomInfo::Seat& seat : room.RoomUserList) {
    if (!seat->PlayerInfo) continue;
    PlayerInfo& info = *seat->PlayerInfo;
    info.PScore = info.AddMoScroe + info.KillScore;
    (seat->Loc() % 2 ? room.LeftScore : room.RightScore) += Truncate(info.PScore);
  }
}

void LocalReferee::Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) {
  const int attacker = by.PlayerInfo->UserId;
  const float harm = HarmOf(by, blow);
  PlayerInfo& hurt = *victim.PlayerInfo;
  hurt.SetAttackID(attacker);
  // A blow equal to what is left already fells him: 30 harm against 30 health. The attacker is
  // noted before this return, so he is known in both cases. The cap below matters when harm is
  // negative and therefore heals.
  if (hurt.Hp->Cur() <= harm) return victim.SendDieToSelf(attacker, blow.skill);
  hurt.Hp->SetCur(std::min(hurt.Hp->Cur() - harm, hurt.Hp->Max));
}

void LocalReferee::Heal(PlayerControllerManager& fighter, float change) {
  const HpUtil& hp = *fighter.PlayerInfo->Hp;
  fighter.ShowBlood(std::clamp(hp.Cur() + change, 0.0f, hp.Max));
}

void LocalReferee::Fall(PlayerControllerManager& fighter, int killer, int weapon) {
  const PlayerInfo& info = *fighter.PlayerInfo;
  // Several blows may report the same fall; only the first one counts.
  if (info.Hp->IsDie()) return;
  Debuger::Log("处理死亡");
  const RoomInfo& room = *GameCache::RoomInfo;
  // GetFuhuodianLoc moves the turn on to the next pad, so it is asked once for each fall, and only
  // in a brawl.
  fighter.DoNormalDie(killer, weapon, room.IsDaLuanDouMode() ? LuanDouFuhuodian::GetFuhuodianLoc() : 0,
                      room.MFightStyle() == FightStyle::随机武器 ? RandomWeapon(info.weaponID, info.IsMain()) : 0);
}

void LocalReferee::Bite(PlayerControllerManager& fighter, int monster, int weapon, float harm) {
  fighter.PlayerInfo->Hp->Add(monster, weapon, -harm);
}

bool Referee::DecidesMode() const { return Decides(Role::OwnId()); }

int Referee::RandomWeapon(int current, bool isPerson) {
  const int last = static_cast<int>(isPerson ? TbItemSubType2::毛笔 : TbItemSubType2::泡泡枪);
  std::vector<int> choices;
  for (const Item& item : GameCache::Items)
    if (item.Is(TbItemSubType1::武器) && item.ID != current && item.DTSlv == 0 &&
        item.Subtype2 >= static_cast<int>(TbItemSubType2::机枪) && item.Subtype2 <= last)
      choices.push_back(item.ID);
  // 0 when no other weapon qualifies.
  return choices.empty() ? 0 : choices[static_cast<size_t>(Random::Range(0, static_cast<int>(choices.size())))];
}

// The clock goes on while no frame does. Frames of a hidden window count by themselves. The last seconds are always
// shown.
void LocalReferee::Away(bool away) {
  constexpr float LastSeconds = 10.1f;
  // This difference grows by the time that passed without frames. If it is 2 when the player goes
  // and 32 when he returns, the fight clock has to catch up 30 seconds.
  const double now = Time::Real() - Time::Unscaled();
  if (away) {
    LastPauseTime = now;
  } else if (Fight& fight = *Fight::Now(); fight.state == GameStaue::运行) {
    // Taken before the clock moves on. Whoever leaves with 60 seconds to go and stays away for 80
    // still gets 10.1; whoever leaves with 6 keeps these 6.
    const float least = std::min(fight.downTime(), LastSeconds);
    fight.ServerMSGClockTime += std::max(0.0f, static_cast<float>(now - LastPauseTime));
    fight.SetLeft(std::max(fight.downTime(), least));
  }
}

// There is no server's word to wait for, so the report goes out without delay.
void LocalReferee::Finish() { DoPathManager::Instance->AskForResult(0); }
