// Commands for what is sold: the catalog, the stores that change every day, and offers.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class StoreCommands final : public Object {
  QORV_TYPE(StoreCommands, Object)
 public:
  static void ListAllCatalogItems();
  // The server lays out other goods; the last one lets the day of the dust store end.
  static void ForceRerollTokenStore();
  static void ForceRerollDustStoreData();
  static void ForceDustStoreExpiration();
  // Without them none opens by itself, and those of now count as seen.
  static void EnableDMPopups(bool enableDMOffers);
  static void MarkDMOffersUnseen();
  static void MarkDMOffersUnpurchased();
  static void PostMarketingEvent(const std::string& a_event);
};

}  // namespace qorv
