#include "net/server_actions/CrystalActions.h"

#include "foundation/types/Describe.h"

namespace qorv {

static constexpr const char* c_namespace = "Assets.Scripts.QorvSim.Shared.ServerActions";

QORV_DESCRIBE(SellCrystalInInventoryAction) {
  type.Namespace(c_namespace);
  type.Add("m_crystalInventoryIndex", &Self::m_crystalInventoryIndex);
  type.Add("m_crystalInstanceLevel", &Self::m_crystalInstanceLevel);
  type.Add("m_crystalSlot", &Self::m_crystalSlot);
  type.Add("m_crystalRarity", &Self::m_crystalRarity);
}
QORV_DESCRIBE(LevelCrystalInventory) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(EquipRarityAction) {
  type.Namespace(c_namespace);
  type.Add("m_equippedRarity", &Self::m_equippedRarity);
}
QORV_DESCRIBE(MarkInventoryCrystalAsViewedAction) {
  type.Namespace(c_namespace);
  type.Add("m_crystalInventoryIndex", &Self::m_crystalInventoryIndex);
}
QORV_DESCRIBE(MarkSlotCrystalAsViewedAction) {
  type.Namespace(c_namespace);
  type.Add("m_slotIndex", &Self::m_slotIndex);
}
QORV_DESCRIBE(MarkAllPlayerCrystalsViewedAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(CrystalsAccessedAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(SetUseSmartFilter) {
  type.Namespace(c_namespace);
  type.Add("UseSmartFilter", &Self::UseSmartFilter);
}

}  // namespace qorv
