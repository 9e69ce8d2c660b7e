/*
 * Makes a board out of a monster: hits and flying bodies both end in HitShield for the clatter,
 * but DeHit alone passes damage on, and just for a wooden one.
 */
#include "modes/ShieldsCtrl.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

// What flies against it makes it clatter, too.
class ShieldBoard : public Component {
 public:
  void OnContactBegan(const Contact& contact) override {
    if (contact.Object().Get<Body>()) ShieldsCtrl::HitShield();
  }
  FIELDS()
};

static const RegisterComponent<ShieldsCtrl> registered;
static const RegisterComponent<ShieldBoard> board;

void ShieldsCtrl::InitMonster() {
  MonsterCtrl::InitMonster();
  // A CurHP of 0 keeps the hit points the base class set up, so this has to come after it.
  if (CurHP > 0) Hp.emplace(CurHP);
}

void ShieldsCtrl::DeHit(float hitValue) {
  constexpr float Cracks = 0.6f;  // of what it can take
  HitShield();
  if (SType != static_cast<int>(ShieldType::木盾)) return;
  Debuger::Log("{}:{}", hitValue, Hp->Cur());
  // Left() is read before the base class gets this hit, so the cracks go by what earlier hits
  // left. liewenObj keeps a second set from being put on top.
  if (!liewenObj && Left() <= Cracks)
    liewenObj = EffectRecoveryManager::ShowOn(Object(), EffectRecoveryManager::GetEffectObject("hudun_crack"));
  MonsterCtrl::DeHit(hitValue);
}

void ShieldsCtrl::HitShield() {
  Debuger::Log("   挡板声音    ");
  AudioManager::PlayAudio(AudioName::挡板声音);
}

void ShieldsCtrl::Die() {
  dead = true;
  EffectToTfPosition("hudun_bomb", GameCache::MainPlayer()->PlayerInfo->SelfTrueColor());
  AudioManager::PlayAudio(AudioName::木箱爆炸);
  Object().SetActive(false);
}
