#include "localisation/STKey.h"

#include "foundation/ids/HashAlgorithms.h"

namespace qorv {

STKey::STKey(std::string a_section, std::string a_key)
    : m_section(std::move(a_section)),
      m_key(m_section.empty() ? "" : std::move(a_key)),
      m_hashCode(GenHashCode(m_section, m_key)) {}

STKey::STKey(std::string_view a_sectionKey) {
  const size_t split = a_sectionKey.find(SECTION_SPLIT);
  if (split != a_sectionKey.npos) m_section = a_sectionKey.substr(0, split);
  m_key = a_sectionKey.substr(split == a_sectionKey.npos ? 0 : split + 1);
  m_hashCode = GenHashCode(m_section, m_key);
}

int32_t STKey::GenHashCode(std::string_view a_section, std::string_view a_key) {
  return static_cast<int32_t>(HashAlgorithms::DJBHash(a_key) ^ (HashAlgorithms::DJBHash(a_section) * 397));
}

}  // namespace qorv
