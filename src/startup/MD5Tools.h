// How patch scripts travel: enciphered, in a bundle that its makers signed.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class MD5Tools {
 public:
  // Single DES under the build's key, as hexadecimal text. Nothing when the text is no such cipher.
  static std::string MD5Encrypt(std::string_view plain);
  static std::optional<std::string> MD5Decrypt(std::string_view hexadecimal);

  struct Script {
    std::string name, text;
  };
  static constexpr std::string_view SignatureName = "signature";  // of the entry that holds it
  // What the signature is about: every script, whole and in its order.
  static std::vector<uint8_t> SignedBytes(const std::vector<Script>& scripts);
  // Whether the makers signed these bytes; the signature is hexadecimal text.
  static bool IsSigned(std::span<const uint8_t> bytes, std::string_view signature);
};
