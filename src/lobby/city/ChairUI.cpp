/*
 * Opens the sitting player's window and binds its controls for getting up, chatting and looking
 * around.
 */
#include "lobby/city/ChairUI.h"

#include "core/ChatInfo.h"
#include "core/LiveForEver.h"
#include "fight/camera/CameraFlowFighting.h"
#include "lobby/TouchRotate.h"
#include "lobby/city/ZhuchengPlayerManager.h"
#include "ui/Screens.h"

void ChairUI::Show() { Open("chairui", {}, {.once = true}); }

void ChairUI::OnStarted() {
  UIWrapper& window = *Window();
  window["Close"]->BindClick([this] {
    ZhuchengPlayerManager::Instance->LeaveChair();
    Close();
  });
  window["Chat"]->BindClick([] { Screens::OpenChat(ChatType::世界频道); });
  window["Look"]->Object().GetOrAdd<TouchRotate>()->OnTurned.Add(*this, [](float degrees) {
    SceneObject& eye = LiveForEver::CameraFlow->Object();
    const Vec3 middle = ZhuchengPlayerManager::Instance->Position();
    const Quat turn = AngleAxis(degrees, Up);
    // Place and rotation take the same turn about the upright axis through the player, so the
    // camera's distance, height and bearing towards him stay the same.
    eye.Place(middle + turn * (eye.Position() - middle), turn * eye.Rotation());
  });
}
