// A unit in the army bar (BattleSquadPanel): portrait, level, cost, and the button of its power. It is grey while the
// player does not have enough energy. The bar creates DraggableBattleSquadEntry, which can also be dragged onto the
// battlefield.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "simulation/combat/CombatManager.h"

namespace qorv {

class Animator;
class Button;
class CitizenData;
class CombatHUDAbilityButton;
class Label;
class Material;
class Picture;
class UnitTemplate;
class UnitTypeDetails;

class BattleSquadEntry : public Component {
  QORV_TYPE(BattleSquadEntry, Component)
 public:
  Event<BattleSquadEntry*> del_SatBtnClicked;

  BattleSquadEntry();
  ~BattleSquadEntry() override;

  void LoadCitizenData(CitizenData* a_citizen, const std::vector<int32_t>& a_towers, int32_t a_slotNumber);
  void LoadReplayCitizenTemplate(UnitTemplate* a_template, int32_t a_level, int32_t a_slotNumber);
  const Ref<CitizenData>& GetCitizenData() const { return m_citizenData; }              // null in replays
  const Ref<UnitTemplate>& ReplayUnitTemplate() const { return m_replayUnitTemplate; }  // null except in replays
  const Ref<CombatHUDAbilityButton>& AbilityBtnScript() const { return m_abilityBntScript; }
  const Ref<Picture>& BackgroundImage() const { return m_backgroundImage; }

  int32_t Index() const { return m_myIndex; }
  void SetIndex(int32_t a_index) { m_myIndex = a_index; }
  bool Selected() const;
  void SetSelected(bool a_selected);
  void SetRaised(bool a_raised);

  bool IsGrayscale() const { return m_isGreyscale; }
  void SetGrayscale(bool a_value, bool a_force);
  void PlayerEnergyUpdate(int32_t a_energy, bool a_startingCombat);
  void SetAvailableGooLevel(float a_energy);
  void SetRadiated(bool a_radiated);
  void ShowCitizenAbility();
  void ShowCitizenAbility(int32_t a_powerTID);
  void CheckInteractiveState();
  void UpdateEfficiencyBar();
  void SetInfoButtonActive(bool a_active);
  void HideQuickDetails();
  void HideLevelAndEffciency();
  void HideLevel();
  void PlayReveal();

  virtual void Cleanup() {}
  virtual void HandleCombatEnding() {}

  // Called by name from .tree and .graph files.
  void ClickOnArmyElement();
  void ShowClickAllBlocker();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  void DestroyAbilityButton();

  Ref<Picture> m_portraitIcon;
  Ref<Picture> m_greyPortraitIcon;
  Ref<Picture> m_levelPanel;
  Ref<Label> m_levelText;
  Ref<Label> m_deployCostText;
  Ref<Picture> m_deployEnergyIcon;
  Ref<SceneObject> m_highlight_Ready;
  Ref<SceneObject> m_highlight_NotReady;
  Ref<SceneObject> m_powerAttachPoint;
  Ref<SceneObject> m_infoButtonObj;
  Ref<Picture> m_backgroundImage;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_lockObject;
  Ref<SceneObject> m_radiatedObject;
  Ref<SceneObject> m_cleanseRadiationFX;
  Ref<SceneObject> m_efficiencyGO;
  Ref<Picture> m_efficiencyFill;
  Ref<Label> m_citNameText;
  Ref<SceneObject> m_activePowerInfoBtn;
  Ref<UnitTypeDetails> m_unitTypeDetails;
  Ref<Material> m_defaultMaterial;
  Color m_foeColor;  // background colour in replays
  int32_t m_powerTID = 0;

  Ref<CitizenData> m_citizenData;
  Ref<UnitTemplate> m_replayUnitTemplate;
  int32_t m_energyCost = 0;
  bool m_isGreyscale = false;
  int32_t m_myIndex = -1;
  Ref<CombatHUDAbilityButton> m_abilityBntScript;
  Ref<Button> m_button;

 private:
  void OnStageChanged(CombatManager::Stage /*a_stage*/) { CheckInteractiveState(); }
  void ShowParts(bool a_show);
  void ShowUnit(const UnitTemplate& a_template, int32_t a_level);
  void ShowLock(int32_t a_slotNumber);
  void ShowFrame(bool a_show);
};

}  // namespace qorv
