// Shows what the player received, or what a reward holds.
#pragma once

#include "data/Role.h"
#include "engine/base/json.h"
#include "ui/UILogic.h"

class GetItemUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> mTitleGet, mTitleLook, mContent;
  Ref<Text> mTishiText, mOkStr;
  Ref<UIWrapper> mSureBtn;
  FIELDS_AFTER(UIMonoBase, mTitleGet, mTitleLook, mContent, mTishiText, mOkStr, mSureBtn)
};

class GetItemUI : public UISingletonMono<GetItemUI, GetItemUIMono> {
 public:
  // `isGet`: received just now; otherwise a look at what could be won, with `tishimsg` beside it. Nothing opens for
  // items that the game doesn't know.
  static void Show(const std::vector<RoleItem>& itemArr, std::function<void()> callBack = {}, bool isGet = true,
                   const std::string& tishimsg = {}, const std::string& okStr = "确定");
  // Items as {"id": ..., "n": count, "t": days or 0}.
  static void Show(const Json::Array& itemArr, std::function<void()> callBack, bool isGet);

  void OnStarted() override;

 private:
  struct Tile {
    int itemId = 0, count = 0;
    int days = 0;  // 0: for ever
  };
  struct Look {
    bool isGet = true;
    std::string tishiMsg, okStr = "确定";
  };
  static void ShowTiles(const std::vector<Tile>& tiles, Look look, std::function<void()> callBack);
  void ShowItems(const SceneObject& source);
  void Confirm();

  std::vector<Tile> list;
  Look look;
  std::function<void()> callBack;
  Ref<SceneObject> GetItemEffObj;
};

class GetItemItemMono : public Component {
 public:
  Ref<Image> mItemIamge;
  Ref<Text> mItemName, mCurNum, mTargetNum;
  Ref<UIWrapper> mItemTime, forever;
  void Refresh(int vItemId, int vtargetNum, int vTime);
  void BinkClick(int vItemId);
  FIELDS(mItemIamge, mItemName, mCurNum, mTargetNum, mItemTime, forever)
};
