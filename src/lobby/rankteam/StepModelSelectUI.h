// The way into rank battles: the player's step and record, the season, the next reward; alone or in a team.
#pragma once

#include "lobby/rankteam/SlidingPanels.h"
#include "ui/UILogic.h"

class ChangeSprite;
class Image;
class Tabs;
class Text;
enum class TeamMatchType : int;
struct Reward;

// What the player did so far, alone or in teams.
struct RankRecord {
  int games = 0, longest = 0, wins = 0, best = 0, now = 0;  // wins in a row; `best` is a step
  static RankRecord Of(TeamMatchType type);
};

class RankModelSelectUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> TopLeft, TopCenter, BottomRight;
  Ref<UIWrapper> BackBtn, wenhaoBtn, FlistBtn, MoreFlistBtn, SoloBtn, MoreBtn;
  Ref<Tabs> InfoTabs;  // the record alone, and in teams
  Ref<Text> InfoStep, InfoStepJDTValue, InfoSL, InfoZGLS, InfoSC, InfoZGDW;
  Ref<Image> InfoStepJDTField, InfoStepIcon;
  Ref<UIWrapper> Bottom_Btn, MaxBottom, Bottom_HeadIcon;  // the reward
  Ref<Text> Bottom_BtnText, Bottom_BtnNum, Bottom_HeadMsg, Bottom_Time;
  Ref<SceneObject> Bottom_NowSeason;           // its number
  Ref<Image> Bottom_BtnIcon, Bottom_HeadStep;  // the badge that the next step brings
  Ref<ChangeSprite> Bottom_HeadColor;          // and its colour, from the highest step's on
  FIELDS_AFTER(UIMonoBase, TopLeft, TopCenter, BottomRight, BackBtn, wenhaoBtn, FlistBtn, MoreFlistBtn, SoloBtn,
               MoreBtn, InfoTabs, InfoStep, InfoStepJDTValue, InfoSL, InfoZGLS, InfoSC, InfoZGDW, InfoStepJDTField,
               InfoStepIcon, Bottom_Btn, MaxBottom, Bottom_BtnText, Bottom_BtnNum, Bottom_HeadMsg, Bottom_NowSeason,
               Bottom_Time, Bottom_BtnIcon, Bottom_HeadIcon, Bottom_HeadStep, Bottom_HeadColor)
};

class StepModelSelectUI : public UISingletonMono<StepModelSelectUI, RankModelSelectUIMono> {
 public:
  StepModelSelectUI() { UIType = UITypes::界面; }
  static void Show(std::function<void()> opencallback = {});
  void OnStarted() override;

 protected:
  virtual void BindButtons();
  virtual void RefreshRewardBtn();
  virtual void Create(TeamMatchType type);
  struct Rewards {
    const Reward *waits = nullptr, *next = nullptr;
  };
  static Rewards RefreshData(bool lowest);  // of those that he has reached and not taken: the lowest step's or the last
  void DrawReward(const Reward& row);
  void ShowHeadStep(int step);
  std::function<void()> opencallback;
  Ref<SceneObject> _m_rwEff;  // sparks round the reward while it waits

 private:
  void ShowStep();
  void ShowSeason();
  void SetInfo(TeamMatchType type);
  void TeamInfoChangeCallBack();
  SlidingPanels panels;
};
