// Who selects one building of a tower sees all of them: its nodes, its supports, its partner.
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

// Its own rings.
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
  // On the grid of the town that is shown; those that are not there are left out.
  static Ref<BuildingInstance> FindLinked(int32_t a_buildingID);
  static Buildings FindLinked(const std::vector<int32_t>& a_buildingIDs, int32_t a_except = 0);
  static BuildingDataRenderController* ControllerOf(const Ref<BuildingInstance>& a_building);  // may be none
  template <class Operation>
  static void ForEach(const Buildings& a_buildings, Operation a_operation) {
    for (const Ref<BuildingInstance>& building : a_buildings) {
      if (BuildingDataRenderController* controller = ControllerOf(building)) a_operation(*controller);
    }
  }
  static void ShowMarker(BuildingDataRenderController& a_controller);
  void ClearCoverageInMoveMode();

 private:
  Ref<TowerDataTemplate> m_towerDataTempalte;
};

// An artillery tower shows the rings of its nodes; each ring stands at its node.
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

// A node of a tower that stands in several places.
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

// A satellite tower marks the ground around each of its nodes.
class SatelliteTowerRenderController final : public DefenseTowerRenderController {
  QORV_TYPE(SatelliteTowerRenderController, DefenseTowerRenderController)
 public:
  SatelliteTowerRenderController(BuildingDataSatelliteTower& a_data, SceneObject& a_displayParent,
                                 BuildingInstance& a_tower, TintCurveBehaviour* a_tintCurve);
  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;
  void RefreshAllRangeIndicators() override;

 private:
  Ref<BuildingDataSatelliteTower> m_data;  // keeps the list
  const Buildings& m_nodeInstances;        // the data fills it anew
};

class SatelliteNodeRenderController final : public NodeRenderController {
  QORV_TYPE(SatelliteNodeRenderController, NodeRenderController)
 public:
  using NodeRenderController::NodeRenderController;
  void OnBuildingSelected() override;
  void OnBuildingUnselected() override;
  void RefreshAllRangeIndicators() override;
};

// A support shows the rings of the tower that it supports.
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

// A paired tower tints its partner as well.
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

// The one that fits the building.
Ref<BuildingDataRenderController> MakeRenderController(SceneObject& a_displayParent, BuildingInstance& a_building,
                                                       TintCurveBehaviour* a_tintCurve);

}  // namespace qorv
