// The player's own figure in the lobby, on its stand: it wears what he wears, and a finger turns it.
#pragma once

#include "engine/scene/component.h"

class ClothesController;

class ZhuchengPlayerManager2D : public Component {
 public:
  static inline Ref<ZhuchengPlayerManager2D> Instance;
  void RotateCamera(float degrees);  // turns him, as if one went round him
  static void HidePlayer();
  static void ShowPlayer();
  // He puts it on here alone, until he changes something himself.
  void ChangeClothes(int clothID);
  void ChangeShoes(int shoeID);
  void ChangeTire(int tireID);  // on his head
  void ChangePendant(int pendantID);
  void OnCreated() override { Instance = this; }
  void OnStarted() override;
  FIELDS()

 private:
  void Dress();
  Ref<SceneObject> figure;
  Ref<ClothesController> ClothsCtr;
};
