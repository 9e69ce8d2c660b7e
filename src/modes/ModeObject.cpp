#include "modes/ModeObject.h"

#include "engine/render/renderers.h"
#include "fight/flow/Fight.h"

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
    next -= length;
  }
  return dots;
}
