// What fighters tell each other about themselves. The numbers travel in the fight's messages.
#pragma once

#include <cstdint>

enum class SelfMode : int32_t { 人形 = 0, 墨鱼 = 1 };  // person, ink-fish
// What is seen of a fighter. A drop of ink covers it while it changes.
enum class CurrentState : uint8_t { Person, 开始变鱼, Fish, 开始变人, RisesSlowly };  // 开始变鱼 dives, 开始变人 rises
enum class SkyType : int32_t {
  地面 = 0,
  上升 = 1,
  滞空 = 2,
  结束 = 3,
  爬墙 = 4
};  // ground, rising, in the air, landing, on a wall
enum class MsgInkLocation : int32_t { 敌方 = 0, 己方 = 1, 空地 = 2 };  // enemy ink, own ink, none
enum class JoystickState : int32_t { 无操作 = 0, 开始 = 1, 移动 = 2, 结束 = 3 };
enum class Race : int32_t { None = 0, 人 = 1, 怪物 = 2 };  // person, monster

// What a fighter is doing.
enum class SkillState : int32_t {
  None = 0,
  开始 = 1,
  释放 = 2,
  持续 = 3,
  结束 = 4,
  大跳跃 = 5,    // super jump
  落水 = 6,      // fell into water
  滑梯 = 7,      // on a slide
  撞火车 = 8,    // hit by a train
  受伤倒地 = 9,  // knocked down, battle royale
  轰炸伤害 = 10,
};

// What the map does to a fighter, in the place of a skill that hit him: water, a train, a bombardment.
enum class SpeSkillId : int32_t { 落水 = -1, 撞火车 = -2, 轰炸 = -3 };

// A field of the state word; the first two by their first bit.
enum class MsgLocation : int32_t { 攻击状态 = 0, 跳跃状态 = 4, 人形墨鱼 = 8, 敌方己方 = 12 };

// Where a fighter touches ink, and whose it is.
enum class CollisionDirction : int32_t {
  无 = 1,
  前下方 = 32,
  前己方 = 33,
  前中立 = 34,
  前敌对 = 35,
  下己方 = 36,
  下中立 = 37,
  下敌对 = 38,
  左己方 = 40,
  左中立 = 41,
  左敌对 = 42,
  右己方 = 43,
  右中立 = 44,
  右敌对 = 45,
};

enum class ItemAttributeType : int32_t {
  复活缩短 = 1,
  回墨效率 = 2,
  能力回复 = 3,
  生命增加 = 4,
  人型速度 = 5,
  墨鱼速度 = 6,
  墨汁存储量 = 7,
  伤害提升 = 8
};
enum class AddAmplifierEnum : int32_t {
  墨水总值 = 1,
  墨汁回复 = 2,
  墨水消耗 = 3,
  能量回复 = 4,
  复活缩短 = 5,
  攻击增加 = 6,
  血量增加 = 7
};
