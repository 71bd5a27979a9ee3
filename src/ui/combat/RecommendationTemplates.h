// Authored records that tell what a unit or a tower is good against, and which scores count as good.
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
  // Ties go to the better one.
  RecommendationScoreCategory GetCategory(int32_t a_score) const;

  std::vector<int32_t> m_scoreThresholds;  // of the three better ones, the best first
};

}  // namespace qorv
