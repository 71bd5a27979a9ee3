// Puts a crystal on a unit: asks for the price when another one has to leave its place, then asks the server.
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

  // a_callback hears whether the unit wears it; when the player did not want to pay, a_failedCallback is told instead.
  // One request at a time: a later one takes the place of one that still waits for the player.
  void RequestEquipCrystal(CrystalInstance* a_crystalInstance, CrystalSlotData* a_unitSlotData, Callback a_callback,
                           std::function<void()> a_failedCallback);

  // What it costs to take a crystal of that rarity off a unit, with the prices of live events.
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
