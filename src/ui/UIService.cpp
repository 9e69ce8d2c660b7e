/*
 * Looks pictures up by name, lays numbers out as rows of digit images and keeps named preview
 * stages. Icons come from IconsBundleManager, advert pictures from the bundle that
 * UITool::LoadAdAssetBandle puts into GameCache, so adverts give null until that bundle is there.
 * The number methods meet in ShowDigits, which reuses the parent's children and loads a template
 * when there are too few. Previews are filed in RTTManager under a name, and a later request for
 * that name gets the existing stage, whatever look it brings.
 */
#include "ui/UIService.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/Gradient.h"
#include "ui/IconsBundleManager.h"
#include "ui/RTTManager.h"

std::shared_ptr<Sprite> UIService::GetUISprite(const std::string& name) { return IconsBundleManager::GetSprite(name); }
std::shared_ptr<Texture> UIService::GetUITexture(const std::string& name) {
  return IconsBundleManager::GetTexutre(name);
}

std::shared_ptr<Texture> UIService::GetAdUITexture(const std::string& name) {
  const std::shared_ptr<Bundle>& adverts = GameCache::AdImageAssetBundle;
  if (adverts && adverts->Has(name)) return adverts->Load<Texture>(name);
  Debuger::LogError("不存在图片：{}", name);
  return nullptr;
}

std::shared_ptr<Sprite> UIService::GetAdUISprite(const std::string& name) {
  if (auto texture = GetAdUITexture(name)) return Sprite::Of(std::move(texture));
  Debuger::Log("没有这个名字对应的图片   ： {}", name);
  return nullptr;
}

// Weighs the channels by brightness, with weights that add up to 1, and ignores alpha. Pure red
// comes to 0.3 and gets the light outline, pure green to 0.59 and gets the dark one.
Colour UIService::OutlineOf(const Colour& text) {
  constexpr Colour Dark = Colour::Bytes(27, 36, 71, 230), Light{1, 1, 1, 0.95f};
  return text.r * 0.3f + text.g * 0.59f + text.b * 0.11f < 0.5f ? Light : Dark;
}

// Rank steps

static constexpr const char* steps[] = {"无", "C", "C+", "B", "B+", "A", "A+", "S", "SS", "SSS"};

// Steps outside 0 to 9, negative ones too, read as "SSS"; step 4 is "B+".
std::string UIService::GetStep(int step) {
  const bool known = step >= 0 && step < static_cast<int>(std::size(steps));
  return known ? steps[step] : "SSS";
}

// Badges are numbered against the steps: step 9 has icon01, step 1 has icon09.
std::string UIService::GetStepSpriteName(int step) { return Format("9combat_into_icon0{}", 10 - step); }

// Digits

namespace {

std::shared_ptr<Sprite> DigitSprite(char character) {
  return UIService::GetUISprite(Format("10T_lv{}", character == '/' ? '!' : character));
}

// Fills the digits that are there and asks once for the template when some are missing.
void ShowDigits(std::string_view number, Ref<SceneObject> parent, const std::string& bundle,
                const std::function<void(SceneObject&)>& dress) {
  // A copy, because the closure given to the loader may run after the caller's view is gone.
  const std::string text(Trim(number));
  // The last number wins when several wait for the template.
  parent->SetTag(text);
  // Surplus children are hidden, not destroyed, so a longer number can use them later: with five
  // children, "42" shows two and hides three.
  const auto fill = [=] {
    for (size_t i = 0; i < parent->ChildCount(); ++i) {
      SceneObject& digit = *parent->Child(i);
      digit.SetActive(i < text.size());
      if (i >= text.size()) continue;
      digit.Get<Image>()->SetSprite(DigitSprite(text[i]));
      if (dress) dress(digit);
    }
  };
  fill();
  if (parent->ChildCount() >= text.size()) return;
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(*parent, bundle, [=](const std::shared_ptr<SceneObject>& source) {
    // Two waiting loads of the same text both pass here, but the loop adds only what is missing,
    // so the digits aren't doubled.
    if (parent->Tag() != text) return;
    while (parent->ChildCount() < text.size()) SceneObject::Copy(*source, parent)->SetName(bundle);
    fill();
  });
}

}  // namespace

void UIService::GetNumberSpriteName(int Number, Ref<SceneObject> ParentObj, Colour GradientCol, Colour, Colour,
                                    bool isGradient, Colour ImageCol) {
  ShowDigits(std::to_string(Number), ParentObj, "numberimg", [=](SceneObject& digit) {
    digit.Get<Image>()->SetColour(ImageCol);
    // Set in both cases, since a reused digit may still have its gradient on from an earlier
    // number.
    if (const Ref<Gradient> gradient = digit.Get<Gradient>()) {
      gradient->setEndColor(GradientCol);
      gradient->SetEnabled(isGradient);
    }
  });
}

void UIService::GetNumberSpriteName2(std::string_view Number, Ref<SceneObject> ParentObj, int style) {
  ShowDigits(Number, ParentObj, Format("numberimg{}", style), {});
}

void UIService::GetNumberTextureName2(std::string_view Number, Ref<SceneObject> ParentObj, int style) {
  const std::string name = Format("numberimg{}", style);
  // Counts down, so that a child leaving the list shifts none that is still to be visited.
  for (size_t i = ParentObj->ChildCount(); i-- > 0;)
    if (!ParentObj->Child(i)->Name().starts_with(name)) ParentObj->Child(i)->DestroyNow();
  ShowDigits(Number, ParentObj, name, {});
}

// Previews

void UIService::CreateCharacterModelImg(const Tracked& owner, const CharacterLook& look, const std::string& name,
                                        std::function<void(RTTUnit*)> callBack) {
  // A known stage is handed over at once, before this method returns; otherwise callBack waits for
  // the model. It is called unchecked, so it must hold a function.
  if (RTTUnit* known = RTTManager::GetUnit(name)) return callBack(known);
  CharacterModel::Make(owner, look, [=](Ref<SceneObject> model) {
    if (!model) return callBack(nullptr);
    RTTManager::CreateUnit(name, 400, 412, {-0.1f, 0.95f, 4.85f}, {0, 180, 0}, model);
    model->SetLocalEuler({0, 345, 0});
    RTTUnit* unit = RTTManager::GetUnit(name);
    unit->RTTCamera()->fieldOfView = 30;
    callBack(unit);
  });
}

// The name is both the stage's key and the model's file: "Fox" loads "Model/Pets/Fox.rs". Pets and
// characters share one set of keys.
void UIService::CreatePetModelImg(const std::string& modelName, std::function<void(RTTUnit*)> callBack) {
  if (RTTUnit* known = RTTManager::GetUnit(modelName)) return callBack(known);
  CharacterModel::MakePlain("Model/Pets/" + modelName + ".rs", [=](Ref<SceneObject> model) {
    if (!model) return callBack(nullptr);
    RTTManager::CreateUnit(modelName, 256, 256, {0, 0.3f, 2}, {0, 180, 0}, model);
    RTTUnit* unit = RTTManager::GetUnit(modelName);
    unit->RTTCamera()->fieldOfView = 30;
    callBack(unit);
  });
}

RTTUnit* UIService::GetCharacterModelRtt(const std::string& name) { return RTTManager::GetUnit(name); }
