// Directs the cameras of a fight: the way over the map, both teams, Ready-Go; the killer of a dead player; the return
// of fighters; the end.
#pragma once

#include "engine/scene/component.h"

class Camera;
class OnReply;
class PlayerControllerManager;

// Where the camera flies at the start and at the end.
class CameraPath : public Component {
 public:
  std::vector<Vec3> points;  // in the world
  Vec3 lookAt{0};
  float seconds = 6;
  FIELDS(points, lookAt, seconds)
};

class DoPathManager : public Component {
 public:
  static inline Ref<DoPathManager> Instance;
  static bool IsOpen() { return static_cast<bool>(Instance); }
  Ref<SceneObject> fuhuodian1, fuhuodian2, MyFuhuodian;  // where the teams start; the own place in brawls
  Ref<CameraPath> doTPath, GameOverPath;
  FIELDS()

  virtual Routine Play();  // the way over the map, both teams, Ready-Go
  void ToView1();          // of the first team
  void Direct(bool on);    // this camera shows the fight, or the one behind the fighter

  Ref<SceneObject> attackPlayer;  // whom the camera shows while the player is out
  void SetAttackID(int attackId);
  void SetActivityButton(PlayerControllerManager& fighter, bool act);  // what the player fights with
  void CameraFollowByAttack();
  void SetCameraLookAt(bool on);
  void Follow(Ref<SceneObject> node);                        // with the fight's camera
  void ReLiveView(PlayerControllerManager& fighter);         // from behind the player, who is on his pad
  void ReliveViewOfOther(PlayerControllerManager& fighter);  // the glow about him

  // The end, in GameOver.cpp
  void ToGameOverPath();
  void PlayGameOver();
  Routine WaitForResult();          // which is shown then
  void AskForResult(double after);  // seconds, in which it may still come by itself; without one he leaves the fight

  void OnCreated() override;
  void OnStarted() override { Direct(true); }

 private:
  Routine Fly(Ref<CameraPath> path);
  void View(Ref<SceneObject> place, Vec3 from);
  void ToHuman(int group);
  Routine FollowAttacker();
  Routine GameOverView();
  Routine WaitToSendOnceResult(double after);
  void SendResult(OnReply callBack);
  Ref<Camera> camera;
  bool _cameraLookAt = false;
};
