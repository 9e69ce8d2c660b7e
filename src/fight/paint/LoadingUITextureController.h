// A picture that ink bombs paint over while something loads. A tap throws one more.
#pragma once

#include "core/TeamColours.h"
#include "engine/scene/component.h"
#include "fight/paint/TextureController.h"

class RawImage;
struct Sprite;

class LoadingUITextureController : public Component {
 public:
  std::vector<std::shared_ptr<Sprite>> willPaintTextureSource;  // splats
  Ref<SceneObject> startShootTran;                              // where bombs come from
  std::vector<Vec3> vPosArray;                                  // where they go, seen from the picture's centre
  Ref<RawImage> sourceImage;

  void ShootOnce();
  void IsCouldShow(bool isCloudShow);  // whether it throws by itself
  static int RandomColorIndex();

  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;
  FIELDS(willPaintTextureSource, startShootTran, vPosArray, sourceImage)

 private:
  void ShootOne(size_t index, const QxColor& colour);
  void Burst(const Vec3& place, size_t index, const QxColor& colour);
  Routine HitOnePointWithWait(Vec2 point, QxColor colour);
  TextureController texController;
  Scope paints;  // the splats that are under way
  size_t currentIndex = 0, currentColorIndex = 0;
  float lastShoopAddTime = 0;  // seconds since the last shot
  bool isCloudUpdate = true, isPainting = false;
};

// Carries a bomb straight to its place.
class UIBombRun : public Component {
 public:
  void OnInitWithPosition(const Vec3& vPos, Ref<LoadingUITextureController> owner, float runTime,
                          std::function<void()> callBack);
  void OnFrame() override;

 private:
  Ref<LoadingUITextureController> loadingUITexController;
  std::function<void()> runCallBack;
  Vec3 vSpeed{0};
  float left = 0;  // seconds of flight
};
