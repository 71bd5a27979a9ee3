#include "ui/hud/ResourceBarPanel.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"

namespace qorv {

QORV_DESCRIBE(ResourceBarPanel) {
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_valueText", &Self::m_valueText);
  type.Add("m_additionParent", &Self::m_additionParent);
  type.Add("m_additionTemplateTID", &Self::m_additionTemplateTID);
  type.Add("m_deductionTemplateTID", &Self::m_deductionTemplateTID);
  type.Add("m_resIcon", &Self::m_resIcon);
  type.Add("m_resType", &Self::m_resType);
  type.Add("m_overlayCanvasGroup", &Self::m_overlayCanvasGroup);
  type.Add("m_resButton", &Self::m_resButton);
  type.Add("m_clickAreaImage", &Self::m_clickAreaImage);
  type.Add("m_updateToCurrentPlayerData", &Self::m_updateToCurrentPlayerData);
  type.Add("m_shopNotAvailableInCombat", &Self::m_shopNotAvailableInCombat);
  type.Add("m_plusGO", &Self::m_plusGO);
  type.Add("m_firstRevealTrigger", &Self::m_firstRevealTrigger);
  type.Add("m_duration", &Self::m_duration);
  type.Method("OpenStoreForResource", &Self::OpenStoreForResource);
}

Event<> ResourceBarPanel::OnResourceClicked;

void ResourceBarPanel::SetResourceType(Enums::RTYPE /*a_type*/) {
  NotBuilt("ResourceBarPanel::SetResourceType");
}
SceneObject* ResourceBarPanel::AttractionPoint() const {
  NotBuilt("ResourceBarPanel::AttractionPoint");
}
void ResourceBarPanel::UpdateDisplay(int32_t /*a_value*/, bool /*a_lerp*/) {
  NotBuilt("ResourceBarPanel::UpdateDisplay");
}
void ResourceBarPanel::UpdateToBeCurrent(bool /*a_lerp*/) {
  NotBuilt("ResourceBarPanel::UpdateToBeCurrent");
}
void ResourceBarPanel::SetFinalUpdateValue(int32_t /*a_value*/) {
  NotBuilt("ResourceBarPanel::SetFinalUpdateValue");
}
void ResourceBarPanel::LockChanges(bool /*a_lock*/) {
  NotBuilt("ResourceBarPanel::LockChanges");
}
void ResourceBarPanel::TriggerIconPulse(int32_t /*a_amountToAdd*/) {
  NotBuilt("ResourceBarPanel::TriggerIconPulse");
}
void ResourceBarPanel::TriggerCollectionCompleteAnimation(int32_t /*a_fullAmount*/) {
  NotBuilt("ResourceBarPanel::TriggerCollectionCompleteAnimation");
}
void ResourceBarPanel::TriggerRevealAnimation() {
  NotBuilt("ResourceBarPanel::TriggerRevealAnimation");
}
void ResourceBarPanel::SetPlusBtnActive(bool /*a_active*/) {
  NotBuilt("ResourceBarPanel::SetPlusBtnActive");
}
void ResourceBarPanel::SetInteractable(bool /*a_interactable*/) {
  NotBuilt("ResourceBarPanel::SetInteractable");
}
void ResourceBarPanel::ForceIcon(int32_t /*a_spriteTID*/) {
  NotBuilt("ResourceBarPanel::ForceIcon");
}
void ResourceBarPanel::OpenStoreForResource() {
  NotBuilt("ResourceBarPanel::OpenStoreForResource");
}
void ResourceBarPanel::OnStarted() {
  NotBuilt("ResourceBarPanel::OnStarted");
}
void ResourceBarPanel::OnEnabled() {
  NotBuilt("ResourceBarPanel::OnEnabled");
}
void ResourceBarPanel::OnDisabled() {
  NotBuilt("ResourceBarPanel::OnDisabled");
}
void ResourceBarPanel::OnLateFrame() {
  NotBuilt("ResourceBarPanel::OnLateFrame");
}

QORV_DESCRIBE(ResourceCollectionText) {
  type.Add("m_amountText", &Self::m_amountText);
}

void ResourceCollectionText::Init(int32_t /*a_amount*/, Enums::RTYPE /*a_type*/) {
  NotBuilt("ResourceCollectionText::Init");
}

}  // namespace qorv
