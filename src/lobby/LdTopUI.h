// The best of the brawls: by kills, by wins and by fights.
#pragma once

#include "engine/base/json.h"
#include "ui/UILogic.h"

class Text;
class UIWarpContent;

class LdTopListMono : public UIMonoBase {
 public:
  Ref<Text> own;
  Ref<UIWarpContent> Content;
  FIELDS_AFTER(UIMonoBase, own, Content)
};

class LdTopUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> RootBack;
  // Paired by index with the rows of LdTopUI, so there may be at most three.
  std::vector<Ref<LdTopListMono>> lists;
  FIELDS_AFTER(UIMonoBase, RootBack, lists)
};

class LdTopUI : public UISingletonMono<LdTopUI, LdTopUIMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  void GetTopInfo();
  void Fill(const Json& reply);
  // Index 0 to 2 for kinds 1 to 3 of the reply; the lists read what they show from here.
  std::vector<Json> rows[3];
};
