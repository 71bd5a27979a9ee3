#include "ui/army/StatBlockData.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(StatInfo) {
  type.Add("m_statType", &Self::m_statType);
  type.Add("m_priority", &Self::m_priority);
  type.Add("m_displayData", &Self::m_displayData);
  type.Add("m_title", &Self::m_title);
  type.Add("m_tooltipText", &Self::m_tooltipText);
}

QORV_DESCRIBE(StatBlockData) {
  type.Add("m_statInfos", &Self::m_statInfos);
}

const StatInfo* StatBlockData::GetStatInfo(Enums::StatBlockType a_stat) const {
  const auto found = std::ranges::find(m_statInfos, a_stat, &StatInfo::m_statType);
  return found == m_statInfos.end() ? nullptr : &*found;
}

}  // namespace qorv
