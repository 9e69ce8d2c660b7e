/*
 * Raises a question or exclamation mark over a monster for a second, when its state changes or the
 * own player's projectiles come near. A near grenade is looked for first, then the monster's state
 * decides, and Show drops a repeat of the last reason. While a sign is up nothing new is judged,
 * so a change in that second is answered after it.
 */
#include "modes/MonsterSymboManager.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<MonsterSymboManager> registered;

static Ref<SceneObject> MadeBy(const std::shared_ptr<BaseSkill> PlayerControllerManager::* slot, Vec3 place,
                               float reach) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own || !(*own.*slot)) return nullptr;
  // The key joins the skill's effect with the player's colour; projectiles are found among the
  // effects in use, not in a list of their own.
  const std::string key =
      EffectRecoveryManager::KeyOf(ArtUrl((*own.*slot)->Data.SkillEffect2), own->PlayerInfo->SelfTrueColor());
  for (const Ref<SceneObject>& thing : EffectRecoveryManager::InUse(key))
    if (thing && thing->Active() && glm::distance(thing->Position(), place) <= reach) return thing;
  return nullptr;
}

Ref<SceneObject> MonsterSymboManager::GrenadeNear(Vec3 place, float reach) {
  return MadeBy(&PlayerControllerManager::grenadeSkill, place, reach);
}

void MonsterSymboManager::OnStarted() {
  if (!Monster) Monster = Object().GetAbove<MonsterCtrl>();
}

void MonsterSymboManager::OnFrame() {
  constexpr float Remembers = 2;
  if (!GameCache::MainPlayer() || !Monster || Monster->IsDead()) return;
  if (WenHao->ActiveSelf() || GanTanHao->ActiveSelf()) return;
  const auto reach = static_cast<float>(Monster->Data.Vigilance);
  if (const Ref<SceneObject> grenade = GrenadeNear(Monster->Position(), reach)) {
    Show(Grenade);
    return Monster->MonsterRotate(grenade->Position());
  }
  switch (Monster->monsterStatue) {
    case MonsterStatue::战斗:
      return Show(Fights);
    case MonsterStatue::战斗等待:
      return Show(Waits);
    case MonsterStatue::回置:
      LastSymbo = None;
      return;
    case MonsterStatue::巡逻:
      // On patrol the last reason is forgotten after a while, so a shot still flying by can raise
      // the question mark again.
      if (LastSymbo != None && (time += Time::Delta()) > Remembers) time = 0, LastSymbo = None;
      if (MadeBy(&PlayerControllerManager::attackSkill, Monster->Position(), reach)) Show(Shot);
      return;
    default:
      return;
  }
}

void MonsterSymboManager::Show(Symbo symbo) {
  constexpr int Alarm = 60064;
  constexpr float Lasts = 1;
  // Reasons are compared, not signs: from Fights to Grenade the exclamation mark comes again,
  // though it is the same object.
  if (std::exchange(LastSymbo, symbo) == symbo) return;
  const bool alarmed = symbo == Fights || symbo == Grenade;
  const Ref<SceneObject> sign = alarmed ? GanTanHao : WenHao;
  sign->SetActive(true);
  After(Lasts, [sign] {
    if (sign) sign->SetActive(false);
  });
  if (alarmed) AudioManager::PlayAudio(Alarm);
  Monster->Play("Jingjue");
}
