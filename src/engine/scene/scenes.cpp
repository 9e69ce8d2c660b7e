#include "engine/scene/scenes.h"

#include <malloc.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

struct SceneLoad::State {
  bool done = false, failed = false;
};

bool SceneLoad::Done() const { return !state || state->done; }
bool SceneLoad::Failed() const { return state && state->failed; }
float SceneLoad::Progress() const { return Done() ? 1.0f : 0.0f; }

static Scenes::Source source;
static std::string current;

void Scenes::SetSource(Source newSource) { source = newSource; }

const std::string& Scenes::Current() { return current; }

bool Scenes::Load(std::string_view path) {
  const std::shared_ptr<SceneObject> scene = source ? source(path) : nullptr;
  if (!scene) {
    LogError("there is no scene \"{}\"", path);
    return false;
  }
  World& world = World::Get();
  for (SceneObject* root : std::vector<SceneObject*>(world.roots))
    if (!root->kept) world.DestroyNow(*root);
  current = path;
  Time::SceneLoaded();
  // One copy of the whole scene, so that references between its objects hold; then its children are the roots.
  SceneObject* copy = World::CopyBare(*scene);
  const std::vector<SceneObject*> objects = copy->children;
  for (SceneObject* object : objects) {
    object->Detach();
    object->Attach(nullptr);
  }
  delete copy;
  world.UpdateActivity(objects);
  // The old scene is freed at the end of the frame. Its memory lies between what stays, so the system gets it back only
  // when asked to take it.
  OnMainThread([] { malloc_trim(0); });
  return true;
}

SceneLoad Scenes::LoadAsync(std::string_view path) {
  SceneLoad load;
  load.state = std::make_shared<SceneLoad::State>();
  OnMainThread([state = load.state, path = std::string(path)] {
    state->failed = !Load(path);
    state->done = true;
  });
  return load;
}
