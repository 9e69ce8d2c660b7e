// The local key-value store: ints, floats and texts that survive restarts.
#pragma once

#include <optional>
#include <string>
#include <string_view>

class Store {
 public:
  static void Open(const std::string& file);
  static void Close();

  static bool Has(std::string_view key);
  static int GetInt(std::string_view key, int fallback = 0);
  static float GetFloat(std::string_view key, float fallback = 0);
  static std::string GetText(std::string_view key, std::string_view fallback = {});
  static void Set(std::string_view key, int value);
  static void Set(std::string_view key, float value);
  static void Set(std::string_view key, std::string_view value);
  static void Set(std::string_view key, const char* value) { Set(key, std::string_view(value)); }
  static void Remove(std::string_view key);
  static void Save();  // returns when everything set so far is on the disk
};

// Values under the machine's protected key. Where there is no such place, nothing can be protected.
class Protected {
 public:
  static bool Available();
  static bool IsSealed(std::string_view text);  // made by Encrypt, by the looks of it
  static std::optional<std::string> Encrypt(std::string_view text);
  static std::optional<std::string> Decrypt(std::string_view text);  // nothing when it was not made by Encrypt
};
