#include "ui/hud/ResourceHUD.h"

#include "client/NotBuilt.h"
#include "engine/screen/CellLayout.h"
#include "foundation/types/Describe.h"
#include "ui/hud/ResourceBarPanel.h"

namespace qorv {

QORV_DESCRIBE(ResourceHUD) {
  type.Add("m_mainGoldBar", &Self::m_mainGoldBar);
  type.Add("m_mainDustBar", &Self::m_mainDustBar);
  type.Add("m_mainTPBar", &Self::m_mainTPBar);
  type.Add("m_gridlayoutGroup", &Self::m_gridlayoutGroup);
}

void ResourceHUD::Init() {
  NotBuilt("ResourceHUD::Init");
}
void ResourceHUD::AddScreen(OverlayResourceBars* /*a_screen*/) {
  NotBuilt("ResourceHUD::AddScreen");
}
void ResourceHUD::RemoveScreen(OverlayResourceBars* /*a_screen*/) {
  NotBuilt("ResourceHUD::RemoveScreen");
}
void ResourceHUD::RemoveScreenWithoutUpdate(OverlayResourceBars* /*a_screen*/) {
  NotBuilt("ResourceHUD::RemoveScreenWithoutUpdate");
}
void ResourceHUD::AdoptCurrentScreenOptions() {
  NotBuilt("ResourceHUD::AdoptCurrentScreenOptions");
}
void ResourceHUD::OverlayAll(bool /*a_overlay*/, bool /*a_fade*/, bool /*a_hide*/) {
  NotBuilt("ResourceHUD::OverlayAll");
}
void ResourceHUD::OverlayResources(bool /*a_overlayGold*/, bool /*a_overlayDust*/, bool /*a_overlayTP*/,
                                   bool /*a_fade*/, bool /*a_hideGold*/, bool /*a_hideDust*/, bool /*a_hideTP*/) {
  NotBuilt("ResourceHUD::OverlayResources");
}
void ResourceHUD::OverlayGold(bool /*a_overlay*/, bool /*a_fade*/, bool /*a_hide*/) {
  NotBuilt("ResourceHUD::OverlayGold");
}
void ResourceHUD::OverlayDust(bool /*a_overlay*/, bool /*a_fade*/, bool /*a_hide*/) {
  NotBuilt("ResourceHUD::OverlayDust");
}
void ResourceHUD::OverlayTP(bool /*a_overlay*/, bool /*a_fade*/, bool /*a_hide*/) {
  NotBuilt("ResourceHUD::OverlayTP");
}
void ResourceHUD::OverlayResourceForSecs(Enums::RTYPE /*a_type*/, bool /*a_fadeIn*/, bool /*a_fadeOut*/,
                                         float /*a_seconds*/, bool /*a_hide*/) {
  NotBuilt("ResourceHUD::OverlayResourceForSecs");
}
ResourceBarPanel* ResourceHUD::GetResourceBar(Enums::RTYPE /*a_type*/) const {
  NotBuilt("ResourceHUD::GetResourceBar");
}
void ResourceHUD::LockResourceChanges(bool /*a_value*/, Enums::RTYPE /*a_type*/) {
  NotBuilt("ResourceHUD::LockResourceChanges");
}
void ResourceHUD::LockResourceChanges(bool /*a_lockTP*/, bool /*a_lockGold*/, bool /*a_lockDust*/) {
  NotBuilt("ResourceHUD::LockResourceChanges");
}
void ResourceHUD::LockResourceChangesExcept(bool /*a_value*/, Enums::RTYPE /*a_type*/) {
  NotBuilt("ResourceHUD::LockResourceChangesExcept");
}
void ResourceHUD::UpdateSAFEIndicators(bool /*a_maxStorageUpdate*/, bool /*a_lerpValues*/) {
  NotBuilt("ResourceHUD::UpdateSAFEIndicators");
}
void ResourceHUD::TutorialShowResources(bool /*a_show*/) {
  NotBuilt("ResourceHUD::TutorialShowResources");
}
void ResourceHUD::TutorialShowResourceBar(Enums::RTYPE /*a_type*/, bool /*a_show*/) {
  NotBuilt("ResourceHUD::TutorialShowResourceBar");
}
void ResourceHUD::TutorialShowResourcePlusBtn(bool /*a_show*/) {
  NotBuilt("ResourceHUD::TutorialShowResourcePlusBtn");
}
void ResourceHUD::ShowResourcePlusBtn(bool /*a_show*/) {
  NotBuilt("ResourceHUD::ShowResourcePlusBtn");
}
void ResourceHUD::SetResourcesInteractable(bool /*a_interactable*/) {
  NotBuilt("ResourceHUD::SetResourcesInteractable");
}
void ResourceHUD::HideForFollowCam(bool /*a_hide*/) {
  NotBuilt("ResourceHUD::HideForFollowCam");
}
void ResourceHUD::RefreshLayout() {
  NotBuilt("ResourceHUD::RefreshLayout");
}
void ResourceHUD::ResetAfterResync() {
  NotBuilt("ResourceHUD::ResetAfterResync");
}
bool ResourceHUD::canShowDust() {
  NotBuilt("ResourceHUD::canShowDust");
}
bool ResourceHUD::canShowTP() {
  NotBuilt("ResourceHUD::canShowTP");
}
void ResourceHUD::OnEnabled() {
  NotBuilt("ResourceHUD::OnEnabled");
}
void ResourceHUD::OnStarted() {
  NotBuilt("ResourceHUD::OnStarted");
}

}  // namespace qorv
