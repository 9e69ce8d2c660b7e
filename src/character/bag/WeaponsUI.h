// The shop's weapons, to try on the shooting range: what each can do, whether the player has it, and into the hand.
#pragma once

#include <vector>

#include "ui/UILogic.h"

class Json;
class ScrollView;
class UIWarpContent;

class WeaponsUI : public UISingleton<WeaponsUI> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  struct Entry {
    int id = 0, iid = 0;  // in the shop, and the weapon
  };
  void SearchShopItem();
  void ShowShopItem(const Json& reply);
  void LoadListItem();
  void onValueChanged();
  void ItemClick(const Entry& entry);
  void ShowProperty();
  void SearchShop();  // whether he has it, and for how long
  void Take();

  std::vector<Entry> ShopList;
  int spid = 0, itemid = 0;  // the chosen one's
  Ref<UIWrapper> Neirong;    // about it
  Ref<UIWarpContent> list;
};
