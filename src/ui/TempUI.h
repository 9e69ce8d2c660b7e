// Shows how much the cache holds, and empties it.
#pragma once

#include "ui/UILogic.h"

class TempUI : public UISingleton<TempUI> {
 public:
  static void Show(std::function<void()> callBack = {});
  void OnStarted() override;

 private:
  void Summarise();
  Routine Clear();
  std::vector<std::string> fileList;
};
