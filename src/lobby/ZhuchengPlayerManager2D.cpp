/*
 * Dresses the player's figure on its stand, again after each change of equipment, and passes
 * single pieces on to the clothes of the figure that stands there now.
 */
#include "lobby/ZhuchengPlayerManager2D.h"

#include "data/GameDelegateMgr.h"
#include "figures/ClothesController.h"
#include "ui/CharacterModel.h"

static const RegisterComponent<ZhuchengPlayerManager2D> registered;

void ZhuchengPlayerManager2D::OnStarted() {
  GameDelegateMgr::RegEquipChange(*this, [this] { Dress(); });
  Dress();
}

void ZhuchengPlayerManager2D::Dress() {
  CharacterModel::Make(*this, CharacterLook::Own(), [this](Ref<SceneObject> made) {
    // The old figure goes only once a new one is there, so a failed load leaves him as he was.
    if (!made) return;
    if (figure) figure->DestroyNow();
    figure = made;
    made->SetParent(Object(), Keep::Local);
    ClothsCtr = made->Get<ClothesController>();
  });
}

void ZhuchengPlayerManager2D::RotateCamera(float degrees) {
  Object().SetLocalEuler({0, Object().LocalEuler().y - degrees, 0});
}

void ZhuchengPlayerManager2D::HidePlayer() {
  if (Instance) Instance->Object().SetActive(false);
}
void ZhuchengPlayerManager2D::ShowPlayer() {
  if (Instance) Instance->Object().SetActive(true);
}

// These four need a figure that has been made. They change that figure alone, and the next Dress
// replaces it.
void ZhuchengPlayerManager2D::ChangeClothes(int clothID) { ClothsCtr->ChangeClothes(clothID); }
void ZhuchengPlayerManager2D::ChangeShoes(int shoeID) { ClothsCtr->ChangeShoes(shoeID); }
void ZhuchengPlayerManager2D::ChangeTire(int tireID) { ClothsCtr->ChangeTire(tireID); }
void ZhuchengPlayerManager2D::ChangePendant(int pendantID) { ClothsCtr->ChangePendant(pendantID); }
