#include "foundation/files/Cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <zlib.h>

#include <limits>
#include <memory>
#include <stdexcept>

namespace qorv {
namespace {

struct Free {
  void operator()(EVP_CIPHER* a_cipher) const { EVP_CIPHER_free(a_cipher); }
  void operator()(EVP_CIPHER_CTX* a_context) const { EVP_CIPHER_CTX_free(a_context); }
};

const unsigned char* Bytes(std::string_view a_bytes) {
  return reinterpret_cast<const unsigned char*>(a_bytes.data());
}

std::optional<std::string> Run(std::string_view a_bytes, const Cipher::Key& a_key, const Cipher::Key& a_iv,
                               bool a_isEncrypting) {
  // Cached, because fetching the cipher takes longer than encrypting a short text.
  static const std::unique_ptr<EVP_CIPHER, Free> cipher(EVP_CIPHER_fetch(nullptr, "AES-128-CBC", nullptr));
  thread_local const std::unique_ptr<EVP_CIPHER_CTX, Free> context(EVP_CIPHER_CTX_new());
  constexpr size_t c_block = 16;
  if (a_bytes.size() > std::numeric_limits<int>::max() - c_block)
    throw std::length_error("The data is too long to encrypt.");
  std::string result(a_bytes.size() + c_block, '\0');
  auto out = reinterpret_cast<unsigned char*>(result.data());
  int length = 0, last = 0;
  if (!EVP_CipherInit_ex2(context.get(), cipher.get(), a_key.data(), a_iv.data(), a_isEncrypting, nullptr) ||
      !EVP_CipherUpdate(context.get(), out, &length, Bytes(a_bytes), static_cast<int>(a_bytes.size())) ||
      !EVP_CipherFinal_ex(context.get(), out + length, &last))
    return std::nullopt;
  result.resize(static_cast<size_t>(length + last));
  return result;
}

}  // namespace

std::string Cipher::Encrypt(std::string_view a_bytes, const Key& a_key, const Key& a_iv) {
  auto result = Run(a_bytes, a_key, a_iv, true);
  if (!result) throw std::runtime_error("Encryption failed.");
  return std::move(*result);
}

std::optional<std::string> Cipher::Decrypt(std::string_view a_bytes, const Key& a_key, const Key& a_iv) {
  return Run(a_bytes, a_key, a_iv, false);
}

std::array<uint8_t, 20> Cipher::Sha1(std::string_view a_bytes) {
  std::array<uint8_t, 20> digest;
  SHA1(Bytes(a_bytes), a_bytes.size(), digest.data());
  return digest;
}

uint32_t Cipher::Crc32(std::string_view a_bytes, uint32_t a_before) {
  if (a_bytes.empty()) return a_before;  // zlib would restart the checksum if the address is null
  return static_cast<uint32_t>(crc32_z(a_before, Bytes(a_bytes), a_bytes.size()));
}

std::string Cipher::RandomBytes(size_t a_count) {
  std::string bytes(a_count, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(a_count)) != 1)
    throw std::runtime_error("The system provides no random bytes.");
  return bytes;
}

std::string Cipher::NewGuid() {
  constexpr char c_digits[] = "0123456789abcdef";
  std::string bytes = RandomBytes(16), text;
  bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);  // version 4 (random); the next line sets the variant
  bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
  for (size_t i = 0; i < bytes.size(); ++i) {
    if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
    text += c_digits[static_cast<unsigned char>(bytes[i]) >> 4];
    text += c_digits[bytes[i] & 0x0F];
  }
  return text;
}

}  // namespace qorv
