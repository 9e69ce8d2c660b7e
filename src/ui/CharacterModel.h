// Dressed characters for previews and portraits. The room of the characters makes them.
#pragma once

#include <functional>
#include <string>

#include "data/Outfit.h"
#include "engine/base/maths.h"
#include "engine/base/ref.h"

class RoomUserInfo;
class SceneObject;

struct RoleInfo;

struct CharacterLook {
  int sex = 1;  // 1 boy, anything else girl
  UserEquipeds worn;
  Colour body;                           // what the clothes are tinted in
  int characterColor = 0, eyeColor = 0;  // numbers of the palettes

  static CharacterLook Of(const RoomUserInfo& seat);  // in the colour of its side
  static CharacterLook Of(const RoleInfo& role);      // in the colours that one has outside fights
  static CharacterLook Of(const RoleBaseInfo& person, const WornParts& worn);
  static CharacterLook Own();  // the player's
  // The same person with an item put on. A suit brings all its parts; what can't be worn changes nothing.
  CharacterLook With(int itemId) const;
  CharacterLook In(const Colour& ink) const;
};

class CharacterModel {
 public:
  using Ready = std::function<void(Ref<SceneObject>)>;

  // Called back once every part is there; with an empty reference when it can't be made.
  static void Make(const Tracked& owner, const CharacterLook& look, Ready ready);
  // Another model by its bundle, such as "Model/Pets/dog.rs".
  static void MakePlain(const std::string& bundle, const Ready& ready);

  static inline void (*maker)(const Tracked& owner, const CharacterLook& look, Ready ready) = nullptr;
};
