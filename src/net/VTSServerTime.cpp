#include "net/VTSServerTime.h"

#include <cmath>
#include <utility>

#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "net/QVServiceClient.h"
#include "net/Reachability.h"
#include "net/TimeUtility.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

QORV_DESCRIBE(VTSServerTimeResponse) {
  QORV_FIELDS(UTCNow, ResetTimeHourOffset);
}
QORV_DESCRIBE(VTSServerTime) {}

LogSubSystem& VTSServerTime::SubSys = LogSubSystem::Create("VTSServerTime");

VTSServerTime::VTSServerTime() : m_serverTimeUTC(Clock::Utc()), m_lastFrame(Clock::Real()) {}

DateTime VTSServerTime::GetServerTime() const {
  return m_serverTimeUTC + TimeSpan::FromSeconds(m_timeSinceLastSuccessfulUpdate);
}

// Clock::Step() does not include the time during which the device was suspended.
void VTSServerTime::OnFrame() {
  const double now = Clock::Real();
  const auto passed = static_cast<float>(now - std::exchange(m_lastFrame, now));
  if (!LoginPort::Get().HasLoggedIn() || m_timeAppPaused != DateTime()) return;
  m_timeSinceLastSuccessfulUpdate += passed;
  m_timeSinceLastUpdateAttempt += passed;
  // Otherwise, after a start without a connection, the town would run on the device's clock until the next request.
  const bool isReconnected = m_wasOffline && IsFullConnection(Reachability::CurrentStatus());
  if ((m_timeSinceLastUpdateAttempt >= REFRESH_TIME || isReconnected) && !m_updatingServerTime) RequestServerTime();
}

void VTSServerTime::RequestServerTime() {
  // Must be set before the request: without a connection, the callback is called immediately.
  m_updatingServerTime = true;
  m_requestedAt = Clock::Real();
  const bool isSent = QVServiceClient::Request("DefaultAPI/GetServerTime", {}, [](const auto* a_response) {
    const auto time = ClientAPI::ValidateResponse<Ref<VTSServerTimeResponse>>(a_response);
    if (HasInstance()) Instance()->HandleResponse(time.Get());
  });
  if (!isSent) m_updatingServerTime = false;
}

// An invalid response is deserialized as the year 1. The upper limit prevents overflows in timers that add to this
// time.
static bool IsPossible(const VTSServerTimeResponse& a_response) {
  const int32_t year = a_response.UTCNow.Year();
  return year >= 2000 && year < 3000 && a_response.ResetTimeHourOffset >= -24 && a_response.ResetTimeHourOffset <= 24;
}

void VTSServerTime::HandleResponse(const VTSServerTimeResponse* a_response) {
  const bool isUpdating = std::exchange(m_updatingServerTime, false);
  // If the device was suspended during the request, the response contains the time before that. Accepting it would set
  // the town back by hours until the next response. The next frame sends a new request.
  if (a_response && isUpdating && Clock::Real() - m_requestedAt >= REFRESH_TIME) return;
  m_timeSinceLastUpdateAttempt = 0;
  m_wasOffline = !a_response && !IsFullConnection(Reachability::CurrentStatus());
  if (!a_response || !IsPossible(*a_response)) return;
  m_serverTimeUTC = a_response->UTCNow.ToUtc();
  TimeUtility::s_resetTimeHourOffset = a_response->ResetTimeHourOffset;
  m_serverOffset = m_serverTimeUTC - Clock::Utc();
  m_timeSinceLastSuccessfulUpdate = 0;
  m_timeUpdatedAtLeastOnce = true;
}

void VTSServerTime::OnPaused(bool a_isPaused) {
  if (a_isPaused) {
    m_timeAppPaused = Clock::Utc();
  } else if (m_timeAppPaused != DateTime()) {
    const auto paused = static_cast<float>(std::abs((Clock::Utc() - m_timeAppPaused).TotalSeconds()));
    m_timeSinceLastSuccessfulUpdate += paused;
    m_timeSinceLastUpdateAttempt += paused;
    m_timeAppPaused = DateTime();
    m_lastFrame = Clock::Real();
  }
}

}  // namespace qorv
