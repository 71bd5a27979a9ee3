/*
 * Keeps the device's record of the player and saves it as a whole through PersistClient. The
 * setters save by themselves, while code that writes to the public fields must call Save. Event
 * notifications are handled by a container that the first OnSyncEventData creates.
 */
#include "storage/LocalData.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "storage/PersistClient.h"

namespace qorv {

QORV_DESCRIBE(LocalData) {
  type.Namespace("QorvSim.Common");
  type.Add("m_lastActiveBattle", &Self::m_lastActiveBattle).InJson();
  QORV_FIELDS(HandleID, RateTheGameShownCount, RateTheGameLastShown, RateTheGameDone, TownCreated, LaunchGameCount,
              StartupTest, m_qorvEventNotificationContainer);
}

LocalData::LocalData() = default;
LocalData::LocalData(const std::string& a_id) : HandleID(a_id) {}
LocalData::~LocalData() = default;

void LocalData::Save() {
  if (PersistClient* client = PersistClient::Instance()) {
    client->SaveObject(Value(Ref<LocalData>(this)), c_name, std::string(c_name), false);
  }
}

// The battle is held back only if both ids are known and differ. If the attacker's id is empty or
// HandleID is null, it is returned as it is. A battle that is held back stays in the record.
Ref<BattleRecordPvP> LocalData::LastActivePvPBattle() const {
  const std::string attacker = m_lastActiveBattle ? m_lastActiveBattle->m_attackerHandleID : "";
  const bool isOfAnother = !attacker.empty() && !GUID::IsNull(HandleID) && attacker != HandleID.ToString();
  return isOfAnother ? nullptr : m_lastActiveBattle;
}
void LocalData::SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle) {
  m_lastActiveBattle = std::move(a_battle);
  Save();
}

void LocalData::OnSyncEventData(const std::vector<Ref<QorvEventInstance>>& a_activeEvents) {
  const bool isNew = !m_qorvEventNotificationContainer;
  if (isNew) m_qorvEventNotificationContainer = New<QorvEventNotificationContainer>();
  // The sync must stay on the left of the condition, or it would be skipped for a new container. A
  // new container is saved even if the sync reports no change.
  if (m_qorvEventNotificationContainer->OnSyncEventData(a_activeEvents) || isNew) Save();
}
void LocalData::GetNewEventIdentifiers(Identifiers& a_outList) const {
  if (m_qorvEventNotificationContainer) m_qorvEventNotificationContainer->GetNewEventIdentifiers(a_outList);
}
void LocalData::SetNewEventNotificationSeen(const QorvEventInstanceIdentifier& a_event) {
  QorvEventNotificationState* state =
      m_qorvEventNotificationContainer ? m_qorvEventNotificationContainer->GetNotificationState(a_event) : nullptr;
  // Sets the flag and tests its old value in one step, so only the first call for an event saves.
  // An event without a state is ignored.
  if (!state || std::exchange(state->NewNotificationShown, true)) return;
  Save();
}

}  // namespace qorv
