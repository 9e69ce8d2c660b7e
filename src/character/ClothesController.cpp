/*
 * Answers each change of a piece with a call to Pending that names the method; ids, sex and layer
 * play no part.
 */
#include "character/ClothesController.h"

#include "engine/base/log.h"

void ClothesController::ChangeTire(int, int, int) { Pending("ClothesController::ChangeTire"); }
void ClothesController::ChangeClothes(int, int, int) { Pending("ClothesController::ChangeClothes"); }
void ClothesController::ChangeShoes(int, int, int) { Pending("ClothesController::ChangeShoes"); }
void ClothesController::ChangePendant(int, int, int, bool) { Pending("ClothesController::ChangePendant"); }
