/*
 * Gives each crystal action its type description: the shared actions namespace and, where the
 * action has data, the members that make it up.
 */
#include "net/server_actions/CrystalActions.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SellCrystalInInventoryAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_crystalInventoryIndex, m_crystalInstanceLevel, m_crystalSlot, m_crystalRarity);
}
QORV_DESCRIBE(LevelCrystalInventory) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(EquipRarityAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_equippedRarity);
}
QORV_DESCRIBE(MarkInventoryCrystalAsViewedAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_crystalInventoryIndex);
}
// Lists only the member this class declares itself; m_slotOwnerTemplateID comes from its base, so
// it does not appear here.
QORV_DESCRIBE(MarkSlotCrystalAsViewedAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_slotIndex);
}
QORV_DESCRIBE(MarkAllPlayerCrystalsViewedAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CrystalsAccessedAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(SetUseSmartFilter) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(UseSmartFilter);
}

}  // namespace qorv
