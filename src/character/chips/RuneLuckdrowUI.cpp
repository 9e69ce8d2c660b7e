#include "character/chips/RuneLuckdrowUI.h"

#include "character/chips/Chips.h"
#include "character/chips/RuneInfoUI.h"
#include "core/GameCache.h"
#include "core/UtilTool.h"
#include "data/Item.h"
#include "data/Rewards.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemCell.h"
#include "ui/Msg.h"
#include "ui/Price.h"

namespace {

const RegisterComponent<RuneLuckdrowUIMono> registered;

enum { One = 1, Ten };
constexpr float Shakes = 1.1f, Falls = 0.5f;  // seconds

Price PriceOf(int tp) {
  constexpr int FirstRow = 1;  // of the table: 2 one, 3 ten
  const ParameterConfig* const row = GameCache::ndjopeninfos.Find(FirstRow + tp);
  return row ? Price{row->Type, row->Value} : Price{static_cast<int>(Item_ID::钻石), 0};
}

}  // namespace

void RuneLuckdrowUI::Show() { Open("runeluckdrowui", {}, {.once = true}); }

void RuneLuckdrowUI::OnStarted() {
  View->NDJBack->BindClick([this] { Close(); });
  View->OneTime->BindClick([this] { Draw(One); });
  View->TenTime->BindClick([this] { Draw(Ten); });
  View->SureBtn->BindClick([this] { View->GetItem->SetActive(false); });
  View->OneTime_Price->Show(PriceOf(One), 0);
  View->TenTime_Price->Show(PriceOf(Ten), 0);
  GetFreeTime();
  ShowFree();
}

void RuneLuckdrowUI::GetFreeTime() {
  Chips::Ask("GetFreeTime", {}, {*this, [this](const Reply& reply) {
                                   if (reply && reply.json.Has("ft")) freeAt = Time::Real() + reply.json["ft"].Int();
                                   ShowFree();
                                 }});
}

void RuneLuckdrowUI::ShowFree() {
  const bool isFree = freeAt >= 0 && Time::Real() >= freeAt;
  View->FreeNow->SetShow(isFree);
  View->OneTime_Price->Object().SetActive(!isFree);
  const auto left = static_cast<int>(freeAt - Time::Real());
  View->FreeTime_text->Set(freeAt < 0 || isFree ? "" : UtilTool::ComputationTime(left) + "后免费");
  if (freeAt >= 0 && !isFree) After(1, [this] { ShowFree(); });
}

void RuneLuckdrowUI::Draw(int tp) {
  if (tp == One && freeAt >= 0 && Time::Real() >= freeAt) return GetReward(tp);
  Pay(*this, PriceOf(tp), tp == One ? "抽取1个芯片" : "抽取10个芯片", [this, tp] { GetReward(tp); });
}

void RuneLuckdrowUI::GetReward(int tp) {
  Lock(true);
  Chips::Ask("GetRune", Json::Of({{"tp", tp}}), {*this, [this, tp](const Reply& reply) {
                                                   if (!reply) return Lock(false);
                                                   Tween::Shake(View->Machine, {9, 4, 0}, Shakes);
                                                   After(Shakes, [this] {
                                                     View->Ball->SetActive(true);
                                                     Tween::Scale(View->Ball, 1, Falls).From(0).Ease(OutBack);
                                                   });
                                                   After(Shakes + Falls + 0.3, [this, tp, drawn = reply.json["arr"]] {
                                                     View->Ball->SetActive(false);
                                                     Lock(false);
                                                     ShowReward(drawn, tp);
                                                     GetFreeTime();
                                                   });
                                                 }});
}

void RuneLuckdrowUI::ShowReward(const Json& drawn, int tp) {
  std::vector<RewardShowData> rewards;
  for (const Json& item : drawn.Items()) rewards.push_back({item["id"].Int(), item["n"].Int(1), 0});
  View->GetItem->SetActive(true);
  FillRewards(View->GetItemList, rewards);
  EffectRecoveryManager::ShowOn(View->GetItem, EffectRecoveryManager::GetEffectGameObject("Get_ui"));
  (*View->AgainBtn)["Text"]->SetText(tp == One ? "再来一次" : "再来十次");
  View->AgainBtn->BindClick([this, tp] {
    View->GetItem->SetActive(false);
    Draw(tp);
  });
  if (RuneInfoUI::Instance) RuneInfoUI::Instance->RefreachInfo();
}

void RuneLuckdrowUI::Lock(bool locked) {
  for (const Ref<UIWrapper>& button : {View->OneTime, View->TenTime, View->NDJBack}) button->SetButtonEnable(!locked);
}
