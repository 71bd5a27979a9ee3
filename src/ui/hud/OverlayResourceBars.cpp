#include "ui/hud/OverlayResourceBars.h"

#include "foundation/types/Describe.h"
#include "ui/base/Screens.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(OverlayResourceBars) {
  QORV_FIELDS(m_overlayGold, m_overlayDust, m_overlayTP, m_hideGold, m_hideDust, m_hideTP, m_resetOnDisable,
              m_allowAdoption);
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
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->ShowNameplateAboveScreen();
}
void OverlayResources::OnDisabled() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->HideNameplateAboveScreen();
}

}  // namespace qorv
