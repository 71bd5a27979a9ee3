// A slot of the dust store that sells one crystal. The player sees only a part of what the crystal is.
#pragma once

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"
#include "store/shop/QorvStoreItem.h"

namespace qorv {

class DustStoreCrystalSlotData;

class QorvDustStoreCrystalSlotItem final : public QorvStoreItem {
  QORV_TYPE(QorvDustStoreCrystalSlotItem, QorvStoreItem)
 public:
  QorvDustStoreCrystalSlotItem();
  QorvDustStoreCrystalSlotItem(Ref<DustStoreCrystalSlotData> a_slotData, Enums::RTYPE a_resourceType,
                               std::string a_title);
  ~QorvDustStoreCrystalSlotItem() override;

  // As "Epic Tech Crystal". What is -1 or NONE is left out.
  static std::string GetCrystalDisplayName(Enums::RARITY a_rarity, Enums::FACTION a_faction, int32_t a_setID);

  std::string Title() const override { return m_title; }
  Decimal Cost() const override { return m_cost; }
  Decimal SaleCost() const override { return Cost(); }
  bool IsOnSale() const override { return false; }
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::DustStoreCrystal; }

  Ref<DustStoreCrystalSlotData> m_crystalSlotData;
  Enums::RTYPE m_resourceType = Enums::RTYPE::NONE;

 private:
  std::string m_title;
  Decimal m_cost;
};

}  // namespace qorv
