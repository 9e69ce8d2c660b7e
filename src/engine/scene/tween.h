// Values that change over time by themselves.
//
//   Tween::Scale(panel, 1, 0.3f).From(0).Ease(OutBack).Then([this] { Ready(); });
//
// A tween starts from the value at its first step, and from then on drives it alone: an earlier tween of the same value
// only keeps its time and its Then. One whose target is gone ends silently. Game time, unless RealTime.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class SceneObject;

enum EaseKind : uint8_t {
  Linear,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InSine,
  OutSine,
  InOutSine,
  InExpo,
  OutExpo,
  InCirc,
  OutCirc,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InElastic,
  OutElastic
};
float Ease(EaseKind kind, float fraction);

enum class Loop : uint8_t {
  Restart,
  BackAndForth,
  Onward,  // each pass goes on from the end of the last
};

class Tween {
 public:
  Tween() = default;
  // Any value. `owner` ends it; two tweens with the same `key` (any address, such as the value's own) drive one value.
  static Tween Value(const Tracked& owner, float to, float seconds, std::function<float()> get,
                     std::function<void(float)> set, const void* key = nullptr);
  static Tween Value(const Tracked& owner, Vec3 to, float seconds, std::function<Vec3()> get,
                     std::function<void(Vec3)> set, const void* key = nullptr);
  static Tween Value(const Tracked& owner, Colour to, float seconds, std::function<Colour()> get,
                     std::function<void(Colour)> set, const void* key = nullptr);

  static Tween Move(Ref<SceneObject> object, Vec3 to, float seconds);  // world position
  static Tween MoveLocal(Ref<SceneObject> object, Vec3 to, float seconds);
  static Tween MoveLocalX(Ref<SceneObject> object, float to, float seconds);
  static Tween MoveLocalY(Ref<SceneObject> object, float to, float seconds);
  static Tween MoveAnchored(Ref<SceneObject> object, Vec2 to, float seconds);
  static Tween Size(Ref<SceneObject> object, Vec2 to, float seconds);
  static Tween Scale(Ref<SceneObject> object, Vec3 to, float seconds);
  static Tween Scale(Ref<SceneObject> object, float to, float seconds) { return Scale(object, Vec3(to), seconds); }
  // Through the points in a smooth line; the first one is reached from the object's place.
  static Tween Along(Ref<SceneObject> object, std::vector<Vec3> points, float seconds);
  // Around its local place, fading out; `swings` to one side or the other in a second.
  static Tween Shake(Ref<SceneObject> object, Vec3 strength, float seconds, float swings = 10);
  // The shorter way.
  static Tween Rotate(Ref<SceneObject> object, Vec3 toDegrees, float seconds);
  static Tween RotateLocal(Ref<SceneObject> object, Vec3 toDegrees, float seconds);
  // By the angles themselves: from 180 to 540 is a whole turn.
  static Tween SpinLocal(Ref<SceneObject> object, Vec3 toDegrees, float seconds);
  static Tween LookAt(Ref<SceneObject> object, Vec3 point, float seconds);
  // Of the first widget on the node: its colour, its opacity, its fill. FadeGroup takes the whole subtree.
  static Tween Tint(Ref<SceneObject> node, Colour to, float seconds);
  static Tween Fade(Ref<SceneObject> node, float to, float seconds);
  static Tween FadeGroup(Ref<SceneObject> node, float to, float seconds);
  static Tween Fill(Ref<SceneObject> node, float to, float seconds);

  Tween& From(float value);
  Tween& From(Vec3 value);     // degrees for turns
  Tween& Ease(EaseKind kind);  // OutQuad unless told otherwise
  Tween& Delay(float seconds);
  Tween& Loops(int count, Loop loop = Loop::Restart);  // -1: without end
  Tween& RealTime();
  Tween& Keep();                            // stays usable after its end, for Restart and PlayBackwards
  Tween& Then(std::function<void()> call);  // after the last loop
  Tween& OnStep(std::function<void()> call);

  void Pause();
  void Play();
  void PlayBackwards();
  void Restart();
  void Complete();
  void Kill();  // without completing
  bool Playing() const;

  // Ends every tween on this object, without completing.
  static void KillAll(const Tracked& target);

  struct Job;

 private:
  explicit Tween(std::shared_ptr<Job> job) : job(std::move(job)) {}
  std::shared_ptr<Job> job;
};
