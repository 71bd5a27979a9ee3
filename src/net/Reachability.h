// Whether the servers can be reached: the device's network, and a small file that is fetched from a known address every
// now and then. The file may carry a message of the operators behind its mark.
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

// A device may be in a network that does not lead to the servers.
constexpr bool IsFullConnection(ReachabilityStatus a_status) {
  return a_status == ReachabilityStatus::WiFi_Full || a_status == ReachabilityStatus::Mobile_Full;
}

class Reachability : public Singleton<Reachability> {
  QORV_TYPE(Reachability, Singleton<Reachability>)
 public:
  using StatusCallback = std::function<void(ReachabilityStatus)>;
  static constexpr const char* c_marker = "QORV-NETWORK-OK";  // the probe's file begins with it
  static constexpr float REACH_TIMEOUT = 10;
  static constexpr uint32_t MIN_FULL_CHECK_SECONDS = 5;
  static constexpr uint32_t MAX_FULL_CHECK_SECONDS = 300;
  static constexpr char STATUS_DELIMITER = '|';

  static ReachabilityStatus CurrentStatus() { return Instance()->m_currentStatus; }
  // While anybody listens, the network is looked at every five seconds.
  static EventToken AddStatusChanged(Object* a_owner, StatusCallback a_callback);
  static void RemoveStatusChanged(EventToken a_token);
  // A message that was not there before.
  static Event<std::string> OperationsMessage;
  // Looks once, and reports whatever it is.
  static void Check(StatusCallback a_callback);

  static bool AlwaysOffline();  // the setting of the web layer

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
  double m_fullCheck = 0;  // on the clock that nobody sets
  uint32_t m_fullCheckDelay = MIN_FULL_CHECK_SECONDS;
  std::string m_ncsiUrl;
};

}  // namespace qorv
