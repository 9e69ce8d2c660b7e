// Live 3D previews for windows, and head portraits that are drawn once and kept.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/scene/component.h"
#include "ui/CharacterModel.h"

class Camera;
class Texture;
class UIWrapper;

// A stage far below every map, with a camera that sees only its own model.
class RTTUnit {
 public:
  RTTUnit(int width, int height, Vec3 offset, Vec3 eulerAngles, int place);
  ~RTTUnit();

  Ref<SceneObject> Root() const;
  Ref<Camera> RTTCamera() const;
  std::shared_ptr<Texture> Texture() const;
  Ref<SceneObject> Target() const;
  void SetTarget(Ref<SceneObject> model);  // takes it over; the old one ends at once
  Vec3 Position() const;
  void SetPosition(Vec3 position);
  void AdjustCamera(Vec3 offset, Vec3 eulerAngles);
  void AdjustRenderTarget(int width, int height);

  int Place() const { return place; }  // of the slots side by side
  void SetPlace(int place);

 private:
  int place = 0;
  Ref<SceneObject> root, target;
  Ref<Camera> camera;
  std::shared_ptr<class Texture> texture;
};

class RTTManager {
 public:
  // The colours of portraits outside a fight.
  static constexpr Colour DefHairColorBoy{0.22745098f, 0.3137255f, 0.72156864f, 1};
  static constexpr Colour DefHairColorGirl{0.9254902f, 0.18431373f, 0.90588236f, 1};

  // The stage of that name shows the model from now on; its texture is what windows show.
  static std::shared_ptr<Texture> CreateUnit(const std::string& name, int width, int height, Vec3 offset,
                                             Vec3 eulerAngles, Ref<SceneObject> target);
  static RTTUnit* GetUnit(const std::string& name);
  static bool Exists(const std::string& name);
  static void DestroyUnit(const std::string& name);
  static void DestroyAllUnits();
  static void Update();  // moves the stages side by side

  // Portraits: the head with all of its hat, drawn once for each look and kept.
  static std::string HeadKey(const CharacterLook& look);
  static std::shared_ptr<Texture> GetHeadTexture(const CharacterLook& look);  // null when it wasn't drawn yet
  static std::shared_ptr<Texture> GetDefaultTex();                            // anybody's, if there is one
  // Calls back when it is there, at once when it was made before; with null when it can't be made.
  static void CreateHeadTexture(const CharacterLook& look, std::function<void(std::shared_ptr<Texture>)> ready);
  // Into a node's picture. Until it is there, somebody unknown stands for it.
  static void ShowHead(Ref<UIWrapper> node, const CharacterLook& look, std::function<void()> callBack = {});

 private:
  static inline std::map<std::string, std::unique_ptr<RTTUnit>> units;
};
