/*
 * Spreads the selection of one building of a tower group to its linked buildings, as a tint, a
 * range ring or a tile marker. MakeRenderController picks a controller from the building's data,
 * and the constructors gather the linked buildings. The select, unselect and refresh methods then
 * reach each linked building through the controller that its view holds at that moment. The tint
 * on the main tower doubles as shared state: the satellite controllers read it to tell whether
 * their group is selected.
 */
#include "client/buildings/TowerRenderControllers.h"

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

QORV_DESCRIBE(DefenseTowerRenderController) {}
QORV_DESCRIBE(ArtilleryTowerRenderController) {}
QORV_DESCRIBE(NodeRenderController) {}
QORV_DESCRIBE(ArtilleryNodeRenderController) {}
QORV_DESCRIBE(SatelliteTowerRenderController) {}
QORV_DESCRIBE(SatelliteNodeRenderController) {}
QORV_DESCRIBE(SupportTowerRenderController) {}
QORV_DESCRIBE(PairedTowerRenderController) {}

using Controller = BuildingDataRenderController;

// Works on the controller's own tint and ring instead of calling its OnBuildingSelected. That
// method would pass the selection on again, and two nodes that list each other would call back and
// forth without end.
static void Select(Controller& a_controller) {
  a_controller.StartSelectedTintCurve();
  a_controller.ShowRangeIndicator(true);
}
// Undoes both halves of Select. An OnBuildingUnselected must reach the same buildings as the
// matching OnBuildingSelected, or a linked building keeps its tint or ring.
static void Unselect(Controller& a_controller) {
  a_controller.StopSelectedTintCurve();
  a_controller.HideRangeIndicator();
}

// The color comes from the town manager, so without one no marker is created, while a tint started
// by the caller stays.
static void ShowMarker(Controller& a_node) {
  if (const TownClientManager* town = TownClientManager::Instance()) {
    a_node.CreateTileRangeIndicator(town->TileRangeMarkerColor, 1);
  }
}
// Satellites get a tile marker where artillery nodes get a range ring, so the two helper pairs
// must not be mixed within a group: Unselect would leave the marker in place.
static void SelectSatellite(Controller& a_node) {
  a_node.StartSelectedTintCurve();
  ShowMarker(a_node);
}
static void UnselectSatellite(Controller& a_node) {
  a_node.StopSelectedTintCurve();
  a_node.RemoveTileRangeIndicator();
}

// --- A tower ---

DefenseTowerRenderController::DefenseTowerRenderController(SceneObject& a_displayParent,
                                                           BuildingInstance& a_buildingInstance,
                                                           TowerDataTemplate* a_template,
                                                           TintCurveBehaviour* a_tintCurve)
    : BuildingDataRenderController(a_displayParent, a_buildingInstance, a_tintCurve), m_towerDataTempalte(a_template) {}
// The header only declares TowerDataTemplate. The destructor, which releases the reference to it,
// is therefore defined where the full type is known.
DefenseTowerRenderController::~DefenseTowerRenderController() = default;

void DefenseTowerRenderController::OnBuildingSelected() {
  Select(*this);
}
void DefenseTowerRenderController::OnBuildingUnselected() {
  Unselect(*this);
}
FixedValue DefenseTowerRenderController::GetMinRange() const {
  return m_towerDataTempalte ? m_towerDataTempalte->m_minRange : FixedValue();
}
// Unlike the minimum, the maximum passes through the building's GetModifiedMaxRange and can differ
// from the template's value. A node holds the template of its main tower, but Building() is the
// node itself, so the node is the one asked. Without a template the result is a default
// FixedValue.
FixedValue DefenseTowerRenderController::GetMaxRange() const {
  return m_towerDataTempalte ? Building().GetModifiedMaxRange(m_towerDataTempalte->m_maxRange) : FixedValue();
}

// Gives null if there is no current grid or the id is not on it. The constructors below call this
// once and keep the result, so a building that joins the grid later is not picked up by an
// existing controller.
Ref<BuildingInstance> DefenseTowerRenderController::FindLinked(int32_t a_buildingID) {
  const GridData* grid = Current::Grid();
  const BuildingTileOccupant* found = grid ? grid->FindBuilding(a_buildingID) : nullptr;
  return found ? found->BuildingInstance() : nullptr;
}
// Keeps the order of the ids. For example, ids 7, 8 and 9 with a_except 8 give the buildings 7 and
// 9, or just 7 if 9 is not on the grid. With the default a_except, an id of 0 is skipped.
DefenseTowerRenderController::Buildings DefenseTowerRenderController::FindLinked(
    const std::vector<int32_t>& a_buildingIDs, int32_t a_except) {
  Buildings found;
  for (const int32_t id : a_buildingIDs) {
    if (id == a_except) continue;
    if (Ref<BuildingInstance> building = FindLinked(id)) found.push_back(std::move(building));
  }
  return found;
}
// Looked up anew for each operation instead of being stored, so a view that has received another
// controller is still reached correctly. Callers must check for null, as a building may have no
// view.
Controller* DefenseTowerRenderController::ControllerOf(const Ref<BuildingInstance>& a_building) {
  const BuildingRenderBehavior* view = BuildingRenderBehavior::Of(a_building.Get());
  return view ? view->BuildingDataRenderController.Get() : nullptr;
}
// Does nothing outside move mode or without an input manager.
void DefenseTowerRenderController::ClearCoverageInMoveMode() {
  const InputManager* input = InputManager::Instance();
  if (input && input->InMoveMode) BuildingRenderBehavior::DeselectShieldedBldgs(&Building());
}

// --- Artillery ---

ArtilleryTowerRenderController::ArtilleryTowerRenderController(const BuildingDataArtilleryDefenseTower& a_data,
                                                               SceneObject& a_displayParent, BuildingInstance& a_tower,
                                                               TintCurveBehaviour* a_tintCurve)
    : DefenseTowerRenderController(a_displayParent, a_tower, a_data.DataTemplate(), a_tintCurve),
      m_nodeInstances(FindLinked(a_data.LinkedBuildingIDs())) {}
// The main tower is tinted but gets no ring; the rings belong to the nodes.
void ArtilleryTowerRenderController::OnBuildingSelected() {
  StartSelectedTintCurve();
  ForEach(m_nodeInstances, Select);
}
void ArtilleryTowerRenderController::OnBuildingUnselected() {
  StopSelectedTintCurve();
  ForEach(m_nodeInstances, Unselect);
}
// Leaves out the main tower, in line with OnBuildingSelected, which gives it no ring.
void ArtilleryTowerRenderController::RefreshAllRangeIndicators() {
  ForEach(m_nodeInstances, [](Controller& a_node) { a_node.RefreshRangeIndicator(); });
}

// a_nodeIDs is the main tower's list and can name this node too, so its own id is excluded; the
// methods handle *this separately. If the tower lists 11, 12 and 13, the controller of 12 keeps 11
// and 13.
NodeRenderController::NodeRenderController(const BuildingDataTowerSupport& a_data, Ref<BuildingInstance> a_main,
                                           TowerDataTemplate* a_template, const std::vector<int32_t>& a_nodeIDs,
                                           SceneObject& a_displayParent, BuildingInstance& a_building,
                                           TintCurveBehaviour* a_tintCurve)
    : DefenseTowerRenderController(a_displayParent, a_building, a_template, a_tintCurve),
      m_mainBuildingInstance(std::move(a_main)),
      m_otherNodeInstances(FindLinked(a_nodeIDs, a_data.m_buildingId)) {}

// Gives the same picture as selecting the main tower: a tint there, a tint and a ring at each
// node, including this one.
void ArtilleryNodeRenderController::OnBuildingSelected() {
  if (Controller* main = ControllerOf(m_mainBuildingInstance)) main->StartSelectedTintCurve();
  Select(*this);
  ForEach(m_otherNodeInstances, Select);
}
void ArtilleryNodeRenderController::OnBuildingUnselected() {
  if (Controller* main = ControllerOf(m_mainBuildingInstance)) main->StopSelectedTintCurve();
  Unselect(*this);
  ForEach(m_otherNodeInstances, Unselect);
}
void ArtilleryNodeRenderController::RefreshAllRangeIndicators() {
  RefreshRangeIndicator();
  ForEach(m_otherNodeInstances, [](Controller& a_node) { a_node.RefreshRangeIndicator(); });
}

// --- Satellites ---

SatelliteTowerRenderController::SatelliteTowerRenderController(BuildingDataSatelliteTower& a_data,
                                                               SceneObject& a_displayParent, BuildingInstance& a_tower,
                                                               TintCurveBehaviour* a_tintCurve)
    : DefenseTowerRenderController(a_displayParent, a_tower, a_data.DataTemplate(), a_tintCurve),
      m_data(&a_data),
      m_nodeInstances(a_data.GetSatelliteTowers()) {}
// Reads the list held by m_data at each call, so it follows later changes to the satellites. The
// artillery tower instead keeps the list found at construction.
void SatelliteTowerRenderController::OnBuildingSelected() {
  StartSelectedTintCurve();
  ForEach(m_nodeInstances, SelectSatellite);
}
void SatelliteTowerRenderController::OnBuildingUnselected() {
  StopSelectedTintCurve();
  ForEach(m_nodeInstances, UnselectSatellite);
  ClearCoverageInMoveMode();
}
void SatelliteTowerRenderController::RefreshAllRangeIndicators() {
  if (AlwaysShowRanges) return ForEach(m_nodeInstances, ShowMarker);
  // A playing tint means that the tower or one of its satellites is selected, since both start it.
  // The markers of a selected group stay.
  if (IsPlayingSelectedTintCurve()) return;
  ForEach(m_nodeInstances, [](Controller& a_node) { a_node.RemoveTileRangeIndicator(); });
  ClearCoverageInMoveMode();
}

void SatelliteNodeRenderController::OnBuildingSelected() {
  if (Controller* main = ControllerOf(m_mainBuildingInstance)) main->StartSelectedTintCurve();
  SelectSatellite(*this);
  ForEach(m_otherNodeInstances, SelectSatellite);
}
void SatelliteNodeRenderController::OnBuildingUnselected() {
  if (Controller* main = ControllerOf(m_mainBuildingInstance)) main->StopSelectedTintCurve();
  UnselectSatellite(*this);
  ForEach(m_otherNodeInstances, UnselectSatellite);
  ClearCoverageInMoveMode();
}
void SatelliteNodeRenderController::RefreshAllRangeIndicators() {
  if (AlwaysShowRanges) {
    ShowMarker(*this);
    return ForEach(m_otherNodeInstances, ShowMarker);
  }
  // Asks the main tower, not this node, because its tint plays whichever building of the group was
  // selected. Without a main controller the markers are removed.
  const Controller* main = ControllerOf(m_mainBuildingInstance);
  if (main && main->IsPlayingSelectedTintCurve()) return;
  RemoveTileRangeIndicator();
  ForEach(m_otherNodeInstances, [](Controller& a_node) { a_node.RemoveTileRangeIndicator(); });
  ClearCoverageInMoveMode();
}

// --- Supports and pairs ---

SupportTowerRenderController::SupportTowerRenderController(const BuildingDataTowerSupport& a_data,
                                                           const BuildingDataDefenseTower& a_tower,
                                                           SceneObject& a_displayParent, BuildingInstance& a_building,
                                                           TintCurveBehaviour* a_tintCurve)
    : DefenseTowerRenderController(a_displayParent, a_building, a_tower.DataTemplate(), a_tintCurve),
      m_mainBuildingInstance(a_data.FindTower()) {}
// The support itself is just tinted. The ring appears at the main tower, if that has a controller.
void SupportTowerRenderController::OnBuildingSelected() {
  StartSelectedTintCurve();
  if (Controller* main = ControllerOf(m_mainBuildingInstance)) Select(*main);
}
void SupportTowerRenderController::OnBuildingUnselected() {
  StopSelectedTintCurve();
  if (Controller* main = ControllerOf(m_mainBuildingInstance)) Unselect(*main);
}
// The support shows no ring of its own, so the tower's ring is the one to refresh.
void SupportTowerRenderController::RefreshAllRangeIndicators() {
  if (Controller* main = ControllerOf(m_mainBuildingInstance)) main->RefreshRangeIndicator();
}

PairedTowerRenderController::PairedTowerRenderController(const BuildingDataPairedDefenseTower& a_data,
                                                         SceneObject& a_displayParent, BuildingInstance& a_tower,
                                                         TintCurveBehaviour* a_tintCurve)
    : DefenseTowerRenderController(a_displayParent, a_tower, a_data.DataTemplate(), a_tintCurve),
      m_pairedInstance(FindLinked(a_data.SupportBuildingID)) {}
// The base method gives this tower its tint and ring; the partner is tinted without a ring. If the
// partner was not on the grid at construction, this acts like a plain tower.
void PairedTowerRenderController::OnBuildingSelected() {
  DefenseTowerRenderController::OnBuildingSelected();
  if (Controller* partner = ControllerOf(m_pairedInstance)) partner->StartSelectedTintCurve();
}
void PairedTowerRenderController::OnBuildingUnselected() {
  DefenseTowerRenderController::OnBuildingUnselected();
  if (Controller* partner = ControllerOf(m_pairedInstance)) partner->StopSelectedTintCurve();
}

Ref<BuildingDataRenderController> MakeRenderController(SceneObject& a_displayParent, BuildingInstance& a_building,
                                                       TintCurveBehaviour* a_tint) {
  // The order of the tests matters: dynamic_cast also matches derived types, so
  // BuildingDataDefenseTower comes after the more specific towers. Null data fails every test and
  // ends at the plain controller.
  BuildingData* data = a_building.Data.Get();
  if (const auto* artillery = dynamic_cast<BuildingDataArtilleryDefenseTower*>(data)) {
    return New<ArtilleryTowerRenderController>(*artillery, a_displayParent, a_building, a_tint);
  }
  if (auto* satellite = dynamic_cast<BuildingDataSatelliteTower*>(data)) {
    return New<SatelliteTowerRenderController>(*satellite, a_displayParent, a_building, a_tint);
  }
  if (const auto* pair = dynamic_cast<BuildingDataPairedDefenseTower*>(data)) {
    return New<PairedTowerRenderController>(*pair, a_displayParent, a_building, a_tint);
  }
  if (const auto* tower = dynamic_cast<BuildingDataDefenseTower*>(data)) {
    return New<DefenseTowerRenderController>(a_displayParent, a_building, tower->DataTemplate(), a_tint);
  }
  if (const auto* support = dynamic_cast<BuildingDataTowerSupport*>(data)) {
    // A support has no controller type of its own; the type of its main tower decides. If no tower
    // is found, mainData is null, the three casts below fail and the support gets the plain
    // controller.
    const Ref<BuildingInstance> main = support->FindTower();
    BuildingData* mainData = main ? main->Data.Get() : nullptr;
    if (const auto* artillery = dynamic_cast<BuildingDataArtilleryDefenseTower*>(mainData)) {
      return New<ArtilleryNodeRenderController>(*support, main, artillery->DataTemplate(),
                                                artillery->LinkedBuildingIDs(), a_displayParent, a_building, a_tint);
    }
    if (const auto* satellite = dynamic_cast<BuildingDataSatelliteTower*>(mainData)) {
      return New<SatelliteNodeRenderController>(*support, main, satellite->DataTemplate(),
                                                satellite->LinkedBuildingIDs(), a_displayParent, a_building, a_tint);
    }
    if (const auto* tower = dynamic_cast<BuildingDataDefenseTower*>(mainData)) {
      return New<SupportTowerRenderController>(*support, *tower, a_displayParent, a_building, a_tint);
    }
  }
  return New<BuildingDataRenderController>(a_displayParent, a_building, a_tint);
}

}  // namespace qorv
