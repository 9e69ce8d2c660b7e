// A developer's text over everything. Made at the first use.
#pragma once

#include "engine/scene/component.h"

class Text;

class LogUiPanel : public Component {
 public:
  static LogUiPanel& GetInstance();
  void OutPutLog(std::string_view str, bool isAdditive);
  void DeleteGo() { Object().Destroy(); }
  void OnFrame() override;

 private:
  Ref<Text> label;
};
