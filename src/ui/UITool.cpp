/*
 * Changes UI nodes on behalf of windows, with a null check on the node in front, so that callers
 * needn't test whether it still exists. Overloads for UIWrapper go through the wrapper's own
 * methods, the others straight to the engine's components. The rest turns text into JSON lists,
 * handles refused team requests and loads the advert pictures, which UIService then reads from
 * GameCache.
 */
#include "ui/UITool.h"

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/Reply.h"
#include "data/GameCache.h"
#include "engine/assets/bundle.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/ui/widgets.h"
#include "ui/AssetBundleLoader.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIWrapper.h"

void UITool::SetObjectEnable(Ref<Component> component, bool enable) {
  if (component) component->SetEnabled(enable);
}

// A bare node gets a UIWrapper added on the first binding and keeps it.
void UITool::BinkClick(Ref<SceneObject> node, std::function<void()> callBack, bool isNeedAudio, bool isAdd) {
  if (node) node->GetOrAdd<UIWrapper>()->BindClick(std::move(callBack), isNeedAudio, isAdd);
}
// Passes isAdd as false; a caller that needs it true has to use the overload for nodes.
void UITool::BinkClick(Ref<Component> component, std::function<void()> callBack, bool isNeedAudio) {
  if (component) BinkClick(component->Object(), std::move(callBack), isNeedAudio, false);
}
void UITool::BinkEndEditListener(Ref<InputField> field, std::function<void(const std::string&)> callBack) {
  if (field) field->ended.Add(*field, std::move(callBack));
}

void UITool::SetLabText(Ref<UIWrapper> node, std::string_view text) {
  if (node) node->SetText(text);
}
void UITool::SetLabText(Ref<Text> label, std::string_view text) {
  if (label) label->Set(text);
}
void UITool::SetLabText(Ref<InputField> field, std::string_view text) {
  if (field) field->Set(text);
}

void UITool::SetScrolledText(Ref<Text> label, std::string_view text) {
  if (!label) return;
  label->Set(text);
  // The text has to be set before it is measured. Eight units are added for room: a measured
  // height of 120 makes both the label and the scrolled content 128 high.
  const float height = label->Measure().y + 8;
  label->Object().GetRect()->SetHeight(height);
  if (const Ref<ScrollView> scroll = label->Object().GetAbove<ScrollView>()) scroll->content->SetHeight(height);
}

void UITool::SetGameObjectActive(Ref<UIWrapper> node, bool isShow) {
  // Show and Hide run only on a real change, so repeating a call doesn't repeat their effects.
  if (node && node->IsShow() != isShow) isShow ? node->Show() : node->Hide();
}
void UITool::SetGameObjectActive(Ref<SceneObject> object, bool isShow) {
  if (object) object->SetActive(isShow);
}
void UITool::SetGameObjectActive(Ref<Component> component, bool isShow) {
  if (component) component->Object().SetActive(isShow);
}

// Only the child is checked; a null parent is passed on to SetParent as it is.
void UITool::SetObjPerent(Ref<SceneObject> child, Ref<SceneObject> parent) {
  if (child) child->SetParent(parent, Keep::World);
}
void UITool::SetGameObjectPosition(Ref<SceneObject> object, const Vec3& position) {
  if (object) object->SetPosition(position);
}
void UITool::SetGameObjectLocalPosition(Ref<SceneObject> object, const Vec3& position) {
  if (object) object->SetLocalPosition(position);
}

// A null sprite is passed on too, which matters because UIService returns null for names it can't
// find.
void UITool::SetIconSprite(Ref<UIWrapper> node, std::shared_ptr<Sprite> sprite) {
  if (node) node->SetSprite(std::move(sprite));
}
void UITool::SetIconSprite(Ref<Image> image, std::shared_ptr<Sprite> sprite) {
  if (image) image->SetSprite(std::move(sprite));
}
void UITool::SetRawImage(Ref<UIWrapper> node, std::shared_ptr<Texture> texture) {
  if (node) node->SetTexture(std::move(texture));
}
void UITool::SetRawImage(Ref<RawImage> image, std::shared_ptr<Texture> texture) {
  if (image) image->SetTexture(std::move(texture));
}
void UITool::SetImageFillAmount(Ref<Image> image, float v) {
  if (image) image->SetFill(v);
}

// Text that doesn't start with a bracket is wrapped in a pair, so {"a":1},{"b":2} becomes a list
// of two and empty text an empty list. Text that can't be parsed also gives an empty list, with a
// warning in the log.
std::vector<Json> UITool::JsonToArray(std::string_view text) {
  const bool isList = Trim(text).starts_with('[');
  const std::optional<Json> list = Json::Parse(isList ? std::string(text) : Format("[{}]", text));
  if (!list) LogWarning("no list of objects: {}", text);
  return list ? list->Items() : std::vector<Json>();
}

void UITool::JoinTeamFaild(const Reply& reply) {
  // A successful reply is ignored, so callers can pass on the reply without testing it first.
  if (reply) return;
  const auto leave = [] {
    if (MapAction::gGammeScenesStat != GammeScenesStat::主城) MapAction::EnterMain(LoadingType::退出战斗);
  };
  // With a message, leaving is handed to the dialog; without one it happens at once.
  if (reply.json.Has("msg"))
    TishiSelectUI::ShowOK(reply["msg"].String(), leave);
  else
    leave();
}

void UITool::LoadAdAssetBandle(std::function<void()> callBack) {
  AssetBundleLoader::LoadPlatformRSBoth(*LiveForEver::Instance, "UI/AdImage.rs",
                                        [callBack = std::move(callBack)](std::shared_ptr<Bundle> pictures) {
                                          // Stored before callBack runs, so that callBack can
                                          // already fetch advert pictures through UIService.
                                          GameCache::AdImageAssetBundle = std::move(pictures);
                                          if (callBack) callBack();
                                        });
}

// Both ends belong to the range: 101 and 106 are equipment, 100 and 107 are not.
bool UITool::GetItemIsEquip(int subtype1) { return subtype1 >= 101 && subtype1 <= 106; }
