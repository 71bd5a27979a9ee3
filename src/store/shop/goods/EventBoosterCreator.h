// Sells a booster for live events. It is always activated immediately.
#pragma once

#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/goods/QorvStoreCreator.h"
#include "store/shop/goods/SVCCreator.h"
#include "store/shop/goods/StoreGrant.h"

namespace qorv {

class EventBoosterCreator final : public QorvStoreCreator, public IItemDisplayProvider, public ISVCCreator {
  QORV_TYPE(EventBoosterCreator, QorvStoreCreator)
 public:
  EventBoosterCreator() = default;
  // The product SKU comes before the bundle SKU, the reverse of the CrateCreator constructor. Both
  // are strings, so swapped arguments compile, but the name and the ledger id would then come from
  // the bundle SKU.
  void SetNewData(int32_t a_boosterID, std::string a_productSKU, std::string a_bundleSKU);
  static uint32_t CreateTID(const std::string& a_sku);
  int32_t BoosterID() const { return m_boosterID; }

  bool CanRefund() const override { return false; }
  bool CanCreate() const override;  // true while an event can use the booster
  Ref<Object> CreateProductImmediate(const StoreCreateParams& a_params) override;
  // A booster has no stored form. Even after SetOpenImmediate(false), CreateProduct ends in the
  // same request and the booster is activated at once.
  Ref<Object> CreateProductDelayed(const StoreCreateParams& a_params) override {
    return CreateProductImmediate(a_params);
  }
  void RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) override;

  std::optional<ItemDisplayData> GetItemDisplayData() const override;  // std::nullopt if the booster is unknown
  QorvStoreItem::ShopViewCategory ShopViewCategory() const override { return QorvStoreItem::ShopViewCategory::Booster; }
  int32_t GetItemTemplateID() const override { return m_boosterID; }
  Enums::RARITY DisplayRarity() const override { return Enums::RARITY::COMMON; }
  bool FreeInDMOffers() const override { return m_freeInDMOffers; }
  Ref<SVCCreator> CreateSVCCreator() const override;

 private:
  // Depends only on the SKU and the local player, which lets RequestAgain rebuild the request
  // without data from the first attempt.
  StoreGrant::Request MakeRequest() const;

  int32_t m_boosterID = 0;
};

}  // namespace qorv
