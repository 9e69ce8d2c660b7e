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
enum class SourceType : int32_t;
struct AnimController;

// One folder of bundles with its manifest. At most one request is begun in a frame; callbacks come in the order of the
// requests.
class BundleQueue : public Component {
 public:
  using Asset = std::shared_ptr<SceneObject>;

  // What still shows the bundle's assets keeps them.
  void UnLoadAssetBundle(std::string_view name);
  // Takes over a bundle that was read elsewhere.
  void Keep(const std::string& name, const std::shared_ptr<Bundle>& bundle);
  bool Idle() const { return !busy && requests.empty(); }
  size_t OpenBundles() const { return open.size(); }

  void OnFrame() override;

 protected:
  BundleQueue(std::string folder, SourceType copy) : folder(std::move(folder)), copy(copy) {}
  // Exactly one of the two callbacks runs, unless `owner` is gone by then.
  template <class T>
  void Load(const Tracked& owner, std::string_view name, std::function<void(std::shared_ptr<T>)> loaded,
            std::function<void()> failed) {
    const auto give = [loaded = std::move(loaded)](const std::shared_ptr<void>& asset) {
      loaded(std::static_pointer_cast<T>(asset));
    };
    requests.push_back({owner, Lower(name), TypeName<T>(), give, std::move(failed)});
  }

 private:
  struct Request {
    LifeMark owner;
    std::string name;
    std::string_view type;
    std::function<void(const std::shared_ptr<void>&)> loaded;
    std::function<void()> failed;
  };
  // An open bundle holds those that it depends on.
  struct AssetBundleData {
    std::shared_ptr<Bundle> bundle;
    std::vector<std::shared_ptr<Bundle>> needs;
  };

  Routine Serve(Request request);
  std::vector<std::string> NeedsOf(const std::string& name);
  std::string GetRsName(const std::string& bundle) const;  // its file

  const std::string folder;
  const SourceType copy;
  std::map<std::string, std::string> manifest;  // bundle -> names it needs, joined by ","
  std::map<std::string, std::weak_ptr<Bundle>> known;
  std::map<std::string, AssetBundleData> open;
  std::deque<Request> requests;
  bool busy = false, manifestRead = false;
};

// The bundles of all windows.
class AssetBundleLoaderMgr : public BundleQueue {
 public:
  static inline Ref<AssetBundleLoaderMgr> Instance;
  AssetBundleLoaderMgr();
  void OnCreated() override { Instance = this; }
  void LoadUIAssetBundle(const Tracked& owner, std::string_view name, std::function<void(Asset)> loaded,
                         std::function<void()> failed = {});
};

class AssetBundleLoaderEffectMgr : public BundleQueue {
 public:
  static inline Ref<AssetBundleLoaderEffectMgr> Instance;
  AssetBundleLoaderEffectMgr();
  void OnCreated() override { Instance = this; }
  void LoadEffectAssetBundle(const Tracked& owner, std::string_view name, std::function<void(Asset)> loaded,
                             std::function<void()> failed = {});
};

class AssetBundleLoaderModelMgr : public BundleQueue {
 public:
  static inline Ref<AssetBundleLoaderModelMgr> Instance;
  AssetBundleLoaderModelMgr();
  void OnCreated() override { Instance = this; }
  void LoadModelAssetBundle(const Tracked& owner, std::string_view name, std::function<void(Asset)> loaded,
                            std::function<void()> failed = {});
};

// Animation controllers; a downloaded one counts whether or not the resource update is in use.
class OCAssetBundleLoader : public BundleQueue {
 public:
  static inline Ref<OCAssetBundleLoader> Instance;
  OCAssetBundleLoader();
  void OnCreated() override { Instance = this; }
  void LoadOverrideControllerAssetBundle(const Tracked& owner, std::string_view name,
                                         std::function<void(std::shared_ptr<AnimController>)> loaded,
                                         std::function<void()> failed = {});
};
