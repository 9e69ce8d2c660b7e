// Draws new skills for one of the player's weapons, for stones and gold.
#pragma once

#include "ui/UILogic.h"

class ShowItemBaseMono;
class SkillInfoMono;
class TryOn;
class UIWarpContent;
struct Item;
struct RecastNeed;

class RecastMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBack, mRecast;
  Ref<UIWarpContent> mList;
  Ref<TryOn> mModel;
  Ref<Text> mName;
  std::vector<Ref<SkillInfoMono>> mSkills;
  Ref<SceneObject> mNewSkills;  // where the effect is while new ones are drawn
  Ref<Image> mStone;
  Ref<Text> mStoneNum, mGoldNum;
  FIELDS_AFTER(UIMonoBase, mBack, mRecast, mList, mModel, mName, mSkills, mNewSkills, mStone, mStoneNum, mGoldNum)
};

class RecastUI : public UISingletonMono<RecastUI, RecastMono> {
 public:
  RecastUI() { UIType = UITypes::界面; }
  static void Show(int weapon = 0, std::function<void()> closeBack = {});  // 0: the first one
  void OnStarted() override;
  void GuiderRecast();  // for lessons: what is missing is told, and no question leads away

 private:
  void Refresh();
  void LoadWeaponInfo();
  const RecastNeed* CurrentNeed() const;
  void AskAndRecast();
  void Recast();
  void ChangeSkill(int special, int grenade);
  void ChangeEffect();
  void EndChange();
  std::vector<int> weapons;
  std::function<void()> closeBack;  // when he goes back
  int chosen = 0;
  int drawnFor = 0;  // the weapon whose new skills aren't shown yet
};
