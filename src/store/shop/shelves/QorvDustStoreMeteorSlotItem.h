// A meteor in a slot of the dust store.
#pragma once

#include "store/shop/shelves/DustStoreSlotItem.h"

namespace qorv {

class CrateData;
class DustStoreMeteorSlotData;
class SafeTemplate;

class QorvDustStoreMeteorSlotItem final : public DustStoreSlotItem {
  QORV_TYPE(QorvDustStoreMeteorSlotItem, DustStoreSlotItem)
 public:
  QorvDustStoreMeteorSlotItem();
  QorvDustStoreMeteorSlotItem(const Terms& a_terms, Ref<DustStoreMeteorSlotData> a_slotData,
                              Ref<SafeTemplate> a_safeTemplate);
  ~QorvDustStoreMeteorSlotItem() override;

  std::string Title() const override;
  std::string Description() const override;
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::DustStoreMeteor; }
  void RefreshDisplayCost() override;
  bool Buy(Callback a_callback) override;

  const Ref<SafeTemplate> m_safeTemplate;  // null for placeholders

 protected:
  const int32_t* PurchaseCount() const override;
  int32_t* CurrentPurchaseCount() const override;

 private:
  const Ref<DustStoreMeteorSlotData> m_meteorSlotData;  // from the player's data
  Ref<CrateData> m_optionCrateData;                     // contents for the player's rank
};

}  // namespace qorv
