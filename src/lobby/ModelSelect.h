// A list of fight styles to choose one from, which drops down from a button.
//
//   ModelSelect::Show(*View->ModeBtn, {FightStyle::占地, FightStyle::随机武器}, room.MFightStyle(),
//                  [](FightStyle chosen) { ... return true; });
#pragma once

#include <vector>

#include "core/GameEnums.h"
#include "ui/UILogic.h"

class Image;
class Rect;
class Text;
class UIWarpContent;

class RoomModelItemMono : public UIMonoBase {
 public:
  Ref<Text> ModelText;
  Ref<Image> ModelIcon;
  Ref<UIWrapper> SelectImg;
  FIELDS_AFTER(UIMonoBase, ModelText, ModelIcon, SelectImg)
  void Fill(const std::string& name, FightStyle style, bool selected) const;  // with the picture of today
};

class ModelSelectMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back, Close;
  Ref<Rect> ModelSelBg;  // as high as the list
  Ref<UIWarpContent> Content;
  FIELDS_AFTER(UIMonoBase, Back, Close, ModelSelBg, Content)
};

class ModelSelect : public UISingletonMono<ModelSelect, ModelSelectMono> {
 public:
  using Chosen = std::function<bool(FightStyle)>;  // false: the list stays open
  // A room's owner chooses by other names.
  static void Show(UIWrapper& button, std::vector<FightStyle> styles, FightStyle current, Chosen chosen,
                   bool inRoom = false);
  void OnStarted() override;

 private:
  void DropDown();
  Ref<SceneObject> button;
  std::vector<FightStyle> styles;
  FightStyle current{};
  Chosen chosen;
  bool inRoom = false;
};
