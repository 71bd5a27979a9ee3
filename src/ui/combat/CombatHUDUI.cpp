#include "ui/combat/CombatHUDUI.h"

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/sound/AudioManager.h"
#include "client/sound/SoundGroup.h"
#include "client/start/QorvSimClient.h"
#include "client/world/POIInfoView.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/combat/BattleRecordPvP.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/TownArmyList.h"
#include "ui/base/QorvPlatformMessageBox.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDEnergyBar.h"
#include "ui/combat/RecoveryTimer.h"
#include "ui/flow/FlowServices.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/MoveToTargetController.h"
#include "ui/hud/OverlayResourceBars.h"

namespace qorv {

QORV_DESCRIBE(CombatHUDUI) {
  type.Add("m_startPrompt", &Self::m_startPrompt);
  type.Add("m_retreatBtnCG", &Self::m_retreatBtnCG);
  type.Add("m_retreatBtn_retreatView", &Self::m_retreatBtn_retreatView);
  type.Add("m_retreatBtn_backView", &Self::m_retreatBtn_backView);
  type.Add("m_OpponentPanelObj", &Self::m_OpponentPanelObj);
  type.Add("m_oppTownNameText", &Self::m_oppTownNameText);
  type.Add("m_oppTownTierText", &Self::m_oppTownTierText);
  type.Add("m_oppELOText", &Self::m_oppELOText);
  type.Add("m_oppELOObj_yPosWGuildIcon", &Self::m_oppELOObj_yPosWGuildIcon);
  type.Add("m_oppELOObj_yPosWOGuildIcon", &Self::m_oppELOObj_yPosWOGuildIcon);
  type.Add("m_oppGuildPanel", &Self::m_oppGuildPanel);
  type.Add("m_oppGuildNameText", &Self::m_oppGuildNameText);
  type.Add("m_oppGuildIcon", &Self::m_oppGuildIcon);
  type.Add("m_MeteorPanelObj", &Self::m_MeteorPanelObj);
  type.Add("m_meteorTownNameText", &Self::m_meteorTownNameText);
  type.Add("m_meteorLevelText", &Self::m_meteorLevelText);
  type.Add("m_poiRewardView", &Self::m_poiRewardView);
  type.Add("m_EnergyBar", &Self::m_EnergyBar);
  type.Add("m_armyAttachPoint", &Self::m_armyAttachPoint);
  type.Add("m_deploymentSound", &Self::m_deploymentSound);
  type.Add("m_swapBtnObj", &Self::m_swapBtnObj);
  type.Add("m_swapBtnGlow", &Self::m_swapBtnGlow);
  type.Add("m_tooManyRadiatedPromptGO", &Self::m_tooManyRadiatedPromptGO);
  type.Add("m_tooManyRadiatedCostTxt", &Self::m_tooManyRadiatedCostTxt);
  type.Add("m_tooManyRadiatedCleanseButton", &Self::m_tooManyRadiatedCleanseButton);
  type.Add("m_radiatedCurrencyLayoutTransform", &Self::m_radiatedCurrencyLayoutTransform);
  type.Add("m_closeAllBlockerGO", &Self::m_closeAllBlockerGO);
  type.Add("m_usePowerPrompt", &Self::m_usePowerPrompt);
  type.Add("m_unitCountText", &Self::m_unitCountText);
  type.Add("m_starsObj", &Self::m_starsObj);
  type.Add("m_starBarAnimator", &Self::m_starBarAnimator);
  type.Add("m_Stars", &Self::m_Stars);
  type.Add("m_EmptyStars", &Self::m_EmptyStars);
  type.Add("m_requiredStarSprite", &Self::m_requiredStarSprite);
  type.Add("m_notRequiredStarSprite", &Self::m_notRequiredStarSprite);
  type.Add("m_winConditionText", &Self::m_winConditionText);
  type.Add("m_starTextAnimationTIDs", &Self::m_starTextAnimationTIDs);
  type.Add("m_starTextParent", &Self::m_starTextParent);
  type.Add("m_timerScript", &Self::m_timerScript);
  type.Add("m_clockAnimator", &Self::m_clockAnimator);
  type.Add("m_timeFullTimeText", &Self::m_timeFullTimeText);
  type.Add("m_timeRemainingText", &Self::m_timeRemainingText);
  type.Add("m_timeRemainingBG", &Self::m_timeRemainingBG);
  type.Add("m_closeButton", &Self::m_closeButton);
  type.Add("m_overlayResourceBars", &Self::m_overlayResourceBars);
  type.Add("m_endReplayText", &Self::m_endReplayText);
  type.Add("m_endPvEText", &Self::m_endPvEText);
  type.Add("m_combatStartFailureTitle", &Self::m_combatStartFailureTitle);
  type.Add("m_combatStartFailureMessage", &Self::m_combatStartFailureMessage);
  type.Add("m_resumeTownAudioTrigger", &Self::m_resumeTownAudioTrigger);
  type.Add("m_replayPauseGlow", &Self::m_replayPauseGlow);
  type.Add("m_replayNormalSpeedButton", &Self::m_replayNormalSpeedButton);
  type.Add("m_replayX2SpeedButton", &Self::m_replayX2SpeedButton);
  type.Add("m_replayX4SpeedButton", &Self::m_replayX4SpeedButton);
  type.Method("Animator_StartCombatComplete", &Self::Animator_StartCombatComplete).With(New<AwaitedCall>());
  type.Method("Animator_TurnOffOpponentPanel", &Self::Animator_TurnOffOpponentPanel);
}

Event<int32_t, bool> CombatHUDUI::OnDeployEnergyChange;
bool CombatHUDUI::CSREnergyAlwaysFull = false;
Ref<BattleRecordPvP> CombatHUDUI::PvPReplayRecord;

CombatHUDUI::CombatHUDUI() = default;
CombatHUDUI::~CombatHUDUI() = default;

// --- Life ---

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
  if (AssetCacher* cacher = AssetCacher::Instance()) {
    for (const int32_t id : m_starTextAnimationTIDs) cacher->CacheAsset(id);
  }
  for (const Ref<Picture>& star : m_EmptyStars) UIUtils::SetActive(star, true);
  for (const Ref<Picture>& star : m_Stars) UIUtils::SetActive(star, false);
  UIUtils::SetActive(m_EnergyBar, true);
}

void CombatHUDUI::OnDisabled() {
  if (m_locationInfo.Type == Location::LOCATIONTYPE::OWNTOWN && AudioManager::HasInstance()) {
    AudioManager::Instance()->FireEvent(m_resumeTownAudioTrigger);
  }
  BattleHUD::OnDisabled();
}

void CombatHUDUI::OnDestroyed() {
  CombatManager::OnCombatComplete.Remove(this, &CombatHUDUI::OnCombatComplete);
  if (Mode() == HUDMode::SCOUTING) UnRegisterScoutingModeListeners();
  BattleHUD::OnDestroyed();
}

void CombatHUDUI::OnFrame() {
  const InputManager* input = InputManager::Instance();
  UIUtils::SetInteractive(m_closeButton, !input || !input->ExternalDraggedObject());
  WatchCountdown();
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

// --- The attack ---

void CombatHUDUI::ClickedOnAttackButton() {
  if (m_retreatBtnCG) m_retreatBtnCG->SetInteractive(false);
  TownArmyList* army = QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance()->ArmyList() : nullptr;
  if (army && !army->IsListValid()) {
    GenerateWarningNeedMoreNonRadiatedTroops();
    if (m_retreatBtnCG) m_retreatBtnCG->SetInteractive(true);
    return;
  }
  Attack();
}

void CombatHUDUI::CanAffordItSoStartCombat() {
  QorvUICentralizer* flow = QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
  if (flow) flow->CombatStarting();
  if (CombatManager* combat = Combat()) {
    combat->SetLocation(m_locationInfo);
    combat->DeclareAttack();
  }
  SetHUDCombatTimerInSeconds(0, false);
  ChangeHUDMode(HUDMode::DEPLOY_AND_COMBAT);
  SetRemainingDeployEnergy(FixedValue(StartingEnergy()), true, true);
  UIUtils::SetTrigger(m_animator, "StartCombat");
  if (flow) flow->AllowUnitSelections();
  UIUtils::SetActive(m_closeAllBlockerGO, false);
}

void CombatHUDUI::AttackRefused() {
  const Ref<CombatHUDUI> self(this);
  QorvPlatformMessageBox::QorvOK(m_combatStartFailureTitle, m_combatStartFailureMessage, [self] {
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

// --- Leaving, and the end of the fight ---

void CombatHUDUI::CloseUI(bool /*a_force*/) {
  if (m_tooManyRadiatedPromptGO && m_tooManyRadiatedPromptGO->Shown()) {
    HideTooManyRadiatedPrompt();
  } else if (!IsStartAnimationPlaying()) {
    ConcedeCombat(true);
  }
}

void CombatHUDUI::WhenLeavingScouting() {
  if (CombatType() == CombatMode::SUPPLYRUN && m_overlayResourceBars) m_overlayResourceBars->SetResetOnDisable(true);
}

Ref<LocalizationText> CombatHUDUI::EndQuestion() const {
  return m_locationInfo.Type == Location::LOCATIONTYPE::REPLAY ? m_endReplayText : m_endPvEText;
}

void CombatHUDUI::HandleCombatEnding() {
  TurnOffTimer();
  if (m_battleSquadPanel) m_battleSquadPanel->HandleCombatEnding();
  ChangeHUDMode(HUDMode::COMBAT_END);
}

void CombatHUDUI::OnCombatComplete(const CombatCompletionState& /*a_state*/) {
  const Location::LOCATIONTYPE type = m_locationInfo.Type;
  const bool staysInTown = type == Location::LOCATIONTYPE::OWNTOWN || type == Location::LOCATIONTYPE::REPLAY;
  if (staysInTown && AudioManager::HasInstance()) {
    AudioManager::Instance()->StopMusic("PlaylistController_Combat");
    AudioManager::Instance()->StartMusic("Explore_Idle", "PlaylistController_Idle", true);
  }
  HideBuildingPanels();
}

// --- The speed of replays ---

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

void CombatHUDUI::PlayPaused() {
  GameInstance* game = FlowServices::Game();
  if (!game || !game->Logic) return;
  int32_t& rate = game->Logic->FrameRateMultiplier;
  if (rate != 0) {
    rate = 0;
    UIUtils::SetActive(m_replayPauseGlow, true);
  } else {
    rate = 1;  // before the speed is chosen again, which is refused during a pause
    if (m_replayNormalSpeedButton && m_replayNormalSpeedButton->Active()) {
      PlayNormalSpeed();
    } else if (m_replayX2SpeedButton && m_replayX2SpeedButton->Active()) {
      PlayX2();
    } else if (m_replayX4SpeedButton && m_replayX4SpeedButton->Active()) {
      PlayX4();
    }
  }
  ResetAnimators();
}

}  // namespace qorv
