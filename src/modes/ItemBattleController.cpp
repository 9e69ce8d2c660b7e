/*
 * Runs the balloon battle: the deciding client lets balloons rise in free places and tells the
 * others which. A balloon bursts first on the client where the fighter runs who hit it last; that
 * client counts the point and sends place and fighter, and the others repeat both in Hear. A place
 * in the list is a balloon's number in every message, so the list must have the same order
 * everywhere. Scores are worked out afresh from bursts and kills whenever they are asked for.
 */
#include "modes/ItemBattleController.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/link/ModeMessages.h"
#include "ui/AudioManager.h"

static const RegisterComponent<BattleItemEnemyCtrl> balloon;
static const RegisterComponent<ItemBattleController> registered;

// Balloons

void BattleItemEnemyCtrl::Rise() {
  // The same object is used again and again, so the state of its last life has to go before it
  // shows.
  Reset();
  Skin->OwnMaterial().Set("_Color", GameCache::RoomInfo->CenterColor.ToColor().Alpha(1));
  Object().SetActive(true);
  Tween::Scale(Object(), 1, 0.4f).From(0.0f).Ease(OutBack);
}

void BattleItemEnemyCtrl::Count() {
  // The last hit shows no effect of its own, as the bursting has one.
  if (left > 0) EffectToTfPosition("qiqiu_Hit", currentPlayerInfo()->SelfTrueColor());
}

// Two may have hit it at once, and each thinks that the other one was last.
void BattleItemEnemyCtrl::DeHit(float change) {
  // A balloon that was already full but still stands here waits for a burst from elsewhere. A
  // further hit then calls Full again, with the new hitter, so that it can't hang there for good.
  const bool wasFull = left == 0 && !dead;
  QiqiuEnemyCtrl::DeHit(change);
  if (wasFull) Full();
}

// It bursts where somebody runs who hit it last, and the others hear of it.
void BattleItemEnemyCtrl::Full() {
  const Ref<PlayerInfo> by = currentPlayerInfo();
  // On the other clients it stays up until the message arrives and DeadByOhter bursts it.
  if (!by->RunsHere()) return;
  Burst(*by);
  Debuger::Log("气球名字： {}  被 ：{}   打死 ", Object().Name(), by->ORoomUserInfo->name);
  if (ItemBattleController::Instance) ItemBattleController::Instance->ItemDeadCallBack(*this, *by);
}

void BattleItemEnemyCtrl::Burst(const PlayerInfo& by) {
  constexpr int Pop = 60062;
  // From here on Stands is false, which frees the place for a new balloon.
  dead = true;
  EffectToTfPosition("Bomb_qiqiu", by.SelfTrueColor());
  if (by.IsMain()) AudioManager::PlayAudio(Pop);
  Splat("Brush_1", 1);
  Object().SetActive(false);
}

void BattleItemEnemyCtrl::DeadByOhter(const PlayerInfo& by) {
  BeHitWithBasicInfo(by);
  // It may have burst here already, when two clients each burst it; then nothing happens a second
  // time.
  if (Stands()) Burst(by);
}

// The battle

void ItemBattleController::InitComplete() {
  for (size_t i = 0; i < list.size(); ++i) {
    list[i]->Object().SetName(Format("qiqiu_{}", i));
    list[i]->Object().SetActive(false);
  }
  Debuger::Log("OnInitmcolor:{}", GameCache::RoomInfo->CenterColor.ToString());
  FightingUI::Instance->InitWithFightStyle();
  // Places are drawn at random, so only one client may draw them; the others start with all
  // balloons hidden and wait to be told.
  if (!Decides()) return;
  std::vector<int32_t> places;
  for (int i = 0; i < minItemNumber; ++i) places.push_back(GenerateOne());
  TellPlaces(places);
}

void ItemBattleController::OnUpdate() {
  const Standing score = *Score();
  FightingUI::Instance->UpdateScoreUI(score.left, score.right);
  if (!Decides()) return;
  wait -= Time::Delta();
  // The wait runs on below zero while the map is full, so the next balloon rises in the first
  // frame after one has burst. The balloons are counted only once the time is up.
  if (wait > 0 || std::ranges::count_if(list, &BattleItemEnemyCtrl::Stands) >= maxItemNumber) return;
  wait = itemAddSpeed;
  TellPlaces({GenerateOne()});
}

int32_t ItemBattleController::GenerateOne() {
  std::vector<int32_t> free;
  for (size_t i = 0; i < list.size(); ++i)
    if (!list[i]->Stands()) free.push_back(static_cast<int32_t>(i));
  if (free.empty()) return -1;
  // The upper end of the range isn't drawn. With places 1, 4 and 6 free, a draw of 1 gives place
  // 4.
  const int32_t place = free[static_cast<size_t>(Random::Range(0, static_cast<int>(free.size())))];
  list[static_cast<size_t>(place)]->Rise();
  return place;
}

void ItemBattleController::TellPlaces(std::vector<int32_t> places) {
  // Drops the -1 that GenerateOne returns when no place was free; if nothing is left, nothing is
  // sent.
  std::erase(places, -1);
  const auto risen = std::make_shared<GenerateItemMessage>();
  risen->IntArray = std::move(places);
  if (!risen->IntArray.empty()) IMode::Tell(risen);
}

void ItemBattleController::TellAll() {
  std::vector<int32_t> places;
  for (size_t i = 0; i < list.size(); ++i)
    if (list[i]->Stands()) places.push_back(static_cast<int32_t>(i));
  // Names every balloon that stands now. Who has some of them already ignores those, so repeating
  // it does no harm.
  TellPlaces(places);
}

void ItemBattleController::ItemDeadCallBack(const BattleItemEnemyCtrl& balloon, const PlayerInfo& attackPlayerInfo) {
  ++itemScoreDic[attackPlayerInfo.UserId];
  const auto burst = std::make_shared<ItemDieMessage>();
  // Looks for the balloon by its address, not by its name. One that isn't in the list would give
  // the list's size, which the receivers reject as out of range.
  const auto place = std::ranges::find(list, &balloon, [](const Ref<BattleItemEnemyCtrl>& one) { return one.Get(); });
  burst->intVector2 = {static_cast<int>(place - list.begin()), attackPlayerInfo.UserId};
  IMode::Tell(burst);
}

void ItemBattleController::Hear(const PlayerInfo&, const BaseMessage& message) {
  const auto at = [this](int place) {
    // The number comes from a message, so it is checked against the list before use.
    return place >= 0 && place < std::ssize(list) ? list[static_cast<size_t>(place)] : nullptr;
  };
  if (const auto* const risen = dynamic_cast<const GenerateItemMessage*>(&message))
    for (const int32_t place : risen->IntArray)
      if (const Ref<BattleItemEnemyCtrl> balloon = at(place); balloon && !balloon->Stands()) balloon->Rise();
  const auto* const burst = dynamic_cast<const ItemDieMessage*>(&message);
  const Ref<PlayerControllerManager> by = burst ? GameCache::GetPlayerPCM(burst->intVector2.y) : nullptr;
  // Nothing more to do for other messages, or when the fighter isn't known here.
  if (!by) return;
  // The point counts even if the balloon is down already, so the score matches that of the client
  // which sent it.
  ++itemScoreDic[burst->intVector2.y];
  if (const Ref<BattleItemEnemyCtrl> balloon = at(burst->intVector2.x)) balloon->DeadByOhter(*by->PlayerInfo);
}

int ItemBattleController::GetPlayerScore(const PlayerInfo& playerInfo) const {
  const auto burst = itemScoreDic.find(playerInfo.UserId);
  // With the default values, three balloons and two kills make 3 * 1 + 2 * 2 = 7. Who has burst
  // none isn't in the map and gets 0 for it.
  return (burst == itemScoreDic.end() ? 0 : burst->second) * hitOneItemScore + playerInfo.PKill * hitOnePlayerScore;
}

std::optional<IMode::Standing> ItemBattleController::Score() const {
  Standing score;
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) (fighter->PlayerInfo->Group % 2 ? score.left : score.right) += GetPlayerScore(*fighter->PlayerInfo);
  return score;
}

std::optional<Vec3> ItemBattleController::Nearest(const PlayerControllerManager& fighter) const {
  std::optional<Vec3> nearest;
  float least = std::numeric_limits<float>::max();
  // Balloons that are hidden or burst are passed over; if none stands the result is empty, and
  // Goal and Prey are empty too.
  for (const Ref<BattleItemEnemyCtrl>& balloon : list)
    if (const float away = Away(fighter, balloon->Position()); balloon->Stands() && away < least)
      nearest = balloon->Position(), least = away;
  return nearest;
}

// It flies too high for who stands below it.
std::optional<Vec3> ItemBattleController::Goal(const PlayerControllerManager& fighter) const {
  // So he is sent to a spot this far from it, from where he can aim up at it.
  constexpr float Apart = 3.5f;
  const std::optional<Vec3> place = Nearest(fighter);
  return place ? std::optional(Around(fighter, *place, Apart)) : std::nullopt;
}

std::optional<Vec3> ItemBattleController::Prey(const PlayerControllerManager& fighter) const {
  constexpr float OnItsString = 2;
  const std::optional<Vec3> place = Nearest(fighter);
  // The aim lies two metres above the balloon's own position.
  return place ? std::optional(*place + Up * OnItsString) : std::nullopt;
}
