#include "client/camera/ScrollZoomer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/camera/QorvSimCamera.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(ScrollZoomer) {}

void ScrollZoomer::Zoom(float a_alpha) {
  const QorvSimCamera* camera = QorvSimCamera::Instance();
  const float step = Clock::Step();
  if (!camera || step <= 0) return;
  const float frames = std::max(1.0f, m_zoomDampingDuration / step);
  m_zoomAmount = camera->Distance() * (m_zoomSensitivity * 0.8f * a_alpha) / (std::sqrt(frames) * step);
  m_timeZooming = 0;
  if (!m_isZooming) Runnable::Run(ProcessZoom(this), "ScrollZoomer.ProcessZoom");
}

Routine ScrollZoomer::ProcessZoom(Ref<ScrollZoomer> a_self) {
  ScrollZoomer& self = *a_self;
  self.m_isZooming = true;
  do {
    const float share = self.m_zoomDampingDuration > 0 ? self.m_timeZooming / self.m_zoomDampingDuration : 0;
    const float speed = Lerp(self.m_zoomAmount, 0, std::sin(share * std::numbers::pi_v<float> / 2));
    if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->AdjustZoom(-speed * Clock::Step());
    self.m_timeZooming += Clock::Step();
    co_await NextFrame();
  } while (self.m_timeZooming <= self.m_zoomDampingDuration);
  self.m_zoomAmount = 0;
  self.m_isZooming = false;
}

}  // namespace qorv
