/*
 * Switches a dot's image on or off by asking one rule, and asks again whenever one of the rule's
 * topics is announced. A table joins each tag to its question, its topics and, for a few, a
 * request to the server. Follow swaps the subscriptions when the tag changes, Refresh only puts
 * the question anew, and Watch picks between the two. No rule is followed before OnStarted has
 * looked up the image.
 */
#include "events/badges/UITag.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<UITag> registered;

namespace {

using G = GameDelegateMgr;
using T = TagEnum;

// Makes a separate function for each list of topics, so that a plain function pointer in the table
// can hold it. Whatever a topic passes along is dropped, since refresh takes nothing.
template <auto... Topics>
void On(const Scope& scope, const std::function<void()>& refresh) {
  (Topics->Add(scope, [refresh](const auto&...) { refresh(); }), ...);
}

struct Rule {
  TagEnum tag;
  bool (*isLit)(int first, int second);
  void (*follow)(const Scope& scope, const std::function<void()>& refresh);
  void (*ask)() = nullptr;  // what it needs from the server first
};
constexpr Rule Rules[] = {
    {T::活动通用, UITag::ActivityChangeCallBack,
     On<&G::ActivityChange, &G::CommonActivityChange, &G::ActivityTimeChange, &G::ConfigChange, &G::RoleInfoChange>},
    {T::每日任务, UITag::DayTask, On<&G::DayConfigChange, &G::DayTaskChange>},
    {T::七天登录, UITag::SignWeek, On<&G::ConfigChange>},
    {T::签到, UITag::ActSign, On<&G::ConfigChange>},
    {T::成就, UITag::AchieveChangeCallBack, On<&G::AchieveChange, &G::ConfigChange>},
    {T::邮件, UITag::MailChangeCallBack, On<&G::MailChange>},
    {T::好友, UITag::FriendMsgChangeCallBack, On<&G::FriendMsgChange>},
    {T::私聊, UITag::PrivateTalk, On<&G::ChatChange>},
    {T::战队审批, UITag::GuildInfoChangeCallBack, On<&G::GuildInfoChange>},
    {T::冲级赛, UITag::GradeChangeCallBack, On<&G::ConfigChange, &G::RoleInfoChange>},
    {T::冲阶赛, UITag::StepChangeCallBack, On<&G::ConfigChange, &G::RoleInfoChange>},
    {T::嘉年华活动, UITag::JNHHDChangeCallBack, On<&G::ActivityChange>},
    {T::首充活动, UITag::ChargeFirstCallBack, On<&G::ActivityChange, &G::ConfigChange, &G::CurrencyChange>},
    {T::徽章, UITag::TrinketChangeCallBack, On<&G::TrinketChange, &G::CurrencyChange>},
    {T::阵营赛, UITag::CampMatchChangeCallBack, On<&G::CommonActivityChange>},
    {T::阵营赛胜点奖励, UITag::CampMatchWinPoingRewardChangeCallBack, On<&G::CommonActivityChange>},
    {T::阵营赛排行奖励, UITag::CampMatchRankRewardChangeCallBack, On<&G::CommonActivityChange>},
    {T::阵营赛结算奖励, UITag::CampMatchFinalRewardChangeCallBack, On<&G::CommonActivityChange>},
    {T::等级地图, UITag::LevelTaskChangeCallBack, On<&G::LevelTaskChange, &G::RoleInfoChange>},
    {T::等级地图_等级, UITag::LevelTaskChangeCallBack, On<&G::LevelTaskChange, &G::RoleInfoChange>},
    {T::年夜饭活动, UITag::NYearNYFChangeCallBack, On<&G::NewYearActChange, &G::CommonActivityChange>,
     UITag::AskNewYearDinner},
    {T::首充团购, UITag::NYearDTGChangeCallBack, On<&G::NewYearActChange, &G::CommonActivityChange>,
     UITag::AskNewYearGroup},
    {T::消费返利, UITag::NYearYSQChangeCallBack, On<&G::CommonActivityChange>},
    {T::冲级冲阶赛, UITag::Races, On<&G::ConfigChange, &G::RoleInfoChange>},
    {T::新年活动, UITag::NewYear, On<&G::NewYearActChange, &G::CommonActivityChange>, UITag::AskNewYear},
    {T::通行证, UITag::StepGifts, On<&G::ConfigChange, &G::RoleInfoChange>},
};

// Null for a tag without a row, such as NONE; callers must check.
const Rule* RuleOf(TagEnum tag) {
  const auto found = std::ranges::find(Rules, tag, &Rule::tag);
  return found == std::end(Rules) ? nullptr : found;
}

}  // namespace

void UITag::OnStarted() {
  tagImg = Get<Image>();
  Follow();
}

void UITag::Watch(TagEnum rule, int first, int second) {
  // Has to be compared before tagEnum is overwritten. Going from (成就, 1) to (成就, 2) keeps the
  // subscriptions, because Refresh reads both numbers afresh; another tag has topics of its own
  // and needs Follow.
  const bool same = rule == tagEnum;
  tagEnum = rule;
  parameter1 = first;
  parameter2 = second;
  if (!tagImg) return;  // it has yet to start
  same ? Refresh() : Follow();
}

void UITag::Follow() {
  // The old rule's topics go first, or they would go on refreshing a dot that now follows another
  // rule.
  following.Close();
  // Dark until the new rule has answered, so that a tag without a row can't keep the light of the
  // rule before it.
  if (tagImg) tagImg->SetEnabled(false);
  const Rule* const rule = RuleOf(tagEnum);
  if (!rule) return;
  rule->follow(following, [this] { Refresh(); });
  if (rule->ask) rule->ask();
  Refresh();
}

void UITag::Refresh() {
  const Rule* const rule = RuleOf(tagEnum);
  // Without the player's data no rule is asked and the dot stays as it was, which after Follow
  // means dark.
  if (tagImg && rule && GameCache::GameUserInfo) tagImg->SetEnabled(rule->isLit(parameter1, parameter2));
}

bool UITag::IsLit() const { return tagImg && tagImg->Enabled(); }
