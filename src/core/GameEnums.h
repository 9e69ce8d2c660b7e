// The enumerations that rooms, scenes, protocols and screens branch on.
#pragma once

#include <cstdint>

enum class RunModel : int32_t {
  正式包 = 0,    // release package
  内部测试 = 1,  // internal test build, without platform services
  对外测试 = 2,  // external test build, without platform services
  UC = 3,
  MI = 4,
  AGameSdk = 5,
  Huawei = 6,
  QuickSDK = 7,
  OPPO = 8,
  VIVO = 9,
  IGame = 10,
  IOS = 11,
  Tavrin = 12,  // the publisher's chat-app login
  YB = 13,      // the publisher's instant-messaging login
  X7SY = 14,
};

enum class EffectLevel : int32_t { 低级 = 1, 中级 = 2, 高级 = 3 };  // low, middle, high

// Which battle voice lines are played.
enum class PlayerVoiceOnBattle : int32_t {
  播放队伍内全部 = 1,  // all of the team
  播放队伍内好友 = 2,  // friends in the team
  全部不播 = 3,        // none
};

// What a buff does to another one that is there already.
enum class BuffRelationship : int32_t {
  共存 = 1,  // both stay
  叠加 = 2,  // they stack
  互斥 = 3,  // the new one is refused
  覆盖 = 4,  // the new one replaces the old one
};
