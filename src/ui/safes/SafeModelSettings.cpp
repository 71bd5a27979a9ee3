#include "ui/safes/SafeModelSettings.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(SafeModelSettings::OpenSafeSounds) {
  type.In<SafeModelSettings>();
  QORV_FIELDS(safeRevealed, safeDoorOpened, safeExit);
}

QORV_DESCRIBE_STRUCT(SafeModelSettings::SafeDisplayData) {
  type.In<SafeModelSettings>();
  QORV_FIELDS(m_scale, m_lockTID, m_doorTID, m_safeTID, m_sounds);
}

QORV_DESCRIBE_STRUCT(SafeModelSettings::SafeTypeToDisplayData) {
  type.In<SafeModelSettings>();
  QORV_FIELDS(m_safeType, m_displayData);
}

QORV_DESCRIBE(SafeModelSettings) {
  QORV_FIELDS(m_safeDisplayDatas);
}

const SafeModelSettings::SafeDisplayData* SafeModelSettings::GetSafeDisplayData(SafePrefabType a_type) const {
  const auto found = std::ranges::find(m_safeDisplayDatas, a_type, &SafeTypeToDisplayData::m_safeType);
  return found == m_safeDisplayDatas.end() ? nullptr : &found->m_displayData;
}

}  // namespace qorv
