// Where bundle files lie: the copy that the resource update downloaded, or the one shipped with the application.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>

class Bundle;
class BundleRequest;

class BundleStore {
 public:
  // Set by the start-up.
  static inline bool useDownloaded = false;
  static inline std::string downloadedRoot;                  // without "/" at its end
  static inline std::unordered_set<std::string> downloaded;  // relative paths

  // "Resource/msg" -> the file to read.
  static std::string FileOf(const std::string& path);
  static std::string ShippedFileOf(const std::string& path);
  static bool IsDownloaded(const std::string& path) { return useDownloaded && downloaded.contains(path); }
  // Reads at once; falls back to the shipped copy when the downloaded one is broken. Null when there is neither.
  static std::shared_ptr<Bundle> Open(const std::string& path);
  // The same beside the main thread.
  static BundleRequest Request(const std::string& path);
};
