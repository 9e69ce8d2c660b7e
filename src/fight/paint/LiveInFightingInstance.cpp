/*
 * Looks after the parts of a fight that belong to no single fighter. SetBaseObject switches on the
 * base check, and from then on OnFrame lets CheckBases mark who stands in a base. The tally runs
 * apart from that: CalculateResultWithDelay starts a routine that sorts colours into floor and
 * wall counts, a batch per frame, and hands the sums to a callback.
 */
#include "fight/paint/LiveInFightingInstance.h"

#include "core/Debuger.h"
#include "core/MathUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/PotUI.h"
#include "fight/paint/QXFight.h"
#include "ui/EffectRecoveryManager.h"

namespace {

const RegisterComponent<LiveInFightingInstance> registered;

constexpr int FramesBetweenChecks = 3;
constexpr float BaseRadius = 4;
constexpr size_t TallySteps = 60;

}  // namespace

void LiveInFightingInstance::OnCreated() {
  // The first instance keeps the place; a later one doesn't take it over.
  if (!Instance) Instance = this;
}
void LiveInFightingInstance::OnStarted() {
  if (!PotUI::IsOpen()) return;
  Debuger::Log("PotUI  Close");
  PotUI::Close();
}
void LiveInFightingInstance::OnDestroyed() { EffectRecoveryManager::ClearAll(); }

// Bases

void LiveInFightingInstance::SetBaseObject() {
  // OnFrame returns early until this is set.
  isCloudUpdate = true;
  base1Object = SceneObject::FindActive("Base1");
  base2Object = SceneObject::FindActive("Base2");
}

void LiveInFightingInstance::OnFrame() {
  const bool fromCheckpoints = GameCache::RoomInfo->Rules().returns == FightRules::Return::Checkpoint;
  if (!isCloudUpdate || QXFight::IsFreeForAll() || fromCheckpoints) return;
  // The old value is compared, so counts 0, 1 and 2 return and each fourth call goes on.
  if (lastUpdateCount++ < FramesBetweenChecks) return;
  lastUpdateCount = 0;
  CheckBases();
}

void LiveInFightingInstance::CheckBases() {
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || !fighter->PlayerInfo) continue;
    // Every group other than 1 is measured against the second base.
    const Ref<SceneObject>& base = fighter->PlayerInfo->Group == 1 ? base1Object : base2Object;
    // Squares are compared, 16 for a radius of 4. If the base wasn't found, the fighter counts as
    // outside.
    fighter->PlayerInfo->SetBaseInOrOut(
        base && MathUtil::GetDistanceOfXZSquare(fighter->Position(), base->Position()) <= BaseRadius * BaseRadius);
  }
}

Routine LiveInFightingInstance::LiveIEnumerator(float seconds, std::function<void()> callback) {
  co_await Seconds(seconds);
  callback();
}

// Tally

void LiveInFightingInstance::CalculateResultWithDelay(std::vector<QxColor> colours, const QxColor& color1,
                                                      const QxColor& color2,
                                                      std::function<void(int, int, int)> callback) {
  // FloorCount is copied now, so changing it during the count has no effect.
  Run(DelayedGetResult(std::move(colours), color1, color2, std::move(callback), FloorCount));
}

// Takes everything by value, because the routine outlives the caller's arguments.
Routine LiveInFightingInstance::DelayedGetResult(std::vector<QxColor> colours, QxColor color1, QxColor color2,
                                                 std::function<void(int, int, int)> callback, int floorCount) {
  struct Count {
    int floor = 0, wall = 0;
    void Add(bool onFloor) { ++(onFloor ? floor : wall); }
    // 10 on the floor and 5 on walls make 12.5, cut to 12.
    int Total() const { return static_cast<int>(static_cast<float>(floor) + static_cast<float>(wall) * 0.5f); }
  } first, second, other;
  QxColor otherColor;
  int bare = 0;
  // 6000 colours make 60 batches of 100. Fewer than 60 would give a step of 0 and a loop that
  // never advances, hence the minimum of 1.
  const size_t step = std::max<size_t>(colours.size() / TallySteps, 1);
  for (size_t begin = 0; begin < colours.size(); begin += step) {
    for (size_t i = begin; i < std::min(begin + step, colours.size()); ++i) {
      const QxColor& colour = colours[i];
      const bool onFloor = i < static_cast<size_t>(floorCount);
      // The order decides: a colour that matches both color1 and color2 counts for the first.
      if (colour.isNonColor())
        ++bare;
      else if (QxColor::isEsqualBetween(colour, color1))
        first.Add(onFloor);
      else if (QxColor::isEsqualBetween(colour, color2))
        second.Add(onFloor);
      else
        otherColor = colour, other.Add(onFloor);
    }
    co_await NextFrame();
  }
  Debuger::Log("无色：{}颜色1：{} floorC1: {} wallC1: {} 颜色2 : {} floorC2: {} wallC2: {} 其它颜色 : {} : {}", bare,
               color1.ToString(), first.floor, first.wall, color2.ToString(), second.floor, second.wall,
               otherColor.ToString(), other.floor + other.wall);
  // Bare pixels are passed on as a plain count, with those on walls not halved.
  if (callback) callback(first.Total(), second.Total(), bare);
}
