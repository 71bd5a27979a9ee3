// What the client keeps about the player on this device only.
#pragma once

#include <optional>
#include <string>

#include "foundation/ids/GUID.h"
#include "foundation/json/QorvTime.h"
#include "simulation/world/events/QorvEventNotificationContainer.h"

namespace qorv {

class BattleRecordPvP;

class LocalData : public Object {
  QORV_TYPE(LocalData, Object)
 public:
  static constexpr const char* c_name = "LocalData";  // of the record and its context

  LocalData();
  explicit LocalData(const std::string& a_id);  // of the player's handle
  ~LocalData() override;
  void Save();  // nothing before the persistence client is initialised

  // The battle that the server does not know yet. Saved at once.
  const Ref<BattleRecordPvP>& LastActivePvPBattle() const { return m_lastActiveBattle; }
  void SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle);

  using Identifiers = QorvEventNotificationContainer::Identifiers;
  void OnSyncEventData(const std::vector<Ref<QorvEventInstance>>& a_activeEvents);
  void GetNewEventIdentifiers(Identifiers& a_outList) const;
  void SetNewEventNotificationSeen(const QorvEventInstanceIdentifier& a_event);

  GUID HandleID;
  int32_t RateTheGameShownCount = 0;
  std::optional<QorvTime> RateTheGameLastShown;
  bool RateTheGameDone = false;
  bool TownCreated = false;
  int32_t LaunchGameCount = 0;  // kept, but not counted
  bool StartupTest = false;     // for the next request of the player's data
  Ref<QorvEventNotificationContainer> m_qorvEventNotificationContainer;

 private:
  Ref<BattleRecordPvP> m_lastActiveBattle;
};

}  // namespace qorv
