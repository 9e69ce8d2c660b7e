/*
 * Shows the gifts for recharging, one view for each condition type that GroupsOf reads from the
 * event. OnStarted makes an EventTasks for each type and has RefreshShow called on changes of
 * activity, config and currency, so the groups are drawn anew from current data each time. The
 * number of payers goes its own way, from the server through the static chargeNum to ShowPayers.
 * The entrance button relies on the same GroupsOf.
 */
#include "events/ChargeFirstUI.h"

#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/FunctionButton.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

static const RegisterComponent<ChargeGroupMono> group;
static const RegisterComponent<ChargeFirstUIMono> view;
static const Screens::Is screen("ChargeFirstUI", [](int) { ChargeFirstUI::Show(); });

// "1;401,402": for a single one, for all together. None when it says anything else.
static std::vector<int> GroupsOf(const ActivityTime& event) {
  std::vector<int> types = ListedConditions(event);
  // An empty result hides the button and every group of the window, so a text of another form
  // shows no gifts at all.
  if (ToInt(Split(event.Subactivity, ";")[0]) != 1 || types.size() != 2) types.clear();
  return types;
}

// Until everything was taken.
static const FunctionButton::While button("firstcharge", [] {
  const ActivityTime* const event = RunningEvent(ActivityTimeType::首充活动);
  // Without groups any_of is false and the button stays away. A group without goals counts as
  // taken.
  return event && std::ranges::any_of(GroupsOf(*event), [event](int type) {
           return !std::ranges::all_of(EventTasks(event->ID, type).All(), &Goal::claimed);
         });
});

// Round each gift of a group, as long as it can be had.
static void ShowSparks(const Ref<SceneObject>& gifts, const std::string& effect, Vec3 place, bool shown) {
  for (SceneObject* const gift : gifts->Children()) {
    // RefreshShow runs many times. Sparks from an earlier run are found by their clone name and
    // only switched, so they don't pile up on a gift.
    Ref<SceneObject> sparks = gift->Find(effect + "(Clone)");
    if (!sparks) sparks = EffectRecoveryManager::ShowOn(gift, EffectRecoveryManager::GetEffectObject(effect), place);
    if (sparks) sparks->SetActive(shown);
  }
}

void ChargeFirstUI::Show() { Open("chargefirstui", {}, {.once = true}); }

void ChargeFirstUI::OnStarted() {
  for (const auto& button : {View->mBgBtn, View->mClose}) button->BindClick([this] { Close(); });
  View->mChargeBtn->BindClick([] { Screens::Open("RechargeUI"); });
  EffectRecoveryManager::ShowOn(View->mChargeBtn->Object(), EffectRecoveryManager::GetEffectObject("Ui_cz"),
                                {1.5f, 0, 0});
  const auto event =
      std::ranges::find(GameCache::actTimes, static_cast<int>(ActivityTimeType::首充活动), &ActivityTime::Type);
  if (event != GameCache::actTimes.end())
    for (const int type : GroupsOf(*event)) groups.emplace_back(event->ID, type);
  GameDelegateMgr::RegActivityChange(*this, [this] { RefreshShow(); });
  GameDelegateMgr::RegConfigChange(*this, [this] { RefreshShow(); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { RefreshShow(); });
  RefreshShow();
  RefreshPayNumber();
}

void ChargeFirstUI::RefreshPayNumber() {
  constexpr int Payers = 11;
  // Shows the number from the last answer while the new one is on its way; being static, it
  // outlives the window.
  ShowPayers();
  ServerAPI::ActivityOP(Payers, 0, 0, {*this, [this](const Reply& reply) {
                                         // A failed reply, or one without the number, leaves the
                                         // old one standing.
                                         if (!reply || !reply.json.Has("chargeNum")) return;
                                         chargeNum = reply["chargeNum"].Int();
                                         ShowPayers();
                                       }});
}

void ChargeFirstUI::ShowPayers() {
  constexpr int Factor = 30;
  // The row's number multiplies the count: 120 payers and "3" show 360. Without the row the factor
  // is 1.
  const Config* const row = GameCache::Config.Find(Factor);
  View->mPayNumber->Set(Format("{}人", chargeNum * (row ? ToInt(row->context) : 1)));
}

// Of each group the first one that wasn't taken, else the last.
void ChargeFirstUI::RefreshShow() {
  const Role& role = *GameCache::GameUserInfo;
  // Whole division: 65 shows as 6.
  View->mMaxPayNumber->Set(Format("{}元", role.roleSocial->buy / 10));
  View->mOncePayNumber->Set(Format("{}元", role.roleConfig["maxPay"].Int()));
  for (size_t i = 0; i < View->mGroups.size(); ++i) {
    // A view beyond the groups gets an empty list and is hidden like a group without goals.
    const std::vector<Goal> goals = i < groups.size() ? groups[i].All() : std::vector<Goal>();
    ChargeGroupMono& shown = *View->mGroups[i];
    shown.Object().SetActive(!goals.empty());
    if (goals.empty()) continue;
    const auto next = std::ranges::find(goals, false, &Goal::claimed);
    const Goal& goal = next == goals.end() ? goals.back() : *next;
    // One picture, or a man's and a woman's.
    const std::string& pictures = GameCache::actConditions[goal.id].UI;
    // "a#b" gives a for sex 1 and b otherwise; a lone "a" serves both.
    const auto pair = Split(pictures, "#");
    if (auto icon = UIService::GetUISprite(std::string(pair[Role::Sex() == 1 || pair.size() < 2 ? 0 : 1])))
      shown.mImage->SetSprite(std::move(icon));
    shown.mText->Set(goal.text);
    // Must come before ShowSparks, which goes through the children of mContent.
    FillRewards(shown.mContent, goal.rewards);
    if (i == 0)
      ShowSparks(shown.mContent, "sc_ui_wp", {4, 1, 0}, !goal.claimed);
    else
      ShowSparks(shown.mContent, "sc_ui_wp1", {1.5f, 0, 0}, !goal.claimed);
    // Copies the tasks and the id, because goals ends with this turn of the loop.
    shown.mClaim->Show(goal.Is(),
                       [tasks = groups[i], id = goal.id](OnReply then) { tasks.Claim(id, std::move(then)); });
  }
}
