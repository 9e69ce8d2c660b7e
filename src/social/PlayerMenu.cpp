/*
 * Offers actions on another player and carries them out. PlayerActions::For picks the choices by
 * friendship, PlayerMenu makes a button for each, and a press ends in PlayerActions::Do. Do finds
 * the action's row in Rules, asks the question if there is one, and sends the request. The
 * caller's callback travels along, wrapped so that the success is told first.
 */
#include "social/PlayerMenu.h"

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/GuildRows.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/routine.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "social/InviteTool.h"
#include "social/chat/ChatUI2.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/Says.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

static const RegisterComponent<PlayerMenuMono> view;
// Opened by a player's id; one that isn't in the friend list opens nothing.
static const Screens::Is screen("FriendOprUI", [](int id) {
  if (const RoleFriend* const player = GameCache::GameUserInfo->FindFriend(id)) PlayerMenu::ShowFriend(*player);
});

namespace {

using A = PlayerAction;
using Choice = PlayerChoice;

void Chat(const RoleFriend& player, const Choice&, OnReply) {
  ChatUI2::Show(ChatType::私聊, {.targetName = player.baseinfo.name, .sendId = player.FriendID});
}

// Both lead away from what was said.
void LeaveChat() {
  if (ChatUI2::Instance) ChatUI2::Instance->Close();
}

void Look(const RoleFriend& player, const Choice&, OnReply) {
  Screens::Open("PersonUI", player.FriendID);
  LeaveChat();
}

// Builds a chat line from the choice, so that joining from a menu takes the same way as joining
// from the chat. JoinFromChat reports without a reply, so `done` gets one made here.
void Join(const RoleFriend& player, const Choice& room, OnReply done) {
  InviteTool::JoinFromChat({.sendId = player.FriendID, .grid = room.param, .rtp = room.roomType}, [done] {
    LeaveChat();
    done({Outcome::Done, {}});
  });
}

// Into the hall; his friend is asked as soon as there is a team.
Routine FormTeam(int player) {
  constexpr double LongestWait = 15;
  // A team counts only once the loading screen is gone.
  const auto hasTeam = [] { return GameCache::TeamInfos->Tid > 0 && !Loading::Instance; };
  if (GameCache::TeamInfos->Tid == 0) MapAction::EnterMatchScene();
  const double end = Time::Real() + LongestWait;
  // Ends with the team or after 15 seconds, whichever comes first. That is why the team is checked
  // once more below: when time ran out, no invitation is sent.
  co_await Until([=] { return hasTeam() || Time::Real() > end; });
  if (hasTeam()) ServerAPI::TeamOPInvite(player, Says("邀请已发出！"));
}

// One row for each action. Do uses the row it finds without a check, so a new PlayerAction needs
// one here; their order doesn't matter.
struct Rule {
  A action;
  const char* question;  // empty: done at once
  const char* success;   // empty: the player sees it
  void (*ask)(const RoleFriend& player, const Choice& choice, OnReply done);
};
constexpr Rule Rules[] = {
    {A::加入房间, "", "", Join},
    {A::加为好友, "", "好友申请已发出！",
     [](const RoleFriend& player, const Choice&, OnReply done) {
       ServerAPI::FriendOPAddFriend(player.FriendID, done);
     }},
    {A::屏蔽, "是否确定将该玩家屏蔽？", "屏蔽成功！",
     [](const RoleFriend& player, const Choice&, OnReply done) { ServerAPI::FriendOPToBlack(player.FriendID, done); }},
    {A::解除屏蔽, "是否确定将该玩家移除屏蔽？", "删除成功！",
     [](const RoleFriend& player, const Choice&, OnReply done) {
       // Blocked players are entries of the friend list too, so lifting a block and removing a
       // friend send the same request.
       ServerAPI::FriendOPDeleteFriend(player.FriendID, done);
     }},
    {A::删除, "是否确认将当前好友移除？", "删除成功！",
     [](const RoleFriend& player, const Choice&, OnReply done) {
       ServerAPI::FriendOPDeleteFriend(player.FriendID, done);
     }},
    {A::私聊, "", "", Chat},
    {A::查看信息, "", "", Look},
    {A::组队, "", "",
     [](const RoleFriend& player, const Choice&, OnReply) {
       // Runs on LiveForEver, because the menu may be closed and the scene changed while it waits.
       // It takes just the id, as the reference to the player wouldn't last that long.
       StartRoutine(*LiveForEver::Instance, FormTeam(player.FriendID));
     }},
    {A::设置职位, "", "操作成功！",
     [](const RoleFriend& player, const Choice& post, OnReply done) {
       ServerAPI::GuildOpSetOplevel(player.FriendID, post.param, done);
     }},
    {A::踢出战队, "", "踢出成功！",
     [](const RoleFriend& player, const Choice&, OnReply done) {
       ServerAPI::GuildOpKickMember(player.FriendID, done);
     }},
    {A::转让队长, "", "转让队长成功！",
     [](const RoleFriend& player, const Choice&, OnReply done) {
       ServerAPI::GuildOpSetOpBanZhu(player.FriendID, done);
     }},
};

}  // namespace

// Someone who isn't in the list counts as a stranger. The player himself and blocked players can
// only be looked at; a stranger gets the choices of a friend, with the friend request put first.
std::vector<PlayerChoice> PlayerActions::For(int roleId) {
  const RoleFriend* const known = GameCache::GameUserInfo->FindFriend(roleId);
  const FriendStatus status = known ? known->FStatus() : FriendStatus::陌生人;
  if (roleId == Role::OwnId() || status == FriendStatus::黑名单) return {{A::查看信息}};
  const PlayerChoice block{A::屏蔽, 0, "成功将该玩家屏蔽！", 0, true};
  if (status == FriendStatus::好友) return {block, {A::私聊}, {A::查看信息}};
  return {{A::加为好友, 0, "添加成功", 0, true}, block, {A::私聊}, {A::查看信息}};
}

// For a post that isn't in the table, the action's plain name is shown.
std::string PlayerActions::Caption(const PlayerChoice& choice) {
  const GuildJob* const post = choice.action == A::设置职位 ? GameCache::GuildJobS.Find(choice.param) : nullptr;
  return post ? "设置" + post->Name : std::string(EnumName(choice.action));
}

// A refusal ends it at once: nothing is asked or sent, and `done` isn't called.
void PlayerActions::Do(const PlayerChoice& choice, const RoleFriend& player, OnReply done) {
  if (choice.refusal) return Msg::ShowMsgErr(choice.refusal);
  const Rule& rule = *std::ranges::find(Rules, choice.action, &Rule::action);
  // Words given with the choice win over the rule's, even when they are empty; then `done` runs
  // without a message.
  const char* const success = choice.success ? choice.success : rule.success;
  // Player and choice are copied, since the answer to the question may come after the caller's
  // objects are gone. The rule may stay a reference, as the table lives as long as the program.
  const auto ask = [&rule, player, choice, success, done] {
    rule.ask(player, choice, *success ? Says(success, done) : done);
  };
  // Both must agree: friend requests have no question to ask, and ShowFriend switches it off for
  // blocking and deleting.
  const bool asks = choice.asks && *rule.question;
  asks ? TishiSelectUI::Warn(rule.question, ask) : ask();
}

void PlayerMenu::Show(const RoleFriend& player, const std::vector<PlayerChoice>& choices, const OnReply& done) {
  Open("playermenu", [=](PlayerMenu& menu) { menu.Fill(player, choices, done); }, {.once = true});
}

void PlayerMenu::ShowFriend(const RoleFriend& player) {
  // Chatting and looking close the menu on the press. Blocking and deleting leave it open, and the
  // callback below closes it once they succeeded.
  static const std::vector<PlayerChoice> choices = {{A::私聊},
                                                    {A::查看信息},
                                                    {A::屏蔽, 0, "成功拉入黑名单！", 0, true, false},
                                                    {.action = A::删除, .stays = true, .asks = false}};
  Show(player, choices, [](const Reply&) {
    // The reply may come when the menu is already gone.
    if (Instance) Instance->Close();
  });
}

void PlayerMenu::OnStarted() {
  View->mClose->BindClick([this] { Close(); });
}

void PlayerMenu::Fill(const RoleFriend& player, const std::vector<PlayerChoice>& choices, const OnReply& done) {
  constexpr float Height = 62, Frame = 88;
  View->mName->Set(Plain(player.baseinfo.name));
  // The sheet grows with its buttons: four choices make 88 + 4 * 62 = 336.
  View->OprUI->GetRect()->SetHeight(Frame + Height * static_cast<float>(choices.size()));
  // Buttons from an earlier filling must go, or they would stay among the new ones.
  View->OprContent->DestroyChildren();
  for (const PlayerChoice& choice : choices) {
    const Ref<SceneObject> button = SceneObject::Copy(*View->mChoice, View->OprContent);
    button->SetName(EnumName(choice.action));
    button->SetActive(true);
    UIWrapper& node = *button->GetOrAdd<UIWrapper>();
    node["Text"]->SetText(PlayerActions::Caption(choice));
    // Holds its own copies, as the press comes long after Fill has returned. Unless the choice
    // stays, the menu closes before the action opens a question or another window.
    node.BindClick([this, player, choice, done] {
      if (!choice.stays) Close();
      PlayerActions::Do(choice, player, done);
    });
  }
}
