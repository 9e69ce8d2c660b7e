// "Go there" buttons.
#include "core/Debuger.h"
#include "core/MapAction.h"
#include "data/ActivityRows.h"
#include "data/CampState.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Guild.h"
#include "data/Item.h"
#include "data/PrefsService.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "lobby/FightGameList.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"
#include "ui/UITool.h"

namespace {

using F = FunctionType;

// Two gates must both agree: the one kept in the preferences and the one in the function data.
bool IsOpen(F type) { return PrefsService::GetGuiderFuncOpen(type) && FunctionOpenData::IsEnoughToOpenFun(type); }

// Shows the message and gives false, so a caller can refuse with a single return.
bool Refuse() {
  Msg::ShowMsgErr("功能未开启，不可使用！");
  return false;
}

// Outside the event, or with an anumber of 0, there is a message and false. A negative anumber
// opens nothing but still counts as done.
bool OpenCampBattle(std::string_view) {
  const CampState state = CampState::Now();
  if (state.phase == CampState::Before || GameCache::GameUserInfo->anumber == 0) {
    Msg::ShowMsgErr("不在活动时间内！");
    return false;
  }
  if (GameCache::GameUserInfo->anumber < 1) return true;
  // The main screen needs both a chosen camp and a phase of Fighting or later; with camp 0 the
  // join screen opens even during the fighting.
  Screens::Open(state.camp >= 1 && state.phase >= CampState::Fighting ? "CampMatchMainUI" : "CampMatchJoinUI");
  return true;
}

// The param is an item id as text, as GetGoto passes it. One that reads as 0 falls back to 军备锤.
bool OpenLuckyDraw(std::string_view item) {
  const int key = ToInt(item);
  Screens::Open("LuckyDrawUI", key ? key : static_cast<int>(Item_ID::军备锤));
  return true;
}

bool OpenGuild(std::string_view) {
  Screens::Open(GameCache::MyGuild->ID < 1 ? "GuildListUI" : "GuildInfoUI");
  return true;
}

// Gives a function without arguments the signature that FunctionLink::open wants. Enter is a
// template argument because a plain function pointer can't carry a captured value.
template <auto Enter>
bool Go(std::string_view) {
  Enter();
  return true;
}
template <int Type>
bool GoToActivity(std::string_view) {
  UIToolForActivity::GotoActivity(Type);
  return true;
}

// With open set, the screen and argument are not looked at, which is why such rows hold an empty
// name and 0.
struct FunctionLink {
  F function;
  F needs;  // must be open; None: always
  const char* screen;
  int argument = 0;
  bool (*open)(std::string_view param) = nullptr;  // in place of the screen
};
constexpr int WorldChannel = static_cast<int>(ChatType::世界频道);
constexpr int Weapons = 2, Friends = 1, LabourDay = 10, ChildrensDay = 15, Everything = -1;
// Searched by function. The lock in needs can be another function's: 大乱斗 goes by the lock of 竞技场.
constexpr FunctionLink FunctionLinks[] = {
    {F::邮箱, F::邮箱, "MailListUI"},
    {F::背包, F::背包, "BagUI3"},
    {F::商城, F::商城, "ShopUI2", Weapons},
    {F::竞技场, F::竞技场, "", 0, Go<MapAction::EnterMatchScene>},
    {F::每日任务, F::每日任务, "ActDailyTaskUI"},
    {F::好友, F::好友, "FriendInfoUI", Friends},
    {F::成就, F::成就, "AchieveUI2"},
    {F::战阶, F::战阶, "", 0, Go<MapAction::EnterZhanJieScene>},
    {F::Bingo, F::Bingo, "BingoUI"},
    {F::大乱斗, F::竞技场, "", 0, Go<MapAction::EnterMatchScene>},
    {F::军备, F::军备, "", 0, OpenLuckyDraw},
    {F::战队, F::战队, "", 0, OpenGuild},
    {F::语音轮盘, F::语音轮盘, "VoiceRouletteUI"},
    {F::七天登录, F::七天登录, "ActLoginWeekUI"},
    {F::符文, F::符文, "RuneInfoUI"},
    {F::首冲活动, F::首冲活动, "ChargeFirstUI"},
    {F::阵营战活动, F::阵营战活动, "", 0, OpenCampBattle},
    {F::徽章, F::徽章, "TrinketUI"},
    {F::等级地图, F::等级地图, "LevelTipsUI", Everything},
    {F::活动, F::活动, "", 0, GoToActivity<Everything>},
    {F::小助手我要钻石页签, F::小助手我要钻石页签, "LevelTipsUI", 0},
    {F::小助手我要金币页签, F::小助手我要金币页签, "LevelTipsUI", 1},
    {F::小助手我要装备页签, F::小助手我要装备页签, "LevelTipsUI", 2},
    {F::充值界面, F::充值界面, "RechargeUI"},
    {F::聊天, F::聊天, "ChatUI2", WorldChannel},
    {F::劳动节活动, F::None, "", 0, GoToActivity<LabourDay>},
    {F::赠送, F::None, "GiveUI", Weapons},
    {F::活动61, F::None, "", 0, GoToActivity<ChildrensDay>},
};

// Which rooms the lists of the match lobby offer.
enum class RoomFilter { Keep, Any, ByStyle, ByMap };
// Leaves its choice in FightGameList's statics, where it stays until something sets them again.
// ByMap with 2402 gives map 2402 and style 占地; Any gives map 0 and style 默认, which wipes an
// earlier choice; Keep touches neither.
void Filter(RoomFilter filter, int argument) {
  if (filter == RoomFilter::Keep) return;
  FightGameList::gMapId = filter == RoomFilter::ByMap ? argument : 0;
  FightGameList::gFightStyle = FightStyle::默认;
  if (filter == RoomFilter::ByMap) FightGameList::gFightStyle = FightStyle::占地;
  if (filter != RoomFilter::ByStyle) return;
  // An argument of -1 names no style: the first of RoomMode is taken, or 默认 stays if that list is
  // empty.
  if (argument != -1)
    FightGameList::gFightStyle = static_cast<FightStyle>(argument);
  else if (!GameCache::RoomMode.empty())
    FightGameList::gFightStyle = static_cast<FightStyle>(GameCache::RoomMode[0]);
}

// Where each kind of condition is met. `told` is what callers get for it; 0: the function's number.
struct ConditionLink {
  std::vector<int> kinds;
  F function;
  RoomFilter filter = RoomFilter::Keep;
  int told = 0;
};
// Built on the first call and kept, so the reference stays valid for callers. A kind stands in one
// row at most, so the order of rows doesn't matter; a new kind must keep to that, since the first
// row that holds it wins.
const std::vector<ConditionLink>& ConditionLinks() {
  static const std::vector<ConditionLink> links = {
      {{1, 2, 23, 27, 28, 33, 42, 43}, F::竞技场, RoomFilter::Any},
      {{10, 12, 14, 16, 19, 21, 25, 26, 45, 50, 69, 73, 74, 75, 76, 77}, F::竞技场, RoomFilter::ByStyle},
      {{11, 13, 15, 17, 18, 20, 22, 46}, F::竞技场, RoomFilter::ByMap},
      {{56}, F::竞技场},
      {{3}, F::战阶},
      {{5, 66}, F::每日任务},
      {{24, 44, 49}, F::好友},
      {{29, 30, 31, 36, 37, 59, 63}, F::商城},
      {{32}, F::语音轮盘},
      {{34, 35, 70}, F::战队},
      {{38, 51, 52, 53, 65}, F::军备},
      {{39, 40}, F::Bingo},
      {{41}, F::聊天},
      {{47, 48}, F::充值界面},
      {{57, 60, 62}, F::活动},
      {{58}, F::首冲活动},
      {{61, 64}, F::背包},
      {{67, 68}, F::等级地图},
      {{71}, F::成就},
      {{78}, F::赠送, RoomFilter::Keep, 1000},
      {{79}, F::竞技场, RoomFilter::Keep, 1000},
      {{80}, F::商城, RoomFilter::Keep, 1000},
      {{72}, F::成就, RoomFilter::Keep, -1},
      {{81}, F::每日任务, RoomFilter::Keep, -1},
      {{82}, F::充值界面, RoomFilter::Keep, -1},
      {{84}, F::活动61, RoomFilter::Keep, -1},
      {{85}, F::符文, RoomFilter::Keep, -1},
  };
  return links;
}

}  // namespace

// False means that the way was refused, by the lock or by the row's own opener. A function without
// a row gives true although nothing opens. The param reaches openers alone; plain screens get the
// row's argument.
bool UITool::GetGotoByFunctionType(FunctionType it, std::string_view param) {
  const auto link = std::ranges::find(FunctionLinks, it, &FunctionLink::function);
  if (link == std::end(FunctionLinks)) return true;
  if (link->needs != F::None && !IsOpen(link->needs)) return Refuse();
  if (link->open) return link->open(param);
  Screens::Open(link->screen, link->argument);
  return true;
}

void UITool::GotoMode(int style) {
  // Stored before the lock is checked, so the style stays selected even when the way is refused.
  GameCache::CurSelectedFightStyle = static_cast<FightStyle>(style);
  GetGotoByFunctionType(F::竞技场);
}

void UIToolForActivity::GotoActivity(int vType) {
  vType == static_cast<int>(ActivityTimeType::春节活动) ? Screens::Open("NewYearActsUI")
                                                        : Screens::Open("ActivityCurrencyUI", vType);
}

// The result doesn't tell whether a window opened: the rename card, gold and diamonds open one and
// still give false. A caller that reads it must go by the single cases.
bool UITool::GetGoto(const Item& it) {
  switch (static_cast<Item_ID>(it.ID)) {
    case Item_ID::Bingo球:
      return GetGotoByFunctionType(F::Bingo);
    case Item_ID::军备锤:
    case Item_ID::军备镰刀:
      // The id goes along so that the draw opens for this very tool rather than for the fallback.
      return GetGotoByFunctionType(F::军备, std::to_string(it.ID));
    case Item_ID::除虫剂:
      UIToolForActivity::GotoActivity(LabourDay);
      return true;
    case Item_ID::勋章:
      Screens::Open("ActivityUI");
      return true;
    case Item_ID::阵营战道具: {
      // Asks the preferences alone, unlike IsOpen, which also asks the function data.
      if (!PrefsService::GetGuiderFuncOpen(F::阵营战活动)) return Refuse();
      const bool isOn = GameCache::GameUserInfo->anumber > 0 && GameCache::GameUserInfo->astate > 1;
      if (isOn) Screens::Open("CampShopUI");
      return isOn;
    }
    case Item_ID::改名卡道具:
      Screens::Open("ChangeNameUI");
      return false;
    case Item_ID::金币:
      UIToolForActivity::GotoActivity(Everything);
      return false;
    case Item_ID::钻石:
      Screens::Open("RechargeUI");
      return false;
    default:
      break;
  }
  constexpr int Use = 1;
  // These cards have no screen to go to; they are used on the spot through the server.
  if (it.Is(TbItemSubType1::经验卡) || it.Is(TbItemSubType1::金币卡)) ServerAPI::ItemOp(Use, it.ID, 0, 0);
  return false;
}

void UITool::GotoGetResource(int pType) {
  // An id without a name in the enum gives an empty text, and the message then shows the number
  // instead.
  const std::string_view known = EnumName(static_cast<Item_ID>(pType));
  const std::string name = known.empty() ? std::to_string(pType) : std::string(known);
  // Just 钻石 can be bought, so a lack of anything else ends with a message.
  if (pType != static_cast<int>(Item_ID::钻石)) return Msg::ShowMsgErr(name + "资源不足");
  TishiSelectUI::Show(name + "资源不足，请前往充值", [] { Screens::Open("RechargeUI"); }, {}, "前往充值", "不了");
}

// Takes the condition's first field as its kind and the second, or 0, as argument, so at least one
// field is needed. Kind 11 with argument 2402 sets the room lists to that map, goes to 竞技场 and
// gives that function's number; kind 78 gives 1000. A result of -1 can mean a refusal, an unknown
// kind or a row that tells -1, such as kind 72, whose screen does open.
int UITool::GetAchieveConditionGoto(std::string_view vCondition) {
  const auto fields = UIToolTaskConditionCur::GetConditionTargets(vCondition);
  const int kind = ToInt(fields[0]), argument = fields.size() > 1 ? ToInt(fields[1]) : 0;
  for (const ConditionLink& link : ConditionLinks()) {
    if (std::ranges::find(link.kinds, kind) == link.kinds.end()) continue;
    // A style of 战阶 isn't played from the room lists, so it leads to the rank scene and the lists'
    // filters are left alone.
    const bool isRank = link.filter == RoomFilter::ByStyle && argument == static_cast<int>(FightStyle::战阶);
    const F function = isRank ? F::战阶 : link.function;
    // Set before the way opens, so that the lists already have their filter when the player
    // arrives.
    if (!isRank) Filter(link.filter, argument);
    if (!GetGotoByFunctionType(function)) return -1;
    return link.told ? link.told : static_cast<int>(function);
  }
  // Kinds 6 to 9 are logged as having no destination; other unlisted kinds end with -1 silently.
  if (kind >= 6 && kind <= 9) Debuger::LogError("未定跳转！");
  return -1;
}
