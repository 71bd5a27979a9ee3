// Data about the player that is saved only on this device.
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
  static constexpr const char* c_name = "LocalData";  // object id and context id of the saved record

  LocalData();
  explicit LocalData(const std::string& a_id);  // a_id: the player's handle id
  ~LocalData() override;
  void Save();  // does nothing before PersistClient is initialized

  // The battle that the server has not registered yet. Null if it was fought by another account: it must not be
  // reported for this one. Setting it saves the record.
  Ref<BattleRecordPvP> LastActivePvPBattle() const;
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
  int32_t LaunchGameCount = 0;  // saved, but never incremented
  bool StartupTest = false;     // sent with the next request for the player's data, then reset; nothing sets it
  Ref<QorvEventNotificationContainer> m_qorvEventNotificationContainer;

 private:
  Ref<BattleRecordPvP> m_lastActiveBattle;
};

}  // namespace qorv
