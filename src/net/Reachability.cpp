#include "net/Reachability.h"

#include <algorithm>

#include "engine/net/WebRequest.h"
#include "foundation/logging/Guarded.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "platform/ports/SettingsPort.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ReachabilityStatus) {
  QORV_MEMBERS(ReachabilityStatus, No_Connection, WiFi_Limited, WiFi_Full, Mobile_Limited, Mobile_Full);
}
QORV_DESCRIBE(Reachability) {}

Event<std::string> Reachability::OperationsMessage;

Reachability::Reachability() = default;

void Reachability::OnCreateInstance() {
  Runnable::OnPause.Add(this, &Reachability::OnPause);
}

bool Reachability::AlwaysOffline() {
  bool isOffline = false;
  return TryParse(SettingsPort::Item("QVWWW.AlwaysOffline"), isOffline) && isOffline;
}

EventToken Reachability::AddStatusChanged(Object* a_owner, StatusCallback a_callback) {
  const EventToken token = Instance()->m_statusEvent.Add(a_owner, std::move(a_callback));
  Instance()->OnPause(false);
  return token;
}
void Reachability::RemoveStatusChanged(EventToken a_token) {
  if (!HasInstance()) return;
  Instance()->m_statusEvent.Remove(a_token);
  if (!Instance()->m_statusEvent.Has()) Instance()->OnPause(true);
}

void Reachability::OnPause(bool a_pauseStatus) {
  if (a_pauseStatus) {
    Runnable::Cancel("checkConnection");
    m_scan = false;
  } else if (!m_scan && m_statusEvent.Has()) {
    m_scan = true;
    Runnable::Run(CheckConnection(Ref<Reachability>(this)), "checkConnection");
  }
}

void Reachability::Check(StatusCallback a_callback) {
  Runnable::Run(CheckCR(Ref<Reachability>(Instance()), std::move(a_callback)), "ReachabilityCheckAsync");
}
Routine Reachability::CheckCR(Ref<Reachability> a_self, StatusCallback a_callback) {
  co_await Done(Runnable::Run(Initialize(a_self), "InitializeReachabilityCheckAsync"));
  co_await Done(Runnable::Run(DetectQVReachable(a_self), "DetectQVReachableAsync"));
  if (a_callback) a_callback(a_self->m_currentStatus);
}

Routine Reachability::Initialize(Ref<Reachability> a_self) {
  co_await While([] { return !ClientConfig::Instance() || !ClientConfig::Instance()->IsInitialized(); });
  if (a_self->m_ncsiUrl.empty()) a_self->m_ncsiUrl = ClientConfig::Instance()->Get("NCSIUrl");
}

void Reachability::SetStatus(ReachabilityStatus a_status) {
  if (a_status == m_currentStatus) return;
  m_currentStatus = a_status;
  Guarded(nullptr, "a listener of the connection status", [&] { m_statusEvent.Raise(a_status); });
}

// Without a URL for the probe file, only the device's network is checked.
Routine Reachability::DetectQVReachable(Ref<Reachability> a_self) {
  bool isReached = true;
  if (!a_self->m_ncsiUrl.empty()) {
    const Ref<WebRequest> request = WebRequest::Get(a_self->m_ncsiUrl + "/qvncsi.txt");
    const double start = Clock::Real();
    while (!request->Done() && Clock::Real() - start <= REACH_TIMEOUT) co_await NextFrame();
    isReached = request->Done() && request->Error().empty() && request->Text().starts_with(c_marker);
    if (isReached) {
      const std::vector<std::string_view> parts = String_Extension::Split(request->Text(), "|");
      const std::string message(parts.size() > 1 ? parts[1] : "");
      if (message != a_self->m_operationsMessage) {
        a_self->m_operationsMessage = message;
        Guarded(nullptr, "a listener of OperationsMessage", [&] { OperationsMessage.Raise(message); });
      }
    }
  }
  a_self->m_canReachNCSI = isReached;

  using enum ReachabilityStatus;
  const NetworkKind network = AlwaysOffline() ? NetworkKind::None : Network::Kind(a_self->m_ncsiUrl);
  if (network == NetworkKind::None) {
    a_self->SetStatus(No_Connection);
  } else if (network == NetworkKind::Carrier) {
    a_self->SetStatus(isReached ? Mobile_Full : Mobile_Limited);
  } else {
    a_self->SetStatus(isReached ? WiFi_Full : WiFi_Limited);
  }
}

// Probes the servers immediately after the network has changed, otherwise at increasing intervals.
Routine Reachability::CheckConnection(Ref<Reachability> a_self) {
  co_await Done(Runnable::Run(Initialize(a_self), "InitializeReachabilityPulse"));
  Reachability& self = *a_self;
  while (self.m_scan) {
    const NetworkKind network = AlwaysOffline() ? NetworkKind::None : Network::Kind(self.m_ncsiUrl);
    if (network != self.m_lastNetworkStatus) {
      self.m_lastNetworkStatus = network;
      if (network == NetworkKind::None) {
        self.m_canReachNCSI = false;
        self.SetStatus(ReachabilityStatus::No_Connection);
      } else {
        co_await Done(Runnable::Run(DetectQVReachable(a_self), "DetectQVReachablePulse"));
        self.m_fullCheckDelay = MIN_FULL_CHECK_SECONDS;
        self.m_fullCheck = Clock::Real() + self.m_fullCheckDelay;
      }
    } else if (network != NetworkKind::None && Clock::Real() >= self.m_fullCheck) {
      const bool wasReached = self.m_canReachNCSI;
      co_await Done(Runnable::Run(DetectQVReachable(a_self), "DetectQVReachablePulse"));
      if (wasReached == self.m_canReachNCSI) {
        self.m_fullCheckDelay = std::min(2 * self.m_fullCheckDelay, MAX_FULL_CHECK_SECONDS);
      } else if (wasReached) {
        self.m_fullCheckDelay = MIN_FULL_CHECK_SECONDS;
      }
      self.m_fullCheck = Clock::Real() + self.m_fullCheckDelay;
    }
    co_await RealSeconds(5);
  }
}

}  // namespace qorv
