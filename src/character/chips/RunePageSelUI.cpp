/*
 * Lists the pages on offer, owned or not, to choose, rename or buy, and has a second window that
 * asks for a page's new name. Changes go through Chips::Ask, which stores the pages of the reply
 * first, so the callbacks only redraw from the cache. Choosing and renaming share one command and
 * differ in `tp`. BuyPage needs no window of its own, which is why RuneInfoUI can start it too.
 */
#include "character/chips/RunePageSelUI.h"

#include "character/chips/Chips.h"
#include "character/chips/RuneInfoUI.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/ui/widgets.h"
#include "ui/Msg.h"
#include "ui/Price.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<RunePageSelItem> row;
const RegisterComponent<RunePageSelMono> view;
const RegisterComponent<ModRunePageNameMono> nameView;

enum { Rename = 1, Choose };

void RefreshScreens() {
  if (RuneInfoUI::Instance) RuneInfoUI::Instance->RefreachInfo();
}

}  // namespace

void RunePageSelUI::Show(int kind, int page, std::function<void(const std::string&)> callback) {
  Open("runepagesel",
       [=](RunePageSelUI& window) { window.RuneType = kind, window.shown = page, window.callback = callback; },
       {.once = true});
}

void RunePageSelUI::OnStarted() {
  View->Back->BindClick([this] {
    if (callback) callback("");
    Close();
  });
  View->Content->SetOnInitializeItem([this](const auto& node, int index) { FillRow(node, index); });
  Refresh();
}

void RunePageSelUI::Refresh() { View->Content->Init(static_cast<int>(GameCache::runepageopeninfos.size())); }

void RunePageSelUI::FillRow(const Ref<SceneObject>& node, int index) {
  // The index is only a position in the table; pages are known by the ID of the row found there.
  const int number = std::next(GameCache::runepageopeninfos.begin(), index)->ID;
  const CharacterRunePage* const page = Chips::Page(number);
  // No page means that the player doesn't own it: the row gets a name made from its number, and
  // the unlock button in place of the edit button.
  const std::string name = page ? page->PageName : Format("芯片页{}", number);
  const RunePageSelItem& cell = *node->Get<RunePageSelItem>();
  cell.Name->Set(Plain(name));
  cell.Sel->SetActive(number == shown);
  cell.UnlockPageBtn->SetShow(page == nullptr);
  cell.EditPageBtn->SetShow(page != nullptr);
  cell.EditImg->SetShow(page && number != shown);
  // Any locked row offers the next page and not its own: with pages 1 and 2, pressing row 5 offers
  // page 3.
  cell.UnlockPageBtn->BindClick([] { BuyPage(); });
  cell.EditImg->BindClick([this, number] { Choose(number); });
  cell.EditPageBtn->BindClick([this, number, name] {
    ModRunePageNameUI::Show(number, name, [self = Ref(this)](const std::string&) {
      if (self) self->Refresh();
      RefreshScreens();
    });
  });
}

// The chosen page counts in fights.
void RunePageSelUI::Choose(int page) {
  // The `::` is needed, since inside the class Choose names this method and not the value.
  Chips::Ask("ChangeRunePageName", Json::Of({{"tp", ::Choose}, {"page", page}, {"name", ""}}),
             {*this, [this, page](const Reply& reply) {
                if (!reply) return;
                if (RuneType == 1 && RuneInfoUI::Instance) RuneInfoUI::Instance->RuneEquipShow(page);
                Close();
              }});
}

void RunePageSelUI::BuyPage() {
  // The purchase isn't tied to a window, so its reply is handled even if the one it began in has
  // closed; hence the test of Instance below.
  static const Scope always;
  const int number = Chips::NextPage();
  // The table ends where no more pages are sold, so a missing row means that he has them all.
  const RunePageOpenInfo* const offer = GameCache::runepageopeninfos.Find(number);
  if (!offer) return Msg::ShowMsgErr("没有更多的芯片页了！");
  AskToPay(always, {static_cast<int>(Item_ID::钻石), offer->PriceNum}, "开启新的芯片页么？", [number] {
    Chips::Ask("OpenRunePage", Json::Of({{"page", number}}), {always, [](const Reply& reply) {
                                                                if (!reply) return;
                                                                Msg::ShowMsgSucc("恭喜你解锁成功！");
                                                                RefreshScreens();
                                                                if (Instance) Instance->Refresh();
                                                              }});
  });
}

void ModRunePageNameUI::Show(int page, const std::string& name, std::function<void(const std::string&)> action) {
  // Set while opening, because OnStarted already puts `oldName` into the field.
  Open("runepagename",
       [=](ModRunePageNameUI& window) { window.page = page, window.oldName = name, window.action = action; },
       {.once = true});
}

void ModRunePageNameUI::OnStarted() {
  View->InputName->Set(oldName);
  View->InputName->ended.Add(*this, [this](const std::string& text) { Check(text); });
  View->CancelBtn->BindClick([this] { Close(); });
  View->SureBtn->BindClick([this] { Confirm(); });
}

void ModRunePageNameUI::Check(const std::string& text) {
  if (text.empty()) return Msg::ShowMsgErr("名字不能为空！！");
  // Spaces at the ends don't count towards the limit: " abc " counts as 3.
  if (CharacterCount(Trim(text)) <= LongestName) {
    newName = text;
    return;
  }
  Msg::ShowMsgColor("芯片页名字不可超过7个汉字，请从新输入",
                    {{"芯片页名字不可超过", 1}, {"7", 6}, {"个汉字，请从新输入", 1}});
  View->InputName->Set(oldName);
}

void ModRunePageNameUI::Confirm() {
  // Ending the edit has the field report its text to Check, the one place that sets `newName`, so
  // it must come before the test below.
  View->InputName->EndEdit();  // the key leaves him writing
  if (newName.empty()) return;
  Chips::Ask("ChangeRunePageName", Json::Of({{"tp", Rename}, {"page", page}, {"name", newName}}),
             {*this, [this](const Reply& reply) {
                if (!reply) return;
                Close();
                action(newName);
              }});
}
