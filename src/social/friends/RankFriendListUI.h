// Friends who are there, with a way into their rank teams.
#pragma once

#include "engine/base/json.h"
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
  // Set in the constructor, so the type is in place before OnStarted or another method of the
  // window can run.
  RankFriendListUI() { UIType = UITypes::界面; }
  // {"cfs":[{"uid":ROLE,"name":..,"step":..,"state":..,"grid":TEAM,"sex":..,"tire":..,"cloth":..,"cc":..,"ec":..}]}
  static void Show(const Json& data);
  void OnStarted() override;

 private:
  // The static Show has a parameter of the same name and no instance, so it can't reach this field
  // by name alone.
  Json data;
};
