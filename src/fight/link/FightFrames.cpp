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
#include "fight/link/MightUpProtocol.h"
#include "fight/link/RemoteFollower.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/SkillMessage.h"

namespace {

size_t Places() {
  constexpr size_t InRoyales = 16;
  return GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 ? InRoyales : MightMaxUser;
}

constexpr float InFull = 10000;  // all hit points, as events tell them
constexpr size_t MostEvents = 250;

int16_t SeatOf(const PlayerControllerManager* fighter) {
  const Ref<RoomUserInfo> seat = fighter ? fighter->PlayerInfo->ORoomUserInfo : nullptr;
  return static_cast<int16_t>(seat ? seat->Loc() : 0);
}

// The weapon that is being used.
void TellAim(const PlayerControllerManager& fighter, UpProtocolItem& item) {
  const std::shared_ptr<SkillMessage>& shot = fighter.TempData.shot;
  const Skill* const row = shot && item.IsAttack() ? GameCache::BaseSkills.Find(shot->SkillID) : nullptr;
  if (!row) return;
  item.MsgSEnum = static_cast<uint8_t>(row->SkillEnum);
  item.AttPre = static_cast<uint8_t>(Truncate(shot->SkillPargam * 100));
  item.Ink = static_cast<int16_t>(Truncate(shot->SkillPargam));
  if (shot->EndPos == Vec3(0)) return;
  const Vec3 way = shot->EndPos - fighter.playerCharatorController->shootGunPos;
  const float pitch = glm::degrees(std::atan2(way.y, glm::length(Vec2(way.x, way.z))));
  item.AttackAngleY = static_cast<uint8_t>(Truncate(UpProtocolItem::FlatAim + pitch));
}

// Records have 16 bits for it. Few weapons have a higher number.
int WeaponOf(int told) {
  for (const Skill& skill : GameCache::BaseSkills)
    if (static_cast<int16_t>(skill.ID) == told) return skill.ID;
  return told;
}

}  // namespace

UpProtocolItem FightFrames::ItemOf(const PlayerControllerManager& fighter) {
  const float heading = EulerAngles(fighter.Object().Rotation()).y;
  const Ref<SceneObject> figure = fighter.appendObjectController->PersonObject;
  const float turned = figure ? EulerAngles(figure->Rotation()).y : heading;
  UpProtocolItem item{.Pos = fighter.Position(),
                      .FlyToPos = fighter.TempData.FlyPoint,
                      .ObjAngle = UpProtocolItem::AngleOf(heading),
                      .PersonAngle = static_cast<int16_t>((Truncate(turned) + 360) % 360),
                      .MoveAngle = static_cast<int16_t>(fighter.MoveAngle),
                      .PState = static_cast<uint8_t>(fighter.pState),
                      .isNoInk = fighter.isNoInk,
                      .isEnemyInk = fighter.isEnemyInk,
                      .isFish = fighter.isFish,
                      .SMsgIdx = static_cast<uint8_t>(fighter.GetSkillIndex())};
  TellAim(fighter, item);
  return item;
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
  MightUpProtocol record;
  record.PlayerAndRobotsAtLoc.resize(Places());
  record.UpClientClock = ++clock;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (fighter && !fighter->PlayerInfo->RunsHere()) fighter->PlayerInfo->AddMoScroe = 0;
    const int seat = fighter ? SeatOf(fighter.Get()) : 0;
    if (seat < 1 || seat > static_cast<int>(Places()) || !fighter->PlayerInfo->RunsHere()) continue;
    record.PlayerAndRobotsAtLoc[static_cast<size_t>(seat - 1)] = ItemOf(*fighter);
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
                  .mdfw = record.ToRightAlignByteArray(),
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
  std::vector<int32_t> weapons(Places());
  for (const auto& [id, fighter] : GameCache::playerDic) {
    const int seat = fighter ? SeatOf(fighter.Get()) : 0;
    if (seat < 1 || seat > static_cast<int>(Places()) || !fighter->PlayerInfo->RunsHere()) continue;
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
  MightDownProtocol next = down;
  next.PlayerAndRobots.resize(Places());
  if (!next.FromBytes(picture, GameCache::RoomInfo->MFightStyle()))
    return LogWarning("the fight server sent a picture that can't be read");
  heardAt = Time::Real();
  if (static_cast<int16_t>(next.ServerClock - server) <= 0 && server >= 0) return;  // overtaken on its way
  down = std::move(next);
  server = down.ServerClock;
  // The fastest picture tells best; clocks drift apart a little.
  constexpr double Tick = 0.07, Drift = 1e-4;
  const double began = heardAt - server * Tick;
  beganAt = beganAt == 0 ? began : std::min(beganAt + Drift, began);
  if (down.hasSeats) Apply(picture);
}

uint32_t FightFrames::ServerTime() const {
  return beganAt == 0 ? 0 : static_cast<uint32_t>(std::max(0.0, Time::Real() - beganAt) * 1000);
}

// A server may tell more than the record: when each of them stood so, in milliseconds of the client that runs him, and
// his kills and deaths, of which each client may have missed some.
void FightFrames::Apply(const GameObject& picture) {
  constexpr double Pause = 0.1;
  const auto* const times = picture.Get<std::vector<int32_t>>("t");
  const auto* const deeds = picture.Get<std::vector<int16_t>>("kd");
  RoomInfo& room = *GameCache::RoomInfo;
  for (size_t i = 0; i < down.PlayerAndRobots.size(); ++i) {
    const DownProtocolItem& item = down.PlayerAndRobots[i];
    const RoomInfo::Seat seat = item.isThere ? room.GetRoomUserByLoc(static_cast<int>(i + 1), true) : nullptr;
    if (!seat || !seat->pcm) continue;
    PlayerControllerManager& fighter = *seat->pcm;
    PlayerInfo& info = *fighter.PlayerInfo;
    if (std::exchange(fighter.IsOnline, item.isOnline) != item.isOnline) {
      seat->online = item.isOnline;
      fighter.head->SetUIHeadDropLine(item.isOnline);
    }
    if (item.isOnline && info.IsMain()) Forget(item.BackClientClock);
    const double time = times && i < times->size() ? (*times)[i] * 1e-3 : item.BackClientClock * Pause;
    if (item.isOnline && fighter.follower) fighter.follower->Take(time, item);
    info.PScore = item.AddScore;
    const RoomInfo::Seat killer = room.GetRoomUserByLoc(item.KillMeUserLoc, true);
    if (ModeObject::Instance && ModeObject::Instance->KeepsHealth()) continue;
    fighter.TakeHealth(item.Blood, killer ? killer->gid : 0, item.Blood > 0 ? 0 : WeaponOf(item.KillMeSkillId),
                       item.randomLivePoint, item.randomWeaponId);
    if (deeds && 2 * i + 1 < deeds->size()) info.PKill = (*deeds)[2 * i], info.PDie = (*deeds)[2 * i + 1];
  }
  int sides[2] = {0, 0};
  for (const RoomInfo::Seat& seat : room.FightRoomUserList)
    if (seat->PlayerInfo) sides[seat->Loc() % 2] += Truncate(seat->PlayerInfo->PScore);
  if (ModeObject::Instance && ModeObject::Instance->Score()) return;  // that is what counts
  room.LeftScore = sides[1];
  room.RightScore = sides[0];
}
