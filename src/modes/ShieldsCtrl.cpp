#include "modes/ShieldsCtrl.h"

#include "core/AudioManager.h"
#include "fight/fighter/PlayerInfo.h"

static const RegisterComponent<ShieldsCtrl> registered;

void ShieldsCtrl::OnCreated() {
  MonsterCtrl::OnCreated();
  if (CurHP > 0) Hp.emplace(CurHP);
}

void ShieldsCtrl::DeHit(float hitValue) {
  constexpr float Cracks = 0.6f;  // of what it can take
  AudioManager::PlayAudio(AudioName::挡板声音);
  if (SType != static_cast<int>(ShieldType::木盾)) return;
  MonsterCtrl::DeHit(hitValue);
  if (!dead && liewenObj && Left() <= Cracks) liewenObj->SetActive(true);
}

void ShieldsCtrl::Die() {
  dead = true;
  if (const Ref<PlayerInfo> by = currentPlayerInfo()) EffectToTfPosition("hudun_bomb", by->SelfTrueColor());
  AudioManager::PlayAudio(AudioName::木箱爆炸);
  Object().SetActive(false);
}
