/*
 * Keeps the player's plate in step with his cached data. At the start it registers for changes of
 * role, equipment and configuration, and then draws each part once itself. The cards are also
 * looked through by a timer, since the passing of time alone can end one.
 */
#include "lobby/RolePanel.h"

#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "ui/ItemFacts.h"
#include "ui/PointShowInfoUI.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<RolePanel> registered;

void RolePanel::OnStarted() {
  constexpr double LookAgain = 30;  // cards run out by the clock
  GameDelegateMgr::RegRoleInfoChange(*this, [this] { RefreshCharacter(); });
  GameDelegateMgr::RegEquipChange(*this, [this] { RefreshHead(); });
  GameDelegateMgr::RegConfigChange(*this, [this] { ConfigChangeCallBack(); });
  Every(*this, LookAgain, LookAgain, [this] { ConfigChangeCallBack(); });
  RefreshCharacter();
  RefreshHead();
  ConfigChangeCallBack();
}

void RolePanel::RefreshCharacter() {
  constexpr int DigitStyle = 1;
  const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
  const auto show = [](Text& text, Image& bar, int value, int limit) {
    text.Set(Format("{}/{}", value, limit));
    // A limit of 0 gives a full bar instead of a division by zero; 30 of 120 fills a quarter.
    bar.SetFill(limit > 0 ? static_cast<float>(value) / static_cast<float>(limit) : 1);
  };
  mPlayerName->Set(Plain(role.name));
  UIService::GetNumberSpriteName2(std::to_string(role.level), mLevelPerent, DigitStyle);
  show(*mExp, *mExpFill, role.exp, role.upExp);
  show(*mStepExp, *mStepFill, role.stepExp, role.stepUpExp);
  mStepPerent->SetActive(role.step > 0);
  mStepImg->SetSprite(UIService::GetUISprite(UIService::GetStepSpriteName(role.step)));
  // A title without a picture hides the node, so that the picture of an earlier title does not
  // stay.
  auto title = ItemFacts::Icon(ToInt(role.title));
  mPlayerTitleName->Object().SetActive(title != nullptr);
  if (title) mPlayerTitleName->SetSprite(std::move(title));
}

void RolePanel::RefreshHead() { UITool::DrawHead(mPersonIcon, *GameCache::GameUserInfo->roleInfo); }

// "120001,5;120002,1767600000": for some fights, or until a time.
void RolePanel::ConfigChangeCallBack() {
  if (mBuffs.empty()) return;
  std::vector<int> cards;
  const std::string held = GameCache::GameUserInfo->roleConfig["eacBuff"].String();
  for (const std::string_view entry : Split(held, ";")) {
    const auto parts = Split(entry, ",");
    const Item* const card = Item::GetItemByID(ToInt(parts[0]));
    if (!card || parts.size() < 2) continue;
    const auto kind = static_cast<TbItemSubType2>(card->Subtype2);
    const bool timed = kind == TbItemSubType2::经验卡持续时间 || kind == TbItemSubType2::金币卡持续时间;
    // The second number is an end time for the two timed kinds and a count for the others:
    // "120001,5" as a counted card stays because 5 >= 1, while a timed one stays until the
    // synchronised clock has passed its number.
    if (ToLong(parts[1]) >= (timed ? SystemTime::syncTimeSecond() : 1)) cards.push_back(card->ID);
  }
  // New entries are copies of the first, which is why an empty list returns early. The list never
  // shrinks; the loop below hides what is left over.
  while (mBuffs.size() < cards.size()) {
    SceneObject& first = mBuffs[0]->Object();
    mBuffs.push_back(SceneObject::Copy(first, first.Parent())->Get<PointShowInfoUI>());
  }
  for (size_t i = 0; i < mBuffs.size(); ++i) {
    mBuffs[i]->Object().SetActive(i < cards.size());
    if (i >= cards.size()) continue;
    mBuffs[i]->PoitItemID = cards[i];
    mBuffs[i]->Get<Image>()->SetSprite(ItemFacts::Icon(cards[i]));
  }
}
