// Shows what the player received, or what a reward holds.
#pragma once

#include "data/Rewards.h"
#include "data/Role.h"
#include "engine/base/json.h"
#include "ui/UILogic.h"

class GetItemUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> mTitleGet, mTitleLook, mContent;
  Ref<Text> mTishiText, mOkStr;
  Ref<UIWrapper> mSureBtn, mWearBtn;
  FIELDS_AFTER(UIMonoBase, mTitleGet, mTitleLook, mContent, mTishiText, mOkStr, mSureBtn, mWearBtn)
};

class GetItemUI : public UISingletonMono<GetItemUI, GetItemUIMono> {
 public:
  // `isGet`: received just now; otherwise a look at what could be won, with `tishimsg` beside it. Nothing opens for
  // items that the game doesn't know.
  static void Show(const std::vector<RoleItem>& itemArr, std::function<void()> callBack = {}, bool isGet = true,
                   const std::string& tishimsg = {}, const std::string& okStr = "确定");
  // Items as {"id": ..., "n": count, "t": days or 0}.
  static void Show(const Json::Array& itemArr, std::function<void()> callBack, bool isGet);
  static void ShowRewards(std::vector<RewardShowData> rewards, bool isGet, std::function<void()> callBack = {});
  static void Preview(std::vector<RewardShowData> rewards) { ShowRewards(std::move(rewards), false); }

  void OnStarted() override;

 private:
  struct Look {
    bool isGet = true;
    std::string tishiMsg, okStr = "确定";
  };
  static void ShowTiles(std::vector<RewardShowData> tiles, Look look, std::function<void()> callBack);
  static void OpenWith(std::vector<RewardShowData> tiles, Look look, std::function<void()> callBack);
  void Add(const std::vector<RewardShowData>& more);
  void Fill();
  void OfferToWear();
  void Confirm();

  bool isStarted = false;
  std::vector<RewardShowData> list;
  Look look;
  std::function<void()> callBack;
  Ref<SceneObject> GetItemEffObj;
};
