// Everything about one unit or one tower: portrait, level, values, power, minions, crystals, and its level-up. What is
// not owned yet is shown by its template. QorvUICentralizer keeps one for town and arsenal; rewards and the shop open
// their own.
#pragma once

#include <functional>

#include "foundation/events/Event.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class BuildingRenderBehavior;
class BuildingTemplate;
class CitizenData;
class DefenseTowerUnitData;
class TowerDataTemplate;
class UnitTemplate;

class UnitDetailsUI : public QorvBaseUI {
  QORV_TYPE(UnitDetailsUI, QorvBaseUI)
 public:
  static Event<bool> OnShowUpgrade;  // the animation of a level-up starts; false: it is over

  std::function<void()> del_windowClosed;  // called once
  bool SkipUIRendererCleanup = false;      // the portrait belongs to the screen below

  void DisplayCitizen(CitizenData* a_citData, bool a_showExhaustion);
  void DisplayCitizen(UnitTemplate* a_CitTemplate, bool a_showExhaustion);
  void DisplayTower(DefenseTowerUnitData* a_tower);
  void DisplayTower(TowerDataTemplate* a_towerTemplate);
  void DisplayBuilding(BuildingRenderBehavior* a_building);
  UnitTemplate* DisplayedUnit() const;        // may be none
  TowerDataTemplate* DisplayedTower() const;  // may be none
  void TurnOnClickBlocker(bool a_on);
  bool ButtonsClicksEnabled() const;
  void Hide();
  void DestroyPopup();
  void ShowUpgrade(UnitTemplate* a_unit, int32_t a_level, bool a_show);
  void ShowUpgrade(TowerDataTemplate* a_tower, int32_t a_level, bool a_show);

  // Said by its panels.
  void ClickedOnCleanse();
  void OnArtifactArsenalButtonClicked();
  void OnDisabledArtifactArsenalButtonClicked(SceneObject* a_parent);

  void BackButtonClicked() override;

  // Called by name.
  void ClickedCloseButton();
  void OnUnitTabClicked();
  void OnTabAClicked();
  void OnTabBClicked();
  void OnMinionTab1Clicked();
  void OnMinionTab2Clicked();
  void ClickedShowUpgradeInfoButton();
  void ClickedHideUpgradInfoButton();
  void OnArtifactsNotActivated();
  void OnXpClicked();
  void OnLevelClicked();
  void OnTokenBarClicked();
  void OnGooCostClicked();
  void OnFactionIconClicked();
  void OnUpgradeClicked();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 protected:
  void FinishClose() override;

  Ref<CitizenData> m_citizenData;
  Ref<UnitTemplate> m_citizenTemplate;
  Ref<DefenseTowerUnitData> m_displayingTower;
  Ref<TowerDataTemplate> m_towerTemplate;
  Ref<BuildingTemplate> m_buildingTemplate;
};

}  // namespace qorv
