/*
 * Loads pictures and equipment models by name and remembers them, so that a file is opened again
 * only after a failure or after the models were cleared. The public calls choose a map and a
 * folder, and Get does the rest. The maps share ownership, which keeps an asset loaded while
 * nobody else uses it.
 */
#include "ui/IconsBundleManager.h"

#include "core/BundleStore.h"
#include "core/Debuger.h"
#include "engine/assets/bundle.h"
#include "engine/render/texture.h"
#include "engine/scene/object.h"

namespace {

std::unordered_map<std::string, std::shared_ptr<Texture>> textures;
std::unordered_map<std::string, std::shared_ptr<Sprite>> sprites;
// One map for all equipment folders, with the bare name as key: models of different types must not
// share a name.
std::unordered_map<std::string, std::shared_ptr<SceneObject>> models;

constexpr const char* Icons = "UI/Icons/";

// The main asset of a file, kept under its name.
template <class T>
std::shared_ptr<T> Get(std::unordered_map<std::string, std::shared_ptr<T>>& known, const std::string& name,
                       const std::string& folder) {
  if (const auto found = known.find(name); found != known.end()) return found->second;
  const std::string file = folder + name + ".rs";
  // Only a note in the log; the file is opened the same way in either case.
  if (folder == Icons && BundleStore::useDownloaded)
    Debuger::Log("Persistant{}：{}", BundleStore::IsDownloaded(file) ? "有" : "无", file);
  const std::shared_ptr<Bundle> bundle = BundleStore::Open(file);
  std::shared_ptr<T> asset = bundle ? bundle->Load<T>() : nullptr;
  // A failure isn't remembered, so a file that arrives later can still be found.
  if (asset) known[name] = asset;
  return asset;
}

struct EquipmentFolder {
  Item_Tpye type;
  const char* folder;
};
// The types that have a model file each; a new one needs its folder here, or GetObjByBundle gives
// null.
constexpr EquipmentFolder equipmentFolders[] = {
    {Item_Tpye::武器, "Model/Equips/"},
    {Item_Tpye::上衣, "Model/Cloths/"},
    {Item_Tpye::鞋子, "Model/Shoes/"},
    {Item_Tpye::挂件, "Model/Pendants/"},
};

}  // namespace

std::shared_ptr<Texture> IconsBundleManager::GetTexutre(const std::string& tName) {
  return Get(textures, tName, Icons);
}
std::shared_ptr<Sprite> IconsBundleManager::GetSprite(const std::string& sName) { return Get(sprites, sName, Icons); }

std::shared_ptr<SceneObject> EquipmentBundleManager::GetObjByBundle(Item_Tpye type, const std::string& equipName) {
  for (const auto& [known, folder] : equipmentFolders)
    if (known == type) return Get(models, equipName, folder);
  return nullptr;
}

// Drops only the references held here: a model that is still in use elsewhere lives on, and the
// next request reads its file again. Pictures stay.
void EquipmentBundleManager::ClearModelDic() { models.clear(); }
