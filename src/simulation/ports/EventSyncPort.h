// What is set up around the player when his data has come: tutorials, friends, mail and chat; and the requests that
// keep his live events in step with the server.
#pragma once

#include <cstdint>

namespace qorv {

class PlayerData;
class PlayerInfoData;
class PlayerInstance;
class QorvEventData;
class StorageItem;

class EventSyncPort {
 public:
  virtual ~EventSyncPort() = default;

  virtual void InitializePlayer(PlayerInstance& /*a_player*/) {}  // tutorials and friends
  virtual void SwitchPushNotificationsOff() {}
  virtual void AddToMailbox(StorageItem& /*a_item*/) {}  // to be collected there
  virtual void SetChatLastOpenTime(const PlayerInfoData& /*a_info*/) {}

  virtual void OnSyncEventData(QorvEventData& /*a_events*/) {}
  virtual void StartAllQorvEventSyncListeners(PlayerData& /*a_player*/) {}
  virtual void CancelAllQorvEventSyncListeners() {}
  virtual void RegisterMissionEventSyncRequest() {}
  virtual void PauseEventRequests() {}
  virtual void ResumeEventRequests() {}
  virtual void CSRForceEventActive(int32_t /*a_id*/, int32_t /*a_activeMinutes*/, int32_t /*a_graceMinutes*/) {}
  virtual void CSRModifyEventActiveTime(int32_t /*a_id*/, int32_t /*a_activeMinutes*/, int32_t /*a_graceMinutes*/) {}
  virtual void CSRForceDecreaseStartTime(int32_t /*a_id*/, int32_t /*a_days*/) {}

  static EventSyncPort& Installed();  // never none
  static void Install(EventSyncPort* a_port);
};

}  // namespace qorv
