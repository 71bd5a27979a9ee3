#include "store/shop/shelves/QorvCatalogStoreCategory.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/safes/PvpBandShopManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "store/catalog/Catalog.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferManager.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"

namespace qorv {

QORV_DESCRIBE(QorvCatalogStoreCategory) {}
QORV_DESCRIBE(QorvSafeStoreCategory) {}
QORV_DESCRIBE(QorvCatalogDustStoreCategory) {}
QORV_DESCRIBE(QorvLoadingStoreCategory) {}

Ref<QorvStoreCategory> QorvCatalogStoreCategory::Make(const Ref<ItemCategory>& a_itemCategory) {
  if (a_itemCategory->name == "Safes") return New<QorvSafeStoreCategory>(a_itemCategory);
  if (a_itemCategory->name == "Dust") return New<QorvCatalogDustStoreCategory>(a_itemCategory);
  return New<QorvCatalogStoreCategory>(a_itemCategory);
}

static Ref<Item> FindForSale(const std::string& a_sku) {
  Ref<Item> item(Catalog::Get().GetItem(a_sku));
  return item && item->availability() != Item::Availability::NotAvailable ? item : nullptr;
}

// --- Offers ---

// Returns null if an offer of the group was bought, or if the group has expired or is disabled.
static Ref<DMOfferGroup> LiveGroupOf(const Item& a_item) {
  DMOfferManager& offers = DMOfferManager::Get();
  const double left = static_cast<double>(DMOfferManager::CalculateTimeRemaining(a_item.expireTime)) -
                      DMOfferManager::CSRDMTimeAdjustment().TotalSeconds();
  if (!a_item.expireTime.empty() && left <= 0) return nullptr;
  const Ref<DMOfferGroup> group(offers.GetOfferGroupFromItem(a_item));
  return group && !group->ContainsPurchasedOffer() && offers.DMOfferEnabled(*group) ? group : nullptr;
}

static bool HasEntry(const std::vector<Ref<QorvStoreItem>>& a_items, const DMOfferGroup* a_group) {
  return std::ranges::any_of(a_items, [&](const Ref<QorvStoreItem>& a_item) {
    const auto* bundle = dynamic_cast<const QorvCatalogBundleItem*>(a_item.Get());
    return bundle && bundle->DMOfferGroup() == a_group;
  });
}

void QorvCatalogStoreCategory::GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) {
  a_fill.clear();
  for (const std::string& sku : m_itemCategory->skus) {
    const Ref<Item> item = FindForSale(sku);
    if (!item) continue;
    if (item->publicRelId.empty()) {
      a_fill.push_back(New<QorvCatalogStoreItem>(item, false));
    } else if (const Ref<DMOfferGroup> group = LiveGroupOf(*item); group && !HasEntry(a_fill, group.Get())) {
      a_fill.push_back(New<QorvCatalogBundleItem>(group));
    }
  }
}

// --- QorvSafeStoreCategory ---

static int32_t StoreBand() {
  const PlayerData* player = PlayerData::Current();
  return PvPData::StorePvPBand(player && player->PvP ? player->PvP->CurrentBandID() : 0);
}

bool QorvSafeStoreCategory::RequiresRefresh() {
  return StoreBand() != m_lastPvpBandID;
}
void QorvSafeStoreCategory::GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) {
  a_fill.clear();
  m_lastPvpBandID = StoreBand();
  const auto& offered = PvpBandShopManager::Get().GetAvailableSafes(m_lastPvpBandID);
  for (const std::string& sku : m_itemCategory->skus) {
    if (std::ranges::find(offered, sku) == offered.end()) continue;
    if (const Ref<Item> item = FindForSale(sku)) a_fill.push_back(New<QorvCatalogStoreItem>(item, false));
  }
}

// --- QorvCatalogDustStoreCategory ---

bool QorvCatalogDustStoreCategory::MeetsRequirements() const {
  const PlayerData* player = PlayerData::Current();
  return player && player->Challenges && player->Challenges->CrystalAccessGranted();
}
void QorvCatalogDustStoreCategory::GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) {
  a_fill.clear();
  for (const std::string& sku : m_itemCategory->skus) {
    if (const Ref<Item> item = FindForSale(sku)) {
      a_fill.push_back(New<QorvCatalogStoreItem>(item, !MeetsRequirements()));
    }
  }
}

// --- QorvLoadingStoreCategory ---

class QorvLoadingStoreItem final : public QorvStoreItem {
  QORV_TYPE(QorvLoadingStoreItem, QorvStoreItem)
 public:
  std::string Title() const override { return ""; }
  Decimal Cost() const override { return -1; }
  Decimal SaleCost() const override { return -1; }
  bool IsOnSale() const override { return false; }
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::Loading; }
};
QORV_DESCRIBE(QorvLoadingStoreItem) {}

std::string QorvLoadingStoreCategory::displayName() const {
  return New<LocalizationText>("Loading", "Title")->Text();
}
void QorvLoadingStoreCategory::GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) {
  a_fill = {New<QorvLoadingStoreItem>()};
}

}  // namespace qorv
