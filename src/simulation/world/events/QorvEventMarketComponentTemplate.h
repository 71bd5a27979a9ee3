// The template for the market of a live event: its currency and its items.
#pragma once

#include "simulation/world/events/QorvEventComponentTemplate.h"

namespace qorv {

class PlayerMapData;
class PvPData;
class TownData;

class QorvEventMarketItemTemplate : public Object {
  QORV_TYPE(QorvEventMarketItemTemplate, Object)
 public:
  enum class PeriodType : int32_t { Event, Daily };

  class UnlockRequirement : public Object {
    QORV_TYPE(UnlockRequirement, Object)
   public:
    enum class RequirementType : int32_t { None, POICompleted, PlayerTownLevel, PvpBand };

    // False if the data that it needs is null.
    bool TestRequirement(const TownData* a_town, const PlayerMapData* a_map, const PvPData* a_pvp) const;

    int32_t m_value = 0;
    RequirementType m_type = RequirementType::None;
  };

  QorvEventMarketItemTemplate();
  ~QorvEventMarketItemTemplate() override;
  bool IsUnlocked(const TownData* a_town, const PlayerMapData* a_map, const PvPData* a_pvp) const;

  int32_t m_itemTemplateID = 0;
  std::string DebugName;
  int32_t Cost = 0;  // for one item
  int32_t Limit = 0;
  int32_t SafeID = 0;  // the safe with its rewards
  PeriodType LimitPeriodType = PeriodType::Event;
  std::vector<Ref<UnlockRequirement>> UnlockRequirements;  // the screens only offer the item if these are met
  std::string Category;
  Ref<LocalizationText> Name;
  int32_t m_thumbnailTID = 0;
};
QORV_ENUM(QorvEventMarketItemTemplate::PeriodType)
QORV_ENUM(QorvEventMarketItemTemplate::UnlockRequirement::RequirementType)

class QorvEventMarketComponentTemplate : public QorvEventComponentTemplate {
  QORV_TYPE(QorvEventMarketComponentTemplate, QorvEventComponentTemplate)
 public:
  QorvEventMarketComponentTemplate();
  ~QorvEventMarketComponentTemplate() override;

  std::string CurrencyDebugName;  // its ending determines how the currency looks
  std::vector<Ref<QorvEventMarketItemTemplate>> Items;
  int32_t m_rewardProgressBarID = 0;  // unused: the progress bar of a market has the market's id
  Ref<LocalizationText> CurrencyName;
  int32_t m_currencyThumbnailTID = 0;
};

}  // namespace qorv
