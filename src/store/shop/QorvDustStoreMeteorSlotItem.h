// A slot of the dust store that sells meteors.
#pragma once

#include "foundation/types/Enums.h"
#include "store/shop/QorvStoreItem.h"

namespace qorv {

class SafeTemplate;

class QorvDustStoreMeteorSlotItem final : public QorvStoreItem {
  QORV_TYPE(QorvDustStoreMeteorSlotItem, QorvStoreItem)
 public:
  QorvDustStoreMeteorSlotItem();
  ~QorvDustStoreMeteorSlotItem() override;

  std::string Title() const override;
  Decimal Cost() const override { return m_cost; }
  Decimal SaleCost() const override { return Cost(); }
  bool IsOnSale() const override { return false; }
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::DustStoreMeteor; }

  Ref<SafeTemplate> m_safeTemplate;  // none for a placeholder
  Enums::RTYPE m_resourceType = Enums::RTYPE::NONE;

 private:
  Decimal m_cost;
};

}  // namespace qorv
