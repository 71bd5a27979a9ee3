#include "analytics/events/QorvLoadTimeHelper.h"

#include <utility>

#include "analytics/events/Analytics.h"
#include "analytics/events/QorvAnalytics.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "ui/flow/StartProgress.h"

namespace qorv {

QORV_DESCRIBE(QorvLoadTimeHelper) {}

void QorvLoadTimeHelper::OnCreated() {
  MonoSingleton::OnCreated();
  Analytics::Instance();  // must exist now, in order to log the events of content patching
  StartProgress::OnStartupBegin.Add(this, &QorvLoadTimeHelper::OnStartupBegin);
  StartProgress::OnStartupComplete.Add(this, &QorvLoadTimeHelper::OnStartupComplete);
  m_start = Clock::Real();
}

void QorvLoadTimeHelper::OnStartupBegin() {
  m_patchingTime = Clock::Real() - m_start;
  m_start = Clock::Real();
  m_isReported = false;
}

void QorvLoadTimeHelper::OnStartupComplete() {
  if (std::exchange(m_isReported, true)) return;
  const double startupTime = Clock::Real() - m_start;
  QorvAnalytics::AppLoadTime(m_patchingTime, startupTime, m_patchingTime + startupTime);
}

}  // namespace qorv
