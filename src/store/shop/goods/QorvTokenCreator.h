// Sells tokens of a unit or tower. The name of the creator is the name of the token currency.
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
  bool UsesServer() const override { return true; }
  Ref<Object> CreateProduct(const StoreCreateParams& a_params) override;
  void RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) override;

  std::optional<ItemDisplayData> GetItemDisplayData() const override;  // std::nullopt if the unit or tower is unknown
  QorvStoreItem::ShopViewCategory ShopViewCategory() const override { return QorvStoreItem::ShopViewCategory::Token; }
  int32_t GetItemTemplateID() const override;
  Enums::RARITY DisplayRarity() const override;
  Enums::FACTION Faction() const override;
  Ref<SVCCreator> CreateSVCCreator() const override { return Named<SVCTokenCreator>(Name()); }

 private:
  StoreGrant::Request MakeRequest() const;
};

}  // namespace qorv
