#include "host/EventFeed.h"

#include "core/TimeAction.h"
#include "engine/base/text.h"

namespace host {

namespace {

struct Event {
  int type;  // and its number
  const char* name;
  int days;
  const char* conditions;  // the types that it lists
  bool hasOwnDoor = false;
  int pause = 0;  // days between its end and the next one
};
// In the order in which their panels stand in the window of all events.
constexpr Event Events[] = {
    {8, "中午登录礼包", 7, "1;105"},
    {4, "任务集勋章", 7, "1;101"},
    {7, "勋章兑奖励", 14, "1;104"},
    {11, "拼图寻宝", 14, "1;110"},
    {22, "情人节活动", 14, "1;215,216,214,213", true},
    {10, "劳动节活动", 7, "1;501,502,503,504", true},
    {15, "六一节活动", 3, "1;602,603", true},
    {23, "限时特购", 7, "1;109"},
    {12, "礼包兑换", 30, "1;107"},
    {1, "大乱斗", 14, "", true},
    {2, "深海赛季", 30, "", true},
    {3, "冲级冲阶赛", 7, "1;3", true, 3},
    {13, "海报", 30, "1;adposter", true},
    {16, "嘉年华", 30, "1;301,302,303", true},
    {17, "首充", 30, "1;401,402", true},
    {24, "大逃杀", 30, "", true},
    {21, "新年活动", 14, "1;209,210,211,212,213,208", true},
};

struct Condition {
  int type;
  const char* param;  // how it is reached; see AchieveConditionType
  const char* text;
  const char* rewards;
  const char* panel = "";  // the bundle and the name of its type's panel; only the first of a type tells them
  const char* name = "";
  int subType = 0;
  const char* more = "";
};
constexpr Condition Conditions[] = {
    {105, "8,12:00:00-14:00:00", "中午12点到14点登录", "1,500,0;70002,1,0", "activitytimelogin", "中午礼包"},
    {105, "7,3", "连续登录{0}天", "2,20,0"},

    {101, "10,-1,3", "参加{0}场战斗", "18,5,0", "activitytaskexchange", "集勋章"},
    {101, "14,-1,10", "击败{0}名对手", "18,5,0"},
    {101, "12,-1,1", "获得{0}次MVP", "18,10,0"},

    {104, "1,18,10,10", "用勋章兑换", "70002,1,0", "packageexchange", "勋章兑换"},
    {104, "1,18,30,30", "用勋章兑换", "2,60,0;1,2000,0"},
    {104, "1,18,60,60", "用勋章兑换", "20012,1,0"},

    {110, "1,7,1,1;1,16,1,1", "天桥与乐园", "2,20,0;70001,1,0", "activitytreasure", "拼图寻宝"},
    {110, "1,7,3,3", "天桥全景", "70002,2,0"},
    {110, "1,16,3,3", "乐园全景", "1,3000,0"},

    {215, "25,-1,3", "和好友一起参加{0}场战斗", "2,20,0", "activityplaytogether", "好友同游"},
    {215, "25,-1,10", "和好友一起参加{0}场战斗", "70051,1,0;1,2000,0"},
    {216, "80,1,0,70051,0.8,10,14,20", "", "", "activityshop", "神秘商店"},
    {214, "78,80", "", "", "activitydiscount", "赠礼打折"},
    {213, "61,1,2,12:00:00-14:00:00", "", "", "activitydoubleexp", "双倍经验"},

    {501, "1,19,10", "", "1,500,0", "activitycumulativecollection", "大扫除"},
    {501, "1,19,30", "", "70002,1,0"},
    {501, "1,19,60", "", "2,30,0"},
    {501, "1,19,100", "", "70002,3,0;2,50,0"},
    {501, "1,19,150", "", "30012,1,0#30013,1,0"},
    {502, "81,100", "累计活跃度达到{0}", "1,800,0", "activity51huoyuedu", "劳动光荣"},
    {502, "81,300", "累计活跃度达到{0}", "2,20,0"},
    {502, "81,500", "累计活跃度达到{0}", "70002,2,0"},
    {503, "82,1", "充值{0}天", "2,20,0", "activity51continuousrecharge", "连续充值"},
    {503, "82,3", "连续充值{0}天", "70002,2,0"},
    {503, "82,5", "连续充值{0}天", "2,80,0"},
    {503, "82,7", "连续充值{0}天，额外奖励", "10005,1,0"},
    {504, "0", "买礼包送军备镰刀，能开出流星狙击枪", "10010,1,0", "activity51gotodraw", "特惠礼包", 0,
     "kelo_sale_12;kelo_sale_45"},

    {602, "10,1,1", "参加涂地大战", "+5公里", "activityrun", "海边长跑", 1},
    {602, "14,1,5", "涂地大战中击败对手", "+5公里", "", "", 1},
    {602, "10,1,2", "参加涂地大战", "+10公里", "", "", 2},
    {602, "16,1,1", "赢得涂地大战", "+10公里", "", "", 2},
    {602, "10,1,3", "参加涂地大战", "+10公里", "", "", 3},
    {602, "14,1,10", "涂地大战中击败对手", "+15公里", "", "", 3},
    {603, "84,4", "翻开{0}对", "1,1000,0", "activityturnover", "翻牌乐园"},
    {603, "84,8", "翻开{0}对", "2,30,0"},
    {603, "84,12", "翻开{0}对", "70002,3,0;2,50,0"},

    {109, "47,1", "", "", "activitydoublerecharge", "首充双倍"},
    {107, "0", "", "", "activitycdkinfo", "礼包码"},

    {301, "10,-1,1", "参加{0}场战斗", "1,500,0"},
    {301, "14,-1,3", "击败{0}名对手", "70002,1,0"},
    {301, "6,1", "登录{0}天", "2,10,0"},
    {302, "10,-1,3", "参加{0}场战斗", "1,800,0"},
    {302, "16,-1,1", "赢得{0}场战斗", "70002,1,0"},
    {302, "38,70002,1", "打开{0}个军备箱", "2,10,0"},
    {303, "10,-1,5", "参加{0}场战斗", "1,1000,0"},
    {303, "14,-1,20", "击败{0}名对手", "70002,2,0"},
    {303, "37,1,1000", "花费{0}金币", "2,20,0"},

    {401, "47,6", "单笔充值6元", "70002,3,0;10010,1,7", "func_chest", "单笔充值"},
    {401, "47,30", "单笔充值30元", "71009,2,0;10010,1,0", "func_chest"},
    {402, "48,30", "累计充值30元", "2,60,0;60001,1,7#2,60,0;60002,1,7", "func_recharge", "累计充值"},
    {402, "48,98", "累计充值98元", "2,200,0;60001,1,0#2,200,0;60002,1,0", "func_recharge"},

    // A dish: picture, what goes in, how much of it from everybody, and from who wants a share
    {209, "57,1,70061,70061,100,5", "清蒸海鱼", "1,800,0", "nyearnyf", "年夜饭"},
    {209, "57,2,70062,70062,100,5", "红烧虾球", "70001,1,0"},
    {209, "57,3,70063,70063,100,5", "紫菜汤", "1,1000,0"},
    {209, "57,4,70064,70064,100,5", "蟹黄包", "70002,1,0"},
    {209, "57,5,70065,70065,100,5", "八宝饭", "1,1200,0"},
    {209, "57,6,70066,70066,100,5", "年糕", "2,20,0"},
    {209, "57,7,70042,70042,0,0", "海上年夜饭", "2,60,0;70002,2,0"},
    {210, "58,10,60", "{0}人充值，并且自己充值{1}钻石", "1,1000,0", "nyearnhdtg", "充值团购", 1},
    {210, "58,10,300", "{0}人充值，并且自己充值{1}钻石", "70002,2,0", "", "", 1},
    {210, "58,20,60", "{0}人充值，并且自己充值{1}钻石", "1,2000,0", "", "", 2},
    {210, "58,20,300", "{0}人充值，并且自己充值{1}钻石", "70002,3,0;2,30,0", "", "", 2},
    {211, "59,10,500", "", "", "nyearysq", "压岁钱"},
    {212, "62,70060,10,50,0,1,3,20", "每10钻石消耗1张红纸，红纸和钻石都从自己这里出", "", "nyearqhb", "抢红包"},
    {212, "60,12:00:00", "", ""},
    {212, "60,18:00:00", "", ""},
    {212, "60,20:00:00", "", ""},
    // The first is for sure, and one of the others.
    {208, "56,1", "", "70060,1,0;70061,2,0;70062,2,0;70063,2,0;70064,2,0;70065,2,0;70066,2,0", "nyearqjz", "战斗奖励"},
};

struct Setting {
  int id;
  const char* value;
};
constexpr Setting Settings[] = {
    // Hundredths of a percent that so many wins in a row add to a ranked fight's points
    {10, "2,2000;3,3000;4,4000;5,5000"},
    {16, "1001001"},      // what everybody jumps with in a battle royale
    {28, "0,3;0,6;0,9"},  // tasks for each stage of the carnival, and what they give
    {29, "2,50,0#2,50,0&70002,3,0#70002,3,0&10004,1,0#10004,1,0"},
    {30, "3"},  // so many times the players who recharged are shown
    // Robots, from beginners to masters: level, percent of their harm, degrees that they shoot wide, percent of their
    // reach, whether they walk meanwhile, seconds for their ink
    {35, "1,55,8,80,0,5;2,70,6,90,1,4;3,85,4.5,100,1,3;4,100,3.5,100,1,2;5,100,2.5,100,1,1"},
    // Which of them a player meets, by his level: from, to, team mates, opponents
    {36, "1,3,2,1;4,8,3,2;9,15,3,3;16,25,4,4;26,999,5,5"},
    {38, "1,0;2,20;2,50"},  // what a new offer of the mystery shop costs, the first time, the second ...
    {47, "70002,hammer,BoxNpc;71009,sickle,BoxNpc"},  // keys of the lucky draw, their pictures and chests
    {49, "20;50"},                                    // kilometres of the run
    {50, "70002,1,0#70002,1,0&2,60,0#2,60,0"},
    {51, "603,70053"},  // what turning a card costs
};

std::string Text(std::chrono::local_days day, std::string_view time) {
  const std::chrono::year_month_day date(day);
  return Format("{:D4}-{:D2}-{:D2} {}", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                static_cast<unsigned>(date.day()), time);
}

}  // namespace

Json EventFeed(int64_t firstDay, int64_t now) {
  const auto dayOf = [](int64_t seconds) {
    return std::chrono::floor<std::chrono::days>(TimeAction::TimeStampToDateTime(seconds * 1000));
  };
  const std::chrono::local_days first = dayOf(firstDay);
  const auto passed = std::max(0, static_cast<int>((dayOf(now) - first).count()));
  Json times = Json::List({}), conditions = Json::List({}), settings = Json::List({});
  for (const Event& event : Events) {
    const int round = event.days + event.pause, edition = passed / round;
    const std::chrono::local_days start = first + std::chrono::days(edition * round);
    times.Add(Json::Of({{"id", event.type},
                        {"type", event.type},
                        {"num", edition + 1},
                        {"independent", event.hasOwnDoor ? 1 : 0},
                        {"name", event.name},
                        {"startTime", Text(start, "00:00:00")},
                        {"endTime", Text(start + std::chrono::days(event.days - 1), "23:59:59")},
                        {"subactivity", event.conditions}}));
  }
  int type = 0, place = 0;
  for (const Condition& row : Conditions) {
    place = row.type == type ? place + 1 : 1;
    type = row.type;
    conditions.Add(Json::Of({{"id", type * 100 + place},
                             {"ui", row.panel},
                             {"name", row.name},
                             {"type", type},
                             {"subtype", row.subType},
                             {"num", place},
                             {"param", row.param},
                             {"desc", row.text},
                             {"reward", row.more},
                             {"rewardShow", row.rewards}}));
  }
  for (const Setting& setting : Settings) settings.Add(Json::Of({{"id", setting.id}, {"context", setting.value}}));
  return Json::Of({{"activityTimeList", times}, {"activityConditionList", conditions}, {"baseConfigList", settings}});
}

}  // namespace host
