// The capsule machine that gives chips: one or ten for diamonds, and one for nothing now and then.
#pragma once

#include "ui/UILogic.h"

class PriceTag;
class TryOn;

class RuneLuckdrowUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> OneTime, TenTime, NDJBack;
  Ref<PriceTag> OneTime_Price, TenTime_Price;
  Ref<UIWrapper> FreeNow;   // in place of the price
  Ref<Text> FreeTime_text;  // when the next one is free
  Ref<TryOn> ModelImg;      // the machine
  Ref<SceneObject> Eff;     // what came out of it
  Ref<SceneObject> GetItem, GetItemList;
  Ref<UIWrapper> GetBack, SureBtn, AgainBtn;
  Ref<PriceTag> AgainBtn_Value;
  FIELDS_AFTER(UIMonoBase, OneTime, TenTime, NDJBack, OneTime_Price, TenTime_Price, FreeNow, FreeTime_text, ModelImg,
               Eff, GetItem, GetItemList, GetBack, SureBtn, AgainBtn, AgainBtn_Value)
};

class RuneLuckdrowUI : public UISingletonMono<RuneLuckdrowUI, RuneLuckdrowUIMono> {
 public:
  RuneLuckdrowUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
  // The capsule takes the colour of the chip in it, and white for several ones. For patches; `reply` of a draw.
  void ChangeBallColor(const Json& reply) const;

 private:
  void GetFreeTime();
  bool Draw(int tp);  // for diamonds; false: he lacks them, and hears where there are more
  void GetReward(int tp);
  void NDJToDown(std::function<void()> callBack);
  void loadRewardItem(const Json& drawn);
  void Lock(bool locked);

  int freeTime = 1;  // seconds until the next single one is free, when the servers were asked last
};
