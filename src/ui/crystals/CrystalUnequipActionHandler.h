// Takes one crystal off its unit, for its price. It keeps itself until that was answered:
//
//   New<CrystalUnequipActionHandler>(crystal)->Start([](bool a_success) { ... });
//
// Whoever starts it shows the spinner, and says why when there is no room.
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
  static CrystalInventory* PlayerInventory();  // may be none
  CrystalSlotData* OwnerSlotData() const;      // may be none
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
