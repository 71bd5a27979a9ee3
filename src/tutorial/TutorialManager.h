// Runs the tutorials one after the other, and knows which are done.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/instances/Singleton.h"

namespace qorv {

class TutorialSequence;

class TutorialManager final : public MonoSingleton<TutorialManager> {
  QORV_TYPE(TutorialManager, MonoSingleton<TutorialManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
  static bool HasInstance();

  // The running one; may be none.
  TutorialSequence* ActiveTutorial() const;
  bool IsTutorialActive(int32_t a_tutorialID) const;
  bool IsTutorialComplete(int32_t a_tutorialID) const;
  const std::vector<int32_t>& CompletedTutorials() const { return m_completedTutorials; }
  int32_t FinalInitialTutorialID() const { return 1000; }  // the last one of a new player
  bool HasCompletedFinalInitialTutorial() const { return IsTutorialComplete(FinalInitialTutorialID()); }
  float AudioFadeTime() const { return 0.25f; }

  bool ForceNonCitizensInTown = false;  // while a tutorial's own town is built

  void Initialize(const std::vector<int32_t>& a_completedTutorials);
  void QueueTutorial(Ref<TutorialSequence> a_tutorial);
  void MarkTutorialComplete(int32_t a_id);
  void AbortTutorial(TutorialSequence* a_tutorial);
  void ResetTutorialManager();

 private:
  std::vector<int32_t> m_completedTutorials{1000};  // there are none yet that a new player could be led through
};

}  // namespace qorv
