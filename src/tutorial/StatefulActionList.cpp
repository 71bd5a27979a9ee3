#include "tutorial/StatefulActionList.h"

#include <vector>

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"

namespace qorv {

using ActionResult = StatefulAction::ActionResult;
using enum StatefulAction::ActionResult;

QORV_DESCRIBE_ENUM(StatefulActionList::Operator) {
  type.In<StatefulActionList>();
  QORV_MEMBERS(StatefulActionList::Operator, AND, OR, FIRST);
}

QORV_DESCRIBE(StatefulActionList) {
  QORV_FIELDS(m_operator, m_actions);
  QORV_METHODS(OnPostLoad);
}

bool StatefulActionList::CanStart() {
  for (auto action = m_actions.GetIterator<StatefulAction>(); action.MoveNextNotNull();) {
    if (!action.Item()->CanStart()) return false;
  }
  return true;
}

// If a step fails, the others are still cleaned up, because they may have disabled buttons.
static void CleanUpEach(const std::vector<Ref<StatefulAction>>& a_steps) {
  for (const Ref<StatefulAction>& step : a_steps) Guarded(step.Get(), "CleanUp", [&] { step->CleanUp(); });
}

void StatefulActionList::Start() {
  if (m_bIsStarted) return;
  std::vector<Ref<StatefulAction>> begun;
  try {
    for (auto action = m_actions.GetIterator<StatefulAction>(); action.MoveNextNotNull();) {
      begun.emplace_back(action.Item())->Start();
    }
  } catch (...) {
    CleanUpEach(begun);  // CleanUp() only affects a started list
    throw;
  }
  m_bIsStarted = true;
}

static ActionResult Opposite(ActionResult a_result) {
  if (a_result == InProgress) return InProgress;
  return a_result == Succeeded ? Failed : Succeeded;
}

ActionResult StatefulActionList::CheckResult() {
  if (!m_bIsStarted) return InProgress;
  if (m_actions.Count() == 0) return Succeeded;

  // AND ends with the first failure, OR with the first success. If all steps end without one, the result is the
  // opposite.
  const bool isAnd = m_operator == Operator::AND;
  const bool isFirst = !isAnd && m_operator != Operator::OR;
  const ActionResult ending = isAnd ? Failed : Succeeded;
  bool isInProgress = false;
  for (auto action = m_actions.GetIterator<StatefulAction>(); action.MoveNextNotNull();) {
    ActionResult result = action.Item()->CheckResult(Current::Game());
    if (action.Item()->ApplyNOT()) {
      // With AND and OR, an inverted step that is in progress counts as succeeded, like a condition that is not met.
      // FIRST waits until a step ends.
      result = result == InProgress && !isFirst ? Succeeded : Opposite(result);
    }
    if (result == InProgress) {
      isInProgress = true;
    } else if (isFirst || result == ending) {
      return result;
    }
  }
  if (isInProgress) return InProgress;
  return isFirst ? Succeeded : Opposite(ending);
}

void StatefulActionList::CleanUp() {
  if (!m_bIsStarted) return;
  std::vector<Ref<StatefulAction>> begun;
  for (auto action = m_actions.GetIterator<StatefulAction>(); action.MoveNextNotNull();) {
    begun.emplace_back(action.Item());
  }
  CleanUpEach(begun);
  m_bIsStarted = false;
}

}  // namespace qorv
