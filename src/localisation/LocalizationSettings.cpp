#include "localisation/LocalizationSettings.h"

#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(ReplacementSet) {
  QORV_FIELDS(m_searchValue, m_replaceWith);
}
QORV_DESCRIBE_STRUCT(LocalizationSettingsData) {
  QORV_FIELDS(m_editorMultiLanguageSupport, m_allowUnapprovedText, m_defaultMaterial, m_replacements);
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
