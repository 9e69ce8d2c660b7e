/*
 * Serves requests for the bundles of one folder, one at a time. OnFrame takes the oldest from the
 * queue, and Serve reads whatever is not open yet, dependencies included, and hands over the
 * asset. `open` holds a served bundle and its needs until it is unloaded, while `known` only
 * watches, so a bundle that somebody still uses is found again without a second read. `busy` ties
 * the two methods together: it is set before Serve starts and cleared once its reads are over.
 */
#include "ui/AssetBundleLoaderMgr.h"

#include "core/BundleStore.h"
#include "core/Debuger.h"
#include "engine/assets/bundle.h"

namespace {

const RegisterComponent<AssetBundleLoaderMgr> windows;
const RegisterComponent<AssetBundleLoaderEffectMgr> effects;
const RegisterComponent<AssetBundleLoaderModelMgr> models;
const RegisterComponent<OCAssetBundleLoader> controllers;

// Whether it goes again. Fonts and the shared atlas stay once they were read.
bool IsUnLoad(std::string_view name) { return name != "fzcy_gbk" && name != "hydhj" && name != "atlas_t"; }

}  // namespace

// The queues differ in their folder, which also names the manifest, and in the copy that is read.
AssetBundleLoaderMgr::AssetBundleLoaderMgr() : BundleQueue("Resource", SourceType::Both) {}
AssetBundleLoaderEffectMgr::AssetBundleLoaderEffectMgr() : BundleQueue("Effects", SourceType::Both) {}
AssetBundleLoaderModelMgr::AssetBundleLoaderModelMgr() : BundleQueue("Model", SourceType::Both) {}
OCAssetBundleLoader::OCAssetBundleLoader() : BundleQueue("Controllers", SourceType::Persistent) {}

void AssetBundleLoaderMgr::LoadUIAssetBundle(const Tracked& owner, std::string_view name,
                                             std::function<void(Asset)> loaded, std::function<void()> failed) {
  Load<SceneObject>(owner, name, std::move(loaded), std::move(failed));
}
void AssetBundleLoaderEffectMgr::LoadEffectAssetBundle(const Tracked& owner, std::string_view name,
                                                       std::function<void(Asset)> loaded,
                                                       std::function<void()> failed) {
  Load<SceneObject>(owner, name, std::move(loaded), std::move(failed));
}
void AssetBundleLoaderModelMgr::LoadModelAssetBundle(const Tracked& owner, std::string_view name,
                                                     std::function<void(Asset)> loaded, std::function<void()> failed) {
  Load<SceneObject>(owner, name, std::move(loaded), std::move(failed));
}
void OCAssetBundleLoader::LoadOverrideControllerAssetBundle(const Tracked& owner, std::string_view name,
                                                            std::function<void(std::shared_ptr<AnimController>)> loaded,
                                                            std::function<void()> failed) {
  Load<AnimController>(owner, name, std::move(loaded), std::move(failed));
}

void BundleQueue::UnLoadAssetBundle(std::string_view name) {
  // Load stores names in lower case, so the caller's spelling does not matter here.
  const std::string lower = Lower(name);
  // The erase comes first, so the record goes for controllers as well; only the log is left out
  // for them.
  if (!open.erase(lower) || folder == "Controllers") return;
  Debuger::Log("{}", lower);
  Debuger::Log("----{}剩余个数：{}", folder == "Model" ? "model" : "Resource", open.size());
}

void BundleQueue::Keep(const std::string& name, const std::shared_ptr<Bundle>& bundle) {
  // The weak entry lets Serve find the bundle, the strong one below keeps it open. The bundle must
  // not be null.
  known[name] = bundle;
  open[name].bundle = bundle;
  bundle->KeepAssets();
}

void BundleQueue::OnFrame() {
  if (busy || requests.empty()) return;
  // Set before Run, because Serve clears it and may get that far without a single wait when all
  // bundles are open already.
  busy = true;
  Request request = std::move(requests.front());
  requests.pop_front();
  Run(Serve(std::move(request)));
}

std::string BundleQueue::GetRsName(const std::string& bundle) const { return folder + "/" + bundle; }

std::vector<std::string> BundleQueue::NeedsOf(const std::string& name) {
  if (!manifestRead) {
    // Set before the attempt, so a manifest that cannot be read is not tried again with each
    // request; its bundles then count as having no needs.
    manifestRead = true;
    if (const auto bundle = BundleStore::Open(GetRsName(folder))) {
      const std::string text = bundle->Text();
      // A line "a|b,c" records that a needs b and c. Lines without a bar are passed over, and of
      // two lines for the same name the first counts.
      for (const std::string_view line : Split(text, "\n"))
        if (const size_t bar = line.find('|'); bar != std::string_view::npos)
          manifest.emplace(line.substr(0, bar), line.substr(bar + 1));
    }
  }
  std::vector<std::string> needs;
  // The lambda gets itself as an argument in order to recurse. If a needs b and b needs c, the
  // result for a is b, c.
  const auto add = [&](auto& self, const std::string& of) -> void {
    const auto found = manifest.find(of);
    if (found == manifest.end() || found->second.empty()) return;
    for (const std::string_view need : Split(found->second, ",")) {
      const std::string added(Trim(need));
      // Besides avoiding double entries this ends circles: with a needing b and b needing a, the
      // list for a is just b.
      if (added == name || std::find(needs.begin(), needs.end(), added) != needs.end()) continue;
      needs.push_back(added);
      self(self, added);
    }
  };
  add(add, name);
  return needs;
}

Routine BundleQueue::Serve(Request request) {
  // A bundle that is open anywhere is shared; others are read side by side, what is needed first.
  std::vector<std::string> names = NeedsOf(request.name);
  // Last on purpose: further down back() is the bundle asked for, and all before it are its needs.
  names.push_back(request.name);
  std::vector<std::shared_ptr<Bundle>> bundles(names.size());
  std::vector<BundleRequest> reads(names.size());
  for (size_t i = 0; i < names.size(); ++i) {
    // A name not seen before gets an empty entry here, which locks to null just as a closed bundle
    // does. All reads start in this loop, before the first wait.
    bundles[i] = known[names[i]].lock();
    if (!bundles[i]) reads[i] = BundleStore::Request(GetRsName(names[i]), copy);
  }
  for (size_t i = 0; i < names.size(); ++i) {
    if (bundles[i]) continue;
    while (!reads[i].Done()) co_await NextFrame();
    bundles[i] = reads[i].Result();
    // A failed read leaves an entry that locks to null, so a later request tries again. A need
    // that is missing does not fail the request; only the last bundle is tested.
    known[names[i]] = bundles[i];
    if (bundles[i] && folder == "Resource" && !IsUnLoad(names[i])) Keep(names[i], bundles[i]);
  }

  busy = false;
  // No record is made for an owner that is gone, so what was read closes again unless somebody
  // else holds it. `busy` is cleared before this, or the queue would stand still.
  if (request.owner.Over()) co_return;
  const std::shared_ptr<Bundle> bundle = bundles.back();
  if (const std::shared_ptr<void> asset = bundle ? bundle->LoadAny(request.type, request.name) : nullptr) {
    // Recorded before the callback, which may therefore unload the bundle by name right away.
    AssetBundleData& record = open[request.name];
    record.bundle = bundle;
    record.needs.assign(bundles.begin(), bundles.end() - 1);
    request.loaded(asset);
  } else {
    Debuger::LogError("加载资源{}出错:{}", request.name, bundle ? "no such asset" : "no such bundle");
    if (request.failed) request.failed();
  }
}
