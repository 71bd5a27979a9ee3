/*
 * Shows the type and amount of a resource on a popup; the base class must create the popup before
 * its text can be filled in.
 */
#include "tutorial/popups/ResourceCollectionPopupAction.h"

#include "foundation/types/Describe.h"
#include "ui/hud/ResourceBarPanel.h"

namespace qorv {

QORV_DESCRIBE(ResourceCollectionPopupAction) {
  QORV_FIELDS(m_resourceType, m_amount);
}

void ResourceCollectionPopupAction::Start() {
  PopupAction::Start();
  ResourceCollectionText* text = m_popupInstance ? m_popupInstance->Get<ResourceCollectionText>() : nullptr;
  if (text) text->Init(m_amount, m_resourceType);
}

}  // namespace qorv
