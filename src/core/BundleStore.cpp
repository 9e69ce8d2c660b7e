/*
 * Turns a relative bundle path into a file and opens it, choosing between the downloaded and the
 * shipped copy. The direct loaders return a bundle or null, while Request returns a request
 * started on the chosen file.
 */
#include "core/BundleStore.h"

#include "engine/assets/bundle.h"
#include "engine/assets/files.h"

std::string BundleStore::ShippedFileOf(const std::string& path) { return Files::Shipped() + "/" + path; }

std::string BundleStore::FileOf(const std::string& path) {
  return IsDownloaded(path) ? downloadedRoot + "/" + path : ShippedFileOf(path);
}

std::shared_ptr<Bundle> BundleStore::Open(const std::string& path) {
  if (std::shared_ptr<Bundle> newer = LoadFromPersistantDataPath(path)) return newer;
  return LoadFromStreamingAssetsPath(path);
}

std::shared_ptr<Bundle> BundleStore::LoadFromPersistantDataPath(const std::string& path) {
  return IsDownloaded(path) ? Bundle::Open(FileOf(path)) : nullptr;
}

std::shared_ptr<Bundle> BundleStore::LoadFromStreamingAssetsPath(const std::string& path) {
  const std::string shipped = ShippedFileOf(path);
  return Files::Exists(shipped) ? Bundle::Open(shipped) : nullptr;
}

BundleRequest BundleStore::Request(const std::string& path, SourceType type) {
  const std::string downloaded = downloadedRoot + "/" + path;
  // Persistent looks on the disk and ignores the update's list; Both trusts that list and its
  // switch. Data and Streaming leave this false and go straight to the shipped file.
  const bool newer =
      type == SourceType::Persistent ? Files::Exists(downloaded) : type == SourceType::Both && IsDownloaded(path);
  return newer ? BundleRequest::Start(downloaded, ShippedFileOf(path)) : BundleRequest::Start(ShippedFileOf(path));
}
