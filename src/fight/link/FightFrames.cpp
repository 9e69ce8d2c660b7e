#include "fight/link/FightFrames.h"

#include "core/GameCache.h"
#include "core/SystemTime.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ModeObject.h"
#include "fight/link/FightLinkClient2.h"
#include "fight/link/FightProtocol.h"
#include "fight/link/RemoteFollower.h"
#include "fight/link/StateRecords.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/SkillMessage.h"

namespace {

int Places() {
  return GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 ? UpRecord::MostSeats : UpRecord::UsualSeats;
}

constexpr float InFull = 10000;  // all hit points, as events tell them
constexpr size_t MostEvents = 250;

int16_t SeatOf(const PlayerControllerManager* fighter) {
  const Ref<RoomUserInfo> seat = fighter ? fighter->PlayerInfo->ORoomUserInfo : nullptr;
  return static_cast<int16_t>(seat ? seat->Loc() : 0);
}

// The weapon that is being used.
void TellAim(const PlayerControllerManager& fighter, FighterState& state) {
  const std::shared_ptr<SkillMessage>& shot = fighter.TempData.shot;
  const Skill* const row =
      shot && state.action != SkillState::None ? GameCache::BaseSkills.Find(shot->SkillID) : nullptr;
  if (!row) return;
  state.skill = row->SkillEnum;
  state.charge = shot->SkillPargam;
  state.stroke = Truncate(shot->SkillPargam);
  if (shot->EndPos == Vec3(0)) return;
  const Vec3 way = shot->EndPos - fighter.playerCharatorController->shootGunPos;
  state.pitch = glm::degrees(std::atan2(way.y, glm::length(Vec2(way.x, way.z))));
}

// Records have 16 bits for it. Few weapons have a higher number.
int WeaponOf(int told) {
  for (const Skill& skill : GameCache::BaseSkills)
    if (static_cast<int16_t>(skill.ID) == told) return skill.ID;
  return told;
}

}  // namespace

FighterState FightFrames::StateOf(const PlayerControllerManager& fighter) {
  const float heading = EulerAngles(fighter.Object().Rotation()).y;
  const Ref<SceneObject> figure = fighter.appendObjectController->PersonObject;
  FighterState state{.place = fighter.Position(),
                     .heading = heading,
                     .figureHeading = figure ? EulerAngles(figure->Rotation()).y : heading,
                     .moveAngle = fighter.MoveAngle,
                     .form = static_cast<SelfMode>(fighter.GetMsgState(MsgLocation::人形墨鱼)),
                     .ink = static_cast<MsgInkLocation>(fighter.GetMsgState(MsgLocation::敌方己方)),
                     .jump = static_cast<SkyType>(fighter.GetMsgState(MsgLocation::跳跃状态)),
                     .action = static_cast<SkillState>(fighter.GetMsgState(MsgLocation::攻击状态)),
                     .step = fighter.GetSkillIndex(),
                     .flyTo = fighter.TempData.FlyPoint};
  TellAim(fighter, state);
  return state;
}

// Another run of this client in the same fight never counts from below.
FightFrames::FightFrames() : firstEvent(static_cast<int>(SystemTime::syncTimeMillis() / 1000 % (1 << 20)) * 1000) {}

// Up

void FightFrames::Send(FightLinkClient2& link) {
  constexpr double Pause = 0.1, Early = 0.005;
  if (Time::Real() < next - Early) return;
  next = std::max(next + Pause, Time::Real());
  link.TellByPacket("mdfw", Record());
}

GameObject::Ptr FightFrames::Record() {
  UpRecord record{.places = Places(), .clock = ++clock};
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (fighter && !fighter->PlayerInfo->RunsHere()) fighter->PlayerInfo->AddMoScroe = 0;
    const int seat = fighter ? SeatOf(fighter.Get()) : 0;
    if (seat < 1 || seat > UpRecord::MostSeats || !fighter->PlayerInfo->RunsHere()) continue;
    record.seats[static_cast<size_t>(seat - 1)] = StateOf(*fighter);
    Collect(*fighter, seat);
  }
  for (auto& [kind, value] : counted)
    if (const int whole = Truncate(std::clamp(value, -InFull, InFull)); whole != 0 && events.size() < MostEvents) {
      events.push_back({clock, kind, static_cast<int16_t>(whole)});
      value -= static_cast<float>(whole);
    }
  std::vector<int16_t> numbers;
  for (const Event& event : events) {
    const auto& [victim, attacker, weapon] = event.kind;
    numbers.insert(numbers.end(), {victim, attacker, weapon, event.value});
  }
  ClientNews news{.u = GameCache::MainPlayer()->PlayerInfo->UserId,
                  .mdfw = record.ToBytes(),
                  .t = static_cast<int32_t>(std::lround(RemoteFollower::Clock() * 1000)),
                  .hn = firstEvent,
                  .hp = std::move(numbers)};
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::随机武器) news.nw = NextWeapons();
  if (const Ref<ModeObject> mode = Fight::Now()->referee->DecidesMode() ? ModeObject::Instance : nullptr)
    if (const auto standing = mode->Score())
      news.ms = {static_cast<int16_t>(standing->left), static_cast<int16_t>(standing->right),
                 static_cast<int16_t>(mode->IsOver())};
  return GameObject::Of(news);
}

// One stands until the fighter has it.
std::vector<int32_t> FightFrames::NextWeapons() {
  std::vector<int32_t> weapons(UpRecord::MostSeats);
  for (const auto& [id, fighter] : GameCache::playerDic) {
    const int seat = fighter ? SeatOf(fighter.Get()) : 0;
    if (seat < 1 || seat > UpRecord::MostSeats || !fighter->PlayerInfo->RunsHere()) continue;
    int& weapon = drawn[seat];
    if (weapon == 0 || weapon == fighter->PlayerInfo->weaponID) weapon = Referee::RandomWeapon(*fighter->PlayerInfo);
    weapons[static_cast<size_t>(seat - 1)] = weapon;
  }
  return weapons;
}

// Points for ink.
void FightFrames::Collect(PlayerControllerManager& fighter, int seat) {
  PlayerInfo& info = *fighter.PlayerInfo;
  Count({0, static_cast<int16_t>(seat), 0}, std::exchange(info.AddMoScroe, 0.0f));
}

void FightFrames::Count(const Kind& kind, float value) { counted[kind] += value; }

void FightFrames::Change(const PlayerControllerManager& victim, const PlayerControllerManager* attacker, int weapon,
                         float points) {
  const HpUtil& hp = *victim.PlayerInfo->Hp;
  if (!hp.IsDie() && hp.Max > 0)
    Count({SeatOf(&victim), SeatOf(attacker), static_cast<int16_t>(weapon)}, points / hp.Max * InFull);
}

void FightFrames::Forget(int16_t heard) {
  while (!events.empty() && static_cast<int16_t>(heard - events.front().firstTold) >= 0) {
    events.pop_front();
    ++firstEvent;
  }
}

// Down

void FightFrames::Take(const GameObject& picture) {
  const RoomInfo& room = *GameCache::RoomInfo;
  const auto record =
      DownRecord::Read(picture, room.MFightStyle() == FightStyle::随机武器, room.IsDaLuanDouMode(), Places());
  if (!record) return LogWarning("the fight server sent a picture that can't be read");
  heardAt = Time::Real();
  if (static_cast<int16_t>(record->clock - server) <= 0 && server >= 0) return;  // overtaken on its way
  server = record->clock;
  // The fastest picture tells best; clocks drift apart a little.
  constexpr double Tick = 0.07, Drift = 1e-4;
  const double began = heardAt - server * Tick;
  beganAt = beganAt == 0 ? began : std::min(beganAt + Drift, began);
  Apply(*record);
}

uint32_t FightFrames::ServerTime() const {
  return beganAt == 0 ? 0 : static_cast<uint32_t>(std::max(0.0, Time::Real() - beganAt) * 1000);
}

void FightFrames::Apply(const DownRecord& picture) {
  RoomInfo& room = *GameCache::RoomInfo;
  for (size_t i = 0; i < picture.seats.size(); ++i) {
    const auto& told = picture.seats[i];
    const RoomInfo::Seat seat = told ? room.GetRoomUserByLoc(static_cast<int>(i + 1), true) : nullptr;
    if (!seat || !seat->pcm) continue;
    PlayerControllerManager& fighter = *seat->pcm;
    PlayerInfo& info = *fighter.PlayerInfo;
    if (std::exchange(fighter.IsOnline, told->online) != told->online) {
      seat->online = told->online;
      fighter.head->SetUIHeadDropLine(told->online);
    }
    if (told->online && info.IsMain()) Forget(told->heard);
    if (told->online && fighter.follower) fighter.follower->Take(told->time, told->state);
    if (told->score) info.PScore = static_cast<float>(*told->score);
    const RoomInfo::Seat killer = room.GetRoomUserByLoc(told->killer, true);
    if (ModeObject::Instance && ModeObject::Instance->KeepsHealth()) continue;
    fighter.TakeHealth(told->health, killer ? killer->gid : 0, told->health > 0 ? 0 : WeaponOf(told->killedBy),
                       told->relivePad, told->nextWeapon);
    // Each client counts what it sees, and may have missed something.
    info.PKill = told->kills;
    info.PDie = told->deaths;
  }
  int sides[2] = {0, 0};
  for (const RoomInfo::Seat& seat : room.FightRoomUserList)
    if (seat->PlayerInfo) sides[seat->Loc() % 2] += Truncate(seat->PlayerInfo->PScore);
  if (ModeObject::Instance && ModeObject::Instance->Score()) return;  // that is what counts
  room.LeftScore = sides[1];
  room.RightScore = sides[0];
}
