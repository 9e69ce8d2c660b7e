// What others see of a fighter from afar: the name over its head, its picture on the fight's screen, its outline
// through walls.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;
class UIWrapper;

class FighterHead : public Component {
 public:
  void Init(PlayerControllerManager& fighter);
  Ref<SceneObject> NameObj, FangxiangObj;
  bool IsShowName = true;
  void ShowName(bool shown);       // of an opponent, for a while
  void ShowSpeaking(bool speaks);  // on the name and on the picture
  Ref<UIWrapper> UIHead;           // the picture
  void SetUIHead(bool dead);
  void SetUIHeadDropLine(bool online);
  void ShowXray(float seconds);
  void HideXray();
  bool IsXray() const { return XrayTime > 0; }  // seen through walls

  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
  FIELDS()

 private:
  Ref<PlayerControllerManager> pcm;
  float XrayTime = 0;
};
