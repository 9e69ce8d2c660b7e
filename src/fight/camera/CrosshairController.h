// The crosshair of the own fighter: one for each family of weapons, red on an enemy. It shows hits, kills and charges,
// and looks through the scope.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/tween.h"

enum class SelfMode : int32_t;
enum class TbItemSubType2;

// One crosshair. Not all have all parts.
class CrosshairItem : public Component {
 public:
  Ref<SceneObject> ComImg;   // its children take the colour of the target
  Ref<SceneObject> XuliImg;  // fills or shrinks with the charge
  Ref<SceneObject> HitImg, KillImg;
  Ref<SceneObject> AuxiliarylineImg;       // how wide the roller paints
  std::vector<Ref<SceneObject>> BeatImgs;  // spring outwards with a shot, so far:
  float beat = 10;
  FIELDS(ComImg, XuliImg, HitImg, KillImg, AuxiliarylineImg, BeatImgs, beat)

  void Spring(float distance, float seconds);  // 0: back
  void Tint(const Colour& colour, float seconds) const;

 private:
  std::vector<Vec3> rest;
};

// That of mechs, whatever their fighter has in his hands: one picture, and a ring that fills with the charge.
class CrosshairController1 : public CrosshairItem {
 public:
  static inline Ref<CrosshairController1> Instance;
  void OnCreated() override { Instance = this; }
  void JujiBeginXuliCrossHair(float fillTime);
  void JujiEndXuliCrossHair();
  FIELDS_AFTER(CrosshairItem)

 private:
  Tween crosshairInShowImg;  // the ring
};

class CrosshairController : public Component {
 public:
  static inline Ref<CrosshairController> Instance;
  using CallBack = std::function<void()>;

  void ShowHitState();
  void ShowKillState();
  void ShowSZAuxiliaryline();
  void HideSZAuxiliaryline();
  void ChangeWeaponReset();

  // Charges, in seconds to the full one. The sniper's callback comes a little earlier, unless the charge has ended.
  void JujiBeginXuliCrossHair(float fillTime, CallBack callBack);
  void JujiEndXuliCrossHair();
  void ZliudanBeginXuliCrossHair(float scopeTime, float fillTime);
  void ZliudanEndXuliCrossHair();
  void GatingBeginXuliCrossHair(float fillTime, CallBack callBack);  // from where the barrels are
  void GatlingEndXuliCrossHair(float fillTime, CallBack callBack);
  void GatlingDieCrossHair();
  void KillGatlingTween();

  void BeginOpenMirror(float seconds);  // looks closer
  void EndOpenMirror();

  void JQFireAniStart();
  void JQFireAniEnd();
  void JQFireingAni();  // each frame, to let the marks beat meanwhile

  void OnCreated() override { Instance = this; }
  void OnStarted() override;
  void OnFrame() override;
  FIELDS()

 private:
  void InitCrossHair();
  void InitRayDistance();
  void InitChangeSelfMode();
  void ChangeUIWithSelfMode();
  void MutilPlayerIsInCamera();
  void CrosshairAimChange(bool isSmall);
  void Mark(bool kill, float seconds);
  void ShowGuide(bool shown);
  void ShowOwnBody(bool shown);
  Ref<CrosshairItem> Of(TbItemSubType2 weapon) const;

  Ref<SceneObject> CrosshairObject;
  Ref<CrosshairItem> NowCrosshairItem;
  SelfMode lastSelfMode{};
  float rayDistance = 3;
  std::optional<bool> onTarget;  // as it is coloured
  bool scoped = false, hidden = false;
  int ChangeNum = 0, FrameNum = 0;  // beats, and calls, since the last release
  // The rings of snipers and of launchers, that of the gatling on its way up and down, and the scope
  Tween crosshairInShowImg, liudanXuliCrossBlueTweener, showImageXuliTweener, showImageFireTweener, camerafieldTweener;
  Scope charging;
};
