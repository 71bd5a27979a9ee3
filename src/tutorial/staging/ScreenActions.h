// Steps that change what screens show: a text, what can be tapped, the prompt to go on, a button that comes in. All of
// them succeed at once; what they undo, they undo when their list ends.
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

// The buttons on or below the objects of these names. They stay so after the step.
class SetButtonInteractionStateAction : public StatefulAction {
  QORV_TYPE(SetButtonInteractionStateAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_buttonNames;  // empty ones do not count
  bool m_interactable = false;
};

// The label of that name shows another text meanwhile. It is hidden from the moment in which the step could start.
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

// What lies over a cinematic lies over the game.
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

// The button of the combat HUD that exchanges the army comes in as soon as no loading screen is shown. The step waits
// for it.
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

// The mark on what a unit would attack does not fade.
class KeepTargetBangAliveAction : public StatefulAction {
  QORV_TYPE(KeepTargetBangAliveAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

// On the locksmith's slots: that a safe can be opened.
class ShowUnlockSafePromptAction : public StatefulAction {
  QORV_TYPE(ShowUnlockSafePromptAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  bool m_show = false;
};

// In the open inventory of crystals.
class SortCrystalSlotsAction : public StatefulAction {
  QORV_TYPE(SortCrystalSlotsAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  int32_t m_citID = 0;
};

// Those that are set are shown, the others not, until something else changes them.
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

// The clock before a fight comes in as soon as no loading screen is shown. The step waits for it.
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

// What the player was to do is done; the panel says so, then shows what comes next. The step waits for it.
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
  bool m_finalMission = false;  // the panel goes

  Ref<TutorialMissionPanel> m_panel;
  bool m_updateComplete = false;
};

}  // namespace qorv
