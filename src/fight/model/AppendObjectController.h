// The parts of a character's model that others reach for: its forms, their animators, bones, and points to hang things
// on.
#pragma once

#include <vector>

#include "engine/scene/component.h"

class Animator;
class JiJiaControl;
class Material;
class PlayerColliderController;
class PlayerControllerManager;
class Visual;

class AppendObjectController : public Component {
 public:
  // Named by the model
  Ref<SceneObject> PersonObject, cuttlefishObject, JiJiaObject;  // person, ink-fish, mech
  Ref<Animator> personAnimator, cuttleFishAnimator, JijiaAniomator;
  std::vector<Ref<Visual>> needChangeColorMeshRenderers;  // in the team's colour
  std::vector<Ref<Visual>> needChangeSkinColorMeshRenderer, needChangeEyeColorMeshRenderer;
  std::vector<Ref<PlayerColliderController>> personplayercolliders, cuttleFishplayercolliders;
  Ref<SceneObject> GuanZiObj, GuanziMoshui;  // the tank on its back, which holds the back piece, and the ink in it
  Ref<SceneObject> hairObject, tireTrans, clothObject, shoeObject;
  Ref<SceneObject> MoyuProjector;  // marks where an ink-fish is
  // Where the hands hold each family of weapons
  Ref<SceneObject> waterGunNativeTransform, xuliNativeTransform, brushNativeTransform, gatlingNativeTransform,
      LDPNativeTransform;
  FIELDS(PersonObject, cuttlefishObject, JiJiaObject, personAnimator, cuttleFishAnimator, JijiaAniomator,
         needChangeColorMeshRenderers, needChangeSkinColorMeshRenderer, needChangeEyeColorMeshRenderer,
         personplayercolliders, cuttleFishplayercolliders, GuanZiObj, GuanziMoshui, hairObject, tireTrans, clothObject,
         shoeObject, MoyuProjector, waterGunNativeTransform, xuliNativeTransform, brushNativeTransform,
         gatlingNativeTransform, LDPNativeTransform)

  // Made or found at run time
  Ref<JiJiaControl> jijiaControll;
  Ref<SceneObject> Bip001RHand, Bip001Head, Bone009, LeftToe, RightToe;
  Ref<SceneObject> leftToeObj, rightToeObj;    // touch what reacts to feet
  Ref<SceneObject> leftfToeObj, rightfToeObj;  // where footprints are left
  Ref<SceneObject> BombPosObj, CamFlowObj, PetTargetObj;
  std::vector<Ref<Visual>> PersonEffectRenders;  // effects that show with the person
  bool IsCanBeSee = false;                       // outlined for everybody

  void Init(PlayerControllerManager& fighter);
  // Points to those parts of its own model that are named like another one's.
  void CopyValueToThis(const AppendObjectController& appendFrom);
  void GetAllNeedBone();
  void CreateFootprintCollision(PlayerControllerManager& fighter);
  void CreateCamFlowObj();
  void CreatePetPosObj();
  void SetRimColor(bool isShow);
  void AddRenderToList(SceneObject& effect);
  std::vector<Ref<Visual>> Body() const;  // the person and what he wears and holds, without effects that hang on him
  void SetPersonObjectLocalEulerAnglesZero();
  void SetPersonObjectLocalPositionZero();

 private:
  void StandOut();
  Ref<SceneObject> MakePoint(const char* name, Ref<SceneObject> parent, Vec3 place);
};
