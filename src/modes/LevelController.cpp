#include "modes/LevelController.h"

#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/net/bytes.h"
#include "engine/physics/physics.h"
#include "engine/store/store.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FightingUI.h"
#include "modes/Boss.h"
#include "modes/GeniusEnemyCtrl.h"
#include "modes/GoldEnemyCtrl.h"
#include "modes/MonstersManager.h"
#include "modes/PVEFightLose.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Msg.h"

static const RegisterComponent<LevelController> registered;

namespace {
constexpr float InFull = 10000, InAMetre = 50;  // what numbers tell parts of

int16_t NumberOf(float value) { return static_cast<int16_t>(std::clamp(std::lround(value), -32000L, 32000L)); }

std::vector<Ref<MonsterCtrl>> GuardsOf(const SceneObject& wave) {
  std::vector<Ref<MonsterCtrl>> guards = wave.AllBelow<MonsterCtrl>();
  std::erase_if(guards, [](const Ref<MonsterCtrl>& monster) { return !monster->IsGuard(); });
  return guards;
}
}  // namespace

void LevelController::Begin() {
  Record.clear();
  FightingUI::Instance->InitPVEUI();
  FightingUI::Instance->SetReliveChange(lives);
  if (growsWithFriends) Multiply();
  MonstersManager::Number(Object());
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer())
    own->PlayerDie.Add(*this, [this](int) { SetLives(FightingUI::Instance->ReliveChange() - 1); });
}

// Each client makes the same ones, in the same order.
void LevelController::Multiply() const {
  constexpr float Beside = 2;
  const auto people = std::ranges::count_if(GameCache::RoomInfo->RoomUserList,
                                            [](const RoomInfo::Seat& seat) { return !seat->isRobot; });
  for (const Ref<SceneObject>& wave : waves) {
    const Ref<Boss> boss = wave->Get<Boss>();
    if (boss) boss->GrowFor(static_cast<size_t>(people));
    for (const Ref<MonsterCtrl>& guard : GuardsOf(*wave)) {
      if (boss && boss->head == guard) continue;  // has more hit points instead
      for (int friends = 1; friends < people; ++friends) {
        const Ref<SceneObject> another = SceneObject::Copy(guard->Object(), guard->Object().Parent());
        another->SetPosition(guard->Position() + AngleAxis(static_cast<float>(friends) * 100, Up) * Vec3(0, 0, Beside));
      }
    }
  }
}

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
  if (Time::Frame() % BetweenLooks && guards >= 0) return;
  guards = 0;
  for (const Ref<SceneObject>& wave : waves)
    for (const Ref<MonsterCtrl>& guard : GuardsOf(*wave)) guards += !guard->IsDead();
  if (waves.empty())
    guards = static_cast<int>(std::ranges::count_if(MonstersManager::Targets(), &MonsterCtrl::IsGuard));
  FightingUI::Instance->ShowGuards(guards);
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const Ref<MonsterCtrl> nearest = own && guards > 0 && guards <= Last ? NearestGuard(*own) : nullptr;
  if (nearest) GeniusEnemyCtrl::SetGuideTarget(nearest->Object());
}

void LevelController::SetLives(int lives) {
  if (state != State::Runs) return;
  FightingUI::Instance->SetReliveChange(lives);
  if (lives <= 0) Run(Lose());
}

void LevelController::FindLife(PlayerInfo& by, Vec3 place) {
  Do(by, {FindsLife, NumberOf(place.x * InAMetre), NumberOf(place.y * InAMetre), NumberOf(place.z * InAMetre)});
}

// It is gone for the others, too.
void LevelController::TakeHeart(Vec3 place, PlayerInfo& by) const {
  constexpr float Beside = 0.5f;
  for (const Ref<GoldEnemyCtrl>& heart : Object().AllBelow<GoldEnemyCtrl>())
    if (heart->kind == Treasure::心跳 && glm::distance(heart->Position(), place) < Beside) heart->TakeBy(by);
}

void LevelController::EachFrame() {
  FightingUI::Instance->ShowPvEGoldCount();
  if (state == State::Runs) {
    BringWaves();
    CountGuards();
  }
  if (!beatsAll || !Decides()) return;
  if (std::ranges::any_of(MonstersManager::MonsterList, &MonsterCtrl::IsGuard)) hadGuards = true;
  if (hadGuards && std::ranges::none_of(MonstersManager::Targets(), &MonsterCtrl::IsGuard)) Pass();
}

std::optional<ModeObject::Standing> LevelController::Score() const {
  return Standing{state == State::Passed, state == State::Lost};
}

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

// How it stands, which monsters are still to come, where the others are, and what is left of each.
void LevelController::Tell(ByteWriter& message) const {
  message.U8(static_cast<uint8_t>(state));
  std::vector<int16_t> waiting;
  for (const Ref<MonsterCtrl>& monster : Object().AllBelow<MonsterCtrl>())
    if (!monster->Object().Active()) waiting.push_back(static_cast<int16_t>(monster->UserId - GameCache::MinMonsterID));
  message.I16(static_cast<int16_t>(waiting.size()));
  for (const int16_t number : waiting) message.I16(number);
  for (const Ref<MonsterCtrl>& monster : MonstersManager::MonsterList) {
    if (!monster || !monster->Object().Active()) continue;
    const Vec3 place = monster->Position() * InAMetre, ahead = monster->Object().ForwardAxis();
    for (const float value :
         {static_cast<float>(monster->UserId - GameCache::MinMonsterID), std::ceil(monster->Left() * InFull), place.x,
          place.y, place.z, glm::degrees(std::atan2(ahead.x, ahead.z))})
      message.I16(NumberOf(value));
  }
}

void LevelController::Hear(ByteReader& message) {
  constexpr size_t Each = 12;
  const uint8_t stands = message.U8();
  std::set<int> there;
  for (int waiting = message.U16(); waiting > 0 && !message.Failed(); --waiting)
    there.insert(GameCache::MinMonsterID + message.I16());
  while (message.Left() >= Each) {
    const int id = GameCache::MinMonsterID + message.I16();
    const Ref<MonsterCtrl> monster = MonstersManager::Find(id);
    const float left = message.I16();
    const float x = message.I16(), y = message.I16(), z = message.I16(), turn = message.I16();
    there.insert(id);
    if (!monster) continue;
    monster->SetLeft(std::clamp(left / InFull, 0.0f, 1.0f));
    monster->SetPlace(Vec3(x, y, z) / InAMetre, turn);
  }
  if (message.Failed()) return;
  Miss(there);
  if (stands == static_cast<uint8_t>(State::Passed)) End();
}

// What fell while this client was away has left no word. What has just come may be known in a moment.
void LevelController::Miss(const std::set<int>& there) {
  constexpr int Enough = 5;  // messages
  for (const Ref<MonsterCtrl>& monster : std::vector(MonstersManager::MonsterList)) {
    if (!monster || monster->IsDead() || !monster->Object().Active()) continue;
    int& times = missed[monster->UserId];
    times = there.contains(monster->UserId) ? 0 : times + 1;
    if (times >= Enough) monster->Vanish();
  }
}

void LevelController::TellShot(const MonsterCtrl& monster, Vec3 way, float thrown) {
  const Vec3 told = Normalise(way) * InFull;
  Do(*GameCache::MainPlayer()->PlayerInfo,
     {MonsterShoots, NumberOf(static_cast<float>(monster.UserId - GameCache::MinMonsterID)), NumberOf(told.x),
      NumberOf(told.y), NumberOf(told.z), NumberOf(thrown * InAMetre)});
}

void LevelController::TellStatue(const MonsterCtrl& monster, int statue) {
  Do(*GameCache::MainPlayer()->PlayerInfo,
     {MonsterChanges, NumberOf(static_cast<float>(monster.UserId - GameCache::MinMonsterID)),
      static_cast<int16_t>(statue)});
}

void LevelController::TellStrike(Vec3 place) {
  Do(*GameCache::MainPlayer()->PlayerInfo,
     {BossStrikes, NumberOf(place.x * InAMetre), NumberOf(place.y * InAMetre), NumberOf(place.z * InAMetre)});
}

void LevelController::Happen(PlayerInfo& by, const Deed& deed) {
  if (deed[0] == BossStrikes && deed.size() > 3) {
    if (const Ref<Boss> boss = Object().GetBelow<Boss>()) boss->Strike(Vec3(deed[1], deed[2], deed[3]) / InAMetre);
    return;
  }
  if (deed[0] == FindsLife && deed.size() > 3) {
    if (by.IsMain()) return SetLives(FightingUI::Instance->ReliveChange() + 1);
    return TakeHeart(Vec3(deed[1], deed[2], deed[3]) / InAMetre, by);
  }
  const Ref<MonsterCtrl> monster = MonstersManager::Find(GameCache::MinMonsterID + deed[1]);
  if (!monster) return;
  if (deed[0] == MonsterChanges && deed.size() > 2) monster->GVEMonsterChangeStatue(deed[2]);
  if (deed[0] == MonsterShoots && deed.size() > 5)
    monster->FireTarget(Vec3(deed[2], deed[3], deed[4]) / InFull, static_cast<float>(deed[5]) / InAMetre);
}

// A moment of slow motion, in real time.
Routine LevelController::OverAndGO() {
  constexpr float Slow = 0.1f;
  constexpr double Lasts = 0.5;
  Time::SetScale(Slow);
  co_await Until([end = Time::Real() + Lasts] { return Time::Real() >= end; });
  Time::SetScale(1);
  BringCoins();
  isOver = true;
}

void LevelController::BringCoins() {
  constexpr int BroughtCoins = 5;
  const int coins = MonstersManager::GoldCount;
  if (coins <= 0) return;
  ServerAPI::FightOp(BroughtCoins, GameCache::RoomInfo->grid, std::to_string(coins), "", 0, 0, "",
                     {*this, [coins](const Reply& reply) {
                        if (reply) Msg::ShowMsgSucc(Format("带回了{}枚金币", coins));
                      }});
}

void LevelController::Pass() {
  if (Decides()) End();
}

void LevelController::End() {
  if (state != State::Runs) return;
  state = State::Passed;
  KeepTime();
  Run(OverAndGO());
}

// Whoever was fast wants to be faster.
void LevelController::KeepTime() {
  const std::string key = Format("level{}:{}", GameCache::RoomInfo->mapId, Role::OwnId());
  const int seconds = Truncate(Fight::Now()->passed), best = Store::GetInt(key, 0);
  const auto clock = [](int time) { return Format("{}:{:D2}", time / 60, time % 60); };
  const bool isBest = best == 0 || seconds < best;
  Record = Format("用时 {}  {}", clock(seconds), !isBest ? Format("最快 {}", clock(best)) : best ? "新纪录！" : "");
  if (!isBest) return;
  Store::Set(key, seconds);
  Store::Save();
}

Routine LevelController::Lose() {
  state = State::Lost;
  co_await Seconds(1);
  PVEFightLose::Show();
}
