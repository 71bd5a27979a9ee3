// Part of QorvUICentralizer: opens the details of a unit, tower or building, and other screens that open on a tap.
// Access it with Screens::Inspection().
#pragma once

#include <cstdint>

#include "foundation/events/Event.h"

namespace qorv {

class BuildingDataSwappable;
class BuildingRenderBehavior;
class CitizenData;
class DefenseTowerUnitData;
class TowerDataTemplate;
class UnitDetailsUI;
class UnitTemplate;

class InspectionScreens {
 public:
  Event<bool> del_onShowingNextLevelStatsChanged;  // receives the new value

  UnitDetailsUI* UnitDetails() const;  // may be null
  bool ShowingNextLevelStat() const { return m_showingNextLevelStat; }
  void SetShowingNextLevelStat(bool a_showing);

  UnitDetailsUI* CreateGenericInspectionPanel();
  UnitDetailsUI* ShowGenericInspectionPanel(CitizenData* a_citizen, bool a_showExhaustion);
  UnitDetailsUI* ShowGenericInspectionPanel(UnitTemplate* a_unit, bool a_showExhaustion);
  UnitDetailsUI* ShowGenericInspectionPanel(DefenseTowerUnitData* a_tower);
  UnitDetailsUI* ShowGenericInspectionPanel(TowerDataTemplate* a_tower);
  void ShowGenericInspectionPanel(BuildingRenderBehavior* a_building);
  template <class Unit>
  UnitDetailsUI* InspectCitizen(Unit* a_unit, bool a_showExhaustion) {
    return ShowGenericInspectionPanel(a_unit, a_showExhaustion);
  }
  template <class Tower>
  UnitDetailsUI* InspectTower(Tower* a_tower) {
    return ShowGenericInspectionPanel(a_tower);
  }
  void ClickedInspectorCloseButton(int32_t a_unused);
  void ClickedOnTakeMeThereButton(int32_t a_citizenTemplateID);
  void LoadCrystalLibrary(CitizenData* a_citizen);
  void OpenCrystalLibrary(CitizenData* a_citizen) { LoadCrystalLibrary(a_citizen); }
  void ShowInspectionPanelAsBuildings(BuildingRenderBehavior* a_building);
  void OpenEvents(int32_t a_eventID);

 private:
  Ref<UnitDetailsUI> m_unitDetailsUI;
  Ref<BuildingDataSwappable> m_inspectedBuilding;  // used by the arsenal
  bool m_showingNextLevelStat = false;
};

}  // namespace qorv
