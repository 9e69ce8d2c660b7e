// Nodes that animate themselves by counting frames, 30 a second, and small helpers that lay out children.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

// Steps through numbered frames; each kind says what a frame shows.
class FrameAnimator : public Component {
 public:
  int speed = 10;  // frames of the game per picture
  void OnFrame() override;
  FIELDS(speed)

 protected:
  virtual int FrameCount() const = 0;
  virtual void ShowFrame(int frame) = 0;
  virtual bool Playing() const { return true; }
  virtual void CycleOver() {}
  float counter = 0;
  int shown = -1;  // no frame yet
};

// One child of `gameObj` after the other.
class UIAnimator : public FrameAnimator {
 public:
  Ref<SceneObject> gameObj;
  int loop = -1;      // cycles; -1: without end
  bool Auto = false;  // plays from the start; otherwise only after Replay
  void Replay();
  void OnStarted() override;
  FIELDS_AFTER(FrameAnimator, gameObj, loop, Auto)

 protected:
  int FrameCount() const override { return static_cast<int>(gameObj->ChildCount()); }
  void ShowFrame(int frame) override;
  bool Playing() const override { return gameObj && (loop < 0 || loopNow < loop); }
  void CycleOver() override { ++loopNow; }

 private:
  int loopNow = 0;
};

// Adds one child of `gameObj` after the other, then begins again.
class UIAnimator2 : public FrameAnimator {
 public:
  Ref<SceneObject> gameObj;
  void OnStarted() override { ShowFrame(0); }
  FIELDS_AFTER(FrameAnimator, gameObj)

 protected:
  int FrameCount() const override { return static_cast<int>(gameObj->ChildCount()); }
  void ShowFrame(int frame) override;
};

// Gives all pictures below `gameObj`, or its own, one colour after the other.
class UIAnimator3 : public FrameAnimator {
 public:
  Ref<SceneObject> gameObj;
  std::vector<Colour> Colors;
  static Colour GetColor(std::string_view cstr);
  FIELDS_AFTER(FrameAnimator, gameObj, Colors)

 protected:
  int FrameCount() const override { return static_cast<int>(Colors.size()); }
  void ShowFrame(int frame) override;
};

// A voice message that plays: the waves light up; at rest all are shown.
class UIAnimator4 : public FrameAnimator {
 public:
  std::vector<Ref<SceneObject>> list;
  void Play();
  void Stop();
  void OnStarted() override { Stop(); }
  FIELDS_AFTER(FrameAnimator, list)

 protected:
  int FrameCount() const override { return static_cast<int>(list.size()); }
  void ShowFrame(int frame) override;
  bool Playing() const override { return loop; }

 private:
  bool loop = false;
};

// The pictures Bg/Obj/BgLeft/Bg0 to Bg4 of a window, as many as there are, one after the other.
class BgAnimator : public FrameAnimator {
 public:
  BgAnimator() { speed = 15; }
  void OnStarted() override;

 protected:
  int FrameCount() const override { return static_cast<int>(frames.size()); }
  void ShowFrame(int frame) override;

 private:
  std::vector<Ref<SceneObject>> frames;
};

// An ink-fish that swims up behind a window, with a hop each time, and comes back from below.
class UIMoyu : public FrameAnimator {
 protected:
  int FrameCount() const override { return static_cast<int>(Object().ChildCount()); }
  void ShowFrame(int frame) override;

 private:
  void Hop();
};

// Moves the picture on a surface without end.
class scrolling_panel : public Component {
 public:
  float scrollSpeed = 0.9f, scrollSpeed2 = 0.9f;  // pictures a second, up and to the left
  void OnFixedStep() override;
  FIELDS(scrollSpeed, scrollSpeed2)
};

// The fire button: its layers light up one after the other while it is pressed, and back at double speed.
class UIAnimatorFight : public Component {
 public:
  Ref<SceneObject> gameObj;
  int speed = 10;
  bool isDown() const;
  void SetIsDown(bool pressed) { _isdown = down = pressed; }
  void OnEnabled() override;
  void OnFrame() override;
  FIELDS(gameObj, speed)

 private:
  void Dim(size_t layer, float alpha);
  std::vector<float> alphas;
  int i = 0;
  bool _isdown = false, down = false;
};

enum class DistriType : int32_t { 水平 = 0, 垂直 = 1 };  // horizontal, vertical

// Stacks nodes and grows to hold them.
class FifterChildPos : public Component {
 public:
  void RefreshChildPosy(const std::vector<Ref<Rect>>& list, DistriType type = DistriType::垂直, float gap = 0);
  void RefreshRuneChildPosy(const std::vector<Ref<Rect>>& list);
  static void FifterChildSizDelta(Rect& obj, float x, float y);

 private:
  void Stack(const std::vector<Ref<Rect>>& list, Vec2 direction, float gap, float indent);
};
