#include "ui/defense/DefenseRewardsHUDButton.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "net/VTSRequest.h"

namespace qorv {

QORV_DESCRIBE(DefenseRewardsHUDButton) {
  type.Add("m_timeRemainingTxt", &Self::m_timeRemainingTxt);
  type.Add("m_safeIcon0", &Self::m_safeIcon0);
  type.Add("m_safeIcon1", &Self::m_safeIcon1);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_numCratesReadyParam", &Self::m_numCratesReadyParam);
}
DefenseRewardsHUDButton::DefenseRewardsHUDButton() = default;
DefenseRewardsHUDButton::~DefenseRewardsHUDButton() = default;
void DefenseRewardsHUDButton::Init() {
  NotBuilt("DefenseRewardsHUDButton::Init");
}
void DefenseRewardsHUDButton::Refresh() {
  NotBuilt("DefenseRewardsHUDButton::Refresh");
}
void DefenseRewardsHUDButton::ForceRecheck() {
  NotBuilt("DefenseRewardsHUDButton::ForceRecheck");
}
void DefenseRewardsHUDButton::OnEnabled() {}
void DefenseRewardsHUDButton::OnDisabled() {}

}  // namespace qorv
