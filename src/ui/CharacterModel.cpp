#include "ui/CharacterModel.h"

#include "engine/assets/bundle.h"
#include "engine/scene/object.h"
#include "ui/BundleStore.h"

void CharacterModel::Make(const Tracked& owner, const CharacterLook& look, Ready ready) {
  maker(owner, look, std::move(ready));
}

void CharacterModel::MakePlain(const std::string& bundle, const Ready& ready) {
  const std::shared_ptr<Bundle> file = BundleStore::Open(bundle);
  const std::shared_ptr<SceneObject> source = file ? file->Load<SceneObject>() : nullptr;
  ready(source ? SceneObject::Copy(*source) : nullptr);
}
