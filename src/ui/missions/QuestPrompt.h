// The marker above a citizen who has a quest. Tapping it opens the quest. Created and destroyed by the citizen's view.
#pragma once

#include "client/camera/CameraUpdateManager.h"

namespace qorv {

class CitizenInstance;
class QuestTemplate;
class Routine;

class QuestPrompt final : public CameraUpdateBehaviour {
  QORV_TYPE(QuestPrompt, CameraUpdateBehaviour)
 public:
  QuestPrompt();
  ~QuestPrompt() override;

  void SetCitizen(CitizenInstance* a_citizen);
  void OnClick();

  // False if the quest's reward is a safe and the locksmith is full. Such a quest cannot be started.
  static bool HasRoomForReward(const QuestTemplate& a_quest);
  // Starts the attack behind a loading screen.
  static Routine AttackCR(Ref<QuestTemplate> a_quest, int32_t a_citizenID);

  void OnStarted() override;

  bool m_completion = false;  // set by the .tree file; true: the quest is complete, and its reward can be collected

 private:
  Ref<CitizenInstance> m_instance;
};

}  // namespace qorv
