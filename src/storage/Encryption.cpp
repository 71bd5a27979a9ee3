#include "storage/Encryption.h"

#include <array>

#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "platform/device/OS.h"

namespace qorv {

Event<std::string> Encryption::Log;

// The first 16 bytes of the pass phrase's SHA-1 digest, each XORed with its index. Encrypted files that ship with the
// game depend on this.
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
  if (key) return Cipher::Encrypt(a_data, *key, *key);
  Log.Raise("Failed to encrypt data.");
  return std::nullopt;
}

std::optional<std::string> Encryption::Decode(std::string_view a_data, KeyType a_type) {
  const std::optional<Cipher::Key>& key = KeyOf(a_type);
  std::optional<std::string> plain = key ? Cipher::Decrypt(a_data, *key, *key) : std::nullopt;
  if (!plain) Log.Raise("Caught exception while decrypting data: damaged data or another key");
  return plain;
}

std::string Encryption::GetPassKey(KeyType a_type) {
  return a_type == KeyType::GLOBAL ? GetGlobalKey() : GetDeviceKey();
}

std::string Encryption::GetGlobalKey() {
  return QORV_PASS_PHRASE;
}

static std::string ReadDeviceKey() {
  std::string phrase;
  const std::string file = OS::GetStableFilesDirectory() + "/PassKey.bin";
  const std::string oldFile = OS::GetStableFilesDirectory() + "/UUID.txt";  // written unencrypted by older clients
  const auto store = [&] {
    const std::optional<std::string> bytes = Encryption::Encode(phrase, Encryption::KeyType::GLOBAL);
    if (bytes) Files::Replace(file, *bytes);
    return bytes.has_value();
  };
  if (Files::Exists(oldFile)) {
    phrase = Files::Read(oldFile);
    if (!phrase.empty() && store()) Files::Delete(oldFile);
  }
  if (phrase.empty() && Files::Exists(file)) {
    phrase = Encryption::Decode(Files::Read(file), Encryption::KeyType::GLOBAL).value_or("");
  }
  if (phrase.empty()) {
    phrase = Cipher::NewGuid();
    store();
  }
  return phrase;
}

// Must not replace a key file that cannot be read at the moment: all data encrypted with that key would be lost.
std::string Encryption::GetDeviceKey() {
  static std::string s_phrase;
  try {
    if (s_phrase.empty()) s_phrase = ReadDeviceKey();
  } catch (const FileError& error) {
    Log.Raise(std::string("The key of this device cannot be read: ") + error.what());
  }
  return s_phrase;
}

}  // namespace qorv
