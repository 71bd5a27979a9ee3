/*
 * Describes the content of an event market for serialization and decides whether an item is
 * unlocked for a player. IsUnlocked asks each requirement of the item in turn, and TestRequirement
 * compares it with the town, map or PvP data that its type needs. Neither changes any data.
 */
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
  QORV_FIELDS(m_value, m_type);
}
QORV_DESCRIBE(QorvEventMarketItemTemplate) {
  QORV_FIELDS(m_itemTemplateID, DebugName, Cost, Limit, SafeID, LimitPeriodType, UnlockRequirements, Category, Name,
              m_thumbnailTID);
}
QORV_DESCRIBE(QorvEventMarketComponentTemplate) {
  QORV_FIELDS(CurrencyDebugName, Items, m_rewardProgressBarID, CurrencyName, m_currencyThumbnailTID);
}

QorvEventMarketItemTemplate::QorvEventMarketItemTemplate() = default;
QorvEventMarketItemTemplate::~QorvEventMarketItemTemplate() = default;
QorvEventMarketComponentTemplate::QorvEventMarketComponentTemplate() = default;
QorvEventMarketComponentTemplate::~QorvEventMarketComponentTemplate() = default;

// The type decides what m_value means: the id of a point of interest, a town level or a band id.
// Levels and bands are lower bounds, so with a value of 10, level 9 fails while 10 and 11 pass.
bool UnlockRequirement::TestRequirement(const TownData* a_town, const PlayerMapData* a_map,
                                        const PvPData* a_pvp) const {
  switch (m_type) {
    case RequirementType::None:
      return true;
    case RequirementType::POICompleted: {
      // A missing map and an unknown point both end as null and count as not completed.
      const MapPOIData* point = a_map ? a_map->LookupPOIByID(m_value) : nullptr;
      return point && point->IsCompleted();
    }
    case RequirementType::PlayerTownLevel:
      return a_town && a_town->XP && a_town->XP->Level() >= m_value;
    case RequirementType::PvpBand:
      return a_pvp && a_pvp->CurrentBandID() >= m_value;
  }
  // Reached if the content holds a type outside the enum. The item then stays locked.
  return false;
}

bool QorvEventMarketItemTemplate::IsUnlocked(const TownData* a_town, const PlayerMapData* a_map,
                                             const PvPData* a_pvp) const {
  // All requirements have to be met, and the check stops at the first that fails. An item without
  // requirements is unlocked, because all_of is true for an empty list.
  return std::ranges::all_of(UnlockRequirements, [&](const Ref<UnlockRequirement>& a_requirement) {
    return a_requirement->TestRequirement(a_town, a_map, a_pvp);
  });
}

}  // namespace qorv
