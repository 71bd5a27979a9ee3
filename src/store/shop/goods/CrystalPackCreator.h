// Sells crystals that the game server makes: at once, or when the pack is collected from the mailbox.
#pragma once

#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/goods/QorvStoreCreator.h"
#include "store/shop/goods/SVCCreator.h"
#include "store/shop/goods/StoreGrant.h"

namespace qorv {

class PurchaseCrystalPackMessage;

// One list supplies both the request and the display: its entries are sent to the server, its size
// is the quantity and its first entry represents the pack. With the ids {41, 42}, the quantity is
// 2 and the template id is 41.
class CrystalPackCreator final : public QorvStoreCreator,
                                 public IItemPackDisplayProvider,
                                 public IItemDisplayProvider,
                                 public ISVCCreator {
  QORV_TYPE(CrystalPackCreator, QorvStoreCreator)
 public:
  CrystalPackCreator();
  void SetData(std::string a_sku, bool a_openImmediate, bool a_freeInDMOffers);
  static uint32_t CreateTID(const std::string& a_sku);

  bool CanRefund() const override { return false; }
  Ref<Object> CreateProductImmediate(const StoreCreateParams& a_params) override;
  Ref<Object> CreateProductDelayed(const StoreCreateParams& a_params) override;
  void AskAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) override;

  // Counts the entries without removing duplicates, so {41, 41, 42} gives 3.
  int32_t GetUniqueItemQuantity() const override { return static_cast<int32_t>(m_generatorIDs.size()); }
  // Returns a reference to the member, which is valid only while the creator exists. Callers that
  // keep the ids for longer must copy them.
  const std::vector<int32_t>& GetUniqueItemTemplateIDs() const override { return m_generatorIDs; }
  std::optional<ItemDisplayData> GetItemDisplayData() const override;
  QorvStoreItem::ShopViewCategory ShopViewCategory() const override { return QorvStoreItem::ShopViewCategory::Bundle; }
  // The check for an empty list is needed because reading element 0 of an empty vector is
  // undefined behaviour. -1 means that there is no item to show.
  int32_t GetItemTemplateID() const override { return m_generatorIDs.empty() ? -1 : m_generatorIDs[0]; }
  Enums::RARITY DisplayRarity() const override { return Enums::RARITY::COMMON; }
  // Connects the interface to the flag in the base class, as the interface's own version returns
  // false.
  bool FreeInDMOffers() const override { return m_freeInDMOffers; }
  Ref<SVCCreator> CreateSVCCreator() const override;

 private:
  StoreGrant::Request OpenRequest() const;
  StoreGrant::Request StoreRequest() const;
  void Fill(PurchaseCrystalPackMessage& a_message) const;

  std::vector<int32_t> m_generatorIDs;  // one crystal of each
};

}  // namespace qorv
