/*
 * Passes the object to deploy and m_target to the hand, after the base class has created the popup
 * and determined that position from the zone.
 */
#include "tutorial/popups/MultiTapPopupAction.h"

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "ui/tutorial/TutorialHand.h"

namespace qorv {

QORV_DESCRIBE(MultiTapPopupAction) {
  QORV_FIELDS(m_deployedObject);
}

void MultiTapPopupAction::Start() {
  AttachPopupToDeploymentZone::Start();
  TutorialHand* hand = m_popupInstance ? m_popupInstance->Get<TutorialHand>() : nullptr;
  if (hand) hand->InitMultiTap(m_deployedObject, m_target);
}

}  // namespace qorv
