// Detects whether the servers can be reached. Checks the device's network and regularly downloads a small probe file,
// which may also contain a message from the operators.
#pragma once

#include <functional>
#include <string>

#include "engine/device/Network.h"
#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"
#include "platform/instances/Singleton.h"

namespace qorv {

enum class ReachabilityStatus { No_Connection, WiFi_Limited, WiFi_Full, Mobile_Limited, Mobile_Full };
QORV_ENUM(ReachabilityStatus)

// Returns true if the servers can be reached. A network alone is not enough.
constexpr bool IsFullConnection(ReachabilityStatus a_status) {
  return a_status == ReachabilityStatus::WiFi_Full || a_status == ReachabilityStatus::Mobile_Full;
}

class Reachability : public Singleton<Reachability> {
  QORV_TYPE(Reachability, Singleton<Reachability>)
 public:
  using StatusCallback = std::function<void(ReachabilityStatus)>;
  static constexpr const char* c_marker = "QORV-NETWORK-OK";  // start of the probe file
  static constexpr float REACH_TIMEOUT = 10;
  static constexpr uint32_t MIN_FULL_CHECK_SECONDS = 5;
  static constexpr uint32_t MAX_FULL_CHECK_SECONDS = 300;
  static constexpr char STATUS_DELIMITER = '|';

  static ReachabilityStatus CurrentStatus() { return Instance()->m_currentStatus; }
  // The network is checked every five seconds while at least one callback is registered.
  static EventToken AddStatusChanged(Object* a_owner, StatusCallback a_callback);
  static void RemoveStatusChanged(EventToken a_token);
  // Raised when the message from the operators changes.
  static Event<std::string> OperationsMessage;
  // Checks once and passes the status to a_callback, even if it has not changed.
  static void Check(StatusCallback a_callback);

  static bool AlwaysOffline();  // the setting "QVWWW.AlwaysOffline"

  Reachability();
  void OnCreateInstance() override;
  void OnPause(bool a_pauseStatus);

 private:
  static Routine CheckCR(Ref<Reachability> a_self, StatusCallback a_callback);
  static Routine Initialize(Ref<Reachability> a_self);
  static Routine DetectQVReachable(Ref<Reachability> a_self);
  static Routine CheckConnection(Ref<Reachability> a_self);
  void SetStatus(ReachabilityStatus a_status);

  Event<ReachabilityStatus> m_statusEvent;
  std::string m_operationsMessage;
  ReachabilityStatus m_currentStatus = ReachabilityStatus::No_Connection;
  NetworkKind m_lastNetworkStatus = NetworkKind::None;
  bool m_scan = false;
  bool m_canReachNCSI = false;
  double m_fullCheck = 0;  // time of the next probe, by Clock::Real()
  uint32_t m_fullCheckDelay = MIN_FULL_CHECK_SECONDS;
  std::string m_ncsiUrl;
};

}  // namespace qorv
