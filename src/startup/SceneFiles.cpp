/*
 * Supplies scenes by name and exchanges the navigation floor along with them; Use installs Find as
 * the source. When no scene is found, the present floor stays.
 */
#include "startup/SceneFiles.h"

#include "core/BundleStore.h"
#include "engine/assets/bundle.h"
#include "engine/base/text.h"
#include "engine/nav/nav.h"
#include "engine/scene/scenes.h"
#include "ui/Loading.h"

// A bundle that Loading already holds is preferred to opening one.
static std::shared_ptr<Bundle> BundleOf(std::string_view name) {
  const auto known = Loading::SceneAssetbundle.find(name);
  return known == Loading::SceneAssetbundle.end() ? BundleStore::Open(Format("Scenes/{}.rs", name)) : known->second;
}

static std::shared_ptr<SceneObject> Find(std::string_view path) {
  const size_t dot = path.find('.');
  const bool builtIn = dot == path.npos;
  const std::shared_ptr<Bundle> bundle = builtIn ? nullptr : BundleOf(path.substr(0, dot));
  // "Xinshou.Train1" gives the scene "Train1" and the floor "Train1.nav" from the bundle
  // "Xinshou". A name without a dot is built in and gets no floor.
  const std::string name(builtIn ? path : path.substr(dot + 1)), floor = name + ".nav";
  const std::shared_ptr<SceneObject> scene = builtIn  ? BuiltIn::Load<SceneObject>("Scenes/" + name)
                                             : bundle ? bundle->Load<SceneObject>(name)
                                                      : nullptr;
  // What was found takes the present scene's place, its floor included.
  if (scene) Nav::SetMesh(bundle && bundle->Has(floor) ? bundle->Load<NavMesh>(floor) : nullptr);
  return scene;
}

void SceneFiles::Use() { Scenes::SetSource(Find); }
