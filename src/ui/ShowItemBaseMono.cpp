/*
 * Fills a cell with an item's icon, name, amount or remaining time, and binds a click that opens
 * its details. The other forms of Refresh lead to the one with three numbers. FillRewards does
 * this for a whole row, reusing the cells that are there, and FitRow then sizes the scrolled
 * content.
 */
#include "ui/ShowItemBaseMono.h"

#include "core/Debuger.h"
#include "core/SystemTime.h"
#include "core/UtilTool.h"
#include "data/Role.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"
#include "ui/TouchWidgets.h"
#include "ui/UIService.h"

static const RegisterComponent<ShowItemBaseMono> registered;

// A click tells what it is.
static void EquipItemClick(ShowItemBaseMono& cell, int itemId) {
  cell.BindClick([itemId] { Screens::Open("ItemPropertyUI", itemId); });
}

void ShowItemBaseMono::Refresh(int vItemId, int vtargetNum, int vTime) {
  // The cell keeps what it showed before. An id of 0 counts as nothing to show and isn't logged.
  if (!ItemFacts::Exists(vItemId)) {
    if (vItemId) Debuger::LogError("物品不存在：{}", vItemId);
    return;
  }
  if (auto icon = ItemFacts::Icon(vItemId)) mItemIamge->SetSprite(std::move(icon));
  if (mItemName) mItemName->Set(ItemFacts::Name(vItemId));
  // Equipment counts in days, and below 1 it lasts forever: 7 reads "7天", or "7d" in digits, while
  // 0 reads "永久". Other items show their amount.
  const bool worn = ItemFacts::IsEquipment(vItemId), forever = worn && vTime < 1;
  const std::string count = Format("X{}", vtargetNum);
  ShowTime(!worn     ? count
           : forever ? std::string("永久")
                     : Format("{}天", vTime),
           worn ? Format("{}d", vTime) : count, forever);
  const int owned = ItemFacts::Owned(vItemId);
  // Too few are marked by colour: 3 of 5 is coloured, 5 of 5 is plain.
  if (mCurNum) mCurNum->Set(owned < vtargetNum ? Format("<color=#FFEB7BFF>{}</color>", owned) : std::to_string(owned));
  if (mTargetNum) mTargetNum->Set(std::to_string(vtargetNum));
  EquipItemClick(*this, vItemId);
}

void ShowItemBaseMono::Refresh(const RoleItem& owned) {
  // Fills everything as if it had no end; the time is written over below when there is one.
  Refresh(owned.itemId, owned.num, 0);
  if (owned.expiretime <= 0) return;
  constexpr int Day = 86400;
  // The end is a point in time, in seconds. Less than a day left, or already past, turns the text
  // red.
  const bool ends = owned.expiretime - SystemTime::syncTimeSecond() < Day;
  const std::string left =
      ItemFacts::IsEquipment(owned.itemId) ? UtilTool::GetStrTimeShow(owned.expiretime) : Format("X{}", owned.num);
  // The digits get the text without colour tags, which are meant for the text form only.
  ShowTime(ends ? Format("<color=#ff4d5e>{}</color>", left) : left, left, false);
}

void ShowItemBaseMono::ShowTime(const std::string& text, const std::string& digits, bool forever) {
  constexpr int DigitStyle = 2;
  const bool inDigits = mItemTime && mItemTime->Get<Layout>(), hasMark = forever && mItemTime_Forever;
  if (mItemTime_Forever) mItemTime_Forever->SetActive(forever);
  if (!mItemTime) return;
  // Hidden when the mark stands for it, or when forever would have to be written in digits, which
  // have no form for it.
  mItemTime->SetShow(!(hasMark || (forever && inDigits)));
  if (inDigits)
    UIService::GetNumberSpriteName2(digits, mItemTime->Object(), DigitStyle);
  else
    mItemTime->SetText(text);
}

void ShowItemBaseMono::Refresh(const RewardShowData& reward) {
  Refresh(reward.ItemId, reward.ItemNum, reward.ItemTime);
}

void ShowItemBaseMono::SetChosen(bool chosen) {
  if (mChosen) mChosen->SetActive(chosen);
}

void ShowItemBaseMono::BindClick(std::function<void()> call) {
  Object().GetOrAdd<UIWrapper>()->BindClick(std::move(call));
}

void FillRewards(const Ref<SceneObject>& row, const std::vector<RewardShowData>& rewards) {
  size_t shown = 0;
  for (const RewardShowData& reward : rewards) {
    if (!ItemFacts::Exists(reward.ItemId)) continue;
    // The first child serves as the pattern, so the row must have one. With 2 cells and 3 rewards
    // one copy is made; with 1 reward the second cell is hidden below.
    if (shown == row->ChildCount()) SceneObject::Copy(*row->Child(0), row);
    const Ref<SceneObject> cell = row->Child(shown++);
    cell->SetActive(true);
    cell->Get<ShowItemBaseMono>()->Refresh(reward);
  }
  for (size_t i = shown; i < row->ChildCount(); ++i) row->Child(i)->SetActive(false);
  if (const Ref<DragHideBtnControl> strip = row->Parent()->Get<DragHideBtnControl>())
    strip->Fill(static_cast<int>(shown));
  FitRow(*row, shown);
}

void FitRow(const SceneObject& row, size_t cells) {
  const Ref<ScrollView> scroll = row.GetAbove<ScrollView>();
  const Ref<Layout> layout = row.Get<Layout>();
  // Only lists that scroll sideways alone are sized here.
  if (!scroll || !layout || !scroll->horizontal || scroll->vertical) return;
  if (row.Parent() != scroll->content->Object()) return;  // it lies in a cell of the list
  const float width = row.Child(0)->GetRect()->Size().x + layout->spacing.x;
  scroll->content->SetHeight(scroll->viewport->Size().y);
  // Cells 100 wide with a spacing of 10: five need 550, while two need 220 and get the 300 of a
  // viewport that wide.
  scroll->content->SetWidth(std::max(scroll->viewport->Size().x, width * static_cast<float>(cells)));
}
