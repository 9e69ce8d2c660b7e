// A cloud of smoke: opponents who stand in it see nothing else.
#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

class SmokeBombController : public BaseBombController {
 public:
  void OnFrame() override;

 private:
  bool Holds(Vec3 point) const;         // at any height
  static inline double smokeUntil = 0;  // one cloud at a time is enough
};

static const RegisterComponent<SmokeBombController> registered;

bool SmokeBombController::Holds(Vec3 point) const {
  const Vec3 way = point - Position();
  return std::abs(way.x) < row.DamageSpace.x && std::abs(way.z) < row.DamageSpace.z;
}

void SmokeBombController::OnFrame() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!bombInfo.PCM || !own || Time::Frame() % 3 || Time::Now() < smokeUntil) return;
  if (own->PlayerInfo->Group == bombInfo.PCM->PlayerInfo->Group || !Holds(own->Position())) return;
  smokeUntil = Time::Now() + row.KeepTime;
  CoverView();
}
