// Steps that change a screen, for example the text of a label, the state of buttons or the visibility of a prompt. Most
// of them succeed immediately.
#pragma once

#include <string>
#include <vector>

#include "localisation/LocalizationText.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class Animator;
class FadeGroup;
class LocalizedText;
class Routine;
class TutorialMissionPanel;

// Enables or disables the buttons on or below the named objects. They stay like this after the step.
class SetButtonInteractionStateAction : public StatefulAction {
  QORV_TYPE(SetButtonInteractionStateAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_buttonNames;  // empty names are ignored
  bool m_interactable = false;
};

// Changes the text of a label while its StatefulActionList runs. The label is hidden from the first successful CanStart
// until it shows the new text.
class ChangeLocalizedTextAction : public StatefulAction {
  QORV_TYPE(ChangeLocalizedTextAction, StatefulAction)
 public:
  ChangeLocalizedTextAction();
  ~ChangeLocalizedTextAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  static Routine WaitToRefresh(Ref<LocalizedText> a_label, Ref<LocalizationText> a_text);

  std::string m_textChangeTarget;
  Ref<LocalizationText> m_textToChangeTo = New<LocalizationText>();

  Ref<LocalizedText> m_elementToChange;
  Ref<LocalizationText> m_oldText;
};

// Shows the CinematicHUDUI outside of cinematics, with its prompt to continue or its skip button.
class ShowTapToContinueAction : public StatefulAction {
  QORV_TYPE(ShowTapToContinueAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  bool m_showTapToContinue = false;
  bool m_showSkipButton = false;
};

class AudioEventAction : public StatefulAction {
  QORV_TYPE(AudioEventAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::string m_eventName;
};

// Reveals the button of the combat HUD that swaps the army, as soon as no loading screen is shown. The step succeeds
// after that.
class AnimateAttackerHUDArsenalBtnAction : public StatefulAction {
  QORV_TYPE(AnimateAttackerHUDArsenalBtnAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_revealed ? Succeeded : InProgress; }
  void CleanUp() override { m_revealed = false; }

 private:
  static Routine RevealCR(Ref<AnimateAttackerHUDArsenalBtnAction> a_self);

  bool m_revealed = false;
};

// Keeps the mark on a unit's target from fading out while the StatefulActionList of this step runs.
class KeepTargetBangAliveAction : public StatefulAction {
  QORV_TYPE(KeepTargetBangAliveAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

// Shows or hides the prompts at the locksmith's slots that a safe can be unlocked.
class ShowUnlockSafePromptAction : public StatefulAction {
  QORV_TYPE(ShowUnlockSafePromptAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  bool m_show = false;
};

// Moves a unit to the top of the list in the crystal inventory.
class SortCrystalSlotsAction : public StatefulAction {
  QORV_TYPE(SortCrystalSlotsAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  int32_t m_citID = 0;
};

// Shows the buttons whose flags are set and hides the others. They stay like this after the step.
class ManageTownButtonsAction : public StatefulAction {
  QORV_TYPE(ManageTownButtonsAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  bool m_showShop = false;
  bool m_showPvP = false;
  bool m_showLog = false;
  bool m_showMap = false;
  bool m_showVault = false;
  bool m_showSocial = false;
  bool m_showOptions = false;
  bool m_showLibrary = false;
  bool m_showChat = false;
  bool m_showMissions = false;
  bool m_showMove = false;
  bool m_showNewspaper = false;
};

// Reveals the timer of the scouting phase as soon as no loading screen is shown. The step succeeds after that.
class PlayScoutingTimerRevealAction : public StatefulAction {
  QORV_TYPE(PlayScoutingTimerRevealAction, StatefulAction)
 public:
  PlayScoutingTimerRevealAction();
  ~PlayScoutingTimerRevealAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_revealed ? Succeeded : InProgress; }

 private:
  static Routine WaitForGooTransitionToClose(Ref<PlayScoutingTimerRevealAction> a_self);

  Ref<Animator> m_animator;
  Ref<FadeGroup> m_cg;
  bool m_revealed = false;
};

// Marks the current task in the panel as complete, then shows the next one. The step waits for the animation.
class UpdateTutorialMissionPanel : public StatefulAction {
  QORV_TYPE(UpdateTutorialMissionPanel, StatefulAction)
 public:
  UpdateTutorialMissionPanel();
  ~UpdateTutorialMissionPanel() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_updateComplete ? Succeeded : InProgress; }
  void CleanUp() override { m_updateComplete = false; }

 private:
  Ref<LocalizationText> m_newMissionText = New<LocalizationText>();
  int32_t m_progress = 0;
  bool m_finalMission = false;  // there is no next task, and the panel closes

  Ref<TutorialMissionPanel> m_panel;
  bool m_updateComplete = false;
};

}  // namespace qorv
