/*
 * Reads bundles by path in one coroutine per call. The short forms wrap their path into a queue of
 * one, and Load hands each result to its callback before it requests the next.
 */
#include "ui/AssetBundleLoader.h"

#include "engine/assets/bundle.h"
#include "ui/AssetBundleLoaderMgr.h"

void AssetBundleLoader::LoadRS(const Tracked& owner, SourceType type, const std::string& assetPath,
                               CallbackDel callback) {
  LoadQueue(owner, type, {{assetPath, std::move(callback)}}, {});
}

void AssetBundleLoader::LoadPlatformRS(const Tracked& owner, const std::string& assetPath, CallbackDel callback) {
  LoadRS(owner, SourceType::Streaming, assetPath, std::move(callback));
}

void AssetBundleLoader::LoadPlatformRSBoth(const Tracked& owner, const std::string& assetPath, CallbackDel callback) {
  LoadRS(owner, SourceType::Both, assetPath, std::move(callback));
}

void AssetBundleLoader::LoadQueue(const Tracked& owner, SourceType type, std::vector<Entry> entries,
                                  std::function<void()> finish, std::function<void(float)> progress) {
  // The coroutine lives on the window loader, which therefore has to exist before the first call.
  AssetBundleLoaderMgr::Instance->Run(Load(owner, type, std::move(entries), std::move(finish), std::move(progress)));
}

Routine AssetBundleLoader::Load(LifeMark owner, SourceType type, std::vector<Entry> entries,
                                std::function<void()> finish, std::function<void(float)> progress) {
  for (const Entry& entry : entries) {
    const BundleRequest request = BundleStore::Request(entry.assetPath, type);
    while (!request.Done()) {
      // Heard once a frame while the file is read; a file that is ready at once reports nothing.
      if (progress && !owner.Over()) progress(request.Progress());
      co_await NextFrame();
    }
    // The owner may have gone during the wait; the rest of the queue is then dropped with it.
    if (owner.Over()) co_return;
    if (entry.callback) Guarded(entry.assetPath, [&] { entry.callback(request.Result()); });
  }
  if (finish && !owner.Over()) finish();
}
