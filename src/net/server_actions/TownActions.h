// Actions that change the town, its buildings, citizens and army. See ServerAction.h for their use.
#pragma once

#include "foundation/math/IntVector2.h"
#include "foundation/types/Enums.h"
#include "net/server_actions/ServerAction.h"

namespace qorv {

class GridData;

class DemolishBuildingAction : public ServerAction {
  QORV_TYPE(DemolishBuildingAction, ServerAction)
 public:
  DemolishBuildingAction() = default;

  int32_t m_buildingID = 0;
};
class UpdateTownAction : public ServerAction {
  QORV_TYPE(UpdateTownAction, ServerAction)
 public:
  UpdateTownAction();
  ~UpdateTownAction() override;

  Ref<GridData> m_grid;
  std::vector<int32_t> m_towerSlots;
};
class ChangeAppearanceAction : public ServerAction {
  QORV_TYPE(ChangeAppearanceAction, ServerAction)
 public:
  ChangeAppearanceAction() = default;

  int32_t m_buildingID = 0;
  int32_t m_newAppearanceID = 0;
};
class CommitTownNameAction : public ServerAction {
  QORV_TYPE(CommitTownNameAction, ServerAction)
 public:
  CommitTownNameAction() = default;

  std::string m_name;
  bool m_initialNaming = true;
};
class LevelPlayerAction : public ServerAction {
  QORV_TYPE(LevelPlayerAction, ServerAction)
 public:
  LevelPlayerAction() = default;
};
class UpdatePlayerArmyAction : public ServerAction {
  QORV_TYPE(UpdatePlayerArmyAction, ServerAction)
 public:
  UpdatePlayerArmyAction() = default;
  explicit UpdatePlayerArmyAction(std::vector<int32_t> a_occupantIDs) : m_occupantIDs(std::move(a_occupantIDs)) {}

  std::vector<int32_t> m_occupantIDs;
};
class UpgradeCitizenAction : public ServerAction {
  QORV_TYPE(UpgradeCitizenAction, ServerAction)
 public:
  UpgradeCitizenAction() = default;

  int32_t m_citizenTemplateID = 0;
  Enums::RTYPE m_primaryType = Enums::RTYPE::GOLD;
  int32_t m_primarySpent = 0;
  int32_t m_secondarySpent = 0;
  std::string m_handleID;
};
class UpgradeTowerAction : public ServerAction {
  QORV_TYPE(UpgradeTowerAction, ServerAction)
 public:
  UpgradeTowerAction() = default;

  int32_t m_towerTemplateID = 0;
  Enums::RTYPE m_primaryType = Enums::RTYPE::GOLD;
  int32_t m_primarySpent = 0;
  int32_t m_secondarySpent = 0;
  std::string m_handleID;
};
class MarkCitizenAsViewedAction : public ServerAction {
  QORV_TYPE(MarkCitizenAsViewedAction, ServerAction)
 public:
  MarkCitizenAsViewedAction() = default;

  int32_t m_citizenTemplateID = 0;
};
class MarkTowerAsViewedAction : public ServerAction {
  QORV_TYPE(MarkTowerAsViewedAction, ServerAction)
 public:
  MarkTowerAsViewedAction() = default;

  int32_t m_towerTemplateID = 0;
};
class SetShowUnitRecommendations : public ServerAction {
  QORV_TYPE(SetShowUnitRecommendations, ServerAction)
 public:
  SetShowUnitRecommendations() = default;

  bool ShowUnitRecommendations = false;
};
class TowerSwapAction : public ServerAction {
  QORV_TYPE(TowerSwapAction, ServerAction)
 public:
  TowerSwapAction() = default;

  int32_t m_slot1 = 0;
  int32_t m_slot2 = 0;
};
class DeployTowerAction : public ServerAction {
  QORV_TYPE(DeployTowerAction, ServerAction)
 public:
  DeployTowerAction() = default;

  int32_t m_templateID = 0;
  int32_t m_buildingID = 0;
  int32_t m_slot = 0;
  IntVector2 m_gridPos;
};
class DeployTowerSupportAction : public ServerAction {
  QORV_TYPE(DeployTowerSupportAction, ServerAction)
 public:
  DeployTowerSupportAction() = default;

  int32_t m_templateID = 0;
  int32_t m_buildingID = 0;
  int32_t m_parentTowerBuildingID = 0;
  IntVector2 m_gridPos;
};
class DeployTargetTowerAction : public ServerAction {
  QORV_TYPE(DeployTargetTowerAction, ServerAction)
 public:
  DeployTargetTowerAction() = default;

  int32_t m_templateID = 0;
  int32_t m_buildingID = 0;
  int32_t m_parentTowerBuildingID = 0;
  IntVector2 m_gridPos;
};
class DeployMultiTowerAction : public ServerAction {
  QORV_TYPE(DeployMultiTowerAction, ServerAction)
 public:
  DeployMultiTowerAction() = default;

  int32_t m_templateID = 0;
  int32_t m_buildingID = 0;
  int32_t m_parentTowerBuildingID = 0;
  IntVector2 m_gridPos;
};
class SetTowerInSlotAction : public ServerAction {
  QORV_TYPE(SetTowerInSlotAction, ServerAction)
 public:
  SetTowerInSlotAction() = default;

  int32_t m_templateID = 0;
  int32_t m_slotID = 0;
};

}  // namespace qorv
