/*
 * Lets the player make up a red packet and sends it. Show reads the rules afresh, binds the
 * buttons and fields, and starts from one item. Button steps and typed numbers end in Set, which
 * brings need and copies into range and writes them back to the texts, so those two members, not
 * the fields, hold the amounts that SendIt sends. On success SendIt closes the page and hands the
 * finished packet to the callback given to Show.
 */
#include "events/newyear/RedPacketSender.h"

#include "data/GameCache.h"
#include "data/Role.h"
#include "net/SocketLogic.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<RedPacketSender> view;

void RedPacketSender::Show(int sentToday, std::function<void(const RedPacket&)> then) {
  rules = RedPacketRules::Now();
  left = rules.perDay - sentToday;
  sent = std::move(then);
  Object().SetActive(true);
  mClose->BindClick([this] { Object().SetActive(false); });
  mRecharge->BindClick([] { Screens::Open("RechargeUI"); });
  // Goes through TakeValue, so a step past rules.most brings its message. The step down goes
  // straight to Set, which stops at 1 without a word.
  mMore->BindClick([this] { TakeValue((need + 1) * rules.worth); });
  mLess->BindClick([this] { Set(need - 1, copies); });
  mMoreCopies->BindClick([this] { Set(need, copies + 1); });
  mLessCopies->BindClick([this] { TakeCopies(copies - 1); });
  // Show can run many times on one page. Closing the scope first drops the handlers of the last
  // time, or one edit would be handled twice.
  editing.Close();
  mValue->ended.Add(editing, [this](const std::string& text) { TakeValue(ToInt(text)); });
  mCopies->ended.Add(editing, [this](const std::string& text) { TakeCopies(ToInt(text)); });
  mSend->BindClick([this] { SendIt(); });
  if (auto icon = ItemFacts::Icon(rules.item)) mIcon->SetSprite(std::move(icon));
  mMsg->Set(rules.text);
  mLeft->Set(Format("今日还可发{}个", std::max(0, left)));
  mWish->Set("");
  Set(1, rules.fewest);
}

// A share has at least ten diamonds.
int RedPacketSender::MostCopies(int items) const {
  // With items worth 10, three items allow 30 / 10 = 3 shares. The result is at least 1, because
  // Set uses it as the upper bound of a clamp that starts at 1.
  constexpr int Least = 10;
  return std::max(1, items * rules.worth / Least);
}

// Need is settled first, as the limit for copies follows from it: at 10 diamonds an item, going
// from 5 items in 5 shares down to 4 items leaves 4 shares.
void RedPacketSender::Set(int newNeed, int newCopies) {
  need = std::clamp(newNeed, 1, rules.most);
  copies = std::clamp(newCopies, 1, MostCopies(need));
  mNeed->Set(Format("{}/{}", need, UITool::GetItemNumber(rules.item)));
  mValue->Set(std::to_string(need * rules.worth));
  mCopies->Set(std::to_string(copies));
}

// What can't be is put back.
void RedPacketSender::TakeValue(int diamonds) {
  // With worth 10 and most 5, typing 30 gives need 3, while 35 or 0 keeps the old need and 60
  // keeps it with a message. Set runs in each case, which is what overwrites the typed text.
  const bool whole = diamonds > 0 && diamonds % rules.worth == 0,
             tooMuch = whole && diamonds / rules.worth > rules.most;
  if (tooMuch) Msg::ShowMsgErr("超过单个红包的最大使用数量");
  Set(whole && !tooMuch ? diamonds / rules.worth : need, copies);
}

// Too few shares are refused with a message, too many without one. Either way Set puts the old
// number back.
void RedPacketSender::TakeCopies(int number) {
  if (number < rules.fewest) Msg::ShowMsgErr(Format("单个红包的发送份数不得小于{}份", rules.fewest));
  Set(need, number < rules.fewest || number > MostCopies(need) ? copies : number);
}

void RedPacketSender::SendIt() {
  // Show worked this out from the number its caller passed, and sending doesn't lower it. The page
  // closes on success, so the next Show needs a fresh count.
  if (left < 1) return Msg::ShowMsgErr("已经达到今日发送数量最大值");
  RedPacket packet{.sender = Role::OwnId(),
                   .copies = copies,
                   .value = need * rules.worth,
                   .from = GameCache::GameUserInfo->roleInfo->name,
                   .wish = std::string(Trim(mWish->text))};
  if (packet.wish.empty()) packet.wish = "恭喜发财";
  // The server gets the number of items, while packet.value holds diamonds. The packet is captured
  // as a copy, and the lambda is mutable so that id and opening time can be filled in from the
  // reply. On failure the page stays open with what was entered.
  RedPacket::Ask(RedPacket::Send,
                 Json::Of({{"cid", rules.condition}, {"ct", packet.wish}, {"rnum", need}, {"copies", copies}}),
                 {*this, [this, packet](const Reply& reply) mutable {
                    if (!reply) return;
                    packet.id = reply["nrbid"].Int();
                    packet.opens = TimeAction::UnixTimeStampToDateTime(reply["nrbtime"].Long());
                    Object().SetActive(false);
                    Msg::ShowMsgSucc("发送成功");
                    if (sent) sent(packet);
                  }});
}
