/*
 * Brings guards in waves, counts them and the own player's lives, and ends the level once, as
 * passed or lost. While state is Runs, OnUpdate calls up waves and counts; at intervals the client
 * that decides also sends the monsters' places, which Hear applies. Deeds such as finds and
 * strikes go through Do and end in Happen, here as well. Pass and SetLives lead out of Runs into
 * the routines OverAndGO and Lose. InitComplete has to run first, because the messages name
 * monsters by the numbers that are given there.
 */
#include "modes/LevelController.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "engine/store/store.h"
#include "fight/fighter/NearestFighter.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FightingUI.h"
#include "fight/link/ModeMessages.h"
#include "fight/monsters/MonstersManager.h"
#include "modes/Boss.h"
#include "modes/GeniusEnemyCtrl.h"
#include "modes/GoldEnemyCtrl.h"
#include "modes/PVEFightLose.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<LevelController> registered;

namespace {
// A deed holds 16-bit whole numbers, so places travel in steps of 2 cm: 1.234 m becomes 61.7, is
// sent as 62 and read by Happen as 1.24 m.
constexpr float InAMetre = 50;     // what numbers tell parts of
constexpr int16_t FindsKey = 120;  // a deed of levels alone

// Clamps before it narrows, so that a place beyond 640 m sticks at that edge and does not wrap
// round to the other side.
int16_t NumberOf(float value) { return static_cast<int16_t>(std::clamp(std::lround(value), -32000L, 32000L)); }

// Dead guards are not sorted out here; whoever counts has to ask IsDead, too.
std::vector<Ref<MonsterCtrl>> GuardsOf(const SceneObject& wave) {
  std::vector<Ref<MonsterCtrl>> guards = wave.AllBelow<MonsterCtrl>();
  std::erase_if(guards, [](const Ref<MonsterCtrl>& monster) { return !monster->IsGuard(); });
  return guards;
}
}  // namespace

void LevelController::InitComplete() {
  // Record is shared, since the static KeepTime writes it as well; without this it would still
  // hold the text of an earlier level.
  Record.clear();
  FightingUI::Instance->InitPVEUI();
  FightingUI::Instance->SetReliveChange(lives);
  if (growsWithFriends) Multiply();
  // Comes after Multiply, so that the copies get numbers, too, and before began is filled with
  // those numbers.
  MonstersManager::Number(Object());
  for (const Ref<MonsterCtrl>& monster : Object().AllBelow<MonsterCtrl>()) began.push_back(monster->UserId);
  // From here on FightingUI keeps the count, and the field lives stays what it was at the start.
  // With 3 lives the deaths lead to 2, 1 and 0, and the third one loses the level.
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer())
    own->PlayerDie.Add(*this, [this](int) { SetLives(FightingUI::Instance->ReliveChange() - 1); });
}

// Each client makes the same ones, in the same order.
void LevelController::Multiply() const {
  constexpr float Beside = 2;
  // Robots do not make the level harder.
  const auto people = std::ranges::count_if(GameCache::RoomInfo->RoomUserList,
                                            [](const RoomInfo::Seat& seat) { return !seat->isRobot; });
  for (const Ref<SceneObject>& wave : waves) {
    const Ref<Boss> boss = wave->Get<Boss>();
    if (boss) boss->GrowFor(static_cast<size_t>(people));
    for (const Ref<MonsterCtrl>& guard : GuardsOf(*wave)) {
      if (boss && boss->head == guard) continue;  // has more hit points instead
      // Starts at 1 because the guard itself stands for the first person: 3 people give two
      // copies. GuardsOf made its list before the loop, so copies are not copied again.
      for (int friends = 1; friends < people; ++friends) {
        const Ref<SceneObject> another = SceneObject::Copy(guard->Object(), guard->Object().Parent());
        // Each copy stands 2 m from the guard, at 100, 200, 300 degrees and so on; the fourth
        // comes to 400, which is 40, so they do not meet.
        another->SetPosition(guard->Position() + AngleAxis(static_cast<float>(friends) * 100, Up) * Vec3(0, 0, Beside));
      }
    }
  }
}

// Walks along the waves in their order: beaten ones are passed over, one that still fights ends
// the search, and the first sleeping one is woken. It returns after that, so one call never wakes
// two.
void LevelController::BringWaves() {
  constexpr int Alarm = 60064;
  for (const Ref<SceneObject>& wave : waves) {
    if (wave->ActiveSelf() && MonstersManager::IsGone(wave)) continue;
    if (wave->ActiveSelf()) return;
    wave->SetActive(true);
    const Colour colour = GameCache::MainPlayer()->PlayerInfo->EnemyTrueColor();
    for (const Ref<MonsterCtrl>& guard : GuardsOf(*wave))
      EffectRecoveryManager::ShowAt(guard->Position(), EffectRecoveryManager::GetEffectGameObject("Fuhuos", colour));
    const Ref<Boss> boss = wave->Get<Boss>();
    return FightingUI::Instance->Call(boss ? Format("{}来了！", boss->title) : "守卫增援来了！", Alarm, 2.5);
  }
}

// The arrow finds the last ones.
void LevelController::CountGuards() {
  constexpr int BetweenLooks = 10, Last = 3;  // frames; guards
  // Looking through all waves in each frame is not needed. While guards is still -1 it counts at
  // once, whatever the frame, and until then IsClear says no.
  if (Time::Frame() % BetweenLooks && guards >= 0) return;
  guards = 0;
  for (const Ref<SceneObject>& wave : waves)
    for (const Ref<MonsterCtrl>& guard : GuardsOf(*wave)) guards += !guard->IsDead();
  // A level without waves has its guards standing about from the start, so they are taken from the
  // targets.
  if (waves.empty())
    guards = static_cast<int>(std::ranges::count_if(MonstersManager::Targets(), &MonsterCtrl::IsGuard));
  FightingUI::Instance->ShowGuards(guards);
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // With four or more left nobody is pointed out. From three down the nearest is chosen anew at
  // each count, so the arrow changes over as the player walks.
  const Ref<MonsterCtrl> nearest = own && guards > 0 && guards <= Last ? NearestGuard(*own) : nullptr;
  if (nearest) GeniusEnemyCtrl::SetGuideTarget(nearest->Object());
}

// Once the level is passed or lost, a late death or a found life changes nothing any more.
void LevelController::SetLives(int lives) {
  if (state != State::Runs) return;
  FightingUI::Instance->SetReliveChange(lives);
  if (lives <= 0) Run(Lose());
}

void LevelController::Find(PlayerInfo& by, Treasure thing, Vec3 place) {
  // Whatever is not a key goes out as a life.
  const int16_t what = thing == Treasure::钥匙 ? FindsKey : int16_t{FindsLife};
  Do(by, {what, NumberOf(place.x * InAMetre), NumberOf(place.y * InAMetre), NumberOf(place.z * InAMetre)});
}

// It is gone for the others, too.
void LevelController::TakeFound(Treasure kind, Vec3 place, PlayerInfo& by) const {
  // Leaves room for the rounding of the place that was sent. Two things of one kind that lie
  // closer together than this would both be taken.
  constexpr float Beside = 0.5f;
  for (const Ref<GoldEnemyCtrl>& thing : Object().AllBelow<GoldEnemyCtrl>())
    if (thing->kind == kind && glm::distance(thing->Position(), place) < Beside) thing->TakeBy(by);
}

void LevelController::OnUpdate() {
  FightingUI::Instance->ShowPvEGoldCount();
  if (state == State::Runs) {
    BringWaves();
    CountGuards();
  }
  constexpr float Pause = 0.1f;
  // The time is set back only where the monsters are decided. On another client it stays at its
  // end, so if that one takes over, it tells the places at once.
  if (sinceLastTelling < Pause) {
    sinceLastTelling += Time::Delta();
  } else if (Decides()) {
    sinceLastTelling = 0;
    SendMonsterFreqMessage();
  }
  if (!beatsAll) return;
  // Remembers that there was a guard at all; otherwise a level whose monsters are not listed yet
  // would be passed in its first frame.
  if (std::ranges::any_of(MonstersManager::MonsterList, &MonsterCtrl::IsGuard)) hadGuards = true;
  if (hadGuards && std::ranges::none_of(MonstersManager::Targets(), &MonsterCtrl::IsGuard)) Pass();
}

// Both are false while the level runs. The result stands as soon as state changes, earlier than
// IsOver.
std::optional<IMode::Standing> LevelController::Score() const {
  return Standing{state == State::Passed, state == State::Lost};
}

// Measures straight through walls, and gives null when no guard is among the targets.
Ref<MonsterCtrl> LevelController::NearestGuard(const PlayerControllerManager& fighter) {
  Ref<MonsterCtrl> nearest;
  float least = std::numeric_limits<float>::max();
  for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets())
    if (const float away = glm::distance(monster->Position(), fighter.Position()); away < least && monster->IsGuard())
      nearest = monster, least = away;
  return nearest;
}

// To the next guard, and when none is left to whom they kept.
std::optional<Vec3> LevelController::Goal(const PlayerControllerManager& fighter) const {
  constexpr float Apart = 5;
  if (const Ref<MonsterCtrl> guard = NearestGuard(fighter)) {
    // Starts a metre above the guard and looks 30 m down, so that the goal for one in the air lies
    // on the floor below it. Without a floor its own place has to do.
    const Hit below = Physics::Ray(guard->Position() + Up, -Up, 30, SettingUtil::floorRayLayer);
    return Around(fighter, below ? below.point : guard->Position(), Apart);
  }
  const Ref<GeniusEnemyCtrl> creature = Object().GetBelow<GeniusEnemyCtrl>();
  return creature ? std::optional(creature->Position()) : std::nullopt;
}

std::optional<Vec3> LevelController::Prey(const PlayerControllerManager& fighter) const {
  constexpr float Chest = 0.8f;
  const Ref<MonsterCtrl> guard = NearestGuard(fighter);
  return guard ? std::optional(guard->Position() + Up * Chest) : std::nullopt;
}

std::optional<Vec3> LevelController::WayOut(Vec3 place) const {
  const Ref<Boss> boss = Object().GetBelow<Boss>();
  return boss ? boss->WayOut(place) : std::nullopt;
}

void LevelController::SendMonsterFreqMessage(bool all) const {
  const auto places = std::make_shared<MonsterPlacesMessage>();
  // With all set, those are told as well for whom IsToTell says no. Dead ones are left out in both
  // cases; TellAll has its own word for them.
  for (const Ref<MonsterCtrl>& monster : MonstersManager::MonsterList)
    if (monster && monster->Object().Active() && !monster->IsDead() && (monster->IsToTell() || all))
      places->monsters.push_back({monster->MonsterID(), monster->Position(),
                                  EulerAngles(monster->Object().Rotation()).y,
                                  static_cast<int>(monster->monsterStatue)});
  if (!places->monsters.empty()) IMode::Tell(places);
}

// What fell while somebody was away has left no word.
void LevelController::TellAll() {
  std::vector<int> fallen = began;
  // Takes the living out of the list. A monster that is destroyed already is not found here, so
  // its number rightly stays among the fallen.
  for (const Ref<MonsterCtrl>& monster : Object().AllBelow<MonsterCtrl>())
    if (!monster->IsDead()) std::erase(fallen, monster->UserId);
  for (const int monster : fallen) {
    const auto word = std::make_shared<DeedMessage>();
    // HearOf reads this as a hit of 0 points with the last mark set. The number goes without
    // MinMonsterID, which HearOf adds again.
    word->numbers = {HitsMonster, static_cast<int16_t>(monster - GameCache::MinMonsterID), 0, true};
    IMode::Tell(word);
  }
  SendMonsterFreqMessage(true);
}

void LevelController::Hear(const PlayerInfo&, const BaseMessage& message) {
  if (const auto* const all = dynamic_cast<const MonsterPlacesMessage*>(&message))
    for (const auto& [markId, position, heading, statue] : all->monsters)
      if (const Ref<MonsterCtrl> monster = MonstersManager::FindTold(GameCache::MinMonsterID + markId)) {
        monster->SetPlace(position, heading);
        monster->monsterStatue = static_cast<MonsterStatue>(statue);
      }
  const auto* const one = dynamic_cast<const MonsterMessage*>(&message);
  // Any other message, or a monster that is not found, leaves this null and ends the method.
  const Ref<MonsterCtrl> monster = one ? MonstersManager::FindTold(GameCache::MinMonsterID + one->markId) : nullptr;
  if (!monster) return;
  if (const auto* const change = dynamic_cast<const MonsterStatueMessage*>(one))
    monster->GVEMonsterChangeStatue(change->statue);
  if (const auto* const shot = dynamic_cast<const MonsterFireMessage*>(one)) monster->SetFireTarget(*shot);
}

void LevelController::SendMonsterFire(MonsterCtrl& monster, const MonsterFireMessage& attack) {
  const auto told = std::make_shared<MonsterFireMessage>(attack);
  told->markId = monster.MonsterID();
  // Target 0 means that nobody was chosen: the nearest fighter's seat is sent, or still 0 if there
  // is none. The monster here gets attack as it came, without that choice.
  if (!told->target) {
    const Ref<PlayerControllerManager> nearest = NearestFighter(monster.Position());
    const Ref<RoomUserInfo> seat = nearest ? nearest->PlayerInfo->ORoomUserInfo : nullptr;
    told->target = seat ? seat->Loc() : 0;
  }
  IMode::Tell(told);
  monster.SetFireTarget(attack);
}

void LevelController::TellStatue(MonsterCtrl& monster, int statue) {
  const auto change = std::make_shared<MonsterStatueMessage>();
  change->markId = monster.MonsterID();
  change->statue = statue;
  IMode::Tell(change);
  monster.GVEMonsterChangeStatue(statue);
}

// Since Do also leads to Happen here, the boss strikes at the same rounded place as on the other
// clients.
void LevelController::TellStrike(Vec3 place) {
  Do(*GameCache::MainPlayer()->PlayerInfo,
     {BossStrikes, NumberOf(place.x * InAMetre), NumberOf(place.y * InAMetre), NumberOf(place.z * InAMetre)});
}

void LevelController::Happen(PlayerInfo& by, const Deed& deed) {
  // A kind and three coordinates; anything shorter is dropped before it is read.
  if (deed.size() < 4) return;
  const Vec3 place = Vec3(deed[1], deed[2], deed[3]) / InAMetre;
  if (deed[0] == BossStrikes)
    if (const Ref<Boss> boss = Object().GetBelow<Boss>()) boss->Strike(place);
  // The finder's client adds the life, the others only take the thing away.
  if (deed[0] == FindsLife)
    by.IsMain() ? SetLives(FightingUI::Instance->ReliveChange() + 1) : TakeFound(Treasure::心跳, place, by);
  if (deed[0] == FindsKey && !by.IsMain()) TakeFound(Treasure::钥匙, place, by);
}

// A moment of slow motion, in real time.
Routine LevelController::OverAndGO() {
  constexpr float Slow = 0.1f;
  constexpr double Lasts = 0.5;
  Time::SetScale(Slow);
  // Measured in real time, because at a tenth of the speed half a second of game time would last
  // five.
  co_await Until([end = Time::Real() + Lasts] { return Time::Real() >= end; });
  Time::SetScale(1);
  // The result is sent by one client, while the coins below are brought by each for itself.
  if (Decides())
    ServerAPI::FubenSettlement(MonstersManager::GoldCount, GameCache::RoomInfo->mapId,
                               FightingUI::Instance->ReliveChange(), Truncate(Fight::Now()->ServerMSGClockTime));
  BringCoins();
  isOver = true;
}

void LevelController::BringCoins() {
  constexpr int BroughtCoins = 5;
  // Kept apart, so that the reply names the sum that was sent even if GoldCount has changed since.
  const int coins = MonstersManager::GoldCount;
  if (coins <= 0) return;
  ServerAPI::FightOp(BroughtCoins, GameCache::RoomInfo->grid, std::to_string(coins), "", 0, 0, "",
                     {*this, [coins](const Reply& reply) {
                        // Appends to the line that KeepTime has set, so Pass has to call KeepTime
                        // before it runs OverAndGO.
                        if (reply) Record += Format("  金币+{}", coins);
                      }});
}

// Each client sees that by itself.
void LevelController::Pass() {
  // OnUpdate may call this in each frame after the last guard; only the first call gets through.
  if (state != State::Runs) return;
  state = State::Passed;
  KeepTime();
  Run(OverAndGO());
}

// Whoever was fast wants to be faster.
void LevelController::KeepTime() {
  const std::string key = Format("level{}:{}", GameCache::RoomInfo->mapId, Role::OwnId());
  const int seconds = Truncate(Fight::Now()->ServerMSGClockTime), best = Store::GetInt(key, 0);
  const auto clock = [](int time) { return Format("{}:{:D2}", time / 60, time % 60); };
  const bool isBest = best == 0 || seconds < best;
  // With a best of 130 seconds, 125 gives 2:05 and a new record, 140 gives 2:20 and the best,
  // 2:10. The first time ever stands alone, and an equal time is no record.
  Record = Format("用时 {}  {}", clock(seconds), !isBest ? Format("最快 {}", clock(best)) : best ? "新纪录！" : "");
  if (!isBest) return;
  Store::Set(key, seconds);
  Store::Save();
}

Routine LevelController::Lose() {
  // Set before the wait, so that Pass cannot turn a lost level into a passed one in that second.
  state = State::Lost;
  co_await Seconds(1);
  PVEFightLose::Show();
}
