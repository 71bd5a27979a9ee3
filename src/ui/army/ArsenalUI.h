// The full screen with all units and towers of the game. The player places them in the army or in the town's defence,
// cleanses exhausted units, and opens the crystal inventory. It is also opened while scouting, for the army of that
// fight, and from the town editor. There is at most one instance.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Enums.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class ArsenalSelectedUnitEntry;
class ArsenalTokenEntry;
class BlockWorldInteractionBehavior;
class BuildingAppearanceTemplate;
class BuildingDataSwappable;
class Button;
class CellLayout;
class CitizenData;
class CleanseRadiationPanelUI;
class CrystalInventoryUI;
class DefenseTowerUnitData;
class DMBoosterTemplate;
class FullScreenUI;
class ITemplateSlotContainer;
class LocalizationText;
class LocalizedText;
class ScrollView;
class SpecificSoundGroup;
class Sprite;
class TowerDataTemplate;
class UnitTemplate;

class ArsenalUI final : public QorvBaseUI {
  QORV_TYPE(ArsenalUI, QorvBaseUI)
 public:
  enum class ArsenalTab : int32_t { Units, Towers, Artifacts };
  // Entries of the library. In each, exactly one reference is set.
  struct CitizenArsenalData {
    Ref<qorv::CitizenData> CitizenData;
    Ref<qorv::UnitTemplate> UnitTemplate;  // if not owned
  };
  struct TowerData {
    Ref<TowerDataTemplate> TowerTemplate;  // if not owned
    Ref<DefenseTowerUnitData> TowerUnitData;
  };

  ArsenalUI();
  ~ArsenalUI() override;

  static ArsenalUI* Instance() { return s_instance; }  // may be null
  static Event<ArsenalUI*> OnClosed;
  static std::set<int32_t> sm_viewedLevelableUnits;
  static std::set<int32_t> sm_viewedLevelableTowers;
  Event<> OnUnitSwapped;  // raised after every attempt, successful or not
  Event<DefenseTowerUnitData*> OnTowerUpdated;
  Event<int32_t, int32_t> del_newTowerInSlot;  // ids of the removed tower (-1 if none) and of the new one

  // --- Opening ---
  static ArsenalUI* OpenArsenalUI(bool a_animateOpen);  // returns null if the arsenal is already open
  static ArsenalUI* OpenArsenalUI(bool a_isTowerSwapScreen, bool a_animateOpen);  // returns the open one, if any
  void InitArsenal(ArsenalTab a_startingTab, ITemplateSlotContainer* a_slotContainer, bool a_preventInspection,
                   bool a_isSwapScreen, bool a_showExhaustion, bool a_animateOpen);
  void InitCrystalArsenal(CitizenData* a_citizenData, bool a_animateOpen);
  void SwitchToCrystalMangement(CitizenData* a_citizen);

  // --- Library ---
  void RefreshLibrary(bool a_staggerSpawn);
  void OnNewUnitGained();
  void UpdateCitizen(CitizenData* a_citizen);
  void UpdateTower(DefenseTowerUnitData* a_tower);
  bool FactionIsSelected(Enums::FACTION a_faction) const;
  const std::vector<Ref<ArsenalTokenEntry>>& TokenEntries() const { return m_tokenEntries; }
  ArsenalTokenEntry* GetArsenalTokenEntry(UnitTemplate* a_unit) const;
  ArsenalTokenEntry* GetArsenalTokenEntry(DefenseTowerUnitData* a_tower) const;
  bool UnitLoadComplete() const { return m_unitLoadComplete; }
  void ScrollToEntry(int32_t a_index);

  // --- Slots ---
  const std::vector<Ref<ArsenalSelectedUnitEntry>>& ArsenalSlots() const { return m_unitManagementSlots; }
  ArsenalSelectedUnitEntry* GetUnitSlotByID(int32_t a_id) const;
  void CreateSlots();
  void ResetUnitSlots();
  void RefreshSlotsData();
  void UpdateCitizenSlot(CitizenData* a_citizen, int32_t a_ndx, bool a_locked);
  void UpdateTowerSlot(DefenseTowerUnitData* a_tower, int32_t ndx);
  void RefreshAvailableUnits();
  void CheckSlotCount();
  bool Swap(ArsenalTokenEntry* a_unit, ArsenalSelectedUnitEntry* a_slot);
  bool Swap(ArsenalSelectedUnitEntry* a_draggingSlot, ArsenalSelectedUnitEntry* a_targetSlot);
  void UnitItemSelected(ArsenalTokenEntry* a_entry);
  void UnitSlotSelected(ArsenalSelectedUnitEntry* a_slot);
  void SelectUnitByID(int32_t a_id);  // waits until the library has loaded
  void SelectUnitBySlot(int32_t a_slot);
  ArsenalTokenEntry* ScrollToUnit(int32_t a_id);

  // --- Exhaustion ---
  bool ShowExhaustion() const { return m_showExhaustion; }
  void UpdateRadiatedPanelVisibility(int32_t a_radiatedCount);
  void ShowCleanseAllPanel(bool a_show);
  static TimeSpan GetTimeTilCleanse();
  void CleanseUnit(ArsenalTokenEntry* a_entry);
  void CleanseUnit(int32_t a_unitTemplateID);
  void OnCleanseConfirmButtonClicked(Enums::RTYPE a_costType, int32_t a_amountPaid);
  void OnCleanseAllClicked();
  void OnCleanseAllConfirmed();
  void OnSingleUnitExhaustionCleared(int32_t a_unitTemplateID);
  void OnAllExhaustionCleared();

  // --- Conditions of ArsenalAlertUI ---
  static bool HasActions();
  static bool HasTroopActions();
  static bool HasTowerActions();
  static bool HasArtifactActions();
  static void RemoveViewedUnit(int32_t a_templateID);
  static void RemoveViewedTower(int32_t a_templateID);

  // --- For ArsenalTokenDragger, UnitDetailsUI and tutorials ---
  CrystalInventoryUI* CrystalInventory() const;
  const Ref<Button>& CloseButton() const { return m_baseCloseButton; }
  const Ref<FullScreenUI>& FullScreen() const { return m_fullScreenUIScript; }
  const Ref<Sprite>& UnitBacksideSprite() const { return m_unitBackSideSprite; }
  const Ref<Sprite>& TowerBacksideSprite() const { return m_towerBackSideSprite; }
  void SetClickBlockerActive(bool a_active);
  void DraggingUnit(bool a_dragging);
  void ShowHighlights(bool a_show);
  void ShowTitle(bool a_show);       // UnitDetailsUI hides the title because the two overlap
  bool RequiresRestedUnits() const;  // true if the army does not accept exhausted units
  void ShowShade(bool a_show);
  void ShowExhausted(bool a_show);

  // --- Offers after levelling up a tower ---
  void StartCheckingForDMOffers();
  void AllowedToShowDMOffer(bool a_allowed);
  void StopCheckingForDMOffers();
  void CreatePreDMOfferUI(std::function<void()> a_onClosed);

  void OnCloseButtonClicked(bool a_destroyImmediate);
  void BackButtonClicked() override;

  // Called by name from .tree and .graph files.
  void SwitchToTroopManagement();
  void SwitchToTowerManagement();
  void SwitchToCrystalMangement();
  void OnCloseButtonClicked();
  void ShowBaseLibrary(bool a_show);
  void OnUnitActionInspectClicked();
  void OnUnitActionClicked();
  void OnUnitActionEquipClicked();
  void OnUnitActionCleanseUnitClicked();
  void ShowUnitActionsPopup(bool a_show);
  void Animator_LoadEquippedUnits();
  void Animator_OnIntroFinished();

  void OnCreated() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  void FinishClose() override;

 private:
  void FitLibrary();
  void OnDisplayChanged() { Start(FitToDisplayCR()); }
  Routine FitToDisplayCR();
  void ShowLibraryAndSeats(bool a_show);
  void LoadSlots();
  void SetupTabs();
  void ShowNotifications(bool a_show);
  void RefreshView();
  void MarkAllAsViewed();
  void OnInspectionShowUpgrade(bool a_showing);
  void OnResourceBarClicked();
  bool HasDMOffer();
  Routine LoadArsenalCR();
  Routine CheckForDMOffersCR();

  Routine RefreshLibraryWithFilters(bool a_staggerSpawn);
  std::vector<CitizenArsenalData> FindUnits(int32_t& a_total) const;
  std::vector<TowerData> FindTowers(int32_t& a_total) const;
  bool Load(ArsenalTokenEntry& a_entry, const CitizenArsenalData& a_unit);
  bool Load(ArsenalTokenEntry& a_entry, const TowerData& a_tower);
  void ShowFound(const Ref<LocalizedText>& a_label, int32_t a_owned, int32_t a_total);
  ArsenalTokenEntry* GetArsenalTokenEntry();
  void ClearPoolData(bool a_releaseToPool);

  bool ChangeTower(int32_t a_slot, int32_t a_newTower);
  void AskToChangeTower(const ArsenalSelectedUnitEntry& a_seat, int32_t a_newTower);
  void LeaveForMovePanel(int32_t a_slot, int32_t a_newTower);
  static Routine ReturnToMovePanelCR(Ref<ArsenalUI> a_arsenal, int32_t a_slot, int32_t a_newTower);
  void EditWithTower(int32_t a_slot, int32_t a_newTower);
  bool FinishSwap(ArsenalSelectedUnitEntry& a_seat, bool a_isSwapped);
  void ShowSwapRefused(SceneObject& a_token) const;
  void MarkSeatedAsViewed(const ArsenalSelectedUnitEntry& a_seat);
  ArsenalTokenEntry* FindEntry(int32_t a_id) const;
  void CheckItemSlotMatch();
  void ClearSelection();
  void OnUnitDetailsWindowClosed();

  void ShowAppearances();
  bool ChooseAppearance(const ArsenalTokenEntry& a_card, ArsenalSelectedUnitEntry& a_seat);
  void ApplyAppearance();

  void CheckExhaustion();
  Routine UpdateCleanseTime();
  void UpdateCleanseAchievement();
  void TryAutoFillExhaustionTownArmy();
  Routine TriggerCleanseFXOnLibrary(std::vector<int32_t> a_unitIDs);

  static inline ArsenalUI* s_instance = nullptr;
  // Set by the .tree file.
  Ref<LocalizedText> m_TitleText;
  Ref<LocalizationText> m_titleArsenal;
  Ref<LocalizedText> m_SlotsTitleText;
  Ref<LocalizationText> m_slotTitleBattleSquad;
  Ref<LocalizationText> m_slotTitleTownDefense;
  Ref<LocalizedText> m_TroopsFoundText;
  Ref<LocalizedText> m_TowersFoundText;
  Ref<SceneObject> m_AvailableUnitAttachPoint;
  Ref<ScrollView> m_AvailableUnitScrollRect;
  Ref<CellLayout> m_AvailableUnitGrid;
  Ref<SceneObject> m_unitSlotParent;
  Ref<SceneObject> m_UnitSlotsGO;
  Ref<SceneObject> m_slotBackgroundGO;
  Ref<SceneObject> m_nobodyLeftGO;  // shown if all units or towers of the library are in slots
  Ref<SceneObject> m_DraggingUnitOverlayTransform;
  int32_t m_unitManagementSlotTID = 0;
  int32_t m_arsenalTokenEntryTID = 0;
  int32_t m_crystalInventoryUITID = 0;
  Ref<SceneObject> m_arsenalCrystalParent;
  int32_t m_cleanseRadiationPanelUITID = 0;
  Ref<SceneObject> m_cleanseRaditionPanelParent;
  Ref<LocalizationText> m_cleanseUnitPromptLT;
  Ref<SpecificSoundGroup> m_cleanseSound;
  Ref<SceneObject> m_troopsTabActive;
  Ref<SceneObject> m_troopsTabInactive;
  Ref<Button> m_troopsTabBtn;
  Ref<SceneObject> m_towerTabActive;
  Ref<SceneObject> m_towerTabInactive;
  Ref<Button> m_towersTabBtn;
  Ref<SceneObject> m_artifactsTabActive;
  Ref<SceneObject> m_artifactsTabInactive;
  Ref<Button> m_artifactsTabBtn;
  Ref<SceneObject> m_troopNotificationGO;
  Ref<SceneObject> m_towerNotificationGO;
  Ref<SceneObject> m_artifactNotificationGO;
  Ref<SceneObject> m_baseLibraryGO;
  Ref<Button> m_baseCloseButton;
  Ref<BlockWorldInteractionBehavior> m_blockWorldScript;
  Ref<BlockWorldInteractionBehavior> m_blockWorldInteractionUI;
  Ref<SceneObject> m_bgShade;
  Ref<SceneObject> m_unitClickBlocker;
  Ref<FullScreenUI> m_fullScreenUIScript;
  Ref<LocalizationText> m_towerSwapPopupLT;
  int32_t m_buildingChangedEffectTID = 0;
  Ref<Sprite> m_unitBackSideSprite;
  Ref<Sprite> m_towerBackSideSprite;

  ArsenalTab m_currentTab = ArsenalTab::Units;
  InterfaceRef<ITemplateSlotContainer> m_slotContainer;
  Ref<BuildingDataSwappable> m_building;  // null unless the appearance of a building is being changed
  Ref<BuildingAppearanceTemplate> m_chosenAppearance;
  bool m_preventInspection = false;
  bool m_isMoveModeTowerSwap = false;
  bool m_showExhaustion = false;
  int32_t m_exhuastionIndex = 0;
  std::map<Enums::FACTION, bool> m_factionFilterStates;
  std::vector<Ref<ArsenalTokenEntry>> m_tokenEntries;
  std::vector<Ref<ArsenalTokenEntry>> m_unusedUnitViews;
  std::vector<Ref<ArsenalSelectedUnitEntry>> m_unitManagementSlots;
  std::vector<int32_t> m_currentlySlottedUnitIDs;
  Ref<ArsenalTokenEntry> m_currentSelectedUnitItem;
  Ref<ArsenalSelectedUnitEntry> m_currentSelectedUnitSlot;
  bool m_initialized = false;
  bool m_loadingUnits = false;
  bool m_unitLoadComplete = false;
  int m_cardCount = 0;            // in the current tab, including those in slots
  bool m_isLibraryBuilt = false;  // all cards of the current tab exist
  int32_t m_unitToSelect = -1;
  bool m_showingCrystals = false;
  Ref<CrystalInventoryUI> m_crystalInventoryUI;
  bool m_dragginUnit = false;
  RoutineHandle m_loadCR;
  RoutineHandle m_unitLoadCR;
  float m_radiationCheckTimer = 0;
  bool m_showingCleanseAll = false;
  Ref<CleanseRadiationPanelUI> m_cleansRadiationPanelUI;
  int32_t m_unitIDToCleanse = -1;
  RoutineHandle m_updateCleanseTimeCR;
  int32_t m_lastSlotCount = -1;
  RoutineHandle m_dmOfferCheckCR;
  Ref<DMBoosterTemplate> m_boosterTemplate;
  bool m_canShowDMOffer = false;
};

QORV_ENUM(ArsenalUI::ArsenalTab)

}  // namespace qorv
