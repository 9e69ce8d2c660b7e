// The chips of one page: slots by type, what they improve together, and the stock to fill them from.
#pragma once

#include "data/CharacterRecords.h"
#include "ui/UILogic.h"

class UIWarpContent;
struct Item;
struct RuneOpenInfo;

class RuneHoleItemMono : public UIMonoBase {
 public:
  Ref<Image> Icon;
  Ref<SceneObject> Lock, Warn, SelImg;  // Warn: can be bought
  Ref<Text> Grade_Text;                 // the level that it needs
  FIELDS_AFTER(UIMonoBase, Icon, Lock, Warn, SelImg, Grade_Text)
};

class RuneItemMono : public UIMonoBase {
 public:
  Ref<Image> Icon;
  Ref<Text> Name, Pro, Num;
  Ref<SceneObject> SelImg;
  FIELDS_AFTER(UIMonoBase, Icon, Name, Pro, Num, SelImg)
};

class RuneInfoUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> RuneBack, ChangeNameBtn, AddBtn, Rbtn, LuckdrowBtn;
  Ref<Text> Rbtn_Name, RuneMoney;        // RuneMoney: the chip shards
  Ref<SceneObject> Center;               // the slots
  std::vector<Ref<SceneObject>> mTypes;  // each a row with one slot to copy
  // In place of the slots: a worn chip beside the one that shall replace it
  Ref<SceneObject> RuneChange, New, Tishi;  // Tishi: until one is chosen
  Ref<Image> Old_Icon, New_Icon;
  Ref<Text> Old_Name, Old_Pro, New_Name, New_Pro;
  // One of three sheets on the right
  Ref<SceneObject> AllPro, Info1, Info2;
  Ref<Text> AllPro_Content;
  Ref<UIWrapper> AllPro_UnloadBtn, AllPro_BagBtn;
  Ref<Image> Info1_Icon;
  Ref<Text> Info1_Name, Info1_Msg;
  Ref<UIWrapper> Info1_RemoveBtn, Info1_ChangeBtn;
  Ref<UIWarpContent> Info2_Content;
  Ref<UIWrapper> Info2_NotRune, Info2_NotRune_Get, Info2_Back, Info2_Change;
  FIELDS_AFTER(UIMonoBase, RuneBack, ChangeNameBtn, AddBtn, Rbtn, LuckdrowBtn, Rbtn_Name, RuneMoney, Center, mTypes,
               RuneChange, New, Tishi, Old_Icon, New_Icon, Old_Name, Old_Pro, New_Name, New_Pro, AllPro, Info1, Info2,
               AllPro_Content, AllPro_UnloadBtn, AllPro_BagBtn, Info1_Icon, Info1_Name, Info1_Msg, Info1_RemoveBtn,
               Info1_ChangeBtn, Info2_Content, Info2_NotRune, Info2_NotRune_Get, Info2_Back, Info2_Change)
};

class RuneInfoUI : public UISingletonMono<RuneInfoUI, RuneInfoUIMono> {
 public:
  RuneInfoUI() { UIType = UITypes::界面; }
  static void Show();
  void RuneEquipShow(int page);  // another page
  void RefreachInfo();           // after chips, pages or money changed
  int Shown() const { return number; }
  // What the page's chips improve together
  void ProSetZero();
  void AddAndDelPro(int tptype, const Item& chip);  // 1: one more, else one less
  std::string RuneProMsg(const Item& chip) const;   // what it improves

  void OnStarted() override;

 private:
  // What the next chip of the list is for.
  enum class For : uint8_t { Slot, Exchange, AnySlot };

  void showAndOprCenterInfo();  // the page
  void InfoShowAndHide(const Ref<SceneObject>& sheet, bool compares = false);
  void LoadAllProItem();
  void ShowChip(int chip, const Ref<Image>& icon, const Ref<Text>& name, const Ref<Text>& gives) const;
  void FillSlot(SceneObject& node, const RuneOpenInfo& row);
  void BuySlot(const RuneOpenInfo& row);
  void ShowDetails();
  void RightRuneBag(For purpose);
  void FillStock(const Ref<SceneObject>& node, int index);
  void BagUiClick(int chip);
  void Wear(int kind, int chip, const RunePageRuneInfo& slot);
  int NextOrder() const;  // of the slot that is bought next
  bool CanBuy(const RuneOpenInfo& row) const;
  const RunePageRuneInfo* SlotAt(const RuneOpenInfo& row) const;

  int number = 1;
  CharacterRunePage page;
  std::vector<float> AllProList;    // as PropertyInfoEnum numbers them, from 1
  Ref<SceneObject> _selectRuneBox;  // the mark on the slot that was pressed last
  RunePageRuneInfo slot;
  For purpose = For::AnySlot;
  std::vector<RunePageRuneItem> stocks;
  int picked = 0;  // a chip to exchange for
};
