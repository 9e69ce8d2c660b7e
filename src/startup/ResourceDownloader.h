// Fetches files, or copies those that came with the application, into the folder of downloaded resources.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"

class ResourceDownloader : public Component {
 public:
  using CallbackDel = std::function<void(const std::string& assetPath)>;
  using FinishDel = std::function<void(const std::vector<std::string>& assetPaths)>;

  static inline Ref<ResourceDownloader> Instance;

  // `callback` is told of each stored file, `finish` of the whole list at the end, failed ones included.
  void DownloadFile(std::string url, std::string assetPath, CallbackDel callback = {});
  void DownloadBatchFiles(std::vector<std::string> urls, std::vector<std::string> assetPaths, CallbackDel callback = {},
                          FinishDel finish = {});
  // The same, to wait for.
  Routine Fetch(std::vector<std::string> urls, std::vector<std::string> assetPaths, CallbackDel callback = {},
                FinishDel finish = {});
  void CopyStreamingAssetsToPersistentDataPath(std::vector<std::string> assetPaths, CallbackDel callback = {},
                                               FinishDel finish = {});
  static std::vector<std::string> BuiltInUrls(const std::vector<std::string>& assetPaths);
  static std::string GetParentDir(std::string path);
  static std::string StoredPath(std::string_view assetPath);

  void OnCreated() override { Instance = this; }
};
