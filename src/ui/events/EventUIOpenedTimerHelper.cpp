#include "ui/events/EventUIOpenedTimerHelper.h"

#include "analytics/events/QorvAnalytics.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EventUIOpenedTimerHelper) {}

void EventUIOpenedTimerHelper::SendAnalytic(int32_t a_seconds) {
  QorvAnalytics::EventUIClosed(m_eventId, m_uiAnalyticName, a_seconds);
}

}  // namespace qorv
