/*
 * Looks up the stage component on the owner of the timeline, or stores null without an owner.
 */
#include "cinematics/actions/CinematicAction.h"

#include "cinematics/stage/QorvCinematicsStage.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CinematicAction) {
  QORV_FIELDS(m_blocking);
}
QORV_DESCRIBE(QorvCinematicAction) {}

void CinematicAction::InitializeAction(SceneObject* a_owner, KeyFrame* a_parent) {
  KeyFrameAction::InitializeAction(a_owner, a_parent);
  m_stage = a_owner ? a_owner->Get<CinematicsStage>() : nullptr;
}
void QorvCinematicAction::InitializeAction(SceneObject* a_owner, KeyFrame* a_parent) {
  CinematicAction::InitializeAction(a_owner, a_parent);
  // Hides the base class member of the same name, which RunTimed tests. The base call above sets
  // that one.
  m_stage = a_owner ? a_owner->Get<QorvCinematicsStage>() : nullptr;
}

}  // namespace qorv
