#include "tutorial/results/ResultsAction.h"

#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/economy/rules/ServerSharedTutorialResultAttribute.h"
#include "simulation/game/Current.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "ui/base/Screens.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

QORV_DESCRIBE(ResultsAction) {
  QORV_FIELDS(m_results);
}

ResultsAction::ResultsAction() : m_results(New<ServerShared::ResultList>()) {}
ResultsAction::~ResultsAction() = default;

// The action refers to the results of the list, not to copies.
bool ResultsAction::ReportToServer(const ServerShared::ResultList& a_results) {
  const TutorialSequence* tutorial = TutorialManager::ActiveTutorial();
  if (!tutorial) return false;
  const auto shared = New<ServerShared::ResultList>();
  for (int32_t i = 0; i < a_results.GetResultCount(); ++i) {
    ServerShared::Result* result = a_results.GetResult(i);
    if (result && result->Type().FindMark<ServerSharedTutorialResultAttribute>()) shared->AddResult(result);
  }
  if (shared->GetResultCount() == 0) return true;

  const auto action = New<SyncTutorialResults>();
  action->m_tutorialID = tutorial->ID();
  action->m_results = shared;
  ServerActionManager::SendAction(action);
  return true;
}

void ResultsAction::Start() {
  if (!m_results || m_results->GetResultCount() == 0) return;
  ReportToServer(*m_results);
  const auto participant = New<GameEventParticipant>(Current::Game());
  m_results->RunResults(*participant);
  if (TownHUDUI* hud = Screens::TownHUD()) hud->RefreshLocksmith();  // the results may have added a safe
}

}  // namespace qorv
