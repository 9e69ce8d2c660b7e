/*
 * Shows the player's rank, season, record and next reward, and creates a team for one or for
 * several. OnStarted() draws the data, registers for changes and slides the panels in, after which
 * the buttons are bound. Create() doesn't open the ready room: that happens in
 * TeamInfoChangeCallBack(), when the team's data has arrived. BindButtons(), RefreshRewardBtn()
 * and Create() are virtual, and RankModelSelectUI replaces them while it keeps this order.
 */
#include "lobby/rankteam/StepModelSelectUI.h"

#include "core/Debuger.h"
#include "core/MapAction.h"
#include "core/TimeAction.h"
#include "core/UtilTool.h"
#include "data/ActivityRows.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RewardRows.h"
#include "data/Rewards.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/ui/widgets.h"
#include "lobby/rankteam/RankRoomReadyUI.h"
#include "net/ServerAPI.h"
#include "ui/ChangeSprite.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/RuleTishiUI.h"
#include "ui/Screens.h"
#include "ui/Tabs.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

namespace {

const RegisterComponent<RankModelSelectUIMono> view;
const Screens::Is screen("StepModelSelectUI", [](int) { StepModelSelectUI::Show(); });

constexpr int RankSeason = 2, HighestStep = 9;

}  // namespace

// Reads entries of the form "type,games,longest,wins,best,now", parted by semicolons. For type 1,
// "1,10,4,6,3,2" gives 10 games, a longest streak of 4, 6 wins, best step 3 and a present streak
// of 2. Parts that are absent count as 0, and so does everything when no entry has the type; of
// several that have it, the last counts.
RankRecord RankRecord::Of(TeamMatchType type) {
  RankRecord record;
  const std::string text = GameCache::GameUserInfo->roleConfig["rgInfo"].String();
  for (const std::string_view entry : Split(text, ";")) {
    const std::vector<std::string_view> parts = Split(entry, ",");
    const auto part = [&](size_t index) { return index < parts.size() ? ToInt(parts[index]) : 0; };
    if (part(0) == static_cast<int>(type)) record = {part(1), part(2), part(3), part(4), part(5)};
  }
  return record;
}

void StepModelSelectUI::Show(std::function<void()> opencallback) {
  Open("modelselect",
       [opencallback = std::move(opencallback)](StepModelSelectUI& window) { window.opencallback = opencallback; },
       {.once = true});
}

void StepModelSelectUI::OnStarted() {
  constexpr float SlideSeconds = 0.6f;
  ShowStep();
  ShowSeason();
  // Made before RefreshRewardBtn(), which switches it on or off.
  _m_rwEff = EffectRecoveryManager::ShowOn(View->Bottom_Btn->Object(),
                                           EffectRecoveryManager::GetEffectObject("Ui_Order_battle"));
  RefreshRewardBtn();
  GameDelegateMgr::RegConfigChange(*this, [this] { RefreshRewardBtn(); });
  GameDelegateMgr::RegEquipChange(*this, [this] {
    Debuger::LogError("equipChangeCallBack");
    RefreshRewardBtn();
  });
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { TeamInfoChangeCallBack(); });
  panels.Wait({{View->TopLeft, {-177, 0, 0}}, {View->TopCenter, {0, 900, 0}}, {View->BottomRight, {177, 0, 0}}});
  // Until the slide is over the buttons have no handlers.
  panels.In(SlideSeconds, [this] { BindButtons(); });
  if (opencallback) opencallback();
}

void StepModelSelectUI::BindButtons() {
  constexpr int Rules = 104, ByStep = 2, Rewards = 1, LaterRewards = 2;
  // Makes a click handler that keeps the screen's name as a bare pointer, so only string literals
  // or other lasting text may be passed.
  const auto open = [](const char* name, int argument) { return [=] { Screens::Open(name, argument); }; };
  View->BackBtn->BindClick([] { MapAction::EnterMain(LoadingType::退出战斗); });
  View->wenhaoBtn->BindClick([] { RuleTishiUI::Show(Rules); });
  View->FlistBtn->BindClick(open("RankFriendListUI", 0));
  View->MoreFlistBtn->BindClick(open("RankingList", ByStep));
  View->Bottom_Btn->BindClick(open("BattleOrderUI", Rewards));
  View->MaxBottom->BindClick(open("BattleOrderUI", LaterRewards));
  View->SoloBtn->BindClick([this] { Create(TeamMatchType::Solo); });
  View->MoreBtn->BindClick([this] { Create(TeamMatchType::More); });
  View->InfoTabs->Open([this](int tab) { SetInfo(tab == 0 ? TeamMatchType::Solo : TeamMatchType::More); });
}

void StepModelSelectUI::ShowStep() {
  const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
  View->InfoStep->Set(UIService::GetStep(role.step));
  View->InfoStepIcon->Object().SetActive(role.step > 0);
  View->InfoStepIcon->SetSprite(UIService::GetUISprite(UIService::GetStepSpriteName(role.step)));
  View->InfoStepJDTValue->Set(Format("{}/{}", role.stepExp, role.stepUpExp));
  // The casts keep the fraction, so 30 of 120 fills a quarter; where no experience is needed for a
  // next step, the bar is empty and nothing is divided by zero.
  View->InfoStepJDTField->SetFill(
      role.stepUpExp > 0 ? static_cast<float>(role.stepExp) / static_cast<float>(role.stepUpExp) : 0);
}

void StepModelSelectUI::ShowSeason() {
  constexpr int DigitStyle = 1;
  for (const ActivityTime& season : GameCache::actTimes) {
    // The first rank season that is running now is drawn and ends the search. If none is running,
    // the layout's own texts stay.
    if (season.Type != RankSeason || !TimeAction::IsBetweenTime(season.StartTime, season.EndTime)) continue;
    UIService::GetNumberSpriteName2(std::to_string(season.Num), View->Bottom_NowSeason, DigitStyle);
    if (const auto end = TimeAction::Parse(season.EndTime))
      View->Bottom_Time->Set(UtilTool::GetStrDiffDay(TimeAction::GetCurSysTime(), *end));
    return;
  }
}

// The pointers lead into the rows of GameCache::Reward, so use them at once and don't keep them
// across a change of the table.
StepModelSelectUI::Rewards StepModelSelectUI::RefreshData(bool lowest) {
  constexpr int StepRewards = 8;  // of the table
  const std::string taken = GameCache::GameUserInfo->roleConfig["step"].String();
  Rewards rewards;
  if (const RewardTable::Rows* const rows = GameCache::Reward.Find(StepRewards))
    for (const Reward& row : *rows) {
      const int step = ToInt(row.Condition);
      const bool isReached = step <= GameCache::GameUserInfo->roleInfo->step;
      // A reward that was taken drops out; one that is not reached yet can't have been, so only
      // reached ones are checked.
      if (isReached && RoleInfo::Holds(taken, row.ID)) continue;
      // `best` is a reference to one of the two results, so the same comparison serves both. At
      // step 4 with nothing taken and rows for 2, 3, 5 and 6, `next` is 5; `waits` is 2 if the
      // lowest is wanted, otherwise 3. "Last" there means the later row in the table, not the
      // higher step.
      const Reward*& best = isReached ? rewards.waits : rewards.next;
      if (!best || (isReached && !lowest) || step < ToInt(best->Condition)) best = &row;
    }
  return rewards;
}

// One that he has reached and not taken comes first; its button leads to where it is taken.
void StepModelSelectUI::RefreshRewardBtn() {
  const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
  const auto [waits, next] = RefreshData(false);
  const Reward* const shown = waits ? waits : next;
  if (_m_rwEff) _m_rwEff->SetActive(waits != nullptr);
  // Just one of the two buttons is visible: the second when there is nothing left to take or to
  // reach.
  View->Bottom_Btn->SetShow(shown != nullptr);
  View->MaxBottom->SetShow(!shown);
  // Text and badge speak of the step still ahead, even while the button offers a reward that
  // waits. With no step ahead the badge is that of the highest.
  View->Bottom_HeadMsg->Set(next ? Format("达到{}阶可获得", UIService::GetStep(ToInt(next->Condition)))
                                 : "已达最高战阶");
  UITool::DrawHead(View->Bottom_HeadIcon, role);
  ShowHeadStep(next ? ToInt(next->Condition) : HighestStep);
  if (shown) DrawReward(*shown);
}

void StepModelSelectUI::ShowHeadStep(int step) {
  // The sprites run from the highest step down: step 9 takes index 0, step 1 index 8.
  View->Bottom_HeadColor->ChangeSprites(HighestStep - step);
  View->Bottom_HeadStep->SetSprite(UIService::GetUISprite(UIService::GetStepSpriteName(step)));
}

void StepModelSelectUI::DrawReward(const Reward& row) {
  View->Bottom_BtnText->Set(Format("升至{}阶奖励", UIService::GetStep(ToInt(row.Condition))));
  RewardData reward(row.Rewardinfo);
  reward.SetRewardList(Role::Sex());
  const std::vector<RewardStruct>& list = reward.mData;
  // Only the first item of the reward is shown. Without one, the title is set and the icon and
  // number stay as they were.
  if (list.empty()) return;
  const Item* const item = Item::GetItemByID(list[0].ID);
  if (item) View->Bottom_BtnIcon->SetSprite(UIService::GetUISprite(ArtUrl(item->Icon)));
  // Days go before the number: an item for 7 days reads "7天" even if it also has a count, and one
  // with neither gets an empty text.
  View->Bottom_BtnNum->Set(list[0].Day > 0   ? Format("{}天", list[0].Day)
                           : list[0].Num > 0 ? Format("x{}", list[0].Num)
                                             : "");
}

void StepModelSelectUI::SetInfo(TeamMatchType type) {
  const RankRecord record = RankRecord::Of(type);
  // 6 wins in 8 games give 75.00%; without games a fixed text avoids the division by zero.
  View->InfoSL->Set(
      record.games ? Format("{:F2}%", static_cast<float>(record.wins) * 100 / static_cast<float>(record.games)) : "0%");
  View->InfoZGLS->Set(std::to_string(record.longest));
  View->InfoSC->Set(std::to_string(record.wins));
  View->InfoZGDW->Set(UIService::GetStep(record.best));
}

void StepModelSelectUI::Create(TeamMatchType type) {
  ServerAPI::TeamOPCreatTeam(static_cast<int>(type), static_cast<int>(FightStyle::战阶),
                             [](const Reply& reply) { UITool::JoinTeamFaild(reply); });
}

void StepModelSelectUI::TeamInfoChangeCallBack() {
  const TeamInfo& team = *GameCache::TeamInfos;
  // Team changes go on arriving while the ready room is open, so its Instance is checked to keep a
  // second one from being opened.
  if (team.Tid > 0 && team.teammode == static_cast<int>(FightStyle::战阶) && !RankRoomReadyUI::Instance)
    RankRoomReadyUI::Show();
}
