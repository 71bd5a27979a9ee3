#include "ui/hud/OverlayResourceBars.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(OverlayResourceBars) {
  type.Add("m_overlayGold", &Self::m_overlayGold);
  type.Add("m_overlayDust", &Self::m_overlayDust);
  type.Add("m_overlayTP", &Self::m_overlayTP);
  type.Add("m_hideGold", &Self::m_hideGold);
  type.Add("m_hideDust", &Self::m_hideDust);
  type.Add("m_hideTP", &Self::m_hideTP);
  type.Add("m_resetOnDisable", &Self::m_resetOnDisable);
  type.Add("m_allowAdoption", &Self::m_allowAdoption);
}

void OverlayResourceBars::UpdateView() {
  NotBuilt("OverlayResourceBars::UpdateView");
}
void OverlayResourceBars::Set(bool /*a_overlay*/, bool /*a_hide*/, bool /*a_refreshView*/) {
  NotBuilt("OverlayResourceBars::Set");
}
void OverlayResourceBars::Set(bool /*a_showGold*/, bool /*a_showDust*/, bool /*a_showTP*/, bool /*a_hideGold*/,
                              bool /*a_hideDust*/, bool /*a_hideTP*/) {
  NotBuilt("OverlayResourceBars::Set");
}
void OverlayResourceBars::OnEnabled() {
  NotBuilt("OverlayResourceBars::OnEnabled");
}
void OverlayResourceBars::OnDisabled() {
  NotBuilt("OverlayResourceBars::OnDisabled");
}

QORV_DESCRIBE(OverlayResources) {}

void OverlayResources::OnEnabled() {
  NotBuilt("OverlayResources::OnEnabled");
}
void OverlayResources::OnDisabled() {
  NotBuilt("OverlayResources::OnDisabled");
}

}  // namespace qorv
