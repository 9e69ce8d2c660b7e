// The floating message through which errors and notices reach the player.
#pragma once

#include "engine/scene/tween.h"
#include "ui/UILogic.h"

struct ColorMsg {
  std::string msg;
  int type;  // 1 errors, 2 notices, 3 items, 4 players, 5 cyan, 6 numbers
};

class Msg : public UISingleton<Msg> {
 public:
  // May hold colour tags. "{0}开启@芯片" puts the pieces after "@" into the first one.
  static void Show(std::string_view msg);
  static void ShowMsgErr(std::string_view content);
  static void ShowMsgSucc(std::string_view content);
  // Colours each part of the list wherever it occurs, in the list's order.
  static void ShowMsgColor(std::string content, const std::vector<ColorMsg>& obj = {});
  static std::string MsgColorChange(std::string_view msg, int colorType);

 private:
  void SetMessage();
  std::string message;
  std::vector<Tween> twList;
};
