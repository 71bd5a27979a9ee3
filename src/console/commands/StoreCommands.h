// Commands for the catalog, the daily stores and offers.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class StoreCommands final : public Object {
  QORV_TYPE(StoreCommands, Object)
 public:
  static void ListAllCatalogItems();
  // The first two make the server choose new items. The last one ends the current day of the dust store.
  static void ForceRerollTokenStore();
  static void ForceRerollDustStoreData();
  static void ForceDustStoreExpiration();
  // If false, offers no longer open automatically, and the current ones are marked as seen.
  static void EnableDMPopups(bool enableDMOffers);
  static void MarkDMOffersUnseen();
  static void MarkDMOffersUnpurchased();
  static void PostMarketingEvent(const std::string& a_event);
};

}  // namespace qorv
