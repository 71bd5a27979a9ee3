// What the screens tell of a product of an offer.
#pragma once

#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

struct DMOfferDisplayData {
  // Whether the entry stands for any unit or tower of a rarity.
  static bool ContainsUnitsOrTowers(const SafeTemplate::LootEntry& a_entry);
};

}  // namespace qorv
