// The HUD while the player scouts a target, fights, watches a replay, or tests their own defence. The only instance
// belongs to FightScreens, which sets the location and forwards the events of the fight.
//
// Implemented in CombatHUDUI.cpp (modes, attack, leaving), CombatHUDScouting.cpp and CombatHUDFight.cpp.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"
#include "ui/combat/BattleHUD.h"

namespace qorv {

class BattleRecordPvP;
class BuildingInstance;
class Button;
class CombatHUDEnergyBar;
class GuildInfo;
class Label;
class LocalizedText;
class MoveToTargetController;
class OverlayResourceBars;
class POIInfoView;
class RecoveryTimer;
class ScreenRect;
class SpecificSoundGroup;
class Sprite;
struct CombatCompletionState;

class CombatHUDUI final : public BattleHUD {
  QORV_TYPE(CombatHUDUI, BattleHUD)
 public:
  static Event<int32_t, bool> OnDeployEnergyChange;  // whole energy; true at the start of a fight
  static bool CSREnergyAlwaysFull;                   // set by the developer console
  static Ref<BattleRecordPvP> PvPReplayRecord;       // the replay that is being watched

  CombatHUDUI();
  ~CombatHUDUI() override;

  // --- Modes ---
  void ChangeHUDMode(HUDMode a_mode) override;
  void UpdateMode() override;
  void ShowCombatHUD();
  void SetCombatStarsObj(bool a_combat);

  // --- Scouting ---
  void SetLocationInfo(const Location& a_location);
  void SetupOpponentPanelInfo(const Location& a_location);
  void UpdateGuildInfo(GuildInfo* a_guild);  // null if the opponent is not in a guild
  void UpdateOpponentELO(int32_t a_elo);
  void PrepareArmy();
  void DisplayTotalTime();
  void CanAffordItSoStartCombat() override;

  // --- Units, energy, stars and time ---
  // Deploys the selected unit at a_townPos. Returns true if this was possible.
  bool PlayerRequestedAnArmyPlacement(const FixedVector3& a_townPos);
  bool CanDeductEnergy(int32_t a_cost) const;
  void SetRemainingDeployEnergy(FixedValue a_energy, bool a_energyChange, bool a_startingCombat,
                                BuildingInstance* a_source = nullptr);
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
  void PlayArmyReveal() override;
  void UpdateUnitCount(int32_t a_count);
  const Ref<Label>& UnitCountText() const { return m_unitCountText; }

  // --- Clock ---
  void SetTimer(bool a_startTimer);
  void SetHUDCombatTimerInSeconds(int32_t a_seconds, bool a_startTimer);
  void TerminateHUDCombatTimer();
  void ForceCompleteTimer();
  void StartFlashing();
  void StopFlashing();
  void TurnOffTimer();
  void TurnOnTimer();
  void SetInfiniteTime();

  // --- End of the fight, and replays ---
  void CloseUI(bool a_force) override;
  void HandleCombatEnding();
  void OnCombatComplete(const CombatCompletionState& a_state);
  void SetReplayControlVisibility(bool a_visible);

  // --- Exhausted units and swapping units ---
  void GenerateWarningNeedMoreNonRadiatedTroops();
  void HideTooManyRadiatedPrompt() override;
  void RegisterScoutingModeListeners();
  void UnRegisterScoutingModeListeners();
  void OnSingleUnitExhaustionClearSuccess(int32_t a_unitTemplateID);
  void OnGroupExhaustionClearSuccess(const std::vector<int32_t>& a_unitTemplateIDs);
  void OnGroupExhaustionClearFailure(const std::vector<int32_t>& a_unitTemplateIDs);
  void OnAllExhaustionCleared();
  void RemoveSwapUnitsButton();
  void SetSwapToggleBtnActive(bool a_active);
  void PlaySwapToggleBtnRevealAnim();
  void TurnOffToggleBtnGlow();

  // Called by the controls and the animation clips of the .tree file.
  void ClickedOnAttackButton() override;
  void ClickedOnCloseAllBlocker() override;
  void PlayPaused() override;
  void PlayFaster();  // doubles the speed; after the highest speed, returns to normal
  void Animator_StartCombatComplete();
  void Animator_TurnOffOpponentPanel();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 protected:
  void OnLeavingScouting() override;
  void BeforeConceding() override { ForceCompleteTimer(); }
  Ref<LocalizationText> EndConfirmationText() const override;
  void StartClock() override { SetTimer(true); }
  void AttackRefused() override;
  void ShowSpeed(int32_t a_rate) override;
  void ClearSelectedUnit() override;
  void RequestCleansing(const Cleansing& a_cleansing) override;

 private:
  Routine ResetNameplateSizing(Ref<SceneObject> a_nameplate);
  int32_t ShownSpeed() const;
  void ShrinkArmy(bool a_shrinks);
  void ShowOpponent(const Location& a_location);
  void MoveELO(float a_y);
  static void EndMusic();
  void UpdateTensionMusic();
  void RequestGuild();
  void ShowCrest(const Ref<Sprite>& a_crest);  // null: no picture
  bool IsArmyLocked() const;
  void OnStarArrived(size_t a_index);

  // Opponent.
  Ref<SceneObject> m_startPrompt;
  Ref<FadeGroup> m_retreatBtnCG;
  Ref<SceneObject> m_retreatBtn_retreatView;
  Ref<SceneObject> m_retreatBtn_backView;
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

  // Army.
  Ref<CombatHUDEnergyBar> m_EnergyBar;
  Ref<SceneObject> m_armyAttachPoint;
  Ref<SpecificSoundGroup> m_deploymentSound;
  Ref<SceneObject> m_army;  // cards of the units, and energy bar
  Ref<SceneObject> m_swapBtnObj;
  Ref<SceneObject> m_swapBtnGlow;
  Ref<SceneObject> m_tooManyRadiatedPromptGO;
  Ref<LocalizedText> m_tooManyRadiatedCostTxt;
  Ref<Button> m_tooManyRadiatedCleanseButton;
  Ref<ScreenRect> m_radiatedCurrencyLayoutTransform;
  Ref<SceneObject> m_closeAllBlockerGO;
  Ref<SceneObject> m_usePowerPrompt;
  Ref<Label> m_unitCountText;

  // Stars.
  Ref<SceneObject> m_starsObj;
  Ref<Animator> m_starBarAnimator;
  std::vector<Ref<Picture>> m_Stars;
  std::vector<Ref<Picture>> m_EmptyStars;
  Ref<Sprite> m_requiredStarSprite;
  Ref<Sprite> m_notRequiredStarSprite;
  Ref<LocalizedText> m_winConditionText;
  std::vector<int32_t> m_starTextAnimationTIDs;
  Ref<SceneObject> m_starTextParent;

  // Time.
  Ref<RecoveryTimer> m_timerScript;
  Ref<Animator> m_clockAnimator;
  Ref<LocalizedText> m_timeFullTimeText;
  Ref<SceneObject> m_timeRemainingText;
  Ref<SceneObject> m_timeRemainingBG;

  // End of the fight, and replays.
  Ref<Button> m_closeButton;
  Ref<OverlayResourceBars> m_overlayResourceBars;
  Ref<LocalizationText> m_endReplayText;
  Ref<LocalizationText> m_endPvEText;
  Ref<LocalizationText> m_combatStartFailureTitle;
  Ref<LocalizationText> m_combatStartFailureMessage;
  std::string m_resumeTownAudioTrigger;
  Ref<SceneObject> m_replayPauseGlow;
  // Labels of the speed button.
  Ref<SceneObject> m_replayNormalSpeedButton;
  Ref<SceneObject> m_replayX2SpeedButton;
  Ref<SceneObject> m_replayX4SpeedButton;

  int32_t m_combatTime = 0;
  Ref<SceneObject> m_oppELOObj;
  Ref<GuildInfo> m_oppGuild;
  std::array<Ref<MoveToTargetController>, 3> m_gainedStars;  // stars that are flying to their place
  int32_t m_citizensInSR = 0;                                // units deployed in this battle
  int32_t m_MinStarsNeeded = -1;
};

}  // namespace qorv
