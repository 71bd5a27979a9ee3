// Authored data about what a unit or tower is effective against, and which scores count as good.
#pragma once

#include <vector>

#include "foundation/types/Enums.h"

namespace qorv {

enum class RecommendationScoreCategory : int32_t { Best, Good, Bad, Worst };
QORV_ENUM(RecommendationScoreCategory)

class InspectorRecommendationTemplate final : public Object {
  QORV_TYPE(InspectorRecommendationTemplate, Object)
 public:
  const std::vector<int32_t>& GetMatchups() const { return m_matchups; }
  const std::vector<int32_t>& GetCombos() const { return m_combos; }

  int32_t m_templateID = 0;

 private:
  std::vector<int32_t> m_matchups;
  std::vector<int32_t> m_combos;
};

class RecommendationSettingsTemplate final : public Object {
  QORV_TYPE(RecommendationSettingsTemplate, Object)
 public:
  // A score that equals a threshold belongs to the better category.
  RecommendationScoreCategory GetCategory(int32_t a_score) const;

  std::vector<int32_t> m_scoreThresholds;  // lowest scores for Best, Good and Bad
};

}  // namespace qorv
