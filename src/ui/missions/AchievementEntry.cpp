#include "ui/missions/AchievementEntry.h"

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/widgets/QorvProgressBar.h"

namespace qorv {

QORV_DESCRIBE_ENUM(AchievementEntry::AR_STATE) {
  type.In<AchievementEntry>();
  QORV_MEMBERS(AchievementEntry::AR_STATE, INCOMPLETE, READY_TO_COLLECT, EXHAUSTED, SLIDING);
}
QORV_DESCRIBE(AchievementEntry) {
  QORV_FIELDS(m_Icon, m_Title, m_Description, m_resourceValueText, m_CollectButton, m_CollectButtonText, m_swirlyObject,
              m_rewardImageSwapper, m_stateAnimator, m_resourceEmitPoint, m_resourceShowerSettings, m_progressBar,
              m_collectedMark, m_lastState);
  QORV_METHODS(OnButtonClicked, Animator_SlideOutComplete);
}

AchievementEntry::AchievementEntry() = default;
AchievementEntry::~AchievementEntry() = default;

void AchievementEntry::OnEnabled() {
  if (m_state == AR_STATE::SLIDING) ShowState(m_targetState);  // hiding the row has cancelled the sliding animation
  if (!m_lastState.empty()) UIUtils::SetTrigger(m_stateAnimator, m_lastState);
}

void AchievementEntry::UpdateView(Ref<MissionGroupInstance> a_groupInstance, int32_t a_submissionIndex,
                                  bool a_creating) {
  m_groupInstance = std::move(a_groupInstance);
  m_submissionIndex = a_submissionIndex;
  m_currentSubmission = m_groupInstance->GetSubMission(a_submissionIndex);
  UIUtils::SetActive(m_swirlyObject, false);
  if (!m_currentSubmission) return;
  const bool isCollected = m_currentSubmission->CollectedReward();
  UIUtils::SetActive(m_collectedMark, isCollected);
  if (isCollected) {
    UpdatePanel();
    SetCollected();
    return;
  }
  const AR_STATE state = m_currentSubmission->IsComplete() ? AR_STATE::READY_TO_COLLECT : AR_STATE::INCOMPLETE;
  if (a_creating) {
    ShowState(state);
  } else {
    AnimateSlideInAndOut(state);
  }
}

void AchievementEntry::ShowState(AR_STATE a_state) {
  UpdatePanel();
  if (a_state == AR_STATE::READY_TO_COLLECT) {
    SetComplete();
  } else {
    SetIncomplete();
  }
}

void AchievementEntry::UpdatePanel() {
  m_index = m_groupInstance->TemplateID();
  UIUtils::SetText(m_Title, m_groupInstance->DisplayName());
  UIUtils::SetText(m_Description, m_groupInstance->GetSubMissionDescription(m_submissionIndex),
                   m_groupInstance->GetSubMissionMadLibs(m_submissionIndex));
  UIUtils::SetActive(m_resourceValueText, !IsCrateReward());
  if (const MissionTemplate* mission = m_currentSubmission->Template()) {
    UIUtils::SetMadlibArgs(m_resourceValueText, "NUM", mission->Reward(), true);
    if (m_rewardImageSwapper) m_rewardImageSwapper->SetCurrentIndex(static_cast<int32_t>(mission->RewardType()) - 1);
  }
  const auto* group = dynamic_cast<const MissionGroupTemplate*>(m_groupInstance->Template());
  if (group) SpriteDisplayData::UpdateImage(m_Icon, group->GetIcon());
}

void AchievementEntry::SetCollected() {
  m_state = AR_STATE::EXHAUSTED;
  UIUtils::SetActive(m_CollectButton, false);
  UIUtils::SetActive(m_progressBar, false);
}
void AchievementEntry::SetComplete() {
  m_state = AR_STATE::READY_TO_COLLECT;
  UIUtils::SetActive(m_CollectButton, true);
  UIUtils::SetInteractive(m_CollectButton, true);
  UIUtils::SetActive(m_progressBar, false);
}
void AchievementEntry::SetIncomplete() {
  m_state = AR_STATE::INCOMPLETE;
  UIUtils::SetActive(m_CollectButton, false);
  UIUtils::SetInteractive(m_CollectButton, false);
  if (!m_progressBar) return;
  UIUtils::SetActive(m_progressBar, true);
  m_progressBar->UpdateProgressBar(m_currentSubmission->Progress(), m_currentSubmission->Goal(), false);
}

void AchievementEntry::AnimateSlideInAndOut(AR_STATE a_transitionToState) {
  m_targetState = a_transitionToState;
  m_state = AR_STATE::SLIDING;
  UIUtils::SetInteractive(m_CollectButton, false);
  UIUtils::SetBool(m_stateAnimator, "Hide", true);
}
void AchievementEntry::Animator_SlideOutComplete() {
  if (m_state == AR_STATE::SLIDING) ShowState(m_targetState);
  UIUtils::SetBool(m_stateAnimator, "Hide", false);
}

void AchievementEntry::ShowInProgress(bool a_inProgress) {
  UIUtils::SetActive(m_CollectButtonText, !a_inProgress);
  UIUtils::SetActive(m_swirlyObject, a_inProgress);
  // While the row is sliding, the next mission determines the button's state.
  if (m_state != AR_STATE::SLIDING) UIUtils::SetInteractive(m_CollectButton, !a_inProgress);
}
void AchievementEntry::OnButtonClicked() {
  ButtonClicked.Raise(this);
}

bool AchievementEntry::IsCrateReward() const {
  const MissionTemplate* mission = m_currentSubmission ? m_currentSubmission->Template() : nullptr;
  return mission && mission->RewardType() == MissionRewardType::Crate;
}
Vector3 AchievementEntry::rewardPosition() const {
  return m_rewardImageSwapper ? m_rewardImageSwapper->Owner().Position() : Vector3();
}
Vector3 AchievementEntry::resourceEmitPoint() const {
  if (m_resourceEmitPoint) return m_resourceEmitPoint->Position();
  if (m_CollectButtonText) return m_CollectButtonText->Owner().Position();
  return m_CollectButton ? m_CollectButton->Owner().Position() : rewardPosition();
}

}  // namespace qorv
