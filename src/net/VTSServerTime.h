// Requests the game server's time every 45 seconds after the login, and once the server can be reached again.
// Extrapolates it in between. Use TimeUtility to read the time.
#pragma once

#include "foundation/time/DateTime.h"
#include "foundation/time/TimeSpan.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class VTSServerTimeResponse : public Object {
  QORV_TYPE(VTSServerTimeResponse, Object)
 public:
  DateTime UTCNow;
  int32_t ResetTimeHourOffset = 0;
};

class VTSServerTime : public MonoSingleton<VTSServerTime> {
  QORV_TYPE(VTSServerTime, MonoSingleton<VTSServerTime>)
 public:
  static constexpr float REFRESH_TIME = 45.0f;
  static LogSubSystem& SubSys;

  VTSServerTime();

  DateTime GetServerTime() const;
  TimeSpan GetServerTimeOffset() const { return m_serverOffset; }
  bool TimeUpdatedAtLeastOnce() const { return m_timeUpdatedAtLeastOnce; }
  bool UpdatingServerTime() const { return m_updatingServerTime; }
  float TimeSinceLastSuccessfulUpdate() const { return m_timeSinceLastSuccessfulUpdate; }
  float TimeSinceLastUpdateAttempt() const { return m_timeSinceLastUpdateAttempt; }
  DateTime TimeAppPaused() const { return m_timeAppPaused; }
  // a_response is null if the request failed. Implausible and outdated times are ignored.
  void HandleResponse(const VTSServerTimeResponse* a_response);

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnFrame() override;
  void OnPaused(bool a_isPaused) override;

 private:
  void RequestServerTime();

  DateTime m_serverTimeUTC;
  TimeSpan m_serverOffset;
  bool m_timeUpdatedAtLeastOnce = false;
  bool m_updatingServerTime = false;
  bool m_wasOffline = false;  // the last request has failed without a connection
  float m_timeSinceLastSuccessfulUpdate = REFRESH_TIME;
  float m_timeSinceLastUpdateAttempt = REFRESH_TIME;
  DateTime m_timeAppPaused;  // default value while the app is not paused
  double m_lastFrame;        // by Clock::Real()
  double m_requestedAt = 0;  // by Clock::Real()
};

}  // namespace qorv
