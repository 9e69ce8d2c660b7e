// Before a team fight: the map, both teams, and how far everybody's loading is. Lies in the loading screen.
#pragma once

#include <map>

#include "ui/UILogic.h"

class RoomUserInfo;
class Text;

class LoadProcessMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Left, Right, Vs, Top, Back;
  Ref<UIWrapper> LeftViewportContent, RightViewportContent;  // the rows of each team
  Ref<UIWrapper> BackBackGroundLeft, BackBackGroundRight;    // take the teams' colours
  Ref<UIWrapper> TopMapTextture, TopMapName;
  Ref<Text> TopModelName, Goal;
  FIELDS_AFTER(UIMonoBase, Left, Right, Vs, Top, Back, LeftViewportContent, RightViewportContent, BackBackGroundLeft,
               BackBackGroundRight, TopMapTextture, TopMapName, TopModelName, Goal)
};

class LoadProcess : public UISingletonMono<LoadProcess, LoadProcessMono> {
 public:
  static void Show();
  void OpenAnimation(std::function<void()> callBack = {}) override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  using Asset = std::shared_ptr<SceneObject>;
  void SetMap();
  void SetModel();
  void SetBackGround();
  Routine ShowBack();
  Routine SetPlayerInfo();
  void AddRow(const RoomUserInfo& seat, const SceneObject& source, int place);
  Asset items[2];  // rows of the left and the right team
  int itemsOnTheirWay = 2;
  std::map<int, Ref<UIWrapper>> list;  // by user id
};
