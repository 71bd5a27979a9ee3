#include "ui/missions/AchievementEntry.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "ui/base/ImageSwapper.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/widgets/QorvProgressBar.h"

namespace qorv {

QORV_DESCRIBE_ENUM(AchievementEntry::AR_STATE) {
  QORV_MEMBERS(AchievementEntry::AR_STATE, INCOMPLETE, READY_TO_COLLECT, EXHAUSTED, SLIDING);
}
QORV_DESCRIBE(AchievementEntry) {
  type.Add("m_Icon", &Self::m_Icon);
  type.Add("m_Title", &Self::m_Title);
  type.Add("m_Description", &Self::m_Description);
  type.Add("m_resourceValueText", &Self::m_resourceValueText);
  type.Add("m_CollectButton", &Self::m_CollectButton);
  type.Add("m_CollectButtonText", &Self::m_CollectButtonText);
  type.Add("m_swirlyObject", &Self::m_swirlyObject);
  type.Add("m_rewardImageSwapper", &Self::m_rewardImageSwapper);
  type.Add("m_stateAnimator", &Self::m_stateAnimator);
  type.Add("m_resourceEmitPoint", &Self::m_resourceEmitPoint);
  type.Add("m_resourceShowerSettings", &Self::m_resourceShowerSettings);
  type.Add("m_progressBar", &Self::m_progressBar);
  type.Add("m_lastState", &Self::m_lastState);
}
AchievementEntry::AchievementEntry() = default;
AchievementEntry::~AchievementEntry() = default;
void AchievementEntry::UpdateView(Ref<MissionGroupInstance> /*a_groupInstance*/, int32_t /*a_submissionIndex*/,
                                  bool /*a_creating*/) {
  NotBuilt("AchievementEntry::UpdateView");
}
void AchievementEntry::ShowInProgress(bool /*a_inProgress*/) {
  NotBuilt("AchievementEntry::ShowInProgress");
}
void AchievementEntry::OnButtonClicked() {
  NotBuilt("AchievementEntry::OnButtonClicked");
}
void AchievementEntry::Animator_SlideOutComplete() {
  NotBuilt("AchievementEntry::Animator_SlideOutComplete");
}
bool AchievementEntry::IsCrateReward() const {
  NotBuilt("AchievementEntry::IsCrateReward");
}
Vector3 AchievementEntry::rewardPosition() const {
  NotBuilt("AchievementEntry::rewardPosition");
}
Vector3 AchievementEntry::resourceEmitPoint() const {
  NotBuilt("AchievementEntry::resourceEmitPoint");
}
void AchievementEntry::OnEnabled() {}

}  // namespace qorv
