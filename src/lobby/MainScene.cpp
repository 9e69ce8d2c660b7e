/*
 * Puts a character model on a named stage and hands that stage to the caller, reusing one that
 * already exists.
 */
#include "lobby/MainScene.h"

#include "engine/render/renderers.h"
#include "engine/scene/component.h"
#include "ui/CharacterModel.h"
#include "ui/RTTManager.h"

namespace {

constexpr std::string_view RewardSkins[] = {"Gold_Skin", "zuanshi_Skin", "binggoqiu_Skin"};

}  // namespace

void MainScene::CreateCharacterModelImgForActLoginWeekUI(const Tracked& owner, const std::string& _name,
                                                         const std::string& _loginmodelname,
                                                         std::function<void(RTTUnit*)> callBack) {
  if (_name.empty()) return;
  // An existing stage is handed over at once, with the model it has; _loginmodelname plays no part
  // then.
  if (RTTUnit* const known = RTTManager::GetUnit(_name)) return callBack(known);
  const auto show = [=](Ref<SceneObject> model) {
    if (!model) return;
    RTTManager::CreateUnit(_name, 600, 640, {-0.1f, 1.02f, 6.18f}, {0, 180, 0}, model);
    RTTUnit* const unit = RTTManager::GetUnit(_name);
    unit->RTTCamera()->fieldOfView = 30;
    // Reward skins are a second model, hung on the first. The callback waits for it, but comes
    // even if the skin can't be made.
    if (std::ranges::find(RewardSkins, _name) == std::end(RewardSkins)) return callBack(unit);
    CharacterModel::MakePlain("Model/Models/" + _name + ".rs", [=](Ref<SceneObject> skin) {
      if (skin) skin->SetParent(model, Keep::Local);
      // Looked up anew, as the stage may have gone while the skin was loading.
      if (RTTUnit* const shown = RTTManager::GetUnit(_name)) callBack(shown);
    });
  };
  if (_loginmodelname == "Model/Models/BoxNpc.rs")
    CharacterModel::MakePlain(_loginmodelname, show);
  else
    CharacterModel::Make(owner, CharacterModel::OwnLook(), show);
}
