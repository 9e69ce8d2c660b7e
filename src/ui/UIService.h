// Pictures that every window uses: icons by name, numbers as pictures, badges, character previews.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ref.h"
#include "ui/CharacterModel.h"

class RTTUnit;
class SceneObject;
class Texture;
struct Sprite;

class UIService {
 public:
  // Null when there is no such icon.
  static std::shared_ptr<Sprite> GetUISprite(const std::string& name);
  static std::shared_ptr<Texture> GetUITexture(const std::string& name);
  static std::shared_ptr<Sprite> GetAdUISprite(const std::string& name);
  static std::shared_ptr<Texture> GetAdUITexture(const std::string& name);
  // Of a text in any colour, so that it can be read over anything.
  static Colour OutlineOf(const Colour& text);

  // Of a rank step: "C", "C+" ... "SSS", and its badge.
  static std::string GetStep(int step);
  static std::string GetStepSpriteName(int step);

  // Shows a number as digit pictures below a node; digits that are there are used again.
  // Shadow and outline are part of the pictures.
  static void GetNumberSpriteName(int Number, Ref<SceneObject> ParentObj, Colour GradientCol, Colour ShadowCol,
                                  Colour OutlineCol, bool isGradient, Colour ImageCol);
  static void GetNumberSpriteName2(std::string_view Number, Ref<SceneObject> ParentObj, int style);
  // The same, and removes everything that is no digit of that style.
  static void GetNumberTextureName2(std::string_view Number, Ref<SceneObject> ParentObj, int style);

  // The preview stage of that name, made when it isn't there; null when the model can't be made.
  static void CreateCharacterModelImg(const Tracked& owner, const CharacterLook& look, const std::string& name,
                                      std::function<void(RTTUnit*)> callBack);
  static void CreatePetModelImg(const std::string& modelName, std::function<void(RTTUnit*)> callBack);
  static RTTUnit* GetCharacterModelRtt(const std::string& name = "CharacterModel");
};
