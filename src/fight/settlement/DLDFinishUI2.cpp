#include "fight/settlement/DLDFinishUI2.h"

#include "character/EquipsController.h"
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/random.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/settlement/FightResult3C.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/RTTManager.h"
#include "ui/UIService.h"

static const RegisterComponent<DLDFinishUIMono> registered;

namespace {

constexpr const char* StageName = "DLDFinishUI";
constexpr const char* Poses[] = {"Win", "Dance", "DaZhaoHu"};

// The own fighter when nobody was beaten. Of several who beat as many it is the one whom the list calls the best.
Ref<PlayerControllerManager> Winner() {
  Ref<PlayerControllerManager> best = GameCache::GetPlayerPCM(GameCache::RoomInfo->MVPgid);
  if (!best || best->PlayerInfo->PKill == 0) best = GameCache::MainPlayer();
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->PKill > best->PlayerInfo->PKill) best = fighter;
  return best;
}

std::string OwnPlace() {
  const PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
  const auto better = std::ranges::count_if(GameCache::playerDic, [&](const auto& entry) {
    return entry.second && entry.second->PlayerInfo->PKill > own.PKill;
  });
  return Format("你是第{}名\n击败{}个", better + 1, own.PKill);
}

}  // namespace

void DLDFinishUI2::Show(const Json& settlement) {
  EffectRecoveryManager::ClearAll();
  Open("dldfinishui", [=](DLDFinishUI2& page) { page.content = settlement; });
}

void DLDFinishUI2::OnStarted() {
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->Object().SetActive(false);
  View->bgClick->BindClick([this] {
    FightResult3C::Show(content);
    Close();
  });
  const PlayerInfo& winner = *Winner()->PlayerInfo;
  (*Window())["Name"]->SetText(Plain(winner.ORoomUserInfo->name));
  (*Window())["Own"]->SetText(OwnPlace());
  if (winner.IsMain()) (*Window())["Title"]->SetText("你是全场最佳！");
  const CharacterLook look = CharacterLook::Of(*winner.ORoomUserInfo).In(winner.SelfTrueColor());
  UIService::CreateCharacterModelImg(*this, look, StageName, [this](RTTUnit* stage) {
    if (!stage) return;
    View->modelImage->SetTexture(stage->Texture());
    const char* const pose = Poses[Random::Range(0, static_cast<int>(std::size(Poses)))];
    if (const Ref<EquipsController> hands = stage->Target()->GetBelow<EquipsController>())
      hands->PoseWithEmptyHands(pose);
  });
}

void DLDFinishUI2::OnDestroyed() {
  RTTManager::DestroyUnit(StageName);
  UISingletonMono::OnDestroyed();
}
