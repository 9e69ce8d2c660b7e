// A player in a list: portrait, name, level, the badge of his rank step, and a mark for the chosen row. The shared part
// `PlayerRow` is such a row; a window that has more in its rows derives a view and adds its own nodes:
//
//   <use part="PlayerRow" name="Row" view="FrienderItem"><button name="Chat" ... bind="mChatBtn"/></use>
//   row->Get<FrienderItem>()->Show(player);
#pragma once

#include "ui/UILogic.h"

class Image;
class Text;
struct CharacterLook;
struct RoleFriend;

class PlayerRow : public UIMonoBase {
 public:
  Ref<UIWrapper> mHeadIcon, mSelImage;
  Ref<Text> mName, mGrade;
  Ref<Image> mStepIcon;
  static constexpr std::string_view OptionalFields = " ResetBgRectTrans PerspevtiveObj mSelImage mGrade mStepIcon ";
  FIELDS_AFTER(UIMonoBase, mHeadIcon, mSelImage, mName, mGrade, mStepIcon)

  void Show(const RoleFriend& player);
  void Select(bool chosen);
};
