/*
 * Registers the views that windows share and fills the name plate, whose title node shows only if
 * the title is a known item.
 */
#include "ui/MenuViews.h"

#include "data/ArtResource.h"
#include "data/Item.h"
#include "ui/UIService.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<TextImgCommonMono> lists;
static const RegisterComponent<CommonMenuMono> tab;
static const RegisterComponent<FightNameMono> plate;
static const RegisterComponent<BagMenuMono> bagTab;

void FightNameMono::Fill(const std::string& name, int title) const {
  fName->SetText(Plain(name));
  const Item* const badge = Item::GetItemByID(title);
  fTitleName->SetShow(badge != nullptr);
  // A badge without a picture leaves the node's present sprite alone.
  if (auto picture = badge ? UIService::GetUISprite(ArtUrl(badge->Icon)) : nullptr) fTitleName->SetSprite(picture);
}
