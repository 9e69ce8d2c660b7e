/*
 * Shows one chip with its picture, grade, stars and bonus beside a button whose act the caller
 * supplies, and asks how many of an owned chip to sell. Both windows get their data in the set-up
 * passed to Open, and OnStarted relies on it. The sale window keeps the accepted amount in num and
 * sends it to the server only while the input field agrees with it. Its caller's action runs after
 * a successful sale.
 */
#include "character/chips/RuneSureUI.h"

#include "character/chips/Chips.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/ui/widgets.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"

namespace {

const RegisterComponent<RuneSureMono> view;
const RegisterComponent<SaleBagItemMono> saleView;

ENUM(Rune_ProColor, B = 1, A, S, SS, SSS, H)  // by the item's quality
constexpr Colour Colours[] = {{1, 1, 1, 1}, {0, 1, 0, 1}, {0, 0.6f, 1, 1}, {0.8f, 0, 1, 1}, Colour::Bytes(252, 148, 1)};

}  // namespace

void RuneSureUI::Show(int tp, const CharacterItem& ci, const CharacterRune& cr, std::function<void()> callBack) {
  const auto setUp = [=](RuneSureUI& window) {
    window.type = tp, window.cItem = ci, window.cRune = cr, window.btnAction = callBack;
  };
  Open("runesure", setUp, {.once = true});
}

void RuneSureUI::OnStarted() {
  constexpr const char* Captions[] = {"装备", "卸载", "放入", "出售"};
  // An ItemID of 0 means that cItem is empty, and the chip and its value come from cRune instead.
  const bool isOwned = cItem.ItemID != 0;
  const Item& item = GameCache::Items[isOwned ? cItem.ItemID : cRune.RuneID];
  View->Icon->SetSprite(ItemFacts::Icon(item.ID));
  View->Name->Set(item.Name);
  View->Grade->Set(Format("({})", EnumName(static_cast<Rune_ProColor>(item.Color))));
  // Quality counts from 1 and the array from 0, so quality 2 takes Colours[1]. Quality 6 has a
  // name but no colour here, and its text keeps the one from the view.
  if (item.Color >= 1 && item.Color <= std::ssize(Colours)) View->Grade->SetColour(Colours[item.Color - 1]);
  View->Pro->Set(Chips::Gives(item, isOwned ? cItem.RuneAttValue : cRune.ProValue));
  for (size_t i = 0; i < View->Stars.size(); ++i) View->Stars[i]->SetActive(static_cast<int>(i) < item.Color);
  if (type >= Wear && type <= Sell) View->mButtonText->Set(Captions[type - 1]);
  View->mClose->BindClick([this] { Close(); });
  View->Button->BindClick([this] {
    Close();
    if (btnAction) btnAction();
  });
}

void SaleBagItemUI::Show(const RoleItem& chaItem, std::function<void()> action) {
  Open("salebagitemui", [=](SaleBagItemUI& window) { window.chaItem = chaItem, window.action = action; },
       {.once = true});
}

void SaleBagItemUI::OnStarted() {
  SetNumber(chaItem.num);
  View->InputNum->changed.Add(*this, [this](const std::string& text) {
    const auto typed = ParseInt(text);
    // Anything outside 1 to the owned amount leaves num as it was: with 5 owned, typing 9 over a 3
    // keeps num at 3 while the field reads 9.
    if (typed && *typed >= 1 && *typed <= chaItem.num) SetNumber(static_cast<int>(*typed));
  });
  View->Reduce->BindClick([this] { SetNumber(std::max(1, num - 1)); });
  View->Add->BindClick([this] { SetNumber(std::min(chaItem.num, num + 1)); });
  View->Cancel->BindClick([this] { Close(); });
  View->OK->BindClick([this] { Sell(); });
}

void SaleBagItemUI::SetNumber(int next) {
  num = next;
  View->InputNum->Set(std::to_string(num));
  View->Msg->Set(
      Format("<color=#FFF300EE>{}</color>出售{}个该芯片吗?", GameCache::Items[chaItem.itemId].SalePrice * num, num));
}

void SaleBagItemUI::Sell() {
  // Refuses when the field holds another number than num, such as that 9, or no number at all, so
  // the amount sent is the one he reads.
  if (ParseInt(View->InputNum->text) != num) return Msg::ShowMsgErr("出售数量输入有误，请重新输入！");
  Chips::Ask("SaleItem", Json::Of({{"ciid", chaItem.itemId}, {"num", num}}), {*this, [this](const Reply& reply) {
                                                                                if (!reply) return;
                                                                                Msg::ShowMsgSucc("出售成功！");
                                                                                Close();
                                                                                if (action) action();
                                                                              }});
}
