// The gate: takes its owner to his other one. He has to step away from where he came out before one takes him again,
// and a gate that has sent him away twice is used up.
#include "core/SettingUtil.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "ui/EffectRecoveryManager.h"

// Each gate watches its owner by itself in OnFrame and looks up its partner only when he stands in
// it. Arriving marks the partner as arrived, and that mark is what keeps him from being sent
// straight back.
class TransferController : public BaseBombController {
 public:
  FIELDS()
  void SetPlaceObjTrans() override { Object().SetLocalScale(0.3f); }
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void DoSkillActEnd() override;
  void OnFrame() override;

 private:
  Ref<TransferController> Other() const;
  void Send(TransferController& other);
  // Counts departures from this gate, not arrivals, so two gates can be used up at different
  // times.
  int transferCount = 0;
  bool arrived = false;  // the owner came out here, and is still near
};

static const RegisterComponent<TransferController> registered;

void TransferController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  // Both are reset because a gate may be used again after it was put away.
  transferCount = 0;
  arrived = false;
  Object().Place(bomb.SkillMsg->StartPos, Euler(bomb.SkillMsg->PlayerDirction));
  Tween::Scale(Object(), 1, 0.5f);
  StandOnGround();
  // From now on it can send and be found by Other; there is no burst that hurts.
  bombState = BombState::爆炸;
}

Ref<TransferController> TransferController::Other() const {
  for (const Ref<SceneObject>& gate : EffectRecoveryManager::InUse(Get<RecoveryTime>()->pathNameOrEffectName)) {
    const Ref<TransferController> other = gate ? gate->Get<TransferController>() : nullptr;
    // Has to be another gate than this one, at work, and of the same skill, so that nobody comes
    // out at a stranger's gate.
    if (other && other.Get() != this && other->bombState == BombState::爆炸 && other->IsOf(*bombInfo.CSkillAct))
      return other;
  }
  return nullptr;
}

// Robots walk.
void TransferController::OnFrame() {
  // Leaving needs more distance than entering: at 2 away he is outside the 0.8 of the gate, but a
  // gate he came out of stays shut until he is 3 away.
  constexpr float Apart = 3, Wide = 0.8f, High = 2;
  const Ref<PlayerControllerManager> owner = bombInfo.PCM;
  // Only the owner's own client moves him.
  if (bombState != BombState::爆炸 || !owner || !owner->PlayerInfo->IsMain()) return;
  const Vec3 way = owner->Position() - Position();
  // Measured in all three directions, so a jump or fall far enough opens it as well.
  if (glm::length(way) >= Apart) arrived = false;
  if (arrived || owner->PlayerInfo->Hp->IsDie() || std::abs(way.y) > High || glm::length(Vec2(way.x, way.z)) > Wide)
    return;
  // Without a partner nothing happens, and the owner can wait in the gate until one is placed.
  if (const Ref<TransferController> other = Other(); other && !other->arrived) Send(*other);
}

void TransferController::Send(TransferController& other) {
  constexpr int Lasts = 2;
  // Marked before he is moved, so the other gate already knows of him when it next looks.
  other.arrived = true;
  // Slightly above the gate, so that he doesn't come out in the ground.
  bombInfo.PCM->mCharactrerController->Teleport(other.Position() + Up * 0.1f);
  ShowBurst();
  other.ShowBurst();
  // The first departure makes 1 and returns; the second makes 2 and goes on to send the end.
  if (++transferCount < Lasts) return;
  const auto end = std::make_shared<SkillMessage>();
  end->SkillID = row.ID;
  end->CSkillState = SkillState::结束;
  // Tells which gate is used up; the partner keeps its own count and stays.
  end->SkillMsgIdx = BaseBombID;
  bombInfo.CSkillAct->DoAction(end);
}

void TransferController::DoSkillActEnd() {
  // Ignores an end for a gate that is already put away.
  if (bombState != BombState::爆炸) return;
  bombState = BombState::回收;
  FlyOver();
}
