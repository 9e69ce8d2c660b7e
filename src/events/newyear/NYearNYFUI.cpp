// The dinner that all players cook together.
#include "events/PanelHost.h"
#include "events/newyear/NewYear.h"

#include "core/Debuger.h"
#include "data/CommonActivityData.h"
#include "data/GameDelegateMgr.h"
#include "net/ServerAPI.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/TishiSelectUI.h"
#include "ui/UITool.h"

namespace {

// One cell of the strip of dishes. RefreshMyNYFInfo decides which dish it shows, so a cell isn't
// tied to a fixed step.
class NYearNYFUIItem : public Component {
 public:
  Ref<Image> Icon;
  Ref<SceneObject> makedImg, makingImg;
  FIELDS(Icon, makedImg, makingImg)
};
const RegisterComponent<NYearNYFUIItem> dishView;

class NYearNYFUIMono : public ActivitySubUIBaseMono {
 public:
  std::vector<Ref<NYearNYFUIItem>> NYFItemLists;
  Ref<Image> mPicture;
  Ref<Text> mItemMsg;  // what the picture shows
  Ref<Text> mName, mMsg, mMyNum;
  Ref<SceneObject> mAmount;  // how much to bring
  Ref<Slider> mSlider;
  Ref<Text> mAmountNum;
  Ref<UIWrapper> mBtn;
  Ref<Text> mBtnText;
  Ref<Text> Reward_Name;
  Ref<SceneObject> Reward_Content;
  FIELDS_AFTER(ActivitySubUIBaseMono, NYFItemLists, mPicture, mItemMsg, mName, mMsg, mMyNum, mAmount, mSlider,
               mAmountNum, mBtn, mBtnText, Reward_Name, Reward_Content)
};
const RegisterComponent<NYearNYFUIMono> view;

constexpr const char* FromTable = "年夜饭还是如此美味，来领取新年礼物吧";

// Draws from the schedule text kept in CommonActivityData. Ask fetches that text and calls Draw,
// which parses it into dinner and picks one state: claim a gift, exchange leftovers, finished, or
// cook. Present fills the parts these states share.
class NYearNYFUI : public Component {
 public:
  void OnStarted() override;

 private:
  enum Request { Info = 1, Submit = 3, Claim = 4, Exchange = 6 };
  void Ask();
  void Draw();
  void RefreshMyNYFInfo(int step);
  // A dish, or the table, and the one thing that can be done for it now.
  void Present(const Dinner::Dish& dish, const std::string& msg, const char* button, std::function<void()> call);
  void Cook(const Dinner::Dish& dish);
  void Bring(const Dinner::Dish& dish);
  // Replaced as a whole by each Draw, so button callbacks keep copies of what they need from it.
  Dinner dinner;
};
const RegisterComponent<NYearNYFUI> panel;

}  // namespace

void NYearNYFUI::OnStarted() {
  NYearNYFUIMono& shown = *Get<NYearNYFUIMono>();
  // The label follows the slider as whole numbers, "chosen/max".
  shown.mSlider->changed.Add(*this, [&shown](float amount) {
    shown.mAmountNum->Set(Format("{}/{}", static_cast<int>(amount), static_cast<int>(shown.mSlider->max)));
  });
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int id) {
    if (id != CommonActivityData::NyearNYF_ID) return;
    Debuger::Log("{}", id);
    Ask();
  });
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) {
    // Draws at once with the new item counts and the schedule at hand; the answer to Ask draws
    // again.
    Draw();
    Ask();
  });
  Draw();
  Ask();
}

void NYearNYFUI::Ask() {
  ServerAPI::NYFOP(Info, 0, 0, {}, {*this, [this](const Reply& reply) {
                                      // A failed request leaves the last schedule and the picture
                                      // drawn from it in place.
                                      if (!reply) return;
                                      CommonActivityData::_newyearschedule = reply["schedule"].String();
                                      const CommonActivityData& own = RecordOf(CommonActivityData::NyearNYF_ID);
                                      Debuger::Log("parm1List:{}parm2List:{}", own.canDraw, own.hasDraw);
                                      GameDelegateMgr::CallNewYearActChange(CommonActivityData::NyearNYF_ID);
                                      Draw();
                                    }});
}

void NYearNYFUI::Draw() {
  dinner = Dinner::Of(CommonActivityData::_newyearschedule);
  // With no dishes to show, as may be before the first answer, the view is left untouched.
  if (dinner.dishes.empty()) return;
  // The order of these checks is the order of precedence: a waiting gift hides leftovers, and
  // leftovers hide the dish being cooked.
  if (const Dinner::Dish* const gift = dinner.Gift()) {
    // A total of 0 marks the table as opposed to a dish; Present tells them apart in the same way.
    const bool table = gift->total == 0;
    if (!table) Debuger::Log("领取界面");
    return Present(*gift, table ? FromTable : "这道菜已经做好啦，快来领取谢礼吧", "领取", [this, id = gift->condition] {
      ServerAPI::NYFOP(Claim, id, 0, {}, {*this, [id](const Reply& reply) {
                                            if (reply) Debuger::Log("领取成功！{}", id);
                                          }});
    });
  }
  const std::vector<RewardShowData> left = dinner.Leftovers();
  if (!left.empty()) {
    std::string list;
    // The server gets all leftovers in one text: 3 of item 501 and 1 of item 502 become
    // "501,3;502,1;".
    for (const RewardShowData& item : left) list += Format("{},{};", item.ItemId, item.ItemNum);
    Debuger::Log("兑换界面");
    Debuger::Log("兑换ID:{}", list);
    // Several ingredients may be left over, but only one dish can be pictured: the one that uses
    // the last of them.
    const auto dish = std::ranges::find(dinner.dishes, left.back().ItemId, &Dinner::Dish::ingredient);
    Present(*dish, "这道菜已经做好了，多余的食材可以换成金币", "兑换", [this, list] {
      ServerAPI::NYFOP(Exchange, 0, 0, list, {*this, [list](const Reply& reply) {
                                                if (reply) Debuger::Log("兑换成功成功！{}", list);
                                              }});
    });
    // Present has just filled in the dish's own gift, so these two have to come after it.
    Get<NYearNYFUIMono>()->Reward_Name->Set("多余的食材");
    return FillRewards(Get<NYearNYFUIMono>()->Reward_Content, left);
  }
  // The empty callback still counts as one, so the button stays visible with its caption and does
  // nothing when pressed.
  if (dinner.IsLaid()) return Present(dinner.dishes.back(), FromTable, "已领取", [] {});
  Cook(*dinner.Now());
}

// The dish of this step comes first, and those before it behind the later ones.
void NYearNYFUI::RefreshMyNYFInfo(int step) {
  const auto& strip = Get<NYearNYFUIMono>()->NYFItemLists;
  for (size_t i = 0; i < strip.size() && i < dinner.dishes.size(); ++i) {
    const Dinner::Dish& dish = dinner.dishes[i];
    // Steps count from 1. With 8 cells and step 3, dish index 2 goes to cell 0, index 3 to cell 1,
    // and indexes 0 and 1 to cells 6 and 7. Adding the size first keeps the unsigned sum from
    // falling below zero.
    const NYearNYFUIItem& cell = *strip[(i + strip.size() + 1 - static_cast<size_t>(step)) % strip.size()];
    if (auto icon = ItemFacts::Icon(dish.picture)) cell.Icon->SetSprite(std::move(icon));
    // The marks follow the step being cooked, not the step on show, which may be an earlier dish
    // with a gift waiting.
    cell.makedImg->SetActive(dish.step < dinner.cooking);
    cell.makingImg->SetActive(dish.step == dinner.cooking);
  }
}

void NYearNYFUI::Present(const Dinner::Dish& dish, const std::string& msg, const char* button,
                         std::function<void()> call) {
  Debuger::Log("_NowIndex：{}_needMaterialID:{}_NowNeedMinNum:{}_NowNum{}", dish.step, dish.ingredient, dish.least,
               dish.mine);
  RefreshMyNYFInfo(dish.step);
  NYearNYFUIMono& shown = *Get<NYearNYFUIMono>();
  if (auto icon = ItemFacts::Icon(dish.picture)) shown.mPicture->SetSprite(std::move(icon));
  const bool isTable = dish.total == 0;
  shown.mItemMsg->Set(isTable ? dish.name : "奖励礼包");
  shown.mName->Set(isTable ? ItemFacts::Name(dish.ingredient) : dish.name);
  shown.mMsg->Set(msg);
  shown.mMyNum->Set(isTable ? std::string() : Format("个人提交：{}", dish.mine));
  // Hidden for every state; Cook turns it on again after this call.
  shown.mAmount->SetActive(false);
  shown.mBtn->SetShow(call != nullptr);
  shown.mBtnText->Set(button);
  if (call) shown.mBtn->BindClick(std::move(call));
  shown.Reward_Name->Set(isTable ? "享用年夜饭将有几率获得" : dish.name + "完成后将有几率获得");
  FillRewards(shown.Reward_Content, dish.gift);
}

void NYearNYFUI::Cook(const Dinner::Dish& dish) {
  Debuger::Log("制作界面");
  const int owned = UITool::GetItemNumber(dish.ingredient);
  // The callback holds a copy of the dish, since the next Draw replaces the list it comes from.
  Present(dish, Format("再提交{}份食材，就可以完成<color=#FFB524FF>{}</color>", dinner.Missing(), dish.name), "提交",
          [this, dish] { Bring(dish); });
  NYearNYFUIMono& shown = *Get<NYearNYFUIMono>();
  // From here on the ingredient takes the place of the finished dish that Present has put into the
  // picture and its caption.
  if (auto icon = ItemFacts::Icon(dish.ingredient)) shown.mPicture->SetSprite(std::move(icon));
  shown.mItemMsg->Set(ItemFacts::Name(dish.ingredient));
  shown.mAmount->SetActive(true);
  shown.mSlider->min = 1;
  // The slider keeps a valid range of 1 to 1 even when the player owns nothing.
  shown.mSlider->max = static_cast<float>(std::max(1, owned));
  shown.mSlider->Set(1);
  // Written after the slider is set, so that it has the last word: owning 5 shows "1/5", owning
  // none shows "0/0" and not the slider's "1/1".
  shown.mAmountNum->Set(Format("{}/{}", std::min(1, owned), owned));
}

void NYearNYFUI::Bring(const Dinner::Dish& dish) {
  // Counted anew at the press, as the stock may have changed since the dish was drawn.
  if (UITool::GetItemNumber(dish.ingredient) < 1) return Msg::ShowMsgErr("当前道具数量不足");
  // No more is offered than the dish still lacks: with the slider at 20 and 8 missing, 8 are
  // brought.
  const int amount = std::min(static_cast<int>(Get<NYearNYFUIMono>()->mSlider->value), dinner.Missing());
  const std::string question = Format("确定要提交材料<color=#2f9a4b>{}</color><color=#1f8fd0>{}</color>份？",
                                      ItemFacts::Name(dish.ingredient), amount);
  // Amount and id are fixed when the question appears, so what is sent is what the player has
  // confirmed.
  TishiSelectUI::Show(question, [amount, id = dish.condition] {
    ServerAPI::NYFOP(Submit, id, amount, {}, [](const Reply& reply) {
      // Parses the shared schedule instead of using the panel's dinner; the handler has no hold on
      // the panel. It only logs and draws nothing.
      const Dinner now = Dinner::Of(CommonActivityData::_newyearschedule);
      if (reply) Debuger::Log("提交成功！_needPutinNum{}", now.Missing());
    });
  });
}
