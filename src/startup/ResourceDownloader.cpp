#include "startup/ResourceDownloader.h"

#include "core/Debuger.h"
#include "engine/assets/files.h"
#include "engine/net/web.h"
#include "startup/DownLoadDataMgr.h"

static const RegisterComponent<ResourceDownloader> registered;

std::string ResourceDownloader::GetParentDir(std::string path) {
  // Backslashes count as separators too: "a\b/c.rs" gives "a/b". A bare name gives an empty text.
  std::ranges::replace(path, '\\', '/');
  const size_t slash = path.rfind('/');
  return slash == path.npos ? "" : path.substr(0, slash);
}

std::string ResourceDownloader::StoredPath(std::string_view assetPath) {
  // `starts_with` serves as 1 or 0 here, so "/begin/x.rs" and "begin/x.rs" name the same stored
  // file.
  return Format("{}/{}", DownLoadDataMgr::LocalDataPathParent(), assetPath.substr(assetPath.starts_with('/')));
}

void ResourceDownloader::DownloadFile(std::string url, std::string assetPath, CallbackDel callback) {
  DownloadBatchFiles({std::move(url)}, {std::move(assetPath)}, std::move(callback));
}

void ResourceDownloader::DownloadBatchFiles(std::vector<std::string> urls, std::vector<std::string> assetPaths,
                                            CallbackDel callback, FinishDel finish) {
  if (urls.size() != assetPaths.size()) return Debuger::LogError("URL数量与资源数量不匹配");
  Run(Fetch(std::move(urls), std::move(assetPaths), std::move(callback), std::move(finish)));
}

void ResourceDownloader::CopyStreamingAssetsToPersistentDataPath(std::vector<std::string> assetPaths,
                                                                 CallbackDel callback, FinishDel finish) {
  // Built in a statement of its own, because the next one moves `assetPaths` away.
  std::vector<std::string> urls = BuiltInUrls(assetPaths);
  DownloadBatchFiles(std::move(urls), std::move(assetPaths), std::move(callback), std::move(finish));
}

std::vector<std::string> ResourceDownloader::BuiltInUrls(const std::vector<std::string>& assetPaths) {
  std::vector<std::string> urls;
  for (const std::string& path : assetPaths)
    urls.push_back(Format("file://{}/{}", Files::Shipped(), path.substr(path.starts_with('/'))));
  return urls;
}

// Both lists must be equally long: `urls` sets the count, and the same index reads `assetPaths`.
Routine ResourceDownloader::Fetch(std::vector<std::string> urls, std::vector<std::string> assetPaths,
                                  CallbackDel callback, FinishDel finish) {
  for (size_t i = 0; i < urls.size(); ++i) {
    const std::string_view name = std::string_view(assetPaths[i]).substr(assetPaths[i].starts_with('/'));
    if (!Files::IsSafeRelative(name)) {
      Debuger::LogError("{} leads out of the resources", name);
      continue;
    }
    const WebRequest request = WebRequest::Get(urls[i]);
    co_await Until([request] { return request.Done(); });
    if (request.Ok() && Files::Write(StoredPath(assetPaths[i]), request.Body())) {
      co_await NextFrame();
      if (callback) callback(assetPaths[i]);
    } else {
      Debuger::LogError("{}: {}", request.Ok() ? "can't be stored" : request.Error(), urls[i]);
    }
  }
  if (finish) finish(assetPaths);
}
