// Friends who are there, with a way into their rank teams.
#pragma once

#include <vector>

#include "data/Role.h"
#include "ui/PlayerRow.h"

class UIWarpContent;

class RankFriendItem : public PlayerRow {
 public:
  Ref<Text> state;
  FIELDS_AFTER(PlayerRow, state)
};

class RankFriendListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn;
  Ref<UIWarpContent> Content;
  Ref<SceneObject> mEmpty;
  FIELDS_AFTER(UIMonoBase, CloseBtn, Content, mEmpty)
};

class RankFriendListUI : public UISingletonMono<RankFriendListUI, RankFriendListUIMono> {
 public:
  RankFriendListUI() { UIType = UITypes::界面; }
  static void Show() { Open("rankfriendlist", {}, {.once = true}); }
  void OnStarted() override;

 private:
  struct Friend {
    RoleFriend player;
    int state = 0, team = 0;  // 0 idle, 1 fights; his team, 0 without one
  };
  std::vector<Friend> friends;
};
