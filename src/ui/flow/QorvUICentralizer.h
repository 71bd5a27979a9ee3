// Leads the player from one screen to the next: it fills the bar at the start of the game, prepares a battle behind a
// loading screen, connects the fight to its HUD, shows the summary and the crate that was won, and finds the way back
// to the town, the map or the event. The panels over buildings and the inspection screens exist once, here. It lives in
// the game scene for the whole run; the simulation reaches it through BattleScreens and GameScreens.
//
// The bodies stand in QorvUICentralizer.cpp (start, accessors), FlowScouting.cpp, FlowCombat.cpp, FlowSummary.cpp,
// FlowBuildings.cpp and FlowRewards.cpp.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/math/Vectors.h"
#include "foundation/time/DateTime.h"
#include "platform/instances/Singleton.h"
#include "simulation/combat/CombatLocation.h"
#include "ui/flow/CombatMode.h"

namespace qorv {

class BattleResultPvP;
class BattleSquadPanel;
class BuildingData;
class BuildingDataSwappable;
class BuildingInstance;
class BuildingMoveUI;
class BuildingRenderBehavior;
class BuildingSelectedUI;
class BuildingTemplate;
class CinematicHUDUI;
class CitizenData;
class CombatHUDAbilityButton;
class CombatHUDUI;
class CombatPower;
class CombatSummaryUI;
class CrateReward;
class DefenseTowerUnitData;
class LoadingProgressUI;
class LogSubSystem;
class LootRewardInfo;
class LootTableRewards;
class Material;
class OpenMeteorUI;
class POINode;
class PvPData;
class QorvGuildInfo;
class QuestTemplate;
class RegionData;
class ResourceHUD;
class SafeTemplate;
class TokenDonation;
class TokenRequest;
class TowerDataTemplate;
class TownArmyList;
class TownData;
class TownEditHUDUI;
class TutorialDialogPopup;
class UnitDetailsUI;
class UnitTemplate;
enum class CinematicResponse : int32_t;
enum class SafePrefabType : int32_t;
enum class UpdateStep : int32_t;
struct CombatCompletionState;

class QorvUICentralizer final : public MonoSingleton<QorvUICentralizer> {
  QORV_TYPE(QorvUICentralizer, MonoSingleton<QorvUICentralizer>)
 public:
  using CombatMode = qorv::CombatMode;

  static constexpr int32_t PVP_TIME = 120;
  static constexpr int32_t c_expectedStages = 7;  // steps that fill the bar at the start
  static LogSubSystem& SubSys;

  QorvUICentralizer();
  ~QorvUICentralizer() override;

  // --- What happens ---
  static Event<int32_t> OnPowerActivated;  // the power's template id
  static Event<> OnWonLostDisplaysClosed;  // the summary is gone, and what follows it is set up
  static Event<> OnStartupBegin;
  static Event<> OnStartupComplete;
  static Event<> del_ReceivedTokenRequestUpdate;   // after each look at the player's own request
  Event<int32_t> del_powerSelected;                // the power's template id
  Event<bool> del_onShowingNextLevelStatsChanged;  // the new value

  // --- The screens it holds; each may be none ---
  CombatHUDUI* CombatHUD() const;
  BattleSquadPanel* ArmyBar() const;  // of the combat HUD
  CinematicHUDUI* CinematicHUD() const;
  CombatSummaryUI* CombatSummary() const;
  TownEditHUDUI* TownEditHUD() const;
  BuildingMoveUI* MoveConfirmPanel() const;
  BuildingMoveUI* GetBuildingMoveConfirmPanel() const { return MoveConfirmPanel(); }
  OpenMeteorUI* OpenMeteor() const;
  UnitDetailsUI* UnitDetails() const;
  ResourceHUD* ResourceBars() const;
  SceneObject* TownButtonsParentGO() const { return m_TownButtonsParentGO.Get(); }
  SceneObject* NotificationParent() const { return m_notificationParent.Get(); }  // of the progress banners
  Material* GrayMaterial() const;                                                 // of what is locked or cannot be used
  Material* RecommendedMaterial() const;                                          // of what is recommended

  // --- Where the player is ---
  bool HUDActive() const;   // the HUD of a battle or of its cinematic is on, also while it is hidden by its scale
  bool IsScouting() const;  // the army bar is in scouting mode
  bool IsLoading() const { return !m_stageCompletion.empty(); }  // the game is still starting
  const Location& CombatLocation() const { return m_combatLocation; }
  TownArmyList* ArmyList();  // of the place, else the player's
  int32_t CitizensInArmyList() const { return m_citizensInArmyList; }
  void SetCitizensInArmyList(int32_t a_count) { m_citizensInArmyList = a_count; }
  bool UnitBeingDragged() const { return m_unitBeingDragged; }
  void SetUnitBeingDragged(bool a_dragged) { m_unitBeingDragged = a_dragged; }
  CombatHUDAbilityButton* SelectedPowerElement() const;
  bool DisplayUnitCounts() const;
  void SetDisplayUnitCounts(bool a_display);
  bool ShowingNextLevelStat() const { return m_showingNextLevelStat; }
  void SetShowingNextLevelStat(bool a_showing);
  bool TurnOffSelectedPanel = false;  // no panel over a selected building
  bool SetSafeRewardForNoGold = false;

  // --- The start of the game ---
  static void OnStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps);
  void InternalStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps);
  void OnLoadingStatusUpdate();
  static void Clear(bool a_showTransition);  // the start is over
  void HideTitleScreen();
  void Hide();
  // Ends when the loading screen is gone: Done(centralizer.HideLoadingScreenAfterTownLoads()).
  RoutineHandle HideLoadingScreenAfterTownLoads();
  void ShowHUD();
  void ResetUI();
  void OnDeviceBanned();

  // --- Scouting ---
  void ScoutButtonClickedPVE(Ref<POINode> a_node);
  void GenerateSupplyRunLocations(POINode& a_node, const Ref<TownData>& a_town);
  void ScoutEventClicked(Ref<POINode> a_node);
  bool RetryLastLocation(CombatMode a_mode);  // false: there is nothing to repeat
  void SetupScoutingPhase(const Location& a_location);
  static CombatMode GetCombatModeForLocation(const Location& a_location);
  void SetPVPTown(Ref<TownData> a_town);
  void ClearPvPTown();
  void OnPvPScoutingConceded() {}
  void ExitWhileInScouting();  // also out of a replay

  // --- The start of the fight ---
  void CombatSelected(const Location& a_location);
  void SetUpForCombat();
  void InitiateCombat(bool a_ok);  // false: the server refused the attack
  void CombatStarting();
  void AllowUnitSelections();
  void RegisterCombatEvents();
  void UnRegisterCombatEvents();

  // --- The combat HUD; nothing happens without one ---
  void ShowTheCombatHUD(bool a_isReplay);
  void SetCombatHUDVisible(bool a_visible);
  void UpdateCombatAttackHUD(int32_t a_townHealth);  // in percent
  void RemoveSwapUnitsButton();
  void SetReplayControlVisibility(bool a_visible);
  void InitEnergyBar();
  void UpdateEnergyDeployment(FixedValue a_energy, bool a_changed, BuildingInstance* a_source);
  void UpdateEnergyCostPreview(int32_t a_cost);
  void EmitEnergyGain(int32_t a_gain, const Vector3& a_position);
  void DeductReplayEnergy(int32_t a_cost);
  int32_t GetCurrentDeployEnergy() const;
  void ObtainStar(BuildingInstance& a_building);
  void ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks);
  void TurnOffTimer();
  void TurnOnTimer();
  void ForceCompleteTimer();
  void SetInfiniteTime();
  void UpdateUnitCount(int32_t a_count);
  void DeselectCitizen();
  void ReselectLastCitizen();

  // --- Powers ---
  void AddPowerUI(Ref<CombatHUDAbilityButton> a_button);
  void RemovePowerUI(CombatHUDAbilityButton* a_button);
  void DeselectPower();
  void DeactivatePowerButtons();
  void OnSelectedPower(Ref<CombatHUDAbilityButton> a_button);
  // Whether the power was used and is no longer ready.
  bool OnActivatedPower(CombatPower& a_power, const FixedVector3& a_position, bool a_wasSelected);

  // --- Cinematics and the dialog of a quest ---
  void PreloadCinematicHUD();
  bool IsCinematicHUDLoaded() const;
  void ShowCinematicHUD();
  void DestroyCinematicHUD();
  void HandleIntroCinematicComplete(CinematicResponse a_response);
  void OpenQuestTutorialDialog(QuestTemplate* a_quest);
  void SetQuestTutorialDialogActive(bool a_active);

  // --- The end of the fight, and the way back ---
  void HandleCombatEnding();
  void HideCombatHUD();
  void CleanupCombatHUD();
  void SetPvPResults(BattleResultPvP& a_result);
  void DisplayCombatResults(const CombatCompletionState& a_state);
  void ShowCombatSummary(const CombatCompletionState& a_state, CombatMode a_mode, TownArmyList* a_army);
  void ShowCombatSummaryPanel();
  bool IsSummaryActive() const;
  bool IsSummaryFading() const;  // its background still comes
  void HideCombatSummary();
  // Not called for a test of the own defences without a summary.
  void WaitForCombatSummaryPanelFade(std::function<void()> a_callback);
  void CloseWonLostDisplays(bool a_isRetry, CombatMode a_mode);
  void ReturnToTown();
  void ReturnToTownHUD();
  void ReturnFromEvent();
  void ReturnFromEventHUD();
  void ReturnHomeAfterReplay();
  void RestartTestDefenses();
  void ReturnFromTest();

  // --- Panels over buildings, and new buildings ---
  void ShowBuildingMovePanel(const Vector3& a_worldLoc, BuildingRenderBehavior* a_building, bool a_acceptEnabled);
  void MoveBuildingMovePanel(const Vector3& a_worldLoc, BuildingRenderBehavior* a_building);
  void HideBuildingMovePanel(BuildingRenderBehavior* a_building);
  void OpenBuildingMovePanel(bool a_slotUnlock) { OpenBuildingMovePanel(a_slotUnlock, false, false, false); }
  void OpenBuildingMovePanel(bool a_slotUnlock, bool a_towerPoints, bool a_constructionPoints, bool a_fromTestDefenses);
  void PrepareBuildingMovePanel();
  void RefreshMoveModeCardsForBuildingData(BuildingData* a_data);
  void ResetTown();
  void OpenTowerSwapping(int32_t a_buildingTemplateID);
  void ShowBuildingSelectedPanel();
  void HideBuildingSelectedPanel();
  void ShowBuildingOverheadName(BuildingRenderBehavior* a_building, SceneObject* a_iconNode);
  void HideBuildingOverheadName(bool a_showStar);
  void CloseView();
  SceneObject* CloseAndCreateBuilding(BuildingTemplate* a_template, int32_t a_appearanceID,
                                      std::optional<Vector3> a_position);
  SceneObject* CloseAndCreateWall(BuildingTemplate* a_template, std::optional<Vector3> a_position);
  void CloseAndCreateTower(BuildingTemplate* a_template, int32_t a_appearanceID, std::optional<Vector3> a_position);
  void CloseShopMenu();
  void CancelBuildingMove();          // and nothing is selected any more
  void MoveModeServerSyncShutdown();  // before the player is loaded again

  // --- Inspection and other screens ---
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

  // --- Crates, quests, gifts of the guild ---
  using CrateHandler = std::function<void(LootTableRewards*, CrateReward*)>;  // each may be none
  void GetCrateRewards(Ref<CrateReward> a_crateReward, CrateHandler a_callback);
  void ShowCrateRewardScreenPrep(SafeTemplate* a_template);
  using RewardInfos = std::vector<Ref<LootRewardInfo>>;
  bool OpenCrate(const RewardInfos* a_rewards, SafePrefabType a_kind, std::function<void()> a_onClosed);  // a meteor?
  void KillSafeView();
  void SetSafeViewForNoGold() { SetSafeRewardForNoGold = true; }
  void HandleSafeOpenUIFade(bool a_fadeIn);
  void ConcludeQuest(CitizenData& a_citizen, QuestTemplate* a_quest);

  using GuildHandler = std::function<void(QorvGuildInfo*)>;  // none without a guild
  void UpdateGuildInfo(GuildHandler a_callback);
  void ForgetGuild();  // of the account before
  void OnGuildInfoRetrieved();
  void CheckForMyTokenRequest();
  void CheckTokenDonationStatus();
  void CSRForceCheckGuildSafeStatus() {}
  static void OnNotMemberOfGuildChat();

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void EndStartup();
  Routine HideLoadingScreenAfterTownLoadsCR();

  Routine ScoutButtonClickedPVELoadingScreen(Ref<POINode> a_node, Ref<TownData> a_town);
  Routine ScoutButtonClickedEventLoadingScreen(Ref<POINode> a_node);
  void ShowDefenseLevels(bool a_show);
  void IntroduceQuest();
  Routine CreateDialogPanelAfterGooTransitionComplete();
  void CloseQuestDialog();

  Routine WaitForSummaryFadeCR(std::function<void()> a_callback);
  Routine ContinueCloseWonLostDisplaysAfterGooCR();
  Routine CompleteCloseWonLostDisplays(bool a_isRetry);
  void ShowFollowUpView(Location::LOCATIONTYPE a_type);
  Routine WaitToShowNewRegionView(Ref<RegionData> a_region);
  Routine RestartTestDefensesCR();

  Routine WaitForCameraUpdate(Vector3 a_worldLoc, Ref<BuildingRenderBehavior> a_building);
  Routine WaitForHUDIndicatorsInitialized();
  Routine WaitForPlayerToReturnToTown();

  bool IsNew(const TokenDonation& a_donation) const;
  Routine DisplayNewDonations(Ref<TokenRequest> a_request, DateTime a_since);
  void AnnounceDonations(const Ref<TokenRequest>& a_request, DateTime a_since);

  // Set in the content.
  Ref<CombatHUDUI> m_combatHUD;
  Ref<Material> m_grayMaterial;
  Ref<Material> m_recommendedMaterial;
  Ref<ResourceHUD> m_resourceBars;
  Ref<SceneObject> m_TownButtonsParentGO;
  Ref<SceneObject> m_csrButton;
  Ref<SceneObject> m_notificationParent;
  Ref<LoadingProgressUI> m_loadingProgressUI;

  std::map<UpdateStep, float> m_stageCompletion;
  float m_percentComplete = 0;

  Location m_combatLocation;
  Ref<TownData> m_lastPvPTown;
  Ref<TownArmyList> m_townArmy;
  bool m_loadingScouting = false;
  int32_t m_citizensInArmyList = 0;
  bool m_unitBeingDragged = false;
  Ref<TutorialDialogPopup> m_questDialogPopup;
  Ref<CinematicHUDUI> m_cinematicHUD;
  std::vector<Ref<CombatHUDAbilityButton>> m_activePowerElements;
  Ref<CombatHUDAbilityButton> m_selectedPowerElement;

  Ref<PvPData> m_startingRank;
  Ref<BattleResultPvP> m_battlePvPResults;
  Ref<CombatSummaryUI> m_combatSummary;
  Ref<OpenMeteorUI> m_openMeteorUI;
  bool m_isMeteorReward = false;
  std::function<void()> m_crateClosedCallback;

  Ref<BuildingSelectedUI> m_buildingSelectedViewInstance;
  Ref<BuildingMoveUI> m_buildingMoveViewInstance;
  Ref<TownEditHUDUI> m_townEditHUDInstance;
  Ref<BuildingRenderBehavior> m_bldgWithNameplate;
  Ref<UnitDetailsUI> m_unitDetailsUI;
  Ref<BuildingDataSwappable> m_inspectedBuilding;  // the arsenal borrows it
  bool m_showingNextLevelStat = false;

  DateTime m_lastDonationTimeSeen;
  std::vector<GuildHandler> m_awaitingUpdatedGuildInfo;
};

}  // namespace qorv
