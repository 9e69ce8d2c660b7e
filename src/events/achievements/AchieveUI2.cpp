/*
 * Runs the achievements window, the level panel on its overview and the window with the rewards of
 * the levels. The table of achievements is grouped into types and subtypes, which become tabs; a
 * pressed tab goes through ShowList, which stores the choice and sets up the state tabs, and
 * AchieveChangeCallBack then filters, sorts and fills the list. Claims go to the server, and
 * nothing is marked as collected here: the windows read the cached role data again when
 * achievements change. Rows and tabs keep pointers into the cached table and into types, so both
 * have to stay in place while the window is open.
 */
#include "events/achievements/AchieveUI2.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "events/badges/UITag.h"
#include "net/ServerAPI.h"
#include "ui/ClaimButton.h"
#include "ui/MenuViews.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/Tabs.h"
#include "ui/UIService.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<AchieveItemMono> row;
const RegisterComponent<AchieveUI2Mono> view;
const RegisterComponent<AchieveUI2SubMyAchieveMono> levelView;
const RegisterComponent<AchieveUI2SubMyAchieve> level;
const RegisterComponent<AchieveLevelItemMono> levelRow;
const RegisterComponent<AchieveLevelRewardListUIMono> levels;
const Screens::Is screen("AchieveUI2", [](int) { AchieveUI2::Show(); });

constexpr int ClaimOne = 13, ClaimLevel = 14;  // operations of the reward command
constexpr int AchievementLevels = 2;           // rows of this type in the table of experience

int Now(const AchieveBase& data) { return UITool::GetAchieveConditionCurNum(data); }
int Aim(const AchieveBase& data) { return UITool::GetAchieveConditionTargetNum(data); }
// The share reached, for the bar and for sorting: 3 of 20 gives 0.15. An aim of 0 is taken as 1 to
// avoid dividing by zero, and the result isn't capped, so 30 of 20 gives 1.5.
float Part(const AchieveBase& data) {
  return static_cast<float>(Now(data)) / static_cast<float>(std::max(1, Aim(data)));
}

// The pointers lead into GameCache::LvExp and the rows come in table order, so a caller that needs
// them by grade has to sort.
std::vector<const LvExp*> Levels() {
  std::vector<const LvExp*> rows;
  for (const LvExp& row : GameCache::LvExp)
    if (row.Type == AchievementLevels) rows.push_back(&row);
  return rows;
}

std::vector<RewardShowData> Rewards(const LvExp& row) {
  const SexRewards rewards = ReadRewards({"Reward", row.Reward}, {.lenient = true});
  return Role::Sex() == 1 ? rewards.man : rewards.woman;
}

std::string State(const char* key) { return GameCache::GameUserInfo->roleAchive[key].String(); }

// "军备锤X1海风帽X永久/20成就点数". Money comes with it unsaid.
std::string RewardText(const AchieveBase& data) {
  std::string text;
  const auto add = [&text](int id, int num, int days) {
    const Item* const item = Item::GetItemByID(id);
    // Without this test an id missing from the item table would be dereferenced below.
    if (!item || item->Type == static_cast<int>(TbItemType::货币)) return;
    // Equipment shows its term, other things their number: 7 days give "7天", while 0 or the -1
    // passed for a title gives "永久".
    const std::string term = days < 1 ? "永久" : Format("{}天", days);
    text += Format("{}X{}", item->Name, UITool::GetItemIsEquip(*item) ? term : std::to_string(num));
  };
  for (const RewardShowData& reward : data.GetReward()) add(reward.ItemId, reward.ItemNum, reward.ItemTime);
  if (data.GetTitle()) add(data.GetTitle(), 1, -1);
  // The slash needs something before it: with no item named, 20 points read just "20成就点数".
  return Format("{}{}{}成就点数", text, text.empty() ? "" : "/", data.Achievement);
}

}  // namespace

void AchieveItemMono::Fill(const AchieveBase& data) {
  const auto [now, aim, description] = UITool::GetAchieveConditionTargetDecs(data);
  mAchieveName->Set(data.Name);
  mAchieveDes->Set(description);
  mAchieveCurNum->Set(Format("{}/{}", now, aim));
  mAchieveFillImage->SetFill(Part(data));
  RewardName->Set(RewardText(data));
  mIcon->SetSprite(UIService::GetUISprite(ArtUrl(data.Icon)));
  // Collected is tested first, because a collected achievement usually still meets its aim and
  // would otherwise be offered again.
  const ClaimState state = UITool::GetAchieveIsHasGet(data) ? ClaimState::Claimed
                           : Now(data) >= Aim(data)         ? ClaimState::Ready
                                                            : ClaimState::Going;
  mClaim->Show(
      state,
      [id = data.ID, description](OnReply then) {
        // The id and description are copies, since the row may show another achievement by the
        // time the reply comes. The button gets the reply through then, whether it succeeded or
        // not.
        ServerAPI::RewardOP(ClaimOne, id, {*LiveForEver::Instance, [=](const Reply& reply) {
                                             Debuger::Log("点击领取:{}:{} {}", id, description,
                                                          static_cast<bool>(reply));
                                             then(reply);
                                           }});
      },
      [condition = data.Condition] { UITool::GetAchieveConditionGoto(condition); });
}

void AchieveUI2::Sort(std::vector<const AchieveBase*>& list) {
  std::ranges::sort(list, {}, [](const AchieveBase* data) {
    const bool isComplete = Now(*data) >= Aim(*data);
    // Compared from left to right, false before true: uncollected, then complete, then the lower
    // level, then the greater share, hence the minus. Level outweighs progress: level 1 at 10%
    // stands before level 2 at 90%. The ID settles ties, so equal rows don't change places between
    // two refreshes.
    return std::tuple(UITool::GetAchieveIsHasGet(*data), !isComplete, data->Level, isComplete ? 0 : -Part(*data),
                      data->ID);
  });
}

void AchieveUI2::Show() { Open("achieveui2", {}, {.once = true}); }

void AchieveUI2::OnStarted() {
  OpenAnimation([] {});
  Slides(View->LeftBgTrf->Object(), {-250, 0}, 0.4f, InBack, OutBack);
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->mAchieveList->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    // The index counts in shown, so the list must be given its length again whenever shown is
    // rebuilt, as AchieveChangeCallBack does.
    item->Get<AchieveItemMono>()->Fill(*shown[static_cast<size_t>(index)]);
  });
  GameDelegateMgr::RegAchieveChange(*this, [this] { AchieveChangeCallBack(); });
  View->mTabBtn->GetBelow<CommonMenuMono>()->mMenuBtn->BindClick([this] { OnClickMyAchieve(); });
  // The types have to be complete before the first tab is made: the tabs keep references to the
  // elements, and a later insertion could move them.
  ReadTypes();
  for (const AcheiveTypeData& data : types) CreateMenu(data);
  OnClickMyAchieve();
}

// In the order in which the table first names them.
void AchieveUI2::ReadTypes() {
  for (const AchieveBase& row : GameCache::AchieveBaseDatas) {
    // Rows with type and subtype (1,1), (2,1), (1,2), (1,1) give type 1 with subtypes 1 and 2, and
    // type 2 with subtype 1. The names are those of the first row of each.
    auto known = std::ranges::find(types, row.Type, &AcheiveTypeData::mType);
    if (known == types.end()) known = types.insert(types.end(), {row.Type, std::string(Trim(row.TypeName)), {}});
    if (std::ranges::find(known->mSubTypeList, row.SubType, &AcheiveSubTypeData::mType) == known->mSubTypeList.end())
      known->mSubTypeList.push_back({row.SubType, row.SubName});
  }
}

// The tabs

void AchieveUI2::CreateMenu(const AcheiveTypeData& data) {
  const Ref<SceneObject> tab = SceneObject::Copy(*View->mTabBtn, View->mTabBtn->Parent());
  const CommonMenuMono& menu = *tab->GetBelow<CommonMenuMono>();
  menu.mMenuText->Set(data.mTypeName);
  tab->GetBelow<UITag>()->Watch(TagEnum::成就, data.mType);
  // The tab itself is copied into the handler but data is held by reference, so it must be an
  // element of types and not a temporary.
  menu.mMenuBtn->BindClick([this, tab, &data] { OnClickAchieveTypeMenu(tab, data); });
}

static void Mark(const Ref<SceneObject>& tab, bool isChosen) {
  // At the first choice there is no earlier tab to unmark.
  if (!tab) return;
  const CommonMenuMono& menu = *tab->GetBelow<CommonMenuMono>();
  menu.mMenuImage->Object().SetActive(!isChosen);
  menu.mMenuSelImage->Object().SetActive(isChosen);
}

void AchieveUI2::Select(const Ref<SceneObject>& tab) {
  // Has to come before LastMenuTypeUI changes, because Unfold sets the height of the tab that was
  // chosen until now.
  Unfold(0);
  // Unmark first, then mark: a press on the tab already chosen must leave it marked.
  Mark(LastMenuTypeUI, false);
  Mark(tab, true);
  LastMenuTypeUI = tab;
}

// The chosen tab is as high as what stands below it needs.
void AchieveUI2::Unfold(size_t subTypes) {
  constexpr float Folded = 66, SubType = 58;
  isUnfolded = subTypes > 0;
  // The buttons are shared by the types. If five exist and this type needs three, the last two are
  // hidden.
  for (size_t i = subTypes; i < mSubMenuList.size(); ++i) mSubMenuList[i]->SetActive(false);
  // Three subtypes make 66 + 3 * 58 = 240; none gives the folded height of 66.
  if (LastMenuTypeUI) LastMenuTypeUI->GetRect()->SetHeight(Folded + SubType * static_cast<float>(subTypes));
}

void AchieveUI2::OnClickMyAchieve() {
  // Another press on the overview keeps the list as it is. When the window starts no tab is chosen
  // yet, so the call from OnStarted gets through.
  if (LastMenuTypeUI == View->mTabBtn) return;
  Select(View->mTabBtn);
  ShowList(-1, -1);
}

// A second press folds it.
void AchieveUI2::OnClickAchieveTypeMenu(const Ref<SceneObject>& tab, const AcheiveTypeData& data) {
  // Must be read before Select, which folds the tab and thereby clears isUnfolded. A further press
  // finds it folded and unfolds it again.
  const bool folds = tab == LastMenuTypeUI && isUnfolded;
  Select(tab);
  // Folded or not, the page starts with the whole type. This also sets the member type, which
  // CreateSubMenu needs for the badges.
  ShowList(data.mType, -1);
  if (folds) return;
  for (size_t i = 0; i < data.mSubTypeList.size(); ++i) CreateSubMenu(data.mSubTypeList[i], static_cast<int>(i));
  Unfold(data.mSubTypeList.size());
}

void AchieveUI2::CreateSubMenu(const AcheiveSubTypeData& data, int place) {
  // Measured from the top of the type's tab: place 0 stands at -98, place 2 at -98 - 2 * 58 =
  // -214. The step equals the height that Unfold adds for a subtype.
  constexpr float First = -98, Next = -58;
  const auto index = static_cast<size_t>(place);
  // Buttons are made when first needed and kept. Places must come in order from 0, or the index
  // below would lie past the end.
  if (index == mSubMenuList.size()) mSubMenuList.push_back(SceneObject::Copy(*View->mTabSubBtn, LastMenuTypeUI));
  const Ref<SceneObject> tab = mSubMenuList[index];
  // A button used before may still hang below the tab of another type.
  tab->SetParent(LastMenuTypeUI, Keep::Local);
  tab->GetRect()->SetAnchors({0, 1}, {0, 1});
  tab->GetRect()->SetAnchoredPosition({79, First + Next * static_cast<float>(place)});
  tab->SetActive(true);
  // It may also still be marked from its earlier use.
  Mark(tab, false);
  const CommonMenuMono& menu = *tab->Get<CommonMenuMono>();
  menu.mMenuText->Set(data.mTypeName);
  tab->GetBelow<UITag>()->Watch(TagEnum::成就, type, data.mType);
  menu.mMenuBtn->BindClick([this, tab, chosen = data.mType] { OnClickAchieveSubTypeMenu(tab, chosen); });
}

void AchieveUI2::OnClickAchieveSubTypeMenu(const Ref<SceneObject>& tab, int chosen) {
  // Unmarked before the new one is marked, so that pressing the chosen subtype again leaves it
  // marked.
  Mark(LastMenuSubTypeUI, false);
  Mark(tab, true);
  LastMenuSubTypeUI = tab;
  ShowList(type, chosen);
}

// The list

// The overview begins with what is to be done, unless something waits to be collected.
void AchieveUI2::ShowList(int ofType, int ofSubType) {
  constexpr float Levels = 104;
  type = ofType, subType = ofSubType;
  const bool isOverview = type == -1;
  View->AchieveUI2SubMyAchieve->SetActive(isOverview);
  // The overview gives up 104 at the top of the list to the level panel; a page of a type uses the
  // full height.
  View->AchieveUI2SubAchieveList->SetOffsetMax({0, isOverview ? -Levels : 0});
  // "已完成" stands at index 1 in both sets, which AchieveChangeCallBack relies on. Index 0 means
  // something else in each.
  View->mStates->SetCaptions(isOverview ? std::vector<std::string>{"未完成", "已完成"}
                                        : std::vector<std::string>{"全部", "已完成", "未完成"});
  // Looks through the whole table, whatever the type, but the answer counts just for the overview,
  // which then opens on "已完成".
  const bool waits = std::ranges::any_of(GameCache::AchieveBaseDatas, [](const AchieveBase& row) {
    return Now(row) >= Aim(row) && !UITool::GetAchieveIsHasGet(row);
  });
  View->mStates->Open([this](int) { AchieveChangeCallBack(); }, isOverview && waits ? 1 : 0);
}

void AchieveUI2::AchieveChangeCallBack() {
  enum { All, Complete, Incomplete };
  constexpr size_t Most = 10;  // to do, on the overview
  const bool isOverview = type == -1;
  // Brings both sets of captions to one meaning: on the overview index 0 becomes Incomplete, on a
  // page 0, 1 and 2 are already All, Complete and Incomplete.
  const int state = View->mStates->Chosen() == Complete ? Complete : isOverview ? Incomplete : View->mStates->Chosen();
  int count = 0, complete = 0;
  shown.clear();
  for (const AchieveBase& row : GameCache::AchieveBaseDatas) {
    if ((type != -1 && row.Type != type) || (subType != -1 && row.SubType != subType)) continue;
    const bool isComplete = Now(row) >= Aim(row);
    // Counted before the cap and the state are applied, so the progress text covers the whole
    // selection: with 40 unfinished rows the overview lists ten and still counts 40. The cap takes
    // rows in table order, and Sort then arranges those.
    ++count;
    complete += isComplete;
    if (isOverview && !isComplete && shown.size() == Most) continue;
    if (state == All || isComplete == (state == Complete)) shown.push_back(&row);
  }
  Sort(shown);
  // One claim for each collectable row in the list as it is shown, in the same order. Under "未完成"
  // there are none, and the empty list replaces what was offered before.
  std::vector<std::function<void()>> ready;
  for (const AchieveBase* const row : shown)
    if (Now(*row) >= Aim(*row) && !UITool::GetAchieveIsHasGet(*row))
      ready.push_back([id = row->ID] { ServerAPI::RewardOP(ClaimOne, id); });
  View->mAll->Offer(std::move(ready));
  View->mMyAchieveProgress->Set(Format("{}/{}", complete, count));
  View->mAchieveList->Init(static_cast<int>(shown.size()));
  View->mAchieveList->setUpdateRectItem(0);
}

// The player's level

void AchieveUI2SubMyAchieve::OnStarted() {
  const AchieveUI2SubMyAchieveMono& view = *Get<AchieveUI2SubMyAchieveMono>();
  view.mRewardBtn->BindClick([] { AchieveLevelRewardListUI::Show(); });
  view.mGetRewardBtn->BindClick([this] { OnClickGetRewardBtn(); });
  GameDelegateMgr::RegAchieveChange(*this, [this] { InitShow(); });
  InitShow();
}

void AchieveUI2SubMyAchieve::GetCurShowLevelReward() {
  // achieveLv holds the level, then a comma and the points: "3,40" is level 3 with 40 points.
  // Without the second field the points are 0, and the level is at least 1.
  const std::string text = State("achieveLv"), claimed = State("achieveLvReward");
  const auto fields = Split(text, ",");
  level = std::max(1, ToInt(fields[0]));
  mCurlvexp = fields.size() > 1 ? ToInt(fields[1]) : 0;
  // This runs again after each change, so the rows found last time have to go first; otherwise a
  // collected reward would stay.
  mCueLevelData = mShowLevelRewardData = nullptr;
  for (const LvExp* const row : Levels()) {
    // The first uncollected row in table order, reached or not. At level 3 with just the first
    // reward collected, that of level 2 is shown.
    if (!mShowLevelRewardData && !RoleInfo::Holds(claimed, row->Grade)) mShowLevelRewardData = row;
    if (row->Grade == level) mCueLevelData = row;
  }
}

void AchieveUI2SubMyAchieve::InitShow() {
  GetCurShowLevelReward();
  const AchieveUI2SubMyAchieveMono& view = *Get<AchieveUI2SubMyAchieveMono>();
  // 0 stands for a level without a row as well as for a row that asks for nothing; both show the
  // bare points and a full bar. Otherwise 40 of 160 fills a quarter.
  const int need = mCueLevelData ? mCueLevelData->UpExp : 0;
  UIService::GetNumberSpriteName(level, view.mMyAchieveLevelText, Colour::Bytes(196, 210, 247), {}, {}, true, {});
  view.mMyAchieveCurExpText->Set(need ? Format("{}/{}", mCurlvexp, need) : std::to_string(mCurlvexp));
  view.mExpFillAmount->SetFill(need ? static_cast<float>(mCurlvexp) / static_cast<float>(need) : 1);
  view.mReward->SetActive(mShowLevelRewardData != nullptr);
  if (!mShowLevelRewardData) return;
  const int grade = mShowLevelRewardData->Grade;
  view.RewardGrade->Set(Format("成就{}级奖励", grade));
  FillRewards(view.mItemRewardList, Rewards(*mShowLevelRewardData));
  // Exactly one of the two buttons is shown: collect once the level is reached, until then the one
  // that opens the list of rewards.
  view.mGetRewardBtn->SetShow(level >= grade);
  view.mRewardBtn->SetShow(level < grade);
}

void AchieveUI2SubMyAchieve::OnClickGetRewardBtn() {
  constexpr const char* TooLow = "未达到成就等级 ";
  // Needs a row, which is why InitShow hides the reward when there is none.
  const int grade = mShowLevelRewardData->Grade;
  if (level >= grade) return ServerAPI::RewardOP(ClaimLevel, grade);
  Msg::ShowMsgColor(Format("{}{}", std::string_view(TooLow), grade), {{std::to_string(grade), 6}, {TooLow, 1}});
}

// The rewards of all levels

void AchieveLevelRewardListUI::Show() { Open("achievelevelrewardlistui", {}, {.once = true}); }

void AchieveLevelRewardListUI::OnStarted() {
  std::vector<const LvExp*> levels = Levels();
  std::ranges::sort(levels, {}, &LvExp::Grade);
  View->mCloseBtn->BindClick([this] { Close(); });
  // The rows are captured by value, because the local vector is gone when the list asks for its
  // items.
  View->mAchieveList->SetOnInitializeItem([levels](const Ref<SceneObject>& item, int index) {
    const LvExp& level = *levels[static_cast<size_t>(index)];
    AchieveLevelItemMono& row = *item->Get<AchieveLevelItemMono>();
    // Read anew at each fill, so that Refresh shows a reward just collected. The other mark covers
    // levels not reached as well as rewards still waiting.
    const bool has = RoleInfo::Holds(State("achieveLvReward"), level.Grade);
    row.mAchieveLevelText->Set(std::to_string(level.Grade));
    row.mAchieveStatHas->SetActive(has);
    row.mAchieveStatWill->SetActive(!has);
    FillRewards(row.mRewardList, Rewards(level));
  });
  View->mAchieveList->Init(static_cast<int>(levels.size()));
  // The number of levels stays the same, so refreshing the items is enough.
  GameDelegateMgr::RegAchieveChange(*this, [this] { View->mAchieveList->Refresh(); });
}
