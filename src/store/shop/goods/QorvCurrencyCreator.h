// Sells gold, dust and TP. The game server manages the amounts and also handles refunds.
#pragma once

#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/goods/SVCCreator.h"
#include "store/shop/goods/StoreGrant.h"

namespace qorv {

class QorvCurrencyCreator final : public CurrencyCreator, public IItemDisplayProvider, public ISVCCreator {
  QORV_TYPE(QorvCurrencyCreator, CurrencyCreator)
 public:
  bool UsesServer() const override { return true; }
  Ref<Object> CreateProduct(const StoreCreateParams& a_params) override;
  void RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) override;
  void Refund(int32_t a_quantity, const std::string& a_transRefNum, LedgerReason a_reason) override;

  std::optional<ItemDisplayData> GetItemDisplayData() const override;  // std::nullopt if the currency is unknown
  QorvStoreItem::ShopViewCategory ShopViewCategory() const override {
    return QorvStoreItem::ShopViewCategory::Resource;
  }
  int32_t GetItemTemplateID() const override { return -1; }
  Enums::RARITY DisplayRarity() const override { return Enums::RARITY::COMMON; }
  Ref<SVCCreator> CreateSVCCreator() const override { return Named<SVCCurrencyCreator>(Name()); }

 private:
  StoreGrant::Request MakeRequest() const;
};

}  // namespace qorv
