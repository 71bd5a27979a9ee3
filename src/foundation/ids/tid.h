// A template id. It identifies a piece of content (a unit, a building, a screen, a sound) everywhere: 1 to 2147483647,
// or 0 for none. Texts refer to content as "TID:" followed by the id.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Object.h"

namespace qorv {

class tid {
  QORV_STRUCT(tid)
  static constexpr int32_t NULL_ID = 0;

  constexpr tid() = default;
  constexpr explicit tid(int32_t a_uniqueID) : m_uniqueID(a_uniqueID) {}

  constexpr int32_t TID() const { return m_uniqueID; }
  constexpr uint32_t UTID() const { return static_cast<uint32_t>(m_uniqueID); }
  constexpr explicit operator int32_t() const { return TID(); }
  constexpr explicit operator uint32_t() const { return UTID(); }

  constexpr bool IsNull() const { return m_uniqueID == NULL_ID; }
  static constexpr bool IsNull(int32_t a_nTemplateID) { return a_nTemplateID == NULL_ID; }
  static constexpr bool IsNull(uint32_t a_nTemplateID) { return a_nTemplateID == NULL_ID; }
  constexpr void Clear() { m_uniqueID = NULL_ID; }
  static constexpr void Clear(int32_t& a_nTemplateID) { a_nTemplateID = NULL_ID; }

  // Generates a random id. Does not check whether another template already uses it.
  void Generate() { m_uniqueID = GenerateTemplateID(); }
  static int32_t GenerateTemplateID();

  std::string ToString() const;
  std::string GetTIDWithPrefix() const { return "TID:" + ToString(); }

  constexpr bool operator==(const tid&) const = default;

 private:
  int32_t m_uniqueID = NULL_ID;
};

}  // namespace qorv

template <>
struct std::hash<qorv::tid> {
  size_t operator()(qorv::tid a_id) const noexcept { return a_id.UTID(); }
};
