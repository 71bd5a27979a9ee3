#include "ui/combat/CombatHUDUI.h"

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/sound/AudioManager.h"
#include "client/sound/SoundGroup.h"
#include "client/world/POIInfoView.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/sound/Playlists.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDEnergyBar.h"
#include "ui/combat/RecoveryTimer.h"
#include "ui/flow/FightScreens.h"
#include "ui/hud/MoveToTargetController.h"
#include "ui/hud/OverlayResourceBars.h"

namespace qorv {

QORV_DESCRIBE(CombatHUDUI) {
  QORV_FIELDS(m_startPrompt, m_retreatBtnCG, m_retreatBtn_retreatView, m_retreatBtn_backView, m_OpponentPanelObj,
              m_oppTownNameText, m_oppTownTierText, m_oppELOText, m_oppELOObj_yPosWGuildIcon,
              m_oppELOObj_yPosWOGuildIcon, m_oppGuildPanel, m_oppGuildNameText, m_oppGuildIcon, m_MeteorPanelObj,
              m_meteorTownNameText, m_meteorLevelText, m_poiRewardView, m_EnergyBar, m_armyAttachPoint,
              m_deploymentSound, m_army, m_swapBtnObj, m_swapBtnGlow, m_tooManyRadiatedPromptGO,
              m_tooManyRadiatedCostTxt, m_tooManyRadiatedCleanseButton, m_radiatedCurrencyLayoutTransform,
              m_closeAllBlockerGO, m_usePowerPrompt, m_unitCountText, m_starsObj, m_starBarAnimator, m_Stars,
              m_EmptyStars, m_requiredStarSprite, m_notRequiredStarSprite, m_winConditionText, m_starTextAnimationTIDs,
              m_starTextParent, m_timerScript, m_clockAnimator, m_timeFullTimeText, m_timeRemainingText,
              m_timeRemainingBG, m_closeButton, m_overlayResourceBars, m_endReplayText, m_endPvEText,
              m_combatStartFailureTitle, m_combatStartFailureMessage, m_resumeTownAudioTrigger, m_replayPauseGlow,
              m_replayNormalSpeedButton, m_replayX2SpeedButton, m_replayX4SpeedButton);
  type.Method("Animator_StartCombatComplete", &Self::Animator_StartCombatComplete).With(New<AwaitedCall>());
  QORV_METHODS(Animator_TurnOffOpponentPanel, PlayFaster);
}

Event<int32_t, bool> CombatHUDUI::OnDeployEnergyChange;
bool CombatHUDUI::CSREnergyAlwaysFull = false;
Ref<BattleRecordPvP> CombatHUDUI::PvPReplayRecord;

CombatHUDUI::CombatHUDUI() = default;
CombatHUDUI::~CombatHUDUI() = default;

// --- Lifecycle ---

void CombatHUDUI::OnCreated() {
  if (m_oppELOText) m_oppELOObj = m_oppELOText->Owner().Parent();
  CombatManager::OnCombatComplete.Add(this, &CombatHUDUI::OnCombatComplete);
  BattleHUD::OnCreated();
}

void CombatHUDUI::OnEnabled() {
  if (m_overlayResourceBars) m_overlayResourceBars->SetResetOnDisable(false);
  BattleHUD::OnEnabled();
  UIUtils::SetEnabled(m_clockAnimator, false);
  UIUtils::SetEnabled(m_starBarAnimator, false);
  UIUtils::SetActive(m_closeButton, true);
  UIUtils::SetActive(m_timeRemainingText, true);
  UIUtils::SetActive(m_timeRemainingBG, true);
  StopFlashing();
  for (const int32_t id : m_starTextAnimationTIDs) AssetCacher::Get().CacheAsset(id);
  for (const Ref<Picture>& star : m_EmptyStars) UIUtils::SetActive(star, true);
  for (const Ref<Picture>& star : m_Stars) UIUtils::SetActive(star, false);
  UIUtils::SetActive(m_EnergyBar, true);
}

void CombatHUDUI::OnDisabled() {
  if (m_locationInfo.Type == Location::LOCATIONTYPE::OWNTOWN && AudioManager::HasInstance()) {
    AudioManager::Instance()->FireEvent(m_resumeTownAudioTrigger);
  }
  EndMusic();
  ClickedOnCloseAllBlocker();
  HideTooManyRadiatedPrompt();
  BattleHUD::OnDisabled();
}

void CombatHUDUI::OnFrame() {
  const InputManager* input = InputManager::Instance();
  UIUtils::SetInteractive(m_closeButton, !input || !input->ExternalDraggedObject());
  WatchCountdown();
  UpdateTensionMusic();
  // If the player gives up, there is no EndOfCombatSequence, which hides these controls after other fights.
  const CombatManager* combat = Current::Combat();
  const bool isOver = combat && combat->CurrentStage == CombatManager::Stage::PostCombat;
  if (isOver && Mode() == HUDMode::DEPLOY_AND_COMBAT) HandleCombatEnding();
}

// --- Music ---

// Fades in the tense variant of the music during the last minute, and when the town hall has lost half of its health.
void CombatHUDUI::UpdateTensionMusic() {
  constexpr int32_t c_lastMinute = 60 * GameLogicProcessManager::c_ticksPerSecond;
  constexpr float c_seconds = 2;
  PlaylistController* tension = PlaylistController::Find("PlaylistController_Tension");
  const CombatManager* combat = Current::Combat();
  if (!tension || !combat) return;
  if (!combat->InCombat()) m_townHall = nullptr;
  const bool isHallBurning = m_townHall && 2 * m_townHall->HP < m_townHall->MaxHP();
  const bool isLastMinute = combat->InCombat() && combat->RemainingCombatTicks < c_lastMinute;
  if (isLastMinute && !m_isLastMinute && AudioManager::HasInstance()) {
    AudioManager::Instance()->Play("COMBAT_LastMinute");
  }
  m_isLastMinute = isLastMinute;
  const bool isTense = isLastMinute || (combat->InCombat() && isHallBurning);
  const float step = Clock::Step() / c_seconds;
  tension->volume = std::clamp(tension->volume + (isTense ? step : -step), 0.0f, 1.0f);
}

// Does nothing if other music has already started, such as that of the map.
void CombatHUDUI::EndMusic() {
  const PlaylistController* battle = PlaylistController::Find("PlaylistController_Combat");
  if (!battle || battle->GetState() == PlaylistController::State::Stopped || !AudioManager::HasInstance()) return;
  AudioManager::Instance()->StartMusic("Explore_Idle", "PlaylistController_Idle", true);
}

// --- Modes ---

void CombatHUDUI::ChangeHUDMode(HUDMode a_mode) {
  if (a_mode != Mode() && Mode() == HUDMode::SCOUTING) UnRegisterScoutingModeListeners();
  BattleHUD::ChangeHUDMode(a_mode);
}

void CombatHUDUI::UpdateMode() {
  switch (Mode()) {
    case HUDMode::DEFAULT:
      SetCombatStarsObj(false);
      break;
    case HUDMode::SCOUTING:
      UIUtils::SetActive(m_swapBtnObj, true);
      SetCombatStarsObj(false);
      SetArmyListScoutingMode(true);
      RegisterScoutingModeListeners();
      DisplayTotalTime();
      break;
    case HUDMode::DEPLOY_AND_COMBAT:
      ShowCombatHUD();
      UIUtils::SetActive(m_swapBtnObj, false);
      break;
    case HUDMode::COMBAT_END:
      break;
  }
}

void CombatHUDUI::ShowCombatHUD() {
  SetArmyListScoutingMode(false);
  SetCombatStarsObj(true);
  if (m_battleSquadPanel) m_battleSquadPanel->RemoveEmptiesAndShowPower();
}

void CombatHUDUI::SetCombatStarsObj(bool a_combat) {
  UIUtils::SetActive(m_starsObj, a_combat);
  if (a_combat) {
    SetStars(0);
  } else {
    UIUtils::SetActive(m_OpponentPanelObj, true);
  }
}

// --- Attack ---

void CombatHUDUI::ClickedOnAttackButton() {
  ClickedOnCloseAllBlocker();
  if (m_retreatBtnCG) m_retreatBtnCG->SetInteractive(false);
  TownArmyList* army = Screens::Fight() ? Screens::Fight()->ArmyList() : nullptr;
  if (army && !army->IsListValid()) {
    GenerateWarningNeedMoreNonRadiatedTroops();
    if (m_retreatBtnCG) m_retreatBtnCG->SetInteractive(true);
    return;
  }
  Attack();
}

void CombatHUDUI::CanAffordItSoStartCombat() {
  FightScreens* fight = Screens::Fight();
  if (fight) fight->CombatStarting();
  if (CombatManager* combat = Current::Combat()) {
    combat->SetLocation(m_locationInfo);
    combat->DeclareAttack();
  }
  SetHUDCombatTimerInSeconds(0, false);
  ChangeHUDMode(HUDMode::DEPLOY_AND_COMBAT);
  SetRemainingDeployEnergy(FixedValue(StartingEnergy()), true, true);
  UIUtils::SetTrigger(m_animator, "StartCombat");
  if (fight) fight->AllowUnitSelections();
  UIUtils::SetActive(m_closeAllBlockerGO, false);
}

// ConcedeCombat also uploads a duel that could not begin. The player loses trophies then.
void CombatHUDUI::AttackRefused() {
  const Ref<CombatHUDUI> self(this);
  const bool isDuel = m_locationInfo.Type == Location::LOCATIONTYPE::PVPTOWNS;
  const Ref<LocalizationText> text =
      isDuel ? New<LocalizationText>("Combat", "DuelRefused") : m_combatStartFailureMessage;
  QorvPlatformMessageBox::QorvOK(m_combatStartFailureTitle, text, [self] {
    if (self) self->ConcedeCombat(false);
  });
}

void CombatHUDUI::Animator_StartCombatComplete() {
  UIUtils::SetEnabled(m_animator, false);
  UIUtils::SetEnabled(m_clockAnimator, true);
  UIUtils::SetEnabled(m_starBarAnimator, true);
}

void CombatHUDUI::Animator_TurnOffOpponentPanel() {
  UIUtils::SetActive(m_OpponentPanelObj, false);
  UIUtils::SetActive(m_MeteorPanelObj, false);
}

// --- Leaving, and end of the fight ---

void CombatHUDUI::CloseUI(bool /*a_force*/) {
  if (m_tooManyRadiatedPromptGO && m_tooManyRadiatedPromptGO->Shown()) {
    HideTooManyRadiatedPrompt();
  } else if (!IsStartAnimationPlaying()) {
    ConcedeCombat(true);
  }
}

void CombatHUDUI::OnLeavingScouting() {
  if (CombatType() == CombatMode::SUPPLYRUN && m_overlayResourceBars) m_overlayResourceBars->SetResetOnDisable(true);
}

Ref<LocalizationText> CombatHUDUI::EndConfirmationText() const {
  return m_locationInfo.Type == Location::LOCATIONTYPE::REPLAY ? m_endReplayText : m_endPvEText;
}

void CombatHUDUI::HandleCombatEnding() {
  TurnOffTimer();
  SetHUDCombatTimerInSeconds(0, false);  // otherwise, the clock would warn again in the next frame
  if (m_battleSquadPanel) m_battleSquadPanel->HandleCombatEnding();
  UIUtils::SetEnabled(m_animator, true);
  // Moves the army bar off the screen, so that no more units can be deployed.
  UIUtils::SetTrigger(m_animator, "CombatOver");
  ChangeHUDMode(HUDMode::COMBAT_END);
}

void CombatHUDUI::OnCombatComplete(const CombatCompletionState& /*a_state*/) {
  const Location::LOCATIONTYPE type = m_locationInfo.Type;
  const bool staysInTown = type == Location::LOCATIONTYPE::OWNTOWN || type == Location::LOCATIONTYPE::REPLAY;
  if (staysInTown) EndMusic();
  HideBuildingPanels();
}

// --- Speed of replays ---

void CombatHUDUI::SetReplayControlVisibility(bool a_visible) {
  UIUtils::SetActive(m_replayControls, a_visible);
  if (a_visible) ShowSpeed(1);
}

void CombatHUDUI::ShowSpeed(int32_t a_rate) {
  UIUtils::SetActive(m_replayPauseGlow, false);
  UIUtils::SetActive(m_replayNormalSpeedButton, a_rate == 1);
  UIUtils::SetActive(m_replayX2SpeedButton, a_rate == 2);
  UIUtils::SetActive(m_replayX4SpeedButton, a_rate == 4);
}

int32_t CombatHUDUI::ShownSpeed() const {
  const auto isShown = [](const Ref<SceneObject>& a_caption) { return a_caption && a_caption->Active(); };
  return isShown(m_replayX4SpeedButton) ? 4 : isShown(m_replayX2SpeedButton) ? 2 : 1;
}

void CombatHUDUI::PlayFaster() {
  const int32_t speed = ShownSpeed();
  ChooseSpeed(speed == 4 ? 1 : speed * 2);
}

void CombatHUDUI::PlayPaused() {
  GameInstance* game = Current::Game();
  if (!game || !game->Logic) return;
  int32_t& rate = game->Logic->FrameRateMultiplier;
  if (rate != 0) {
    rate = 0;
    UIUtils::SetActive(m_replayPauseGlow, true);
  } else {
    rate = 1;  // ChooseSpeed() does not change the speed during a pause
    ChooseSpeed(ShownSpeed());
  }
  // Stops the warning of the clock during the pause.
  SetHUDCombatTimerInSeconds(0, rate != 0 && game->Combat->InCombat());
  ResetAnimators();
}

}  // namespace qorv
