// How much the player has of a currency, and what it is for.
#pragma once

#include "ui/UILogic.h"

class CoinPropertyUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back, Btn;
  Ref<Image> icon;
  Ref<Text> Name, num, Msg;
  FIELDS_AFTER(UIMonoBase, Back, Btn, icon, Name, num, Msg)
};

class CoinPropertyUI : public UISingletonMono<CoinPropertyUI, CoinPropertyUIMono> {
 public:
  static void Show(int itemID, int num);
  void OnStarted() override;

 private:
  int itemId = 0, num = 0;
};
