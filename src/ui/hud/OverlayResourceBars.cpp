#include "ui/hud/OverlayResourceBars.h"

#include "client/town/TownClientManager.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownNameAndLevel.h"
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
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (!bar) return;
  if (bar->HiddenForCombat()) bar->AllowResourcesInCombat = true;
  const Ref<TownNameAndLevel>& plate = bar->TownNameplate();
  if (plate && !plate->Owner().Shown()) {
    plate->SyncDisplayToPlayerTownName();
    bar->ResetTownNameplateForPlayer();
    plate->SetPlayerLevelNumber();
    plate->Owner().SetActive(true);
  }
  bar->OverlayTownNameplate(true, true, true);
}

// Over the map, a fight or another town the plate was only borrowed.
void OverlayResources::OnDisabled() {
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (!bar) return;
  if (bar->HiddenForCombat()) bar->AllowResourcesInCombat = false;
  const TownClientManager* town = TownClientManager::Instance();
  const QorvUICentralizer* flow = QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
  const bool isAbroad = town && town->TownMode() != TownMode::Home;
  if (!isAbroad && !Screens::IsMapOpen() && !(flow && flow->HUDActive())) {
    bar->OverlayTownNameplate(false, true, true);
    return;
  }
  bar->OverlayTownNameplate(false, true, true, [isAbroad] {
    WorldRegionTownNameHUDUI* bar = Screens::TopBar();
    if (!bar) return;
    UIUtils::SetActive(bar->TownNameplate(), false);
    const TownInstance* town = Current::Town();
    if (!isAbroad || Screens::IsMapOpen() || !town) return;
    bar->DisplayTownName(town->DisplayName());
    bar->ShowTownName(true, true);
  });
}

}  // namespace qorv
