// How far the player is with a task.
#include "core/Debuger.h"
#include "core/TimeAction.h"
#include "data/ActivityRows.h"
#include "data/EventTimes.h"
#include "data/FightRules.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "engine/base/log.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

namespace {

using Fields = std::vector<std::string_view>;

// One-based positions in the objects table of GetDataJobject; the two must change together.
constexpr int RoleData = 1, DayData = 2, EventData = 3, FirstWeekData = 4;

// What a kind reads: the condition, the counter under its key, and where the counters come from.
struct Question {
  // Both references belong to GetConditionCurNum, so a Question must not be kept beyond that call.
  const Fields& fields;
  const Json& data;
  const char* key;
  int position;  // in a list
  int dataType;
  // May be null; Pairs, its only reader, then counts 0.
  const ActivityCondition* goal;

  // Field 0 is the number of the kind, so arguments start at 1. A field that the condition lacks
  // reads as empty instead of running past the end.
  std::string_view Field(size_t index) const { return index < fields.size() ? fields[index] : std::string_view(); }
  int FieldInt(size_t index) const { return ToInt(Field(index)); }
  // Returns a string of its own. Readers keep it in a local before splitting, because the pieces
  // are views into it and would dangle if a temporary were split.
  std::string Counter() const { return data[key].String(); }
};

// The pieces of "a,b;c,d", each split again.
std::vector<Fields> Entries(const std::string& text) {
  // Empty pieces are dropped, so "1,2;;3,4;" gives two entries. The readers below rely on this
  // when they use entry[0] without checking the size.
  std::vector<Fields> entries;
  for (const std::string_view piece : Split(text, ";"))
    if (!piece.empty()) entries.push_back(Split(piece, ","));
  return entries;
}
// A missing number counts as 0, which lets readers take short entries without a check of their
// own.
int Number(const Fields& entry, size_t index) { return index < entry.size() ? ToInt(entry[index]) : 0; }

// Ways to read a counter

int Nothing(const Question&) { return 0; }
int Count(const Question& question) { return question.data[question.key].Int(); }

// The position comes from the kind's row, so several kinds can share one counter: with "5,1,3"
// under "login", position 0 gives 5 and position 2 gives 3. A list that is too short gives 0.
int InList(const Question& question) {
  const std::string text = question.Counter();
  return Number(Split(text, ","), static_cast<size_t>(question.position));
}

// Compares keys as text and stops at the first match: with field 1 being "3", the counter
// "2,5;3,8" gives 8.
int ByKey(const Question& question) {
  const std::string text = question.Counter();
  for (const Fields& entry : Entries(text))
    if (entry[0] == question.Field(1)) return Number(entry, 1);
  return 0;
}

int ByStyle(const Question& question) {
  // Styles other than this one are looked up like any key. For this one, entries of all styles
  // whose rules are marked as brawl are added up.
  if (question.FieldInt(1) != static_cast<int>(FightStyle::大乱斗)) return ByKey(question);
  // The brawl has two styles of its own.
  const std::string text = question.Counter();
  int sum = 0;
  for (const Fields& entry : Entries(text))
    if (FightRules::Of(static_cast<FightStyle>(Number(entry, 0))).brawl) sum += Number(entry, 1);
  return sum;
}

// Like ByKey, but the keys are compared as numbers, not as text.
int ByNumber(const Question& question) {
  const std::string text = question.Counter();
  for (const Fields& entry : Entries(text))
    if (Number(entry, 0) == question.FieldInt(1)) return Number(entry, 1);
  return 0;
}

// Goes through to the end where ByKey stops at the first match: key "2" in "2,1;3,4;2,5" gives 6.
int SumByKey(const Question& question) {
  const std::string text = question.Counter();
  int sum = 0;
  for (const Fields& entry : Entries(text))
    if (entry[0] == question.Field(1)) sum += Number(entry, 1);
  return sum;
}

// Each -1 stands for any: kind, sort, sub-sort, id.
int ByItem(const Question& question) {
  const std::string text = question.Counter();
  int sum = 0;
  for (const Fields& entry : Entries(text)) {
    const Item* const item = Item::GetItemByID(Number(entry, 0));
    // Ids without an item row can't be matched against traits and are left out of the sum.
    if (!item) continue;
    // The order must be that of fields 1 to 4 of the condition. Fields 2,-1,-1,-1 therefore count
    // all items whose Type is 2.
    const int traits[] = {item->Type, item->Subtype1, item->Subtype2, item->ID};
    bool fits = true;
    for (size_t i = 0; i < std::size(traits); ++i) {
      const int wanted = question.FieldInt(i + 1);
      fits &= wanted == -1 || wanted == traits[i];
    }
    if (fits) sum += Number(entry, 1);
  }
  return sum;
}

// "style,weapon kind,count"; weapon kind -1 is any.
int ByWeapon(const Question& question) {
  const std::string text = question.Counter();
  const int weapon = question.FieldInt(2);
  int sum = 0;
  for (const Fields& entry : Entries(text)) {
    // For style 1, "1,3,2;1,4,5;2,3,9" gives 2 + 5 = 7 with any weapon. With weapon kind 4 it
    // gives 5, from the first entry that fits.
    if (entry[0] != question.Field(1) || entry.size() < 2) continue;
    if (weapon == -1)
      sum += Number(entry, 2);
    else if (Number(entry, 1) == weapon)
      return Number(entry, 2);
  }
  return sum;
}

int Owned(const Question& question) {
  const int wanted = question.FieldInt(1);
  // Without a counter the player's present belongings decide. A counter that exists is used even
  // when it doesn't list the item, which then gives 0.
  if (!question.data.Has(question.key)) return UITool::GetItemNumber(wanted);
  const std::string text = question.Counter();
  int count = 0;
  // There is no early exit, so the last fitting entry wins: "7,1;7,4" gives 4 for item 7.
  for (const Fields& entry : Entries(text))
    if (entry.size() == 2 && Number(entry, 0) == wanted) count = Number(entry, 1);
  return count;
}

// Falls back to the role's present level when the chosen counters don't hold one.
int Level(const Question& question) {
  return question.data.Has(question.key) ? Count(question) : GameCache::GameUserInfo->roleInfo->level;
}

// "10:00:00-12:00:00", and what being there is worth.
int Online(const Question& question) {
  const Fields pieces = Split(question.Field(1), "-:");
  // Three numbers for the start and three for the end; anything else counts as not online.
  if (pieces.size() != 6) return 0;
  const auto clock = [&](size_t at) {
    // Seconds since midnight: 10:00:00 becomes 36000 and 12:00:00 becomes 43200.
    return ToInt(pieces[at]) * 3600 + ToInt(pieces[at + 1]) * 60 + ToInt(pieces[at + 2]);
  };
  const DateTime now = TimeAction::GetCurSysTime();
  const auto time = std::chrono::floor<std::chrono::seconds>(now - std::chrono::floor<std::chrono::days>(now)).count();
  // Both ends count as inside. The start must not be later than the end, as the comparison knows
  // only one day.
  if (time < clock(0) || time > clock(3)) return 0;
  // The same rule as for OnlineAim in GetConditionTargetNum, so being there at the right time
  // meets the aim exactly. Change both together.
  return question.fields.size() == 3 ? question.FieldInt(2) : 1;
}

int Ranked(const Question& question) {
  const std::string text = question.Counter();
  const Fields values = Split(text, ",");
  // The third value is the rank, and a smaller one is better: field 1 being 100 and "5,20,37" give
  // 1. The result is only 0 or 1, hence the aim Once.
  return values.size() >= 3 && question.FieldInt(1) >= Number(values, 2);
}

// Things that don't run out. In the first week only what came within it.
template <TbItemSubType1 From, TbItemSubType1 To>
int Permanent(const Question& question) {
  const Role& role = *GameCache::GameUserInfo;
  const DateTime created = TimeAction::UnixTimeStampToDateTime(role.createtime);
  // Counted from the midnight that began the day of creation: a role made on the 3rd at 15:00 has
  // until the 10th at 00:00, that moment included.
  const DateTime deadline = std::chrono::floor<std::chrono::days>(created) + std::chrono::weeks(1);
  int count = 0;
  for (const RoleItem& owned : role.roleItemList) {
    const Item* const item = Item::GetItemByID(owned.itemId);
    // An expiretime above 0 marks something that runs out, so it doesn't count as permanent.
    if (!item || item->Type != static_cast<int>(TbItemType::装备) || owned.expiretime > 0) continue;
    // The range takes in both ends and whatever lies between them by number, so the order of the
    // enum's values matters here.
    if (item->Subtype1 < static_cast<int>(From) || item->Subtype1 > static_cast<int>(To)) continue;
    // Adds 1 or 0. The time of receipt matters only for the first week's counters; for the others
    // the comparison is skipped.
    count += question.dataType != FirstWeekData || TimeAction::UnixTimeStampToDateTime(owned.addtime) <= deadline;
  }
  return count;
}

// Read from the role itself, whichever counters were asked for. The division drops the remainder:
// 95 gives 9.
int Recharged(const Question&) { return GameCache::GameUserInfo->roleSocial->buy / 10; }

// Whether something was spent on the day before the first entry's.
int SpentBefore(const Question& question) {
  const std::string text = question.Counter();
  const std::vector<Fields> entries = Entries(text);
  // The first entry sets the day; without one, or with a time that can't be parsed, the answer is
  // 0.
  const std::optional<DateTime> first = entries.empty() ? std::nullopt : TimeAction::Parse(entries[0][0]);
  if (!first) return 0;
  const DateTime day = std::chrono::floor<std::chrono::days>(*first);
  return std::ranges::any_of(entries, [&](const Fields& entry) {
    const std::optional<DateTime> time = TimeAction::Parse(entry[0]);
    // If the first entry is from the 10th at 08:00, only times after the 9th 00:00 and before the
    // 10th 00:00 count, both ends excluded. Entries with an unreadable time or an amount below 1
    // are passed over.
    return time && *time > day - std::chrono::days(1) && *time < day && Number(entry, 1) >= 1;
  });
}

int KillRank(const Question& question) {
  const std::string text = question.Counter(), start = Format("{},{}", question.Field(1), question.Field(2));
  for (const std::string_view entry : Split(text, ";"))
    if (entry.starts_with(start)) return Number(Split(entry, ","), 2);
  return 0;
}

int CloseFriends(const Question& question) {
  const std::string text = question.Counter();
  int count = 0;
  // Adds 1 for an entry that reaches field 1: with 100 there, "8,120;9,40;10,100" gives 2.
  for (const Fields& entry : Entries(text)) count += entry.size() > 1 && Number(entry, 1) >= question.FieldInt(1);
  return count;
}

// Cards that lie open, in pairs.
int Pairs(const Question& question) {
  if (!question.goal) return 0;
  // The key is the type of the event's condition, not the one in the kind's row, which is why this
  // reader needs goal.
  const std::string text = question.data[std::to_string(question.goal->Type)].String();
  std::map<std::string_view, int> open;
  // An entry adds 1 to its card only when its second number is above 0. The map's keys are views
  // into text, which has to stay alive until the pairs are counted.
  for (const Fields& entry : Entries(text)) open[entry[0]] += Number(entry, 1) > 0;
  int pairs = 0;
  // Whole pairs only: "5,1;5,1;7,1;5,1" has card 5 open three times and card 7 once, which makes
  // one pair.
  for (const auto& [card, count] : open) pairs += count / 2;
  return pairs;
}

// Where the aim stands in the condition: a field, or
constexpr int Last = -1, Once = -2, OnlineAim = -3, LastPiece = -4;

// One row joins a kind to its reader, its counter and its aim. A row that leaves out the aim takes
// it from the condition's last field; an aim of 0 or more is a field's index, and a negative one
// names a rule that GetConditionTargetNum carries out. Only InList uses position.
struct ConditionKind {
  AchieveConditionType type;
  int (*read)(const Question&);
  const char* key = "";
  int position = 0;
  int aim = Last;
};
// GetDataJobject wraps a new year event's raw text under this key, and the rows below read it back
// by the same key.
constexpr const char* NewYear = "newYearDataStr";
using enum AchieveConditionType;
// Kinds without a row have no counter, and no text.
constexpr ConditionKind Kinds[] = {
    {拥有道具数量, Owned, "props"},
    {满足固定等级, Level, "endLevel"},
    {赛季阶位目标, InList, "warOrder", 0},
    {分享完成, Count, "share"},
    {活跃度达到目标完成, ByKey, "active"},
    {登陆次数, InList, "login", 0},
    {连续登录, InList, "login", 2},
    {固定时间段在线, Online, "", 0, OnlineAim},
    {在线时长, Count, "onLine"},
    {特定模式下参与战斗, ByStyle, "modelNum"},
    {特定地图下参与战斗, ByKey, "mapNum"},
    {特定模式下获得MVP场次, ByStyle, "modelMvp"},
    {特定地图下获得MVP场次, ByKey, "mapMvp"},
    {特定模式下击败敌人, ByStyle, "modelKill"},
    {特定地图下击败敌人, ByKey, "mapKill"},
    {特定模式下胜利, ByStyle, "modelVic"},
    {特定地图下胜利, ByKey, "mapVic"},
    {特定武器下胜利, ByKey, "weaponVic"},
    {特定模式下超神次数, ByStyle, "modelGodly"},
    {特定地图下超神次数, ByKey, "mapGodly"},
    {特定模式下连胜, ByStyle, "modelwinning"},
    {特定地图下连胜, ByKey, "mapwinning"},
    {赛季排名, Ranked, "warOrder", 0, Once},
    {拥有好友个数, Count, "friendNum"},
    {与好友组队参与战斗, ByKey, "friendFight"},
    {与好友组队胜利战斗, ByKey, "friendWin"},
    {与好友游戏获得连胜, InList, "friendWar", 3},
    {与战队队友进行游戏, InList, "team", 3},
    {激活永久武器个数, Permanent<TbItemSubType1::武器, TbItemSubType1::武器>},
    {激活永久时装个数, Permanent<TbItemSubType1::头饰, TbItemSubType1::背饰>},
    {激活永久套装个数, Permanent<TbItemSubType1::套装, TbItemSubType1::套装>},
    {激活语音轮盘个数, InList, "voice", 0},
    {使用语音轮盘次数, InList, "voice", 1},
    {创建一个战队, InList, "team", 0},
    {加入一个战队, InList, "team", 1},
    {累计获得货币, ByNumber, "add"},
    {累计花费货币, ByNumber, "cost"},
    {开启军备箱数量, ByKey, "hammer"},
    {bingo球抽奖累计, InList, "bingo", 0},
    {bingo球中奖累计, InList, "bingo", 1},
    {在某频道下发言, ByNumber, "chat"},
    {掉进水里死亡次数, Count, "dieWater"},
    {在马里塔中乘坐滑梯, Count, "slide"},
    {发起好友申请, Count, "invitefriend"},
    {特定模式单场击杀, ByStyle, "modelSingleKill"},
    {特定地图单场击杀, ByKey, "mapSingleKill"},
    {单笔充值达到, Count, "maxPay"},
    {累计充值达到, Recharged},
    {添加N名好友, Count, "addfriend"},
    {四排战斗获得N场胜利, SumByKey, "fourTGame"},
    {活动时间内获得永久武器, Count, "alongWeapon"},
    {活动时间内获得永久时装, Count, "alongFashion"},
    {活动时间内获得永久套装, Count, "alongSuit"},
    {怪物击杀, Nothing},
    {年夜饭活动, ByNumber, NewYear, 0, 5},
    {首充团购, Count, NewYear},
    {消费返利, SpentBefore, NewYear, 0, Once},
    {红包活动, Nothing},
    {经验加倍, Nothing},
    {个人红包活动, Nothing},
    {通过商城购买道具, ByItem, "shopBuy"},
    {装备道具, ByItem, "equipNum"},
    {通过军备抽取道具, ByItem, "hammerItemNum"},
    {完成每日任务, ByKey, "dayTaskNum"},
    {通过小助手领取奖励, ByKey, "aideReward"},
    {通过小助手跳转界面, ByKey, "aideSwitch"},
    {任意模式下战斗失败的情况下获得本队击杀排名, KillRank, "killRank"},
    {发送战队申请, InList, "team", 4},
    {完成成就, Nothing},
    {领取成就奖励, Count, "achiReceive"},
    {特定模式下单局战斗中在小镇北站被火车撞死, ByKey, "modelCarDie"},
    {在任意模式中获得击杀王, ByKey, "modelMaxKill"},
    {在特定模式下的死亡次数为0, ByKey, "modelNoDie"},
    {在任意模式下使用特定类型武器获得MVP, ByWeapon, "modelWeaponMvp"},
    {在任意模式下使用特定类型武器击杀玩家, ByWeapon, "modelWeaponKill"},
    {赠送折扣活动, Nothing, "", 0, Once},
    {同游活动, CloseFriends, "friendIntimacy", 0, LastPiece},
    {神秘商店, Nothing, "", 0, 2},
    {活跃度累计, Count, "a81"},
    {连续充值天数, InList, "a82", 0},
    {翻开对数, Pairs},
    {开启符文数量, Nothing},
};

// Needs at least one field, since the kind's number is read without a check. The result points
// into the constant table, so it stays valid; null means that the kind has no row.
const ConditionKind* KindOf(const Fields& fields) {
  const auto kind = std::ranges::find(Kinds, static_cast<AchieveConditionType>(ToInt(fields[0])), &ConditionKind::type);
  return kind == std::end(Kinds) ? nullptr : kind;
}

// Null means that the player has no entry for this id, which is not the same as an entry with
// empty text: GetDataJobject treats the two differently.
const std::string* Progress(const std::map<int, CommonActivityData>& states, int id) {
  const auto found = states.find(id);
  return found == states.end() ? nullptr : &found->second.canDraw;
}

}  // namespace

// The pieces are views into vCondition, so the caller's text must outlive them.
std::vector<std::string_view> UIToolTaskConditionCur::GetConditionTargets(std::string_view vCondition) {
  return Split(vCondition, Commas);
}

// The result refers either to the player's own data or to parsed, so the caller has to keep parsed
// alive for as long as it reads.
const Json& UIToolTaskConditionCur::GetDataJobject(int vDataType, Json& parsed) {
  const Role& role = *GameCache::GameUserInfo;
  const Json* const objects[] = {&role.roleConfig, &role.dayConfig, &role.ainfo,
                                 &role.carnival,   &role.ttask,     &role.tstask};
  // Types 1 to 6 are answered directly, and the order of the table is what gives them their
  // meaning.
  if (vDataType >= 1 && vDataType <= static_cast<int>(std::size(objects))) return *objects[vDataType - 1];

  const bool isLevel = vDataType > LevelMapData::LevelIDAdd;
  const bool isNewYear = vDataType > CommonActivityData::NyearIDAdd && vDataType <= CommonActivityData::NyearIDMax;
  // 7 is an alias for one event's id. Levels and new year events carry an offset that is taken off
  // to get the id in the map; other types are the id already.
  const int id = vDataType == 7 ? CommonActivityData::Valentine_ID
                 : isLevel      ? vDataType - LevelMapData::LevelIDAdd
                 : isNewYear    ? vDataType - CommonActivityData::NyearIDAdd
                                : vDataType;
  const std::string* const text = Progress(isLevel ? role.LeevelMapDataList : role.CommonActivityDataList, id);
  // No entry: parsed goes back as the caller made it, so an empty one simply holds no counters.
  if (!text) return parsed;
  // Ordinary entries are JSON, and text that can't be parsed becomes an empty value. A new year
  // entry is taken as plain text and wrapped in an object with one key; while it is still empty,
  // the role's general counters are used instead.
  if (!isNewYear)
    parsed = Json::Parse(*text).value_or(Json());
  else if (text->empty())
    return role.roleConfig;
  else
    parsed = Json::Of({{NewYear, *text}});
  return parsed;
}

// Splits the condition, finds the row of its kind, picks the counters by vDataType and lets the
// row's reader work out the number. ActConditionId matters only to kinds that look at the goal.
int UITool::GetConditionCurNum(std::string_view vCondition, int vDataType, int ActConditionId) {
  const Fields fields = UIToolTaskConditionCur::GetConditionTargets(vCondition);
  const ConditionKind* const kind = KindOf(fields);
  // A kind without a row shows no progress, while its aim is 1, so it never looks finished.
  if (!kind) return 0;
  Json parsed;
  const int vNum = kind->read({fields, UIToolTaskConditionCur::GetDataJobject(vDataType, parsed), kind->key,
                               kind->position, vDataType, GameCache::actConditions.Find(ActConditionId)});
  if (kind->key == std::string_view(NewYear)) Debuger::Log("vNum:{}", vNum);
  return vNum;
}

std::string_view UIToolTaskConditionCur::GetCounter(std::string_view vCondition) {
  // The key is a literal in the table, so returning it is fine although the split fields are gone
  // by then.
  const ConditionKind* const kind = KindOf(GetConditionTargets(vCondition));
  return kind ? kind->key : "";
}

int UITool::GetConditionTargetNum(std::string_view vCondition, int) {
  const Fields fields = UIToolTaskConditionCur::GetConditionTargets(vCondition);
  const ConditionKind* const kind = KindOf(fields);
  // An aim of 1 suits the readers that answer yes or no; it also covers unknown kinds and an
  // online condition that names no worth.
  if (!kind || kind->aim == Once || (kind->aim == OnlineAim && fields.size() != 3)) return 1;
  if (kind->aim == OnlineAim) return ToInt(fields[2]);
  // With a last field of "100;3" the aim is 3.
  if (kind->aim == LastPiece) return ToInt(Split(fields.back(), ";").back());
  // By default the last field is the aim, so a condition with the fields 2 and 10 after its kind
  // aims at 10. A row with a field index gives 0 when the condition is too short for it.
  return kind->aim == Last ? ToInt(fields.back()) : Number(fields, static_cast<size_t>(kind->aim));
}

int UITool::GetAchieveConditionCurNum(const AchieveBase& vData) {
  return GetConditionCurNum(vData.Condition, RoleData);
}
int UITool::GetAchieveConditionTargetNum(const AchieveBase& vData) { return GetConditionTargetNum(vData.Condition); }
int UITool::GetActivityCurNumber(const ActivityCondition& vData) {
  // A LoopParam of "1" reads the day's counters; any other value reads those of events.
  return GetConditionCurNum(vData.Param, vData.LoopParam == "1" ? DayData : EventData);
}
int UITool::GetActivityTargetNumber(const ActivityCondition& vData) { return GetConditionTargetNum(vData.Param); }

std::array<std::string, 3> UITool::GetAchieveConditionTargetDecs(const AchieveBase& vData) {
  const Fields fields = UIToolTaskConditionCur::GetConditionTargets(vData.Condition);
  const int kind = ToInt(fields[0]), now = GetAchieveConditionCurNum(vData), aim = GetAchieveConditionTargetNum(vData);
  const auto field = [&](size_t index) { return index < fields.size() ? fields[index] : std::string_view(); };
  switch (static_cast<AchieveConditionType>(kind)) {
    case AchieveConditionType::赛季阶位目标:
      // Steps are shown by name: now 3 and aim 5 give "B" and "A". This kind's aim is its last
      // field, so the description names the same step as the second text.
      return {UIService::GetStep(now), UIService::GetStep(aim),
              Format(vData.Desc, "1", UIService::GetStep(ToInt(fields.back())))};
    case AchieveConditionType::活跃度达到目标完成:
      // The description takes the fields in reverse order: field 2 fills its first place, field 1
      // its second.
      return {std::to_string(now), std::to_string(aim), Format(vData.Desc, field(2), field(1))};
    case AchieveConditionType::固定时间段在线:
    case AchieveConditionType::单笔充值达到:
    case AchieveConditionType::累计充值达到:
      // Field 1 is named here because the last field need not be the one to show: an online
      // condition may have its worth behind the time range.
      return {std::to_string(now), std::to_string(aim), Format(vData.Desc, field(1))};
    default:
      break;
  }
  // Three empty texts for a kind without a row.
  if (!KindOf(fields)) return {};
  return {std::to_string(now), std::to_string(aim), Format(vData.Desc, fields.back())};
}

bool UITool::GetAchieveIsHasGet(const AchieveBase& vData) {
  const std::string taken = GameCache::GameUserInfo->roleAchive["aCompleteInfo"].String();
  // The semicolons on both sides make the id match as a whole: achievement 12 looks for ";12,1;",
  // which "112,1" doesn't contain, and the added outer ones let the first and last entries match
  // too.
  return Contains(";" + taken + ";", Format(";{},1;", vData.ID));
}

bool UITool::IsInChongjiChongjiesai() {
  return std::ranges::any_of(GameCache::actTimes, [](const ActivityTime& race) {
    if (race.Type != static_cast<int>(ActivityTimeType::开服冲级冲阶赛)) return false;
    // The end comes from RaceClaimEnd, not from the row directly. A race without a readable start
    // or without an end is passed over, and one race that fits is enough.
    const std::optional<DateTime> start = TimeAction::Parse(race.StartTime), end = RaceClaimEnd(race);
    return start && end && TimeAction::IsBetweenTime(*start, *end);
  });
}
