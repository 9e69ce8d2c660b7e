// The treatment area: whoever of the own side enters it gets the skill's buffs, once.
#include "core/Debuger.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

// Stays where it was placed and hands out help on a timer. InitWithBombInfo empties the list of
// those treated, sets size and place, and starts End, which removes the area later. In between,
// OnFrame looks through the fighters and notes each one it helps, so the list must be empty before
// the first look.
class TreatmentController : public BaseBombController {
 public:
  Ref<SceneObject> XuanWoTf;  // what is seen of it, one unit wide
  FIELDS(XuanWoTf)

  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnFrame() override;

 private:
  Routine End();
  std::vector<int> treatPlayerIDs;
};

static const RegisterComponent<TreatmentController> registered;

void TreatmentController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  treatPlayerIDs.clear();
  Debuger::Log("DamageRadius:{}", row.DamageRadius);
  // The model is one unit wide, so its scale is the diameter: a radius of 3 gives 6.
  XuanWoTf->SetLocalScale(2 * row.DamageRadius);
  Object().SetPosition(bomb.PCM->Position() + Up * 0.26f);
  Run(End());
}

Routine TreatmentController::End() {
  co_await Seconds(row.KeepTime + 2);
  FlyOver();
}

void TreatmentController::OnFrame() {
  // Looks around in every tenth frame only, and not at all once the fighter who placed it is gone.
  if (!bombInfo.PCM || Time::Frame() % 10) return;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter) continue;
    // RunsHere leaves each fighter to the client that runs it.
    const PlayerInfo& info = *fighter->PlayerInfo;
    if (info.Hp->IsDie() || info.Group != bombInfo.PCM->PlayerInfo->Group || !info.RunsHere() ||
        std::ranges::count(treatPlayerIDs, id) || glm::distance(fighter->Position(), Position()) >= row.DamageRadius)
      continue;
    treatPlayerIDs.push_back(id);
    if (info.ORoomUserInfo) Debuger::Log("在治疗区域内:{}", info.ORoomUserInfo->name);
    Help(*fighter, Position());
  }
}
