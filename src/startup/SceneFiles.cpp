#include "startup/SceneFiles.h"

#include "engine/assets/bundle.h"
#include "engine/base/text.h"
#include "engine/scene/object.h"
#include "engine/scene/scenes.h"
#include "ui/BundleStore.h"

static std::shared_ptr<SceneObject> Find(std::string_view path) {
  const size_t dot = path.find('.');
  if (dot == path.npos) return BuiltIn::Load<SceneObject>("Scenes/" + std::string(path));
  const auto bundle = BundleStore::Open(Format("Scenes/{}.rs", path.substr(0, dot)));
  return bundle ? bundle->Load<SceneObject>(path.substr(dot + 1)) : nullptr;
}

void SceneFiles::Use() { Scenes::SetSource(Find); }
