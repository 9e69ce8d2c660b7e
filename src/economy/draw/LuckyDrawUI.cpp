/*
 * Runs the window where keys are spent on chests. OnStarted lists the keys and opens a tab, and
 * Choose then brings that key's chest and its costs. Draw either offers more keys or goes on to
 * GetReward, which asks the server, plays the opening if wanted and hands the answer to
 * loadRewardItem. DrawResults turns the prizes up and calls Present for each. From the request
 * until the last prize is shown, `unseen` holds back what arrives, so that leaving early can still
 * show it.
 */
#include "economy/draw/LuckyDrawUI.h"

#include "core/TimeAction.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "data/TextRows.h"
#include "economy/TishiBuyUI.h"
#include "economy/draw/BoxNpcController.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/NewGuiderUI.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<LuckyDrawUIMono> view;
static const Screens::Is screen("LuckyDrawUI", LuckyDrawUI::Show);

static constexpr int Ten = 10;

// Null if the shop has no row for the item. The pointer leads into GameCache::Shops, so don't keep
// it beyond a change of that list.
static const Shop* OfferOf(int item) {
  const auto shop = std::ranges::find(GameCache::Shops, item, &Shop::ItemId);
  return shop == GameCache::Shops.end() ? nullptr : &*shop;
}

void LuckyDrawUI::Show(int ItemID) {
  // With the window open, the call does nothing, and its wish for a key is dropped too.
  if (Instance) return;
  if (ItemID < 1 && NewGuiderUI::IsOpen()) ItemID = static_cast<int>(Item_ID::军备锤);
  UISingleton::Open("luckydraw", [=](LuckyDrawUI& window) { window.first = ItemID; }, {.once = true});
}

// "70002,hammer,BoxNpc;71009,..."; those whose key can neither be had nor bought now aren't offered.
std::vector<LuckyDrawUI::Key> LuckyDrawUI::Keys() {
  constexpr int Row = 47;
  const Config* const row = GameCache::Config.Find(Row);
  std::vector<Key> keys;
  // Without the row, the text counts as empty.
  for (const std::string_view entry : Split(row ? std::string_view(row->context) : std::string_view(), Semicolons)) {
    const auto fields = Split(entry, Commas);
    const Item* const item = Item::GetItemByID(ToInt(fields[0]));
    if (!item) continue;
    const Shop* const shop = OfferOf(item->ID);
    // A key without a shop row stays in the list, owned or not. One whose sale is over stays only
    // while the player has at least one.
    if (shop && !shop->OnSale() && ItemFacts::Owned(item->ID) < 1) continue;
    // An entry "70002,hammer" gets the model BoxNpc; without the second field the icon is empty,
    // and OnStarted takes the item's own.
    keys.push_back({item->ID, item->FuncParam, fields.size() > 1 ? std::string(fields[1]) : std::string(),
                    fields.size() > 2 ? std::string(fields[2]) : std::string("BoxNpc")});
  }
  return keys;
}

const LuckyDrawUI::Key& LuckyDrawUI::Chosen() const {
  // No choice (-1) counts as the first tab. `at` throws on an empty list, which is why ShowCosts,
  // ShowPool and Draw look at `keys` first.
  return keys.at(static_cast<size_t>(std::max(0, View->mTypeMenuList->Chosen())));
}

void LuckyDrawUI::OnStarted() {
  // Leaving in the middle of a draw hands over what wasn't shown yet, before the window starts to
  // close.
  View->Back->BindClick([this] {
    unseen.ShowRest();
    CloseAnimation([this] { Close(); });
  });
  View->ItemAdd->BindClick([] { Screens::Open("RechargeUI"); });
  for (const Ref<UIWrapper>& single : {View->BoxBtn, View->one}) single->BindClick([this] { Draw(1); });
  View->ten->BindClick([this] { Draw(Ten); });
  View->wenhao->BindClick([this] { ShowPool(); });
  View->mInToOutBtn->BindClick([this] { ShowTypes(true); });
  View->mOutToInBtn->BindClick([this] { ShowTypes(false); });
  for (const Ref<UIWrapper>& way : {(*View->TextThshi)["Cover"], View->TextThshiRootClose})
    way->BindClick([this] { View->TextThshi->Hide(); });
  View->ModelShowClose->BindClick([this] { View->ModelShow->SetActive(false); });
  // ModelShow is passed as the cover: while Present has it open, the next prize waits. Going away
  // also resets the chest, and once more repeats the last count.
  View->GetItem->Bind(
      [this] {
        View->GetItem->Object().SetActive(false);
        if (BoxNpcController::Instance) BoxNpcController::Instance->RestartBox();
      },
      [this] { Draw(lastCount); }, View->ModelShow);
  // The toggle says skip and the cache says play, so the value is negated both ways.
  View->mSkip->Set(!GameCache::isPlayAnimation);
  View->mSkip->changed.Add(*this, [](bool skip) { GameCache::isPlayAnimation = !skip; });
  // Keys spent or bought change which costs can be paid, and so their colours.
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { ShowCosts(); });

  keys = Keys();
  std::vector<std::string> names;
  for (const Key& key : keys) names.push_back(ItemFacts::Name(key.item));
  View->mTypeMenuList->SetCaptions(names);
  // Tab i belongs to keys[i]; Choose and Chosen count on the same order.
  for (size_t i = 0; i < keys.size(); ++i) {
    auto icon = keys[i].icon.empty() ? nullptr : UIService::GetUISprite(keys[i].icon);
    if (!icon) icon = ItemFacts::Icon(keys[i].item);
    View->mTypeMenuList->Object().Child(i)->Find("Icon")->Get<Image>()->SetSprite(std::move(icon));
  }
  // Without a wish: of those that are sold now, the one that came into the shop last.
  const auto since = [](const Key& key) {
    // Pairs compare the sale first and the date second: a key on sale since May beats one from
    // June that is no longer sold. A date that can't be parsed counts as the default DateTime.
    const Shop* const shop = OfferOf(key.item);
    return std::pair(shop && shop->OnSale(), shop ? TimeAction::Parse(shop->UpTime).value_or(DateTime()) : DateTime());
  };
  auto wanted = std::ranges::find(keys, first, &Key::item);
  // Also reached when a key was wished for that isn't in the list.
  if (wanted == keys.end()) wanted = std::ranges::max_element(keys, {}, since);
  View->mTypeMenuList->Open([this](int tab) { Choose(tab); }, static_cast<int>(wanted - keys.begin()));
  OpenAnimation();
}

void LuckyDrawUI::ShowTypes(bool all) {
  View->mInObj->SetActive(!all);
  View->mOutObj->SetActive(all);
}

void LuckyDrawUI::Choose(int tab) {
  ShowTypes(false);
  // Taken from the tab, where OnStarted has already settled between the named icon and the item's
  // own.
  View->mCurTypeImage->SetSprite(
      View->mTypeMenuList->Object().Child(static_cast<size_t>(tab))->Find("Icon")->Get<Image>()->sprite);
  OnLoadBoxNpc(Chosen().model);
  View->LuckyNumNum->SetItem(Chosen().item);
  ShowCosts();
}

// Another chest has to arrive first.
void LuckyDrawUI::OnLoadBoxNpc(const std::string& modelName) {
  constexpr double Arrives = 4;
  // Keys that share a model switch without a wait.
  if (modelName == m_vModelName) return;
  m_vModelName = modelName;
  // Nothing can be drawn or topped up for the four seconds until the new chest stands there.
  SetButtonCanClick(false);
  View->mChest->ShowModel(Format("Model/Models/{}.rs", modelName));
  After(Arrives, [this] { SetButtonCanClick(true); });
}

void LuckyDrawUI::ShowCosts() {
  if (keys.empty()) return;
  const int owned = ItemFacts::Owned(Chosen().item);
  // With three keys, X1 appears in #E6CF89FF and X10 in #FF6D6DFF.
  const auto cost = [owned](int count) {
    return Format("<color={}>X{}</color>", std::string_view(owned >= count ? "#E6CF89FF" : "#FF6D6DFF"), count);
  };
  View->oneValue->Set(cost(1));
  View->tenValue->Set(cost(Ten));
}

void LuckyDrawUI::ShowPool() {
  constexpr int Rule = 114;
  if (keys.empty()) return;
  View->TextThshi->Show();
  View->mRule->Set(Ruleread::TextOf(Rule));
  std::vector<RewardShowData> prizes;
  // Only what the player's sex can win from the chosen key's pool.
  for (const Armament& row : GameCache::luckyDraws)
    if (row.Sxe == Role::Sex() && row.Type == Chosen().pool) prizes.push_back({row.Item, row.Num, row.day});
  // The list is captured by copy, since cells may be filled after this method has returned.
  View->mPool->SetOnInitializeItem([prizes](const Ref<SceneObject>& node, int index) {
    const RewardShowData& prize = prizes[static_cast<size_t>(index)];
    const Ref<ShowItemBaseMono> cell = node->GetBelow<ShowItemBaseMono>();
    cell->Refresh(prize);
    // A count other than 1 goes before the time: three of a permanent item read （X3）, a single one
    // （永久）, and a single one for 7 days （7天）.
    cell->mItemTime->SetText(prize.ItemNum != 1     ? Format("（X{}）", prize.ItemNum)
                             : prize.ItemTime == -1 ? "（永久）"
                                                    : Format("（{}天）", prize.ItemTime));
  });
  View->mPool->Init(static_cast<int>(prizes.size()));
}

void LuckyDrawUI::SetButtonCanClick(bool on) {
  // Back isn't among them, so the player can leave while the chest is busy.
  for (const Ref<UIWrapper>& button : {View->BoxBtn, View->one, View->ten, View->ItemAdd}) button->SetButtonEnable(on);
  AnimationOk = on;
}

void LuckyDrawUI::Draw(int count) {
  // Exactly as many keys as the count are enough; without any kinds of key, a click does nothing.
  if (!keys.empty()) ItemFacts::Owned(Chosen().item) < count ? ShowJunbeiBuzu() : GetReward(count);
}

void LuckyDrawUI::ShowJunbeiBuzu() { TishiBuyUI::Show(OfferOf(Chosen().item)); }

void LuckyDrawUI::GetReward(int count) {
  constexpr int Request = 4;
  constexpr double Opening = 2.5;
  // Kept for the button that draws once more, for its caption, and for Present, which treats a
  // single draw differently.
  lastCount = count;
  // Has to come before the request, or gains that arrive ahead of the answer would pop up and give
  // the prizes away.
  unseen.Await();
  if (GameCache::isPlayAnimation) View->GetItem->Object().SetActive(false);
  ServerAPI::GiftOPDraw(Request, Chosen().item, count, {*this, [this](const Reply& reply) {
                                                          const std::string its = reply["it"].String();
                                                          // A failed or empty answer ends the wait, and
                                                          // anything held back is shown at once.
                                                          if (!reply || its.empty()) return unseen.ShowRest();
                                                          if (!GameCache::isPlayAnimation) return loadRewardItem(its);
                                                          // Off until the results appear, so no second draw
                                                          // starts during the opening.
                                                          SetButtonCanClick(false);
                                                          if (BoxNpcController::Instance)
                                                            BoxNpcController::Instance->OpenBox();
                                                          // Also while another window covers this one.
                                                          After(Opening, [=, this] {
                                                            SetButtonCanClick(true);
                                                            loadRewardItem(its);
                                                          });
                                                        }});
}

void LuckyDrawUI::loadRewardItem(const std::string& its, const std::function<void()>& callBack) {
  const std::vector<Prize> list = Prize::Read(its);
  const bool turned = std::ranges::any_of(list, [](const Prize& prize) { return prize.instead.ItemId != 0; });
  // `unseen` is forgotten only after the last prize. Until then Back can still show the gains, and
  // the message about converted items waits for the same moment.
  View->GetItem->Show(
      list, lastCount == 1 ? "再砸一次 X 1" : "再砸十次 X 10", [this](const Prize& prize) { Present(prize); },
      [this, turned] {
        unseen.Forget();
        if (turned) Msg::ShowMsgColor("以下物品已永久拥有现转化为对等的钻石金币！", {{"钻石金币", 3}});
      });
  // Runs as soon as the turning up has begun, without waiting for its end.
  if (callBack) callBack();
}

// Something to wear for good is worth a look.
void LuckyDrawUI::Present(const Prize& prize) {
  const Item* const item = Item::GetItemByID(prize.item.ItemId);
  // Only equipment from a draw of ten that is kept for good (negative time) and wasn't converted
  // gets this look; one with 7 days doesn't.
  if (lastCount == 1 || !item || !UITool::GetItemIsEquip(*item) || prize.item.ItemTime >= 0 || prize.instead.ItemId)
    return;
  View->ModelShow_Name->Set(item->Name + "<color=#FBC23BFF>（永久）</color>");
  // This is the cover DrawResults watches, so the remaining prizes stay down until it is closed.
  View->ModelShow->SetActive(true);
  EffectRecoveryManager::ShowOn(View->ModelShow, EffectRecoveryManager::GetEffectObject("Best_reward"));
  LoadModelShow(*item);
  // The way to close it appears after a second; the draw stands still at least that long.
  View->ModelShowClose->Hide();
  After(1, [this] { View->ModelShowClose->Show(); });
}

void LuckyDrawUI::LoadModelShow(const Item& item) {
  View->ModelShow_ModelImg->Show();
  View->ModelShow_ModelImg->ChangeAnimation(item.ID);
}
