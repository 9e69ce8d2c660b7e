/*
 * Lays dots along a line, and passes on deeds, short rows of numbers. Do tells the referee and
 * then calls HearOf itself, so that a deed happens here, too. HearOf turns hits into hurt monsters
 * and leaves the other kinds to Instance.
 */
#include "modes/ModeObject.h"

#include "core/GameCache.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/skills/SkillMessage.h"
#include "modes/MonstersManager.h"

void ModeObject::OnDisabled() {
  if (Instance == this) Instance = nullptr;
}

bool ModeObject::Decides() { return Fight::Now() && Fight::Now()->referee->DecidesMode(); }

std::vector<Ref<MeshVisual>> ModeObject::Mark(const SceneObject& dot, const std::vector<Vec3>& line, float apart) {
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
    // Carries the rest over the corner: with dots 1 m apart and a first piece of 1.2 m, one lies
    // at 0.5 and the next 0.3 into the second piece.
    next -= length;
  }
  return dots;
}

void ModeObject::Do(PlayerInfo& by, const Deed& deed) {
  const auto message = std::make_shared<DeedMessage>();
  message->numbers = deed;
  if (Fight::Now()) Fight::Now()->referee->Tell(by, message);
  HearOf(by, deed);
}

void ModeObject::HearOf(PlayerInfo& by, const Deed& deed) {
  if (deed.size() < 2) return;
  if (deed[0] != HitsMonster) return Instance ? Instance->Happen(by, deed) : void();
  const Ref<MonsterCtrl> monster = MonstersManager::Find(GameCache::MinMonsterID + deed[1]);
  if (!monster || deed.size() < 3) return;
  monster->BeHitWithBasicInfo(by);
  // Hurt travels in tenths: 125 is 12.5.
  monster->SetHurt(static_cast<float>(deed[2]) / 10, deed.size() > 3 && deed[3]);
}
