// Sells tokens of one unit or tower, by whose token currency it is named.
#pragma once

#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/goods/SVCCreator.h"
#include "store/shop/goods/StoreGrant.h"

namespace qorv {

class QorvTokenCreator final : public CurrencyCreator,
                               public IItemDisplayProvider,
                               public ITokenDisplayProvider,
                               public ISVCCreator {
  QORV_TYPE(QorvTokenCreator, CurrencyCreator)
 public:
  bool CanRefund() const override { return false; }
  bool AsksServer() const override { return true; }
  Ref<Object> CreateProduct(const StoreCreateParams& a_params) override;
  void AskAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) override;

  std::optional<ItemDisplayData> GetItemDisplayData() const override;  // none for an unknown unit or tower
  QorvStoreItem::ShopViewCategory ShopViewCategory() const override { return QorvStoreItem::ShopViewCategory::Token; }
  int32_t GetItemTemplateID() const override;
  Enums::RARITY DisplayRarity() const override;
  Enums::FACTION Faction() const override;
  Ref<SVCCreator> CreateSVCCreator() const override { return Named<SVCTokenCreator>(Name()); }

 private:
  StoreGrant::Request MakeRequest() const;
};

}  // namespace qorv
