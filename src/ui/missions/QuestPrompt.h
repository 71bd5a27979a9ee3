// The mark over a citizen who has a quest; a tap on it opens the quest. The citizen's view makes and ends it.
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

  // A quest whose safe would find no place in the locksmith is not begun.
  static bool HasRoomForReward(const QuestTemplate& a_quest);
  // Behind a loading screen.
  static Routine AttackCR(Ref<QuestTemplate> a_quest, int32_t a_citizenID);

  void OnStarted() override;

  bool m_completion = false;  // set in the content: the quest is done, its reward waits

 private:
  Ref<CitizenInstance> m_instance;
};

}  // namespace qorv
