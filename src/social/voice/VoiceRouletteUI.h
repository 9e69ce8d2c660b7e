// The voice lines for fights: heard, bought, and up to three of them put on the wheel.
#pragma once

#include <vector>

#include "ui/UILogic.h"

class Image;
class Tabs;
class Text;
class UIWarpContent;
struct Item;

class VoiceItemMono : public UIMonoBase {
 public:
  Ref<Text> mText, mTime;  // mTime: until it runs out, on its last day
  Ref<UIWrapper> mToggle, mBuy;
  Ref<SceneObject> SelTog;  // on the wheel
  FIELDS_AFTER(UIMonoBase, mText, mTime, mToggle, mBuy, SelTog)
};

class VoiceRouletteUIMono : public UIMonoBase {
 public:
  Ref<Rect> InfoTrf;  // slides in from the right
  Ref<Tabs> mGroups;
  Ref<UIWarpContent> InfoScrollViewViewportContent;
  Ref<UIWrapper> Back, Wenhao;
  std::vector<Ref<UIWrapper>> mSlots;
  FIELDS_AFTER(UIMonoBase, InfoTrf, mGroups, InfoScrollViewViewportContent, Back, Wenhao, mSlots)
};

class VoiceRouletteUI : public UISingletonMono<VoiceRouletteUI, VoiceRouletteUIMono> {
 public:
  VoiceRouletteUI() { UIType = UITypes::界面; }
  static void Show() { Open("voicerouletteui", {}, {.once = true}); }
  void OnStarted() override;
  void OnDestroyed() override;

  static std::vector<int> Equipped();  // as the wheel has them
  // Of a group, the player's own first.
  static std::vector<const Item*> Lines(int group);

 private:
  void Refresh();
  void Fill(VoiceItemMono& row, const Item& line);
  void Listen(const Item& line);
  void Equip(int line, bool on);
  int group = 0;
  void Mark(int line);  // its slot, while it can be heard
  std::vector<const Item*> shown;
  Running heard;
};
