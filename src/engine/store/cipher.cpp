/*
 * Wraps OpenSSL's EVP calls for hex digests, single DES in CBC mode and Ed25519 signatures. Both
 * DES directions run through one helper that differs by a flag. No state is kept between calls,
 * and failures come back as an empty optional or false.
 */
#include "engine/store/cipher.h"

#include <openssl/evp.h>

#include "engine/base/text.h"

namespace {

// One deleter serves all three types; the overload is chosen by the pointer.
struct FreeContext {
  void operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }
  void operator()(EVP_MD_CTX* context) const { EVP_MD_CTX_free(context); }
  void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
};

std::string DigestHex(const EVP_MD* digest, std::span<const uint8_t> bytes) {
  // Has room for the longest digest; `size` then says how much was used, such as 32 bytes for
  // SHA-256, which makes 64 hex digits.
  uint8_t sum[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), sum, &size, digest, nullptr);
  return Hex({sum, size});
}

std::optional<Bytes> Des(bool encrypt, std::span<const uint8_t> text, std::span<const uint8_t> key,
                         std::span<const uint8_t> vector) {
  // OpenSSL gets bare pointers for key and vector and reads fixed lengths from them, so the sizes
  // must be right beforehand.
  if (key.size() != 8 || vector.size() != 8) return std::nullopt;
  // The library has no single DES any more; three times the same key gives the same bytes.
  Bytes tripled;
  for (int i = 0; i < 3; ++i) tripled.insert(tripled.end(), key.begin(), key.end());
  const std::unique_ptr<EVP_CIPHER_CTX, FreeContext> context(EVP_CIPHER_CTX_new());
  // Padding adds up to one block of 8 bytes. Encrypting 10 bytes, Update writes 8 and Final 8
  // more, and the resize below cuts 26 down to 16.
  Bytes out(text.size() + 16);
  int written = 0, last = 0;
  if (!EVP_CipherInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, tripled.data(), vector.data(), encrypt) ||
      !EVP_CipherUpdate(context.get(), out.data(), &written, text.data(), static_cast<int>(text.size())) ||
      !EVP_CipherFinal_ex(context.get(), out.data() + written, &last))
    return std::nullopt;
  out.resize(static_cast<size_t>(written + last));
  return out;
}

}  // namespace

std::string Sha256Hex(std::span<const uint8_t> bytes) { return DigestHex(EVP_sha256(), bytes); }
std::string Md5Hex(std::span<const uint8_t> bytes) { return DigestHex(EVP_md5(), bytes); }

std::optional<Bytes> DesEncrypt(std::span<const uint8_t> text, std::span<const uint8_t> key,
                                std::span<const uint8_t> vector) {
  return Des(true, text, key, vector);
}

std::optional<Bytes> DesDecrypt(std::span<const uint8_t> cipher, std::span<const uint8_t> key,
                                std::span<const uint8_t> vector) {
  return Des(false, cipher, key, vector);
}

bool VerifySignature(std::span<const uint8_t> message, std::span<const uint8_t> signature,
                     std::span<const uint8_t> publicKey) {
  const std::unique_ptr<EVP_PKEY, FreeContext> key(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, publicKey.data(), publicKey.size()));
  const std::unique_ptr<EVP_MD_CTX, FreeContext> context(EVP_MD_CTX_new());
  // A public key of the wrong length gives a null key and so false. Ed25519 hashes by itself,
  // hence no digest is named. Errors may be negative, so only 1 counts as a match.
  return key && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(context.get(), signature.data(), signature.size(), message.data(), message.size()) == 1;
}

std::optional<Bytes> Sign(std::span<const uint8_t> message, std::span<const uint8_t> privateKey) {
  const std::unique_ptr<EVP_PKEY, FreeContext> key(
      EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, privateKey.data(), privateKey.size()));
  const std::unique_ptr<EVP_MD_CTX, FreeContext> context(EVP_MD_CTX_new());
  // An Ed25519 signature has 64 bytes; `size` tells OpenSSL how much room there is.
  Bytes signature(64);
  size_t size = signature.size();
  if (!key || EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
      EVP_DigestSign(context.get(), signature.data(), &size, message.data(), message.size()) != 1)
    return std::nullopt;
  return signature;
}
