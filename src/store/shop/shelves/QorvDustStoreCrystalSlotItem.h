// A crystal in a slot of the dust store. Only some properties of the crystal are shown before the purchase.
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

  // Returns a name such as "Epic Tech Crystal". Parts with the value -1, NONE or GENERIC are left out.
  static std::string GetCrystalDisplayName(Enums::RARITY a_rarity, Enums::FACTION a_faction, int32_t a_setID);

  std::string Title() const override { return m_title; }
  std::string Description() const override;
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::DustStoreCrystal; }
  void RefreshDisplayCost() override;
  bool Buy(Callback a_callback) override;

  const Ref<DustStoreCrystalSlotData> m_crystalSlotData;  // from the player's data; null for placeholders

 protected:
  const int32_t* PurchaseCount() const override;
  int32_t* CurrentPurchaseCount() const override;

 private:
  std::string m_title;
};

}  // namespace qorv
