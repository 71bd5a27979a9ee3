/*
 * Runs a stopwatch from OnEnabled to OnDisabled, stops it during pauses, and passes the result to
 * SendAnalytic, which derived classes can override.
 */
#include "ui/widgets/UIOpenedTimerHelper.h"

#include "analytics/events/QorvAnalytics.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UIOpenedTimerHelper) {
  QORV_FIELDS(m_uiAnalyticName);
}

void UIOpenedTimerHelper::OnEnabled() {
  m_openTimer.Restart();
}

void UIOpenedTimerHelper::OnPaused(bool a_paused) {
  if (a_paused) {
    m_openTimer.Stop();
  } else if (Running()) {
    m_openTimer.Start();
  }
}

void UIOpenedTimerHelper::OnDisabled() {
  m_openTimer.Stop();
  const double seconds = m_openTimer.Seconds();
  // The cast drops the fraction: 59.9 is sent as 59, and 0.5 passes the threshold but is sent as
  // 0.
  if (seconds > OpenTimeThreshold) SendAnalytic(static_cast<int32_t>(seconds));
}

void UIOpenedTimerHelper::SendAnalytic(int32_t a_seconds) {
  QorvAnalytics::UIClosed(m_uiAnalyticName, a_seconds);
}

}  // namespace qorv
