// Dresses a character: hat, top, shoes, back piece and armour, each by its item's id. Pieces are simple shapes that
// hang on the bones they are named after. The same component serves fighters, room figures, portraits and previews.
#pragma once

#include "engine/scene/component.h"

struct CharacterLook;

class ClothesController : public Component {
 public:
  void InitWithCharacter(const CharacterLook& look);
  void ChangeTire(int tireID);  // what the head wears
  void ChangeClothes(int clothID);
  void ChangeShoes(int shoeID);
  void ChangePendant(int pendantID);            // on the back
  void WearArmour(int item);                    // 0 takes it off
  std::vector<Ref<SceneObject>> Loose() const;  // what comes off in a fall: hat and shoes
  static Ref<SceneObject> Piece(int item);      // by itself; null when it isn't worn
  FIELDS()

 private:
  struct Worn {
    int id = 0;
    std::vector<Ref<SceneObject>> parts;
    std::string covers;
  };
  Worn hair, tire, cloth, shoes, pendant, armour;  // hair comes with the sex

  void Put(Worn& place, int id);
  void PutOn(Worn& place, Ref<SceneObject> piece);
  void Settle();  // after changes: what lies below is hidden, colours are right
};
