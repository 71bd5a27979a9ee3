#include "ui/combat/RecommendationTemplates.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(RecommendationScoreCategory) {
  QORV_MEMBERS(RecommendationScoreCategory, Best, Good, Bad, Worst);
}
QORV_DESCRIBE(InspectorRecommendationTemplate) {
  QORV_FIELDS(m_templateID, m_matchups, m_combos);
}
QORV_DESCRIBE(RecommendationSettingsTemplate) {
  QORV_FIELDS(m_scoreThresholds);
}

RecommendationScoreCategory RecommendationSettingsTemplate::GetCategory(int32_t a_score) const {
  for (int32_t i = 0; i < 3; ++i) {
    if (a_score >= m_scoreThresholds.at(static_cast<size_t>(i))) return static_cast<RecommendationScoreCategory>(i);
  }
  return RecommendationScoreCategory::Worst;
}

}  // namespace qorv
