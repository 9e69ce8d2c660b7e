// Dresses a character: hat, top, shoes and back piece, each by its item's id. Pieces are simple shapes that hang on the
// bones they are named after. The same component serves fighters, room figures, portraits and previews.
#pragma once

#include "engine/scene/component.h"

class HairController;
struct CharacterLook;

enum class HairAnimationType : int32_t {
  主城 = 1,
  同机枪 = 2,
  刷子 = 3,
  狙击枪 = 4,
  加特林 = 5,
  榴弹炮 = 6,
  笔刷 = 7,
  备战房间 = 100,
};

// Why a character is dressed; its weapon and hair are held accordingly.
enum class ChangeEquipShowType : int32_t { 主城 = 0, 个人信息 = 1, 背包 = 2, 战阶赛 = 3, 战斗 = 4, 备战房间 = 5 };

// A back piece that moves the character by itself.
class SpecialAnimatorController : public Component {
 public:
  bool isSpecial = false;
  std::string ModelName;
  Ref<SceneObject> rootBone;
  FIELDS(isSpecial, ModelName, rootBone)
};

class ClothesController : public Component {
 public:
  // False while that piece is on its way.
  bool IsTireOK = true, IsClothOK = true, IsShoesOK = true, IsPendantOK = true;
  HairAnimationType MHAType = HairAnimationType::主城;
  Ref<HairController> mHairController;
  Ref<SceneObject> pendantObject;
  Ref<SpecialAnimatorController> sac;

  void Wear(const CharacterLook& look);
  // 0 takes the piece off.
  virtual void ChangeTire(int id, int sex, int layer = 0);
  virtual void ChangeClothes(int id, int sex, int layer = 0);
  virtual void ChangeShoes(int id, int sex, int layer = 0);
  virtual void ChangePendant(int id, int sex, int layer = 0, bool force = false);
  FIELDS()

 private:
  struct Worn {
    int id = 0;
    std::vector<Ref<SceneObject>> parts;
    std::string covers;
  };
  Worn hair, tire, cloth, shoes, pendant;  // hair comes with the sex

  void Put(Worn& place, int id);
  void PutOn(Worn& place, const SceneObject& model);
  void HideCovered();
};
