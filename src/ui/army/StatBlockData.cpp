#include "ui/army/StatBlockData.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(StatInfo) {
  QORV_FIELDS(m_statType, m_priority, m_displayData, m_title, m_tooltipText);
}

QORV_DESCRIBE(StatBlockData) {
  QORV_FIELDS(m_statInfos);
}

const StatInfo* StatBlockData::GetStatInfo(Enums::StatBlockType a_stat) const {
  const auto found = std::ranges::find(m_statInfos, a_stat, &StatInfo::m_statType);
  return found == m_statInfos.end() ? nullptr : &*found;
}

}  // namespace qorv
