// An icon that explains its skill or item while a finger is on it.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UIWrapper.h"

class PointShowInfoUI : public PointerHandler {
 public:
  static inline Ref<PointShowInfoUI> Instance;  // the last one that started
  int PoitSkillID = 0, PoitItemID = 0;          // 0: none; a skill counts first

  Ref<SceneObject> PoitInfoUI;  // the panel
  Ref<Rect> Bg;                 // as high as the description needs
  Ref<UIWrapper> Icon, Name, Msg;
  Vec3 BGvector3{0};  // how the background is turned, in degrees

  void OnStarted() override;
  void OnPointerDown(const PointerEvent&) override { showSkillInfo(); }
  void OnPointerUp(const PointerEvent&) override { hideSkillInfo(); }
  void showSkillInfo();
  void hideSkillInfo();
  FIELDS(PoitSkillID, PoitItemID, PoitInfoUI, Bg, Icon, Name, Msg, BGvector3)

 private:
  void Explain(int icon, const std::string& name, const std::string& words);
};
