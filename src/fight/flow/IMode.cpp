/*
 * Holds what the kinds of fights share: which mode is running, how robots judge and approach a
 * place, and how deeds spread. Do sends a deed to the others through the referee and applies it
 * here at once through HearOf. HearOf deals with hits on monsters itself and hands other kinds to
 * Happen of the running mode, if there is one. Away and Around only compute, so a mode can ask
 * them again whenever it likes.
 */
#include "fight/flow/IMode.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/skills/SkillMessage.h"

void IMode::OnDisabled() {
  // Another mode may have been enabled before this one goes; its entry must then stay.
  if (Instance == this) Instance = nullptr;
}

bool IMode::Decides() { return Fight::Now() && Fight::Now()->referee->DecidesMode(); }

void IMode::Tell(std::shared_ptr<BaseMessage> message) {
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer()) own->PlayerInfo->Tell(std::move(message));
}

float IMode::Away(const PlayerControllerManager& fighter, Vec3 place) {
  constexpr float Detour = 15;  // that he makes to another one
  const float away = glm::distance(fighter.Position(), place);
  // The fighter himself doesn't count, since he isn't nearer than himself. At 20 m with a living
  // mate at 12 m the result is 35, and a second nearer mate adds nothing more.
  const bool isMateNearer = std::ranges::any_of(GameCache::playerDic, [&](const auto& entry) {
    const Ref<PlayerControllerManager>& mate = entry.second;
    return mate && mate->PlayerInfo->Group == fighter.PlayerInfo->Group && !mate->PlayerInfo->Hp->IsDie() &&
           glm::distance(mate->Position(), place) < away;
  });
  return away + (isMateNearer ? Detour : 0);
}

Vec3 IMode::Around(const PlayerControllerManager& fighter, Vec3 place, float apart) {
  constexpr float Breast = 1.5f;
  const Ref<NavAgent> agent = fighter.Object().Get<NavAgent>();
  const AreaMask mask = agent ? agent->mask : AllAreas;
  const Vec3 way = fighter.Position() - place, here = Normalise(Vec3(way.x, 0, way.z)) * apart;
  const auto own = static_cast<float>(fighter.PlayerInfo->ORoomUserInfo->Loc());  // not all at once
  // The sine changes its sign about every 4.5 seconds (pi / 0.7), which swaps the sides tried
  // first. The seat number shifts the phase by one radian for each seat.
  const float side = std::sin(static_cast<float>(Time::Now()) * 0.7f + own) < 0 ? -1.0f : 1.0f;
  for (const float turn : {40.0f, -40.0f, 90.0f, -90.0f, 140.0f, 180.0f}) {
    const std::optional<Vec3> stand = Nav::Sample(place + AngleAxis(turn * side, Up) * here, 0.5f, mask);
    if (!stand || !Nav::Reachable(fighter.Position(), *stand, mask)) continue;
    // From 1 m above the stand to 1.5 m above the target; a floor collider between them rules the
    // stand out.
    const Vec3 look = place + Up * Breast - *stand - Up;
    if (!Physics::Ray(*stand + Up, look, glm::length(look), SettingUtil::floorRayLayer)) return *stand;
  }
  return place;
}

std::vector<Ref<MeshVisual>> IMode::Mark(const SceneObject& dot, const std::vector<Vec3>& line, float apart) {
  std::vector<Ref<MeshVisual>> dots;
  float next = apart / 2;  // metres to it
  for (size_t i = 1; i < line.size(); ++i) {
    const Vec3 way = line[i] - line[i - 1];
    const float length = glm::length(way);
    for (; next < length; next += apart) {
      const Ref<SceneObject> copy = SceneObject::Copy(dot, dot.Root());
      copy->Place(line[i - 1] + Normalise(way) * next, LookRotation(way));
      copy->SetActive(true);
      dots.push_back(copy->Get<MeshVisual>());
    }
    // Carries the rest over the corner, so spacing stays even. With apart 2 and two pieces of 3 m,
    // dots come at 1 m, then at 0 and 2 m of the second piece: 1, 3 and 5 along the line.
    next -= length;
  }
  return dots;
}

void IMode::SendMonsterFire(MonsterCtrl& monster, const MonsterFireMessage& attack) { monster.SetFireTarget(attack); }

void IMode::Do(PlayerInfo& by, const Deed& deed) {
  const auto message = std::make_shared<DeedMessage>();
  message->numbers = deed;
  if (Fight::Now()) Fight::Now()->referee->Tell(by, message);
  HearOf(by, deed);
}

void IMode::HearOf(PlayerInfo& by, const Deed& deed) {
  if (deed.size() < 2) return;
  if (deed[0] != HitsMonster) return Instance ? Instance->Happen(by, deed) : void();
  // The number is an offset from MinMonsterID and the harm is in tenths: {HitsMonster, 3, 125, 0}
  // takes 12.5 from monster MinMonsterID + 3, which survives.
  const Ref<MonsterCtrl> monster = MonstersManager::FindTold(GameCache::MinMonsterID + deed[1]);
  if (!monster || deed.size() < 4) return;
  if (deed[3] && !deed[2]) return monster->Vanish();  // it fell while nobody here could see it
  monster->BeHitWithBasicInfo(by);
  monster->SetHurt(static_cast<float>(deed[2]) / 10, deed[3]);
}
