// The details of a unit or tower: portrait, level, values, power, minions, crystals, and the level-up. It also displays
// units and towers that are not owned. InspectionScreens keeps one instance for the town and the arsenal; rewards and
// the shop create their own.
//
//   Screens::Inspection()->InspectCitizen(citizen, true);
//
// Implemented in UnitDetailsUI.cpp (opening, content, tabs), UnitDetailsStats.cpp (values), UnitDetailsGear.cpp
// (crystals, exhaustion) and UnitDetailsLevelUp.cpp.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class ArmyToken;
class BuildingRenderBehavior;
class Button;
class CitizenData;
class ColorPulseAnimationHelper;
class CrystalInspectionUI;
class CrystalInstance;
class CrystalModificationContainer;
class DamageBoostData;
class DefenseTowerUnitData;
class EquippedCrystalDetailsEntry;
class EquippedCrystalsPanel;
class ImageSwapper;
class InspectionCleansePanelUI;
class InspectionUIArtifactPanel;
class InspectionUpgradeUI;
class LocalizationText;
class LocalizedText;
class LogSubSystem;
class OverlayResourceBars;
class Picture;
class ScreenRect;
class SpecificSoundGroup;
class Sprite;
class TokenView;
class TowerDataTemplate;
class UnitDetailsStatEntryList;
class UnitTemplate;
class Visual;
class XPViewUI;
struct LevelPayment;

class UnitDetailsUI : public QorvBaseUI {
  QORV_TYPE(UnitDetailsUI, QorvBaseUI)
 public:
  // The objects of a tab while it is selected (active) and while another one is (inactive).
  struct Tab {
    QORV_STRUCT(Tab)
    Ref<SceneObject> Active;
    Ref<SceneObject> Inactive;
    Ref<Visual> ActiveTitle;
    Ref<Visual> InactiveTitle;
    Ref<Picture> ActiveIcon;
    Ref<Picture> InactiveIcon;
  };

  static LogSubSystem& SubSys;
  static Event<bool> OnShowUpgrade;  // true when a level-up's animation starts; false when it or the screen is closed

  UnitDetailsUI();
  ~UnitDetailsUI() override;

  std::function<void()> del_windowClosed;  // called once, when the window is disabled or closed
  bool SkipUIRendererCleanup = false;      // true if the screen below uses the portrait camera, too

  // --- Content ---
  void DisplayCitizen(CitizenData* a_citData, bool a_showExhaustion);
  void DisplayCitizen(UnitTemplate* a_CitTemplate, bool a_showExhaustion);
  void DisplayTower(DefenseTowerUnitData* a_tower);
  void DisplayTower(TowerDataTemplate* a_towerTemplate);
  // Shows the player's own unit or tower if there is one, otherwise only the template.
  void DisplayAsOwned(UnitTemplate& a_unit);
  void DisplayAsOwned(TowerDataTemplate& a_tower);
  void DisplayBuilding(BuildingRenderBehavior* a_building);
  UnitTemplate* DisplayedUnit() const;        // may be null
  TowerDataTemplate* DisplayedTower() const;  // may be null
  void TurnOnClickBlocker(bool a_on);
  bool ButtonsClicksEnabled() const;
  void Hide();
  void DestroyPopup();
  void ShowUpgrade(UnitTemplate* a_unit, int32_t a_level, bool a_show);
  void ShowUpgrade(TowerDataTemplate* a_tower, int32_t a_level, bool a_show);

  // --- Called by its panels ---
  void ClickedOnCleanse();
  void OnArtifactArsenalButtonClicked();
  void OnDisabledArtifactArsenalButtonClicked(SceneObject* a_parent);

  void BackButtonClicked() override;

  // Animates the token bar. The caller must start the routine.
  Routine UpdateUpgradeStatus(int32_t a_currentTokens, int32_t a_tokensNeededForNextLevel, float a_duration,
                              bool a_updateButton, float a_delay);

  // Called by name from .tree and .graph files.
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
  void ClickedLevelupAccept();
  void ClickedDisabledLevelUpButton();
  void Animator_OnExitBegin();
  void Animator_SetCloseButtonInteractive(bool a_interactive);
  void Animator_ShowOnlyUpgradeableStats();
  void Animator_UpdateStatValues();
  void Animator_ShowAllStats();
  void Animator_UpdateTownXP();
  void Animator_TapToFinish();
  void Animator_UpdateDisplay();
  void Animator_LevelUpComplete();
  void ResetTownXPLocation();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 protected:
  using RTYPE = Enums::RTYPE;

  void FinishClose() override;
  ArmyToken Displayed() const;

  // Set by the .tree file.
  Ref<LocalizedText> m_tokensProgressBarText;
  Ref<Picture> m_tokensProgressBarFill;

 private:
  using StatSource = Enums::StatBlockSource;

  // --- Display ---
  void PreparePanel();
  void ResetPanel();
  void SetRarity(Enums::RARITY a_rarity);
  void ShowUnit(CitizenData* a_citizen, UnitTemplate* a_unit, bool a_showExhaustion);
  void ShowTower(DefenseTowerUnitData* a_tower, TowerDataTemplate* a_template);
  void ShowPortrait(int32_t a_icon);
  Routine PortraitCR();
  void ShowPortraits(bool a_show);
  void UpdateUnitAttributes(bool a_showExhaustion);
  void UpdateTowerDisplay();
  void UpdateDisplayed();
  void ShowKind();
  void ShowLevel();
  void ShowAsNotFound();

  // --- Values ---
  void BuildStats();
  void BuildUnitStats();
  void BuildUnitPower(int32_t a_level);
  void BuildTowerStats();
  void ShowFaction(Enums::FACTION a_faction);
  void CreateMinionView(const UnitTemplate& a_unit, int32_t a_level, CrystalModificationContainer* a_crystals,
                        bool a_isSecondary);
  void ShowMinion(int32_t a_icon, const Ref<LocalizationText>& a_name, const Ref<LocalizationText>& a_description,
                  int32_t a_level);
  void ShowMinion(const UnitTemplate* a_unit, int32_t a_level);

  // --- Tabs ---
  void BuildTabs();
  void SelectTab(const Tab& a_tab, StatSource a_source);
  void SetStatSource(StatSource a_source);
  void OnNextLevelStatsChanged(bool a_showing);

  // --- Crystals and exhaustion ---
  void PrepareCrystals(const UnitTemplate& a_unit);
  void LoadEquippedCrystals();
  void OnCrystalSlotClicked(EquippedCrystalDetailsEntry* a_slot);
  void OnCrystalUpgraded(CrystalInstance* a_crystal);
  void OnCrystalUnequipped(CrystalInstance* a_crystal);
  void OnSetEffectsUpdated();
  void CheckExhaustion(bool a_showExhaustion);
  void ShowCleansePanel(bool a_show);
  void OnCleanseConfirmed();

  // --- Shop and offers above this screen ---
  void OnStoreOpened();
  void OnStoreClosed();
  void OnOfferTeaserClosed();

  // --- Level-up ---
  void ShowTokenCount(int32_t a_held, int32_t a_needed);
  void UpdateUpgradeButton(int32_t a_held, int32_t a_needed);
  void RequestUpgrade(int32_t a_tokensLeft, int32_t a_cost, const char* a_accessPoint);
  void CancelUpgradeRequest();
  void CompleteUpgrade(const LevelPayment& a_payment);
  void CompleteUnitUpgrade(const LevelPayment& a_payment);
  void CompleteTowerUpgrade(const LevelPayment& a_payment);
  void ShowHealthGain();
  void StartTokenBar(float a_duration, bool a_updateButton, float a_delay);
  void ShowLevelUp();
  void OnUpgradeScreenComplete();
  Routine EndLevelUpCR();

  // Set by the .tree file: portrait.
  Ref<Visual> m_portraitImage3D;
  Ref<Picture> m_portraitImage2D;
  Ref<TokenView> m_tokenView;
  // Texts.
  Ref<Visual> m_NameTextField;
  Ref<Visual> m_UnitStatsTitleTextfield;
  Ref<ImageSwapper> m_UnitStatsTitleBGImageSwapper;
  Ref<LocalizedText> m_UnitArtifactsTitleTextfield;
  Ref<LocalizedText> m_LevelTextField;
  Ref<Visual> m_unitDescriptionText;
  Ref<LocalizedText> m_xpProvided;
  std::vector<Ref<Visual>> m_RarityTintItems;
  // Template ids of panels that are created on demand.
  int32_t m_inspectionUpgradeTID = 0;
  int32_t m_artifactPanelTID = 0;
  int32_t m_cleansePanelTID = 0;
  // Tabs.
  Tab m_unitTab;
  Tab m_tabA;
  Tab m_tabB;
  Tab m_minionTab1;
  Tab m_minionTab2;
  Ref<LocalizationText> m_goonTabTitleLT;
  Ref<LocalizationText> m_towerTabTitleLT;
  Ref<LocalizationText> m_powerTabTitleLT;
  Ref<LocalizationText> m_minionTabTitleLT;
  Ref<LocalizationText> m_minionsTabTitleLT;  // not used
  Ref<Sprite> m_goonTabSprite;
  Ref<Sprite> m_towerTabSprite;
  Ref<Sprite> m_powerTabSprite;
  Ref<Sprite> m_minionTabSprite;
  // Level-up.
  Ref<SceneObject> m_upgradePanel;
  Ref<SceneObject> m_maxLevelPanel;
  Ref<Button> m_xpIncreaseTooltip;
  Ref<LocalizationText> m_notFoundText;
  Ref<Button> m_upgradeBtn;
  Ref<Button> m_showUpgradeInfoBtn;
  Ref<Button> m_hideUpgradeInfoBtn;
  Ref<SceneObject> m_cannotUpgradeTooltipGO;
  Ref<SceneObject> m_currencyGO;
  Ref<LocalizedText> m_upgradeCostText;
  Ref<Picture> m_upgradeImage;
  Ref<XPViewUI> m_xpView;
  Ref<Visual> m_upgradeBtnText;
  Ref<LocalizationText> m_needMoreTokensTooltip;
  Ref<SceneObject> m_nextLevelPreviewToggle;
  Ref<LocalizationText> m_upgradePercentLT;
  // Values.
  Ref<ScreenRect> m_statPanelRect;
  Vector2 m_statPanelWithArtifactsPos;
  Vector2 m_statPanelWithoutArtifactsPos;
  Ref<SceneObject> m_statsGridLayoutGroup;
  std::vector<Ref<SpecificSoundGroup>> m_statIncreaseSounds;
  Ref<DamageBoostData> m_damageBoostDataTemplate;
  // Energy and faction.
  Ref<SceneObject> m_gooCostIcon;
  Ref<Button> m_DeloyCostButton;
  Ref<Visual> m_DeployCostText;
  Ref<Picture> m_FactionIcon;
  Ref<Picture> m_TitleBarFactionIcon;
  bool m_useLargeFactionIcon = true;
  // Power and minions.
  Ref<SceneObject> m_powerDetailsGO;
  Ref<Visual> m_powerDetailsTitle;
  Ref<Picture> m_powerDetailsIcon;
  Ref<Visual> m_powerDetailsDescription;
  Ref<SceneObject> m_minionDetailsGO;
  Ref<Picture> m_UnitIcon;
  Ref<Visual> m_NameText;
  Ref<Visual> m_LevelPlateText;
  Ref<Visual> m_descriptionText;
  Ref<Visual> m_levelUpgradeText;
  // Crystals.
  Ref<EquippedCrystalsPanel> m_equippedCrystals;
  Ref<EquippedCrystalDetailsEntry> m_equippedCrystalDetails;
  Ref<SceneObject> m_artifactsNotActiveGO;
  Ref<SceneObject> m_artifactPanelParent;
  Ref<LocalizationText> m_artifactButtonDisabledTooltipLT;
  Ref<ColorPulseAnimationHelper> m_colorPulseAnimator;
  // Exhaustion.
  Ref<SceneObject> m_cleansePanelParent;
  Ref<SceneObject> m_radiationCleansedFX;  // disables itself
  Ref<LocalizationText> m_cleanseText;
  // Other.
  Ref<Button> m_closeButton;
  Ref<SceneObject> m_clickBlockerObject;
  Ref<Sprite> m_xpSprite;
  Ref<OverlayResourceBars> m_overlayResourceBars;

  Ref<CitizenData> m_citizenData;  // null if not owned
  Ref<UnitTemplate> m_citizenTemplate;
  Ref<DefenseTowerUnitData> m_displayingTower;  // null if not owned
  Ref<TowerDataTemplate> m_towerTemplate;
  bool m_allowTownXPUpdate = true;
  bool needsUnitUpdate = false;
  bool m_processingUpgrade = false;
  bool xpNeedsInitialSet = true;  // the token bar jumps to its first value
  Ref<UnitTemplate> m_summonedCreature;
  Ref<UnitTemplate> m_summonedCreature_Secondary;
  Ref<CrystalModificationContainer> m_modContainer;
  int32_t m_summonedCreatureLevel = -1;
  int32_t m_summonedCreatureLevel_Secondary = -1;
  Ref<TowerDataTemplate> m_summonedTower;
  float m_radiationCheckTimer = 0;
  std::unique_ptr<UnitDetailsStatEntryList> m_statsList;
  bool m_onlyShowingUpgradeable = false;
  bool m_hasPower = false;
  int32_t m_numMinions = 0;
  StatSource m_currStatSource = StatSource::Unit;
  Ref<CrystalInspectionUI> m_crystalActionsUI;
  int32_t m_xpEarned = 0;
  Ref<InspectionCleansePanelUI> m_cleansePanelUI;
  Ref<InspectionUpgradeUI> m_inspectionUpgradeUI;
  Enums::RARITY m_currentRarity = Enums::RARITY::STARTER;
  Ref<InspectionUIArtifactPanel> m_artifactPanel;
  bool m_upgradeButtonInteractive = true;
  int32_t m_xpProvidedValue = 0;
  bool m_showExhaustion = false;
};

}  // namespace qorv
