/*
 * Parses the text of a draw into prizes and turns them up one by one in random order. Show resets
 * the cells, shuffles the prizes into `waiting` and starts Next, which takes the last of them,
 * fills a cell and schedules itself again until prizes or cells run out. Bind has to come before,
 * as the buttons and OfferToWear rely on `close`.
 */
#include "economy/draw/DrawResults.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/tween.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemFacts.h"

static const RegisterComponent<DrawResults> registered;

// Short entries and unknown items are left out, so the list can be shorter than the text.
// "20002,1,-1,2,40" gives item {20002, 1, -1} and, if 20002 is equipment, instead {2, 40, 0}. With
// four or six fields, what follows the third is ignored.
std::vector<Prize> Prize::Read(std::string_view text) {
  constexpr size_t Plain = 3, Turned = 5;
  std::vector<Prize> prizes;
  for (const std::string_view entry : Split(text, ";")) {
    const auto fields = Split(entry, ",");
    if (fields.size() < Plain) continue;
    const int item = ToInt(fields[0]);
    if (!ItemFacts::Exists(item)) {
      LogError("找不到ID = {} 的物品", item);
      continue;
    }
    Prize& prize = prizes.emplace_back();
    prize.item = {item, ToInt(fields[1]), ToInt(fields[2])};
    if (fields.size() == Turned && ItemFacts::IsEquipment(item))
      prize.instead = {ToInt(fields[3]), ToInt(fields[4]), 0};
  }
  return prizes;
}

static void Fill(ShowItemBaseMono& cell, const RewardShowData& item) {
  cell.Refresh(item);
  // Puts brackets round the text the cell has at this moment, so it has to follow Refresh.
  cell.mItemTime->SetText(Format("（{}）", cell.mItemTime->text()));
}

void DrawResults::Bind(std::function<void()> away, std::function<void()> again, Ref<SceneObject> cover) {
  close = std::move(away);
  mBack->BindClick(close);
  mBtn->BindClick(close);
  mAgainBtn->BindClick(std::move(again));
  covering = cover;
}

void DrawResults::SetButtonCanClick(bool on) {
  for (const Ref<UIWrapper>& button : {mBack, mBtn, mAgainBtn}) button->SetButtonEnable(on);
}

void DrawResults::Show(std::vector<Prize> prizes, const std::string& again, std::function<void(const Prize&)> each,
                       std::function<void()> after) {
  // Ends what an earlier draw still has scheduled, or two chains of Next would take from the same
  // list.
  turning.Close();
  Object().SetActive(true);
  EffectRecoveryManager::ShowOn(Object(), EffectRecoveryManager::GetEffectObject("Get_ui_1"));
  mAgainText->Set(again);
  for (const Ref<ShowItemBaseMono>& slot : mSlots) slot->Object().SetActive(false);
  mSingle->Object().SetActive(false);
  mWearBtn->Hide();
  // A Fisher-Yates shuffle from the back: of ten, place 9 is swapped first and place 1 last.
  for (size_t i = prizes.size(); i > 1; --i)
    std::swap(prizes[i - 1], prizes[static_cast<size_t>(Random::Range(0, static_cast<int>(i)))]);
  waiting = std::move(prizes);
  turnedUp = std::move(each);
  all = std::move(after);
  shown = 0;
  SetButtonCanClick(waiting.size() <= 1);
  Next();
}

void DrawResults::Next() {
  constexpr double Pause = 0.3;
  // While covered, it only asks again; no prize is taken from the list.
  if (covering && covering->ActiveSelf()) {
    ::After(turning, 0, [this] { Next(); });
    return;
  }
  if (waiting.empty() || shown >= mSlots.size()) {
    SetButtonCanClick(true);
    if (all) all();
    return;
  }
  // True only for a draw of one: the last of ten also finds one waiting, but by then `shown` is 9.
  const bool single = shown == 0 && waiting.size() == 1;
  const Prize prize = waiting.back();
  waiting.pop_back();
  const Ref<ShowItemBaseMono> cell = single ? mSingle : mSlots[shown++];
  cell->Object().SetActive(true);
  Fill(*cell, prize.item);
  Tween::Scale(cell->Object(), single ? 1.5f : 1.0f, 0.3f).From(0.2f).Ease(OutBack);
  EffectRecoveryManager::ShowOn(cell->Object(), EffectRecoveryManager::GetEffectObject("get_icon_ef"));
  if (prize.instead.ItemId)
    TurnInto(cell, prize);
  else if (single)
    OfferToWear(prize);
  ::After(turning, Pause, [this, prize] {
    if (turnedUp) turnedUp(prize);
    Next();
  });
}

void DrawResults::OfferToWear(const Prize& prize) {
  constexpr int Wear = 2;
  // The button then stays hidden, as Show left it.
  if (!ItemFacts::IsWearable(prize.item.ItemId)) return;
  mWearBtn->Show();
  mWearBtn->BindClick([this, item = prize.item.ItemId] {
    ServerAPI::ItemOp(Wear, item, 0, 0);
    close();
  });
}

// It fades to black, and the other one comes out of it.
void DrawResults::TurnInto(const Ref<ShowItemBaseMono>& cell, const Prize& prize) {
  constexpr float Burning = 1.5f;
  const Ref<SceneObject> icon = cell->mItemIamge->Object();
  // The lambda holds copies, as it runs 1.5 seconds after this method has returned. The cell is
  // refilled while its icon is black.
  Tween::Tint(icon, Colour(0, 0, 0, 1), Burning).Then([=] {
    Fill(*cell, prize.instead);
    Tween::Tint(icon, Colour(1, 1, 1, 1), Burning);
  });
}
