// A slot of the dust store that sells one crystal. The player sees only a part of what the crystal is.
#pragma once

#include "store/shop/shelves/DustStoreSlotItem.h"

namespace qorv {

class ClientGeneratorInformation;
class DustStoreCrystalSlotData;

class QorvDustStoreCrystalSlotItem final : public DustStoreSlotItem {
  QORV_TYPE(QorvDustStoreCrystalSlotItem, DustStoreSlotItem)
 public:
  QorvDustStoreCrystalSlotItem();
  QorvDustStoreCrystalSlotItem(const Terms& a_terms, Ref<DustStoreCrystalSlotData> a_slotData,
                               const ClientGeneratorInformation& a_generator);
  ~QorvDustStoreCrystalSlotItem() override;

  // As "Epic Tech Crystal". What is -1 or NONE is left out.
  static std::string GetCrystalDisplayName(Enums::RARITY a_rarity, Enums::FACTION a_faction, int32_t a_setID);

  std::string Title() const override { return m_title; }
  std::string Description() const override;
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::DustStoreCrystal; }
  void RefreshDisplayCost() override;
  bool Buy(Callback a_callback) override;

  const Ref<DustStoreCrystalSlotData> m_crystalSlotData;  // the player's own record; none for a placeholder

 protected:
  const int32_t* PurchaseCount() const override;
  int32_t* CurrentPurchaseCount() const override;

 private:
  std::string m_title;
};

}  // namespace qorv
