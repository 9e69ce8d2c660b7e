/*
 * Carries a fight between this client and the server. Blows and changes of health gather in caches
 * until SendPlayerAndRobotData is due; Fill then moves them into a record with the fighters that
 * run here and adds the earlier records that nobody has confirmed. Take sorts the server's
 * pictures by clock, estimates its time and hands them to Apply, which updates the fighters. The
 * confirmation in a picture shortens the next record and keeps CheckToBack from putting a fighter
 * back. Clocks have 16 bits and are compared by their difference, so that they may wrap.
 */
#include "fight/link/FightFrames.h"

#include "core/Debuger.h"
#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/colliders.h"
#include "fight/ChickUpProtocol.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/IMode.h"
#include "fight/link/ChickDownProtocol.h"
#include "fight/link/FightProtocol.h"
#include "fight/link/LeftJoyOperating.h"
#include "fight/link/MightUpProtocol.h"
#include "fight/link/TowerDownProtocol.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillMessage.h"
#include "fight/skills/SkillServers.h"
#include "net/FightLinkUtil.h"

namespace {

constexpr float InFull = 10000;  // all hit points, as hundredths of a percent

// 0: none in this fight.
int SeatOf(const PlayerControllerManager& fighter) {
  const Ref<RoomUserInfo> seat = fighter.PlayerInfo->ORoomUserInfo;
  return seat ? seat->Loc() : 0;
}

float ShareOf(const PlayerControllerManager& fighter, float points) {
  // 25 points of 200 are 1250. The lower limit of one keeps a fighter without a maximum from
  // dividing by zero.
  return points / std::max(fighter.PlayerInfo->Hp->Max, 1.0f) * InFull;
}

// The limits lie within 16 bits, so the cast can't change the sign.
int16_t Told(float share) { return static_cast<int16_t>(Truncate(std::clamp(share, -InFull, InFull))); }

// So many whole points of what he has gathered; the rest stays for the next record.
int16_t TakePoints(PlayerInfo& info) {
  constexpr int Most = 255;
  // Of 3.7 points 3 are sent and 0.7 stays; of 300, 255 go now and 45 later. A negative sum sends
  // nothing and stays as it is.
  const int points = std::clamp(Truncate(info.AddMoScroe), 0, Most);
  info.AddMoScroe -= static_cast<float>(points);
  return static_cast<int16_t>(points);
}

// What the fighters of the right side have, and of the left one.
std::pair<int, int> MoScore(const RoomInfo& room) {
  int sides[2] = {0, 0};
  // Odd seats are the left side. Each fighter's score is cut to whole points before it is added,
  // so two with 1.5 make 2.
  for (const RoomInfo::Seat& seat : room.FightRoomUserList)
    if (seat->PlayerInfo) sides[seat->Loc() % 2] += Truncate(seat->PlayerInfo->PScore);
  return {sides[0], sides[1]};
}

// The weapon that is being used. Slides and super jumps have none.
void TellAim(const PlayerControllerManager& fighter, UpProtocolItem& item) {
  if (item.Action() == SkillState::落水) return;
  if (item.Action() == SkillState::撞火车)
    return Debuger::LogError("{} 被火车撞了", fighter.PlayerInfo->ORoomUserInfo->name);
  if (item.IsFlyInMiniMap() || item.Action() == SkillState::滑梯)
    return void(item.MsgSEnum = static_cast<uint8_t>(SkillEnums::Bullet));
  // Without a shot, an attack or a known skill the weapon's fields keep their defaults.
  const std::shared_ptr<SkillMessage>& shot = fighter.TempData.shot;
  const Skill* const row = shot && item.IsAttack() ? SkillServers::GetSkillByID(shot->SkillID) : nullptr;
  if (!row) return;
  item.MsgSEnum = static_cast<uint8_t>(row->SkillEnum);
  // One parameter goes out in two forms, as hundredths and as a whole number: 0.5 gives 50 and 0.
  item.AttPre = static_cast<uint8_t>(Truncate(shot->SkillPargam * 100));
  item.Ink = static_cast<int16_t>(Truncate(shot->SkillPargam));
  // A point of zero stands for no target, and then no angle is sent.
  if (shot->EndPos == Vec3(0)) return;
  item.AttackAngleY =
      static_cast<uint8_t>(Truncate(fighter.GetAngle(shot->EndPos, fighter.playerCharatorController->shootGunPos)));
}

}  // namespace

UpProtocolItem FightFrames::ItemOf(const PlayerControllerManager& fighter) {
  const float heading = EulerAngles(fighter.Object().Rotation()).y;
  const Ref<SceneObject> figure = fighter.appendObjectController->PersonObject;
  // The figure may be turned apart from the fighter; without a figure his own heading is used.
  // Below, -90 becomes 270, as the remainder alone would stay negative.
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
                      .isDuQuan = fighter.isDuQuan(),
                      .SMsgIdx = static_cast<uint8_t>(fighter.GetSkillIndex())};
  TellAim(fighter, item);
  return item;
}

// What was never sent is lost.
FightFrames::~FightFrames() { Debuger::Log("<color=yellow>hitDataCache.count</color>:{}", hitDataCache.size()); }

// Up

void FightFrames::SendPlayerAndRobotData() {
  constexpr double Early = 0.005;
  // A frame that comes up to five milliseconds early sends already; waiting for the next one would
  // make the record later still.
  if (Time::Real() < next - Early) return;
  // Counted from the time that was due, so small delays don't add up. After a long stall it goes
  // on from now, and the missed records don't follow in a burst.
  next = std::max(next + MightUpProtocol::Frequency, Time::Real());
  if (!ClientClock) Debuger::Log("isfirst Send 。。。 Time:{}", Time::Now());
  const std::unique_ptr<MightUpProtocol> record = MightUpProtocol::Make(GameCache::RoomInfo->MFightStyle());
  FightLinkUtil::SendFightMessage2(record->Command(), Fill(*record), true);
}

GameObject::Ptr FightFrames::Fill(MightUpProtocol& record) {
  constexpr size_t MostBefore = 30;
  ClientNews news{.t = static_cast<int32_t>(std::lround(LeftJoyOperating::Clock() * 1000))};
  bool isBack = false;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter) continue;
    PlayerInfo& info = *fighter->PlayerInfo;
    const int seat = SeatOf(*fighter);
    // Points of a fighter that another client runs are dropped here, or they would pile up and be
    // sent at once should he come to run on this one.
    if (!info.RunsHere()) info.AddMoScroe = 0;
    if (!info.RunsHere() || !seat || seat > std::ssize(record.PlayerAndRobotsAtLoc)) continue;
    // Before ItemOf, so that the record tells the place he was put back to.
    isBack |= CheckToBack(*fighter);
    UpProtocolItem& item = record.PlayerAndRobotsAtLoc[static_cast<size_t>(seat - 1)].emplace(ItemOf(*fighter));
    item.AddMoScore = TakePoints(info);
  }
  // No more hits than a record holds; the rest stay in the cache, in order, for the next one.
  const auto last =
      hitDataCache.begin() + static_cast<ptrdiff_t>(std::min(hitDataCache.size(), MightUpProtocol::MostHits));
  for (const Hit& hit : std::ranges::subrange(hitDataCache.begin(), last)) {
    record.hitDatas.push_back(hit.data);
    // One flat list for all hits, which has to run in the same order as `hitDatas`. It is held
    // apart from the record's own bytes.
    for (const auto& [seat, harm] : hit.harm) news.harm.push_back(Told(harm));
  }
  hitDataCache.erase(hitDataCache.begin(), last);
  for (auto& [what, share] : changed)
    if (const int16_t whole = Told(share)) {
      // Three numbers for each change: seat, share, weapon. Of a share of 12.6 the 12 is sent and
      // 0.6 waits until it makes a whole with later ones; what is beyond the limit of Told waits
      // too.
      news.hp.insert(news.hp.end(), {static_cast<int16_t>(what.first), whole, static_cast<int16_t>(what.second)});
      share -= whole;
    }
  // After the loop, since CheckToBack measures by this count: set inside, it would spare the
  // fighters that come later. From here he has a few records' time again before the next return.
  if (isBack) ReceiveCount = ClientClock;
  record.UpClientClock = ClientClock++;
  auto* const tower = dynamic_cast<TowerUpProtocol*>(&record);
  // The exchange empties the cache as it takes it, so a blow enters just one new record. If that
  // is lost, it comes again among the earlier ones.
  if (tower) tower->GuardHitDatas = std::exchange(guardHits, {});
  if (auto* const chick = dynamic_cast<ChickUpProtocol*>(&record)) {
    chick->DtsChangeItem = std::exchange(ChickUpProtocol::DtsChangeItemCache, {});
    if (!chick->DtsChangeItem.empty()) Debuger::LogError("UpClientClock{}", record.UpClientClock);
    // The clocks were gathered while pictures were read; they are taken out here so that each is
    // confirmed by one record.
    if (auto* const known = dynamic_cast<ChickDownProtocol*>(down.get()))
      chick->toSendServerClock = std::exchange(known->toSendServerClock, {});
  }
  const GameObject::Ptr told = GameObject::Of(news);
  told->Put(record.Command(), record.ToRightAlignByteArray());
  if (!tower) told->Put("u", GameCache::MainPlayer()->PlayerInfo->UserId);
  // The list of earlier records goes into a copy. Were it put into `told`, which is kept, each
  // record would carry its predecessors' predecessors as well.
  const auto whole = std::make_shared<GameObject>(*told);
  std::vector<GameObject::Ptr> earlier;
  for (const auto& [clock, one] : before) earlier.push_back(one);
  whole->Put("before", earlier);
  before.emplace_back(record.UpClientClock, told);
  // With 30 kept the oldest falls out, confirmed or not, which bounds the size of a message while
  // the server is silent.
  if (before.size() > MostBefore) before.pop_front();
  return whole;
}

void FightFrames::SaveHitInfoInCache(const PlayerControllerManager& by, const PlayerControllerManager& victim,
                                     const Blow& blow, float harm) {
  // A seat that the blow names goes before the seat of `by`. Without both seats, or against
  // someone already dead, nothing is recorded.
  const int attloc = blow.seat ? blow.seat : SeatOf(by), toUserloc = SeatOf(victim);
  if (!attloc || !toUserloc || victim.PlayerInfo->Hp->IsDie()) return;
  const auto smsgidx = static_cast<uint8_t>(blow.message);
  // One message of one attacker is one hit while it waits here: a shot that meets three fighters
  // makes one entry with three seats, and further harm to the same fighter is added to his share.
  auto hit = std::ranges::find_if(hitDataCache, [&](const Hit& known) {
    return known.data.fromUserLoc == attloc && known.data.SMsgIdx == smsgidx;
  });
  if (hit == hitDataCache.end())
    hit = hitDataCache.insert(hit, {.data = {.fromUserLoc = static_cast<uint8_t>(attloc),
                                             .SMsgIdx = smsgidx,
                                             .SkillID = static_cast<int16_t>(blow.skill),
                                             .EndPos = blow.point}});
  hit->data.setToUserLoc(toUserloc);
  hit->harm[toUserloc] += ShareOf(victim, harm);
}

void FightFrames::SaveHitInfoInCache(const PlayerControllerManager& by, Vec3 place, float harm) {
  const std::shared_ptr<BaseSkill> skill = by.attackSkill;
  // A blow on a place, not on a fighter: its harm stands under seat 0, as ten times the points and
  // not as a share of someone's health, so 35 is sent as 350. These are never joined with earlier
  // ones.
  hitDataCache.push_back({.data = {.fromUserLoc = static_cast<uint8_t>(SeatOf(by)),
                                   .SMsgIdx = static_cast<uint8_t>(by.GetSkillIndex()),
                                   .SkillID = static_cast<int16_t>(skill ? skill->Data.ID : 0),
                                   .EndPos = place},
                          .harm = {{0, harm * 10}}});
}

void FightFrames::AddHitInfo(int loc, const PlayerControllerManager& victim) {
  if (loc >= 0 && SeatOf(victim))
    guardHits.push_back({static_cast<uint8_t>(loc), static_cast<uint8_t>(SeatOf(victim))});
}

// Adds up by seat and weapon until the next record, so many small changes cost one entry. Gains
// and losses with the same weapon cancel out.
void FightFrames::Change(const PlayerControllerManager& fighter, int weapon, float points) {
  if (const int seat = SeatOf(fighter); seat && !fighter.PlayerInfo->Hp->IsDie())
    changed[{seat, weapon}] += ShareOf(fighter, points);
}

void FightFrames::Forget(int16_t heard) {
  // The difference is cut to 16 bits, so it holds across the wrap: -32768 counts as one after
  // 32767. An answer older than the oldest record kept changes nothing.
  if (before.empty() || static_cast<int16_t>(heard - before.front().first) < 0) return;
  ReceiveCount = ClientClock;
  while (!before.empty() && static_cast<int16_t>(heard - before.front().first) >= 0) before.pop_front();
}

// While the server hears nothing he gets nowhere. One that answers late has heard him.
bool FightFrames::CheckToBack(PlayerControllerManager& fighter) {
  constexpr int MostUnheard = 3;  // records
  const PlayerInfo& info = *fighter.PlayerInfo;
  const auto last = LastMsgPos.find(SeatOf(fighter));
  // The server has not told a place for him yet, so there is none to go back to.
  if (last == LastMsgPos.end()) return false;
  // While he comes back to life the place follows him; otherwise he could later be thrown to where
  // he was before.
  if (info.Hp->IsReliving()) last->second = fighter.Position();
  // With the last sign at 10 he moves freely up to clock 13 and is put back at 14. During flights,
  // slides and the like he is left alone, as a jump would break them off.
  if (info.Hp->IsReliving() || info.IsFlying || info.IsPaoPaoTujin || info.IsSliding ||
      static_cast<int16_t>(ClientClock - ReceiveCount) <= MostUnheard)
    return false;
  fighter.mCharactrerController->Teleport(last->second);
  return true;
}

void FightFrames::GoOnFrom(int16_t serverClock) {
  // Server clock 300 becomes client clock 200. The clock is only moved forward, so numbers already
  // used don't come again, and the silence is counted anew from here.
  const auto clock = static_cast<int16_t>(serverClock / 1.5f);
  if (static_cast<int16_t>(clock - ClientClock) > 0) ClientClock = clock;
  ReceiveCount = ClientClock;
}

// Down

void FightFrames::Take(const GameObject& picture) {
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  const auto* const shorts = picture.Get<std::vector<int16_t>>("s");
  if (!shorts || shorts->empty()) return LogWarning("the fight server sent a picture that can't be read");
  // Set before the check for late pictures: even one of those shows that the server is there.
  heardAt = Time::Real();
  // One that was overtaken on its way is dropped. A server that began anew is late only once.
  const int16_t clock = shorts->front();
  const bool isLate = static_cast<int16_t>(clock - serverMSGClock) < 0;
  if (isLate && style != FightStyle::大逃杀)
    Debuger::LogError("乱序-----------down.ServerClock:{} serverMSGClock:{}", clock, serverMSGClock);
  // Taken over even from a late picture. So after a new start of the server one picture counts as
  // late, and the next is compared with the new clock.
  serverMSGClock = clock;
  if (!down) down = MightDownProtocol::Make(style);
  // Its fighters are out of date, but its things may stand in no other picture. They are read into
  // an object of their own, and `down` keeps the newer state.
  if (isLate) return TakeThings(picture);
  if (!down->FromBytes(picture, style)) return LogWarning("the fight server sent a picture that ends too early");
  // The fastest picture tells best; clocks drift apart a little.
  constexpr double Drift = 1e-4;
  // The moment on our clock at which the server's stood at zero. A picture that was long on its
  // way gives a later moment than a quick one.
  const double began = heardAt - serverMSGClock * MightDownProtocol::Pause;
  // The earliest estimate wins, but may creep up by 0.1 milliseconds a picture: from 100, a
  // picture that says 100.08 moves it to 100.0001, one that says 99.98 at once to 99.98. Zero
  // means no picture yet.
  beganAt = beganAt == 0 ? began : std::min(beganAt + Drift, began);
  down->hasSeats ? Apply(picture) : TakeThings(picture);
}

// Which things of a battle royale changed hands may be told only once.
void FightFrames::TakeThings(const GameObject& picture) {
  auto* const known = dynamic_cast<ChickDownProtocol*>(down.get());
  const Ref<IMode> mode = IMode::Instance;
  ChickDownProtocol late;
  if (!known || !mode || !late.FromBytes(picture, FightStyle::大逃杀)) return;
  std::vector<int16_t>& clocks = known->toSendServerClock;
  // The clocks go over to the object that Fill takes them from, since `late` ends with this call.
  // One already waiting isn't added twice.
  for (const int16_t clock : late.toSendServerClock)
    if (!std::ranges::count(clocks, clock)) clocks.push_back(clock);
  // The mode shall take the things from this and not move fighters by an old or empty list.
  late.PlayerAndRobots.clear();
  mode->ReceiveMseeageByChick(late);
}

uint32_t FightFrames::ServerTime() const {
  return beganAt == 0 ? 0 : static_cast<uint32_t>(std::max(0.0, Time::Real() - beganAt) * 1000);
}

// A server may tell more than the record: when each of them stood so, in milliseconds of the client that runs him, and
// his kills and deaths, of which each client may
// have missed some, and what he took of others in a battle royale.
void FightFrames::Apply(const GameObject& picture) {
  // These lists may be missing or shorter than the seats, so each use below checks for both.
  const auto* const times = picture.Get<std::vector<int32_t>>("t");
  const auto* const deeds = picture.Get<std::vector<int16_t>>("kd");
  const auto* const damage = picture.Get<std::vector<int16_t>>("dm");
  RoomInfo& room = *GameCache::RoomInfo;
  for (size_t i = 0; i < down->PlayerAndRobots.size(); ++i) {
    DownProtocolItem& item = down->PlayerAndRobots[i];
    // The list has signed numbers for an unsigned value: -25536 stands for 40000. It replaces the
    // score from the record.
    if (damage && i < damage->size()) item.AddScore = static_cast<uint16_t>((*damage)[i]);
    // Seats count from one, the list from zero. Who isn't there, or has no fighter here yet, is
    // passed over.
    const RoomInfo::Seat seat =
        item.isThere ? room.GetRoomUserByLoc(static_cast<int>(i + 1), RoomInfo::InFight) : nullptr;
    if (!seat || !seat->pcm) continue;
    PlayerControllerManager& fighter = *seat->pcm;
    PlayerInfo& info = *fighter.PlayerInfo;
    // The new state is stored and compared in one step, so the head changes only when the
    // connection does.
    if (std::exchange(fighter.IsOnline, item.isOnline) != item.isOnline) {
      seat->online = item.isOnline;
      fighter.head->SetUIHeadDropLine(item.isOnline);
    }
    // Only the own fighter's answer confirms records; the others' clocks may belong to other
    // clients.
    if (item.isOnline && info.IsMain()) Forget(item.BackClientClock);
    // The place that CheckToBack returns him to when the server falls silent.
    if (item.isOnline && info.RunsHere()) LastMsgPos[seat->Loc()] = item.Pos;
    // Without the list, the time is the record's clock times the pause between records.
    const double time =
        times && i < times->size() ? (*times)[i] * 1e-3 : item.BackClientClock * MightUpProtocol::Frequency;
    if (item.isOnline && fighter.oLeftJoyOperating) fighter.oLeftJoyOperating->MessageByFrameByteArray(time, item);
    info.PScore = item.AddScore;
    // A mode that keeps the health itself also gets no kills and deaths from below, as the rest of
    // the round is skipped.
    if (IMode::Instance && IMode::Instance->KeepsHealth()) continue;
    const Skill* const weapon = HitData::SkillOf(item.KillMeSkillId);
    fighter.TakeHealth(item.Blood, item.KillMeUserId(), weapon ? weapon->ID : item.KillMeSkillId, item.randomLivePoint,
                       item.randomWeaponId);
    // Two numbers for each seat: those of seat 3 stand at 4 and 5. Both must be there.
    if (deeds && 2 * i + 1 < deeds->size()) info.PKill = (*deeds)[2 * i], info.PDie = (*deeds)[2 * i + 1];
  }
  const Ref<IMode> mode = IMode::Instance;
  const auto* const towers = dynamic_cast<const TowerDownProtocol*>(down.get());
  const auto* const chick = dynamic_cast<const ChickDownProtocol*>(down.get());
  // Before the mode has begun it gets the things alone, so that changes told once aren't lost, and
  // the fighters wait.
  if (mode && chick) mode->hasBegun ? mode->ReceiveMseeageByChick(*chick) : TakeThings(picture);
  if (mode && towers && mode->hasBegun) mode->ReceiveMseeagePerFrame(*towers);
  if (mode && mode->Score()) return;  // that is what counts
  // The right side comes first, in the order that MoScore returns.
  std::tie(room.RightScore, room.LeftScore) = MoScore(room);
}
