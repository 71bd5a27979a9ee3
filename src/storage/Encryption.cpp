#include "storage/Encryption.h"

#include <array>

#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "platform/device/OS.h"

namespace qorv {

Event<std::string> Encryption::Log;

// The digest of the pass phrase, with its place mixed into each byte. Delivered files depend on it.
static const std::optional<Cipher::Key>& KeyOf(Encryption::KeyType a_type) {
  static std::array<std::optional<Cipher::Key>, 2> s_keys;
  std::optional<Cipher::Key>& key = s_keys[static_cast<size_t>(a_type)];
  const std::string phrase = key ? "" : Encryption::GetPassKey(a_type);
  if (!phrase.empty()) {
    const std::array<uint8_t, 20> digest = Cipher::Sha1(phrase);
    key.emplace();
    for (size_t i = 0; i < key->size(); ++i) (*key)[i] = static_cast<uint8_t>(digest[i] ^ i);
  }
  return key;
}

std::optional<std::string> Encryption::Encode(std::string_view a_data, KeyType a_type) {
  const std::optional<Cipher::Key>& key = KeyOf(a_type);
  if (key) return Cipher::Encipher(a_data, *key, *key);
  Log.Raise("Failed to encrypt data.");
  return std::nullopt;
}

std::optional<std::string> Encryption::Decode(std::string_view a_data, KeyType a_type) {
  const std::optional<Cipher::Key>& key = KeyOf(a_type);
  std::optional<std::string> plain = key ? Cipher::Decipher(a_data, *key, *key) : std::nullopt;
  if (!plain) Log.Raise("Caught exception while decrypting data: damaged data or another key");
  return plain;
}

std::string Encryption::GetPassKey(KeyType a_type) {
  return a_type == KeyType::GLOBAL ? GetGlobalKey() : GetDeviceKey();
}

std::string Encryption::GetGlobalKey() {
  return QORV_PASS_PHRASE;
}

std::string Encryption::GetDeviceKey() {
  static std::string s_phrase;
  if (!s_phrase.empty()) return s_phrase;
  const std::string file = OS::GetStableFilesDirectory() + "/PassKey.bin";
  const std::string oldFile = OS::GetStableFilesDirectory() + "/UUID.txt";  // of older clients, in the clear
  const auto store = [&] {
    const std::optional<std::string> bytes = Encode(s_phrase, KeyType::GLOBAL);
    if (bytes) Files::Replace(file, *bytes);
    return bytes.has_value();
  };
  if (Files::Exists(oldFile)) {
    s_phrase = Files::Read(oldFile);
    if (!s_phrase.empty() && store()) Files::Delete(oldFile);
  }
  if (s_phrase.empty() && Files::Exists(file)) s_phrase = Decode(Files::Read(file), KeyType::GLOBAL).value_or("");
  if (s_phrase.empty()) {
    s_phrase = Cipher::NewGuid();
    store();
  }
  return s_phrase;
}

}  // namespace qorv
