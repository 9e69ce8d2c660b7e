// What the player can take where he stands, on the fight's screen.
#pragma once

#include "data/CharacterRecords.h"
#include "ui/UILogic.h"

class UIWarpContent;

class BoxItemList : public UIMonoBase {
 public:
  Ref<UIWrapper> mOpenBtn;  // shown beside a box
  Ref<SceneObject> BoxContext;
  Ref<UIWarpContent> Rows;
  FIELDS_AFTER(UIMonoBase, mOpenBtn, BoxContext, Rows)

  void OnBoxUIOpen(const std::vector<CharacterItem>& boxitem);
  void OnBoxUIClose();
  void OnRefreshBoxUI();    // as NearItemList has it
  void Packup(int itemID);  // all of this item
  void OnStarted() override;
  void OnFrame() override;

 private:
  void Unfold(bool open);
  Routine AutoPackup();
  size_t ForKey() const;  // the row whose thing the key takes
  std::vector<CharacterItem> NearItemList;
  Running packing;
};
