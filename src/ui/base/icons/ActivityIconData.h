// Icons of the activities that earn event points. No screen uses them.
#pragma once

#include <vector>

#include "engine/content/TemplateObject.h"
#include "engine/view/Sprite.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class ActivityIconData final : public TemplateObject {
  QORV_TYPE(ActivityIconData, TemplateObject)
 public:
  using ActivityRequirementType = RewardProgressBarManager::ActivityRequirementType;

  struct IconData {
    QORV_STRUCT(IconData)
    ActivityRequirementType m_type = ActivityRequirementType::None;
    Ref<Sprite> m_icon;
  };

  const std::vector<IconData>& IconDatas() const { return m_iconData; }
  const std::vector<Ref<Sprite>>& FactionsActivity() const { return m_factionsActivity; }

 private:
  std::vector<IconData> m_iconData;
  std::vector<Ref<Sprite>> m_factionsActivity;
};

}  // namespace qorv
