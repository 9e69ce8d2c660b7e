/*
 * Knows the application's two root folders and reads, lists and changes files on the disk. Write,
 * Remove and Move ask IsOwn first and refuse what lies outside the data folder; reading and
 * listing take other paths too. Write fills a temporary file beside its target and renames it, and
 * RemoveUnfinished clears what a killed write left. The folders are plain static strings without a
 * lock, so they have to be set before other threads use them.
 */
#include "engine/assets/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <fstream>

#include "engine/base/log.h"

namespace fs = std::filesystem;

namespace {

// An empty variable counts as unset. `below` is added only to the home folder: with HOME=/home/a
// and no XDG_DATA_HOME the result is "/home/a/.local/share".
std::string FromEnvironment(const char* name, const char* below) {
  const char* folder = std::getenv(name);
  if (folder && *folder) return folder;
  const char* home = std::getenv("HOME");
  return std::string(home ? home : "/tmp") + below;
}

std::string& DataFolder() {
  static std::string folder = FromEnvironment("XDG_DATA_HOME", "/.local/share") + "/ink-client";
  return folder;
}

std::string& ShippedFolder() {
  // Beside the program.
  static std::string folder = [] {
    // A program at /opt/ink/client gets /opt/ink/shipped. If the link can't be read, the path is
    // empty and "shipped" is relative to the working folder.
    std::error_code none;
    return (fs::read_symlink("/proc/self/exe", none).parent_path() / "shipped").string();
  }();
  return folder;
}

constexpr std::string_view Unfinished = ".unfinished";  // nobody else ends a name so

// The name of a file is safe on the disk only once its folder is.
bool Flush(const std::string& path, int flags) {
  // The flags come from the caller, because a folder can't be opened for writing: it needs
  // O_RDONLY.
  const int file = open(path.c_str(), flags);
  if (file < 0) return false;
  const bool flushed = fsync(file) == 0;
  close(file);
  return flushed;
}

}  // namespace

const std::string& Files::Shipped() { return ShippedFolder(); }
const std::string& Files::Data() { return DataFolder(); }
// Put together anew at each call, so that it follows SetData.
const std::string& Files::Cache() {
  static std::string folder;
  return folder = DataFolder() + "/cache";
}
void Files::SetData(std::string folder) { DataFolder() = std::move(folder); }
void Files::SetShipped(std::string folder) { ShippedFolder() = std::move(folder); }

std::optional<Bytes> Files::Read(const std::string& path) {
  // Opened at its end, so that tellg gives the size.
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  std::error_code none;
  // On Linux a folder can be opened as a stream too, but has no usable size.
  if (!file || !fs::is_regular_file(path, none)) return std::nullopt;
  Bytes bytes(static_cast<size_t>(file.tellg()));
  file.seekg(0);
  file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  if (!file) return std::nullopt;
  return bytes;
}

std::optional<std::string> Files::ReadText(const std::string& path) {
  const auto bytes = Read(path);
  if (!bytes) return std::nullopt;
  return std::string(bytes->begin(), bytes->end());
}

bool Files::IsOwn(const std::string& path) {
  std::error_code fault;
  // Links are resolved as far as the path exists and the rest is added as text, so a file that is
  // yet to be written can be tested too.
  const auto real = [&](const std::string& name) { return fs::weakly_canonical(fs::absolute(name), fault); };
  const fs::path folder = real(DataFolder()), below = real(path).lexically_relative(folder);
  // With the folder /d, "/d/../x" becomes "../x" and is refused. "." is the folder itself, which
  // is refused as well.
  if (!fault && !below.empty() && below != "." && *below.begin() != "..") return true;
  LogError("{} lies outside the player's folder", path);
  return false;
}

bool Files::Write(const std::string& path, std::span<const uint8_t> bytes) {
  if (!IsOwn(path)) return false;
  static std::atomic<int> count = 0;
  std::error_code fault;
  const fs::path folder = fs::path(path).parent_path();
  if (!folder.empty()) fs::create_directories(folder, fault);
  // For example "save.4711-3.unfinished": the process number keeps two programs apart, the count
  // two threads. It lies beside the target because rename can't cross file systems.
  const std::string fresh = Format("{}.{}-{}{}", path, getpid(), ++count, Unfinished);
  {
    std::ofstream file(fresh, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    // Closing writes out what is still buffered, so a full disk shows in the test below.
    file.close();
    if (!file) {
      LogError("can't write {}", path);
      fs::remove(fresh, fault);
      return false;
    }
  }
  // The content must be on the disk before the name points to it; otherwise a power cut could
  // leave the new name with missing content. The rename replaces an old file in one step.
  if (!Flush(fresh, O_WRONLY) || rename(fresh.c_str(), path.c_str()) != 0) {
    LogError("can't save {}", path);
    fs::remove(fresh, fault);
    return false;
  }
  // The result is not looked at, since the new file is already in place.
  Flush(folder.empty() ? "." : folder.string(), O_RDONLY | O_DIRECTORY);
  return true;
}

bool Files::Write(const std::string& path, std::string_view text) {
  return Write(path, std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

void Files::RemoveUnfinished() {
  for (const std::string& file : List(DataFolder(), true))
    if (file.ends_with(Unfinished)) Remove(DataFolder() + "/" + file);
}

bool Files::Exists(const std::string& path) {
  std::error_code none;
  return fs::exists(path, none);
}

bool Files::Remove(const std::string& path) {
  std::error_code none;
  return IsOwn(path) && fs::remove(path, none);
}

bool Files::Move(const std::string& from, const std::string& to) {
  std::error_code fault;
  if (!IsOwn(from) || !IsOwn(to) || Exists(to)) return false;
  // An error here needs no test of its own: the rename then fails and sets `fault` anew.
  fs::create_directories(fs::path(to).parent_path(), fault);
  fs::rename(from, to, fault);
  return !fault;
}

std::vector<std::string> Files::List(const std::string& folder, bool below) {
  std::vector<std::string> files;
  std::error_code none;
  const auto add = [&](const fs::directory_entry& entry) {
    if (entry.is_regular_file(none) && !entry.is_symlink(none))
      files.push_back(entry.path().lexically_relative(folder).string());
  };
  // Links are not followed, so nothing outside the folder is listed.
  if (below)
    for (const auto& entry :
         fs::recursive_directory_iterator(folder, fs::directory_options::skip_permission_denied, none))
      add(entry);
  else
    for (const auto& entry : fs::directory_iterator(folder, none)) add(entry);
  // The file system lists in no fixed order.
  std::sort(files.begin(), files.end());
  return files;
}

// Judges the text alone and never looks at the disk; where links lead is for IsOwn to find out.
bool Files::IsSafeRelative(std::string_view path) {
  if (path.empty() || path.size() > 500 || path[0] == '/' || !IsValidUtf8(path)) return false;
  // The cast matters: where char is signed, the bytes of a UTF-8 letter are negative and would
  // pass for control characters.
  for (const char c : path)
    if (static_cast<uint8_t>(c) < 0x20 || c == '\\' || c == ':' || c == 0x7F) return false;
  for (const std::string_view piece : Split(path, "/"))
    if (piece.empty() || piece == "." || piece == "..") return false;
  return true;
}
