#include "lobby/city/ChairUI.h"

#include "core/ChatInfo.h"
#include "lobby/TouchRotate.h"
#include "lobby/city/CameraIn2DZhucheng.h"
#include "lobby/city/ZhuchengPlayerManager.h"
#include "ui/Screens.h"

void ChairUI::OnStarted() {
  UIWrapper& window = *Window();
  window["Close"]->BindClick([this] {
    ZhuchengPlayerManager::Instance->Stand();
    Close();
  });
  window["Chat"]->BindClick([] { Screens::OpenChat(ChatType::世界频道); });
  window["Look"]->Object().GetOrAdd<TouchRotate>()->OnTurned.Add(
      *this, [](float degrees) { CameraIn2DZhucheng::Instance->Turn(degrees); });
}
