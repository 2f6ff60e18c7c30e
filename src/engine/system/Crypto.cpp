#include "engine/system/Crypto.h"

#include <cassert>
#include <memory>
#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

namespace Engine::Crypto {
namespace {

constexpr std::size_t BlockSize = 16;

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

std::optional<std::string> RunAes(std::string_view input, std::string_view key, std::string_view vector, bool encrypt) {
    assert(key.size() == BlockSize && vector.size() == BlockSize);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 &EVP_CIPHER_CTX_free);
    std::string output(input.size() + BlockSize, '\0');
    int size = 0, rest = 0;
    const bool done =
        EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, Bytes(key), Bytes(vector), encrypt) == 1 &&
        EVP_CipherUpdate(cipher.get(), Bytes(output), &size, Bytes(input), static_cast<int>(input.size())) == 1 &&
        EVP_CipherFinal_ex(cipher.get(), Bytes(output) + size, &rest) == 1;
    if (!done) return std::nullopt;
    output.resize(static_cast<std::size_t>(size + rest));
    return output;
}

}  // namespace

std::string RandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1)
        throw std::runtime_error("The system gives no random bytes");
    return bytes;
}

std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view vector) {
    return RunAes(plain, key, vector, true).value();
}

std::optional<std::string> DecryptAes(std::string_view secret, std::string_view key, std::string_view vector) {
    return RunAes(secret, key, vector, false);
}

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero
    EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()));
    text.pop_back();
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    const std::size_t letters = std::min(
        text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"), text.size());
    const std::size_t padding = text.size() - letters;
    if (text.size() % 4 != 0 || padding > 2 || text.substr(letters) != std::string_view("==").substr(0, padding)) {
        return std::nullopt;
    }
    std::string bytes(text.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size())) < 0) return std::nullopt;
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const unsigned char byte : bytes) text.append({"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]});
    return text;
}

std::uint32_t Crc32(std::string_view bytes) {
    return static_cast<std::uint32_t>(crc32_z(0, Bytes(bytes), bytes.size()));
}

}  // namespace Engine::Crypto
