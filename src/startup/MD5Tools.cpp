#include "startup/MD5Tools.h"

#include "core/Settings.h"
#include "engine/base/text.h"
#include "engine/net/bytes.h"
#include "engine/store/cipher.h"

static std::span<const uint8_t> BytesOf(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

std::string MD5Tools::MD5Encrypt(std::string_view plain) {
  const auto cipher = DesEncrypt(BytesOf(plain), BytesOf(Settings::ScriptKey), BytesOf(Settings::ScriptVector));
  return cipher ? Upper(Hex(*cipher)) : "";
}

std::optional<std::string> MD5Tools::MD5Decrypt(std::string_view hexadecimal) {
  const auto cipher = FromHex(hexadecimal.substr(0, hexadecimal.size() / 2 * 2));
  if (!cipher) return {};
  const auto plain = DesDecrypt(*cipher, BytesOf(Settings::ScriptKey), BytesOf(Settings::ScriptVector));
  if (!plain) return {};
  return std::string(plain->begin(), plain->end());
}

Bytes MD5Tools::SignedBytes(const std::vector<Script>& scripts) {
  ByteWriter writer;
  for (const Script& script : scripts) {
    writer.I32(static_cast<int32_t>(script.name.size()));
    writer.Raw(script.name);
    writer.I32(static_cast<int32_t>(script.text.size()));
    writer.Raw(script.text);
  }
  return std::move(writer.bytes);
}

bool MD5Tools::IsSigned(std::span<const uint8_t> bytes, std::string_view signature) {
  const auto mark = FromHex(signature), key = FromHex(Settings::MakersKey);
  return mark && key && VerifySignature(bytes, *mark, *key);
}
