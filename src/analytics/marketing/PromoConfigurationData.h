// Defines which other games are advertised in this one, and how often. Part of the content.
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
  std::string m_tag;  // identifies the place where it is shown
  int32_t m_subArtTID = 0;
};

// An address that is requested when the player opens the advertised game's page in the store.
struct PromoAnalyticItem {
  QORV_STRUCT(PromoAnalyticItem)
  std::string m_platform;  // compared with OS::GetOperatingSystem()
  std::string m_analyticURL;
};

struct PromoConfigurationItem {
  QORV_STRUCT(PromoConfigurationItem)
  std::string m_promotionID;
  PromotionState m_state = PromotionState::None;
  int32_t m_mainArtTID = 0;
  std::vector<PromoSubArtItem> m_subArts;
  int32_t m_triggerCount = 0;         // how often it is shown before a pause
  int32_t m_inactiveTimeSeconds = 0;  // the length of the pause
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
