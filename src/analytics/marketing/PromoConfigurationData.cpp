#include "analytics/marketing/PromoConfigurationData.h"

#include "foundation/types/Describe.h"
#include "serialization/ETLAttributes.h"

namespace qorv {

QORV_DESCRIBE_ENUM(PromotionState) {
  QORV_MEMBERS(PromotionState, None, Active, Disabled);
}
QORV_DESCRIBE_STRUCT(PromoSubArtItem) {
  QORV_FIELDS(m_tag, m_subArtTID);
}
QORV_DESCRIBE_STRUCT(PromoAnalyticItem) {
  QORV_FIELDS(m_platform, m_analyticURL);
}
QORV_DESCRIBE_STRUCT(PromoConfigurationItem) {
  QORV_FIELDS(m_promotionID, m_state, m_mainArtTID, m_subArts, m_triggerCount, m_inactiveTimeSeconds, m_bundleID,
              m_itunesID, m_timeBetweenTriggers, m_analyticInfo);
}
QORV_DESCRIBE(PromoConfigurationData) {
  type.With(New<CreateETLObjectTypeAttribute>("PromoConfigurationData"));
  QORV_FIELDS(m_promoItems);
}

}  // namespace qorv
