/*
 * Shows the letters held in GameCache::MaiList and sends the player's wishes about them to the
 * server. Nothing here edits a letter after an operation: the mail change event makes Refresh
 * redraw everything from the cache, and ShowMail then fills the right side and the marks on the
 * left. The same event serves the screen "MailInfoUI", which asks for the letters, waits for them
 * and opens one in its own window.
 */
#include "social/mail/MailListUI.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/UtilTool.h"
#include "data/ArtResource.h"
#include "data/Rewards.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "social/mail/MailInfoUI.h"
#include "ui/ClaimButton.h"
#include "ui/EmptyList.h"
#include "ui/Says.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UIService.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<MailListItemMono> row;
const RegisterComponent<MailListUIMono> view;
const Screens::Is screen("MailListUI", [](int) { MailListUI::Show(); });

enum Operation { List = 1, Take = 2, Delete = 4 };
constexpr int AlwaysGives = 9;  // letters of this type have something to take, whatever was taken

// A date that cannot be read, or one at least 1000 days away, counts as forever; a moment already
// reached counts as expired. What is left, say 999 days, is written out rounded up.
std::string TimeLeft(const std::string& deletetime) {
  const DateTime now = TimeAction::GetCurSysTime();
  const auto end = TimeAction::Parse(deletetime);
  if (!end || *end - now >= std::chrono::days(1000)) return "永久";
  return *end <= now ? "已过期" : UtilTool::GetStrDiffDateCeil(now, *end);
}

// Reads the text of the gifts anew on each call and picks the list for the player's sex, so an
// empty result can also mean that the letter holds nothing for this player.
std::vector<RewardShowData> Gifts(const Json& mail) {
  const SexRewards gifts = ReadRewards({"items", mail["items"].String()}, {.lenient = true});
  return Role::Sex() == 1 ? gifts.man : gifts.woman;
}

bool HasGifts(const Json& mail) { return mail["flag"].Int() == 0 && !Gifts(mail).empty(); }

void ShowAlone(const Json& mail) {
  Json data = Json::Of({{"ar", GameCache::newMailNum == 0 ? 1 : 0},
                        {"name", mail["send"]},
                        {"title", mail["title"]},
                        {"time", mail["addtime"]},
                        {"cnt", mail["con"]}});
  // Gifts already taken are left out, so MailInfoUI finds no "num0", treats the letter as empty
  // and deletes it on closing.
  const std::vector<RewardShowData> gifts = HasGifts(mail) ? Gifts(mail) : std::vector<RewardShowData>();
  for (size_t i = 0; i < gifts.size(); ++i)
    data.Set(Format("itid{}", i), gifts[i].ItemId).Set(Format("num{}", i), gifts[i].ItemNum);
  MailInfoUI::Show(data, mail["id"].Int(), GameCache::newMailNum);
}

// By its number, once the letters are there.
const Screens::Is one("MailInfoUI", [](int number) {
  static Scope asked;
  // Drops an earlier request that still waits, so only the letter asked for last opens.
  asked.Close();
  GameDelegateMgr::RegMailChange(asked, [number](const Json&) {
    const std::vector<Json>& mails = GameCache::MaiList;
    const auto mail = std::ranges::find(mails, number, [](const Json& each) { return each["id"].Int(); });
    if (mail != mails.end()) ShowAlone(*mail);
    // Heard once: found or not, later mail changes must not open the window again.
    asked.Close();
  });
  MailListUI::SearchMailList();
});

}  // namespace

void MailListUI::SearchMailList() { ServerAPI::MailOp(List, -1); }

void MailListUI::Show() { Open("maillist", {}, {.once = true}); }

void MailListUI::OnStarted() {
  OpenByGrowing(0.3f, OutBack);
  View->CloseBtn->BindClick([this] { CloseByShrinking([this] { Close(); }); });
  View->ReceiveBtn->BindClick([this] { Ask(Take, "提取成功！"); });
  View->DeleteBtn->BindClick([this] { Ask(Delete, "删除成功！"); });
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    Fill(*item->Get<MailListItemMono>(), GameCache::MaiList[static_cast<size_t>(index)]);
  });
  // Registered before the letters are asked for below, so that their arrival is not missed.
  GameDelegateMgr::RegMailChange(*this, [this](const Json&) { Refresh(); });
  GameCache::MaiList.clear();  // all of them come, also those that were read
  Refresh();
  // The letters come before the answer.
  const Ref<SceneObject> nothing = View->NoMail->Find("Empty");
  // With letters in the box Refresh has hidden NoMail by then, and "Empty" inside it stays unseen
  // although it is switched on.
  nothing->GetOrAdd<EmptyList>()->Ask([](OnReply done) { ServerAPI::MailOp(List, -1, done); },
                                      [nothing](const Json&) { nothing->SetActive(true); });
}

void MailListUI::Ask(int operation, const char* done) { ServerAPI::MailOp(operation, chaMailID, Says(done)); }

// It ends by choosing the first letter, so after each change the choice goes back to the top, even
// if the third was being read.
void MailListUI::Refresh() {
  const std::vector<Json>& mails = GameCache::MaiList;
  const bool isMail = !mails.empty();
  View->LeftBg->SetActive(isMail);
  View->RightContent->SetActive(isMail);
  View->NoMail->SetActive(!isMail);
  View->RootNumText->Set(std::to_string(mails.size()));
  std::vector<std::function<void()>> gifts;
  // Each action keeps the letter's number and not a reference, because the cache may have changed
  // by the time it runs.
  for (const Json& mail : mails)
    if (HasGifts(mail)) gifts.push_back([id = mail["id"].Int()] { ServerAPI::MailOp(Take, id); });
  View->mAll->Offer(std::move(gifts));
  if (isMail) ShowMail(mails.front());
}

void MailListUI::Fill(MailListItemMono& row, const Json& mail) {
  row.sendName->Set(Plain(mail["send"].String()));
  row.leader->Set(Plain(mail["title"].String()));
  row.Day->Set(TimeLeft(mail["deletetime"].String()));
  row.SelImage->SetShow(mail["id"].Int() == chaMailID);
  row.mGift->SetActive(mail["flag"].Int() == 0 && !mail["items"].String().empty());
  row.icon->SetSprite(UIService::GetUISprite(ArtUrl(mail["icon"].Int())));
  row.UIItem().BindClick([this, mail] { ShowMail(mail); });
}

void MailListUI::ShowMail(const Json& mail) {
  // Set before the list is filled again, since Fill compares each row with it to draw the mark.
  chaMailID = mail["id"].Int();
  View->Content->Init(static_cast<int>(GameCache::MaiList.size()));
  View->sendNameText->Set(Plain(mail["send"].String()));
  View->sendTimeText->Set(mail["addtime"].String());
  View->sendTittleText->Set(Plain(mail["title"].String()));
  View->CountText->Set("亲爱的" + Plain(GameCache::GameUserInfo->roleInfo->name));
  UITool::SetScrolledText(View->sendCountText, Plain(mail["con"].String()));

  const std::vector<RewardShowData> gifts = Gifts(mail);
  // Exactly one of the two buttons shows. A letter with flag 1 and gifts gets the delete button
  // and the taken mark; with type 9 it gets the take button beside that mark.
  const bool taken = mail["flag"].Int() != 0, canTake = mail["type"].Int() == AlwaysGives || HasGifts(mail);
  View->ReceiveBtn->SetShow(canTake);
  View->DeleteBtn->SetShow(!canTake);
  View->YlqImg->SetActive(!gifts.empty() && taken);
  View->RewardContent->SetActive(!gifts.empty());
  FillRewards(View->RewardContent, gifts);
}
