// A tutorial: its start conditions and its steps. TutorialManager runs it and records its completion.
#pragma once

#include "engine/content/Asset.h"
#include "tutorial/StatefulActionList.h"

namespace qorv {

class TutorialSequence final : public DataAsset {
  QORV_TYPE(TutorialSequence, DataAsset)
 public:
  int32_t ID() const { return m_id; }
  int32_t Predecessor() const { return m_predecessor; }  // the tutorial that must be completed first; 0: none
  StatefulActionList& TutorialActions() { return m_tutorialActions; }

  // For TutorialManager, which calls it until it returns true. Returns false while the start conditions are in
  // progress.
  bool StartTutorial();
  // For TutorialManager, which calls it every frame until it returns true. The tutorial is marked as complete if its
  // steps have succeeded and m_markAsComplete is set.
  bool CheckComplete();
  void Reset();

 private:
  int32_t m_id = 0;
  int32_t m_predecessor = 0;
  bool m_markAsComplete = false;
  StatefulActionList m_startConditions;
  StatefulActionList m_tutorialActions;

  bool m_bIsStarted = false;
};

}  // namespace qorv
