#include "modes/GeniusEnemyCtrl.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/tween.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/NearestFighter.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "modes/LevelController.h"
#include "modes/Summoner.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<GeniusEnemyCtrl> creature;
static const RegisterComponent<EffectLookAtTarget> arrow;

void GeniusEnemyCtrl::OnFrame() {
  constexpr float Reach = 3;
  const bool free = (!monsterDieSummon || monsterDieSummon->IsActive()) &&
                    (!LevelController::Instance || LevelController::Instance->IsClear());
  if (!ScenesManager::IsRunning() || !free) return;
  if (Cage && Cage->ActiveSelf()) {
    Cage->SetActive(false);
    SetGuideTarget(Object());
    if (FightingUI::Instance) FightingUI::Instance->Call("笼子开了！走到小章鱼身边", 0, 4);
  }
  if (!NearestFighter(Position(), Reach)) return;
  SetGuideTarget(nullptr);
  if (LevelController::Instance) LevelController::Instance->Pass();
}

void GeniusEnemyCtrl::Rejoice() {
  constexpr int Cheers = 60023;
  constexpr float Height = 1.1f, Hop = 0.28f, Away = 5;
  Tween::MoveLocalY(Object(), Object().LocalPosition().y + Height, Hop).Ease(OutQuad).Loops(-1, Loop::BackAndForth);
  AudioManager::PlayAudio(Cheers);
  Run(Confetti());
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const Ref<CameraFlowFighting> view = CameraFlowFighting::Instance;
  if (!own || !view) return;
  own->StandStill();
  own->PlayerInfo->SetCannotDoAnything();
  if (own->PlayerInfo->Form() == SelfMode::墨鱼) own->rpcPlayerManager->ChangeToHuman(false);
  FightBaseUI::BInstance->ShowControls(false);
  view->SetEnabled(false);
  // From the side, so that both are seen, and where nothing stands in between.
  const Vec3 aim = (Position() + own->Position()) * 0.5f + Up * 1.4f;
  const Vec3 friends = Normalise((own->Position() - Position()) * Vec3(1, 0, 1));
  Vec3 place = view->Position();
  for (const float turn : {70.0f, -70.0f, 110.0f, -110.0f, 30.0f}) {
    const Vec3 way = AngleAxis(turn, Up) * friends * Away + Up;
    if (Physics::Ray(aim, way, glm::length(way), SettingUtil::floorRayLayer)) continue;
    place = aim + way;
    break;
  }
  for (const Ref<SceneObject>& figure : {Ref(Object()), Ref(own->Object())}) {
    const Vec3 look = (place - figure->Position()) * Vec3(1, 0, 1);
    if (look != Vec3(0)) figure->SetRotation(LookRotation(look));
  }
  Tween::Move(view->Object(), place, 0.6f).Ease(OutQuad).OnStep([view, aim] {
    view->Object().SetRotation(LookRotation(aim - view->Position()));
  });
}

Routine GeniusEnemyCtrl::Confetti() {
  constexpr Colour Colours[] = {Colour::Bytes(255, 95, 143), Colour::Bytes(255, 200, 58), Colour::Bytes(91, 214, 255),
                                Colour::Bytes(125, 244, 130), Colour::Bytes(170, 120, 255)};
  for (size_t i = 0; i < 20; ++i) {
    const Vec3 place =
        Position() + Vec3(Random::Range(-2.5f, 2.5f), Random::Range(1.5f, 3.5f), Random::Range(-2.5f, 2.5f));
    EffectRecoveryManager::ShowAt(
        place, EffectRecoveryManager::GetEffectGameObject("Bomb_qiqiu", Colours[i % std::size(Colours)]));
    co_await Seconds(0.16);
  }
}

void GeniusEnemyCtrl::Flinch() {
  MonsterCtrl::Flinch();
  heal.Stop();
  heal = After(1, [this] { Hp->ReliveHp(); });
}

// It is back at once: a level needs its end.
void GeniusEnemyCtrl::Die() {
  ShowEffect(DeathEffect, GameCache::MainPlayer()->PlayerInfo->SelfTrueColor());
  DeathDropItem();
  Hp->ReliveHp();
}

void GeniusEnemyCtrl::SetGuideTarget(Ref<SceneObject> target) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own) return;
  Ref<EffectLookAtTarget> pointer = own->Object().GetBelow<EffectLookAtTarget>();
  if (!pointer) {
    const Ref<SceneObject> effect = EffectRecoveryManager::ShowOn(
        own->Object(), EffectRecoveryManager::GetEffectGameObject("jiantou_fangxiang"), Up * 2.1f);
    if (!effect) return;
    pointer = effect->GetOrAdd<EffectLookAtTarget>();
  }
  pointer->Target = target;
  pointer->Object().SetActive(static_cast<bool>(target));
}

void EffectLookAtTarget::OnLateFrame() {
  if (!Target) return;
  const Vec3 way = Target->Position() - Position();
  Object().SetRotation(LookRotation({way.x, 0, way.z}));
}
