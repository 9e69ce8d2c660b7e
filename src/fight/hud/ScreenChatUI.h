// Chat that flies over the lobby's screens, one line each. The layer of all lines moves; a line only has its place on
// it.
#pragma once

#include <list>
#include <string>
#include <vector>

#include "ui/UILogic.h"

class ScreenChatUI : public Component {
 public:
  static void Show(const std::string& msg);
  static void FlyOver();  // from now on, if the player wants any

  static inline std::vector<Ref<ScreenChatUI>> UnUsingScreenChatUI;  // hidden, to be used again
  static inline std::list<int> HeightList;                           // lanes that are taken

  void ReliveChat(const std::string& msg);
  void OnStarted() override;

 private:
  void SetAndPlay();
  bool GetHight();  // false: all lanes are taken

  Ref<UIWrapper> msgText;
  std::string chatMsg;
  int height = 0, halfScreenHeight = 0, halfScreenWidth = 0;
};

// Brings what was said lately back, over the lobby's screens.
class ScreenChatController : public Component {
 public:
  void OnFrame() override;

 private:
  size_t index = 0;
  double lastTime = 0;
};
