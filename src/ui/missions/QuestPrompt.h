// The mark over a citizen who has a quest; a tap on it opens the quest. The citizen's view makes and ends it.
#pragma once

#include "client/camera/CameraUpdateManager.h"

namespace qorv {

class CitizenInstance;

class QuestPrompt final : public CameraUpdateBehaviour {
  QORV_TYPE(QuestPrompt, CameraUpdateBehaviour)
 public:
  QuestPrompt();
  ~QuestPrompt() override;

  void SetCitizen(CitizenInstance* a_citizen);

  bool m_completion = false;  // set in the content: the quest is done, its reward waits

 private:
  Ref<CitizenInstance> m_instance;
};

}  // namespace qorv
