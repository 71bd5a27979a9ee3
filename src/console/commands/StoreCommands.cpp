#include "console/commands/StoreCommands.h"

#include <optional>
#include <vector>

#include "analytics/marketing/QSMarketingManager.h"
#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/world/PvPData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"

namespace qorv {

QORV_DESCRIBE(StoreCommands) {
  Command(type, "ListAllCatalogItems", &Self::ListAllCatalogItems, "ListAllCatalogItems");
  Command(type, "ForceRerollTokenStore", &Self::ForceRerollTokenStore, "ForceRerollTokenStore");
  Command(type, "ForceRerollDustStoreData", &Self::ForceRerollDustStoreData, "ForceRerollDustStoreData");
  Command(type, "ForceDustStoreExpiration", &Self::ForceDustStoreExpiration, "ForceDustStoreExpiration");
  Command(type, "EnableDMPopups", &Self::EnableDMPopups, "EnableDMPopups <enableDMOffers>")
      .Parameter("enableDMOffers", true);
  Command(type, "MarkDMOffersUnseen", &Self::MarkDMOffersUnseen, "MarkDMOffersUnseen");
  Command(type, "MarkDMOffersUnpurchased", &Self::MarkDMOffersUnpurchased, "MarkDMOffersUnpurchased");
  Command(type, "PostMarketingEvent", &Self::PostMarketingEvent, "PostMarketingEvent <event>").Parameter("a_event");
}

void StoreCommands::ListAllCatalogItems() {
  const Catalog& catalog = *Ref(Catalog::Instance());
  for (const Ref<ItemCategory>& category : catalog.GetCategories()) {
    CSR::Status(Fill("Category:{0} contains {1} items", category->title(), category->skus.size()));
    for (size_t i = 0; i < category->skus.size(); ++i) {
      const Item* item = catalog.GetItem(category->skus[i]);
      const std::string text = item ? item->ToString() + ", " + item->publicRelId : "Item Not Defined!";
      CSR::Status(Fill("Category:{0} Item[{1}]: {2}", category->title(), i, text));
    }
  }
}

// --- Daily stores ---

// Returns an empty value if the request has failed or the response has another type.
template <class T>
static T Read(const VTSRequest::Response* a_response) {
  return a_response && a_response->StatusCode == 0 ? a_response->Get<T>() : T{};
}

void StoreCommands::ForceRerollTokenStore() {
  const auto onDone = [standing = ConsoleGame::Data().PvP](const VTSRequest::Response* a_response) {
    if (!a_response || a_response->StatusCode != 0) {
      return CSR::Error("Server unable to process request for token store data (null response)");
    }
    const auto tokens = Read<Ref<AvalibleTokensResponse>>(a_response);
    if (!tokens) return CSR::Error("Unexpected response from server request for token store data");
    constexpr const char* c_gold = QorvCurrencyConverter::GOLD_BASIC_CURRENCY;
    if (!Exchange::GetCurrency(c_gold)) return CSR::Error(Fill("Unable to load currency id:{0}", c_gold));
    standing->DailyRecordResetTime = tokens->ServerResetTime;
    standing->m_tokenPurchaseInfo = tokens->TokenPurchaseInfo;
  };
  ConsoleGame::SendRequest("QorvStoreAPI/ForceRerollTokenStoreData", {}, onDone);
}

void StoreCommands::ForceRerollDustStoreData() {
  ConsoleGame::SendRequest("QorvStoreAPI/ForceRerollDustStoreData", {}, [](const VTSRequest::Response* a_response) {
    if (const auto store = Read<Ref<DustStoreData>>(a_response)) ConsoleGame::Data().DustStoreData = store;
  });
}
void StoreCommands::ForceDustStoreExpiration() {
  ConsoleGame::SendRequest("QorvStoreAPI/ForceDustStoreExpiration", {}, [](const VTSRequest::Response* a_response) {
    const auto end = Read<std::optional<QorvTime>>(a_response);
    const Ref<DustStoreData> store = ConsoleGame::Data().DustStoreData;
    if (end && store) store->m_dailyResetTime = end;
  });
}

// --- Offers ---

void StoreCommands::EnableDMPopups(bool enableDMOffers) {
  PlayerInfoData& info = ConsoleGame::Info();
  DMOfferManager::CSRDisableDMOffers = !enableDMOffers;
  if (enableDMOffers) return;
  for (const Ref<Item>& item : Ref(Catalog::Instance())->GetAllItems("")) {
    const bool isOffered = !item->publicRelId.empty() && item->availability() == Item::Availability::Available;
    if (isOffered) info.AddViewedDMOffer(item->sku);
  }
  info.SaveViewedDMOffers();
}
void StoreCommands::MarkDMOffersUnseen() {
  PlayerInfoData& info = ConsoleGame::Info();
  info.ViewedDMOffers.clear();
  info.SaveViewedDMOffers();
  Ref(DMOfferManager::Instance())->CheckAndShowDMOffers();
}
void StoreCommands::MarkDMOffersUnpurchased() {
  PlayerInfoData& info = ConsoleGame::Info();
  info.OfferPurchaseData->m_purchaseRecord.clear();
  info.SavePurchasedDMOffers();
  Ref(DMOfferManager::Instance())->CSRMarkOffersUnpurchased();
}

void StoreCommands::PostMarketingEvent(const std::string& a_event) {
  QSMarketingManager& marketing = *Ref(QSMarketingManager::Instance());
  marketing.PostEvent(a_event);
  marketing.CheckForDMOffers();
}

}  // namespace qorv
