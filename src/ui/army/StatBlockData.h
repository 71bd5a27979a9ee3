// The values that the details of units and towers can show, each with its icon, name, place and explanation. One record
// of the content; the client root holds it.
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

  // Set in the tree.
  Enums::StatBlockType m_statType = Enums::StatBlockType::None;
  int32_t m_priority = 0;  // the order of the rows
  int32_t m_displayData = 0;
  Ref<LocalizationText> m_title;
  Ref<LocalizationText> m_tooltipText;
};

class StatBlockData final : public TemplateObject {
  QORV_TYPE(StatBlockData, TemplateObject)
 public:
  const std::vector<StatInfo>& StatInfos() const { return m_statInfos; }
  const StatInfo* GetStatInfo(Enums::StatBlockType a_stat) const;  // may be none

 private:
  // Set in the tree.
  std::vector<StatInfo> m_statInfos;
};

}  // namespace qorv
