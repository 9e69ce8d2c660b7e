#include "modes/LevelController.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/net/bytes.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "modes/MonstersManager.h"
#include "modes/PVEFightLose.h"
#include "modes/PatrolMonster.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"

static const RegisterComponent<LevelController> registered;

namespace {
constexpr float InFull = 10000, InAMetre = 50;  // what numbers tell parts of

int16_t NumberOf(float value) { return static_cast<int16_t>(std::clamp(std::lround(value), -32000L, 32000L)); }
}  // namespace

void LevelController::OnEnabled() {
  ModeObject::OnEnabled();
  Instance = this;
}
void LevelController::OnDisabled() {
  ModeObject::OnDisabled();
  Instance = nullptr;
}

void LevelController::Begin() {
  constexpr int Lives = 3;
  FightingUI::Instance->InitPVEUI();
  FightingUI::Instance->SetReliveChange(Lives);
  MonstersManager::Number(Object());
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) fighter->PlayerDie.Add(*this, [this](int) { CountLife(); });
}

void LevelController::CountLife() {
  FightingUI& screen = *FightingUI::Instance;
  if (state != State::Runs) return;
  screen.SetReliveChange(screen.ReliveChange() - 1);
  if (screen.ReliveChange() == 0) Run(Lose());
}

void LevelController::FindLife(PlayerInfo& by) { Do(by, {FindsLife, 1}); }

void LevelController::EachFrame() {
  FightingUI::Instance->ShowPvEGoldCount();
  if (!beatsAll || !Decides()) return;
  const auto guards = [](const Ref<MonsterCtrl>& monster) { return dynamic_cast<PatrolMonster*>(monster.Get()); };
  if (std::ranges::any_of(MonstersManager::MonsterList, guards)) hadGuards = true;
  if (hadGuards && std::ranges::none_of(MonstersManager::Targets(), guards)) Pass();
}

std::optional<ModeObject::Standing> LevelController::Score() const {
  return Standing{state == State::Passed, state == State::Lost};
}

// Where its monsters are, and what is left of each.
void LevelController::Tell(ByteWriter& state) const {
  for (const Ref<MonsterCtrl>& monster : MonstersManager::MonsterList) {
    if (!monster || monster->IsDead() || !monster->Object().Active()) continue;
    const Vec3 place = monster->Position() * InAMetre, ahead = monster->Object().ForwardAxis();
    for (const float value : {static_cast<float>(monster->UserId - GameCache::MinMonsterID),
                              std::ceil(monster->Left() * InFull), place.x, place.y, place.z,
                              glm::degrees(std::atan2(ahead.x, ahead.z))})
      state.I16(NumberOf(value));
  }
}

void LevelController::Hear(ByteReader& state) {
  constexpr size_t Each = 12;
  while (state.Left() >= Each) {
    const Ref<MonsterCtrl> monster = MonstersManager::Find(GameCache::MinMonsterID + state.I16());
    const float left = state.I16();
    const float x = state.I16(), y = state.I16(), z = state.I16(), turn = state.I16();
    if (!monster) continue;
    monster->SetLeft(std::clamp(left / InFull, 0.0f, 1.0f));
    monster->SetPlace(Vec3(x, y, z) / InAMetre, turn);
  }
}

void LevelController::TellShot(const MonsterCtrl& monster, Vec3 way, float thrown) {
  const Vec3 told = Normalise(way) * InFull;
  Do(*GameCache::MainPlayer()->PlayerInfo, {MonsterShoots, NumberOf(static_cast<float>(monster.UserId - GameCache::MinMonsterID)),
                                            NumberOf(told.x), NumberOf(told.y), NumberOf(told.z), NumberOf(thrown * InAMetre)});
}

void LevelController::Happen(PlayerInfo&, const Deed& deed) {
  if (deed[0] == FindsLife) return FightingUI::Instance->SetReliveChange(FightingUI::Instance->ReliveChange() + 1);
  if (deed[0] != MonsterShoots || deed.size() < 6) return;
  if (const Ref<MonsterCtrl> monster = MonstersManager::Find(GameCache::MinMonsterID + deed[1]))
    monster->Shoot(Vec3(deed[2], deed[3], deed[4]) / InFull, static_cast<float>(deed[5]) / InAMetre);
}

// In real time, so that it ends whatever happens to the game's.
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
  if (state != State::Runs) return;
  state = State::Passed;
  Run(OverAndGO());
}

Routine LevelController::Lose() {
  state = State::Lost;
  co_await Seconds(1);
  PVEFightLose::Show();
  co_await Seconds(PVEFightLose::Lasts);
  isOver = true;
}
