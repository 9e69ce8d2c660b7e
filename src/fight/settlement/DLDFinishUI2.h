// The first page after a brawl: who beat the most.
#pragma once

#include "engine/base/json.h"
#include "ui/UILogic.h"

class DLDFinishUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> modelImage, bgClick;
  FIELDS_AFTER(UIMonoBase, modelImage, bgClick)
};

class DLDFinishUI2 : public UISingletonMono<DLDFinishUI2, DLDFinishUIMono> {
 public:
  static void Show(const Json& settlement);
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  Json content;
};
