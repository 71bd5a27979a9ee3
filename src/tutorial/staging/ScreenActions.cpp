/*
 * Runs tutorial steps that change live screens. CanStart looks for the screen or control that a
 * step needs and refuses while it is missing. Start looks again or tests the result, because a
 * screen can close between the two calls. Some steps take longer than one call: they start a
 * routine or pass a callback that holds a Ref to the step and sets the flag that CheckResult
 * reads. Temporary changes, such as another text on a label or the cinematic HUD, are undone in
 * CleanUp.
 */
#include "tutorial/staging/ScreenActions.h"

#include "client/combat/TargetIndicatorManager.h"
#include "client/sound/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "platform/scene/GameObject_Extension.h"
#include "platform/tasks/Runnable.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/blocking/NamedParts.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/CombatTimerUI.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/flow/FightScreens.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/tutorial/TutorialMissionPanel.h"

namespace qorv {

QORV_DESCRIBE(SetButtonInteractionStateAction) {
  QORV_FIELDS(m_buttonNames, m_interactable);
}
QORV_DESCRIBE(ChangeLocalizedTextAction) {
  QORV_FIELDS(m_textChangeTarget, m_textToChangeTo);
}
QORV_DESCRIBE(ShowTapToContinueAction) {
  QORV_FIELDS(m_showTapToContinue, m_showSkipButton);
}
QORV_DESCRIBE(AudioEventAction) {
  QORV_FIELDS(m_eventName);
}
QORV_DESCRIBE(AnimateAttackerHUDArsenalBtnAction) {}
QORV_DESCRIBE(KeepTargetBangAliveAction) {}
QORV_DESCRIBE(ShowUnlockSafePromptAction) {
  QORV_FIELDS(m_show);
}
QORV_DESCRIBE(ManageTownButtonsAction) {
  QORV_FIELDS(m_showShop, m_showPvP, m_showLog, m_showMap, m_showVault, m_showSocial, m_showOptions, m_showLibrary,
              m_showChat, m_showMissions, m_showMove, m_showNewspaper);
}
QORV_DESCRIBE(PlayScoutingTimerRevealAction) {}
QORV_DESCRIBE(UpdateTutorialMissionPanel) {
  QORV_FIELDS(m_newMissionText, m_progress, m_finalMission);
}
QORV_DESCRIBE(SortCrystalSlotsAction) {
  QORV_FIELDS(m_citID);
}

// --- Named controls ---

bool SetButtonInteractionStateAction::CanStart() {
  // Waits until all named buttons exist, so that Start does not set some and miss others that load
  // later.
  return AreAllThere<Button>(m_buttonNames);
}
void SetButtonInteractionStateAction::Start() {
  for (Button* button : FindAllNamed<Button>(m_buttonNames)) UIUtils::SetInteractive(button, m_interactable);
}

ChangeLocalizedTextAction::ChangeLocalizedTextAction() = default;
ChangeLocalizedTextAction::~ChangeLocalizedTextAction() = default;

bool ChangeLocalizedTextAction::CanStart() {
  // The label is hidden after the first call, and hidden objects cannot be found by name.
  if (m_elementToChange) return true;
  const SceneObject* object = GameObject_Extension::FindOrFindClone(m_textChangeTarget);
  m_elementToChange = object ? object->Get<LocalizedText>() : nullptr;
  UIUtils::SetActive(m_elementToChange, false);
  return m_elementToChange != nullptr;
}
void ChangeLocalizedTextAction::Start() {
  if (!m_elementToChange) return;
  // Read before the routine replaces it, since CleanUp needs it to put the label back.
  m_oldText = m_elementToChange->GetLocalizationText();
  Runnable::Run(WaitToRefresh(m_elementToChange, m_textToChangeTo), "WaitToRefresh");
}
// Serves both ways: Start passes the new text and CleanUp the old one. The routine is static and
// holds its own Refs, because CleanUp empties the members of the step. The label can be destroyed
// during the wait, so it is tested afterwards. It is shown last, or the previous text could be
// visible for a moment.
Routine ChangeLocalizedTextAction::WaitToRefresh(Ref<LocalizedText> a_label, Ref<LocalizationText> a_text) {
  co_await EndOfFrame();
  if (!a_label) co_return;
  a_label->SetLocalizationText(a_text.Get());
  a_label->RefreshText();
  UIUtils::SetActive(a_label, true);
}
void ChangeLocalizedTextAction::CleanUp() {
  // Both members are emptied first. A second CleanUp then finds no label and returns, and the next
  // CanStart searches by name again instead of taking its early exit.
  const Ref<LocalizedText> label = std::exchange(m_elementToChange, nullptr);
  const Ref<LocalizationText> text = std::exchange(m_oldText, nullptr);
  if (!label) return;
  UIUtils::SetActive(label, false);
  Runnable::Run(WaitToRefresh(label, text), "WaitToRefresh");
}

// --- Prompts and sounds ---

bool ShowTapToContinueAction::CanStart() {
  return Screens::Flow();
}
void ShowTapToContinueAction::Start() {
  // CanStart asks only for the flow, so the fight screens may be missing here. The step then shows
  // nothing.
  if (!Screens::Fight()) return;
  Screens::Fight()->ShowCinematicHUD();
  CinematicHUDUI* hud = Screens::Fight()->CinematicHUD();
  if (!hud) return;
  hud->SkipBtnActive(m_showSkipButton);
  hud->ShowTapToContinue(m_showTapToContinue);
  hud->EnableWorldInteractionBlocker(false);
}
void ShowTapToContinueAction::CleanUp() {
  if (FightScreens* fight = Screens::Fight()) fight->DestroyCinematicHUD();
}

bool AudioEventAction::CanStart() {
  // With an empty event name the step cannot start at all.
  return AudioManager::HasInstance() && !m_eventName.empty();
}
void AudioEventAction::Start() {
  if (AudioManager::HasInstance()) AudioManager::Instance()->FireEvent(m_eventName);
}

// --- Screens ---

static CombatHUDUI* FightHUD() {
  CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  // A HUD that exists but is not running counts as missing, so callers need only one null test.
  return hud && hud->Running() ? hud : nullptr;
}
bool AnimateAttackerHUDArsenalBtnAction::CanStart() {
  return FightHUD();
}
void AnimateAttackerHUDArsenalBtnAction::Start() {
  m_revealed = false;
  if (CombatHUDUI* hud = FightHUD()) hud->SetSwapToggleBtnActive(false);
  Runnable::Run(RevealCR(this), "AnimWaitingForGooTransitionClosed");
}
// The Ref keeps the step alive while the routine waits. The HUD is looked up after the wait, since
// the one from Start may be gone by then. m_revealed is set even without a HUD, or CheckResult
// would stay InProgress.
Routine AnimateAttackerHUDArsenalBtnAction::RevealCR(Ref<AnimateAttackerHUDArsenalBtnAction> a_self) {
  while (LoadingScreen::IsShown()) co_await NextFrame();
  if (CombatHUDUI* hud = FightHUD()) hud->PlaySwapToggleBtnRevealAnim();
  a_self->m_revealed = true;
}

bool KeepTargetBangAliveAction::CanStart() {
  const TargetIndicatorManager* marks = TargetIndicatorManager::Instance();
  return marks && marks->TargetIndicatorActive();
}
void KeepTargetBangAliveAction::Start() {
  if (TargetIndicatorManager* marks = TargetIndicatorManager::Instance()) marks->PersistTargetBang(true);
}
void KeepTargetBangAliveAction::CleanUp() {
  if (TargetIndicatorManager* marks = TargetIndicatorManager::Instance()) marks->PersistTargetBang(false);
}

static LocksmithPanel* Locksmith() {
  const TownHUDUI* hud = Screens::TownHUD();
  const Ref<LocksmithPanel> panel = hud ? hud->GetLocksmithPanel() : nullptr;
  // The panel must be running, not just exist, before its prompts are touched.
  return panel && panel->Running() ? panel.Get() : nullptr;
}
bool ShowUnlockSafePromptAction::CanStart() {
  return Locksmith();
}
void ShowUnlockSafePromptAction::Start() {
  if (!Locksmith()) return;
  // Not symmetric: true has the panel update its prompts, while false hides them outright.
  m_show ? Locksmith()->UpdateUnlockPrompts() : Locksmith()->ShowUnlockPrompts(false);
}

bool SortCrystalSlotsAction::CanStart() {
  return TutorialTargets::Crystals();
}
void SortCrystalSlotsAction::Start() {
  const TownInstance* town = Current::PlayerTown();
  CitizenData* unit = town ? town->Data->GetCitizenDataByID(m_citID) : nullptr;
  // Without a town, or if no citizen is found for the ID, the list keeps its order.
  if (unit && TutorialTargets::Crystals()) TutorialTargets::Crystals()->SortUnitToTop(unit);
}

bool ManageTownButtonsAction::CanStart() {
  return Screens::TownHUD();
}
// The parameters differ from the fields: m_showVault is passed for the battle button, and options come before social.
void ManageTownButtonsAction::Start() {
  if (TownHUDUI* hud = Screens::TownHUD()) {
    // All twelve arguments are bool, so the compiler does not notice two that are swapped. A new
    // flag must go to the position of its parameter in SetTownButtonsActive.
    hud->SetTownButtonsActive(m_showShop, m_showPvP, m_showLog, m_showMap, m_showVault, m_showOptions, m_showSocial,
                              m_showLibrary, m_showChat, m_showMissions, m_showMove, m_showNewspaper);
  }
}

PlayScoutingTimerRevealAction::PlayScoutingTimerRevealAction() = default;
PlayScoutingTimerRevealAction::~PlayScoutingTimerRevealAction() = default;

// Also stores the animator, which is required, and the fade group, which is optional. Unlike in
// FightHUD, the combat HUD need not be running.
bool PlayScoutingTimerRevealAction::CanStart() {
  const CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  if (!hud || !hud->TimerUI()) return false;
  const SceneObject& timer = hud->TimerUI()->Owner();
  m_animator = timer.GetInChildren<Animator>(true);
  m_cg = timer.Get<FadeGroup>();
  return m_animator != nullptr;
}
void PlayScoutingTimerRevealAction::Start() {
  m_revealed = false;
  // Keeps the timer invisible until the loading screen is gone.
  if (m_cg) m_cg->SetOpacity(0);
  Runnable::Run(WaitForGooTransitionToClose(this), "WaitForGooTransitionToClose");
}
Routine PlayScoutingTimerRevealAction::WaitForGooTransitionToClose(Ref<PlayScoutingTimerRevealAction> a_self) {
  while (LoadingScreen::IsShown()) co_await NextFrame();
  if (a_self->m_cg) a_self->m_cg->SetOpacity(1);  // the animator does not set it again if it has already played
  UIUtils::SetEnabled(a_self->m_animator, true);
  a_self->m_revealed = true;
}

// --- Mission panel ---

UpdateTutorialMissionPanel::UpdateTutorialMissionPanel() = default;
UpdateTutorialMissionPanel::~UpdateTutorialMissionPanel() = default;

bool UpdateTutorialMissionPanel::CanStart() {
  return TutorialManager::HasInstance();
}
void UpdateTutorialMissionPanel::Start() {
  // Reset before MissionComplete is called, since the callback sets it and might run at once.
  m_updateComplete = false;
  TutorialManager* tutorials = TutorialManager::Instance();
  m_panel = tutorials ? tutorials->MissionPanel : nullptr;
  if (m_panel) {
    UIUtils::SetActive(m_panel, true);
    m_panel->SetIdleState();
  } else {
    m_panel = TutorialTargets::MakeMissionPanel();
    if (!m_panel) {
      // Without a panel no callback will come, so the step has to finish here.
      m_updateComplete = true;
      return;
    }
  }
  // The Ref in the callback keeps the step alive until the panel reports that it is done.
  m_panel->MissionComplete(m_newMissionText, m_finalMission,
                           [self = Ref<UpdateTutorialMissionPanel>(this)] { self->m_updateComplete = true; });
  m_panel->SetProgessLevel(m_progress, nullptr);
}

}  // namespace qorv
