#include "character/chips/RuneSureUI.h"

#include "character/chips/Chips.h"
#include "character/chips/RuneInfoUI.h"
#include "data/Item.h"
#include "engine/ui/widgets.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"

namespace {

const RegisterComponent<RuneSureMono> view;
const RegisterComponent<SaleBagItemMono> saleView;

struct Quality {
  const char* grade;
  Colour colour;
};
constexpr Quality Qualities[] = {{"B", Colour::Bytes(86, 100, 155)},
                                 {"A", Colour::Bytes(47, 158, 68)},
                                 {"S", Colour::Bytes(0, 153, 255)},
                                 {"SS", Colour::Bytes(204, 0, 255)},
                                 {"SSS", Colour::Bytes(252, 148, 1)}};

}  // namespace

void RuneSureUI::Show(Kind kind, int chip, std::function<void()> action) {
  Open("runesure", [=](RuneSureUI& window) { window.kind = kind, window.chip = chip, window.action = action; },
       {.once = true});
}

void RuneSureUI::OnStarted() {
  constexpr const char* Captions[] = {"装备", "卸载", "放入", "出售"};
  const Item& item = *Item::GetItemByID(chip);
  const Quality& quality = Qualities[std::clamp(item.Color, 1, 5) - 1];
  View->Icon->SetSprite(ItemFacts::Icon(chip));
  View->Name->Set(item.Name);
  View->Grade->Set(Format("({})", std::string_view(quality.grade)));
  View->Grade->SetColour(quality.colour);
  View->Pro->Set(RuneInfoUI::Instance->RuneProMsg(item));
  for (size_t i = 0; i < View->Stars.size(); ++i) View->Stars[i]->SetActive(static_cast<int>(i) < item.Color);
  View->mButtonText->Set(Captions[kind - 1]);
  View->mClose->BindClick([this] { Close(); });
  View->Button->BindClick([this] {
    Close();
    action();
  });
}

void SaleBagItemUI::Show(int chip, int owned, std::function<void()> sold) {
  Open("salebagitemui", [=](SaleBagItemUI& window) { window.chip = chip, window.owned = owned, window.sold = sold; },
       {.once = true});
}

void SaleBagItemUI::OnStarted() {
  SetNumber(owned);
  View->InputNum->changed.Add(*this, [this](const std::string& text) {
    const auto typed = ParseInt(text);
    if (typed && *typed >= 1 && *typed <= owned) SetNumber(static_cast<int>(*typed));
  });
  View->Reduce->BindClick([this] { SetNumber(std::max(1, num - 1)); });
  View->Add->BindClick([this] { SetNumber(std::min(owned, num + 1)); });
  View->Cancel->BindClick([this] { Close(); });
  View->OK->BindClick([this] { Sell(); });
}

void SaleBagItemUI::SetNumber(int next) {
  num = next;
  View->InputNum->Set(std::to_string(num));
  View->Msg->Set(Format("<color=#FFF300EE>{}</color>出售{}个该芯片吗?", Item::GetItemByID(chip)->SalePrice * num, num));
}

void SaleBagItemUI::Sell() {
  if (ParseInt(View->InputNum->text) != num) return Msg::ShowMsgErr("出售数量输入有误，请重新输入！");
  Chips::Ask("SaleItem", Json::Of({{"ciid", chip}, {"num", num}}), {*this, [this](const Reply& reply) {
                                                                      if (!reply) return;
                                                                      Msg::ShowMsgSucc("出售成功！");
                                                                      Close();
                                                                      sold();
                                                                    }});
}
