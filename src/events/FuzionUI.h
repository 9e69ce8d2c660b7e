// The door to the brawl event: its rooms and its best players.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

// The widgets that FuzionUI fills and binds. FIELDS_AFTER names the same fields again, so the two
// lists have to change together.
class FuzionUIMono : public UIMonoBase {
 public:
  Ref<Text> Text_TopTimetime, mPlaces;
  Ref<Image> mPicture;
  Ref<UIWrapper> Back, TopEliteBtn, FightFighting, ShopShoping;
  FIELDS_AFTER(UIMonoBase, Text_TopTimetime, mPlaces, mPicture, Back, TopEliteBtn, FightFighting, ShopShoping)
};

class FuzionUI : public UISingletonMono<FuzionUI, FuzionUIMono> {
 public:
  FuzionUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  static std::string HandleString1(std::string_view time);
  // Expects a place, counted from 1, under oknr, ofnr and onr.
  void ShowPlaces(const Json& reply);
};
