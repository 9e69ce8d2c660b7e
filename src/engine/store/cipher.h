// Ciphers, digests and signatures.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<uint8_t>;

std::string Sha256Hex(std::span<const uint8_t> bytes);
std::string Md5Hex(std::span<const uint8_t> bytes);

// DES in CBC mode with PKCS#7 padding. Key and vector have 8 bytes.
std::optional<Bytes> DesEncrypt(std::span<const uint8_t> text, std::span<const uint8_t> key,
                                std::span<const uint8_t> vector);
std::optional<Bytes> DesDecrypt(std::span<const uint8_t> cipher, std::span<const uint8_t> key,
                                std::span<const uint8_t> vector);

// Ed25519. Keys have 32 bytes, signatures 64.
bool VerifySignature(std::span<const uint8_t> message, std::span<const uint8_t> signature,
                     std::span<const uint8_t> publicKey);
std::optional<Bytes> Sign(std::span<const uint8_t> message, std::span<const uint8_t> privateKey);
