// Views that many windows share: their tabs, plain lists of nodes, and the plate over somebody's head.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

class TextImgCommonMono : public UIMonoBase {
 public:
  std::vector<Ref<Text>> TextList;
  std::vector<Ref<Image>> ImageList;
  std::vector<Ref<Button>> ButtonList;
  std::vector<Ref<UIWrapper>> UIWrapperList;
  static constexpr std::string_view OptionalFields =
      " ResetBgRectTrans PerspevtiveObj TextList ImageList ButtonList UIWrapperList ";
  FIELDS_AFTER(UIMonoBase, TextList, ImageList, ButtonList, UIWrapperList)
};

// A tab of a window; the "Sel" nodes are shown while it is chosen. Its caption is a text or a picture.
class CommonMenuMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mMenuBtn;
  Ref<Image> mMenuImage, mMenuSelImage;
  Ref<Text> mMenuText, mMenuSelText;
  Ref<Image> mMenuTextImg, mMenuSelTextImg;
  static constexpr std::string_view OptionalFields =
      " ResetBgRectTrans PerspevtiveObj mMenuText mMenuSelText mMenuTextImg mMenuSelTextImg ";
  FIELDS_AFTER(UIMonoBase, mMenuBtn, mMenuImage, mMenuSelImage, mMenuText, mMenuSelText, mMenuTextImg, mMenuSelTextImg)
};

class FightNameMono : public UIMonoBase {
 public:
  Ref<UIWrapper> fName, fTitleName;
  Ref<UIWrapper> fSignImg;  // in the colour of his side
  FIELDS_AFTER(UIMonoBase, fName, fTitleName, fSignImg)
  void Fill(const std::string& name, int title) const;  // title: an item; 0: none
};

// A tab of the bag.
class BagMenuMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mMenuBtn;
  Ref<RawImage> mMenuImage, mMenuSelImage;
  FIELDS_AFTER(UIMonoBase, mMenuBtn, mMenuImage, mMenuSelImage)
};
