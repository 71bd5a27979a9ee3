// One tutorial: what must be so before it starts, and its steps. The manager runs it and knows whether it is done
// (TutorialManager.h).
#pragma once

#include "engine/content/Asset.h"
#include "tutorial/StatefulActionList.h"

namespace qorv {

class TutorialSequence final : public DataAsset {
  QORV_TYPE(TutorialSequence, DataAsset)
 public:
  int32_t ID() const { return m_id; }
  int32_t Predecessor() const { return m_predecessor; }  // must be complete before; 0: none
  StatefulActionList& TutorialActions() { return m_tutorialActions; }

  // For the manager. Whether its conditions are met; asked until they are.
  bool StartTutorial();
  // Once a frame while it runs, until it is over. A failed one is not marked as complete.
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
