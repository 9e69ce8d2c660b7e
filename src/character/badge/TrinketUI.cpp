/*
 * Drives the badge window from badge, a snapshot of the levels, rewards and tasks. OnStarted ties
 * the lists to their fillers, takes the snapshot and then opens the menus, whose callbacks read
 * it. A claim goes to the server and doesn't touch the snapshot; currency or badge news takes a
 * new one and redraws the chosen page. A pressed or preselected reward is passed to
 * RefresRewardShow, which picks model, picture or voice for it.
 */
#include "character/badge/TrinketUI.h"

#include "character/badge/TrinketOpenUI.h"
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "core/UtilTool.h"
#include "data/EventTimes.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "economy/GetItemUI.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "figures/TryOn.h"
#include "net/ServerAPI.h"
#include "net/ZOBRSDKManager.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/AudioManager.h"
#include "ui/ClaimButton.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/RuleTishiUI.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/Tabs.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<TrinketRewardMono> reward;
const RegisterComponent<TrinketUIRewardItemMono> level;
const RegisterComponent<TrinkUITaskItemMono> task;
const RegisterComponent<TrinketUIMono> view;
const Screens::Is screen("TrinketUI", [](int) { TrinketUI::Show(); });

constexpr int Rules = 128;
enum Page { Rewards, Tasks };
enum ProgressOf { Week = 5, Season = 6 };

}  // namespace

void TrinketUI::Show() { Open("trinketui", {}, {.once = true}); }

void TrinketUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  View->mWenhaoBtn->BindClick([] { RuleTishiUI::Show(Rules); });
  View->mBuyBtn->BindClick([] {
    Debuger::Log("点击购买月卡");
    ZOBRSDKManager::Instance->Recharge(std::string(EnumUtil::MonthcardItemId));
  });
  View->mGetBtn->BindClick([this] { OnClickGetBtn(); });
  View->LeftBtn->BindClick([this] { MoveLevels(true); });
  View->RightBtn->BindClick([this] { MoveLevels(false); });
  View->mRewardListContent->SetOnInitializeItem(
      [this](const auto& node, int index) { onInitializeItemReward(node, index); });
  View->mTaskListContent->SetOnInitializeItem([this](const auto& node, int index) { RefreshTask(node, index); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { TrinketChangeCallBack(); });
  GameDelegateMgr::RegTrinketChange(*this, [this] { TrinketChangeCallBack(); });

  if (const ActivityTime* const season = RunningEvent(ActivityTimeType::战阶赛)) {
    View->Bottom_NowSeason->Set(Format("第{}赛季", season->Num));
    if (const auto end = TimeAction::Parse(season->EndTime))
      View->Bottom_Time->Set(UtilTool::GetStrDiffDay(TimeAction::GetCurSysTime(), *end));
  }
  // Needed before the menus open, since their callbacks fill the pages from it. The task menu is
  // set up first because the main one's callback can choose a tab in it.
  badge = BadgeState::Now();
  View->mTaskMenus->Open([this](int) { ShowTasks(); });
  View->mMenus->Open([this](int page) { page == Rewards ? OnClickRewardMenu() : OnClickTaskMenu(); });
}

void TrinketUI::TrinketChangeCallBack() {
  badge = BadgeState::Now();
  View->mMenus->Chosen() == Tasks ? OnClickTaskMenu() : OnClickRewardMenu();
}

// Levels

void TrinketUI::OnClickRewardMenu() {
  View->mLevelText->Set(std::to_string(badge.level));
  View->mExpText->Set(Format("{}/{}", badge.exp, badge.nextExp));
  // Experience beyond the need would overfill the bar: 150 of 100 is drawn as 1.
  View->mFilledImage->SetFill(std::min(1.0f, static_cast<float>(badge.exp) / static_cast<float>(badge.nextExp)));
  View->mBuyBtn->SetShow(!badge.hasCard);
  View->mRewardListContent->Init(static_cast<int>(badge.levels.size()));
  // Scrolls to the level of the next reward to claim, or to the present level if there is none. A
  // grade missing from the list leaves the scroll alone.
  const auto next = badge.Next();
  const int grade = next ? next->row->grade : badge.level;
  const auto place = std::ranges::find(badge.levels, grade, &TrinketLv::grade);
  if (place != badge.levels.end()) View->mRewardListContent->ScrollTo(static_cast<int>(place - badge.levels.begin()));
}

// By one level, to where the next one begins.
void TrinketUI::MoveLevels(bool left) {
  const UIWarpContent& list = *View->mRewardListContent;
  Rect& levels = *list.scroll->content;
  const Vec2 place = levels.AnchoredPosition();
  // Positions run from 0 into the negative, and trunc rounds towards 0. With cells 200 wide and
  // the list at -450, whole is -400: left goes to -600, right to -400. From exactly -400, right
  // goes to -200.
  const float step = list.cell.x, whole = std::trunc(place.x / step) * step;
  const float to = left ? whole - step : place.x < whole ? whole : whole + step;
  // The furthest place to the left: 800 of view and 3000 of levels give -2200. If all levels fit,
  // it's 0 and the list can't move.
  const float last = std::min(0.0f, list.scroll->viewport->Size().x - levels.Size().x);
  Tween::MoveAnchored(levels.Object(), {std::clamp(to, last, 0.0f), place.y}, 0.1f);
}

void TrinketUI::onInitializeItemReward(const Ref<SceneObject>& node, int index) {
  const TrinketLv& row = *badge.levels[static_cast<size_t>(index)];
  TrinketUIRewardItemMono& cell = *node->Get<TrinketUIRewardItemMono>();
  cell.mLevelNumberText->Set(std::to_string(row.grade));
  cell.mReached->SetActive(row.grade <= badge.level);
  FillReward(*cell.mFree, row, true);
  FillReward(*cell.mMonthCard, row, false);
  // The level that he pressed last is looked at, else the first one.
  if (_m_curClickRewardLv ? row.grade != _m_curClickRewardLv : index != 0) return;
  // Without the premium badge the free reward is looked at, or the premium one where the level has
  // no free one. With the badge it's the premium one.
  const bool free = !badge.hasCard && !badge.Rewards(row, true).empty();
  if (const auto& rewards = badge.Rewards(row, free); !rewards.empty()) RefresRewardShow(rewards.front());
}

void TrinketUI::FillReward(TrinketRewardMono& cell, const TrinketLv& row, bool free) {
  const auto& rewards = badge.Rewards(row, free);
  const bool has = badge.Has(row, free), can = badge.CanClaim(row, free);
  // A level with no reward on this side shows neither the claimed nor the unclaimed mark.
  cell.HasGet->SetActive(!rewards.empty() && has);
  cell.CanGet->SetActive(can);
  cell.NotGet->SetActive(!rewards.empty() && !has && !can);
  FillRewards(cell.mItems, rewards);
  // Bound after the filling, which supplies the items. The click keeps a reference to the level's
  // row, so that row must outlive it.
  for (const Ref<ShowItemBaseMono>& item : cell.mItems->AllBelow<ShowItemBaseMono>())
    item->BindClick([this, &row, free] { Press(row, free); });
}

void TrinketUI::Press(const TrinketLv& row, bool free) {
  const auto& rewards = badge.Rewards(row, free);
  // Remembered so that a redraw, such as the one after a claim, looks at the same level again.
  _m_curClickRewardLv = row.grade;
  if (badge.CanClaim(row, free))
    ActivityGetReward(row.id, free);
  else if (!free && !badge.hasCard) {
    Msg::ShowMsgErr("该奖励为高级徽章奖励，请先购买！");
    Debuger::Log("没有月卡 :{}", int{badge.hasCard});
  } else
    Debuger::Log("未达到领取条件:{}", badge.Has(row, free) ? "已领取" : "等级");
  // front() needs at least one reward; the clicks come from items filled from this level's
  // rewards.
  RefresRewardShow(rewards.front());
}

void TrinketUI::OnClickGetBtn() {
  const auto next = badge.Next();
  if (!next) return Msg::ShowMsgErr("当前无可领取奖励！");
  ActivityGetReward(next->row->id, next->free);
}

// What was claimed is pushed.
void TrinketUI::ActivityGetReward(int id, bool free) {
  constexpr int ClaimBadge = 5;
  ServerAPI::ActivityOPTrinket(ClaimBadge, id, free, {*this, [this](const Reply&) { Run(OfferMore()); }});
}

// Once he has seen what he got.
Routine TrinketUI::OfferMore() {
  constexpr double ToCome = 0.3;
  // The window with the winnings needs a moment to appear. Without the pause, the wait below could
  // end before it had opened.
  co_await Seconds(ToCome);
  co_await Until([] { return !GetItemUI::Instance && AssetBundleLoaderMgr::Instance->Idle(); });
  TrinketOpenUI::Show();
}

// What it is: worn, played, heard, or just shown

void TrinketUI::RefresRewardShow(const RewardShowData& shown) {
  const Item* const item = Item::GetItemByID(shown.ItemId);
  if (!item) return Debuger::Log("物品表不存在物品ID{}", shown.ItemId);
  Debuger::Log(" 显示奖励物品 {}", item->ID);
  View->mItemName->Set(item->Name);
  View->mItemDec->Set(item->Desc);
  // Exactly one of model, picture and voice button is shown; a voice is sorted out first.
  const bool isVoice = item->Is(TbItemSubType1::战斗语音);
  const bool onModel = !isVoice && (ItemFacts::IsEquipment(item->ID) || item->Is(TbItemSubType1::交互动作));
  View->mModel->Object().SetActive(onModel);
  View->mItemImage->Object().SetActive(!onModel && !isVoice);
  View->mVoicePlay->SetShow(isVoice);
  if (onModel) {
    View->mModel->Show();
    View->mModel->ChangeAnimation(item->ID);
    if (item->Is(TbItemSubType1::交互动作)) Debuger::Log(item->JHNameEffs.size() > 1 ? "多人交互" : "单人交互");
  } else if (isVoice) {
    View->mVoicePlay->BindClick([this, sound = item->FuncParam] { RefreshVoice(sound); });
    RefreshVoice(item->FuncParam);
  } else {
    View->mItemImage->SetSprite(ItemFacts::Icon(item->ID));
  }
}

void TrinketUI::RefreshVoice(int sound) {
  LiveForEver::Instance->AudioSource->Stop();
  // The length arrives by callback, by which time the window may be closed, hence the test of the
  // Ref. An earlier routine is stopped first, or two would colour the same button.
  AudioManager::PlayAudio(sound, {}, [window = Ref(this)](float seconds) {
    if (!window) return;
    window->heard.Stop();
    window->heard = window->Run(window->WaitPlayOver(seconds));
  });
}

// Its button changes its colour as long as it can be heard.
Routine TrinketUI::WaitPlayOver(float time) {
  constexpr Colour Silent = Colour::Bytes(214, 92, 150, 255);
  constexpr float InASecond = 0.3f;
  Colour colour = Silent;
  for (const double end = Time::Now() + static_cast<double>(time); Time::Now() < end;) {
    // Each channel climbs by 0.3 a second and falls back to 0 on reaching 1. Red starts at
    // 214/255, about 0.84, and gets there after roughly half a second; the others follow later, so
    // the hue keeps shifting.
    for (float* const channel : {&colour.r, &colour.g, &colour.b}) {
      *channel += InASecond * Time::Delta();
      if (*channel >= 1) *channel = 0;
    }
    View->mVoicePlay->SetImageColor(colour);
    co_await NextFrame();
  }
  View->mVoicePlay->SetImageColor(Silent);
}

// Tasks

// Begins with those of the week, also when there is news of them.
void TrinketUI::OnClickTaskMenu() {
  View->mTaskMenus->Choose(0);
  const auto season = badge.Tasks(false);
  // front() below needs a task; without one the icon stays as it was.
  if (season.empty()) return;
  View->mIcon->SetSprite(ItemFacts::Icon(BadgeState::RewardOf(*season.front()).ItemId));
  View->mIcon->Object().SetActive(true);
}

void TrinketUI::ShowTasks() {
  // Set before Init, because RefreshTask looks up its row here by index.
  tasks = badge.Tasks(View->mTaskMenus->Chosen() == 0);
  View->mTaskListContent->Init(static_cast<int>(tasks.size()));
  View->mTaskListContent->ScrollTo(0);
}

void TrinketUI::RefreshTask(const Ref<SceneObject>& node, int index) {
  const TrinketTask& row = *tasks[static_cast<size_t>(index)];
  TrinkUITaskItemMono& cell = *node->Get<TrinkUITaskItemMono>();
  const bool weekly = View->mTaskMenus->Chosen() == 0;
  const int now = UITool::GetConditionCurNum(row.param, weekly ? Week : Season);
  // At least 1, so that the division below doesn't meet zero. 7 of 5 is written as 7/5 but fills
  // the bar to 1.
  const int aim = std::max(1, UITool::GetConditionTargetNum(row.param));
  cell.mTaskDec->Set(row.dec);
  cell.mTaskNum->Set(Format("{}/{}", now, aim));
  cell.mTaskFill->SetFill(std::min(1.0f, static_cast<float>(now) / static_cast<float>(aim)));
  cell.mRewardIcon->Refresh(BadgeState::RewardOf(row));
  // param is copied into the click, which then doesn't depend on row.
  cell.mState->Show(BadgeState::IsDone(row) ? ClaimState::Claimed : ClaimState::Going, {},
                    [param = row.param] { UITool::GetAchieveConditionGoto(param); });
}
