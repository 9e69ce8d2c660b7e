// Dressed characters for previews and portraits. The room of the characters makes them.
#pragma once

#include <functional>
#include <string>

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class SceneObject;

struct RoleInfo;

struct CharacterLook {
  int sex = 1;  // 1 boy, anything else girl
  int tireID = 0, clothID = 0, shoesID = 0, pendantID = 0, weaponID = 0;
  Colour body;                           // what the clothes are tinted in
  int characterColor = 0, eyeColor = 0;  // numbers of the palettes
};

class CharacterModel {
 public:
  using Ready = std::function<void(Ref<SceneObject>)>;

  // Called back once every part is there; with an empty reference when it can't be made.
  static void Make(const Tracked& owner, const CharacterLook& look, Ready ready);
  static CharacterLook HeadLook(const RoleInfo& role);  // what a portrait shows of a player
  static CharacterLook OwnLook();                       // the player's
  // Another model by its bundle, such as "Model/Pets/dog.rs".
  static void MakePlain(const std::string& bundle, const Ready& ready);

  static inline void (*maker)(const Tracked& owner, const CharacterLook& look, Ready ready) = nullptr;
};
