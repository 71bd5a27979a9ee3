// A slot of the dust store that sells meteors.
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

  const Ref<SafeTemplate> m_safeTemplate;  // none for a placeholder

 protected:
  const int32_t* PurchaseCount() const override;
  int32_t* CurrentPurchaseCount() const override;

 private:
  const Ref<DustStoreMeteorSlotData> m_meteorSlotData;  // the player's own record
  Ref<CrateData> m_optionCrateData;                     // as the player's rank makes it
};

}  // namespace qorv
