/*
 * Show clears the effects and hands the settlement to a new page. Winner and own place come from
 * the figures of the fighters in GameCache::playerDic; the settlement is merely kept in content
 * and passed on to FightResult3C when the background is clicked. The winner's model stands on a
 * stage that is known by StageName, and OnDestroyed takes it down by that name.
 */
#include "fight/settlement/DLDFinishUI2.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/random.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/settlement/FightResult3C.h"
#include "figures/EquipsController.h"
#include "ui/CharacterModel.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/RTTManager.h"
#include "ui/UIService.h"

static const RegisterComponent<DLDFinishUIMono> registered;

namespace {

constexpr const char* StageName = "DLDFinishUI";
constexpr const char* Poses[] = {"Win", "Dance", "DaZhaoHu"};
constexpr int WithPhone = 2;  // of a girl's

// The own fighter when nobody was beaten.
Ref<PlayerControllerManager> Winner() {
  Ref<PlayerControllerManager> best = GameCache::MainPlayer();
  int most = 0;
  // It takes a higher number to replace the best, so of two fighters with 5 each the first one met
  // stays.
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->PKill > most) {
      best = fighter;
      most = fighter->PlayerInfo->PKill;
    }
  return best;
}

// As the list that follows has it.
int OwnPlace() {
  // Pairs compare PKill first and PKDI on a tie. With an own (5, 2.0), both (6, 0.5) and (5, 2.5)
  // are better, which makes place 3. Equal pairs share a place, and the own entry doesn't count
  // against itself.
  const auto figures = [](const PlayerInfo& info) { return std::pair(info.PKill, info.PKDI()); };
  const auto own = figures(*GameCache::MainPlayer()->PlayerInfo);
  const auto isBetter = [&](const auto& entry) { return entry.second && figures(*entry.second->PlayerInfo) > own; };
  return 1 + static_cast<int>(std::ranges::count_if(GameCache::playerDic, isBetter));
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
  Debuger::Log("winerInfo {} {}", winner.ORoomUserInfo->name, winner.ORoomUserInfo->gid);
  (*Window())["Name"]->SetText(Plain(winner.ORoomUserInfo->name));
  const int place = OwnPlace();
  (*Window())["Own"]->SetText(Format("你是第{}名\n击败{}个", place, GameCache::MainPlayer()->PlayerInfo->PKill));
  // Winner looks at PKill alone and OwnPlace at PKDI too, so the player can be shown here and
  // still be second on a tie. Then the title is left empty.
  if (winner.IsMain()) (*Window())["Title"]->SetText(place == 1 ? "你是全场最佳！" : "");
  const CharacterLook look = CharacterLook::Of(*winner.ORoomUserInfo).In(winner.SelfTrueColor());
  UIService::CreateCharacterModelImg(*this, look, StageName, [this, girl = look.sex != 1](RTTUnit* stage) {
    if (!stage) return;
    View->modelImage->SetTexture(stage->Texture());
    const Ref<EquipsController> hands = stage->Target()->GetBelow<EquipsController>();
    if (!hands) return;
    const int pose = Random::Range(0, static_cast<int>(std::size(Poses)));
    hands->PoseWithEmptyHands(Poses[pose]);
    // The phone goes with the third pose. It may be loaded later, so the callback holds its own
    // reference to the hands.
    if (girl && pose == WithPhone)
      CharacterModel::MakePlain("Model/Models/phone.rs", [hands](Ref<SceneObject> phone) { hands->Hold(phone); });
  });
}

void DLDFinishUI2::OnDestroyed() {
  RTTManager::DestroyUnit(StageName);
  UISingletonMono::OnDestroyed();
}
