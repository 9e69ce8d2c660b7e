// The supply package: waits where it landed, for somebody of the own side.
#include "core/SettingUtil.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/log.h"
#include "fight/bombs/StickingBomb.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/SkillMessage.h"

// Once fixed it is in 爆炸, which here means ready to be taken, and the first taker moves it on to
// 等待回收. TriggleAfterAction then looks for the one to help in a range of its own, so he needn't be
// the one who touched it.
class SupplyPackageController : public StickingBomb {
 public:
  Vec3 BoundSize{1};
  FIELDS(BoundSize)

  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnFixedStep() override;

 protected:
  LayerMask Ground() const override { return SettingUtil::LandMindRayLayer; }
  Routine Work() override;
  void TriggleAfterAction() override;

 private:
  Routine LandBomb();
};

static const RegisterComponent<SupplyPackageController> registered;

void SupplyPackageController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  Fly(bomb.SkillMsg->StartPos, row.AttackDistance);
}

Routine SupplyPackageController::Work() {
  // Doesn't burst: the state only lets OnFixedStep begin to look for a taker.
  bombState = BombState::爆炸;
  co_return;
}

void SupplyPackageController::OnFixedStep() {
  BaseBombController::OnFixedStep();
  // Nobody can take it in flight, or a second time.
  if (bombState != BombState::爆炸) return;
  // Used outside a brawl only, where a box of BoundSize is tested. In a brawl the distance to the
  // thrower counts instead, with BoundSize.x as radius, and without a thrower nobody can take it.
  const LayerMask mates = QXFight::WillRayForSupplyPackageNoFloor(Object().Layer());
  // In a brawl it is for nobody else.
  const bool taken = GameCache::RoomInfo->IsDaLuanDouMode()
                         ? bombInfo.PCM && glm::distance(bombInfo.PCM->Position(), Position()) < BoundSize.x
                         : static_cast<bool>(Touched(BoundSize, mates));
  if (taken) Run(LandBomb());
}

Routine SupplyPackageController::LandBomb() {
  // Comes first, so that the fixed steps during the wait below don't start another LandBomb.
  bombState = BombState::等待回收;
  Guarded("ThrowCollider.TriggleAfterAction", [this] { TriggleAfterAction(); });
  // Stays in place for this time after the help was given, but can't be taken again.
  co_await Seconds(row.KeepTime + 0.5f);
  FlyOver();
}

// For the nearest one, on his own client.
void SupplyPackageController::TriggleAfterAction() {
  const Ref<PlayerControllerManager> thrower = GameCache::GetPlayerPCM(bombInfo.AttackUserID);
  // Without the thrower there is no side to search for, so nobody is helped.
  if (!thrower) return;
  Ref<PlayerControllerManager> nearest;
  for (const Ref<Collider>& touched :
       Physics::OverlapSphere(Position(), row.Distance, QXFight::willRaySupplyPackageLayer(*thrower->PlayerInfo))) {
    // The collider may sit on a part below the fighter, so he is looked for upwards. One found
    // through several colliders changes nothing, as only a smaller distance replaces him.
    const Ref<PlayerControllerManager> fighter = touched->Object().GetAbove<PlayerControllerManager>();
    if (fighter &&
        (!nearest || glm::distance(fighter->Position(), Position()) < glm::distance(nearest->Position(), Position())))
      nearest = fighter;
  }
  // The clients search alike, but only the one whose main player is nearest goes on; otherwise the
  // help would be given several times.
  if (!nearest || !nearest->PlayerInfo->IsMain()) return;
  Help(*nearest, Vec3(0));
  LogInfo("补给包碰到东西了 ： {}", nearest->Object().Name());
}
