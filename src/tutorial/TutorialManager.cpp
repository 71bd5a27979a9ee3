#include "tutorial/TutorialManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TutorialManager) {}

bool TutorialManager::HasInstance() {
  return Instance() != nullptr;
}

TutorialSequence* TutorialManager::ActiveTutorial() const {
  return nullptr;
}

bool TutorialManager::IsTutorialActive(int32_t /*a_tutorialID*/) const {
  return false;
}

bool TutorialManager::IsTutorialComplete(int32_t /*a_tutorialID*/) const {
  return true;
}

void TutorialManager::Initialize(const std::vector<int32_t>& a_completedTutorials) {
  m_completedTutorials = a_completedTutorials;
}

void TutorialManager::QueueTutorial(Ref<TutorialSequence> /*a_tutorial*/) {}

void TutorialManager::MarkTutorialComplete(int32_t /*a_id*/) {}

void TutorialManager::AbortTutorial(TutorialSequence* /*a_tutorial*/) {}

void TutorialManager::ResetTutorialManager() {}

}  // namespace qorv
