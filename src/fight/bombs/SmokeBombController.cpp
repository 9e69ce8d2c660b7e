// A cloud of smoke: opponents who stand in it see nothing else.
#include "core/Debuger.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/render/particles.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

class SmokeBombController : public BaseBombController {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnFrame() override;

 private:
  bool Holds(Vec3 point) const;         // at any height
  // Shared by all clouds on this client: while one covers the view, the others don't start again.
  static inline double smokeUntil = 0;  // one cloud at a time is enough
};

static const RegisterComponent<SmokeBombController> registered;

bool SmokeBombController::Holds(Vec3 point) const {
  const Vec3 way = point - Position();
  // DamageSpace is measured from the middle to each side, so an x of 3 makes a cloud 6 wide; its
  // very edge is outside.
  return std::abs(way.x) < row.DamageSpace.x && std::abs(way.z) < row.DamageSpace.z;
}

// The own side looks through it.
void SmokeBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  constexpr float Thin = 0.2f;
  BaseBombController::InitWithBombInfo(bomb, sound);
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Without a thrower or a main player the cloud counts as foreign and is drawn in full.
  const bool mine = own && bomb.PCM && bomb.PCM->PlayerInfo->Group == own->PlayerInfo->Group;
  for (const Ref<Particles>& cloud : Object().AllBelow<Particles>()) cloud->startColour.a = mine ? Thin : 1;
}

void SmokeBombController::OnFrame() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Looks only in every third frame, and not while the view is still covered.
  if (!bombInfo.PCM || !own || Time::Frame() % 3 || Time::Now() < smokeUntil) return;
  // Only the main player of this client is tested, as it is his view that gets covered.
  if (own->PlayerInfo->Group == bombInfo.PCM->PlayerInfo->Group || !Holds(own->Position())) return;
  // Whoever still stands in the cloud when KeepTime is over is covered anew at the next look.
  smokeUntil = Time::Now() + row.KeepTime;
  CoverView();
  Debuger::Log("炸到的是自己");
  Debuger::Log("KeepTime:{}", row.KeepTime);
}
