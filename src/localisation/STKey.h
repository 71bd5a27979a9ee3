// Identifies a text by section and key, joined as "Section_Key". Equals only compares the hash codes, so do not use
// this as the key of a map.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

class STKey {
 public:
  static constexpr char SECTION_SPLIT = '_';

  STKey() = default;
  STKey(std::string a_section, std::string a_key);  // an empty section also clears the key
  explicit STKey(std::string_view a_sectionKey);    // the section is empty if there is no "_"

  const std::string& Section() const { return m_section; }
  const std::string& Key() const { return m_key; }
  std::string Name() const { return m_section + SECTION_SPLIT + m_key; }

  static int32_t GenHashCode(std::string_view a_section, std::string_view a_key);
  static int32_t GenHashCode(std::string_view a_sectionKey) { return STKey(a_sectionKey).GetHashCode(); }
  int32_t GetHashCode() const { return m_hashCode; }
  bool Equals(const STKey& a_other) const { return m_hashCode == a_other.m_hashCode; }

 private:
  std::string m_section;
  std::string m_key;
  int32_t m_hashCode = 0;
};

}  // namespace qorv
