#include "storage/SecureData.h"

#include <stdexcept>

#include "storage/Encryption.h"

namespace qorv {

void SecureData::SetBytes(std::string_view a_plain) {
  m_EncodedData = Encryption::Encode(a_plain, Encryption::KeyType::GLOBAL);
}

std::optional<std::string> SecureData::Bytes() const {
  if (!m_EncodedData || m_EncodedData->empty()) return std::nullopt;
  std::optional<std::string> plain = Encryption::Decode(*m_EncodedData, Encryption::KeyType::GLOBAL);
  return plain ? plain : Encryption::Decode(*m_EncodedData, Encryption::KeyType::DEVICE);
}

std::string SecureData::ToBytes(const Decimal& a_value) {
  std::string bytes;
  for (const uint32_t word : a_value.Words()) bytes += ToBytes(word);
  return bytes;
}

// The length is stored multiplied by 2. Its lowest bit is 0 if it takes one byte, and 1 if it takes four.
std::string SecureData::ToBytes(const std::string& a_value) {
  const auto length = static_cast<uint32_t>(a_value.size());
  return (length < 128 ? ToBytes(static_cast<uint8_t>(2 * length)) : ToBytes(2 * length + 1)) + a_value;
}

bool SecureData::FromBytes(std::string_view a_bytes, float& a_value) {
  uint32_t bits = 0;
  const bool isRead = FromBytes(a_bytes, bits);
  a_value = std::bit_cast<float>(bits);
  return isRead;
}
bool SecureData::FromBytes(std::string_view a_bytes, double& a_value) {
  uint64_t bits = 0;
  const bool isRead = FromBytes(a_bytes, bits);
  a_value = std::bit_cast<double>(bits);
  return isRead;
}
bool SecureData::FromBytes(std::string_view a_bytes, Decimal& a_value) {
  std::array<uint32_t, 4> words{};
  if (a_bytes.size() < 4 * words.size()) return false;
  for (size_t i = 0; i < words.size(); ++i) FromBytes(a_bytes.substr(4 * i), words[i]);
  try {
    a_value = Decimal::FromWords(words);
    return true;
  } catch (const std::invalid_argument&) {
    return false;
  }
}
bool SecureData::FromBytes(std::string_view a_bytes, std::string& a_value) {
  if (a_bytes.empty()) return false;
  uint32_t header = static_cast<uint8_t>(a_bytes[0]);
  size_t start = 1;
  if (header % 2 == 1) {
    if (!FromBytes(a_bytes, header)) return false;
    start = 4;
  }
  const size_t length = header / 2;
  if (length == 0 || a_bytes.size() - start < length) return false;
  a_value = a_bytes.substr(start, length);
  return true;
}

}  // namespace qorv
