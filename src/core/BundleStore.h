// Where bundle files lie: the copy that the resource update downloaded, or the one shipped with the application.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>

class Bundle;
class BundleRequest;

// Which copy of a file.
enum class SourceType : int32_t {
  Persistent = 0,  // the downloaded one
  Data = 1,        // as Streaming: this application has one folder
  Streaming = 2,   // the one shipped with the application
  Both = 3,        // the downloaded one when the resource update fetched it
};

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
  static std::shared_ptr<Bundle> LoadFromPersistantDataPath(const std::string& path);   // only the downloaded one
  static std::shared_ptr<Bundle> LoadFromStreamingAssetsPath(const std::string& path);  // only the shipped one
  // The same beside the main thread. A downloaded copy that is broken gives way to the shipped one.
  static BundleRequest Request(const std::string& path, SourceType type = SourceType::Both);
};
