// Loads bundles one after the other, with what they depend on, and hands out their main assets.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

class Bundle;

// One folder of bundles with its manifest. At most one request is begun in a frame; callbacks come in the order of the
// requests.
class BundleQueue : public Component {
 public:
  using Asset = std::shared_ptr<SceneObject>;

  // Exactly one of the two callbacks runs, unless `owner` is gone by then.
  void Load(const Tracked& owner, std::string_view name, std::function<void(Asset)> loaded,
            std::function<void()> failed = {});
  // What still shows the bundle's assets keeps them.
  void UnLoad(std::string_view name);
  // Takes over a bundle that was read elsewhere.
  void Keep(const std::string& name, const std::shared_ptr<Bundle>& bundle);
  bool Idle() const { return !busy && requests.empty(); }
  size_t OpenBundles() const { return open.size(); }

  void OnFrame() override;

 protected:
  explicit BundleQueue(std::string folder) : folder(std::move(folder)) {}

 private:
  struct Request {
    LifeMark owner;
    std::string name;
    std::function<void(Asset)> loaded;
    std::function<void()> failed;
  };
  // An open bundle holds those that it depends on.
  struct Opened {
    std::shared_ptr<Bundle> bundle;
    std::vector<std::shared_ptr<Bundle>> needs;
  };

  Routine Serve(Request request);
  std::vector<std::string> NeedsOf(const std::string& name);

  const std::string folder;
  std::map<std::string, std::string> manifest;  // bundle -> names it needs, joined by ","
  std::map<std::string, std::weak_ptr<Bundle>> known;
  std::map<std::string, Opened> open;
  std::deque<Request> requests;
  bool busy = false, manifestRead = false;
};

// The bundles of all windows.
class AssetBundleLoaderMgr : public BundleQueue {
 public:
  static inline Ref<AssetBundleLoaderMgr> Instance;
  AssetBundleLoaderMgr() : BundleQueue("Resource") {}
  void OnCreated() override { Instance = this; }
  void LoadUIAssetBundle(const Tracked& owner, std::string_view name, std::function<void(Asset)> loaded,
                         std::function<void()> failed = {}) {
    Load(owner, name, std::move(loaded), std::move(failed));
  }
  void UnLoadAssetBundle(std::string_view name) { UnLoad(name); }
};

class AssetBundleLoaderEffectMgr : public BundleQueue {
 public:
  static inline Ref<AssetBundleLoaderEffectMgr> Instance;
  AssetBundleLoaderEffectMgr() : BundleQueue("Effects") {}
  void OnCreated() override { Instance = this; }
};

class AssetBundleLoaderModelMgr : public BundleQueue {
 public:
  static inline Ref<AssetBundleLoaderModelMgr> Instance;
  AssetBundleLoaderModelMgr() : BundleQueue("Model") {}
  void OnCreated() override { Instance = this; }
};
