#include "modes/FightingUITowerOp.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightJoy.h"
#include "fight/hud/FightingUI.h"
#include "modes/CenterTowerManager.h"
#include "ui/Msg.h"
#include "ui/TouchWidgets.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<FightingUITowerOp> registered;

static int OwnSeat() { return GameCache::MainPlayer()->PlayerInfo->ORoomUserInfo->Loc(); }

void FightingUITowerOp::OnStarted() {
  SitButton->Hide();
  SitButton->BindClick(OnClickSitButton);
}

// It stays when the energy is gone meanwhile.
void FightingUITowerOp::ShowSitButton() const {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const CenterTowerManager& cannon = *CenterTowerManager::Instance;
  const bool isNear = ScenesManager::IsGameRun() && !own->PlayerInfo->Hp->IsDie() && !cannon.sitUserLoc &&
                      glm::distance(own->Position(), cannon.Position()) < cannon.TriggerDistance;
  SitButton->SetShow(isNear && (SitButton->IsShow() || cannon.isEnergyEnough(OwnSeat())));
}

void FightingUITowerOp::OnClickSitButton() {
  if (GameCache::MainPlayer()->PlayerInfo->IsCloudNotDoAct()) return;
  if (!CenterTowerManager::Instance->isEnergyEnough(OwnSeat())) return Msg::ShowMsgErr("能量未满！");
  CenterTowerManager::setIsSit(OwnSeat());
}

void FightingUITowerOp::OnFrame() {
  if (!CenterTowerManager::Instance || !GameCache::MainPlayer()) return;
  const bool sits = CenterTowerManager::Instance->sitUserLoc == OwnSeat();
  if (sits != IsSit) sits ? TakeControls() : Resume();
  ShowSitButton();
  if (IsSit && !Keys::Writing())
    for (const auto& [key, way] : {std::pair('a', -1), {Keys::Left, -1}, {'d', 1}, {Keys::Right, 1}})
      if (Keys::WentDown(key)) CenterTowerManager::getTargetTowerForMain(OwnSeat(), way);
  if (!IsSit || hasFired || !CenterTowerManager::Instance->IsReady() || (fightEffectTime -= Time::Delta()) > 0) return;
  constexpr float Pause = 10;
  fightEffectTime = Pause;
  FightingUI::Instance->StartFightEffect();
}

void FightingUITowerOp::Steer(float more) {
  constexpr float ToNext = 90;
  steps += more;
  if (std::abs(steps) < ToNext) return;
  CenterTowerManager::getTargetTowerForMain(OwnSeat(), std::exchange(steps, 0) < 0 ? -1 : 1);
}

// A swipe turns the cannon to the next tower, a press fires.
void FightingUITowerOp::TakeControls() {
  constexpr double ChargeTime = 0.5;  // seconds
  IsSit = true;
  hasFired = false;
  fightEffectTime = 0;
  FightingUI& screen = *FightingUI::Instance;
  screen.CloseUIJoyOp();
  screen.Call("左右选择防御塔，开火发射！", 0, 4);
  screen.firesAnother = true;
  screen.steers = [self = Ref(this)](float more) {
    if (self) self->Steer(more);
  };
  screen.FightRightJoy->OnJoyStickTouchBegin.Add(seat, [this](Vec2, bool isClick) { _m_isClickFight = isClick; });
  screen.FightRightJoy->OnJoyStickTouchMove.Add(seat, [this](Vec2 moved) { _m_endMovePos = moved; });
  screen.FightRightJoy->OnJoyStickTouchEnd.Add(seat, [this] {
    if (!_m_isClickFight) CenterTowerManager::getTargetTowerForMain(OwnSeat(), _m_endMovePos.x < 0 ? -1 : 1);
  });
  screen.normalButton->AddEvent([] {},
                                [this] {
                                  if (!CenterTowerManager::Instance->IsReady() || std::exchange(hasFired, true)) return;
                                  After(ChargeTime, [] { CenterTowerManager::setIsAttack(OwnSeat()); });
                                },
                                [] {});
  if (LiveForEver::CameraFlow)
    LiveForEver::CameraFlow->SetCameraRotateOnCenterTower(CenterTowerManager::Instance->OnTowerLookAtTarget);
}

void FightingUITowerOp::Resume() {
  IsSit = false;
  seat = {};
  FightingUI::Instance->OpenUIJoyOp();
  FightingUI::Instance->firesAnother = false;
  FightingUI::Instance->steers = {};
  FightingUI::Instance->ResetAttackEvent();
  if (LiveForEver::CameraFlow) LiveForEver::CameraFlow->SetCameraDownTower();
}
