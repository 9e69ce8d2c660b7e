#include "lobby/ZhuChengUI.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "fight/hud/ContinuityKillInfoUI.h"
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
const bool noticesWait =
    (BulletinBoardUI::isLobbyOpen = [] { return static_cast<bool>(ZhuChengUI::Instance); }) != nullptr;
}  // namespace

void ZhuChengUI::OnStarted() {
  Loading::Finish();
  ContinuityKillInfoUI::Forget();
  (*Window())["Logout"]->BindClick([] { ZOBRSDKManager::Instance->DoLogoutBackLogin(); });
  GameDelegateMgr::RegRoleInfoChange(*this, [this] { Refresh(); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { Refresh(); });
  Refresh();
  ShowAvatar();
}

void ZhuChengUI::ShowAvatar() {
  const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
  CharacterLook look;
  look.sex = role.sex;
  look.body = role.sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
  look.characterColor = role.color;
  look.eyeColor = role.eyeColor;
  UIService::CreateCharacterModelImg(*this, look, "Lobby", [this](RTTUnit* stage) {
    if (stage) (*Window())["Avatar"]->SetTexture(stage->Texture());
  });
}

void ZhuChengUI::OnDestroyed() {
  RTTManager::DestroyUnit("Lobby");
  UISingleton::OnDestroyed();
}

void ZhuChengUI::Refresh() {
  const Role& role = *GameCache::GameUserInfo;
  UIWrapper& root = *Window();
  root["Role/Name"]->SetText(Plain(role.roleInfo->name));
  root["Role/Level"]->SetText(std::to_string(role.roleInfo->level));
  root["Money/Gold/Num"]->SetText(std::to_string(role.roleSocial->copper));
  root["Money/Diamond/Num"]->SetText(std::to_string(role.roleSocial->diamond));
}
