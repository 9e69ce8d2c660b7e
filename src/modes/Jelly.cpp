// A block of jelly: whoever comes down on it is thrown up again, and it wobbles.
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "ui/AudioManager.h"
#include "ui/AudioName.h"

class Jelly : public Component {
 public:
  Vec3 size{1};             // of its body, which stands on its own place
  float speed = 11;         // metres a second, upwards
  Ref<SceneObject> Figure;  // wobbles
  FIELDS(size, speed, Figure)
  void OnFrame() override;

 private:
  bool Carries(const PlayerControllerManager& fighter) const;
  double rested = 0;  // when it throws again
};

static const RegisterComponent<Jelly> registered;

bool Jelly::Carries(const PlayerControllerManager& fighter) const {
  constexpr float Near = 0.35f;  // metres above it
  if (fighter.PlayerInfo->Hp->IsDie()) return false;
  const Vec3 place = glm::inverse(Object().Rotation()) * (fighter.Position() - Position());
  return std::abs(place.x) < size.x / 2 && std::abs(place.z) < size.z / 2 && std::abs(place.y - size.y) < Near;
}

void Jelly::OnFrame() {
  constexpr double Rest = 0.4;
  if (Time::Now() < rested) return;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || !Carries(*fighter)) continue;
    rested = Time::Now() + Rest;
    // Each client throws its own player; robots keep to their ways.
    if (fighter->PlayerInfo->IsMain()) fighter->rpcPlayerManager->Leap(speed);
    if (!Figure) return;
    Figure->SetLocalScale({1.12f, 0.7f, 1.12f});
    Tween::Scale(Figure, 1, 0.7f).Ease(OutElastic);
  }
}
