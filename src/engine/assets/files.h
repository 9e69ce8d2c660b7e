// Where files lie, and writing them whole.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<uint8_t>;

class Files {
 public:
  // Shipped with the application, never written.
  static const std::string& Shipped();
  // The player's own files; stays over updates.
  static const std::string& Data();
  // Private folder for what can be made again.
  static const std::string& Cache();
  // Set before the engine starts.
  static void SetData(std::string folder);
  static void SetShipped(std::string folder);

  static std::optional<Bytes> Read(const std::string& path);
  static std::optional<std::string> ReadText(const std::string& path);
  // Whether a path leads into the player's folder, links included. Nothing else is written, moved or removed.
  static bool IsOwn(const std::string& path);
  // Whole or not at all, also through a power cut: a temporary file, flushed, then renamed. Makes the folders it needs.
  static bool Write(const std::string& path, std::span<const uint8_t> bytes);
  static bool Write(const std::string& path, std::string_view text);
  // What writing left behind that was killed. Only while nobody else writes into the player's folder.
  static void RemoveUnfinished();
  static bool Exists(const std::string& path);
  static bool Remove(const std::string& path);
  static bool Move(const std::string& from, const std::string& to);  // not over an existing file
  static std::vector<std::string> List(const std::string& folder, bool below = false);

  // Whether a name from outside stays below the folder it is put into: relative, without "..", drive or odd characters.
  static bool IsSafeRelative(std::string_view path);
};
