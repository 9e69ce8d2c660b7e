// The time bomb: sticks where it lands and waits for its owner to let it burst. His opponents don't see it lie there.
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "fight/bombs/StickingBomb.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"

// Bursts through DoSkillActEnd, or directly in WaitToEnd when the fighter is gone. Both ask Waits
// first, so it bursts once even if the owner is quicker than the clock.
class TimeBombController : public StickingBomb {
 public:
  void SetPlaceObjTrans() override;
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void DoSkillActEnd() override;

 protected:
  LayerMask Ground() const override {
    return Layer(SettingUtil::floorObjectLayer) | Layer(SettingUtil::moyuEnterLayer);
  }
  void Strike(Collider& touched) override;

 private:
  // In the air or stuck, but not yet bursting or put away.
  bool Waits() const { return bombState == BombState::飞行 || bombState == BombState::黏墙; }
  Routine WaitToEnd();
};

static const RegisterComponent<TimeBombController> registered;

void TimeBombController::SetPlaceObjTrans() {
  Object().SetLocalPosition({-0.027f, -0.176f, -1.491f});
  Object().SetLocalEuler({16.128f, 48.154f, 104.311f});
  Object().SetLocalScale(0.33f);
}

void TimeBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  const bool seen = GameCache::MainPlayer()->PlayerInfo->Group == bomb.PCM->PlayerInfo->Group;
  // Set both ways at each throw, so a bomb that was hidden in an earlier use shows again for the
  // own side.
  for (SceneObject* const part : Object().Children()) part->SetActive(seen);
  Fly(bomb.SkillMsg->StartPos, row.AttackDistance);
  // One clock is enough: its end goes out as a message.
  if (bomb.PCM->PlayerInfo->RunsHere()) Run(WaitToEnd());
}

// The skill tells everybody.
Routine TimeBombController::WaitToEnd() {
  // Counts from the throw, not from the landing, so a long flight leaves less time on the ground.
  co_await Seconds(row.KeepTime);
  // The owner may have let it burst during the wait.
  if (!Waits()) co_return;
  if (!bombInfo.PCM) {  // the range makes a new fighter for each weapon
    Bomb();
    co_return;
  }
  const auto end = std::make_shared<SkillMessage>();
  end->SkillID = row.ID;
  end->CSkillState = SkillState::结束;
  // Doesn't burst here directly; DoSkillActEnd does that when the end arrives.
  bombInfo.CSkillAct->DoAction(end);
}

void TimeBombController::DoSkillActEnd() {
  // An end that comes late, after the burst, is ignored.
  if (Waits()) Bomb();
}

void TimeBombController::Strike(Collider& touched) {
  // The harm is dealt only where the owner's fighter is run; elsewhere the same burst strikes
  // nobody, so a hit doesn't count twice.
  if (bombInfo.PCM && bombInfo.PCM->PlayerInfo->RunsHere()) BaseBombController::Strike(touched);
}
