#include "modes/ItemBattleController.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/net/bytes.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"

static const RegisterComponent<BattleItemEnemyCtrl> balloon;
static const RegisterComponent<ItemBattleController> registered;

// Balloons

void BattleItemEnemyCtrl::Rise() {
  Reset();
  Skin->OwnMaterial().Set("_Color", GameCache::RoomInfo->CenterColor.ToColor().Alpha(1));
  Object().SetActive(true);
  Tween::Scale(Object(), 1, 0.4f).From(0.0f).Ease(OutBack);
}

void BattleItemEnemyCtrl::Count() {
  if (left > 0) EffectToTfPosition("qiqiu_Hit", Attacker()->SelfTrueColor());
}

void BattleItemEnemyCtrl::Full() {
  constexpr int Pop = 60062;
  dead = true;
  burst = Time::Real();
  const Ref<PlayerInfo> by = Attacker();
  EffectToTfPosition("Bomb_qiqiu", by->SelfTrueColor());
  AudioManager::PlayAudio(Pop);
  Splat("Brush_1", 1);
  Object().SetActive(false);
  if (ItemBattleController::Instance) ItemBattleController::Instance->ItemDeadCallBack(*by);
}

// What it tells is a little older than what was hit here.
void BattleItemEnemyCtrl::Follow(bool stands) {
  constexpr double Late = 1;
  if (stands == Stands() || Time::Real() - burst < Late) return;
  if (stands) return Rise();
  dead = true;
  Object().SetActive(false);
}

// The battle

void ItemBattleController::Begin() {
  for (const Ref<BattleItemEnemyCtrl>& place : list) place->Object().SetActive(false);
  FightingUI::Instance->InitWithFightStyle();
  if (Decides())
    for (int i = 0; i < minItemNumber; ++i) GenerateOne();
}

void ItemBattleController::EachFrame() {
  const Standing score = *Score();
  FightingUI::Instance->UpdateScoreUI(score.left, score.right);
  if (!Decides()) return;
  wait -= Time::Delta();
  if (wait > 0 || std::ranges::count_if(list, &BattleItemEnemyCtrl::Stands) >= maxItemNumber) return;
  wait = itemAddSpeed;
  GenerateOne();
}

void ItemBattleController::GenerateOne() {
  std::vector<Ref<BattleItemEnemyCtrl>> free;
  for (const Ref<BattleItemEnemyCtrl>& place : list)
    if (!place->Stands()) free.push_back(place);
  if (!free.empty()) free[static_cast<size_t>(Random::Range(0, static_cast<int>(free.size())))]->Rise();
}

void ItemBattleController::ItemDeadCallBack(const PlayerInfo& by) { ++itemScoreDic[by.UserId]; }

void ItemBattleController::Tell(ByteWriter& state) const {
  for (const Ref<BattleItemEnemyCtrl>& balloon : list) state.Bool(balloon->Stands());
  for (const auto& [fighter, count] : itemScoreDic) {
    state.I32(fighter);
    state.I16(static_cast<int16_t>(count));
  }
}

void ItemBattleController::Hear(ByteReader& state) {
  for (const Ref<BattleItemEnemyCtrl>& balloon : list) balloon->Follow(state.Bool());
  while (state.Left() >= 6) {
    const int fighter = state.I32(), burst = state.I16();
    if (GameCache::playerDic.contains(fighter)) itemScoreDic[fighter] = burst;
  }
}

int ItemBattleController::GetPlayerScore(const PlayerInfo& fighter) const {
  const auto burst = itemScoreDic.find(fighter.UserId);
  return (burst == itemScoreDic.end() ? 0 : burst->second) * hitOneItemScore + fighter.PKill * hitOnePlayerScore;
}

std::optional<ModeObject::Standing> ItemBattleController::Score() const {
  Standing score;
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) (fighter->PlayerInfo->Group % 2 ? score.left : score.right) += GetPlayerScore(*fighter->PlayerInfo);
  return score;
}

std::optional<Vec3> ItemBattleController::Nearest(const PlayerControllerManager& fighter) const {
  std::optional<Vec3> nearest;
  float least = std::numeric_limits<float>::max();
  for (const Ref<BattleItemEnemyCtrl>& balloon : list)
    if (const float away = Away(fighter, balloon->Position()); balloon->Stands() && away < least)
      nearest = balloon->Position(), least = away;
  return nearest;
}

// It flies too high for who stands below it.
std::optional<Vec3> ItemBattleController::Goal(const PlayerControllerManager& fighter) const {
  constexpr float Apart = 3.5f;
  const std::optional<Vec3> place = Nearest(fighter);
  return place ? std::optional(Around(fighter, *place, Apart)) : std::nullopt;
}

std::optional<Vec3> ItemBattleController::Prey(const PlayerControllerManager& fighter) const {
  constexpr float OnItsString = 2;
  const std::optional<Vec3> place = Nearest(fighter);
  return place ? std::optional(*place + Up * OnItsString) : std::nullopt;
}
