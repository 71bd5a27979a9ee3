#include "storage/SecureFile.h"

#include "foundation/files/Files.h"
#include "serialization/ports/SecureFilePort.h"
#include "storage/Encryption.h"

namespace qorv {

// Lets the serializers read encrypted data. Data that cannot be decrypted is read as empty.
[[maybe_unused]] static const bool s_isInstalled = [] {
  SecureFilePort::Install([](std::string a_data) { return SecureFile::Decode(std::move(a_data)).value_or(""); });
  return true;
}();

std::optional<std::string> SecureFile::Encode(std::string_view a_Data) {
  std::optional<std::string> bytes = Encryption::Encode(a_Data, Encryption::KeyType::GLOBAL);
  if (bytes) bytes->insert(0, ENCRYPT_SIG);
  return bytes;
}

std::optional<std::string> SecureFile::Decode(std::string a_Data) {
  if (!IsEncrypted(a_Data)) return a_Data;
  return Encryption::Decode(std::string_view(a_Data).substr(ENCRYPT_SIG.size()), Encryption::KeyType::GLOBAL);
}

static bool Replace(const std::string& a_path, const std::optional<std::string>& a_bytes) {
  if (a_bytes) Files::Replace(a_path, *a_bytes);
  return a_bytes.has_value();
}
bool SecureFile::EncodeFile(const std::string& a_sPath) {
  const std::string bytes = Files::Read(a_sPath);
  return !IsEncrypted(bytes) && Replace(a_sPath, Encode(bytes));
}
bool SecureFile::DecodeFile(const std::string& a_sPath) {
  const std::string bytes = Files::Read(a_sPath);
  return IsEncrypted(bytes) && Replace(a_sPath, Decode(bytes));
}

}  // namespace qorv
