/*
 * Seals texts with AES-256-GCM under one 32-byte key and opens them again. The key is looked up in
 * the secret service, or made and stored there, the first time it is asked for, and then kept for
 * the rest of the process. Encrypt and Decrypt both ask Available first, so the key is
 * dereferenced only where there is one. A sealed text is the mark followed by Base64 of nonce,
 * ciphertext and tag in that order, and both directions depend on this layout.
 */
#include <dlfcn.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include "engine/base/log.h"
#include "engine/store/store.h"

// The key lies in the desktop's secret service. Its library is taken when the machine has it, so nothing needs to be
// installed for it; without it nothing can be protected.
namespace {

constexpr size_t keySize = 32, nonceSize = 12, tagSize = 16;
constexpr std::string_view mark = "v1:";

// What secret_password_store_sync and its kind expect to describe an entry.
struct Schema {
  const char* name;
  int flags;
  struct {
    const char* name;
    int type;
  } attributes[32];
  int reserved;
  void* reservedPointers[7];
};
// The null name ends the attribute list. Lookup and store must name the same attribute, or a
// stored key isn't found again.
constexpr Schema schema = {"ink-client.key", 0, {{"purpose", 0}, {nullptr, 0}}, 0, {}};

std::optional<std::vector<uint8_t>> AskService() {
  void* library = dlopen("libsecret-1.so.0", RTLD_NOW | RTLD_NODELETE);
  if (!library) return std::nullopt;
  const auto lookup =
      reinterpret_cast<char* (*)(const Schema*, void*, void**, ...)>(dlsym(library, "secret_password_lookup_sync"));
  const auto store =
      reinterpret_cast<int (*)(const Schema*, const char*, const char*, const char*, void*, void**, ...)>(
          dlsym(library, "secret_password_store_sync"));
  const auto release = reinterpret_cast<void (*)(char*)>(dlsym(library, "secret_password_free"));
  // This one belongs to GLib; dlsym finds it because it also searches the libraries that the
  // opened one depends on.
  const auto releaseFault = reinterpret_cast<void (*)(void*)>(dlsym(library, "g_error_free"));
  if (!lookup || !store || !release || !releaseFault) return std::nullopt;
  // The attribute pairs are variadic and end with a null pointer; a plain 0 would be passed as an
  // int.
  const char* end = nullptr;
  void* fault = nullptr;
  char* const known = lookup(&schema, nullptr, &fault, "purpose", "client", end);
  if (fault) {
    // Locked or out of reach: a fresh key now would make what is sealed under the old one unreadable for ever.
    releaseFault(fault);
    return std::nullopt;
  }
  if (known) {
    // The key is stored as hex text. Anything but 32 bytes in hex counts as no key, and a fresh
    // one is made below.
    auto key = FromHex(known);
    release(known);
    if (key && key->size() == keySize) return key;
  }
  std::vector<uint8_t> fresh(keySize);
  if (RAND_bytes(fresh.data(), static_cast<int>(fresh.size())) != 1) return std::nullopt;
  // The key is handed out only once it is stored; otherwise texts sealed under it would be lost
  // with the process.
  if (!store(&schema, nullptr, "Ink client", Hex(fresh).c_str(), nullptr, nullptr, "purpose", "client", end))
    return std::nullopt;
  return fresh;
}

// The static is set once, and a failure is kept as well: a service that is unlocked later is
// noticed only after a restart.
const std::optional<std::vector<uint8_t>>& Key() {
  static const std::optional<std::vector<uint8_t>> key = AskService();
  return key;
}

struct FreeContext {
  void operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }
};
using Context = std::unique_ptr<EVP_CIPHER_CTX, FreeContext>;

}  // namespace

bool Protected::IsSealed(std::string_view text) { return text.starts_with(mark); }

bool Protected::Available() { return Key().has_value(); }

std::optional<std::string> Protected::Encrypt(std::string_view text) {
  if (!Available()) return std::nullopt;
  // GCM keeps the length of the text, so 5 bytes become 12 + 5 + 16 = 33.
  std::vector<uint8_t> out(nonceSize + text.size() + tagSize);
  // Each text needs a new nonce, since GCM loses its protection when one repeats under the same
  // key.
  if (RAND_bytes(out.data(), nonceSize) != 1) return std::nullopt;
  const Context context(EVP_CIPHER_CTX_new());
  int size = 0;
  uint8_t* cipher = out.data() + nonceSize;
  if (!EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Key()->data(), out.data()) ||
      !EVP_EncryptUpdate(context.get(), cipher, &size, reinterpret_cast<const uint8_t*>(text.data()),
                         static_cast<int>(text.size())) ||
      !EVP_EncryptFinal_ex(context.get(), cipher + size, &size) ||
      !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, cipher + text.size()))
    return std::nullopt;
  return std::string(mark) + Base64(out);
}

std::optional<std::string> Protected::Decrypt(std::string_view text) {
  if (!IsSealed(text) || !Available()) return std::nullopt;
  auto bytes = FromBase64(text.substr(mark.size()));
  if (!bytes || bytes->size() < nonceSize + tagSize) return std::nullopt;
  const size_t length = bytes->size() - nonceSize - tagSize;
  std::string out(length, '\0');
  const Context context(EVP_CIPHER_CTX_new());
  int size = 0;
  auto* plain = reinterpret_cast<uint8_t*>(out.data());
  // The tag is compared in the final step, so it must be set before that. Until then the plain
  // text is unverified, and it is dropped when the step fails.
  if (!EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Key()->data(), bytes->data()) ||
      !EVP_DecryptUpdate(context.get(), plain, &size, bytes->data() + nonceSize, static_cast<int>(length)) ||
      !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, bytes->data() + nonceSize + length) ||
      EVP_DecryptFinal_ex(context.get(), plain + size, &size) != 1)
    return std::nullopt;
  return out;
}
