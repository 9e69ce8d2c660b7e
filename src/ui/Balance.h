// How much the player has of a currency or an item, at any time: <text components="Balance" item="70004"/>,
// or the part "Balance" of style.xml, which shows its picture, too, and tells more when it is pressed.
#pragma once

#include "engine/ui/widgets.h"

class Balance : public Component {
 public:
  int item = 2;        // 1 gold, 2 diamonds
  Ref<Text> label;     // the own text when there is none
  Ref<Image> icon;     // its picture, where there is one
  std::string before;  // "X" of "X4"
  void SetItem(int item);

  void OnStarted() override;
  FIELDS(item, label, icon, before)

 private:
  void CurrencyChangeCallBack();
};
