// Describes one region of the world map. WorldMapManager finds it by its id.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;

class RegionTemplate : public Object {
  QORV_TYPE(RegionTemplate, Object)
 public:
  static constexpr const char* REGION_TABLE = "Regions";  // sections of the translated texts
  static constexpr const char* REGION_DESCRIPTION_TABLE = "RegionsDescription";
  static constexpr const char* STRING_KEY_FORMAT = "000000";

  enum class RegionType : int32_t { None, Map, Event };

  RegionTemplate();
  ~RegionTemplate() override;

  int32_t m_regionID = 0;
  int32_t m_regionPrefabTID = 0;
  int32_t m_worldMapNode = 0;  // none if less than 1
  Enums::FACTION m_faction = Enums::FACTION::MILITARY;
  RegionType m_type = RegionType::None;
  Ref<LocalizationText> m_regionName;
  Ref<LocalizationText> m_description;
  int32_t m_regionNameplateTID = 0;
  int32_t m_unlockPlayerLevel = 0;
  int32_t m_unlockPOICompleted = 0;       // the point that must be completed first; 0: none
  bool m_mustMatchWeeklyFaction = false;  // only open in the weeks of its faction
};
QORV_ENUM(RegionTemplate::RegionType)

}  // namespace qorv
