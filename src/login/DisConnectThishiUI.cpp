/*
 * Shows the notice of a lost link only once, and lets a reconnect cancel it while it still opens.
 */
#include "login/DisConnectThishiUI.h"

void DisConnectThishiUI::Show() {
  if (std::exchange(isShow, true)) return;
  Open(
      "disconnect",
      [](DisConnectThishiUI& window) {
        if (!isShow) window.Close();
      },
      {}, [] { isShow = false; });
}

void DisConnectThishiUI::CloseOnConected() {
  isShow = false;
  if (Instance) Instance->Close();
}
