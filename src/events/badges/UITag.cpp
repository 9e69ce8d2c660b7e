#include "events/badges/UITag.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "engine/ui/widgets.h"
#include "events/badges/TagRules.h"

static const RegisterComponent<UITag> registered;

namespace {

using G = GameDelegateMgr;
using T = TagEnum;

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
    {T::活动通用, TagRules::Event,
     On<&G::ActivityChange, &G::CommonActivityChange, &G::ActivityTimeChange, &G::ConfigChange, &G::RoleInfoChange>},
    {T::每日任务, TagRules::DayTask, On<&G::DayConfigChange, &G::DayTaskChange>},
    {T::七天登录, TagRules::SevenDays, On<&G::ConfigChange>},
    {T::签到, TagRules::SignIn, On<&G::ConfigChange>},
    {T::成就, TagRules::Achievements, On<&G::AchieveChange, &G::ConfigChange>},
    {T::邮件, TagRules::Mail, On<&G::MailChange>},
    {T::好友, TagRules::Friends, On<&G::FriendMsgChange>},
    {T::私聊, TagRules::PrivateTalk, On<&G::ChatChange>},
    {T::战队审批, TagRules::GuildApplicants, On<&G::GuildInfoChange>},
    {T::冲级赛, TagRules::LevelRace, On<&G::ConfigChange, &G::RoleInfoChange>},
    {T::冲阶赛, TagRules::StepRace, On<&G::ConfigChange, &G::RoleInfoChange>},
    {T::嘉年华活动, TagRules::CarnivalDay, On<&G::ActivityChange>},
    {T::首充活动, TagRules::FirstCharge, On<&G::ActivityChange, &G::ConfigChange, &G::CurrencyChange>},
    {T::徽章, TagRules::SeasonBadge, On<&G::TrinketChange, &G::CurrencyChange>},
    {T::阵营赛, TagRules::Camp, On<&G::CommonActivityChange>},
    {T::阵营赛胜点奖励, TagRules::CampPoints, On<&G::CommonActivityChange>},
    {T::阵营赛排行奖励, TagRules::CampRank, On<&G::CommonActivityChange>},
    {T::阵营赛结算奖励, TagRules::CampFinal, On<&G::CommonActivityChange>},
    {T::等级地图, TagRules::LevelMap, On<&G::LevelTaskChange, &G::RoleInfoChange>},
    {T::等级地图_等级, TagRules::LevelMap, On<&G::LevelTaskChange, &G::RoleInfoChange>},
    {T::年夜饭活动, TagRules::NewYearDinner, On<&G::NewYearActChange, &G::CommonActivityChange>,
     TagRules::AskNewYearDinner},
    {T::首充团购, TagRules::NewYearGroup, On<&G::NewYearActChange, &G::CommonActivityChange>,
     TagRules::AskNewYearGroup},
    {T::消费返利, TagRules::NewYearRebate, On<&G::CommonActivityChange>},
    {T::冲级冲阶赛, TagRules::Races, On<&G::ConfigChange, &G::RoleInfoChange>},
    {T::新年活动, TagRules::NewYear, On<&G::NewYearActChange, &G::CommonActivityChange>, TagRules::AskNewYear},
    {T::通行证, TagRules::StepGifts, On<&G::ConfigChange, &G::RoleInfoChange>},
};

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
  const bool same = rule == tagEnum;
  tagEnum = rule;
  parameter1 = first;
  parameter2 = second;
  if (!tagImg) return;  // it has yet to start
  same ? Refresh() : Follow();
}

void UITag::Follow() {
  following.Close();
  if (tagImg) tagImg->SetEnabled(false);
  const Rule* const rule = RuleOf(tagEnum);
  if (!rule) return;
  rule->follow(following, [this] { Refresh(); });
  if (rule->ask) rule->ask();
  Refresh();
}

void UITag::Refresh() {
  const Rule* const rule = RuleOf(tagEnum);
  if (tagImg && rule && GameCache::GameUserInfo) tagImg->SetEnabled(rule->isLit(parameter1, parameter2));
}

bool UITag::IsLit() const { return tagImg && tagImg->Enabled(); }
