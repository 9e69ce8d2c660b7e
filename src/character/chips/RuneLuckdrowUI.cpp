/*
 * Takes a draw of one or ten chips from the button to the list of what came. Paid draws pass
 * through Draw, which checks the diamonds; a free single one goes straight to GetReward. That
 * locks the buttons, sends the request and, on success, lets NDJToDown play for 4.5 seconds. Then
 * the buttons are released, the free time is asked for again and loadRewardItem shows the chips.
 * Chips::Ask has stored any pages of the reply by then, so an open RuneInfoUI only has to redraw.
 */
#include "character/chips/RuneLuckdrowUI.h"

#include "character/chips/Chips.h"
#include "character/chips/RuneInfoUI.h"
#include "character/chips/RuneNDJNpcController.h"
#include "core/Debuger.h"
#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Rewards.h"
#include "data/Role.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "figures/TryOn.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Msg.h"
#include "ui/Price.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/TishiSelectUI.h"

namespace {

const RegisterComponent<RuneLuckdrowUIMono> registered;

enum { One = 1, Ten };
constexpr float Works = 2.5f, Falls = 2;  // seconds

Price PriceOf(int tp) {
  constexpr int FirstRow = 1;  // of the table: 2 one, 3 ten
  const ParameterConfig* const row = GameCache::ndjopeninfos.Find(FirstRow + tp);
  return row ? Price{row->Type, row->Value} : Price{static_cast<int>(Item_ID::钻石), 0};
}

}  // namespace

void RuneLuckdrowUI::Show() { Open("runeluckdrowui", {}, {.once = true}); }

void RuneLuckdrowUI::OnStarted() {
  View->NDJBack->BindClick([this] { Close(); });
  View->ModelImg->ShowModel("Model/Models/NDJNpc.rs");
  View->OneTime->BindClick([this] {
    // `freeTime` starts at 1 and changes only with a reply, so until the first answer a press
    // counts as a paid draw.
    if (freeTime <= 0) return GetReward(One);
    Draw(One);
  });
  View->TenTime->BindClick([this] { Draw(Ten); });
  for (const Ref<UIWrapper>& close : {View->GetBack, View->SureBtn})
    close->BindClick([this] { View->GetItem->SetActive(false); });
  View->OneTime_Price->Show(PriceOf(One), 0);
  View->TenTime_Price->Show(PriceOf(Ten), 0);
  GetFreeTime();
}

void RuneLuckdrowUI::GetFreeTime() {
  Chips::Ask("GetFreeTime", {}, {*this, [this](const Reply& reply) {
                                   // Without "ft" only the countdown is hidden; the last known
                                   // time and the price or free button stay as they were.
                                   const bool known = reply && reply.json.Has("ft");
                                   if (known) freeTime = reply.json["ft"].Int();
                                   View->FreeTime_text->Object().SetActive(known && freeTime > 0);
                                   if (!known) return;
                                   Debuger::Log("freeTime:{}", freeTime);
                                   View->FreeNow->SetShow(freeTime <= 0);
                                   View->OneTime_Price->Object().SetActive(freeTime > 0);
                                   View->FreeTime_text->Set(UtilTool::ComputationTime(freeTime) + "后免费");
                                 }});
}

bool RuneLuckdrowUI::Draw(int tp) {
  // The result says whether a request went out, which the button to draw again needs to know.
  const bool canPay = GameCache::GameUserInfo->roleSocial->diamond >= PriceOf(tp).price;
  if (canPay)
    GetReward(tp);
  else
    TishiSelectUI::Show("钻石不足，是否需要跳转到充值界面购买钻石？", [] { Screens::Open("RechargeUI"); });
  return canPay;
}

void RuneLuckdrowUI::GetReward(int tp) {
  Lock(true);
  Chips::Ask("GetRune", Json::Of({{"tp", tp}}), {*this, [this](const Reply& reply) {
                                                   // A failure releases the buttons here; after a
                                                   // success NDJToDown does it when the show is over.
                                                   if (!reply) return Lock(false);
                                                   // The chips are kept in the callback, since it runs
                                                   // seconds after this reply was handled.
                                                   NDJToDown([this, drawn = reply.json["arr"]] {
                                                     Msg::ShowMsgSucc("抽取成功！");
                                                     GetFreeTime();
                                                     loadRewardItem(drawn);
                                                   });
                                                 }});
}

// The machine works, and gives a capsule. It goes on while another window covers this one.
void RuneLuckdrowUI::NDJToDown(std::function<void()> callBack) {
  // Without a figure or its controller only the machine's own part is left out. The timers below
  // run all the same, so the buttons are released and `callBack` is called.
  const Ref<SceneObject> model = View->ModelImg->Figure();
  const Ref<RuneNDJNpcController> machine = model ? model->Get<RuneNDJNpcController>() : nullptr;
  if (machine) {
    machine->OpenNDJ();
    machine->clildEff->SetActive(true);
  }
  // The sparks stop after 2.5 seconds; the capsule then grows from nothing for 1 second and stays
  // until 4.5.
  After(Works, [this, machine] {
    if (machine) machine->clildEff->SetActive(false);
    View->Eff->SetActive(true);
    Tween::Scale(View->Eff, 1, Falls / 2).From(0).Ease(OutBack);
  });
  After(Works + Falls, [this, callBack] {
    View->Eff->SetActive(false);
    Lock(false);
    callBack();
  });
}

void RuneLuckdrowUI::ChangeBallColor(const Json& reply) const {
  constexpr Colour White(1, 1, 1, 1), ByType[] = {Colour::Bytes(20, 209, 179), Colour::Bytes(23, 183, 241),
                                                  Colour::Bytes(236, 123, 40), Colour::Bytes(255, 210, 0)};
  const Json& drawn = reply["arr"];
  const Item* const chip = Item::GetItemByID(drawn[0]["id"].Int());
  // Types count from 1: type 3 gives index 2, the third colour. An unknown chip gives 4, past the
  // end, and a type of 0 wraps to a huge index; with either, a single draw leaves the colour
  // alone.
  const size_t type = chip ? static_cast<size_t>(chip->RuneType) - 1 : std::size(ByType);
  const Ref<SceneObject> model = View->ModelImg->Figure();
  const bool several = drawn.Items().size() > 1;
  if (model && (several || type < std::size(ByType)))
    model->Get<RuneNDJNpcController>()->clildBallMR->OwnMaterial().Set("_Color", several ? White : ByType[type]);
}

void RuneLuckdrowUI::loadRewardItem(const Json& drawn) {
  std::vector<RewardShowData> rewards;
  for (const Json& item : drawn.Items()) rewards.push_back({item["id"].Int(), item["n"].Int(1), 0});
  // The kind of draw is told from the number of entries, and sets both the text and the price for
  // drawing again.
  const int tp = rewards.size() > 1 ? Ten : One;
  View->GetItem->SetActive(true);
  FillRewards(View->GetItemList, rewards);
  EffectRecoveryManager::ShowOn(View->GetItem, EffectRecoveryManager::GetEffectObject("Get_ui"));
  (*View->AgainBtn)["Text"]->SetText(tp == One ? "再来一次" : "再来十次");
  View->AgainBtn_Value->Show(PriceOf(tp), 0);
  View->AgainBtn_Value->mNum->Set(Format("X {}", PriceOf(tp).price));
  View->AgainBtn->BindClick([this, tp] {
    // The list closes only when a new draw has begun; a player short of diamonds keeps it in view.
    if (Draw(tp)) View->GetItem->SetActive(false);
  });
  if (RuneInfoUI::Instance) RuneInfoUI::Instance->RefreachInfo();
}

void RuneLuckdrowUI::Lock(bool locked) {
  // The back button is locked as well, so it can't close the window in the middle of a draw.
  for (const Ref<UIWrapper>& button : {View->OneTime, View->TenTime, View->NDJBack}) button->SetButtonEnable(!locked);
}
