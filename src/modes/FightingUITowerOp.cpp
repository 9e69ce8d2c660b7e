/*
 * Gives the player the controls of the cannon while the own fighter sits in it, and the usual ones
 * otherwise. Buttons and swipes only pass wishes to TowerListManager; OnFrame watches who has
 * control and changes the screen when that answer changes. CloseUIJoyOp and Resume are a pair:
 * what one sets on the shared FightingUI and the camera, the other has to take back.
 */
#include "modes/FightingUITowerOp.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightJoy.h"
#include "fight/hud/FightingUI.h"
#include "modes/CenterTowerManager.h"
#include "modes/TowerListManager.h"
#include "ui/TouchWidgets.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<FightingUITowerOp> registered;

static CenterTowerControlType Control() { return TowerListManager::Instance->getCenterTowerControlType(); }

void FightingUITowerOp::OnStarted() {
  SitButton->Hide();
  SitButton->BindClick(OnClickSitButton);
}

// It stays when the energy is gone meanwhile.
void FightingUITowerOp::ShowSitButton() const {
  // Relies on OnFrame, which has made sure of both the cannon and the own fighter before it calls
  // this.
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const CenterTowerManager& cannon = *CenterTowerManager::Instance;
  const bool isNear = ScenesManager::IsGameRun() && !own->PlayerInfo->Hp->IsDie() &&
                      Control() == CenterTowerControlType::None &&
                      glm::distance(own->Position(), cannon.Position()) < cannon.TriggerDistance;
  SitButton->SetShow(isNear && (SitButton->IsShow() || TowerListManager::Instance->isEnergyEnough()));
}

void FightingUITowerOp::OnClickSitButton() {
  // Asks for the seat and no more. IsSit follows in OnFrame once Control() says Self.
  if (!GameCache::MainPlayer()->PlayerInfo->IsCloudNotDoAct()) TowerListManager::Instance->setIsSit(true);
}

void FightingUITowerOp::OnFrame() {
  if (!CenterTowerManager::Instance || !GameCache::MainPlayer()) return;
  const bool sits = Control() == CenterTowerControlType::Self;
  // Both branches set IsSit, so each runs once for a change and not on every frame.
  if (sits != IsSit) sits ? CloseUIJoyOp() : Resume();
  ShowSitButton();
  // Letters typed into a text must not turn the cannon.
  if (IsSit && !Keys::Writing())
    for (const auto& [key, way] : {std::pair('a', -1.0f), {Keys::Left, -1}, {'d', 1}, {Keys::Right, 1}})
      if (Keys::WentDown(key)) TowerListManager::Instance->getTargetTowerForMain(way, true);
  // The countdown stands last, so it runs only while the fighter sits, may fire and hasn't.
  // Boarding sets it to 0: the effect comes as soon as the cannon is ready, then every 10 seconds
  // until the shot.
  if (!IsSit || hasFired || !CenterTowerManager::Instance->IsReady() || (fightEffectTime -= Time::Delta()) > 0) return;
  constexpr float Pause = 10;
  fightEffectTime = Pause;
  FightingUI::Instance->StartFightEffect();
}

// Adds up small movements: 40, 30 and 25 make 95, which passes 90 and turns the cannon once. The
// sum then starts from 0, so one long swipe can turn it several times. Its sign gives the
// direction.
void FightingUITowerOp::Steer(float more) {
  constexpr float ToNext = 90;
  steps += more;
  if (std::abs(steps) < ToNext) return;
  TowerListManager::Instance->getTargetTowerForMain(std::exchange(steps, 0), true);
}

// A swipe turns the cannon to the next tower, a press fires.
void FightingUITowerOp::CloseUIJoyOp() {
  IsSit = true;
  hasFired = false;
  fightEffectTime = 0;
  FightingUI& screen = *FightingUI::Instance;
  screen.CloseUIJoyOp();
  screen.Call("左右选择防御塔，开火发射！", 0, 4);
  screen.firesAnother = true;
  // The screen keeps this function and may outlive this component, hence the check of self.
  screen.steers = [self = Ref(this)](float more) {
    if (self) self->Steer(more);
  };
  screen.FightRightJoy->OnJoyStickTouchBegin.Add(seat, [this](Vec2, bool isClick) { _m_isClickFight = isClick; });
  screen.FightRightJoy->OnJoyStickTouchMove.Add(seat, [this](Vec2 moved) { _m_endMovePos = moved; });
  screen.FightRightJoy->OnJoyStickTouchEnd.Add(seat, [this] {
    // A touch that counted as a click must not turn the cannon as well; of a swipe only the
    // sideways part matters.
    if (!_m_isClickFight) TowerListManager::Instance->getTargetTowerForMain(_m_endMovePos.x, true);
  });
  screen.normalButton->AddEvent([] {}, [this] { OnClickAttackButton(); }, [] {});
  if (LiveForEver::CameraFlow)
    LiveForEver::CameraFlow->SetCameraRotateOnCenterTower(CenterTowerManager::Instance->OnTowerLookAtTarget);
}

void FightingUITowerOp::OnClickAttackButton() {
  constexpr double ChargeTime = 0.5;  // seconds
  // The order matters: a press before the cannon is ready leaves hasFired alone and so doesn't use
  // up the one shot. Later presses end here until the next boarding.
  if (!CenterTowerManager::Instance->IsReady() || std::exchange(hasFired, true)) return;
  After(ChargeTime, [] { TowerListManager::Instance->setIsAttack(true); });
}

void FightingUITowerOp::Resume() {
  IsSit = false;
  // Lets go of the joystick handlers that were added with it, so that swipes no longer turn the
  // cannon.
  seat = {};
  FightingUI::Instance->OpenUIJoyOp();
  FightingUI::Instance->firesAnother = false;
  FightingUI::Instance->steers = {};
  FightingUI::Instance->ResetFireButtonEvent();
  if (LiveForEver::CameraFlow) LiveForEver::CameraFlow->SetCameraDownTower();
}
