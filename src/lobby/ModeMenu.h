// A list of fight styles to choose one from.
//
//   ModeMenu::Show({FightStyle::占地, FightStyle::随机武器}, room.MFightStyle(), [](FightStyle chosen) { ... });
#pragma once

#include <vector>

#include "core/GameEnums.h"
#include "ui/UILogic.h"

class Image;
class Text;
class UIWarpContent;

// A row, in this list and in others of fight styles.
class RoomModelItemMono : public UIMonoBase {
 public:
  Ref<Text> ModelText;
  Ref<Image> ModelIcon;
  Ref<UIWrapper> SelectImg;
  FIELDS_AFTER(UIMonoBase, ModelText, ModelIcon, SelectImg)
  void Fill(FightStyle style, bool selected) const;  // as it is today
};

class ModeMenuMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back, Close;
  Ref<UIWarpContent> Content;
  FIELDS_AFTER(UIMonoBase, Back, Close, Content)
};

class ModeMenu : public UISingletonMono<ModeMenu, ModeMenuMono> {
 public:
  using Chosen = std::function<void(FightStyle)>;
  static void Show(std::vector<FightStyle> styles, FightStyle current, Chosen chosen);
  void OnStarted() override;

 private:
  std::vector<FightStyle> styles;
  FightStyle current{};
  Chosen chosen;
};
