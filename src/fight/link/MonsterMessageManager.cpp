/*
 * Translates messages between the fight's own types and flat lists of 16-bit numbers. Write finds
 * the type by casts and gives null for the rest, which NetComponent then packs as bytes; Read
 * chooses by the first number. The two share no table of positions, so a new order in a writer
 * needs the same change in Read's case for it. Nothing is kept between calls.
 */
#include "fight/link/MonsterMessageManager.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "fight/flow/IMode.h"
#include "fight/link/MessageNumber.h"
#include "fight/link/ModeMessages.h"
#include "fight/link/UpProtocolItem.h"
#include "fight/monsters/MonstersManager.h"

namespace {

enum MonsterBeHurtDieType : int16_t { 未死亡 = 2, 死亡 = 3 };

constexpr int OfAll = 1;                // in the place of one monster
constexpr int16_t MoveTime = 1000;      // tenths of a millisecond until the next message
constexpr float InTenths = 10;          // a deed tells hit points so, and the message hundredths
constexpr size_t Head = 3, OfEach = 6;  // numbers of a message about all

using Numbers = std::vector<int16_t>;

// A float beyond the range of int16_t has no defined conversion, hence the clamp. As vectors go in
// hundredths, an axis ends at about 327: 400 is told as 32767 and read as 327.67.
int16_t Number(float value) { return static_cast<int16_t>(std::clamp(value, float{INT16_MIN}, float{INT16_MAX})); }
void Add(Numbers& numbers, Vec3 value) {
  for (int axis = 0; axis < 3; ++axis) numbers.push_back(Number(value[axis] * 100));
}

// Whole degrees are told in steps of one and a half, and what is left as it is.
float HeadingOf(int16_t told) {
  // Told 6050 is 60.5 steps: 60 whole ones make 90 degrees, and the half is added as it is, 90.5.
  // At 1.5 degrees a step a full circle is 24000, which fits 16 bits where 36000 wouldn't.
  const float steps = static_cast<float>(told) / 100, whole = std::trunc(steps);
  return whole * 1.5f + (steps - whole);
}

GameObject::Ptr About(int monster, const Numbers& numbers) {
  const auto told = std::make_shared<GameObject>();
  told->Put("i", numbers).Put("mz", monster);
  return told;
}

GameObject::Ptr WriteHit(int seat, const IMode::Deed& hit) {
  if (hit.size() < 4 || hit[0] != IMode::HitsMonster) return nullptr;
  const int id = GameCache::MinMonsterID + hit[1];
  const Ref<MonsterCtrl> monster = MonstersManager::Find(id);
  // A monster that is gone by now counts as one that doesn't fly; Read treats both kinds of hit
  // alike.
  const bool flies = monster && monster->Flies();
  return About(id, {flies ? GVE怪物被打中 : 怪物被打中, Number(static_cast<float>(hit[2]) * InTenths),
                    static_cast<int16_t>(seat), hit[3] ? 死亡 : 未死亡});
}

GameObject::Ptr WriteShot(const MonsterFireMessage& shot) {
  const bool flies = shot.fireType != MonsterFireMessage::None;
  Numbers numbers{flies ? GVE怪物攻击 : 怪物攻击, static_cast<int16_t>(shot.target)};
  Add(numbers, shot.vDir);
  if (flies) numbers.push_back(shot.fireType);
  return About(GameCache::MinMonsterID + shot.markId, numbers);
}

GameObject::Ptr WritePlaces(const MonsterPlacesMessage& all) {
  Numbers numbers{频率同步, MoveTime, static_cast<int16_t>(all.monsters.size())};
  for (const auto& [markId, position, heading, statue] : all.monsters) {
    // The bare number goes here, without the MinMonsterID that is added for "mz"; Read takes it as
    // it is.
    numbers.push_back(static_cast<int16_t>(markId));
    Add(numbers, position);
    numbers.insert(numbers.end(), {UpProtocolItem::AngleOf(heading), static_cast<int16_t>(statue)});
  }
  return About(OfAll, numbers);
}

GameObject::Ptr WriteCar(const StationTransforMessage& car) {
  Numbers numbers{运输台位置方向同步};
  Add(numbers, car.position);
  // MoveTime takes index 4, which Read passes over, so the heading is at 5 and the four values
  // below are at 6 to 9.
  numbers.insert(numbers.end(), {MoveTime, UpProtocolItem::AngleOf(car.heading)});
  for (const int value : {car.transportStation, car.currentIndex, car.nextIndex, car.transportTowerColor})
    numbers.push_back(static_cast<int16_t>(value));
  return About(GameCache::StationID, numbers);
}

}  // namespace

GameObject::Ptr MonsterMessageManager::Write(int seat, const BaseMessage& message) {
  if (const auto* const deed = dynamic_cast<const DeedMessage*>(&message)) return WriteHit(seat, deed->numbers);
  if (const auto* const all = dynamic_cast<const MonsterPlacesMessage*>(&message)) return WritePlaces(*all);
  if (const auto* const car = dynamic_cast<const StationTransforMessage*>(&message)) return WriteCar(*car);
  if (const auto* const shot = dynamic_cast<const MonsterFireMessage*>(&message)) return WriteShot(*shot);
  if (const auto* const change = dynamic_cast<const MonsterStatueMessage*>(&message))
    return About(GameCache::MinMonsterID + change->markId, {GVE怪物状态切换, static_cast<int16_t>(change->statue)});
  if (!dynamic_cast<const SeenMessage*>(&message)) return nullptr;
  const auto told = std::make_shared<GameObject>();
  told->Put("i", Numbers{遮挡显示});
  return told;
}

std::shared_ptr<BaseMessage> MonsterMessageManager::Read(const GameObject& told) {
  const auto* const numbers = told.Get<Numbers>("i");
  if (!numbers || numbers->empty()) return nullptr;
  // A number past the end reads as 0, so a list that is cut short gives a message with zeros, not
  // null.
  const auto at = [numbers](size_t index) { return index < numbers->size() ? (*numbers)[index] : int16_t{0}; };
  const auto vector = [&at](size_t index) { return Vec3(at(index), at(index + 1), at(index + 2)) / 100.0f; };
  // Means nothing for the car, for places and for what was seen, whose cases don't use it.
  const int markId = told.GetInt("mz") - GameCache::MinMonsterID;
  switch (at(0)) {
    case 遮挡显示:
      return std::make_shared<SeenMessage>();
    case 怪物被打中:
    case GVE怪物被打中: {
      const auto hit = std::make_shared<DeedMessage>();
      // Back in the order that WriteHit reads: 250 hundredths become 25 tenths. The seat at index
      // 2 is left out.
      hit->numbers = {IMode::HitsMonster, static_cast<int16_t>(markId), Number(at(1) / InTenths),
                      at(3) == MonsterBeHurtDieType::死亡};
      return hit;
    }
    case 怪物攻击:
    case GVE怪物攻击: {
      const auto shot = std::make_shared<MonsterFireMessage>();
      shot->markId = markId, shot->target = at(1), shot->vDir = vector(2);
      if (at(0) == GVE怪物攻击) shot->fireType = static_cast<MonsterFireMessage::GVEFireType>(at(5));
      return shot;
    }
    case GVE怪物状态切换: {
      const auto change = std::make_shared<MonsterStatueMessage>();
      change->markId = markId, change->statue = at(1);
      return change;
    }
    case 运输台位置方向同步: {
      const auto car = std::make_shared<StationTransforMessage>();
      car->position = vector(1), car->heading = HeadingOf(at(5));
      car->transportStation = at(6), car->currentIndex = at(7), car->nextIndex = at(8);
      car->transportTowerColor = at(9);
      return car;
    }
    case 频率同步: {
      const auto all = std::make_shared<MonsterPlacesMessage>();
      // Stops at the told count or at the last whole group of six, whichever is first: 15 numbers
      // hold two monsters, even if 5 are told. std::ssize is signed, so a negative count gives
      // none.
      for (size_t next = Head; next + OfEach <= numbers->size() && std::ssize(all->monsters) < at(2); next += OfEach)
        all->monsters.push_back({at(next), vector(next + 1), HeadingOf(at(next + 4)), at(next + 5)});
      return all;
    }
    default:
      Debuger::LogError("这个消息不存在实现             ： {}", at(0));
      return nullptr;
  }
}
