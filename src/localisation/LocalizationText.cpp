#include "localisation/LocalizationText.h"

#include <stdexcept>

#include "foundation/text/Culture.h"
#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"
#include "localisation/MadlibBlock.h"
#include "localisation/StringTable.h"

namespace qorv {

QORV_DESCRIBE(LocalizationText) {
  type.With(New<PropertyFlagsAttribute>(PropertyFlags::PF_SAVE));
  QORV_FIELDS(m_localizationSection, m_localizationKey);
}

LocalizationText::LocalizationText(const LocalizationText& a_copy)
    : Object(a_copy),
      m_localizationSection(a_copy.m_localizationSection),
      m_localizationKey(a_copy.m_localizationKey) {}

LocalizationText& LocalizationText::operator=(const LocalizationText& a_copy) {
  m_localizationSection = a_copy.m_localizationSection;
  m_localizationKey = a_copy.m_localizationKey;
  m_resolved = false;
  m_text.clear();
  return *this;
}

LocalizationText::LocalizationText(std::string_view a_sectionKey) {
  const size_t split = a_sectionKey.find('_');
  if (split == std::string_view::npos) {
    throw std::invalid_argument("Invalid string key passed into LocalizationText.");
  }
  m_localizationSection = a_sectionKey.substr(0, split);
  m_localizationKey = a_sectionKey.substr(split + 1);
}

LocalizationText::LocalizationText(std::string a_section, std::string a_key)
    : m_localizationSection(std::move(a_section)), m_localizationKey(std::move(a_key)) {}

std::string LocalizationText::SectionKey() const {
  return m_localizationSection + "_" + m_localizationKey.value_or("");
}

const std::string& LocalizationText::Text() {
  static const std::string noKey = NO_KEY;
  if (!m_localizationKey) return noKey;
  if (!m_resolved || IsLocaleOutOfDate()) GenerateText();
  return m_text;
}

bool LocalizationText::IsLocaleOutOfDate() const {
  return Culture::Current().name != m_locale;
}

void LocalizationText::GenerateText() {
  m_locale = Culture::Current().name;
  StringTable* table = StringTable::Instance();
  const std::string key = m_localizationSection.empty() ? "" : m_localizationKey.value_or("");
  m_text = table ? table->GetString(m_localizationSection, key, m_resolved) : key;
}

std::string LocalizationText::GetStringWithFormat(const MadlibBlockList& a_args) {
  return StringTable::Get().FormatString(Text(), a_args);
}

std::string LocalizationText::GetStringWithFormat(const MadlibBlock& a_args) {
  return StringTable::Get().FormatString(Text(), a_args);
}

std::string LocalizationText::ToString() const {
  return const_cast<LocalizationText*>(this)->Text();
}

}  // namespace qorv
