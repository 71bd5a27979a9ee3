// The values that UnitDetailsUI can display for units and towers, each with its icon, title, order and explanation. Use
// GameSettings::Stats().
#pragma once

#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;

struct StatInfo {
  QORV_STRUCT(StatInfo)
  Enums::StatBlockType StatType() const { return m_statType; }
  int32_t Priority() const { return m_priority; }
  int32_t Icon() const { return m_displayData; }
  int32_t GetIcon() const { return m_displayData; }
  const Ref<LocalizationText>& Title() const { return m_title; }
  const Ref<LocalizationText>& TooltipText() const { return m_tooltipText; }

  // Set by the .data file.
  Enums::StatBlockType m_statType = Enums::StatBlockType::None;
  int32_t m_priority = 0;  // rows are sorted by this, lowest first
  int32_t m_displayData = 0;
  Ref<LocalizationText> m_title;
  Ref<LocalizationText> m_tooltipText;
};

class StatBlockData final : public TemplateObject {
  QORV_TYPE(StatBlockData, TemplateObject)
 public:
  const std::vector<StatInfo>& StatInfos() const { return m_statInfos; }
  const StatInfo* GetStatInfo(Enums::StatBlockType a_stat) const;  // null if there is no entry

 private:
  // Set by the .data file.
  std::vector<StatInfo> m_statInfos;
};

}  // namespace qorv
