#include "ui/hud/OverlayResourceBars.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "ui/hud/ResourceHUD.h"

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

void OverlayResourceBars::OnEnabled() {
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->AddScreen(this);
}

void OverlayResourceBars::OnDisabled() {
  if (!ResourceHUD::HasInstance()) return;
  if (m_resetOnDisable) {
    ResourceHUD::Instance()->RemoveScreen(this);
  } else {
    ResourceHUD::Instance()->RemoveScreenWithoutUpdate(this);
  }
}

void OverlayResourceBars::UpdateView() {
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->AdoptCurrentScreenOptions();
}

void OverlayResourceBars::Set(bool a_overlay, bool a_hide, bool a_refreshView) {
  Set(a_overlay, a_overlay, a_overlay, a_hide, a_hide, a_hide);
  if (a_refreshView) UpdateView();
}

void OverlayResourceBars::Set(bool a_showGold, bool a_showDust, bool a_showTP, bool a_hideGold, bool a_hideDust,
                              bool a_hideTP) {
  m_overlayGold = a_showGold;
  m_overlayDust = a_showDust;
  m_overlayTP = a_showTP;
  m_hideGold = a_hideGold;
  m_hideDust = a_hideDust;
  m_hideTP = a_hideTP;
}

QORV_DESCRIBE(OverlayResources) {}

void OverlayResources::OnEnabled() {
  NotBuilt("OverlayResources::OnEnabled");
}
void OverlayResources::OnDisabled() {
  NotBuilt("OverlayResources::OnDisabled");
}

}  // namespace qorv
