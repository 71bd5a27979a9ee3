// Runs the tutorials, one at a time, and records which ones are complete. Tutorials are queued from m_startTutorials,
// by quests and by QueueTutorialResult. Each one waits for its predecessor and its start conditions.
//
// HasCompletedFinalInitialTutorial tells whether the player has finished the introduction, ActiveTutorial returns the
// tutorial that is running.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Button;
class ChallengeData;
class TutorialMissionPanel;
class TutorialSequence;

class TutorialManager final : public Component {
  QORV_TYPE(TutorialManager, Component)
 public:
  // The name of the routine that loads the town of a tutorial fight.
  static constexpr const char* c_loadTown = "LoadTown";

  TutorialManager();
  ~TutorialManager() override;

  static TutorialManager* Instance();  // null outside the game scene
  static bool HasInstance() { return Instance() != nullptr; }

  static TutorialSequence* ActiveTutorial();  // null if no tutorial is running
  bool IsTutorialActive(int32_t a_tutorialID) const;
  bool IsTutorialComplete(int32_t a_tutorialID) const;
  const std::vector<int32_t>& CompletedTutorials() const;
  int32_t FinalInitialTutorialID() const { return m_finalInitialTutorialID; }  // the last tutorial of the introduction
  bool HasCompletedFinalInitialTutorial() const { return IsTutorialComplete(FinalInitialTutorialID()); }
  static bool IsTrained() { return HasInstance() && Instance()->HasCompletedFinalInitialTutorial(); }

  float SecondsSinceLastTutorial() const;  // since the end of the last tutorial; infinite if there was none
  int32_t LastTutorialID() const { return m_lastTutorialID; }

  // Must be called when the player's data has been loaded. Completed tutorials are stored in a_record.
  void Initialize(Ref<ChallengeData> a_record);
  // Uses the given list instead of a player's record. Completed tutorials are also added to the current player's
  // record.
  void Initialize(std::vector<int32_t> a_completedTutorials);
  // The caller must make sure that the tutorial is not complete yet.
  void QueueTutorial(Ref<TutorialSequence> a_tutorial);
  // Does nothing if the tutorial is already complete. Otherwise raises TutorialPort::OnTutorialMarkedComplete at the
  // end.
  void MarkTutorialComplete(int32_t a_id);
  void AbortTutorial(TutorialSequence* a_tutorial);
  // Removes all queued tutorials. The active one continues.
  void ResetTutorialManager();
  // Ends all tutorials and enables everything that they have disabled. Called before the player's data is loaded again.
  void AbortAll();

  // The parent of all screens, below which steps search for controls.
  SceneObject* TutorialTransform() const { return m_tutorialTransform.Get(); }
  // Buttons that ButtonInteractableAction does not disable.
  const std::vector<Ref<Button>>& AlwaysOnButtons() const { return m_alwaysOnButtons; }
  float AudioFadeTime() const { return m_audioFadeTime; }
  int32_t ProgressBarTID() const { return m_progressBarTID; }
  int32_t MissionPanelTID() const { return m_missionPanelTID; }
  TutorialMissionPanel* InstantiateMissionPanel();

  bool ForceNonCitizensInTown = false;  // true while LoadAlternateTownResult creates its town
  bool Initialized = false;             // true after the first check of the queued tutorials
  Ref<TutorialMissionPanel> MissionPanel;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  class Port;  // implements TutorialPort, the interface for the simulation

  std::vector<int32_t>& Completed();
  void QueueStartTutorials();
  void HideOverdueLoadingScreen();
  bool IsWaiting(const Ref<TutorialSequence>& a_tutorial) const;
  Routine UpdateTutorials();
  void EndActive();

  // Set by the .scene file.
  Ref<SceneObject> m_tutorialTransform;
  int32_t m_finalInitialTutorialID = 1000;
  std::vector<Ref<TutorialSequence>> m_startTutorials;
  std::vector<Ref<Button>> m_alwaysOnButtons;
  float m_audioFadeTime = 0.25f;
  int32_t m_progressBarTID = 0;
  int32_t m_missionPanelTID = 0;

  Ref<ChallengeData> m_record;                // holds the completed tutorials; null: m_completedTutorials is used
  std::vector<int32_t> m_completedTutorials;  // only used if m_record is null
  std::vector<Ref<TutorialSequence>> m_queuedTutorials;
  std::vector<Ref<TutorialSequence>> m_futureTutorials;  // waiting for their predecessor to be completed
  Ref<TutorialSequence> m_activeTutorial;
  bool m_updateTutorials = false;  // true while UpdateTutorials runs
  std::optional<double> m_lastTutorialEnd;
  int32_t m_lastTutorialID = 0;
  bool m_hasStartedTutorial = false;
  // True if no tutorial could start; the final initial tutorial then counts as complete until the game is restarted.
  bool m_isGivenUp = false;
  float m_loadingScreenSeconds = 0;  // seconds that a new player has waited behind the loading screen
};

}  // namespace qorv
