// Which other games of the maker are advertised inside this one, and how often. A record of the content.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/TemplateObject.h"

namespace qorv {

enum class PromotionState : int32_t { None, Active, Disabled };
QORV_ENUM(PromotionState)

struct PromoSubArtItem {
  QORV_STRUCT(PromoSubArtItem)
  std::string m_tag;  // the place that it is for
  int32_t m_subArtTID = 0;
};

// An address that hears of it when the player goes to the store.
struct PromoAnalyticItem {
  QORV_STRUCT(PromoAnalyticItem)
  std::string m_platform;  // as the device names its system
  std::string m_analyticURL;
};

struct PromoConfigurationItem {
  QORV_STRUCT(PromoConfigurationItem)
  std::string m_promotionID;
  PromotionState m_state = PromotionState::None;
  int32_t m_mainArtTID = 0;
  std::vector<PromoSubArtItem> m_subArts;
  int32_t m_triggerCount = 0;         // after so many showings it rests
  int32_t m_inactiveTimeSeconds = 0;  // for so long
  std::string m_bundleID;
  std::string m_itunesID;
  int32_t m_timeBetweenTriggers = 0;  // seconds
  std::vector<PromoAnalyticItem> m_analyticInfo;
};

class PromoConfigurationData final : public TemplateObject {
  QORV_TYPE(PromoConfigurationData, TemplateObject)
 public:
  std::vector<PromoConfigurationItem> m_promoItems;
};

}  // namespace qorv
