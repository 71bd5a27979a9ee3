// Equips units with crystals. If the slot is occupied, the player must first confirm the price for removing that
// crystal.
#pragma once

#include <functional>

#include "foundation/types/Enums.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class CostTableAddress;
class CrystalInstance;
class CrystalSlotData;
class PayThroughTemplate;

class CrystalManager final : public Singleton<CrystalManager> {
  QORV_TYPE(CrystalManager, Singleton<CrystalManager>)
 public:
  using Callback = std::function<void(bool)>;

  CrystalManager();
  ~CrystalManager() override;

  // a_callback receives true if the unit wears the crystal. If the player does not want to pay, a_failedCallback is
  // called instead. A new request replaces one that is still waiting for the player's confirmation.
  void RequestEquipCrystal(CrystalInstance* a_crystalInstance, CrystalSlotData* a_unitSlotData, Callback a_callback,
                           std::function<void()> a_failedCallback);

  // Returns the price for removing a crystal of this rarity from a unit, including price changes by live events.
  static CostTableAddress GetRemoveCostTableAddress(Enums::RARITY a_rarity);

 private:
  void RequestEquipCrystalConfirmed(Enums::RTYPE a_costType, int32_t a_costAmount);
  void RequestPayThroughEquipCrystalConfirmed(PayThroughTemplate& a_payThroughTemplate, int32_t a_primaryAmount,
                                              int32_t a_secondaryAmount);
  void FinalizeEquipCrystal(int32_t a_inventoryIndex, Enums::RTYPE a_primaryType, int32_t a_primaryAmount,
                            Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryAmount,
                            int32_t a_totalPrimaryCost, bool a_hasPayThroughMinimum);

  Callback m_equippingCrystalCallback;
  Ref<CrystalInstance> m_equippingCrystal;
  Ref<CrystalSlotData> m_equippingUnitSlotData;
};

}  // namespace qorv
