// Sells a safe. It is either opened immediately, or stored and opened from the mailbox.
#pragma once

#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/goods/QorvStoreCreator.h"
#include "store/shop/goods/SVCCreator.h"
#include "store/shop/goods/StoreGrant.h"

namespace qorv {

class PurchaseCrateMessage;

// The base class's CreateProduct chooses between the two creation methods by m_openImmediate. The
// safe's own data is m_crateID, which also serves as the item's template id for display, and
// m_pvpBandID.
class CrateCreator final : public QorvStoreCreator, public IItemDisplayProvider, public ISVCCreator {
  QORV_TYPE(CrateCreator, QorvStoreCreator)
 public:
  CrateCreator();
  CrateCreator(std::string a_bundleSKU, std::string a_productSKU, int32_t a_crateID, int32_t a_pvpBandID,
               bool a_openImmediate, bool a_freeInDMOffers);
  void SetNewData(std::string a_bundleSKU, int32_t a_crateID, int32_t a_pvpBandID, bool a_openImmediate,
                  bool a_freeInDMOffers);
  // Hashes the current Name(), so the product SKU must be set first. A later SetProductSKU leaves
  // the old id in place until this is called again. The cast keeps the bits: a hash of 4294967295
  // is stored as -1, and ID() turns it back into 4294967295.
  void GenerateTID() { m_tid = static_cast<int32_t>(CreateTID(Name())); }
  static uint32_t CreateTID(const std::string& a_sku);

  int32_t CrateID() const { return m_crateID; }
  int32_t PvpBandID() const { return m_pvpBandID; }

  bool CanRefund() const override { return false; }
  Ref<Object> CreateProductImmediate(const StoreCreateParams& a_params) override;
  Ref<Object> CreateProductDelayed(const StoreCreateParams& a_params) override;
  void RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) override;
  ValidateStatus Validate() const override;

  std::optional<ItemDisplayData> GetItemDisplayData() const override;  // std::nullopt if the safe does not exist
  QorvStoreItem::ShopViewCategory ShopViewCategory() const override { return QorvStoreItem::ShopViewCategory::Safe; }
  int32_t GetItemTemplateID() const override { return m_crateID; }
  Enums::RARITY DisplayRarity() const override;
  // QorvStoreCreator has a non-virtual method of the same name. This override makes the call
  // unambiguous on a CrateCreator, and callers that use the interface get the flag instead of the
  // default false.
  bool FreeInDMOffers() const override { return m_freeInDMOffers; }
  Ref<SVCCreator> CreateSVCCreator() const override;

 private:
  StoreGrant::Request OpenRequest() const;
  StoreGrant::Request StoreRequest(const std::string& a_sku) const;
  void Fill(PurchaseCrateMessage& a_message) const;

  int32_t m_crateID = 0;  // template id of the safe
  int32_t m_pvpBandID = 0;
};

}  // namespace qorv
