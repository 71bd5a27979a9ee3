// A globally unique id, used for battles, requests and the records that refer to them. It keeps the text from which it
// was made, but only the values are compared. Use std::optional<GUID> where there may be no id; a default-constructed
// GUID has neither a value nor a text.
#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Object.h"

namespace qorv {

class Json;

class GUID {
  QORV_STRUCT(GUID)
  static const GUID INVALID_GUID;  // all zeros, but unlike a default-constructed GUID with a text

  GUID() = default;
  // Keeps the text unchanged. Throws std::invalid_argument if the text is not a GUID.
  explicit GUID(std::string a_id);

  void GenerateID();
  void ClearID() { *this = GUID(); }

  const std::string& ID() const { return m_ID; }
  const std::string& ToString() const { return m_ID; }
  // "D" or "": with hyphens; "N": digits only; "B": in braces; "P": in parentheses.
  std::string ToString(std::string_view a_format) const;
  // The first three fields are little-endian.
  std::array<uint8_t, 16> ToByteArray() const;

  bool IsValid() const;
  static bool IsNull(const GUID& a_GUID) { return a_GUID.m_ID.empty(); }  // checks the text only

  // Accepts 32 digits, with or without hyphens, bare or in braces or parentheses, and "{0x...,0x...,0x...,{0x..,...}}".
  // The result's text has the form "D". Returns false and an empty result for any other input.
  static bool TryParse(std::string_view a_input, GUID& a_outGUID);
  // Reads the member "ID". Returns false and INVALID_GUID if it is missing.
  static bool FromJson(const Json& a_jObject, GUID& a_newGUID);

  bool operator==(const GUID& a_other) const { return m_Guid == a_other.m_Guid; }
  std::strong_ordering operator<=>(const GUID& a_other) const { return m_Guid <=> a_other.m_Guid; }
  int32_t CompareTo(const GUID& a_value) const;
  int32_t GetHashCode() const;

 private:
  std::array<uint8_t, 16> m_Guid{};  // in the order of the text
  std::string m_ID;
};

}  // namespace qorv

template <>
struct std::hash<qorv::GUID> {
  size_t operator()(const qorv::GUID& a_id) const noexcept { return static_cast<size_t>(a_id.GetHashCode()); }
};
