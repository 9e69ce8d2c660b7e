/*
 * Keeps a copy of the armour record that a fighter wears, finds its item, has the clothes show it
 * and then tells the listeners. A call that brings nothing new ends early.
 */
#include "figures/HujiaController.h"

#include "core/Debuger.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "figures/ClothesController.h"

void HujiaController::ChangeHujia(const CharacterEquip* armour) {
  Debuger::Log("ChangeHujia:{}", armour ? armour->EquipID : 0);
  const auto identity = [](const CharacterEquip& piece) {
    return std::tuple(piece.ID, piece.EquipID, piece.EquipValue);
  };
  // Records are the same when ID, EquipID and EquipValue agree, so a piece whose value fell from
  // 80 to 60 still goes through.
  if (armour ? ChaEquipHuJia && identity(*ChaEquipHuJia) == identity(*armour) : !ChaEquipHuJia) return;
  ChaEquipHuJia = armour ? std::optional(*armour) : std::nullopt;
  if (armour) Debuger::Log("装备护甲:{}:{}", armour->EquipID, armour->EquipValue);
  const Item* const before = std::exchange(HujiaItem, armour ? Item::GetItemByID(armour->EquipID) : nullptr);
  if (HujiaItem && HujiaItem != before) Debuger::Log("GenerateHujia");
  if (const Ref<ClothesController> clothes = Get<ClothesController>())
    clothes->WearArmour(HujiaItem ? HujiaItem->ID : 0);
  GameDelegateMgr::CallDTSFightHujiaChange();
}
