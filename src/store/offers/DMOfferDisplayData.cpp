#include "store/offers/DMOfferDisplayData.h"

namespace qorv {

bool DMOfferDisplayData::ContainsUnitsOrTowers(const SafeTemplate::LootEntry& a_entry) {
  const int32_t id = a_entry.m_lootTableID;
  const auto isFrom = [id](int32_t a_first, int32_t a_last) { return id >= a_first && id <= a_last; };
  return isFrom(11, 14) || isFrom(21, 24) || isFrom(50, 53) || isFrom(8001, 8004);
}

}  // namespace qorv
