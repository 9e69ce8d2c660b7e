// The ink pollution bomb: bursts into whatever its row names, a cloud of smoke for instance. That of the pollution
// skill stains the nearest opponent, and his screen.
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "fight/bombs/LiquidBombController.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "ui/EffectRecoveryManager.h"

// Replaces both halves of the burst: ShowBurst puts out the row's effect, and TriggleAfterAction
// stains one fighter.
class InkPollutionBombController : public KonckPersonBombController {
 public:
  void OnStarted() override;
  void SetPlaceObjTransForDts() override;

 protected:
  Ref<SceneObject> ShowBurst() override;
  void TriggleAfterAction() override;

 private:
  Ref<SceneObject> bombEffectObject;  // before the own eyes
};

static const RegisterComponent<InkPollutionBombController> registered;

void InkPollutionBombController::OnStarted() {
  // The own fighter's death takes the cover off the screen. It may come before there was a cover,
  // hence the check inside.
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer())
    own->PlayerDie.Add(*this, [this](int) {
      if (bombEffectObject) bombEffectObject->SetActive(false);
    });
}

void InkPollutionBombController::SetPlaceObjTransForDts() {
  Object().SetLocalPosition({-0.065f, -0.092f, -0.133f});
  Object().SetLocalEuler({97.34f, 0, 0});
  Object().SetLocalScale(0.5f);
}

Ref<SceneObject> InkPollutionBombController::ShowBurst() {
  const Ref<SceneObject> burst = KonckPersonBombController::ShowBurst(row.SkillEffect1);
  if (!burst) return nullptr;
  // A KeepTime of 0 leaves the effect's duration alone.
  if (row.KeepTime > 0) StayFor(row.KeepTime, *burst);
  // An effect that is a bomb itself needs sending off too. It gets the same bombInfo, and so the
  // same thrower.
  if (const Ref<BaseBombController> cloud = burst->Get<BaseBombController>())
    cloud->InitWithBombInfo(bombInfo, willPlayerAudioSource);
  return burst;
}

void InkPollutionBombController::TriggleAfterAction() {
  const Ref<PlayerControllerManager> thrower = GameCache::GetPlayerPCM(bombInfo.AttackUserID);
  // With other skills it ends here. The base method isn't called, so this step neither paints nor
  // hurts.
  if (!thrower || static_cast<SkillEnums>(row.SkillEnum) != SkillEnums::MoshuiWuran) return;
  const auto reached =
      Physics::OverlapSphere(Position(), row.DamageRadius, QXFight::willRayHarmLayer(*thrower->PlayerInfo));
  // Looks at the first collider in the list alone; if no fighter is found above it, nobody is
  // stained.
  const Ref<PlayerControllerManager> nearest =
      reached.empty() ? nullptr : reached.front()->Object().GetAbove<PlayerControllerManager>();
  if (!nearest) return;
  // Two separate questions: buffs are added where that fighter runs, while the screen is covered
  // where he is the main one. The cover is kept so that his death can hide it.
  if (nearest->PlayerInfo->RunsHere()) nearest->playerBuffController->AddBuffs(row);
  if (nearest->PlayerInfo->IsMain()) bombEffectObject = CoverView();
}
