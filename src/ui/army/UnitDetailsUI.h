// Everything about one unit or one tower: portrait, level, values, power, minions, crystals, and its level-up. What is
// not owned yet is shown by its template. InspectionScreens keeps one for town and arsenal; rewards and the shop open
// their own.
//
//   Screens::Inspection()->InspectCitizen(citizen, true);
//
// The bodies stand in UnitDetailsUI.cpp (opening, what it shows, tabs), UnitDetailsStats.cpp (whose values),
// UnitDetailsGear.cpp (crystals, exhaustion) and UnitDetailsLevelUp.cpp.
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
class CrystalModificationContainerView;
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
  // One of the tabs: what stands there while it is picked, and while another one is.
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
  static Event<bool> OnShowUpgrade;  // the animation of a level-up starts; false: it is over

  UnitDetailsUI();
  ~UnitDetailsUI() override;

  std::function<void()> del_windowClosed;  // called once
  bool SkipUIRendererCleanup = false;      // the portrait belongs to the screen below

  // --- What it shows ---
  void DisplayCitizen(CitizenData* a_citData, bool a_showExhaustion);
  void DisplayCitizen(UnitTemplate* a_CitTemplate, bool a_showExhaustion);
  void DisplayTower(DefenseTowerUnitData* a_tower);
  void DisplayTower(TowerDataTemplate* a_towerTemplate);
  // As the player has it, if he does.
  void DisplayAsOwned(UnitTemplate& a_unit);
  void DisplayAsOwned(TowerDataTemplate& a_tower);
  void DisplayBuilding(BuildingRenderBehavior* a_building);
  UnitTemplate* DisplayedUnit() const;        // may be none
  TowerDataTemplate* DisplayedTower() const;  // may be none
  void TurnOnClickBlocker(bool a_on);
  bool ButtonsClicksEnabled() const;
  void Hide();
  void DestroyPopup();
  void ShowUpgrade(UnitTemplate* a_unit, int32_t a_level, bool a_show);
  void ShowUpgrade(TowerDataTemplate* a_tower, int32_t a_level, bool a_show);

  // --- Said by its panels ---
  void ClickedOnCleanse();
  void OnArtifactArsenalButtonClicked();
  void OnDisabledArtifactArsenalButtonClicked(SceneObject* a_parent);

  void BackButtonClicked() override;

  // Fills the token bar; for the caller to start on the screen.
  Routine UpdateUpgradeStatus(int32_t a_currentTokens, int32_t a_tokensNeededForNextLevel, float a_duration,
                              bool a_updateButton, float a_delay);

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

  // Set in the tree.
  Ref<LocalizedText> m_tokensProgressBarText;
  Ref<Picture> m_tokensProgressBarFill;

 private:
  using StatSource = Enums::StatBlockSource;

  // --- Filling ---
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

  // --- Whose values ---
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
  void SelectTab(const Tab& a_tab, const std::vector<const Tab*>& a_demoted, StatSource a_source);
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
  int32_t CleanseCost() const;
  void OnCleanseConfirmed();

  // --- Other screens above it ---
  void OnStoreOpened();
  void OnStoreClosed();
  void OnOfferTeaserClosed();

  // --- The level-up ---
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

  // Set in the tree: portrait.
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
  // Panels that are made when they are needed.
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
  Ref<LocalizationText> m_minionsTabTitleLT;
  Ref<Sprite> m_goonTabSprite;
  Ref<Sprite> m_towerTabSprite;
  Ref<Sprite> m_powerTabSprite;
  Ref<Sprite> m_minionTabSprite;
  // The level-up.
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
  Ref<SceneObject> m_radiationCleansedFX;  // switches itself off
  Ref<LocalizationText> m_cleanseText;
  // Others.
  Ref<Button> m_closeButton;
  Ref<SceneObject> m_clickBlockerObject;
  Ref<Sprite> m_xpSprite;
  Ref<OverlayResourceBars> m_overlayResourceBars;

  Ref<CitizenData> m_citizenData;  // none: it is not owned
  Ref<UnitTemplate> m_citizenTemplate;
  Ref<DefenseTowerUnitData> m_displayingTower;  // none: it is not owned
  Ref<TowerDataTemplate> m_towerTemplate;
  bool m_allowTownXPUpdate = true;
  bool needsUnitUpdate = false;
  bool m_processingUpgrade = false;
  bool xpNeedsInitialSet = true;  // the token bar jumps to its place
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
