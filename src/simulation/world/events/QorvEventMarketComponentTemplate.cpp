#include "simulation/world/events/QorvEventMarketComponentTemplate.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/town/TownData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"

namespace qorv {

using UnlockRequirement = QorvEventMarketItemTemplate::UnlockRequirement;

QORV_DESCRIBE_ENUM(QorvEventMarketItemTemplate::PeriodType) {
  type.In<QorvEventMarketItemTemplate>();
  QORV_MEMBERS(QorvEventMarketItemTemplate::PeriodType, Event, Daily);
}
QORV_DESCRIBE_ENUM(QorvEventMarketItemTemplate::UnlockRequirement::RequirementType) {
  type.In<UnlockRequirement>();
  QORV_MEMBERS(UnlockRequirement::RequirementType, None, POICompleted, PlayerTownLevel, PvpBand);
}
QORV_DESCRIBE(QorvEventMarketItemTemplate::UnlockRequirement) {
  type.In<QorvEventMarketItemTemplate>();
  type.Add("m_value", &Self::m_value);
  type.Add("m_type", &Self::m_type);
}
QORV_DESCRIBE(QorvEventMarketItemTemplate) {
  type.Add("m_itemTemplateID", &Self::m_itemTemplateID);
  type.Add("DebugName", &Self::DebugName);
  type.Add("Cost", &Self::Cost);
  type.Add("Limit", &Self::Limit);
  type.Add("SafeID", &Self::SafeID);
  type.Add("LimitPeriodType", &Self::LimitPeriodType);
  type.Add("UnlockRequirements", &Self::UnlockRequirements);
  type.Add("Category", &Self::Category);
  type.Add("Name", &Self::Name);
  type.Add("m_thumbnailTID", &Self::m_thumbnailTID);
}
QORV_DESCRIBE(QorvEventMarketComponentTemplate) {
  type.Add("CurrencyDebugName", &Self::CurrencyDebugName);
  type.Add("Items", &Self::Items);
  type.Add("m_rewardProgressBarID", &Self::m_rewardProgressBarID);
  type.Add("CurrencyName", &Self::CurrencyName);
  type.Add("m_currencyThumbnailTID", &Self::m_currencyThumbnailTID);
}

QorvEventMarketItemTemplate::QorvEventMarketItemTemplate() = default;
QorvEventMarketItemTemplate::~QorvEventMarketItemTemplate() = default;
QorvEventMarketComponentTemplate::QorvEventMarketComponentTemplate() = default;
QorvEventMarketComponentTemplate::~QorvEventMarketComponentTemplate() = default;

bool UnlockRequirement::TestRequirement(const TownData* a_town, const PlayerMapData* a_map,
                                        const PvPData* a_pvp) const {
  switch (m_type) {
    case RequirementType::None:
      return true;
    case RequirementType::POICompleted: {
      const MapPOIData* point = a_map ? a_map->LookupPOIByID(m_value) : nullptr;
      return point && point->IsCompleted();
    }
    case RequirementType::PlayerTownLevel:
      return a_town && a_town->XP && a_town->XP->Level() >= m_value;
    case RequirementType::PvpBand:
      return a_pvp && a_pvp->CurrentBandID() >= m_value;
  }
  return false;
}

bool QorvEventMarketItemTemplate::IsUnlocked(const TownData* a_town, const PlayerMapData* a_map,
                                             const PvPData* a_pvp) const {
  return std::ranges::all_of(UnlockRequirements, [&](const Ref<UnlockRequirement>& a_requirement) {
    return a_requirement->TestRequirement(a_town, a_map, a_pvp);
  });
}

}  // namespace qorv
