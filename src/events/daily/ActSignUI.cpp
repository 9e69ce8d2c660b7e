// Signing in through a month: a calendar, what each day brings, and chests for so many days in all.
#include "events/PanelHost.h"
#include "events/RewardBox.h"
#include "events/TaskBaseMono.h"
#include "events/daily/MonthSign.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "engine/scene/tween.h"
#include "net/FightLinkUtil.h"
#include "ui/OpenGift.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"

namespace {

// A day of the calendar: its number, and a picture for gold, diamonds or anything else.
class ActSignDayMono : public UIMonoBase {
 public:
  Ref<Text> Number;
  Ref<Image> BgIcon;
  Ref<SceneObject> BgQdIcon;  // it is signed
  FIELDS_AFTER(UIMonoBase, Number, BgIcon, BgQdIcon)
};
const RegisterComponent<ActSignDayMono> dayView;

// Signs in for today, from the row's button as well as from its card. IsSign is set before the
// caller's reply runs, so whatever that redraws already finds the player signed in. A failed reply
// leaves the flag alone but is passed on all the same.
void SignIn(OnReply then) {
  FightLinkUtil::Send("MonthSignIn", Json::Of({}),
                      {*LiveForEver::Instance, [then = std::move(then)](const Reply& reply) {
                         if (reply) GameCache::IsSign = true;
                         then(reply);
                       }});
}

// A day in the list beside the calendar, with what it brings and how it stands.
class ActSignRowMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mCard;  // all of it: signs, or tells of the item
  Ref<Text> IndexText;
  Ref<ShowItemBaseMono> mItem;
  Ref<ClaimButton> State;
  FIELDS_AFTER(UIMonoBase, mCard, IndexText, mItem, State)
};
const RegisterComponent<ActSignRowMono> rowView;

class ActSignUIMono : public ActivitySubUIBaseMono {
 public:
  Ref<Text> mCount;
  Ref<SceneObject> mCalendar;
  Ref<UIWarpContent> Content2;  // the days, with what each brings
  std::vector<Ref<RewardBox>> mSeries;
  FIELDS_AFTER(ActivitySubUIBaseMono, mCount, mCalendar, Content2, mSeries)
};
const RegisterComponent<ActSignUIMono> view;

// Sits on the same object as its view and fetches that with Get. RefreshUI takes one MonthSign and
// hands its parts to the calendar, the rows and the chests, so the three can't show different
// states.
class ActSignUI : public Component {
 public:
  void OnStarted() override;

 private:
  void RefreshUI();
  void ShowItem(const std::vector<Goal>& days);
  void ShowRows(const std::vector<Goal>& days);
  void ShowSeries(const std::vector<Goal>& series);
  void ListItemClick(int index);
};
const RegisterComponent<ActSignUI> panel;

}  // namespace

void ActSignUI::OnStarted() {
  GameDelegateMgr::RegConfigChange(*this, [this] { RefreshUI(); });
  Get<ActSignUIMono>()->Content2->FlyIn();
  RefreshUI();
  // Comes after RefreshUI, which gives the list its rows. Rows count from 0, so with 4 days signed
  // index 4 is the fifth day.
  Get<ActSignUIMono>()->Content2->setUpdateRectItem(MonthSign::Now().count);  // the next one stands at the top
}

void ActSignUI::RefreshUI() {
  const MonthSign sign = MonthSign::Now();
  Get<ActSignUIMono>()->mCount->Set(Format("本月已累计签到{}次", sign.count));
  ShowItem(sign.days);
  ShowRows(sign.days);
  ShowSeries(sign.series);
}

// The template must bring at least one day, which is copied until there are enough. Surplus ones
// are hidden, not removed, so 31 nodes serve a month of 30 days with the last one switched off.
void ActSignUI::ShowItem(const std::vector<Goal>& days) {
  SceneObject& calendar = *Get<ActSignUIMono>()->mCalendar;
  while (calendar.ChildCount() < days.size()) SceneObject::Copy(*calendar.Child(0), calendar);
  for (size_t i = 0; i < calendar.ChildCount(); ++i) {
    const Ref<SceneObject> node = calendar.Child(i);
    node->SetActive(i < days.size());
    if (i >= days.size()) continue;
    constexpr int Others = 2;
    const ActSignDayMono& day = *node->Get<ActSignDayMono>();
    day.Number->Set(std::to_string(days[i].id));
    // Item 1 gets picture 0, item 2 picture 1, and all from 3 up picture 2; clamp also keeps an id
    // of 0 from asking for picture -1.
    day.BgIcon->SetSprite(std::clamp(days[i].rewards[0].ItemId - 1, 0, Others));
    day.BgQdIcon->SetActive(days[i].claimed);
    // The wrapper is added the first time and found again at later refreshes.
    node->GetOrAdd<UIWrapper>()->BindClick([this, i] { ListItemClick(static_cast<int>(i)); });
  }
}

// A press on a day of the calendar leads to its row.
void ActSignUI::ListItemClick(int index) {
  const UIWarpContent& list = *Get<ActSignUIMono>()->Content2;
  const float room = list.scroll->content->Size().y - list.scroll->viewport->Size().y;
  // With cells 100 high and a room of 250, index 2 scrolls to 200 while index 4 stops at 250, the
  // end of the list. If all rows fit, room is negative and max lifts it to 0, because clamp needs
  // an upper bound that isn't below the lower one.
  const float place = std::clamp(static_cast<float>(index) * list.cell.y, 0.0f, std::max(0.0f, room));
  Tween::MoveAnchored(list.scroll->content->Object(), {0, place}, 0.5f);
}

void ActSignUI::ShowRows(const std::vector<Goal>& days) {
  UIWarpContent& list = *Get<ActSignUIMono>()->Content2;
  list.SetOnInitializeItem([days](const Ref<SceneObject>& node, int index) {
    const Goal& day = days[static_cast<size_t>(index)];
    const ActSignRowMono& row = *node->Get<ActSignRowMono>();
    row.IndexText->Set(day.text);
    row.mItem->Refresh(day.rewards[0]);
    // A day still to come shows no state at all.
    row.State->Object().SetActive(day.Is() != ClaimState::Going);
    row.State->Show(day.Is(), SignIn, [] {});
    // State, readiness and item are copied, since day refers into the handler's own list, which
    // the next refresh replaces. The card as a whole signs only on a ready day and otherwise opens
    // the item.
    row.mCard->BindClick([state = row.State, ready = day.Is() == ClaimState::Ready, item = day.rewards[0].ItemId] {
      ready ? SignIn(OpenGift::On(state->Object())) : Screens::Open("ItemPropertyUI", item);
    });
  });
  list.Init(static_cast<int>(days.size()));
}

void ActSignUI::ShowSeries(const std::vector<Goal>& series) {
  const auto& boxes = Get<ActSignUIMono>()->mSeries;
  // Chests of the template that have no goal are hidden. For the others the goal's id is copied
  // into the claim and sent as the number of days, as series is gone when the press comes.
  for (size_t i = 0; i < boxes.size(); ++i) {
    boxes[i]->Object().SetActive(i < series.size());
    if (i < series.size())
      boxes[i]->Show(series[i], [days = series[i].id](OnReply then) {
        FightLinkUtil::Send("GetSeriesSignReward", Json::Of({{"dr", days}}), std::move(then));
      });
  }
}
