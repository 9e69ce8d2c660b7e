/*
 * Runs a boss fight from the hit points of its head. OnFrame shows them on the bar, calls helpers
 * at even steps on the way down and ends the fight when the head dies. The client that decides the
 * mode also counts down to the next strike and passes the chosen places to LevelController. Strike
 * then marks a place and fires at it after the warning, while WayOut reads the same marks to tell
 * which way leads out of them.
 */
#include "modes/Boss.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "engine/physics/physics.h"
#include "engine/scene/tween.h"
#include "fight/fighter/NearestFighter.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/monsters/MonstersManager.h"
#include "modes/EnemyMachineGunSkill.h"
#include "modes/LevelController.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<Boss> registered;

namespace {

constexpr int Alarm = 60064, Horn = 60116;
constexpr float Warns = 1.5f;  // seconds from a mark to its strike

// Invincible fighters are passed over, so no strike is aimed at them.
Ref<PlayerControllerManager> Nearest(Vec3 place, float within) {
  return NearestFighter(place, within,
                        [](const PlayerControllerManager& fighter) { return !fighter.PlayerInfo->IsInvincible; });
}

}  // namespace

void Boss::OnStarted() {
  constexpr float FirstPause = 3;
  // GrowFor has to be called before this, later it changes nothing. With three people 1000 points
  // become 3000, and the current value is then filled up to the new maximum.
  head->Hp->Max *= static_cast<float>(people);
  head->Hp->SetCur(head->Hp->Max);
  pause = FirstPause;
}

void Boss::OnDestroyed() {
  if (FightingUI::Instance) FightingUI::Instance->ShowBoss("", 0);
}

void Boss::OnFrame() {
  if (fell || !head || !ScenesManager::IsGameRun() || !FightingUI::Instance) return;
  FightingUI::Instance->ShowBoss(title, head->Left());
  if (head->IsDead()) return GiveUp();
  const auto steps = static_cast<float>(helpers.size() + 1);
  // Two helper groups make three steps: the first comes below 2/3 of the points, the second below
  // 1/3. After a heavy blow through both, they come in successive frames.
  if (angry < helpers.size() && head->Left() < 1 - static_cast<float>(angry + 1) / steps) GetAngry();
  // Bar and anger go on everywhere, but only one side may choose places, or each client would add
  // its own.
  if (!Fight::Now()->referee->DecidesMode()) return;
  pause -= Time::Delta();
  if (pause <= 0) ChoosePlaces();
}

void Boss::GetAngry() {
  helpers[angry++]->SetActive(true);
  FightingUI::Instance->Call(Format("{}发怒了！", title), Alarm, 2.5);
}

// One where somebody is going, the others round him, so that he has to look for the gap.
void Boss::ChoosePlaces() {
  constexpr float Sees = 26, Nearer = 5, Farther = 7, Leads = 0.5f, Sooner = 0.7f;
  // From 4.5 seconds this goes to 3.8 and 3.1 as it gets angry. It is set before the search, so
  // finding nobody also costs a full pause.
  pause = between - Sooner * static_cast<float>(angry);
  const Ref<PlayerControllerManager> target = Nearest(head->Position(), Sees);
  if (!target) return;
  const Vec3 speed = target->mCharactrerController->Velocity() * Vec3(1, 0, 1);
  const float turn = Random::Range(0.0f, 360.0f);
  const auto around = static_cast<int>(2 + angry);
  // -1 is the place where the target will be in half a second at its present speed. The others
  // share the circle evenly: two at first, 180 degrees apart, and four after the second anger, 90
  // apart.
  for (int i = -1; i < around; ++i) {
    const float degrees = turn + 360 * static_cast<float>(i) / static_cast<float>(around);
    const Vec3 aside = i < 0 ? speed * Leads : AngleAxis(degrees, Up) * Forward * Random::Range(Nearer, Farther);
    // Looks from 2 above the target's height to 4 below it. Places without floor there are left
    // out.
    const Hit floor = Physics::Ray(target->Position() + aside + Up * 2.0f, -Up, 6, SettingUtil::floorRayLayer);
    if (floor) LevelController::TellStrike(floor.point);
  }
}

void Boss::Strike(Vec3 place) {
  constexpr int Blow = 6007;
  constexpr float Sky = 16;
  if (!head || head->IsDead()) return;
  if (!std::exchange(warned, true)) FightingUI::Instance->Call("地上亮起的圆圈要炸了，快躲开！", Horn, 3);
  const Ref<SceneObject> mark = EffectRecoveryManager::ShowAt(
      place,
      EffectRecoveryManager::GetEffectGameObject("boss_mark", GameCache::MainPlayer()->PlayerInfo->EnemyTrueColor()));
  // Without a mark to warn the player there is no blow either.
  if (!mark) return;
  std::erase_if(marks, [](const Mark& old) { return old.until < Time::Now(); });
  marks.push_back({place, Time::Now() + Warns});
  Tween::Scale(mark->Find("Fill"), 1, Warns).From(0.05f).Ease(Linear);
  Tween::MoveLocal(mark->Find("Shell"), Vec3(0), Warns).From(Up * Sky).Ease(InQuad);
  // Waits as long as the tweens take, so the blow comes when the shell is down. The head may have
  // died meanwhile, so it is checked again.
  After(Warns, [this, place] {
    if (head && !head->IsDead())
      EnemyMachineGunSkill::MonsterFire(*head, Blow, {.from = place + Up * 0.3f, .to = place + Up});
  });
}

std::optional<Vec3> Boss::WayOut(Vec3 place) const {
  constexpr float Radius = 3;
  for (const Mark& mark : marks) {
    const Vec3 way = (place - mark.place) * Vec3(1, 0, 1);
    // Height doesn't count. Exactly in the middle there is no direction to normalise, so Forward
    // is taken.
    if (mark.until > Time::Now() && glm::length(way) < Radius) return way == Vec3(0) ? Forward : Normalise(way);
  }
  return std::nullopt;
}

// One after the other.
void Boss::GiveUp() {
  constexpr float First = 0.4f, Apart = 0.2f;  // seconds
  // Keeps OnFrame from coming here again and starting the timers anew.
  fell = true;
  FightingUI::Instance->ShowBoss(title, 0);
  for (const Ref<SceneObject>& group : helpers)
    if (!group->ActiveSelf()) group->Destroy();
  // Guards fall after 0.4, 0.6, 0.8 seconds and so on; monsters that aren't guards take no place
  // in the row.
  float after = First;
  for (const Ref<MonsterCtrl>& guard : MonstersManager::Targets()) {
    if (!guard->IsGuard()) continue;
    ::After(*guard, after, [guard] { guard->SetHurt(0, true); });
    after += Apart;
  }
}
