// In the town: the panels over buildings, the editor of the town, and new buildings from it. Each panel exists once.
// Screens::Buildings() finds it.
#pragma once

#include <cstdint>
#include <optional>

#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class BuildingData;
class BuildingMoveUI;
class BuildingRenderBehavior;
class BuildingSelectedUI;
class BuildingTemplate;
class Component;
class Routine;
class SceneObject;
class TownEditHUDUI;

class BuildingPanels {
 public:
  explicit BuildingPanels(Component* a_flow) : m_flow(*a_flow) {}

  TownEditHUDUI* TownEditHUD() const;        // may be none
  BuildingMoveUI* MoveConfirmPanel() const;  // may be none
  BuildingMoveUI* GetBuildingMoveConfirmPanel() const { return MoveConfirmPanel(); }
  bool TurnOffSelectedPanel = false;  // no panel over a selected building

  void ShowBuildingMovePanel(const Vector3& a_worldLoc, BuildingRenderBehavior* a_building, bool a_acceptEnabled);
  void MoveBuildingMovePanel(const Vector3& a_worldLoc, BuildingRenderBehavior* a_building);
  void HideBuildingMovePanel(BuildingRenderBehavior* a_building);
  void OpenBuildingMovePanel(bool a_slotUnlock) { OpenBuildingMovePanel(a_slotUnlock, false, false, false); }
  void OpenBuildingMovePanel(bool a_slotUnlock, bool a_towerPoints, bool a_constructionPoints, bool a_fromTestDefenses);
  static void ShowObjectives();  // the stars over the town's main buildings, which a fight there takes away
  void PrepareBuildingMovePanel();
  void RefreshMoveModeCardsForBuildingData(BuildingData* a_data);
  void ResetTown();
  void OpenTowerSwapping(int32_t a_buildingTemplateID);
  void CloseShopMenu();
  void CancelBuildingMove();          // and nothing is selected any more
  void MoveModeServerSyncShutdown();  // before the player is loaded again

  void ShowBuildingSelectedPanel();
  void HideBuildingSelectedPanel();
  void ShowBuildingOverheadName(BuildingRenderBehavior* a_building, SceneObject* a_iconNode);
  void HideBuildingOverheadName(bool a_showStar);
  void CloseView();

  SceneObject* CloseAndCreateBuilding(BuildingTemplate* a_template, int32_t a_appearanceID,
                                      std::optional<Vector3> a_position);
  SceneObject* CloseAndCreateWall(BuildingTemplate* a_template, std::optional<Vector3> a_position);
  void CloseAndCreateTower(BuildingTemplate* a_template, int32_t a_appearanceID, std::optional<Vector3> a_position);

 private:
  Routine WaitForCameraUpdate(Vector3 a_worldLoc, Ref<BuildingRenderBehavior> a_building);
  Routine WaitForHUDIndicatorsInitialized();
  Routine WaitForPlayerToReturnToTown();

  Component& m_flow;
  Ref<BuildingSelectedUI> m_buildingSelectedViewInstance;
  Ref<BuildingMoveUI> m_buildingMoveViewInstance;
  Ref<TownEditHUDUI> m_townEditHUDInstance;
  Ref<BuildingRenderBehavior> m_bldgWithNameplate;
};

}  // namespace qorv
