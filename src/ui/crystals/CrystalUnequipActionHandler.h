// Removes a crystal from its unit and charges the price. The object keeps itself alive until the callback was called:
//
//   New<CrystalUnequipActionHandler>(crystal)->Start([](bool a_success) { ... });
//
// The caller displays the loading popup, and a message if the inventory is full.
#pragma once

#include <functional>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CostTableAddress;
class CrystalInstance;
class CrystalInventory;
class CrystalSlotData;
class PayThroughTemplate;

class CrystalUnequipActionHandler final : public Object {
  QORV_TYPE(CrystalUnequipActionHandler, Object)
 public:
  using Callback = std::function<void(bool)>;

  explicit CrystalUnequipActionHandler(Ref<CrystalInstance> a_crystalInstance);
  ~CrystalUnequipActionHandler() override;

  void Start(Callback a_callback);

 private:
  CostTableAddress GetCostTable() const;
  static CrystalInventory* PlayerInventory();  // may be null
  CrystalSlotData* OwnerSlotData() const;      // may be null
  void OnPayThroughCallback(PayThroughTemplate& a_template, int32_t a_primary, int32_t a_secondary);
  void OnPurchaseNormalCallback(Enums::RTYPE a_type, int32_t a_cost);
  void Answer(bool a_success) const;
  void FinalizeUnEquipCrystal(Enums::RTYPE a_primaryType, int32_t a_primaryAmount,
                              Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryAmount,
                              int32_t a_totalPrimaryCost, bool a_hasPayThroughMinimum);

  Ref<CrystalInstance> m_crystalInstance;
  Callback m_callback;
};

}  // namespace qorv
