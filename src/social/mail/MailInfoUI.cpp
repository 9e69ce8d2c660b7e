/*
 * Fills the window of a single letter from a JSON object and settles what becomes of the letter
 * afterwards. Show stores the letter, its number and the unread count, and OnStarted draws them
 * and lays out the attachments. The flag isReward links the two buttons: ShowItem raises it, a
 * successful GuiderReceive lowers it, and CloseMail reads it to choose between plain closing and
 * deletion.
 */
#include "social/mail/MailInfoUI.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "engine/ui/widgets.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "social/mail/MailListUI.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"

void MailInfoUI::Show(const Json& data, int chaMailID, int noread) {
  Open("maininfos", [=](MailInfoUI& window) {
    window.data = data;
    window.chaMailID = chaMailID;
    window.NoReadNum = noread;
  });
}

void MailInfoUI::OnStarted() {
  UIWrapper& root = *Window();
  root["Close"]->BindClick([this] { CloseMail(); });
  root["Receive"]->BindClick([this] { GuiderReceive(); });
  root["weiduNum"]->SetText(std::to_string(NoReadNum));
  root[" ISReceive"]->Hide();
  HideItems();

  GameCache::AllRead = data["ar"].Int() == 1;
  root["Top/sendName"]->SetText(Plain(data["name"].String()));
  root["Top/main"]->SetText(Plain(data["title"].String()));
  root["Top/date"]->SetText(data["time"].String());
  root["Under/Count"]->SetText(Plain(data["cnt"].String()));
  // Only the presence of "num0" to "num4" decides whether there is an attachment; a missing one is
  // skipped and the later ones are still read.
  for (int i = 0; i < Slots; ++i)
    if (const Json* const count = data.Find(Format("num{}", i)))
      ShowItem(data[Format("itid{}", i)].Int(), count->Int());
}

void MailInfoUI::HideItems() {
  for (int i = 1; i <= Slots; ++i) (*Window())[Format("item{}", i)]->Hide();
}

void MailInfoUI::ShowItem(int item, int count) {
  constexpr int Gold = 1, Diamonds = 2;
  // Raised before the item is looked up, so a letter with an unknown item still counts as
  // unclaimed and is not deleted on closing.
  isReward = true;
  if (!ItemFacts::Exists(item)) return Debuger::LogError("物品不存在：{}", item);
  UIWrapper& root = *Window();
  const bool isMoney = item == Gold || item == Diamonds;
  // Only other items use up numbered slots: items 1, 500, 2, 600 put 500 into item1 and 600 into
  // item2.
  const Ref<UIWrapper> slot = item == Gold       ? root["Under/money"]
                              : item == Diamonds ? root["Under/jewel"]
                                                 : root[Format("item{}", itemIdx++)];
  slot->Show();
  (*slot)[isMoney ? "num" : "Num"]->SetText(Format("+{}", count));
  if (!isMoney) (*slot)["Image"]->SetSprite(ItemFacts::Icon(item));
}

// It closes whatever the answer is: one could get stuck in here.
void MailInfoUI::CloseMail() {
  if (isReward) return Close();
  FightLinkUtil::Send("DelMail", Json::Of({{"cmid", chaMailID}}), {*this, [this](const Reply&) {
                                                                     if (MailListUI::Instance)
                                                                       MailListUI::SearchMailList();
                                                                     Close();
                                                                   }});
}

void MailInfoUI::GuiderReceive(std::function<void()> callback) {
  FightLinkUtil::Send("ExtractAttachment", Json::Of({{"cmid", chaMailID}}),
                      {*this, [this, callback = std::move(callback)](const Reply& reply) {
                         // After a failure the items and isReward stay as they are, so one can
                         // press again, and the callback is not called.
                         if (!reply) return;
                         Msg::ShowMsgSucc("提取成功！");
                         HideItems();
                         isReward = false;
                         (*Window())[" ISReceive"]->Show();
                         if (callback) callback();
                       }});
}
