#include "client/start/PeriodicMessagesPauseHelper.h"

#include "foundation/types/Describe.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/guild/QorvGuildManager.h"
#include "services/mailbox/MailboxManager.h"
#include "simulation/combat/reports/AttackLedgerManager.h"

namespace qorv {

QORV_DESCRIBE(PeriodicMessagesPauseHelper) {}

void PeriodicMessagesPauseHelper::SetPaused(bool a_paused) {
  MailboxManager& mail = MailboxManager::Get();
  a_paused ? mail.PauseMailCheck() : mail.ResumeMailCheck();
  if (AttackLedgerManager::HasInstance()) AttackLedgerManager::Instance()->SetPaused(a_paused);
  if (QorvGuildManager::HasInstance()) QorvGuildManager::Instance()->SetPaused(a_paused);
  LocalPlayerHandle::RelationshipPollingPause(a_paused);
}

void PeriodicMessagesPauseHelper::OnDisabled() {
  if (m_paused || !MailboxManager::HasInstance()) return;
  m_paused = true;
  SetPaused(true);
}
void PeriodicMessagesPauseHelper::OnEnabled() {
  if (std::exchange(m_paused, false) && MailboxManager::HasInstance()) SetPaused(false);
}

}  // namespace qorv
