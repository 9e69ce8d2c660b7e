// Covers the moment in which a view changes: with an ink-fish that bursts, or with a flash. Runs on real time.
#pragma once

#include "ui/UILogic.h"

class EnterMask : public UISingleton<EnterMask> {
 public:
  // `OnLoaded` runs when the mask is about to cover everything, `action` when it is over, in any case.
  static void Show(bool isSmall, bool isOctopus, std::function<void()> action = {},
                   std::function<void()> OnLoaded = {});
  static Routine Cover(bool isOctopus, std::function<void()> OnLoaded = {});  // until it is over
  static inline Event<> Covered;                                              // nothing can be seen: views may change
  void Bright();
  void OnStarted() override;

 private:
  void PlayOctopus();
  void Flash(float from, float to, float delay, std::function<void()> then);
  void End();
  Ref<SceneObject> _bg, _octopus;
  bool _isSmall = false, _isOctopus = false;
  std::function<void()> _callBack;
};
