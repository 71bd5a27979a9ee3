// Commands for the catalog, the daily stores and offers.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class StoreCommands final : public Object {
  QORV_TYPE(StoreCommands, Object)
 public:
  static void ListAllCatalogItems();
  // ForceRerollTokenStore and ForceRerollDustStoreData make the server choose new items. ForceDustStoreExpiration ends
  // the current day of the dust store.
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
