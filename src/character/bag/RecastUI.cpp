/*
 * Lists the owned weapons and draws new skills for the chosen one at a price that depends on its
 * type and stars. Refresh rebuilds the list and LoadWeaponInfo redraws the weapon and its price. A
 * draw runs from Recast through the server's reply, ChangeSkill and ChangeEffect to EndChange.
 * Meanwhile `drawnFor` holds the weapon being drawn for, so that its new skills aren't shown
 * before the effect is over.
 */
#include "character/bag/RecastUI.h"

#include "data/ChipRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "figures/TryOn.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemDetails.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<RecastMono> registered;
static const Screens::Is screen("RecastUI", [](int weapon) { RecastUI::Show(weapon); });

void RecastUI::Show(int weapon, std::function<void()> closeBack) {
  if (Instance) Instance->Close();  // it shows what it was opened for
  Open("recast", [=](RecastUI& window) { window.chosen = weapon, window.closeBack = closeBack; }, {.once = true});
}

void RecastUI::OnStarted() {
  View->mBack->BindClick([this] {
    CloseByScale([this] {
      // Runs before Close(), so this window still exists while the callback does its work.
      if (closeBack) closeBack();
      Close();
    });
  });
  WaitToEnable(View->mBack);
  View->mRecast->BindClick([this] { AskAndRecast(); });
  View->mList->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const int weapon = weapons[static_cast<size_t>(index)];
    const Ref<ShowItemBaseMono> cell = node->Get<ShowItemBaseMono>();
    cell->Refresh(weapon, 1, 0);
    cell->SetChosen(weapon == chosen);
    cell->BindClick([this, weapon] {
      chosen = weapon;
      View->mList->Refresh();
      LoadWeaponInfo();
    });
  });
  // Items and currency change what can be paid, so both lead to Refresh. A change of config only
  // redraws the chosen weapon.
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { Refresh(); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { Refresh(); });
  GameDelegateMgr::RegConfigChange(*this, [this] { LoadWeaponInfo(); });
  View->mModel->Show();
  View->mList->FlyIn();
  Refresh();
  OpenByFade(0.6f);
  OpenByScale();
}

void RecastUI::Refresh() {
  weapons.clear();
  for (const RoleItem& owned : GameCache::GameUserInfo->roleItemList)
    if (const Item* const item = Item::GetItemByID(owned.itemId);
        item && owned.num > 0 && item->Is(TbItemSubType1::武器))
      weapons.push_back(owned.itemId);
  // Keeps the choice while that weapon is still owned; otherwise takes the first, or 0 when there
  // is none.
  if (std::ranges::find(weapons, chosen) == weapons.end()) chosen = weapons.empty() ? 0 : weapons.front();
  View->mList->Init(static_cast<int>(weapons.size()));
  LoadWeaponInfo();
}

const RecastNeed* RecastUI::CurrentNeed() const {
  const Item* const weapon = Item::GetItemByID(chosen);
  // A row fits only if both type and stars match. Without a weapon no row does, and the result is
  // null.
  for (const RecastNeed& row : GameCache::RecastNeedDatas)
    if (weapon && row.Type == weapon->Subtype2 && row.Star == weapon->Color) return &row;
  return nullptr;
}

void RecastUI::LoadWeaponInfo() {
  View->mModel->ChangeAnimation(chosen);
  View->mName->Set(ItemFacts::Name(chosen));
  // Skips the weapon being drawn for, whose skills may already have changed. With no weapon at all
  // both are 0, and nothing is looked up either.
  if (chosen != drawnFor) ItemDetails::OfOwn(chosen).ShowSkills(View->mSkills);
  const RecastNeed* const price = CurrentNeed();
  // Without a price the weapon can't be recast, so the button goes and both amounts are cleared.
  View->mRecast->SetShow(price != nullptr);
  const auto cost = [](int item, int needed) {
    // With 5 needed and 3 owned the 5 is red; with 5 owned it is plain. The number shown is the
    // price, not the stock.
    return ItemFacts::Owned(item) < needed ? Format("<color=red>{}</color>", needed) : std::to_string(needed);
  };
  View->mStoneNum->Set(price ? cost(price->ItemId, price->ItemNum) : "");
  View->mGoldNum->Set(price ? cost(static_cast<int>(Item_ID::金币), price->GoldNum) : "");
  if (price) View->mStone->SetSprite(ItemFacts::Icon(price->ItemId));
}

static bool HasStones(const RecastNeed& price) { return ItemFacts::Owned(price.ItemId) >= price.ItemNum; }
static bool HasGold(const RecastNeed& price) {
  return ItemFacts::Owned(static_cast<int>(Item_ID::金币)) >= price.GoldNum;
}

void RecastUI::GuiderRecast() {
  const RecastNeed* const price = CurrentNeed();
  if (!price) return;
  if (!HasStones(*price)) return Msg::ShowMsgErr("洗练石不足!");
  if (!HasGold(*price)) return Msg::ShowMsgErr("金币不足!");
  Recast();
}

void RecastUI::AskAndRecast() {
  const RecastNeed* const price = CurrentNeed();
  if (!price) return;
  // Stones are checked before gold, so if both are short only the question about stones appears.
  if (!HasStones(*price))
    return TishiSelectUI::Show("背包内材料不足，无法洗练。是否需要跳转到商城购买洗练石？", [] {
      constexpr int Props = 4;
      Screens::Open("ShopUI2", Props);
    });
  if (!HasGold(*price))
    return TishiSelectUI::Show("金币不足，是否前往充值兑换？", [] { TishiSelectUI::ShowOK("抱歉，该功能未开放"); });
  Recast();
}

void RecastUI::Recast() {
  // One draw at a time: a second would overwrite `drawnFor` while the first still needs it.
  // EndChange enables the button again.
  View->mRecast->SetButtonEnable(false);
  drawnFor = chosen;
  FightLinkUtil::Send("RandomGetSkill", Json::Of({{"ciid", chosen}}),
                      {*this, [this](const Reply& reply) {
                         // A failed draw must end here too, or the button would stay disabled and
                         // this weapon's skills hidden.
                         if (!reply) return EndChange();
                         ChangeSkill(reply.json["skillId"].Int(), reply.json["grenadeSkillID"].Int());
                         ChangeEffect();
                       }});
}

// They are paid for: the weapon has them whatever the player does next.
void RecastUI::ChangeSkill(int special, int grenade) {
  FightLinkUtil::Send("ReplaceEquipSkill",
                      Json::Of({{"ciid", drawnFor}, {"skillId", special}, {"grenadeSkillID", grenade}}),
                      [](const Reply&) {});
}

void RecastUI::ChangeEffect() {
  constexpr double Drawing = 1.5;
  const Ref<SceneObject> effect = EffectRecoveryManager::GetEffectObject("Light_xl_eff");
  constexpr float OverBoth = 2.4f;
  EffectRecoveryManager::ShowOn(View->mNewSkills, effect, Vec3(0), Vec3(0), OverBoth);
  // Ends the draw 1.5 seconds after the effect starts. The effect is checked because it may be
  // gone by then.
  After(Drawing, [this, effect] {
    if (effect) effect->SetActive(false);
    EndChange();
  });
}

void RecastUI::EndChange() {
  // Cleared before LoadWeaponInfo, which would otherwise still leave out the skills of this
  // weapon.
  drawnFor = 0;
  LoadWeaponInfo();
  View->mRecast->SetButtonEnable(true);
}
