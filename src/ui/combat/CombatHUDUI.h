// Lies over the town while the player scouts a target, fights, watches a replay or tests the own defences. There is
// one; QorvUICentralizer holds it, tells it where the fight is, and passes on what the fight tells.
//
// The bodies stand in CombatHUDUI.cpp (modes, life), CombatHUDScouting.cpp, CombatHUDFight.cpp, CombatHUDLeaving.cpp
// and CombatHUDArmy.cpp.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/types/Enums.h"
#include "simulation/combat/CombatLocation.h"
#include "ui/flow/CombatMode.h"

namespace qorv {

class Animator;
class ArsenalUI;
class BattleRecordPvP;
class BattleSquadPanel;
class BuildingInstance;
class Button;
class CombatHUDEnergyBar;
class CombatTimerUI;
class FadeGroup;
class LocalizationText;
class LocalizedText;
class MoveToTargetController;
class OverlayResourceBars;
class Picture;
class POIInfoView;
class PreCombatTimer;
class QorvGuildInfo;
class QorvPlatformMessageBox;
class RecoveryTimer;
class ResourceCollection;
class Routine;
class ScreenRect;
class SpecificSoundGroup;
class Sprite;
class TownArmyList;
struct CombatCompletionState;

class CombatHUDUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(CombatHUDUI, Component)
 public:
  using CombatMode = qorv::CombatMode;
  enum class HUDMode : int32_t { DEFAULT, SCOUTING, DEPLOY_AND_COMBAT, COMBAT_END };

  static Event<int32_t, bool> OnDeployEnergyChange;  // whole energy; is it that of the start?
  static bool CSREnergyAlwaysFull;                   // switched by the console
  static Ref<BattleRecordPvP> PvPReplayRecord;       // of the replay that is watched

  CombatHUDUI();
  ~CombatHUDUI() override;

  // --- Modes ---
  HUDMode Mode() const { return m_hudMode; }
  void ChangeHUDMode(HUDMode a_mode);
  void UpdateMode();
  CombatMode CombatType() const { return m_combatType; }
  void SetCombatType(CombatMode a_type) { m_combatType = a_type; }
  const Location& LocationInfo() const { return m_locationInfo; }
  const Ref<BattleSquadPanel>& GetBattleSquadPanel() const { return m_battleSquadPanel; }
  const Ref<CombatTimerUI>& TimerUI() const { return m_combatTimerUI; }

  // --- Scouting ---
  void SetLocationInfo(const Location& a_location);
  void SetupOpponentPanelInfo(const Location& a_location);
  void UpdateGuildInfo(QorvGuildInfo* a_guild);  // none: the opponent is in no guild
  void UpdateOpponentELO(int32_t a_elo);
  void PrepareArmy();
  void DisplayTotalTime();
  void CreateCombatTimer();
  void StartPreCombatTimer();
  void StopPreCombatTimer();
  void CloseCombatTimer();
  std::vector<int32_t> GetLocationTowerList() const;  // each template once
  TownArmyList* GetLocationArmyList() const;

  // --- The start of the fight ---
  void CanAffordItSoStartCombat();
  void HandleTestDefenses();
  void HandleReplay();
  void ShowCombatHUD();
  void SetCombatStarsObj(bool a_combat);
  void SetArmyListScoutingMode(bool a_scouting);
  void OnStartCombatComplete();  // when the fight ends
  bool CanAffordToAttack(Enums::RTYPE a_type, int32_t a_cost) const;
  bool HaveEnoughResourcesToAttack(ResourceCollection& a_cost);
  Ref<ResourceCollection> GetMissingQuantities(ResourceCollection& a_cost) const;
  void GenerateWarningPopUpNoCitizens();
  void GenerateWarningPopUpInsufficientResources();
  void CombatStartCancelled() {}

  // --- Units, energy, stars, time ---
  // Where the player wants the selected unit. True: it is on its way.
  bool PlayerRequestedAnArmyPlacement(const FixedVector3& a_townPos);
  bool CanDeductEnergy(int32_t a_cost) const;
  void SetRemainingDeployEnergy(FixedValue a_energy, bool a_energyChange, bool a_startingCombat,
                                BuildingInstance* a_source);
  void SetEnergyCostPreview(int32_t a_cost);
  void InitEnergyBar();
  const Ref<CombatHUDEnergyBar>& EnergyBar() const { return m_EnergyBar; }
  void ObtainStar(BuildingInstance& a_building);
  void ShowStarText(int32_t a_index);
  void SetStars(int32_t a_stars);
  void ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks);
  void ShowUsePowerPrompt(bool a_show);
  void ShowClickAllBlocker();
  void HandleCombatJustFinished(bool a_started);
  void PlayGooBarReveal();
  void PlayArmyReveal();
  void UpdateDamageAmount(int32_t /*a_townHealth*/) {}
  void UpdatePvPvEDamageAmount(int32_t /*a_townHealth*/) {}
  void UpdateUnitCount(int32_t a_count);
  const Ref<LocalizedText>& UnitCountText() const { return m_unitCountText; }

  // --- The clock ---
  void SetTimer(bool a_startTimer);
  void SetHUDCombatTimerInSeconds(int32_t a_seconds, bool a_startTimer);
  void TerminateHUDCombatTimer();
  void ForceCompleteTimer();
  void StartFlashing();
  void StopFlashing();
  void TurnOffTimer();
  void TurnOnTimer();
  void SetInfiniteTime();

  // --- Leaving, and the end of the fight ---
  void ConcedeCombat(bool a_showConcedeConfirm);
  void Conceded();
  void ConcedeDialogClosed();
  void CloseUI(bool a_force) override;
  void HideBuildingPanels();
  void HandleCombatEnding();
  void OnCombatComplete(const CombatCompletionState& a_state);

  // --- The speed of replays ---
  void SetReplayControlVisibility(bool a_visible);
  void ResetAnimators();
  void SkipBtnActive(bool a_active);

  // --- An army that cannot attack ---
  void GenerateWarningNeedMoreNonRadiatedTroops();
  void HideTooManyRadiatedPrompt();
  void RegisterScoutingModeListeners();
  void UnRegisterScoutingModeListeners();
  void OnSingleUnitExhaustionClearSuccess(int32_t a_unitTemplateID);
  void OnGroupExhaustionClearSuccess(const std::vector<int32_t>& a_unitTemplateIDs);
  void OnGroupExhaustionClearFailure(const std::vector<int32_t>& a_unitTemplateIDs);
  void OnAllExhaustionCleared();
  void UpdateCleanseAchievement();
  int32_t GetFirstExhaustionIndex() const;  // -1: there is none
  void ArsenalUIClosed(ArsenalUI* a_arsenal);
  void CloseArsenalWindow();
  void RemoveSwapUnitsButton();
  void SetSwapToggleBtnActive(bool a_active);
  void PlaySwapToggleBtnRevealAnim();
  void TurnOffToggleBtnGlow();

  // Called by name.
  void ClickedOnAttackButton();
  void Animator_CountdownComplete();
  void Animator_StartCombatComplete();
  void Animator_TurnOffOpponentPanel();
  void TriggerPOISpecificMusic();
  void ClickedOnCloseAllBlocker();
  void ClickedOnConcedeCombatButton();
  void ClickedOnSkipButton();
  void PlayPaused();
  void PlayNormalSpeed();
  void PlayX2();
  void PlayX4();
  void CleanseAllEquippedUnitsClicked();
  void EmitCantAffordCleansePrompt();
  void ClickedOnSwapButton();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // Set in the tree.
  Ref<FadeGroup> m_baseCanvasGroup;
  Ref<OverlayResourceBars> m_overlayResourceBars;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_startPrompt;
  Ref<FadeGroup> m_retreatBtnCG;
  Ref<SceneObject> m_retreatBtn_retreatView;
  Ref<SceneObject> m_retreatBtn_backView;
  Ref<Button> m_closeButton;
  Ref<SceneObject> m_swapBtnObj;
  Ref<SceneObject> m_swapBtnGlow;
  Ref<Picture> m_attackBtnImage;
  Ref<SceneObject> m_closeAllBlockerGO;
  Ref<SceneObject> m_usePowerPrompt;
  Ref<LocalizedText> m_unitCountText;

  Ref<SceneObject> m_OpponentPanelObj;
  Ref<LocalizedText> m_oppTownNameText;
  Ref<LocalizedText> m_oppTownTierText;
  Ref<LocalizedText> m_oppELOText;
  float m_oppELOObj_yPosWGuildIcon = 0;
  float m_oppELOObj_yPosWOGuildIcon = 0;
  Ref<SceneObject> m_oppGuildPanel;
  Ref<LocalizedText> m_oppGuildNameText;
  Ref<Picture> m_oppGuildIcon;
  Ref<SceneObject> m_MeteorPanelObj;
  Ref<LocalizedText> m_meteorTownNameText;
  Ref<LocalizedText> m_meteorLevelText;
  Ref<POIInfoView> m_poiRewardView;

  Ref<CombatHUDEnergyBar> m_EnergyBar;
  Ref<SceneObject> m_armyAttachPoint;
  Ref<BattleSquadPanel> m_battleSquadPanel;
  Ref<SpecificSoundGroup> m_deploymentSound;
  std::string m_resumeTownAudioTrigger;

  Ref<SceneObject> m_starsObj;
  Ref<Animator> m_starBarAnimator;
  std::vector<Ref<Picture>> m_Stars;
  std::vector<Ref<Picture>> m_EmptyStars;
  Ref<Sprite> m_requiredStarSprite;
  Ref<Sprite> m_notRequiredStarSprite;
  Ref<LocalizedText> m_winConditionText;
  std::vector<int32_t> m_starTextAnimationTIDs;
  Ref<SceneObject> m_starTextParent;

  Ref<RecoveryTimer> m_timerScript;
  Ref<Animator> m_clockAnimator;
  Ref<LocalizedText> m_timeFullTimeText;
  Ref<SceneObject> m_timeRemainingText;
  Ref<SceneObject> m_timeRemainingBG;

  Ref<SceneObject> m_replayControls;
  Ref<SceneObject> m_replayPauseGlow;
  Ref<SceneObject> m_replayNormalSpeedButton;
  Ref<SceneObject> m_replayX2SpeedButton;
  Ref<SceneObject> m_replayX4SpeedButton;

  Ref<SceneObject> m_tooManyRadiatedPromptGO;
  Ref<LocalizedText> m_tooManyRadiatedCostTxt;
  Ref<Button> m_tooManyRadiatedCleanseButton;
  Ref<ScreenRect> m_radiatedCurrencyLayoutTransform;

  Ref<LocalizationText> m_endReplayText;
  Ref<LocalizationText> m_endPvEText;
  Ref<LocalizationText> m_combatStartFailureTitle;
  Ref<LocalizationText> m_combatStartFailureMessage;
  Ref<LocalizationText> m_cantAffordCleanseLT;
  Ref<LocalizationText> m_confirmRetreatText;
  Ref<LocalizationText> m_confirmEarlyWinText;

  HUDMode m_hudMode = HUDMode::DEFAULT;
  int32_t m_combatTime = 0;
  Location m_locationInfo;
  CombatMode m_combatType = CombatMode::REPLAY;
  Ref<SceneObject> m_oppELOObj;
  std::array<Ref<MoveToTargetController>, 3> m_gainedStars;
  std::vector<Ref<SceneObject>> m_gainedTime;
  std::vector<Ref<SceneObject>> m_starTextAnimationObjects;
  Ref<PreCombatTimer> m_preCombatTimer;
  Ref<CombatTimerUI> m_combatTimerUI;
  Ref<QorvPlatformMessageBox> m_waitDialog;
  Ref<QorvPlatformMessageBox> m_concedeDialog;
  int32_t m_citizensInSR = 0;  // deployed in this battle
  int32_t m_MinStarsNeeded = -1;
  Ref<ResourceCollection> m_missingRes;
};

QORV_ENUM(CombatHUDUI::HUDMode)

}  // namespace qorv
