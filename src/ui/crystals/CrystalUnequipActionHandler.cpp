/*
 * Runs the removal of an equipped crystal as a chain of asynchronous steps. Start() checks for
 * inventory space and opens the purchase prompt, whose answer leads to OnPurchaseNormalCallback()
 * or OnPayThroughCallback(). Both translate the payment into the arguments of
 * FinalizeUnEquipCrystal(), which sends the request to the slots of the crystal's owner. Success,
 * failure and cancelling all end in Answer().
 */
#include "ui/crystals/CrystalUnequipActionHandler.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/CitizenData.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/crystals/CrystalManager.h"
#include "ui/crystals/CrystalServices.h"

namespace qorv {

QORV_DESCRIBE(CrystalUnequipActionHandler) {
  type.Namespace("QorvSim.Client");
}

CrystalUnequipActionHandler::CrystalUnequipActionHandler(Ref<CrystalInstance> a_crystalInstance)
    : m_crystalInstance(std::move(a_crystalInstance)) {}
CrystalUnequipActionHandler::~CrystalUnequipActionHandler() = default;

// The price depends on the crystal's rarity and is looked up anew on every call, so two calls can
// give different prices.
CostTableAddress CrystalUnequipActionHandler::GetCostTable() const {
  return CrystalManager::GetRemoveCostTableAddress(m_crystalInstance->AttributeData->Rarity);
}
CrystalInventory* CrystalUnequipActionHandler::PlayerInventory() {
  return CrystalServices::Inventory();
}
CrystalSlotData* CrystalUnequipActionHandler::OwnerSlotData() const {
  // A crystal that is not equipped has no owner, and then there are no slots to remove it from.
  const CitizenData* owner = m_crystalInstance->Owner();
  return owner ? owner->CrystalSlotData.Get() : nullptr;
}

void CrystalUnequipActionHandler::Start(Callback a_callback) {
  m_callback = std::move(a_callback);
  const CrystalInventory* inventory = PlayerInventory();
  // The crystal needs a free inventory slot, so without one the prompt doesn't open. The callback
  // then runs before Start() returns.
  if (!inventory || !inventory->IsCrystalSlotAvalible()) return Answer(false);
  const CostTableAddress price = GetCostTable();
  // Each lambda below copies this reference. It keeps the object alive while the prompt is open,
  // even if the caller has dropped its own.
  const Ref<CrystalUnequipActionHandler> self = this;
  RMTPurchasePrompt::QueryPurchasePayThrough(
      price.CostType(), price.Cost(), price.HasPayThroughMinimum(), "CrystalUnequip",
      [self, cost = price.Cost()](PayThroughTemplate& a_template, int32_t a_primary, int32_t a_secondary) {
        // A live event may have changed the price while the prompt was open.
        if (self->GetCostTable().Cost() != cost) return self->Answer(false);
        self->OnPayThroughCallback(a_template, a_primary, a_secondary);
      },
      [self](Enums::RTYPE a_type, int32_t a_cost) { self->OnPurchaseNormalCallback(a_type, a_cost); },
      [self] { self->Answer(false); });
}

void CrystalUnequipActionHandler::OnPurchaseNormalCallback(Enums::RTYPE a_type, int32_t a_cost) {
  // A normal purchase pays with a single amount, so there is no template and the secondary amount
  // is 0.
  FinalizeUnEquipCrystal(a_type, a_cost, nullptr, 0, GetCostTable().Cost(), true);
}
void CrystalUnequipActionHandler::OnPayThroughCallback(PayThroughTemplate& a_template, int32_t a_primary,
                                                       int32_t a_secondary) {
  // Start() has just compared this price with the one the prompt was opened with.
  const CostTableAddress price = GetCostTable();
  FinalizeUnEquipCrystal(price.CostType(), a_primary, &a_template, a_secondary, price.Cost(),
                         price.HasPayThroughMinimum());
}

void CrystalUnequipActionHandler::FinalizeUnEquipCrystal(Enums::RTYPE a_primaryType, int32_t a_primaryAmount,
                                                         Ref<PayThroughTemplate> a_payThroughTemplate,
                                                         int32_t a_secondaryAmount, int32_t a_totalPrimaryCost,
                                                         bool a_hasPayThroughMinimum) {
  // Looked up only now, because the crystal may have lost its owner while the prompt was open.
  CrystalSlotData* slots = OwnerSlotData();
  if (!slots) return Answer(false);
  slots->RequestUnEquipCrystal(
      m_crystalInstance->AttributeData->SlotIndex(), a_primaryType, a_primaryAmount, std::move(a_payThroughTemplate),
      a_secondaryAmount, a_totalPrimaryCost, a_hasPayThroughMinimum,
      [self = Ref<CrystalUnequipActionHandler>(this)](bool a_success) { self->Answer(a_success); });
}

void CrystalUnequipActionHandler::Answer(bool a_success) const {
  // Calling an empty std::function would throw, so a caller may pass no callback.
  if (m_callback) m_callback(a_success);
}

}  // namespace qorv
