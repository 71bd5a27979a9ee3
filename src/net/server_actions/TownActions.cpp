#include "net/server_actions/TownActions.h"

#include "foundation/types/Describe.h"
#include "simulation/town/GridData.h"

namespace qorv {

static constexpr const char* c_namespace = "Assets.Scripts.QorvSim.Shared.ServerActions";

QORV_DESCRIBE(DemolishBuildingAction) {
  type.Namespace(c_namespace);
  type.Add("m_buildingID", &Self::m_buildingID);
}
QORV_DESCRIBE(UpdateTownAction) {
  type.Namespace(c_namespace);
  type.Add("m_grid", &Self::m_grid);
  type.Add("m_towerSlots", &Self::m_towerSlots);
}
QORV_DESCRIBE(ChangeAppearanceAction) {
  type.Namespace(c_namespace);
  type.Add("m_buildingID", &Self::m_buildingID);
  type.Add("m_newAppearanceID", &Self::m_newAppearanceID);
}
QORV_DESCRIBE(CommitTownNameAction) {
  type.Namespace(c_namespace);
  type.Add("m_name", &Self::m_name);
  type.Add("m_initialNaming", &Self::m_initialNaming);
}
QORV_DESCRIBE(LevelPlayerAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(UpdatePlayerArmyAction) {
  type.Namespace(c_namespace);
  type.Add("m_occupantIDs", &Self::m_occupantIDs);
}
QORV_DESCRIBE(UpgradeCitizenAction) {
  type.Namespace(c_namespace);
  type.Add("m_citizenTemplateID", &Self::m_citizenTemplateID);
  type.Add("m_primaryType", &Self::m_primaryType);
  type.Add("m_primarySpent", &Self::m_primarySpent);
  type.Add("m_secondarySpent", &Self::m_secondarySpent);
  type.Add("m_handleID", &Self::m_handleID);
}
QORV_DESCRIBE(UpgradeTowerAction) {
  type.Namespace(c_namespace);
  type.Add("m_towerTemplateID", &Self::m_towerTemplateID);
  type.Add("m_primaryType", &Self::m_primaryType);
  type.Add("m_primarySpent", &Self::m_primarySpent);
  type.Add("m_secondarySpent", &Self::m_secondarySpent);
  type.Add("m_handleID", &Self::m_handleID);
}
QORV_DESCRIBE(MarkCitizenAsViewedAction) {
  type.Namespace(c_namespace);
  type.Add("m_citizenTemplateID", &Self::m_citizenTemplateID);
}
QORV_DESCRIBE(MarkTowerAsViewedAction) {
  type.Namespace(c_namespace);
  type.Add("m_towerTemplateID", &Self::m_towerTemplateID);
}
QORV_DESCRIBE(SetShowUnitRecommendations) {
  type.Namespace(c_namespace);
  type.Add("ShowUnitRecommendations", &Self::ShowUnitRecommendations);
}
QORV_DESCRIBE(TowerSwapAction) {
  type.Namespace(c_namespace);
  type.Add("m_slot1", &Self::m_slot1);
  type.Add("m_slot2", &Self::m_slot2);
}
QORV_DESCRIBE(DeployTowerAction) {
  type.Namespace(c_namespace);
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_buildingID", &Self::m_buildingID);
  type.Add("m_slot", &Self::m_slot);
  type.Add("m_gridPos", &Self::m_gridPos);
}
QORV_DESCRIBE(DeployTowerSupportAction) {
  type.Namespace(c_namespace);
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_buildingID", &Self::m_buildingID);
  type.Add("m_parentTowerBuildingID", &Self::m_parentTowerBuildingID);
  type.Add("m_gridPos", &Self::m_gridPos);
}
QORV_DESCRIBE(DeployTargetTowerAction) {
  type.Namespace(c_namespace);
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_buildingID", &Self::m_buildingID);
  type.Add("m_parentTowerBuildingID", &Self::m_parentTowerBuildingID);
  type.Add("m_gridPos", &Self::m_gridPos);
}
QORV_DESCRIBE(DeployMultiTowerAction) {
  type.Namespace(c_namespace);
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_buildingID", &Self::m_buildingID);
  type.Add("m_parentTowerBuildingID", &Self::m_parentTowerBuildingID);
  type.Add("m_gridPos", &Self::m_gridPos);
}
QORV_DESCRIBE(SetTowerInSlotAction) {
  type.Namespace(c_namespace);
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_slotID", &Self::m_slotID);
}

UpdateTownAction::UpdateTownAction() = default;
UpdateTownAction::~UpdateTownAction() = default;

}  // namespace qorv
