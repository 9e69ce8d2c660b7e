/*
 * Runs a window of four tabs over two lists: warpContent1 for players and warpContent4 for
 * messages. Choosing a tab empties both vectors and fills one again, friends and blocked players
 * from the role's own data, players to add and messages from the server. Draw then tells the list
 * how many rows there are, and the list calls Fill or FillMessage by index. Answers can arrive
 * after the player has changed tabs, so the callbacks compare `type` before they touch anything.
 */
#include "social/friends/FriendInfoUI.h"

#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/PrefsService.h"
#include "data/Take.h"
#include "engine/ui/widgets.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "social/PlayerMenu.h"
#include "ui/EmptyList.h"
#include "ui/Msg.h"
#include "ui/RefreshUI.h"
#include "ui/Says.h"
#include "ui/Screens.h"
#include "ui/Tabs.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<FrienderItem> row;
const RegisterComponent<FriendAskItem> message;
const RegisterComponent<FriendInfoUIMono> view;
const Screens::Is screen("FriendInfoUI", [](int tab) { FriendInfoUI::Show(static_cast<FriendOprType>(tab)); });

using A = PlayerAction;

// What differs between the tabs. The position of an action is the position of its button in the
// row, and `empty` is the text for a list without rows.
struct Tab {
  FriendOprType type;
  FriendStatus shows;
  std::vector<PlayerAction> actions;  // from the right
  const char* empty;
};
const Tab& Of(FriendOprType type) {
  static const Tab tabs[] = {
      {FriendOprType::好友, FriendStatus::好友, {A::查看信息, A::私聊, A::删除, A::组队}, "你还没添加好友"},
      {FriendOprType::添加, FriendStatus::陌生人, {A::加为好友, A::屏蔽}, ""},
      {FriendOprType::消息, FriendStatus::申请好友, {}, "当前暂无好友添加信息"},
      {FriendOprType::屏蔽, FriendStatus::黑名单, {A::解除屏蔽}, "当前暂无屏蔽玩家信息"},
  };
  // The result is dereferenced unchecked, so each FriendOprType needs its entry above.
  return *std::ranges::find(tabs, type, &Tab::type);
}

// The kinds of question for AskPlayers: a typed name goes with the first, "0" with the second.
constexpr int ByName = 1, Recommended = 2;
constexpr double StatesEvery = 10;  // seconds

// "2026-01-05 12:30:00" -> "2026.01.05 12:30"
std::string ShortTime(const std::string& time) { return Replace(time.substr(0, time.rfind(':')), "-", "."); }

}  // namespace

void FriendInfoUI::Show(FriendOprType type, std::function<void()> closeBack) {
  // Either is enough: the stored mark for this function, or the role meeting its opening
  // condition.
  if (!PrefsService::GetGuiderFuncOpen(FunctionType::好友) && !FunctionOpenData::IsEnoughToOpenFun(FunctionType::好友))
    return Msg::ShowMsgErr("好友功能未开启");
  // Closed this way, the older window does not run its closeBack; only the Back button does that.
  if (Instance) Instance->Close();  // it shows what it was opened for
  Open("friendinfo", [=](FriendInfoUI& window) { window.type = type, window.closeBack = closeBack; }, {.once = true});
}

void FriendInfoUI::OnStarted() {
  OpenByGrowing(0.6f);
  View->Back->BindClick([this] {
    // closeBack is copied into the handler, because it runs after Close, when the window's own
    // members may be gone.
    CloseByShrinking([this, closed = closeBack] {
      Close();
      if (closed) closed();
    });
  });
  // Both fillers must be in place before mTabs->Open below, which leads to ShowTab and so to the
  // first Draw.
  View->warpContent1->SetOnInitializeItem(
      [this](const Ref<SceneObject>& item, int index) { Fill(*item->Get<FrienderItem>(), index); });
  View->warpContent4->SetOnInitializeItem(
      [this](const Ref<SceneObject>& item, int index) { FillMessage(*item->Get<FriendAskItem>(), index); });
  View->UnderBg_Search->BindClick([this] { OnSearch(); });
  View->mFind->BindClick([this] { View->mTabs->Choose(static_cast<int>(FriendOprType::添加) - 1); });
  View->UnderBg_InputField1->entered.Add(*this, [this] { OnSearch(); });
  // Tabs count from 0 and FriendOprType from 1, so 消息, which is 3, is tab 2.
  View->mTabs->Open([this](int tab) { ShowTab(static_cast<FriendOprType>(tab + 1)); }, static_cast<int>(type) - 1);
  const auto lookAgain = [this] {
    // A named local, so that it lives until AskStates has sent its request.
    const RefreshUI::Unasked unasked;
    if (type == FriendOprType::好友) AskStates();
  };
  GameDelegateMgr::RegFriendChange(*this, [this, lookAgain](const RoleFriend&) {
    // Here a change brings a fresh set of recommended players; the other tabs are filled again
    // from the role's data.
    if (type == FriendOprType::添加) return AskPlayers(Recommended, "0");
    FriendChangeCallBack();
    lookAgain();  // whoever is new
  });
  Every(*this, StatesEvery, StatesEvery, lookAgain);
  GameDelegateMgr::RegFriendMsgChange(*this, [this] {
    const RefreshUI::Unasked unasked;
    if (type == FriendOprType::消息 && GameCache::isUnReadFriendMsg) AskMessages();  // one more came
  });
}

void FriendInfoUI::ShowTab(FriendOprType tab) {
  type = tab;
  // An index chosen in one tab would mark an unrelated player in the next.
  selectIndex = -1;
  FriendList.clear();
  messages.clear();
  View->UnderBg->SetActive(type == FriendOprType::添加);
  // Drawn while still empty, so that no row of the former tab stays visible during the wait.
  Draw();
  (type == FriendOprType::消息 ? View->warpContent4 : View->warpContent1)->FlyIn();
  // Must follow Draw, which has just shown the text because the list is empty.
  View->TiShi->Object().SetActive(false);  // the answer is on its way
  if (type == FriendOprType::添加) return AskPlayers(Recommended, "0");
  if (type == FriendOprType::消息) return AskMessages();
  // The friends are listed at once by the call below; their states are added when the answer
  // comes.
  if (type == FriendOprType::好友) AskStates();
  FriendChangeCallBack();
}

void FriendInfoUI::AskStates() {
  FightLinkUtil::Send("GetUsers", Json::Of({}), {*this, [this](const Reply& reply) {
                                                   // A failed answer leaves the last known states as
                                                   // they are.
                                                   if (!reply || type != FriendOprType::好友) return;
                                                   // Starts from an empty map, so a friend who has left
                                                   // since the last answer counts as away.
                                                   states.emplace();
                                                   for (const Json& entry : ListUnder(reply.json, "list"))
                                                     (*states)[entry["id"].Int()] = entry["fs"].Int();
                                                   FriendChangeCallBack();
                                                 }});
}

// Three cases: no answer yet gives no text, a friend absent from the answer is 离线, and one present
// is described by his number. That number is clamped to the table, so 5 reads as 在广场上 and -1 as
// 在线.
std::string FriendInfoUI::StateOf(int player) const {
  constexpr const char* Does[] = {"在线", "战斗中", "在广场上"};
  if (!states || type != FriendOprType::好友) return "";
  const auto found = states->find(player);
  if (found == states->end()) return "离线";
  return Format("<color=#2f9e58>{}</color>", Does[std::clamp(found->second, 0, 2)]);
}

// Friends and blocked players are the role's own; of the players to add those stay who are none of them yet.
void FriendInfoUI::FriendChangeCallBack() {
  const Role& role = *GameCache::GameUserInfo;
  if (type == FriendOprType::消息) return;
  if (type == FriendOprType::添加) {
    // Checks both the status sent with the player and the one the role holds. Somebody recommended
    // as a stranger is still dropped when the role has already blocked him.
    std::erase_if(FriendList, [&](const RoleFriend& player) {
      const RoleFriend* const known = role.FindFriend(player.FriendID);
      return player.FStatus() != FriendStatus::陌生人 || (known && known->FStatus() != FriendStatus::陌生人);
    });
  } else {
    // Copied anew from the role each time, so removed friends vanish and new ones appear without
    // any merging.
    FriendList.clear();
    std::ranges::copy_if(role.RoleFriends, std::back_inserter(FriendList),
                         [this](const RoleFriend& player) { return player.FStatus() == Of(type).shows; });
  }
  Draw();
}

void FriendInfoUI::AskPlayers(int kind, const std::string& name) {
  View->TiShi->Object().GetOrAdd<EmptyList>()->Ask(
      [=](OnReply done) { ServerAPI::FriendOPGetFriendInfo(kind, name, done); },
      [this](const Json& reply) {
        if (type != FriendOprType::添加) return;
        FriendList.clear();
        for (const Json& entry : ListUnder(reply, "list")) FriendList.push_back(RoleFriend::FromJson(entry));
        FriendChangeCallBack();
      });
}

void FriendInfoUI::AskMessages() {
  // Cleared before the event is raised. The handler in OnStarted asks for messages only while this
  // is true; in the other order the two would call each other without end.
  GameCache::isUnReadFriendMsg = false;
  GameDelegateMgr::CallFriendMsgChange();
  View->TiShi->Object().GetOrAdd<EmptyList>()->Ask([](OnReply done) { ServerAPI::FriendOPGetMsgList(done); },
                                                   [this](const Json& reply) {
                                                     if (type != FriendOprType::消息) return;
                                                     messages.clear();
                                                     for (const Json& entry : ListUnder(reply, "list")) {
                                                       RoleFriend& one =
                                                           messages.emplace_back(RoleFriend::FromJson(entry));
                                                       one.Msg = entry["con"].String();
                                                       // A time without a colon keeps its full length,
                                                       // since rfind then gives npos; only its dashes
                                                       // become dots.
                                                       one.AppendTime = ShortTime(entry["time"].String());
                                                       one.MsgLogID = entry["logid"].Int();
                                                       one.MsgLogTp = entry["logtp"].Int();
                                                     }
                                                     Draw();
                                                   });
}

void FriendInfoUI::OnSearch() {
  const std::string& name = View->UnderBg_InputField1->text;
  if (name.empty()) return Msg::ShowMsgErr("请输入名称");
  AskPlayers(ByName, name);
}

void FriendInfoUI::Draw() {
  constexpr float Frame = 18, Search = 54;
  const bool isMessages = type == FriendOprType::消息;
  // The players' list makes room for the search field: its upper edge lies 18 + 54 = 72 below the
  // top in the add tab and 18 elsewhere.
  View->warpContent1->Object().GetRect()->SetOffsetMax({-Frame, -Frame - (type == FriendOprType::添加 ? Search : 0)});
  View->warpContent1->Object().SetActive(!isMessages);
  View->warpContent4->Object().SetActive(isMessages);
  (isMessages ? View->warpContent4 : View->warpContent1)
      ->Init(static_cast<int>(isMessages ? messages.size() : FriendList.size()));
  View->TiShi->Set(Of(type).empty);
  const bool isEmpty = isMessages ? messages.empty() : FriendList.empty();
  // The add tab never shows the text from here, as its entry in the table is empty.
  View->TiShi->Object().SetActive(isEmpty && type != FriendOprType::添加);
  View->mFind->SetShow(isEmpty && type == FriendOprType::好友);
}

void FriendInfoUI::Fill(FrienderItem& row, int index) {
  // A copy, because the handlers below keep it while FriendList may be cleared and filled again.
  const RoleFriend player = FriendList[static_cast<size_t>(index)];
  const std::vector<PlayerAction>& actions = Of(type).actions;
  // Before the first answer nobody counts as away, so friends are not dimmed merely because their
  // state is unknown.
  const bool isAway = states && type == FriendOprType::好友 && !states->contains(player.FriendID);
  row.Show(player);
  row.Select(index == selectIndex);
  row.mHeadIcon->Object().GetOrAdd<Group>()->SetAlpha(isAway ? 0.45f : 1);
  row.mState->Set(StateOf(player.FriendID));
  row.UIItem().BindClick([this, index] { ClickRow(index); });
  for (size_t i = 0; i < row.mButtons.size(); ++i) {
    UIWrapper& button = *row.mButtons[i];
    // Buttons beyond the tab's actions are hidden. A blocked player has one action, so only button
    // 0 shows; a friend has four, and button 3, 组队, goes when he is away.
    const bool isOffered = i < actions.size() && !(isAway && actions[i] == A::组队);
    button.SetShow(isOffered);
    if (!isOffered) continue;
    button["Text"]->SetText(PlayerActions::Caption({actions[i]}));
    button.BindClick([this, player, action = actions[i]] {
      if (action == A::私聊) {
        selectIndex = -1;
        View->warpContent1->Refresh();
      }
      PlayerActions::Do({action}, player, {*this, [this, player](const Reply&) {
                                             // Only the add tab takes the row out by hand, for its
                                             // players come from the server; friends and blocked
                                             // players follow the role's data.
                                             if (type == FriendOprType::添加) Forget(player.FriendID);
                                           }});
    });
  }
}

// The first touch chooses a player, the second one opens his menu.
void FriendInfoUI::ClickRow(int index) {
  const RoleFriend player = FriendList[static_cast<size_t>(index)];
  // exchange stores the new index and returns the old one. From -1 a touch on row 3 only stores 3;
  // the next touch on it gets 3 back and opens the menu.
  if (std::exchange(selectIndex, index) == index)
    type == FriendOprType::好友 ? PlayerMenu::ShowFriend(player)
                                : PlayerMenu::Show(player, PlayerActions::For(player.FriendID));
  View->warpContent1->Refresh();
}

void FriendInfoUI::FillMessage(FriendAskItem& row, int index) {
  const RoleFriend one = messages[static_cast<size_t>(index)];
  // Type 0 is a request, to be refused or agreed to; any other message can only be confirmed,
  // which deletes it.
  const bool asks = one.MsgLogTp == 0;
  row.mEvent->Set(Plain(one.Msg));
  row.mTime->Set(one.AppendTime);
  row.mRefuseBtn->SetShow(asks);
  row.mAgreeBtn->SetShow(asks);
  row.mSureBtn->SetShow(!asks);
  // Builds the answer handler: it says `text` and drops the message by its log id. It is called
  // while the click handlers are being made, so its captures by reference do not outlive this
  // method.
  const auto done = [&](const char* text) {
    return Says(text, {*this, [this, id = one.MsgLogID](const Reply&) { Forget(id); }});
  };
  row.mLookBtn->BindClick([one] { PlayerActions::Do({A::查看信息}, one); });
  row.mSureBtn->BindClick([one, done = done("删除成功！")] { ServerAPI::FriendOPDelete(one.MsgLogID, done); });
  row.mAgreeBtn->BindClick(
      [one, done = done("添加成功！")] { ServerAPI::FriendOPAgree(one.FriendID, one.MsgLogID, done); });
  row.mRefuseBtn->BindClick(
      [one, done = done("拒绝成功！")] { ServerAPI::FriendOPRefuse(one.FriendID, one.MsgLogID, done); });
}

// The open tab decides what `id` is compared with, the message's log id or the player's. Draw
// follows because the list must learn its new length.
void FriendInfoUI::Forget(int id) {
  if (type == FriendOprType::消息)
    std::erase_if(messages, [id](const RoleFriend& one) { return one.MsgLogID == id; });
  else
    std::erase_if(FriendList, [id](const RoleFriend& player) { return player.FriendID == id; });
  Draw();
}
