// A chest of the lucky draw, and who strikes it open. Its moves tell when what is to be seen around it.
#pragma once

#include "engine/scene/component.h"

class Animator;

class BoxNpcController : public Component {
 public:
  static inline Ref<BoxNpcController> Instance;  // the one that is drawn from
  Ref<Animator> PersonAnimator, BoxAnimator;

  void SetLuckyNpcInstance();
  void OpenLuckyDrawUI();  // in the light of a lamp
  void OpenBox();
  void RestartBox();

  void OnCreated() override;
  FIELDS(PersonAnimator, BoxAnimator)

 private:
  void Play(const char* trigger);
  void OpenEvent();
  void BoxShowEvent();
  void LuodiEvent();
  Ref<SceneObject> openEffObj, boxShowEffObj, luodiEffObj, hitEffObj, spotlightObj;
  double lastLuodi = 0;  // game time when it landed last
};
