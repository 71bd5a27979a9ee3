#include "foundation/ids/GUID.h"

#include <algorithm>
#include <cstring>
#include <optional>
#include <stdexcept>

#include "foundation/files/Cipher.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

using Bytes = std::array<uint8_t, 16>;

int DigitValue(char a_digit) {
  if (a_digit >= '0' && a_digit <= '9') return a_digit - '0';
  const char letter = static_cast<char>(a_digit | 0x20);
  return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
}

// Requires exactly 32 hexadecimal digits.
std::optional<Bytes> ReadDigits(std::string_view a_digits) {
  if (a_digits.size() != 32) return std::nullopt;
  Bytes bytes{};
  for (size_t i = 0; i < a_digits.size(); ++i) {
    const int digit = DigitValue(a_digits[i]);
    if (digit < 0) return std::nullopt;
    bytes[i / 2] = static_cast<uint8_t>(bytes[i / 2] << 4 | digit);
  }
  return bytes;
}

// Reads "{0x00000000,0x0000,0x0000,{0x00,0x00,0x00,0x00,0x00,0x00,0x00,0x00}}". Leading zeros of a group are optional.
std::optional<Bytes> ReadGroups(std::string_view a_text) {
  std::string digits;
  const auto take = [&](std::string_view a_expected) {
    if (!a_text.starts_with(a_expected)) return false;
    a_text.remove_prefix(a_expected.size());
    return true;
  };
  const auto takeGroup = [&](size_t a_length) {
    if (!take("0x") && !take("0X")) return false;
    const size_t count = std::min(a_text.find_first_of(",}"), a_text.size());
    if (count == 0 || count > a_length) return false;
    digits.append(a_length - count, '0').append(a_text, 0, count);
    a_text.remove_prefix(count);
    return true;
  };
  if (!take("{") || !takeGroup(8) || !take(",") || !takeGroup(4) || !take(",") || !takeGroup(4) || !take(",{")) {
    return std::nullopt;
  }
  for (int i = 0; i < 8; ++i) {
    if ((i > 0 && !take(",")) || !takeGroup(2)) return std::nullopt;
  }
  return a_text == "}}" ? ReadDigits(digits) : std::nullopt;
}

std::optional<Bytes> Read(std::string_view a_text) {
  a_text = Trim(a_text);
  if (a_text.starts_with("{0")) {
    if (const std::optional<Bytes> bytes = ReadGroups(a_text)) return bytes;
  }
  if ((a_text.starts_with('{') && a_text.ends_with('}')) || (a_text.starts_with('(') && a_text.ends_with(')'))) {
    a_text = a_text.substr(1, a_text.size() - 2);
  }
  std::string digits(a_text);
  if (digits.size() == 36) {
    for (const size_t hyphen : {23, 18, 13, 8}) {
      if (digits[hyphen] != '-') return std::nullopt;
      digits.erase(hyphen, 1);
    }
  }
  return ReadDigits(digits);
}

std::string Write(const Bytes& a_bytes, bool a_hasHyphens) {
  static constexpr char c_digits[] = "0123456789abcdef";
  std::string text;
  for (size_t i = 0; i < a_bytes.size(); ++i) {
    if (a_hasHyphens && (i == 4 || i == 6 || i == 8 || i == 10)) text += '-';
    text += c_digits[a_bytes[i] >> 4];
    text += c_digits[a_bytes[i] & 15];
  }
  return text;
}

}  // namespace

const GUID GUID::INVALID_GUID("00000000-0000-0000-0000-000000000000");

GUID::GUID(std::string a_id) : m_ID(std::move(a_id)) {
  const std::optional<Bytes> bytes = Read(m_ID);
  if (!bytes) throw std::invalid_argument("Not a GUID: " + m_ID);
  m_Guid = *bytes;
}

void GUID::GenerateID() {
  *this = GUID(Cipher::NewGuid());
}

std::string GUID::ToString(std::string_view a_format) const {
  if (a_format.empty() || a_format == "D" || a_format == "d") return Write(m_Guid, true);
  if (a_format == "N" || a_format == "n") return Write(m_Guid, false);
  if (a_format == "B" || a_format == "b") return "{" + Write(m_Guid, true) + "}";
  if (a_format == "P" || a_format == "p") return "(" + Write(m_Guid, true) + ")";
  throw std::invalid_argument("Unknown GUID format: " + std::string(a_format));
}

std::array<uint8_t, 16> GUID::ToByteArray() const {
  Bytes bytes = m_Guid;
  std::reverse(bytes.begin(), bytes.begin() + 4);
  std::swap(bytes[4], bytes[5]);
  std::swap(bytes[6], bytes[7]);
  return bytes;
}

bool GUID::IsValid() const {
  return m_Guid != Bytes() && !m_ID.empty();
}

bool GUID::TryParse(std::string_view a_input, GUID& a_outGUID) {
  const std::optional<Bytes> bytes = Read(a_input);  // before ClearID: a_input may refer to the text of a_outGUID
  a_outGUID.ClearID();
  if (!bytes) return false;
  a_outGUID.m_Guid = *bytes;
  a_outGUID.m_ID = Write(*bytes, true);
  return true;
}

bool GUID::FromJson(const Json& a_jObject, GUID& a_newGUID) {
  const std::string text = a_jObject["ID"].AsText().value_or("");
  if (!text.empty()) return TryParse(text, a_newGUID);
  a_newGUID = INVALID_GUID;
  return false;
}

int32_t GUID::CompareTo(const GUID& a_value) const {
  return std::memcmp(m_Guid.data(), a_value.m_Guid.data(), m_Guid.size());
}

int32_t GUID::GetHashCode() const {
  int32_t words[4];
  std::memcpy(words, m_Guid.data(), sizeof words);
  return words[0] ^ words[1] ^ words[2] ^ words[3];
}

QORV_DESCRIBE_STRUCT(GUID) {
  type.Namespace("Platform.Utility");
  type.Property("m_ID", &Self::ID,
                [](GUID& a_id, const std::string& a_text) { a_id = a_text.empty() ? GUID() : GUID(a_text); });
}

}  // namespace qorv
