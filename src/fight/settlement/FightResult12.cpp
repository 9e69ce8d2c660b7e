/*
 * The end comes in steps that don't wait for each other: Show stops the fight and opens the
 * window, ShowResult brings the settlement, and ShowFinally reveals the words and the Back button.
 * OnStarted freezes the fighters and sends the camera up, after which the fight style decides
 * which routine goes on. Back leads to the pages that follow, once there is a result. The time
 * scale is shared by the whole game: RiseCamera slows it, and ShowFinally, ShowResult3 and
 * OnDestroyed each set it back to 1.
 */
#include "fight/settlement/FightResult12.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/IMode.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/BeKilledInfor.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AppendObjectController.h"
#include "fight/settlement/FightResult3C.h"
#include "fight/settlement/ResultItem.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/EnterMask.h"

void FightResult12::Show() {
  ScenesManager::SetGameStaue(GameStaue::结束);
  // The flag is set before the window exists, so a second call in the meantime opens nothing.
  if (std::exchange(IsShow, true)) return;
  EffectRecoveryManager::ClearAll();
  Open("fightresult", {}, {}, [] {
    // Left set, the flag would make a later Show return at once.
    IsShow = false;
    GameCache::LeaveFight();
  });
}

void FightResult12::OnStarted() {
  AudioManager::ChangeMusic(AudioName::判断及结果);
  BeKilledInfor::HideWindow();
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->Object().SetActive(false);
  LiveForEver::Instance->NameAndTitles->SetActive(false);
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) Freeze(*fighter);
  (*Window())["Back"]->BindClick([this] { ShowResult3(); });
  RiseCamera();
}

void FightResult12::Freeze(PlayerControllerManager& fighter) {
  if (fighter.robotBehaviorManager && fighter.PlayerInfo->IsOwnerRobot()) {
    fighter.robotBehaviorManager->EnableNavMeshAgent(false);
    fighter.robotBehaviorManager->RemoveBehaviorTree();
  }
  fighter.playerCharatorController->DisableEnergyFull();
  // Some of these parts may be null. The fighter itself is switched off after them.
  for (const Ref<Component>& part :
       std::initializer_list<Ref<Component>>{fighter.flyController, fighter.playerCharatorController,
                                             fighter.mCharactrerController, fighter.rpcPlayerManager})
    if (part) part->SetEnabled(false);
  fighter.SetEnabled(false);
}

// The camera

void FightResult12::RiseCamera() {
  constexpr float Slow = 0.01f, Height = 8;
  Time::SetScale(Slow);
  const Ref<CameraFlowFighting> view = LiveForEver::CameraFlow;
  // The camera's own control stops before the tween takes over its position.
  view->SetEnabled(false);
  Vec3 above = view->Position();
  // Just the height changes: with the player at 2 the camera goes to 10, and x and z stay.
  above.y = GameCache::MainPlayer()->Position().y + Height;
  // The camera may outlive the window.
  Tween::Move(view->Object(), above, 1).RealTime().Then([window = Ref(this)] {
    if (window)
      window->Run(GameCache::RoomInfo->MFightStyle() == FightStyle::推塔 ? window->EnterGameOverForTower()
                                                                         : window->EnterGameOverPath());
  });
}

// The view changes while the mask is white.
Routine FightResult12::EnterGameOverPath() {
  constexpr int UntilWhite = 10;
  EnterMask::Show(false, false, [] {
    if (DoPathManager::IsOpen()) DoPathManager::Instance->PlayGameOver();
  });
  // Frames are counted because the slowed time doesn't stretch them.
  for (int frame = 0; frame < UntilWhite; ++frame) co_await NextFrame();
  DoPathManager::Instance->ToGameOverPath();
}

void FightResult12::ShowFinally() {
  Time::SetScale(1);
  AudioManager::ChangeMusic(_isWin ? AudioName::战斗胜利 : AudioName::战斗失败);
  EffectRecoveryManager::ShowOn(Object(), EffectRecoveryManager::GetEffectObject(_isWin ? "victory_eff" : "Fail_eff"));
  // Levels are passed or not.
  if (GameCache::RoomInfo->Rules().start != FightRules::Start::AtOnce)
    (*Window())["Text/Words"]->SetText(Format("我方  {} : {}  敌方", Score.Own(), Score.Others()));
  else if (_isWin && !IMode::Record.empty())
    (*Window())["Text/Words"]->SetText(IMode::Record);
  for (const char* node : {"Text", "Back"}) (*Window())[node]->Show();
}

// The result

void FightResult12::ShowResult(const Json& settlement) {
  if (HasResult()) return;
  const RoomInfo& room = *GameCache::RoomInfo;
  // From here HasResult holds, which lets the Back button through and turns later settlements
  // away.
  _content = settlement;
  _isWin = settlement["iswin"].Int() != 0;
  CFightStyle = room.MFightStyle();
  RoomInfo::Seats fighters;
  // Seats for which TakeFigures returns false stay out of the score, and so out of the lists on
  // later pages.
  for (const RoomInfo::Seat& seat : room.FightRoomUserList)
    if (ResultItem::TakeFigures(*seat)) fighters.push_back(seat);
  Score = FinalScore::Of(settlement, _isWin, std::move(fighters));
  if (room.Rules().losersBurst) FailDictoryModel();
}

// Who lost bursts into ink.
void FightResult12::FailDictoryModel() {
  // If the settlement and the score agree on who won, those in lost burst. If they differ, say
  // _isWin is true and Score.isWin false, the settlement decides and _winUserList bursts.
  for (const RoomInfo::Seat& seat : _isWin == Score.isWin ? Score.lost : Score._winUserList)
    Run(DieEffet(GameCache::GetPlayerPCM(seat->gid)));
}

Routine FightResult12::DieEffet(Ref<PlayerControllerManager> fighter) {
  constexpr double UntilGone = 0.5;
  if (const auto effect =
          EffectRecoveryManager::GetEffectGameObject("dead_eff", fighter->PlayerInfo->SelfTrueColor())) {
    effect->SetPosition(fighter->Position());
    effect->SetActive(true);
  }
  // Unscaled time again: half a second at 0.01 would otherwise take 50.
  co_await Until([end = Time::Unscaled() + UntilGone] { return Time::Unscaled() >= end; });
  // The fighter may have been destroyed during the wait.
  if (!fighter) co_return;
  const AppendObjectController& models = *fighter->appendObjectController;
  for (const Ref<SceneObject>& body :
       {models.PersonObject, models.cuttlefishObject, fighter->rpcPlayerManager->FishToPersonObj})
    if (body) body->SetActive(false);
}

void FightResult12::ShowResult3() {
  constexpr float Outside = -1940;
  // Until the settlement is there a click does nothing.
  if (!HasResult()) return;
  Time::SetScale(1);
  if (GameCache::RoomInfo->isWatchBattleStyle) return GameCache::LeaveFight();  // he has won nothing
  FightResult3C::Show(_content);
  // The window slides out of sight and stays open, because FightResultList2 still reads Score and
  // CFightStyle from its Instance.
  Tween::MoveLocalX(Object(), Outside, 0.5f);
}

void FightResult12::OnDestroyed() {
  constexpr double ReadyTime = 20;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->RoomUserList) seat->readyFinalTime = Time::Now() + ReadyTime;
  Time::SetScale(1);  // also when the player was thrown out of the fight
  // Allows Show to open the window for the next fight.
  IsShow = false;
  UISingleton::OnDestroyed();
}
