// The camera behind a fighter's shoulder, or behind a tower. It pulls in when something is in the way, and shakes.
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/tween.h"

class Camera;
class Collider;
class PlayerControllerManager;

class CameraFlowFighting : public Component {
 public:
  static constexpr int LateOrder = -10;  // before what looks through it
  FIELDS()

  void StandBehind(const SceneObject& fighter);
  void InitWitRPCPlayerManager(Ref<SceneObject> followed);      // in a fight
  void InitWitZhuchenglayerManager(Ref<SceneObject> followed);  // in the lobby
  void SettingPargamForModel();                                 // eases in again
  Ref<SceneObject> flowGameObject;                              // followed; nothing moves without it

  float jiaodu_y = 0;  // pitch in degrees; positive looks up
  void SetCameraAngel(Vec2 drag);
  void Tilt(float degrees);
  void SetPersonCameraMoveLimit();
  void SetMechCameraMoveLimit();

  void SetCameraRotateOnCenterTower(Ref<SceneObject> anchor);
  void SetCameraDownTower();
  void SetCameraLookAtTarget(Vec3 target);

  bool ShakeOfBurst(Vec3 place);  // false: the player is far away
  void NormalShake(float height, float seconds);
  void DazhaoShake(float height, float seconds);
  void DoShakeCamera();
  // A fighter was hit: it staggers, and the own screen shakes.
  void OnShakeCamera(PlayerControllerManager& attacker, PlayerControllerManager& victim, Vec3 point, Vec3 direction);

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  static constexpr float Fresh = 6, Settled = 20;
  Vec3 WillToPosition(Vec3 from, Vec3 head, Vec3 ahead) const;
  void SetCameraPos();
  void FollowTower();
  struct Shaking {
    float height = 0;  // at present
    Tween tween;
  };
  void Shake(Shaking& which, float height, float seconds, EaseKind ease);

  float maxDistance = 5.8f, headHeight = 2.28f;
  float damping = Fresh;
  Shaking shake, hitShake;  // the second by hits, which don't end what bombs and skills began
  Ref<SceneObject> tower;
  Vec3 towerTarget{0};
};
