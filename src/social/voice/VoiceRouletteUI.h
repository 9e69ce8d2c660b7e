// The voice lines for fights: heard, bought, and up to three of them put on the wheel.
#pragma once

#include <array>
#include <vector>

#include "ui/UILogic.h"

class Image;
class Text;
class UIWarpContent;
struct Item;

class VoiceItemMono : public UIMonoBase {
 public:
  Ref<Text> mText;
  Ref<UIWrapper> mToggle;
  Ref<SceneObject> SelTog;  // on the wheel
  // On its last day: how much of it is left, and a tip that a press shows
  Ref<UIWrapper> WillExpire;
  Ref<Image> Value;
  Ref<Text> Tishi;
  // In place of a line: what a group is called, and whether its lines follow
  Ref<UIWrapper> mTop;
  Ref<SceneObject> mLine, TopXLBtnImage1, TopXLBtnImage2;
  FIELDS_AFTER(UIMonoBase, mText, mToggle, SelTog, WillExpire, Value, Tishi, mTop, mLine, TopXLBtnImage1,
               TopXLBtnImage2)
};

class VoiceRouletteUIMono : public UIMonoBase {
 public:
  Ref<Rect> InfoTrf;  // slides in from the right
  Ref<UIWarpContent> InfoScrollViewViewportContent;
  Ref<UIWrapper> Back, Wenhao;
  std::vector<Ref<UIWrapper>> mSlots;
  FIELDS_AFTER(UIMonoBase, InfoTrf, InfoScrollViewViewportContent, Back, Wenhao, mSlots)
};

class VoiceRouletteUI : public UISingletonMono<VoiceRouletteUI, VoiceRouletteUIMono> {
 public:
  VoiceRouletteUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  static std::array<int, 3> Equipped();             // as the wheel has them; 0: nothing
  std::vector<const Item*> Lines(int group) const;  // the player's own first, what he buys here behind them
  struct Row {
    size_t group = 0;
    const Item* line = nullptr;  // none: the group itself
  };
  void Refresh();
  void RefreshEquipVoice();  // the wheel
  void Fold(size_t group, bool folded);
  void FillTop(VoiceItemMono& row, size_t group);
  void Fill(VoiceItemMono& row, const Item& line);
  static void ShowExpiry(const VoiceItemMono& row, int64_t left);
  static constexpr int None = -1;
  void Listen(const Item& line, int slot = None);
  void Equip(int line, bool on);
  void Mark(int slot);  // while it can be heard
  bool isFolded[3] = {};
  int voiceShop = 0;        // the line that he was offered
  std::vector<int> bought;  // here, in their order
  std::vector<Row> shown;
  Running heard;
};
