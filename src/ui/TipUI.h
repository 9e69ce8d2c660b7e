// A line that pops up for a moment.
#pragma once

#include "engine/scene/tween.h"
#include "ui/UILogic.h"

class TipUI : public UISingleton<TipUI> {
 public:
  static void Show(const std::string& infor);
  void OnFrame() override;

 private:
  void SetInfor(const std::string& infor);
  double _showTime = 0;
  std::vector<Tween> _twList;
};
