#include "ui/safes/SafeModelSettings.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(SafeModelSettings::OpenSafeSounds) {
  type.In<SafeModelSettings>();
  type.Add("safeRevealed", &Self::safeRevealed);
  type.Add("safeDoorOpened", &Self::safeDoorOpened);
  type.Add("safeExit", &Self::safeExit);
}

QORV_DESCRIBE_STRUCT(SafeModelSettings::SafeDisplayData) {
  type.In<SafeModelSettings>();
  type.Add("m_scale", &Self::m_scale);
  type.Add("m_lockTID", &Self::m_lockTID);
  type.Add("m_doorTID", &Self::m_doorTID);
  type.Add("m_safeTID", &Self::m_safeTID);
  type.Add("m_sounds", &Self::m_sounds);
}

QORV_DESCRIBE_STRUCT(SafeModelSettings::SafeTypeToDisplayData) {
  type.In<SafeModelSettings>();
  type.Add("m_safeType", &Self::m_safeType);
  type.Add("m_displayData", &Self::m_displayData);
}

QORV_DESCRIBE(SafeModelSettings) {
  type.Add("m_safeDisplayDatas", &Self::m_safeDisplayDatas);
}

const SafeModelSettings::SafeDisplayData* SafeModelSettings::GetSafeDisplayData(SafePrefabType a_type) const {
  const auto found = std::ranges::find(m_safeDisplayDatas, a_type, &SafeTypeToDisplayData::m_safeType);
  return found == m_safeDisplayDatas.end() ? nullptr : &found->m_displayData;
}

}  // namespace qorv
