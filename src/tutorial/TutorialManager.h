// Runs the tutorials, one at a time, and knows which are done. They come from its own list, from quests, and from
// results that name one; each waits for the one before it and for its own conditions. Much of the client asks here
// whether a new player is through (HasCompletedFinalInitialTutorial), or is being taught right now (ActiveTutorial).
//
// On an object of the game scene; none before that.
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
  static constexpr const char* c_loadTown = "LoadTown";  // the routine that leads a player into a lesson's fight

  TutorialManager();
  ~TutorialManager() override;

  static TutorialManager* Instance();
  static bool HasInstance() { return Instance() != nullptr; }

  static TutorialSequence* ActiveTutorial();  // may be none
  bool IsTutorialActive(int32_t a_tutorialID) const;
  bool IsTutorialComplete(int32_t a_tutorialID) const;
  const std::vector<int32_t>& CompletedTutorials() const;
  int32_t FinalInitialTutorialID() const { return m_finalInitialTutorialID; }  // the last one of a new player
  bool HasCompletedFinalInitialTutorial() const { return IsTutorialComplete(FinalInitialTutorialID()); }
  static bool IsTrained() { return HasInstance() && Instance()->HasCompletedFinalInitialTutorial(); }

  float SecondsSinceTaught() const;  // since the last one ended; endless before the first
  int32_t LastTaught() const { return m_lastTaught; }

  // The player's record has come. Its list is shared: what is completed from now on stands in it.
  void Initialize(Ref<ChallengeData> a_record);
  // With a list of one's own. The player's record learns of completions all the same.
  void Initialize(std::vector<int32_t> a_completedTutorials);
  // Whoever calls it makes sure that it is not complete.
  void QueueTutorial(Ref<TutorialSequence> a_tutorial);
  // Raises TutorialPort::OnTutorialMarkedComplete in the end.
  void MarkTutorialComplete(int32_t a_id);
  void AbortTutorial(TutorialSequence* a_tutorial);
  // Forgets all that wait.
  void ResetTutorialManager();
  // The player is loaded anew: all end at once, and what they have switched off works again.
  void BreakOff();

  // Below it lie all screens; steps look for their controls there.
  SceneObject* TutorialTransform() const { return m_tutorialTransform.Get(); }
  // Never switched off.
  const std::vector<Ref<Button>>& AlwaysOnButtons() const { return m_alwaysOnButtons; }
  float AudioFadeTime() const { return m_audioFadeTime; }
  int32_t ProgressBarTID() const { return m_progressBarTID; }
  int32_t MissionPanelTID() const { return m_missionPanelTID; }
  TutorialMissionPanel* InstantiateMissionPanel();

  bool ForceNonCitizensInTown = false;  // while a tutorial's own town is built
  bool Initialized = false;             // all that could start at once has been tried
  Ref<TutorialMissionPanel> MissionPanel;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  class Port;  // speaks for it to the simulation

  std::vector<int32_t>& Completed();
  void QueueStartTutorials();
  void PartClouds();
  bool IsWaiting(const Ref<TutorialSequence>& a_tutorial) const;
  Routine UpdateTutorials();
  void EndActive();

  // Set in the content.
  Ref<SceneObject> m_tutorialTransform;
  int32_t m_finalInitialTutorialID = 1000;
  std::vector<Ref<TutorialSequence>> m_startTutorials;
  std::vector<Ref<Button>> m_alwaysOnButtons;
  float m_audioFadeTime = 0.25f;
  int32_t m_progressBarTID = 0;
  int32_t m_missionPanelTID = 0;

  Ref<ChallengeData> m_record;                // whose list counts; none: the own one
  std::vector<int32_t> m_completedTutorials;  // the own one
  std::vector<Ref<TutorialSequence>> m_queuedTutorials;
  std::vector<Ref<TutorialSequence>> m_futureTutorials;  // until the one before them is complete
  Ref<TutorialSequence> m_activeTutorial;
  bool m_updateTutorials = false;  // the routine runs
  std::optional<float> m_taughtUntil;
  int32_t m_lastTaught = 0;
  bool m_hasTaught = false;  // one has started
  bool m_isGivenUp = false;  // none can start: in this run the last one counts as complete
  float m_behindClouds = 0;  // seconds
};

}  // namespace qorv
