// Achievements: an overview with their levels, and a page for each type.
#pragma once

#include <vector>

#include "data/RewardRows.h"
#include "ui/UILogic.h"

class ClaimAll;
class ClaimButton;
class Image;
class Tabs;
class Text;
class UIWarpContent;

// One achievement in a list.
class AchieveItemMono : public UIMonoBase {
 public:
  Ref<ClaimButton> mClaim;
  Ref<Text> mAchieveName, mAchieveDes, mAchieveCurNum, RewardName;
  Ref<Image> mAchieveFillImage, mIcon;
  FIELDS_AFTER(UIMonoBase, mClaim, mAchieveName, mAchieveDes, mAchieveCurNum, RewardName, mAchieveFillImage, mIcon)
  void Fill(const AchieveBase& data);
};

// The player's level, and the reward of the next one that he hasn't collected: above the list, on the overview.
class AchieveUI2SubMyAchieveMono : public UIMonoBase {
 public:
  Ref<SceneObject> mMyAchieveLevelText;  // in digits
  Ref<Text> mMyAchieveCurExpText, RewardGrade;
  Ref<Image> mExpFillAmount;
  Ref<SceneObject> mReward, mItemRewardList;
  Ref<UIWrapper> mRewardBtn, mGetRewardBtn;
  FIELDS_AFTER(UIMonoBase, mMyAchieveLevelText, mMyAchieveCurExpText, RewardGrade, mExpFillAmount, mReward,
               mItemRewardList, mRewardBtn, mGetRewardBtn)
};
class AchieveUI2SubMyAchieve : public Component {
 public:
  void OnStarted() override;

 private:
  void GetCurShowLevelReward();
  void InitShow();
  void OnClickGetRewardBtn();
  int level = 1, mCurlvexp = 0;
  const LvExp *mCueLevelData = nullptr, *mShowLevelRewardData = nullptr;  // null: the table has none
};

class AchieveUI2Mono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn;
  Ref<Rect> LeftBgTrf;  // slides in from the left
  // The overview, of which each type's tab is a copy, and what unfolds below the chosen one.
  Ref<SceneObject> mTabBtn, mTabSubBtn;
  Ref<SceneObject> AchieveUI2SubMyAchieve;
  Ref<Rect> AchieveUI2SubAchieveList;  // the list, and what chooses from it
  Ref<Tabs> mStates;
  Ref<Text> mMyAchieveProgress;
  Ref<UIWarpContent> mAchieveList;
  Ref<ClaimAll> mAll;
  FIELDS_AFTER(UIMonoBase, mAll, mBackBtn, LeftBgTrf, mTabBtn, mTabSubBtn, AchieveUI2SubMyAchieve,
               AchieveUI2SubAchieveList, mStates, mMyAchieveProgress, mAchieveList)
};

class AchieveUI2 : public UISingletonMono<AchieveUI2, AchieveUI2Mono> {
 public:
  AchieveUI2() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

  // What can be collected first, then what is nearest, then what was collected.
  static void Sort(std::vector<const AchieveBase*>& list);

 private:
  struct AcheiveSubTypeData {
    int mType;
    std::string mTypeName;
  };
  struct AcheiveTypeData {
    int mType;
    std::string mTypeName;
    std::vector<AcheiveSubTypeData> mSubTypeList;
  };
  void ReadTypes();
  void CreateMenu(const AcheiveTypeData& data);
  void CreateSubMenu(const AcheiveSubTypeData& data, int place);
  void OnClickMyAchieve();
  void OnClickAchieveTypeMenu(const Ref<SceneObject>& tab, const AcheiveTypeData& data);
  void OnClickAchieveSubTypeMenu(const Ref<SceneObject>& tab, int chosen);
  void Select(const Ref<SceneObject>& tab);
  void Unfold(size_t subTypes);
  void ShowList(int ofType, int ofSubType);
  void AchieveChangeCallBack();

  std::vector<AcheiveTypeData> types;
  Ref<SceneObject> LastMenuTypeUI, LastMenuSubTypeUI;  // the chosen tabs
  std::vector<Ref<SceneObject>> mSubMenuList;          // they serve the type that is unfolded
  bool isUnfolded = false;
  int type = -1, subType = -1;  // -1: all
  std::vector<const AchieveBase*> shown;
};

// The rewards of all levels.
class AchieveLevelItemMono : public UIMonoBase {
 public:
  Ref<Text> mAchieveLevelText;
  Ref<SceneObject> mRewardList, mAchieveStatHas, mAchieveStatWill;
  FIELDS_AFTER(UIMonoBase, mAchieveLevelText, mRewardList, mAchieveStatHas, mAchieveStatWill)
};
class AchieveLevelRewardListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mCloseBtn;
  Ref<UIWarpContent> mAchieveList;
  FIELDS_AFTER(UIMonoBase, mCloseBtn, mAchieveList)
};
class AchieveLevelRewardListUI : public UISingletonMono<AchieveLevelRewardListUI, AchieveLevelRewardListUIMono> {
 public:
  static void Show();
  void OnStarted() override;
};
