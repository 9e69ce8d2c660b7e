#include "startup/SceneFiles.h"

#include "engine/assets/bundle.h"
#include "engine/base/text.h"
#include "engine/scene/object.h"
#include "engine/scene/scenes.h"
#include "startup/Loading.h"
#include "ui/BundleStore.h"

static std::shared_ptr<SceneObject> Find(std::string_view path) {
  const size_t dot = path.find('.');
  if (dot == path.npos) return BuiltIn::Load<SceneObject>("Scenes/" + std::string(path));
  const std::string_view name = path.substr(0, dot);
  const auto known = Loading::SceneAssetbundle.find(name);
  const auto bundle =
      known == Loading::SceneAssetbundle.end() ? BundleStore::Open(Format("Scenes/{}.rs", name)) : known->second;
  return bundle ? bundle->Load<SceneObject>(path.substr(dot + 1)) : nullptr;
}

void SceneFiles::Use() { Scenes::SetSource(Find); }
