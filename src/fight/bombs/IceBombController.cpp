// The ice bomb: what it reaches freezes, and where it burst stands a block of ice for a while.
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "engine/physics/physics.h"
#include "engine/render/renderers.h"
#include "fight/bombs/BodyBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/paint/QXFight.h"
#include "ui/EffectRecoveryManager.h"

class IceBombController : public FearBombController {
 public:
  std::vector<Ref<SceneObject>> MeshObj;  // what is seen of it until it bursts
  FIELDS(MeshObj)

 protected:
  void OnCollision(const Contact& contact) override { Run(Freeze()); }
  LayerMask Victims(const PlayerInfo& thrower) const override { return QXFight::willRayHarmLayerExt(thrower); }

 private:
  static constexpr float Wide = 2.6f;  // where nobody touches the ice any more
  Routine Freeze();
  static Routine LetOut(Ref<SceneObject> ice, Ref<SceneObject> fighter);
  void ShowMesh(bool shown);
};

static const RegisterComponent<IceBombController> registered;

void IceBombController::ShowMesh(bool shown) {
  for (const Ref<SceneObject>& part : MeshObj)
    if (part) part->SetActive(shown);
}

// It is no prison for whom it caught.
Routine IceBombController::LetOut(Ref<SceneObject> ice, Ref<SceneObject> fighter) {
  Physics::SetPairIgnored(ice, fighter);
  co_await Until([=] { return !ice || !ice->Active() || glm::distance(ice->Position(), fighter->Position()) > Wide; });
  Physics::SetPairIgnored(ice, fighter, false);
}

Routine IceBombController::Freeze() {
  bombState = BombState::爆炸;
  SetCollider(false);
  cloneRigidbody()->SetEnabled(false);
  co_await NextFrame();
  bombState = BombState::等待回收;
  const Ref<SceneObject> ice = ShowBurst();
  if (ice) {
    ice->SetPosition(Position() - Up);
    for (const auto& [id, fighter] : GameCache::playerDic)
      if (fighter && glm::distance(fighter->Position(), Position()) < Wide)
        fighter->Run(LetOut(ice, fighter->Object()));
  }
  ShowMesh(false);
  Guarded("ThrowCollider.TriggleAfterAction", [this] { TriggleAfterAction(); });
  co_await Seconds(1);
  const Ref<MeshVisual> block = ice ? ice->GetBelow<MeshVisual>() : nullptr;
  if (block) block->Object().SetLayer(SettingUtil::taiziLayer);
  co_await Seconds(row.KeepTime);
  ShowMesh(true);
  if (block) block->Object().SetLayer(0);
  if (ice) ice->SetActive(false);
  Get<RecoveryTime>()->WaitForRecoveryWithTime();  // at once, or one would see it again
}
