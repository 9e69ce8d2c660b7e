// Dresses a character: hat, top, shoes, back piece and armour, each by its item's id. Pieces are simple shapes that
// hang on the bones they are named after. The same component serves fighters, room figures, portraits and previews.
#pragma once

#include "figures/HairController.h"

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

  // What the head wears gets these, now and whenever it is another thing.
  Ref<HairController> mHairController;  // empty on a bare head
  void SetMHAType(HairAnimationType type);
  void SetSelfColor(const Colour& colour);      // the team's ink; white leaves it its own
  void SetHairSkinColor(const Colour& colour);  // of the face
  FIELDS(mHairController, MHAType, SelfColor, HairSkinColor)

 private:
  struct Worn {
    int id = 0;
    std::vector<Ref<SceneObject>> parts;
    std::string covers;
  };
  Worn hair, tire, cloth, shoes, pendant, armour;  // hair comes with the sex
  HairAnimationType MHAType{};
  Colour SelfColor{1, 1, 1, 1}, HairSkinColor{0.8235294f, 0.43137255f, 0.36862746f, 1};

  void Put(Worn& place, int id);
  void PutOn(Worn& place, Ref<SceneObject> piece);
  void GenerateTire();
  void Settle();  // after changes: what lies below is hidden, colours are right
};
