#include "net/server_actions/TownActions.h"

#include "foundation/types/Describe.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(DemolishBuildingAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_buildingID);
}
QORV_DESCRIBE(UpdateTownAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_grid, m_towerSlots);
}
QORV_DESCRIBE(ChangeAppearanceAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_buildingID, m_newAppearanceID);
}
QORV_DESCRIBE(CommitTownNameAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_name, m_initialNaming);
}
QORV_DESCRIBE(LevelPlayerAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(UpdatePlayerArmyAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_occupantIDs);
}
QORV_DESCRIBE(UpgradeCitizenAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_citizenTemplateID, m_primaryType, m_primarySpent, m_secondarySpent, m_handleID);
}
QORV_DESCRIBE(UpgradeTowerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_towerTemplateID, m_primaryType, m_primarySpent, m_secondarySpent, m_handleID);
}
QORV_DESCRIBE(MarkCitizenAsViewedAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_citizenTemplateID);
}
QORV_DESCRIBE(MarkTowerAsViewedAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_towerTemplateID);
}
QORV_DESCRIBE(SetShowUnitRecommendations) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(ShowUnitRecommendations);
}
QORV_DESCRIBE(TowerSwapAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_slot1, m_slot2);
}
QORV_DESCRIBE(DeployTowerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_templateID, m_buildingID, m_slot, m_gridPos);
}
QORV_DESCRIBE(DeployTowerSupportAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_templateID, m_buildingID, m_parentTowerBuildingID, m_gridPos);
}
QORV_DESCRIBE(DeployTargetTowerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_templateID, m_buildingID, m_parentTowerBuildingID, m_gridPos);
}
QORV_DESCRIBE(DeployMultiTowerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_templateID, m_buildingID, m_parentTowerBuildingID, m_gridPos);
}
QORV_DESCRIBE(SetTowerInSlotAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_templateID, m_slotID);
}

UpdateTownAction::UpdateTownAction() = default;
UpdateTownAction::~UpdateTownAction() = default;

}  // namespace qorv
