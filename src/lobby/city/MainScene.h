// The window over the walkable city: the stick, the way out, and a plate over everybody and everything that can be
// talked to. A plate can be pressed when the player stands near.
#pragma once

#include "ui/UILogic.h"

class NPCUI;
class TouchRotate;
class UIWarpContent;
struct Item;

class MainSceneMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBack;
  Ref<SceneObject> UILeftJoy1, UILeftJoy2, mPlates, mPlate;
  Ref<TouchRotate> mTurn;
  Ref<NPCUI> mTalk;
  Ref<UIWarpContent> mGestures;
  FIELDS_AFTER(UIMonoBase, mBack, UILeftJoy1, UILeftJoy2, mPlates, mPlate, mTurn, mTalk, mGestures)
};

class MainScene : public UISingletonMono<MainScene, MainSceneMono> {
 public:
  MainScene() { UIType = UITypes::界面; }
  static void Show(std::function<void()> ready) {
    Open("mainscene", [ready](MainScene& window) { window.ready = ready; }, {.once = true});
  }
  // `point` is over the head of what `touched` talks to.
  Ref<UIWrapper> AddPlate(const Ref<SceneObject>& point, const std::string& name, std::function<void()> touched,
                          bool onlyNear = false);
  void Ring(const Ref<SceneObject>& point);  // for a while that plate can be pressed from anywhere
  // Of what can be talked to from here; empty when nothing of that name is near.
  Ref<SceneObject> PlateOf(const std::string& name) const;
  void Talk(std::vector<std::string_view> lines = {});  // without lines, the cat's
  void ShowSelf();
  void ShowGestures();           // or hides them
  void StayFor(double seconds);  // then the camera returns

  void OnStarted() override;
  void OnEnabled() override;

 private:
  void Look();
  void ListGestures();
  struct Plate {
    Ref<SceneObject> point;
    Ref<UIWrapper> node;
    std::string name;
    bool onlyNear = false, near = false;
    double ringsUntil = 0;  // game time
  };
  std::vector<Plate> plates;
  std::function<void()> ready;
  Running stay;
  std::vector<const Item*> gestures;
};
