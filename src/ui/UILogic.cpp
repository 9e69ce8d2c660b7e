/*
 * Opens windows from asset bundles or built-in templates, keeps the stack of full-screen ones and
 * runs their ways in and out. OpenWindow loads a bundle, Build copies the template and adds the
 * window component, then the caller's setUp runs. OnCreated puts a full-screen window on the
 * static UIWindows and hides the others; Leave or OnDestroyed takes it off and shows the one on
 * top. ViewWindow adds what windows with a view share: a stretched background and a camera for 3D
 * objects.
 */
#include "ui/UILogic.h"

#include "data/GameCache.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/AudioManager.h"
#include "ui/ScreenScaleManager.h"

namespace {

const RegisterComponent<UIMonoBase> registered;

// Which music goes on when a window is on top again.
struct WindowMusic {
  std::string_view window;
  int music;
};
// Compared with the object's whole name; a window that isn't listed leaves the music as it is.
constexpr WindowMusic windowMusic[] = {
    {"RoomInfo(Clone)", 60040},
    {"RoomList-new(Clone)", 60040},
};

// Windows that open one at a time and are on their way.
std::map<const ComponentType*, std::function<void(UILogic&)>> arriving;

// The tag of a window that fades out: whoever opens it again gets a new one.
constexpr const char* Leaving = "leaving";

// Matches the exact class among the direct children of UIParent. A window that is ending or fading
// out doesn't count.
Ref<UILogic> FindOpen(const ComponentType& type) {
  if (!GameCache::UIParent) return {};
  for (const SceneObject* object : GameCache::UIParent->Children())
    for (Component* component : object->Components())
      if (&component->Type() == &type && !object->Ending() && object->Tag() != Leaving)
        return static_cast<UILogic*>(component);
  return {};
}

}  // namespace

// Opening

void UILogic::OpenWindow(std::string_view bundle, const ComponentType& type, std::function<void(UILogic&)> setUp,
                         std::function<void()> failed, Opening opening) {
  if (opening.once) {
    if (const Ref<UILogic> known = FindOpen(type)) {
      known->Window()->SetShow(true);
      return setUp(*known);
    }
    // Asked before the next line, which creates the entry. A second call during loading only
    // replaces setUp, so one window arrives and gets the latest; `failed` stays that of the first
    // call.
    const bool onItsWay = arriving.contains(&type);
    arriving[&type] = setUp;
    if (onItsWay) return;
  }
  const auto arrived = [&type, once = opening.once] {
    // Taken out on success and on failure: an entry left behind would make later calls wait for a
    // load that is over.
    auto latest = std::move(arriving[&type]);
    if (once) arriving.erase(&type);
    return latest;
  };
  // A string of its own, since the callbacks may run when `bundle` is gone. The window keeps this
  // same spelling for the release in OnDestroyed.
  const std::string name = Lower(bundle);
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *AssetBundleLoaderMgr::Instance, name,
      [=, &type, setUp = std::move(setUp)](const std::shared_ptr<SceneObject>& source) {
        const auto latest = opening.once ? arrived() : setUp;
        const Ref<UILogic> window = Build(*source, type, name, opening);
        latest(*window);
      },
      [=, failed = std::move(failed)] {
        if (opening.once) arrived();
        if (failed) failed();
      });
}

Ref<UILogic> UILogic::OpenBuiltIn(std::string_view path, const ComponentType& type) {
  const std::shared_ptr<SceneObject> source = BuiltIn::Load<SceneObject>(path);
  // The empty bundle name makes OnDestroyed skip the release.
  return source ? Build(*source, type, {}, {}) : nullptr;
}

Ref<UILogic> UILogic::Build(const SceneObject& source, const ComponentType& type, std::string_view bundle,
                            Opening opening) {
  const Ref<SceneObject> parent = opening.aboveWindows ? GameCache::UIParent->Parent() : GameCache::UIParent;
  const Ref<SceneObject> object = SceneObject::Copy(source, parent);
  if (opening.fill && object->GetRect()) object->GetRect()->Fill();
  auto* window = static_cast<UILogic*>(object->AddComponent(type));
  window->openedFrom = bundle;
  return window;
}

// The last two are hooks that do nothing in this class; UISingletonMono finds its View before it
// calls this, because its versions need it.
void UILogic::OnCreated() {
  HideParentUI();
  ResetBgSize();
  SetPerspevtiveObj();
}

void UILogic::OnDestroyed() {
  ShowParentUI();
  // Another window of the same bundle keeps what it shows.
  if (!openedFrom.empty() && AssetBundleLoaderMgr::Instance)
    AssetBundleLoaderMgr::Instance->UnLoadAssetBundle(openedFrom);
}

Ref<UIWrapper> UILogic::Window() {
  if (!window) {
    window = Object().GetOrAdd<UIWrapper>();
    window->TheUILogic = this;
  }
  return window;
}

void UILogic::Close() { Object().Destroy(); }

// The stack of full-screen windows

void UILogic::HideParentUI() {
  if (UIType != UITypes::界面) return;
  // A repeated call moves the window to the top instead of listing it twice: for A, [A, B] becomes
  // [B, A].
  std::erase_if(UIWindows, [this](const Ref<UILogic>& open) { return !open || open.Get() == this; });
  // A copy, because switching a window off can run its OnDisabled, which might change UIWindows.
  const std::vector<Ref<UILogic>> others = UIWindows;
  UIWindows.emplace_back(this);
  for (const Ref<UILogic>& other : others)
    if (other) other->Object().SetActive(false);
  Object().SetActive(true);
}

void UILogic::ShowParentUI() {
  if (UIType != UITypes::界面) return;
  const size_t removed =
      std::erase_if(UIWindows, [this](const Ref<UILogic>& open) { return !open || open.Get() == this; });
  // After Leave, OnDestroyed comes here again; with the entry already gone, the window below isn't
  // announced twice.
  if (!removed || UIWindows.empty()) return;
  const Ref<UILogic> top = UIWindows.back();
  top->Object().SetActive(true);
  for (const auto& [name, music] : windowMusic)
    if (name == top->Name()) AudioManager::ChangeMusic(music, true);
  ShownAgain.Raise(top->Name());
}

// Coming and going

// What lies below is seen already while it fades.
void UILogic::Leave() {
  Object().SetTag(Leaving);
  ShowParentUI();
  leaves.Raise();
}

void UILogic::Slides(const Ref<SceneObject>& part, Vec2 away, float seconds, EaseKind in, EaseKind out) {
  // The part must stand at its final place when this is called. At x 0 with away 300 it starts at
  // 300, glides to 0 and returns to 300 on Leave.
  const Vec3 place = part->LocalPosition(), outside = place + Vec3(away, 0);
  Tween::MoveLocal(part, place, seconds).From(outside).Ease(in);
  leaves.Add(*part, [=] { Tween::MoveLocal(part, outside, seconds).Ease(out); });
}

void UILogic::WaitToEnable(const Ref<UIWrapper>& back) {
  constexpr double Pause = 0.5;
  back->SetButtonEnable(false);
  After(Pause, [back] { back->SetButtonEnable(true); });
}

void UILogic::OpenByScale(std::function<void()> callBack) { Window()->OpenAnimation(std::move(callBack)); }
void UILogic::CloseByScale(std::function<void()> callBack) {
  Leave();
  Window()->CloseAnimation(std::move(callBack));
}

void UILogic::OpenByFade(float seconds, std::function<void()> callBack) {
  Tween::FadeGroup(Object(), 1, seconds).From(0.0f).Then(std::move(callBack));
}

// Doesn't destroy the window; that is left to callBack.
void UILogic::CloseByFade(std::function<void()> callBack) {
  Leave();
  Tween::FadeGroup(Object(), 0, 0.6f).Then(std::move(callBack));
}

void UILogic::OpenByGrowing(float seconds, EaseKind ease) {
  Tween::Scale(Object(), 1, seconds).From(0.01f).Ease(ease);
  OpenByFade(0.6f);
}

void UILogic::CloseByShrinking(std::function<void()> callBack) {
  // Takes no callback: CloseByScale gets it, so it isn't run by both.
  Tween::FadeGroup(Object(), 0, 0.3f);
  CloseByScale(std::move(callBack));
}

// Views

UIWrapper& UIMonoBase::UIItem() const { return *Object().GetOrAdd<UIWrapper>(); }

void ViewWindow::FindView(UILogic& window, Component* view) {
  // Only logs. The window goes on with an empty View, which the hooks of UISingletonMono test for.
  if (!view) LogError("prefab ERROR : {} 缺少脚本 Mono", window.Name());
}

void ViewWindow::StretchBackground(const UIMonoBase& view) const {
  if (!view.ResetBgRectTrans) return;
  view.ResetBgRectTrans->SetOffsetMin(-ScreenScaleManager::offset);
  view.ResetBgRectTrans->SetOffsetMax(ScreenScaleManager::offset);
}

void ViewWindow::PlaceObjects(UILogic& window, const UIMonoBase& view) {
  if (!view.PerspevtiveObj) return;
  const auto place = [this, objects = view.PerspevtiveObj] {
    objects->SetParent(PerspevtiveUICamera, Keep::Local);
    objects->SetLocalPosition(Vec3(0));
    objects->SetLocalScale(1);
  };
  if (PerspevtiveUICamera) return place();
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(window, "PerspevtiveUICamera",
                                                    [this, place, &window](const std::shared_ptr<SceneObject>& source) {
                                                      PerspevtiveUICamera = SceneObject::Copy(*source);
                                                      // The window may have been hidden during loading,
                                                      // when OnDisabled found no camera to switch off.
                                                      ShowCamera(window.Object().Active());
                                                      place();
                                                    });
}

void ViewWindow::ShowCamera(bool shown) const {
  if (PerspevtiveUICamera) PerspevtiveUICamera->SetActive(shown);
}

void ViewWindow::EndCamera() const {
  // The camera was copied without a parent, so it has to be ended separately from the window.
  if (PerspevtiveUICamera) PerspevtiveUICamera->Destroy();
}
