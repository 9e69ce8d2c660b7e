#include "lobby/RoomInfoUI.h"

#include "core/AudioManager.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/PrefsService.h"
#include "data/ArtResource.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "net/ServerAPI.h"
#include "startup/LiveForEver.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<RoomInfoUserInfoMono> plate;
const RegisterComponent<RoomModelItemMono> item;
const RegisterComponent<RoomInfoPlayerNumManagerItemMono> number;
const RegisterComponent<RoomInfoUIMono> view;

bool isCreating = false;  // the window is on its way

}  // namespace

void RoomInfoUI::Show(std::function<void()> LoadedCallBack, RoomInfoUIType type) {
  rInfoType = type;
  LiveForEver::Instance->NameAndTitles->SetActive(false);
  LiveForEver::Instance->ScreenChats->SetActive(PrefsService::GetDanMuToggle() == 1);
  if (Instance) {
    Instance->ShowAgain();
    if (LoadedCallBack) LoadedCallBack();
    return;
  }
  if (isCreating) return;
  isCreating = true;
  const auto arrived = [LoadedCallBack = std::move(LoadedCallBack)] {
    isCreating = false;
    if (LoadedCallBack) LoadedCallBack();
  };
  Open(
      "roominfo", [arrived](RoomInfoUI&) { arrived(); }, {}, arrived);
}

void RoomInfoUI::ShowAgain() {
  isLeft = false;
  Window()->SetShow(true);
  View->ChangeRoomPassword->Hide();
  View->Mask->Hide();
  ResetAddRebootTime();
  Change();
}

void RoomInfoUI::OnCreated() {
  UISingletonMono::OnCreated();
  View->RobotAddBtn->SetShow(GameCache::runModel == RunModel::内部测试);
  IsStart = false;
  CreatePlatform();
}

void RoomInfoUI::OnStarted() {
  GameDelegateMgr::RegRoomChange(*this, [this](const Json&) { RoomChangeCallBack(); });
  View->BackBtn->BindClick([this] { OnClickBack(); }, false);
  View->Mask->BindClick([this] {
    constexpr double LongestStart = 15;
    if (Time::Now() - maskShowTime > LongestStart) View->Mask->Hide();
  });
  BindStart();
  BindSettings();
  Change();
  isInited = true;
}

void RoomInfoUI::OnEnabled() {
  UISingletonMono::OnEnabled();
  if (_platformObj) _platformObj->SetActive(true);
}

void RoomInfoUI::OnDisabled() {
  if (_platformObj) _platformObj->SetActive(false);
  UISingletonMono::OnDisabled();
}

void RoomInfoUI::OnDestroyed() {
  if (_platformObj) _platformObj->Destroy();
  UISingletonMono::OnDestroyed();
}

// What is shown

void RoomInfoUI::Change() {
  ModeTypeChange();
  RoomUserAddAndRemove();
  SetRoomname();
  SetOwnerChangeNum();
  SetStartReadyCancelBtn();
  MapTypeChange();
  TimeCountDown();
}

void RoomInfoUI::RoomChangeCallBack() {
  if (!IsOpen()) return;
  if (GameCache::RoomInfo->GetSelfInfo()) return Change();
  LeaveLocally();
}

void RoomInfoUI::ModeTypeChange() {
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  ChangeLayout(GameCache::RoomInfo->IsDaLuanDouMode());
  SetBgColor();
  View->ModeTypeCnText->Set(FightRules::NameOf(style));
  if (const BattlePatternData* const row = GameCache::BattlePatternDatas.Find(static_cast<int>(style)))
    View->ModeTypeIcon->SetSprite(UIService::GetUISprite(row->Icon));
}

void RoomInfoUI::MapTypeChange() {
  constexpr int AnyMap = -1;
  const int id = GameCache::RoomInfo->mapId;
  if (id == AnyMap) return View->MapTypeCnText->Set("全图随机");
  const GameMap* const map = GameCache::Map.Find(id);
  if (!map) return;
  View->MapTypeCnText->Set(map->Name);
  if (GameCache::ArtResource.Contains(map->Revealmap))
    View->MapTypeIcon->SetSprite(UIService::GetUISprite(ArtUrl(map->Revealmap)));
  else
    Debuger::LogError("资源不存在：{}{}", map->Name, map->Revealmap);
}

void RoomInfoUI::SetRoomname() {
  const RoomInfo& room = *GameCache::RoomInfo;
  View->RoomName->Set(Plain(room.name));
  UIService::GetNumberSpriteName(room.roomNum, View->RoomNameID,
                                 {.gradient = {0, 0, 0, 0}, .image = Colour::Bytes(104, 148, 223)});
  View->ClockImg->SetShow(room.isPasswordRoom);
}

void RoomInfoUI::ShowMask() {
  if (!Instance) return;
  Instance->maskShowTime = Time::Now();
  Instance->View->Mask->Show();
}

// Leaving

void RoomInfoUI::OnClickBack() {
  ServerAPI::LeaveGameRoom({*this, [this](const Reply&) { LeaveLocally(); }});
}

void RoomInfoUI::LeaveRoom() {
  if (Instance) Instance->LeaveLocally();
}

void RoomInfoUI::LeaveLocally() {
  if (!IsOpen()) return;  // the reply and the news of it both lead here
  isLeft = true;
  AudioManager::PlayAudio(AudioName::返回);
  ClosePanels();
  LiveForEver::Instance->NameAndTitles->SetActive(true);
  GameCache::RoomInfo->Clean();
  TimeCountDown();
  Window()->Hide();
}
