// Reads bundles that are no windows, beside the main thread.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/BundleStore.h"
#include "engine/base/ref.h"

class Routine;

class AssetBundleLoader {
 public:
  // Null when no copy can be read. The bundle stays open as long as somebody keeps it.
  using CallbackDel = std::function<void(std::shared_ptr<Bundle>)>;

  // "Model/Models/fightAudio.rs". Nothing is called once `owner` is gone.
  static void LoadRS(const Tracked& owner, SourceType type, const std::string& assetPath, CallbackDel callback);
  static void LoadPlatformRS(const Tracked& owner, const std::string& assetPath, CallbackDel callback);
  static void LoadPlatformRSBoth(const Tracked& owner, const std::string& assetPath, CallbackDel callback);

  // One after the other in their order, whether they can be read or not; then `finish`, within the call when there are
  // none. `progress` hears how much of the present file was read, 0 to 1.
  struct Entry {
    std::string assetPath;
    CallbackDel callback;
  };
  static void LoadQueue(const Tracked& owner, SourceType type, std::vector<Entry> entries, std::function<void()> finish,
                        std::function<void(float)> progress = {});

 private:
  static Routine Load(LifeMark owner, SourceType type, std::vector<Entry> entries, std::function<void()> finish,
                      std::function<void(float)> progress);
};
