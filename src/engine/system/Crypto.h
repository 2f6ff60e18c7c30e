#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Ciphers, checksums and the ways to write bytes as text. Bytes are kept in a std::string.
namespace Engine::Crypto {

// Bytes that nobody can foresee, from the system: for keys and vectors, never for the game's own chance.
std::string RandomBytes(std::size_t count);

// AES with a 128-bit key in CBC mode, padded as PKCS#7 says. Key and vector have 16 bytes each.
std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view vector);
std::optional<std::string> DecryptAes(std::string_view secret, std::string_view key, std::string_view vector);

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // padded, without line breaks, or nothing

std::string ToHex(std::string_view bytes);  // lower case

std::uint32_t Crc32(std::string_view bytes);

}  // namespace Engine::Crypto
