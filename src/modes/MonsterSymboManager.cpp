#include "modes/MonsterSymboManager.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<MonsterSymboManager> registered;

bool MonsterSymboManager::Show(bool alarmed) {
  constexpr int Alarm = 60064;
  constexpr float Lasts = 1;
  const Ref<SceneObject> sign = alarmed ? GanTanHao : WenHao;
  if (sign->ActiveSelf()) return false;
  sign->SetActive(true);
  After(Lasts, [sign] {
    if (sign) sign->SetActive(false);
  });
  if (alarmed) AudioManager::PlayAudio(Alarm);
  return true;
}

static Ref<SceneObject> MadeBy(const std::shared_ptr<BaseSkill> PlayerControllerManager::* slot, Vec3 place,
                               float reach) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own || !(*own.*slot)) return nullptr;
  const std::string key =
      EffectRecoveryManager::KeyOf(ArtUrl((*own.*slot)->Data.SkillEffect2), own->PlayerInfo->SelfTrueColor());
  for (const Ref<SceneObject>& thing : EffectRecoveryManager::InUse(key))
    if (thing && thing->Active() && glm::distance(thing->Position(), place) <= reach) return thing;
  return nullptr;
}

Ref<SceneObject> MonsterSymboManager::GrenadeNear(Vec3 place, float reach) {
  return MadeBy(&PlayerControllerManager::grenadeSkill, place, reach);
}

Ref<SceneObject> MonsterSymboManager::ShotNear(Vec3 place, float reach) {
  return MadeBy(&PlayerControllerManager::attackSkill, place, reach);
}
