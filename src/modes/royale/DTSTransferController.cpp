#include "modes/royale/DTSTransferController.h"

#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/flow/ScenesManager.h"
#include "modes/royale/ui/DTSMapListUI.h"

static const RegisterComponent<DTSTransferController> registered;

void DTSTransferController::OnCreated() { All.push_back(this); }

void DTSTransferController::OnDestroyed() {
  std::erase_if(All, [this](const Ref<DTSTransferController>& station) { return !station || station == this; });
}

void DTSTransferController::OnFrame() {
  constexpr int Pause = 10;  // frames
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (Time::Frame() % Pause != 0 || !own || !ScenesManager::IsRunning() || own->flyController->IsFly) return;
  // Who only runs across it keeps his eyes on the way.
  constexpr float Stands = 1;  // metres a second
  const bool isNear = glm::distance(own->Position(), Position()) < EnterDistance &&
                      (isEnter || glm::length(own->mCharactrerController->Velocity()) < Stands);
  if (std::exchange(isEnter, isNear) == isNear) return;
  if (isNear)
    DTSMapListUI::Show(this);
  else if (DTSMapListUI::Instance)
    DTSMapListUI::Instance->Close();
}
