// Part of QorvUICentralizer for the town: the panels above buildings, the town editor, and placing new buildings from
// the editor. There is one instance of each panel. Access it with Screens::Buildings().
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

  TownEditHUDUI* TownEditHUD() const;        // may be null
  BuildingMoveUI* MoveConfirmPanel() const;  // may be null
  BuildingMoveUI* GetBuildingMoveConfirmPanel() const { return MoveConfirmPanel(); }
  bool TurnOffSelectedPanel = false;  // if true, selecting a building shows no panel

  void ShowBuildingMovePanel(const Vector3& a_worldLoc, BuildingRenderBehavior* a_building, bool a_acceptEnabled);
  void MoveBuildingMovePanel(const Vector3& a_worldLoc, BuildingRenderBehavior* a_building);
  void HideBuildingMovePanel(BuildingRenderBehavior* a_building);
  void OpenBuildingMovePanel(bool a_slotUnlock) { OpenBuildingMovePanel(a_slotUnlock, false, false, false); }
  void OpenBuildingMovePanel(bool a_slotUnlock, bool a_towerPoints, bool a_constructionPoints, bool a_fromTestDefenses);
  static void ShowObjectives();  // shows the stars above the town's main buildings; a test fight removes them
  void PrepareBuildingMovePanel();
  void RefreshMoveModeCardsForBuildingData(BuildingData* a_data);
  void ResetTown();
  void OpenTowerSwapping(int32_t a_buildingTemplateID);
  void CloseShopMenu();
  void CancelBuildingMove();  // also deselects the building
  // Ends the edit of the town and closes the editor, before the player data is reloaded or the program quits. Pass
  // false if the server would apply the layout to another account, or to data that has changed since.
  void MoveModeServerSyncShutdown(bool a_savesLayout = true);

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
