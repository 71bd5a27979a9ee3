// The town editor, shown above the town: cards for everything that can be placed, bars for the points used by the
// layout, and buttons. Each move changes the town immediately. Reset restores the layout from before the edit. TownEdit
// sends the layout to the server. There is one instance at most:
//
//   Screens::Buildings()->OpenBuildingMovePanel(false);
//   TownEditHUDUI* editor = Screens::Buildings()->TownEditHUD();   // may be null
//
// Implemented in TownEditHUDUI.cpp (opening, closing and resetting), TownEditBars.cpp (tabs, points and level-ups),
// TownEditCards.cpp (cards) and TownLayouts.cpp (layouts, biomes and themes).
#pragma once

#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

class Animator;
class AreaDrawerPulseData;
class ArsenalUI;
class BuildingData;
class BuildingMoveUI;
class Button;
class DefenseTowerUnitData;
class Label;
class LocalizationText;
class LocalizedText;
class LogSubSystem;
class MoveModeUpdatesView;
class Picture;
class QorvPlatformMessageBox;
class ScreenRect;
class Sprite;
class TownEditDraggableEntry;
class TownEditEntry;
class TownSelectorView;

class TownEditHUDUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(TownEditHUDUI, Component)
 public:
  enum class ActiveTab : int32_t { TOWERS, BUILDINGS };
  enum class CardTypes : int32_t {
    BUILDING,
    ROAD,
    SHIELD,
    TOILETPAPER,
    FOOD,
    SALVAGE,
    GOO,
    WALL,
    TOWER,
    NEWDEFENSETOWER,
    NONE
  };
  static constexpr float m_footerPanelHeight = 210;  // height of the cards in units of this screen
  static const std::vector<IntVector2> s_searchStartPositions;
  static LogSubSystem& SubSys;
  static Event<> OnExitMoveMode;

  TownEditHUDUI();
  ~TownEditHUDUI() override;

  // True if the player has not opened the editor since the last level-up, or has not completed its tutorial.
  static bool HasActions();

  // --- Editing ---
  void Init();
  bool PlacementsAreComplete() const;
  // Places the selected building. If it does not fit, calls a_otherwise on the BuildingMoveUI and returns false. A main
  // building returns to its old place instead.
  static bool PlaceSelectedBuilding(void (BuildingMoveUI::*a_otherwise)());
  void OnCancelButtonClicked();  // closes the editor; if the selected building does not fit, shows a message instead
  void CloseUI(bool /*a_force*/) override { OnCancelButtonClicked(); }
  void ClosePanel();
  // Sends an action that the server refuses if the player has used another device since. Otherwise, he would notice
  // this only after he has finished editing, and lose his changes. Also called when the connection is back.
  static void CheckForOtherDevice();
  void OnResetButtonClicked();
  void OnResetConfirmed();
  void OnRemoveAllButtonClicked();
  void OnRemoveAllConfirmed();
  void OnTestDefensesClicked();
  void OnToggleRangesClicked();
  // Moves the camera if the buttons or the name plate of the selected building are covered by this screen, or if its
  // buttons are outside the display.
  void UncoverSelectedBuilding();
  void RemoveMoveModeScoutingEffects();
  void OpenTowerManagementView();
  void OnTowerManagementClosed(ArsenalUI* a_arsenalUI);
  void GridUpdated() { m_changesMade = true; }
  IntVector2 GetStartPoint();

  // --- Tabs and points ---
  ActiveTab CurrentTab() const { return m_activeTab; }
  void SetCurrentTab(ActiveTab a_tab) { m_activeTab = a_tab; }
  void SetTowerTabActive(bool a_active);
  void SetPickupAllBtnText(bool a_towerTabActive);
  void UpdateFillBars(bool a_animateChange);
  void UpdateConstructBar(int32_t a_max, int32_t a_current, bool a_animate);
  void UpdateEnergyBar(int32_t a_max, int32_t a_current, bool a_animate);
  bool AlertPlayerIfActiveSlotsFull();
  bool AlertPlayerIfNotEnoughTowerPoints(int32_t a_pointsNeeded);
  bool AlertPlayerIfNotEnoughBuildingSpace(int32_t a_energyNeeded);

  // --- Level-up: shows the old values until they are animated ---
  bool ReserveSlotForUnlockAnimation() const { return m_reserveSlotForUnlockAnimation; }
  void SetReserveSlotForUnlockAnimation(bool a_reserve);
  bool ReserveTowerPointForLevelUp() const { return m_reserveTowerPointForLevelUp; }
  void SetReserveTowerPointForLevelUp(bool a_reserve);
  bool ReserveConstructionPointsForLevelUp() const { return m_reserveConstructionPointsForLevelUp; }
  void SetReserveConstructionPointsForLevelUp(bool a_reserve);
  void TriggerSlotUnlock();
  void PulseBuildingTab();
  void TriggerTowerPointsUpdate();
  void TriggerConstructionPointsUpdate();
  // Called by the level-up animation. The static functions use the open editor.
  static void Animator_TriggerNewTowerSlotUnlocked();
  static void Animator_TriggerBuildingTabPulse();
  static void Animator_TriggerTowerPointsUpdate();
  static void Animator_TriggerConstructionPointsUpdate();
  void Animator_TriggerBuildingHealth();
  void Animator_TriggerTowerZonePulse();
  // Called by the animations of the point bars.
  void Animator_UpdateTowerPoints() { SetReserveTowerPointForLevelUp(false); }
  void Animator_UpdateConstructionPoints() { SetReserveConstructionPointsForLevelUp(false); }
  Ref<TownEditEntry> m_cardToUnlock;

  // --- TownLevelUpDetailsUI and tutorials ---
  SceneObject* PlaceBeneath() const { return m_placeBeneath.Get(); }
  void SetPlaceBeneath(SceneObject* a_screen);
  void SetTutorialPulse_TowerBar(bool a_show);
  void SetTutorialPulse_TowerCardPips(bool a_show);
  void SetTutorialPulse_ConstructionBar(bool a_show);
  void SetCloseButtonInteractable(bool a_value);
  void SetCloseButtonActive(bool a_active);
  void TriggerCloseButtonReveal();

  // --- Cards ---
  const std::vector<Ref<TownEditEntry>>& Cards() const { return m_CardList; }
  void CreateBuildingCardList();
  TownEditEntry* MakeNewCard(SceneObject* a_parent);  // null if the template cannot be instantiated
  void ClearCardList();
  void RefreshAllCards();
  void RefreshCard(TownEditEntry* a_card);
  void RefreshCardForBuildingData(BuildingData* a_data);
  TownEditDraggableEntry* CreateCardClone(TownEditEntry* a_card);
  void CardSelected(TownEditEntry* a_script, bool a_canRepeat);
  void TowerSelected(int32_t a_oldTemplateID, int32_t a_newTemplateID);
  void OnTowerUpdated(DefenseTowerUnitData* a_towerData);
  TownEditEntry* GetTowerInSlot(int32_t a_slot) const;
  void OpenTowerSwapping(int32_t /*a_buildingTemplateID*/) {}

  // --- Layouts, biomes and themes: selecting one does not change the town ---
  void UpdateActivatedTownUI();
  void OnLoadTownButtonClicked(int32_t a_index);
  void OnActivateClicked();
  void OnActivateConfirmed();
  void OnCopyClicked();
  void OnCopyFromChoiceSelected();
  void OnCopyToChoiceSelected();
  void OnCopySelectionMade(int32_t a_selection);
  void OnSaveClicked() {}
  void OnBiomesButtonClicked();
  void OnThemesButtonClicked();
  void OnBiomeSelected(int32_t /*a_index*/) {}
  void OnThemeSelected(int32_t /*a_index*/) {}

  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnPaused(bool a_paused) override;

 private:
  void ShowNews();
  void ShowTown();
  void StopCitizens();
  void RestartCitizens();
  void End();
  void Leave();
  void ShowPlacementReminder();
  void StayBelowScreens();
  void AddTowerCard(int32_t a_slot);
  static Ref<LocalizationText> ScreenText(const char* a_key);
  void ShowWarning(const Ref<LocalizationText>& a_text, const Ref<Animator>& a_bar);
  Routine TestDefensesCR();
  Routine PlaceBeneathCR();
  Routine UncoverBuildingCR();
  void ShowLayoutDialog(void (TownEditHUDUI::*a_onYes)());
  void SetListOpen(const Ref<SceneObject>& a_list, const Ref<ScreenRect>& a_button, bool a_open);

  // Set by the .tree file.
  Ref<MoveModeUpdatesView> m_levelUpdateView;
  Ref<SceneObject> m_towersTabActive;
  Ref<SceneObject> m_towersTabInactive;
  Ref<SceneObject> m_buildingsTabActive;
  Ref<SceneObject> m_buildingsTabInactive;
  Ref<LocalizedText> m_footerTitleText;
  Ref<SceneObject> m_towerCardsAttachPoint;
  Ref<SceneObject> m_buildingCardsAttachPoint;
  Ref<Animator> m_towerCountAnimator;
  Ref<Label> m_towerCountText;
  Ref<Picture> m_towerCountFillBar;
  Ref<Picture> m_towerCountBarGlow;
  Ref<Animator> m_ConstructionBarAnimator;
  Ref<Label> m_ConstructRemaining;
  Ref<Picture> m_ConstructFillBar;
  Ref<Picture> m_ConstructFillBarGlow;
  Ref<SceneObject> m_closeButton;
  Ref<SceneObject> m_showRangesCheckMark;
  Ref<LocalizedText> m_pickUpAllText;
  Ref<AreaDrawerPulseData> m_towerZonePulseData;
  Ref<Sprite> m_iconWall;
  int32_t m_cardTID = 0;
  int32_t m_dragCardTID = 0;
  Ref<Sprite> m_nonActivatedTownBG;
  Ref<Sprite> m_activatedTownBG;
  Ref<Picture> m_town0BGImage;
  Ref<Picture> m_town1BGImage;
  Ref<Picture> m_town2BGImage;
  Ref<Button> m_activateButton;
  int32_t m_townSelectorTID = 0;
  Ref<ScreenRect> m_leftButtonsRect;
  Ref<ScreenRect> m_biomesButtonRect;
  Ref<SceneObject> m_biomesListGO;
  Ref<ScreenRect> m_themesButtonRect;
  Ref<SceneObject> m_themesListGO;

  std::vector<Ref<TownEditEntry>> m_CardList;
  ActiveTab m_activeTab = ActiveTab::TOWERS;
  bool m_showingRanges = false;
  bool m_changesMade = false;
  bool m_activeTowerSlotsFull = false;
  bool m_reserveSlotForUnlockAnimation = false;
  bool m_reserveTowerPointForLevelUp = false;
  bool m_reserveConstructionPointsForLevelUp = false;
  Ref<TownEditEntry> m_lastOpenSlot;
  Ref<SceneObject> m_placeBeneath;
  bool m_disableCloseButtonOnEnable = false;
  int32_t m_randomStartLocationIndex = -1;
  int32_t m_currentViewedTownIndex = -1;
  int32_t m_currentActivatedTownIndex = -1;
  Ref<TownSelectorView> m_townSelector;
  Ref<QorvPlatformMessageBox> m_msgBox;
  int32_t m_fromIndex = -1;
};

QORV_ENUM(TownEditHUDUI::ActiveTab)
QORV_ENUM(TownEditHUDUI::CardTypes)

}  // namespace qorv
