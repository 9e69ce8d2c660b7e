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

// The rules of a fight.
enum class FightStyle : int32_t {
  无 = 0,
  占地 = 1,          // turf painting
  随机武器 = 2,      // random weapons
  限时击败 = 3,      // brawl for time
  目标击败 = 4,      // brawl for a number of kills
  大乱斗 = 5,        // big brawl
  战阶 = 6,          // rank battle
  大逃杀 = 7,        // battle royale
  固定武器 = 8,      // fixed weapons
  随机模式 = 11,     // one of them, picked by the server
  新手引导 = 100,    // training of a new role
  靶场 = 101,        // shooting range
  默认 = 1000,       // not chosen
  训练关卡1 = 1011,  // training levels
  训练关卡2 = 1012,
  训练关卡3 = 1013,
  自制地图创建 = 1015,  // user-made maps: editor, battle, turf, levels for several and for one
  自制地图战斗 = 1016,
  自制地图占地 = 1017,
  自制地图多人关卡 = 1018,
  自制地图单人关卡 = 1019,
  抢气球 = 1101,
  推塔 = 1102,
  闯关 = 1104,
  运输 = 1107,
  占点 = 1108,
  道具战 = 1109,
};

// What kind of room it is.
enum class RoomMatchType : int32_t {
  None = 0,
  自定义 = 1,      // custom room
  匹配赛 = 2,      // matched game
  战阶赛 = 3,      // rank battle
  新手赛 = 4,      // newbie game
  战队赛 = 5,      // guild battle
  第一场战斗 = 6,  // the first fight, a tutorial
  大逃杀 = 7,      // battle royale
  大乱斗 = 8,      // brawl
  第一场战阶 = 9,  // first rank fight
  随机模式 = 11,   // random mode
};

enum class RoomStatus : int32_t {
  创建 = 0,
  开始 = 1,
  战斗 = 2,
  结算 = 3,
  匹配准备 = 4,
  匹配中 = 5,
  匹配成功进入房间 = 6,
  匹配 = 10
};

// Where the client is.
enum class GammeScenesStat : int32_t { 登录界面 = 0, 主城 = 1, 战阶赛 = 2, 匹配 = 3, 战斗 = 4, 大逃杀安全岛 = 5 };

// Why the scene changes; loading screens differ by it.
enum class LoadingType : int32_t {
  登录游戏 = 0,  // into the lobby after the login
  进入战斗 = 1,
  退出战斗 = 2,
  返回登录 = 3,
  战阶房间 = 4,
  匹配场景 = 5,
  UGC创建 = 6,
  UGC修改 = 7,
  UGC战斗 = 8,
};

// Where patch scripts come from: nowhere, a developer's folder, the bundle that updates bring.
enum class HotFixLuaScriptsFrom : int32_t { None = 0, Local = 1, AssetLoad = 2 };
