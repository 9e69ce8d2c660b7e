// The window over the walkable city: the older lobby's buttons, a stick, and a plate over everybody and everything that
// can be talked to. A plate can be pressed when the player stands near.
#pragma once

#include "lobby/ZhuchengUIOld.h"

class UIWarpContent;
struct Item;

class MainSceneMono : public UIMonoBase {
 public:
  Ref<SceneObject> mPlates, mPlate;
  Ref<UIWarpContent> mGestures;
  FIELDS_AFTER(UIMonoBase, mPlates, mPlate, mGestures)
};

class MainScene : public UISingletonMono<MainScene, ZhuchengUIOld> {
 public:
  MainScene() { UIType = UITypes::界面; }
  static void Show(std::function<void()> ready);
  // `point` is over the head of what `touched` talks to.
  Ref<UIWrapper> AddPlate(const Ref<SceneObject>& point, const std::string& name, std::function<void()> touched,
                          bool onlyNear = false);
  void Ring(const Ref<SceneObject>& point);  // for a while that plate can be pressed from anywhere
  // Of what can be talked to from here; empty when nothing of that name is near.
  Ref<SceneObject> PlateOf(const std::string& name) const;

  // From where somebody is looked at, and which way, as seen from him.
  struct Sight {
    Vec3 place, turn;
    float fieldOfView = 60, seconds = 0.8f;  // the way there
  };
  // The camera leaves the player for somebody. It comes back when the window that is opened there has gone, or when he
  // walks on.
  static void Approach(const SceneObject& whom, const Sight& sight, std::function<void()> there = {});
  static void NotSeeOtherPlayer(const SceneObject& whom);  // until then
  static void SeeAllPerson();
  void MoveCameraShowUI(std::function<void()> callBack);  // it goes up to the player himself first
  void HideLeftJoy();                                     // he stands still
  void OpenFriend();
  void BagOpen();
  void ShowPerson(const SceneObject& whom, int role = 0);  // who he is; 0: the player himself
  void ShowGestures();                                     // or hides them

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override { UpdateKey(); }

 private:
  static void UpdateKey();
  void BindClick();
  void Frame(const SceneObject& whom, std::function<void()> there, float seconds = 0.6f);
  void Look();
  void ListGestures();
  struct Plate {
    Ref<SceneObject> point;
    Ref<UIWrapper> node;
    std::string name;
    bool onlyNear = false, near = false;
    double ringsUntil = 0;  // game time
  };
  Ref<MainSceneMono> square;
  std::vector<Plate> plates;
  std::function<void()> ready;
  std::vector<const Item*> gestures;
};
