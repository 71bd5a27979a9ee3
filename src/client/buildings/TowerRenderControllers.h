// Selection of towers that consist of several buildings: selecting one building highlights all of them.
#pragma once

#include <vector>

#include "client/buildings/BuildingDataRenderController.h"

namespace qorv {

class BuildingDataArtilleryDefenseTower;
class BuildingDataDefenseTower;
class BuildingDataPairedDefenseTower;
class BuildingDataSatelliteTower;
class BuildingDataTowerSupport;
class TowerDataTemplate;

// Shows the range rings of a tower.
class DefenseTowerRenderController : public BuildingDataRenderController {
  QORV_TYPE(DefenseTowerRenderController, BuildingDataRenderController)
 public:
  using Buildings = std::vector<Ref<BuildingInstance>>;

  DefenseTowerRenderController(SceneObject& a_displayParent, BuildingInstance& a_buildingInstance,
                               TowerDataTemplate* a_template, TintCurveBehaviour* a_tintCurve);
  ~DefenseTowerRenderController() override;

  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;
  void RefreshAllRangeIndicators() override { RefreshRangeIndicator(); }
  FixedValue GetMinRange() const override;
  FixedValue GetMaxRange() const override;

 protected:
  // Find buildings on the grid of the current town by their ids. Missing buildings are left out.
  static Ref<BuildingInstance> FindLinked(int32_t a_buildingID);
  static Buildings FindLinked(const std::vector<int32_t>& a_buildingIDs, int32_t a_except = 0);
  static BuildingDataRenderController* ControllerOf(const Ref<BuildingInstance>& a_building);  // may be null
  template <class Operation>
  static void ForEach(const Buildings& a_buildings, Operation a_operation) {
    for (const Ref<BuildingInstance>& building : a_buildings) {
      if (BuildingDataRenderController* controller = ControllerOf(building)) a_operation(*controller);
    }
  }
  void ClearCoverageInMoveMode();

 private:
  Ref<TowerDataTemplate> m_towerDataTempalte;
};

// Shows a range ring at each node of an artillery tower.
class ArtilleryTowerRenderController final : public DefenseTowerRenderController {
  QORV_TYPE(ArtilleryTowerRenderController, DefenseTowerRenderController)
 public:
  ArtilleryTowerRenderController(const BuildingDataArtilleryDefenseTower& a_data, SceneObject& a_displayParent,
                                 BuildingInstance& a_tower, TintCurveBehaviour* a_tintCurve);
  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;
  void RefreshAllRangeIndicators() override;

 private:
  Buildings m_nodeInstances;
};

// Base class for the nodes of artillery and satellite towers.
class NodeRenderController : public DefenseTowerRenderController {
  QORV_TYPE(NodeRenderController, DefenseTowerRenderController)
 public:
  NodeRenderController(const BuildingDataTowerSupport& a_data, Ref<BuildingInstance> a_main,
                       TowerDataTemplate* a_template, const std::vector<int32_t>& a_nodeIDs,
                       SceneObject& a_displayParent, BuildingInstance& a_building, TintCurveBehaviour* a_tintCurve);

 protected:
  Ref<BuildingInstance> m_mainBuildingInstance;
  Buildings m_otherNodeInstances;
};

class ArtilleryNodeRenderController final : public NodeRenderController {
  QORV_TYPE(ArtilleryNodeRenderController, NodeRenderController)
 public:
  using NodeRenderController::NodeRenderController;
  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;
  void RefreshAllRangeIndicators() override;
};

// Marks the ground around each node of a satellite tower.
class SatelliteTowerRenderController final : public DefenseTowerRenderController {
  QORV_TYPE(SatelliteTowerRenderController, DefenseTowerRenderController)
 public:
  SatelliteTowerRenderController(BuildingDataSatelliteTower& a_data, SceneObject& a_displayParent,
                                 BuildingInstance& a_tower, TintCurveBehaviour* a_tintCurve);
  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;
  void RefreshAllRangeIndicators() override;

 private:
  Ref<BuildingDataSatelliteTower> m_data;  // owns the list below
  const Buildings& m_nodeInstances;        // updated by m_data
};

class SatelliteNodeRenderController final : public NodeRenderController {
  QORV_TYPE(SatelliteNodeRenderController, NodeRenderController)
 public:
  using NodeRenderController::NodeRenderController;
  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;
  void RefreshAllRangeIndicators() override;
};

// Shows the range rings of the tower that a support belongs to.
class SupportTowerRenderController final : public DefenseTowerRenderController {
  QORV_TYPE(SupportTowerRenderController, DefenseTowerRenderController)
 public:
  SupportTowerRenderController(const BuildingDataTowerSupport& a_data, const BuildingDataDefenseTower& a_tower,
                               SceneObject& a_displayParent, BuildingInstance& a_building,
                               TintCurveBehaviour* a_tintCurve);
  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;
  void RefreshAllRangeIndicators() override;

 private:
  Ref<BuildingInstance> m_mainBuildingInstance;
};

// Also tints the tower's partner.
class PairedTowerRenderController final : public DefenseTowerRenderController {
  QORV_TYPE(PairedTowerRenderController, DefenseTowerRenderController)
 public:
  PairedTowerRenderController(const BuildingDataPairedDefenseTower& a_data, SceneObject& a_displayParent,
                              BuildingInstance& a_tower, TintCurveBehaviour* a_tintCurve);
  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;

 private:
  Ref<BuildingInstance> m_pairedInstance;
};

// Creates the controller that fits the type of the building.
Ref<BuildingDataRenderController> MakeRenderController(SceneObject& a_displayParent, BuildingInstance& a_building,
                                                       TintCurveBehaviour* a_tintCurve);

}  // namespace qorv
