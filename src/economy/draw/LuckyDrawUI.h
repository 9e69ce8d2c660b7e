// Chests with something in them for everybody who has a key. Each kind of key opens a chest of its own.
#pragma once

#include "economy/draw/DrawResults.h"
#include "economy/draw/Unseen.h"
#include "figures/TryOn.h"
#include "ui/Balance.h"
#include "ui/Tabs.h"
#include "ui/UIWarpContent.h"

struct Armament;
struct Item;

class LuckyDrawUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back, ItemAdd, BoxBtn, one, ten, wenhao;
  Ref<Text> oneValue, tenValue;
  Ref<Balance> LuckyNumNum;
  Ref<SceneObject> mInObj, mOutObj;  // the kind of key that is chosen, or all of them
  Ref<UIWrapper> mInToOutBtn, mOutToInBtn;
  Ref<Image> mCurTypeImage;
  Ref<Tabs> mTypeMenuList;
  Ref<TryOn> mChest;  // the chest, and what one can win
  Ref<UIWrapper> TextThshi, TextThshiRootClose;
  Ref<Text> mRule;
  Ref<UIWarpContent> mPool;
  Ref<DrawResults> GetItem;
  Ref<Toggle> mSkip;  // the chest's animation
  Ref<SceneObject> ModelShow;
  Ref<UIWrapper> ModelShowClose;
  Ref<TryOn> ModelShow_ModelImg;
  Ref<Text> ModelShow_Name;
  FIELDS_AFTER(UIMonoBase, Back, ItemAdd, BoxBtn, one, ten, wenhao, oneValue, tenValue, LuckyNumNum, mInObj, mOutObj,
               mInToOutBtn, mOutToInBtn, mCurTypeImage, mTypeMenuList, mChest, TextThshi, TextThshiRootClose, mRule,
               mPool, GetItem, mSkip, ModelShow, ModelShowClose, ModelShow_ModelImg, ModelShow_Name)
};

class LuckyDrawUI : public UISingletonMono<LuckyDrawUI, LuckyDrawUIMono> {
 public:
  LuckyDrawUI() { UIType = UITypes::界面; }
  static void Show(int ItemID = -1);  // the key; -1 for the newest one
  void OnStarted() override;

  bool AnimationOk = false;  // the chest is ready

 private:
  struct Key {
    int item = 0, pool = 0;
    std::string icon, model;
  };
  static std::vector<Key> Keys();
  const Key& Chosen() const;
  void Choose(int tab);
  void ShowTypes(bool all);
  void OnLoadBoxNpc(const std::string& modelName);
  void ShowPool();
  void ShowCosts();
  void Draw(int count);
  void GetReward(int count);
  void ShowJunbeiBuzu();  // too few keys
  void loadRewardItem(const std::string& its, const std::function<void()>& callBack = {});
  void Present(const Prize& prize);
  void LoadModelShow(const Item& item);
  void SetButtonCanClick(bool on);
  std::vector<Key> keys;
  std::string m_vModelName;  // of the chest that is shown
  int first = -1, lastCount = 1;
  Unseen unseen;
};
