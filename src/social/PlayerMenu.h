// What one can do with another player. Rows bind their buttons to single actions, a menu shows several:
//
//   PlayerActions::Do({PlayerAction::加为好友}, player, {*this, [=, this](const Reply&) { Remove(player); }});
//   PlayerMenu::Show(player, PlayerActions::For(player.FriendID));
#pragma once

#include <string>
#include <vector>

#include "engine/base/names.h"
#include "net/SocketLogic.h"
#include "ui/UILogic.h"

class Text;
struct RoleFriend;

// Named as the menu shows them.
ENUM(PlayerAction, 加入房间, 加为好友, 屏蔽, 解除屏蔽, 删除, 私聊, 查看信息, 设置职位, 踢出战队, 转让队长, 组队)

struct PlayerChoice {
  PlayerAction action;
  int param = 0;                  // the room to join, the post to give
  const char* success = nullptr;  // to say in place of the usual words
  int roomType = 0;               // of the room to join
  bool stays = false;             // the menu, after it was pressed
  bool asks = true;               // before something ends
  const char* refusal = nullptr;  // why not
  bool operator==(const PlayerChoice&) const = default;
};

class PlayerActions {
 public:
  // What fits a friend, a blocked player, a stranger, or the player himself.
  static std::vector<PlayerChoice> For(int roleId);
  static std::string Caption(const PlayerChoice& choice);
  // Asks first where something ends, and tells the success; `done` is called after that, never when it failed.
  // Looking at somebody and talking with him end nothing, so nothing is called.
  static void Do(const PlayerChoice& choice, const RoleFriend& player, OnReply done = {});
};

class PlayerMenuMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mClose;
  Ref<SceneObject> OprUI, OprContent;  // the sheet, and its buttons
  Ref<SceneObject> mChoice;            // the one to copy
  Ref<Text> mName;
  FIELDS_AFTER(UIMonoBase, mClose, OprUI, OprContent, mChoice, mName)
};

class PlayerMenu : public UISingletonMono<PlayerMenu, PlayerMenuMono> {
 public:
  static void Show(const RoleFriend& player, const std::vector<PlayerChoice>& choices, const OnReply& done = {});
  static void ShowFriend(const RoleFriend& player);  // in the friends window; stays until something was done
  void OnStarted() override;

 private:
  void Fill(const RoleFriend& player, const std::vector<PlayerChoice>& choices, const OnReply& done);
};
