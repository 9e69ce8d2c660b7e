// The last page after a team fight: everybody's numbers, winners on the left, and the best of them.
#pragma once

#include "fight/settlement/ResultItem.h"
#include "ui/UILogic.h"

struct FinalScore;

class FightResultListMono : public UIMonoBase {
 public:
  Ref<SceneObject> Left, Right;
  Ref<UIWrapper> SureBtn, BackZhucheng;
  Ref<SceneObject> Win, Lose;
  Ref<Text> LeftCamp, RightCamp;
  Ref<SceneObject> LeftScore, RightScore;
  Ref<Image> LeftTitleBG, RightTitleBG;
  std::vector<Ref<ResultItem>> WinResultItems, LoseResultItems;
  FIELDS_AFTER(UIMonoBase, Left, Right, SureBtn, BackZhucheng, Win, Lose, LeftCamp, RightCamp, LeftScore, RightScore,
               LeftTitleBG, RightTitleBG, WinResultItems, LoseResultItems)
};

class FightResultList2 : public UISingletonMono<FightResultList2, FightResultListMono> {
 public:
  // Without `next` the player can only go back to the lobby.
  static void Show(std::function<void()> next);
  void OnStarted() override;

 private:
  void ShowScoreList();
  static void Fill(const std::vector<Ref<ResultItem>>& rows, const RoomInfo::Seats& seats);
  void ShowMVP(const RoomInfo::Seats& winners);
  void SetColors(const FinalScore& score);
  void Sure();
  void BackZhuchengClick();
  static void ToLobby(bool leavesTeam);

  bool isback = false;
  std::function<void()> callBack;
};
