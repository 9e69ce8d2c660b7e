/*
 * Lists the titles that fit the player's sex, with tabs for all, owned and missing ones, and lets
 * him put one on or take it off. Refresh rebuilds shown from the item table, and the list has
 * onInitializeItem fill a row by its index into shown. The wear and take-off buttons only send a
 * request; the view follows when a role or item change calls Refresh.
 */
#include "character/profile/TitleListUI.h"

#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"
#include "ui/Tabs.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<TitleItemMono> row;
const RegisterComponent<TitleListUIMono> view;
const Screens::Is screen("TitleListUI", [](int) { TitleListUI::Show(); });

// Compared with the chosen tab, so the tabs must stand in this order.
enum { All, Mine, Missing };
// Operation codes that ServerAPI::ItemOp sends, so they cannot be renumbered here alone.
enum { Wear = 7, TakeOff = 8 };

bool IsMine(int title) { return RoleInfo::Holds(GameCache::GameUserInfo->roleInfo->titleinfo, title); }
int Worn() { return ToInt(GameCache::GameUserInfo->roleInfo->title); }

void LookForMore() { UITool::GetGotoByFunctionType(FunctionType::成就); }

}  // namespace

void TitleListUI::Show() { Open("titlelistui", {}, {.once = true}); }

void TitleListUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  View->mLookBtn->BindClick(LookForMore);
  // Set before the tabs open, because their callback fills the list and the rows need this
  // handler.
  View->mTitleContent->SetOnInitializeItem([this](const auto& node, int index) { onInitializeItem(node, index); });
  GameDelegateMgr::RegRoleInfoChange(*this, [this] { Refresh(); });
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { Refresh(); });
  View->mMenus->Open([this](int) { Refresh(); });
}

void TitleListUI::Refresh() {
  std::vector<const Item*> all;
  for (const Item& item : GameCache::Items)
    if (item.Is(TbItemSubType1::称号) && (item.Sex == Role::Sex() || item.Sex == static_cast<int>(GameSex::通用)))
      all.push_back(&item);
  // False sorts before true: the worn title leads, owned ones (true, false) follow and missing
  // ones (true, true) come last. Being stable, the sort keeps the table's order within a group.
  std::ranges::stable_sort(all, {},
                           [](const Item* title) { return std::pair(title->ID != Worn(), !IsMine(title->ID)); });
  // Counted before the tab's filter, so the share is the same on each tab: 3 of 12 fills 0.25.
  const auto mine = std::ranges::count_if(all, [](const Item* title) { return IsMine(title->ID); });
  View->mTitleFillText->Set(Format("{}/{}", mine, all.size()));
  View->mTitleFill->SetFill(all.empty() ? 0 : static_cast<float>(mine) / static_cast<float>(all.size()));
  View->mTitleIcon->SetSprite(ItemFacts::Icon(Worn()));
  View->mTitleIcon->Object().SetActive(View->mTitleIcon->sprite != nullptr);
  std::erase_if(all, [list = View->mMenus->Chosen()](const Item* title) {
    return list != All && IsMine(title->ID) != (list == Mine);
  });
  // Must come before Init, since rows are read from shown by index. It holds pointers into
  // GameCache::Items, not copies.
  shown = std::move(all);
  View->mTitleContent->Init(static_cast<int>(shown.size()));
  View->mTitleContent->ScrollTo(0);
}

void TitleListUI::onInitializeItem(const Ref<SceneObject>& node, int index) {
  const Item& title = *shown[static_cast<size_t>(index)];
  const TitleItemMono& cell = *node->Get<TitleItemMono>();
  cell.mTitleName->Set(title.Name);
  cell.mTitleDec->Set(title.Desc);
  cell.mTitleIcon->SetSprite(ItemFacts::Icon(title.ID));
  const bool mine = IsMine(title.ID), worn = title.ID == Worn();
  // The three conditions exclude each other and leave no gap, so a row shows exactly one button.
  cell.mEquipBtn->SetShow(mine && !worn);
  cell.mUnloadEquipBtn->SetShow(mine && worn);
  cell.mLockBtn->SetShow(!mine);
  cell.mEquipBtn->BindClick([id = title.ID] { ServerAPI::ItemOp(Wear, id, 0, 0); });
  cell.mUnloadEquipBtn->BindClick([id = title.ID] { ServerAPI::ItemOp(TakeOff, id, 0, 0); });
  cell.mLockBtn->BindClick(LookForMore);
}
