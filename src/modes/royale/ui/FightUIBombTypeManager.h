// The grenades of a battle royale: a button that throws the chosen kind, and a list to choose from.
#pragma once

#include "engine/ui/pointer.h"
#include "ui/UILogic.h"

class ItemRow;

// Held to aim, as with the right stick; let go to throw.
class DTSThrowPress : public DragHandler {
 public:
  float SelectSensitivity_x = 0.4f, SelectSensitivity_y = 0.4f;
  FIELDS(SelectSensitivity_x, SelectSensitivity_y)
  Event<> down, up;
  Event<Vec2> moved;  // as on a screen of 960 x 540
  void OnPointerDown(const PointerEvent&) override { down(); }
  void OnPointerUp(const PointerEvent&) override { up(); }
  void OnDrag(const PointerEvent& event) override;
};

class FightUIBombTypeManager : public UIMonoBase {
 public:
  Ref<DTSThrowPress> BombTypeButton;
  Ref<ItemRow> Shown;
  Ref<UIWrapper> ChangeBombBtn;
  Ref<SceneObject> ScrollView, Root;
  std::vector<Ref<ItemRow>> BombItem;
  FIELDS_AFTER(UIMonoBase, BombTypeButton, Shown, ChangeBombBtn, ScrollView, Root, BombItem)

  void OnStarted() override;

 private:
  struct Kind {
    int item;
    std::vector<int> things;
  };
  void UpdateBombUIShow();
  void onClickChangeBtn();
  void StartWaitThrow();
  void StartThrow();
  const Kind* Chosen() const;

  std::vector<Kind> kinds;
  int chosen = -1;  // an item's id
  double LastThrowTime = -1e9;
  bool isPoingDown = false;
};
