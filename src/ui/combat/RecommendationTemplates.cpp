#include "ui/combat/RecommendationTemplates.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(RecommendationScoreCategory) {
  QORV_MEMBERS(RecommendationScoreCategory, Best, Good, Bad, Worst);
}
QORV_DESCRIBE(InspectorRecommendationTemplate) {
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_matchups", &Self::m_matchups);
  type.Add("m_combos", &Self::m_combos);
}
QORV_DESCRIBE(RecommendationSettingsTemplate) {
  type.Add("m_scoreThresholds", &Self::m_scoreThresholds);
}

RecommendationScoreCategory RecommendationSettingsTemplate::GetCategory(int32_t a_score) const {
  for (int32_t i = 0; i < 3; ++i) {
    if (a_score >= m_scoreThresholds.at(static_cast<size_t>(i))) return static_cast<RecommendationScoreCategory>(i);
  }
  return RecommendationScoreCategory::Worst;
}

}  // namespace qorv
