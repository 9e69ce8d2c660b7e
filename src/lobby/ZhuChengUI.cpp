#include "lobby/ZhuChengUI.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/FunctionOpenData.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "fight/hud/ContinuityKillInfoUI.h"
#include "lobby/FightGameList.h"
#include "lobby/RoomInfoUI.h"
#include "net/ZOBRSDKManager.h"
#include "startup/Loading.h"
#include "ui/BulletinBoardUI.h"
#include "ui/RTTManager.h"
#include "ui/UIService.h"

namespace {
// Opens the window when the lobby's scene starts.
class ZhuChengScene : public Component {
 public:
  void OnStarted() override { ZhuChengUI::Show(); }
};
const RegisterComponent<ZhuChengScene> registered;
const RegisterComponent<ZhuChengUIMono> view;
const bool noticesWait =
    (BulletinBoardUI::isLobbyOpen = [] { return static_cast<bool>(ZhuChengUI::Instance); }) != nullptr;
}  // namespace

void ZhuChengUI::OnEnabled() {
  UISingletonMono::OnEnabled();
  AudioManager::ChangeMusic(AudioName::主界面);
}

void ZhuChengUI::OnStarted() {
  LeaveOrBackToRoom();
  ContinuityKillInfoUI::Forget();
  (*Window())["Logout"]->BindClick([] { ZOBRSDKManager::Instance->DoLogoutBackLogin(); });
  View->mJJCImg->SetShow(FunctionOpenData::IsEnoughToOpenFun(FunctionType::竞技场));
  View->mJJCBtn->BindClick([] { FightGameList::Show(false); });
  GameDelegateMgr::RegRoleInfoChange(*this, [this] { Refresh(); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { Refresh(); });
  Refresh();
  ShowAvatar();
}

// Who comes from the fight of a custom room is in that room again.
void ZhuChengUI::LeaveOrBackToRoom() {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.grid == 0 || room.MRoomMatchType != RoomMatchType::自定义) return Loading::Finish();
  FightGameList::Show(false);
  RoomInfoUI::Show(Loading::Finish);
}

void ZhuChengUI::ShowAvatar() {
  UIService::CreateCharacterModelImg(*this, CharacterModel::OwnLook(), "Lobby", [this](RTTUnit* stage) {
    if (stage) (*Window())["Avatar"]->SetTexture(stage->Texture());
  });
}

void ZhuChengUI::OnDestroyed() {
  RTTManager::DestroyUnit("Lobby");
  UISingletonMono::OnDestroyed();
}

void ZhuChengUI::Refresh() {
  const Role& role = *GameCache::GameUserInfo;
  UIWrapper& root = *Window();
  root["Role/Name"]->SetText(Plain(role.roleInfo->name));
  root["Role/Level"]->SetText(std::to_string(role.roleInfo->level));
  root["Money/Gold/Num"]->SetText(std::to_string(role.roleSocial->copper));
  root["Money/Diamond/Num"]->SetText(std::to_string(role.roleSocial->diamond));
}
