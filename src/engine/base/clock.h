// The client's clocks. Constant within a frame, except Real.
#pragma once

#include <cstdint>

class Time {
 public:
  // Game time in seconds: scaled, and standing still at scale 0.
  static double Now();
  // Length of this frame in game time, never above 0.1 s; in a fixed step 0.02.
  static float Delta();
  static float UnscaledDelta();
  static constexpr float FixedDelta = 0.02f;
  // The same without the scale: for what players do while the game stands still.
  static double Unscaled();
  // Real seconds since the client started; runs on in the background.
  static double Real();
  // What Real said when this frame began: one moment for all that is placed in it, however long its work takes.
  static double FrameBegan();
  // Game time since the current scene was loaded.
  static double SinceSceneLoad();
  static int Frame();

  static float Scale();
  static void SetScale(float scale);

 private:
  friend class Engine;
  friend class Scenes;
  static void BeginFrame(float realDelta);
  static void BeginFixedStep();
  static void EndFixedSteps();
  static void SceneLoaded();
};
