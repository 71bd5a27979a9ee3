#include "localisation/LocalizationSettings.h"

#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(ReplacementSet) {
  type.Add("m_searchValue", &Self::m_searchValue);
  type.Add("m_replaceWith", &Self::m_replaceWith);
}
QORV_DESCRIBE_STRUCT(LocalizationSettingsData) {
  type.Add("m_editorMultiLanguageSupport", &Self::m_editorMultiLanguageSupport);
  type.Add("m_allowUnapprovedText", &Self::m_allowUnapprovedText);
  type.Add("m_defaultMaterial", &Self::m_defaultMaterial);
  type.Add("m_replacements", &Self::m_replacements);
}
QORV_DESCRIBE(LocalizationSettings) {
  type.Implements<IAppSettings>();
  type.Static("Prefix", [] { return Value(Prefix()); });
}

void LocalizationSettingsData::Clear() {
  m_editorMultiLanguageSupport = false;
  m_allowUnapprovedText = false;
  m_replacements.clear();
}

std::string LocalizationSettings::GetSettingsPath() {
  return Folders::Data() + "/" + SETTINGS_FOLDER + "/" + SETTINGS_FILE;
}

}  // namespace qorv
