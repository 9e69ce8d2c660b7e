// A button for a gesture in the team's lobby or on the square. Gestures that the player doesn't own lead to the shop.
#pragma once

#include "ui/UILogic.h"

class Image;
class Text;
struct Item;
struct RoleItem;
enum class TbItemSubType2 : int32_t;

class MatchRoomJHItem : public UIMonoBase {
 public:
  static inline double NextCanClickTime = 0;  // game time
  Ref<Text> NameText;
  Ref<Image> jhIcon;
  Ref<UIWrapper> NoBuyUI, DatedUI;
  FIELDS_AFTER(UIMonoBase, NameText, jhIcon, NoBuyUI, DatedUI)

  void Show(const Item& item);
  static std::vector<const Item*> All(TbItemSubType2 kind);  // what can be used comes first, then what has run out

 private:
  void JHOnClick() const;
  static void SendJHToServer(const Item& item);
  const Item* jhItem = nullptr;
};
