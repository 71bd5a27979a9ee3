// A globally unique id, kept together with its text as it came: battles, requests and the records that refer to them
// carry one. Two of them are equal when their values are, whatever their texts. Where there may be none, use
// std::optional<GUID>; a GUID made without arguments has no value and no text.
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
  static const GUID INVALID_GUID;  // all zero too, but with a text

  GUID() = default;
  // Keeps the text letter by letter; throws when it is no GUID.
  explicit GUID(std::string a_id);

  void GenerateID();
  void ClearID() { *this = GUID(); }

  const std::string& ID() const { return m_ID; }
  const std::string& ToString() const { return m_ID; }
  // "D" for the usual text, "N" for digits only, "B" in braces, "P" in parentheses.
  std::string ToString(std::string_view a_format) const;
  // The first three fields with their lowest byte first.
  std::array<uint8_t, 16> ToByteArray() const;

  bool IsValid() const;
  static bool IsNull(const GUID& a_GUID) { return a_GUID.m_ID.empty(); }  // looks at the text only

  // 32 digits, with or without hyphens, bare or in braces or parentheses; or "{0x...,0x...,0x...,{0x..,...}}". The text
  // becomes the usual one. False, with an empty result, for any other input.
  static bool TryParse(std::string_view a_input, GUID& a_outGUID);
  // From the member "ID". False, with INVALID_GUID, when there is none.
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
