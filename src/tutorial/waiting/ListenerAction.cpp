/*
 * Keeps the flag behind listener steps; Start clears it before Listen, because Listen may already
 * call Happen.
 */
#include "tutorial/waiting/ListenerAction.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ListenerAction) {}

void ListenerAction::Start() {
  m_happened = false;
  Listen();
}

StatefulAction::ActionResult ListenerAction::CheckResult(GameInstance* /*a_game*/) {
  return m_happened ? Succeeded : InProgress;
}

void ListenerAction::CleanUp() {
  StopListening();
  m_happened = false;
}

}  // namespace qorv
