/*
 * Holds the rules of the fight styles as one constant table, and finds rows in it by style. Of
 * always returns a row, falling back to the first one for an unlisted style, and NameOf recognises
 * that fallback by comparing the style it gets back. The table is built at compile time and never
 * changes, so references and spans into it stay valid for the whole run.
 */
#include "data/FightRules.h"

#include <algorithm>

namespace {

using enum FightStyle;
using enum FightRules::Start;
using enum FightRules::Return;
// The rows stand outside of FightRules, where its members need their prefix; this keeps them
// short. It is the largest float, not infinity.
constexpr float Endless = FightRules::Endless;
constexpr int LevelMusic = 60057;

// Against monsters.
constexpr FightRules Level(FightStyle style, const char* name, const char* goal, float seconds,
                           const char* menu = nullptr, int help = 0) {
  // What these levels share: their own panel, a start at once, a return to the checkpoint, the
  // level music and no small map. Only name, goal, time, menu and help differ. Without the last
  // two, a level is absent from the room owner's list and has no row that explains it.
  return {.style = style,
          .name = name,
          .menu = menu,
          .goal = goal,
          .help = help,
          .seconds = seconds,
          .hasBoard = true,
          .start = AtOnce,
          .returns = Checkpoint,
          .music = LevelMusic,
          .hasMap = false};
}

// The common lead of the styles won by painting; those scored in other ways set a smaller one,
// such as 3 or 5, or leave it at 0.
constexpr int Ground = 15;  // points that are seen on the map

// A column that a row leaves out takes its default from the header: 占地 names no seconds, so it
// lasts 180, starts with Teams and returns to TeamPad. Named columns must follow the order of
// their declaration, or the row doesn't compile. 默认 has to stay first, because Of falls back to
// Rows[0]. A new style needs a row here, or it plays by the rules of 默认.
constexpr FightRules Rows[] = {
    {.style = 默认, .name = "默认", .start = Intro},
    {.style = 占地,
     .name = "涂地大战",
     .menu = "涂地大战",
     .goal = "涂满地面！涂得多的一队赢",
     .help = 100,
     .lead = Ground,
     .losersBurst = true,
     .alone = true},
    {.style = 随机武器,
     .name = "随机武器",
     .menu = "随机武器",
     .goal = "涂满地面！倒下会换一把武器",
     .help = 110,
     .lead = Ground,
     .alone = true},
    {.style = 限时击败,
     .name = "限时击败",
     .menu = "乱斗限时",
     .goal = "人人都是对手！击败最多的赢",
     .help = 112,
     .seconds = 300,
     .brawl = true},
    {.style = 目标击败,
     .name = "目标击败",
     .menu = "乱斗目标",
     .goal = "人人都是对手！先击败10个的赢",
     .help = 113,
     .seconds = 900,
     .countsUp = true,
     .kills = 10,
     .brawl = true},
    {.style = 大乱斗, .name = "大乱斗", .start = Intro},
    {.style = 战阶,
     .name = "战阶赛",
     .goal = "涂满地面！赢了就升战阶",
     .help = 104,
     .seconds = 300,
     .lead = Ground,
     .losersBurst = true,
     .alone = true},
    {.style = 大逃杀,
     .name = "大逃杀",
     .goal = "打开宝箱找装备，活到最后！",
     .seconds = Endless,
     .start = Intro,
     .hasMap = false},
    {.style = 固定武器,
     .name = "限定武器",
     .goal = "武器都一样！涂得多的一队赢",
     .help = 105,
     .lead = Ground,
     .alone = true},
    {.style = 随机模式, .name = "随机模式", .start = Intro},
    {.style = 新手引导,
     .name = "新手引导",
     .seconds = Endless,
     .start = AtOnce,
     .returns = Checkpoint,
     .hasMap = false,
     .alone = true},
    {.style = 靶场,
     .name = "打靶场",
     .seconds = Endless,
     .start = AtOnce,
     .returns = OwnPad,
     .music = 0,
     .hasMap = false,
     .alone = true},
    {.style = 训练关卡1,
     .name = "新手训练关",
     .seconds = Endless,
     .start = AtOnce,
     .music = LevelMusic,
     .hasMap = false},
    {.style = 训练关卡2, .name = "实战训练关", .seconds = Endless, .start = AtOnce, .music = 0, .hasMap = false},
    {.style = 训练关卡3, .name = "强化训练关", .start = Intro},
    {.style = 自制地图创建, .name = "UGCCreate", .start = Intro},
    {.style = 自制地图战斗, .name = "UGCBattle", .start = Intro},
    {.style = 自制地图占地,
     .name = "UGC涂地大战",
     .menu = "UGC涂地大战",
     .goal = "涂满地面！涂得多的一队赢",
     .help = 100,
     .lead = Ground,
     .start = Intro,
     .losersBurst = true},
    Level(自制地图多人关卡, "UGC多人关卡", "打倒所有怪物！", 180, "UGC多人关卡", 139),
    Level(自制地图单人关卡, "UGC单人关卡", "打倒所有怪物！", Endless, nullptr, 139),
    {.style = 抢气球,
     .name = "抢气球",
     .menu = "抢气球",
     .goal = "打爆气球！击败对手也得分",
     .help = 136,
     .lead = 3,
     .hasBoard = true},
    {.style = 推塔,
     .name = "推塔",
     .menu = "推塔",
     .goal = "打掉对手的防御塔，再打掉基地",
     .help = 111,
     .countsUp = true,
     .lead = 5,
     .hasBoard = true},
    Level(闯关, "PVE副本", "打倒守卫，救出小章鱼！", Endless, "PVE副本", 138),
    {.style = 运输,
     .name = "运输大战",
     .menu = "运输大战",
     .goal = "站在小车旁，把它运回自己这边！",
     .help = 134,
     .lead = 5,
     .hasBoard = true},
    {.style = 占点,
     .name = "抢地盘",
     .menu = "抢地盘",
     .goal = "用墨水盖住中央，占住它！",
     .help = 135,
     .lead = 5,
     .hasBoard = true},
    {.style = 道具战,
     .name = "道具赛",
     .goal = "捡箱子，用道具！涂得多的赢",
     .help = 137,
     .lead = Ground,
     .losersBurst = true},
};

}  // namespace

std::span<const FightRules> FightRules::All() { return Rows; }

const FightRules& FightRules::Of(FightStyle style) {
  const auto row = std::ranges::find(Rows, style, &FightRules::style);
  // The row's style may differ from the one asked for, so callers who must know whether it was
  // listed compare the two.
  return row == std::end(Rows) ? Rows[0] : *row;
}

std::string FightRules::NameOf(FightStyle style) {
  const FightRules& rules = Of(style);
  // Without this comparison an unlisted style would be shown as "默认" instead of its number.
  return rules.style == style ? rules.name : std::to_string(static_cast<int>(style));
}
