#include "ui/tutorial/TutorialMissionPanel.h"

#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MaskableGraphic_Extension.h"
#include "ui/tutorial/CallOnce.h"

namespace qorv {

QORV_DESCRIBE(TutorialMissionPanel) {
  QORV_FIELDS(m_activeGoalText, m_animator, m_progressAnimator);
  QORV_METHODS(OnProgressUpdateComplete);
  type.Method("SetNextMissionText", &Self::SetNextMissionText).With(New<AwaitedCall>());
  type.Method("Animator_ProgressUpdate", &Self::Animator_ProgressUpdate).With(New<AwaitedCall>());
  type.Method("MissionCompleteAnimationComplete", &Self::MissionCompleteAnimationComplete).With(New<AwaitedCall>());
  type.Method("TutorialCompleteAnimationComplete", &Self::TutorialCompleteAnimationComplete).With(New<AwaitedCall>());
}
QORV_DESCRIBE(TutorialProgressPips) {
  QORV_FIELDS(m_progressBar);
  type.Method("OnStepComplete", &Self::OnStepComplete).With(New<AwaitedCall>());
}

static const NameHash HIDE_TRIGGER("Hide");
static const NameHash EXIT_TRIGGER("Exit");
static const NameHash COMPLETE_TRIGGER("Complete");
static const NameHash PROGRESS_KEY("StepLevel");
static constexpr const char* c_IdleAnim = "tutorialProgression_idle";
static constexpr const char* c_progressAnimPrefix = "tutorialProgressionStep_0";

TutorialMissionPanel::TutorialMissionPanel() = default;
TutorialMissionPanel::~TutorialMissionPanel() = default;

void TutorialMissionPanel::OnCreated() {
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &TutorialMissionPanel::OnPlayerReloaded);
  }
  Owner().SetOrder(1);
}
void TutorialMissionPanel::OnPlayerReloaded() {
  Destroy(&Owner());
}

void TutorialMissionPanel::SetMissionText(Ref<LocalizationText> a_text) {
  m_missionText = std::move(a_text);
  SetNextMissionText();
}
void TutorialMissionPanel::SetNextMissionText() {
  MaskableGraphic_Extension::SetText(m_activeGoalText, m_missionText.Get());
}
void TutorialMissionPanel::SetIdleState() {
  if (m_animator) m_animator->Play(c_IdleAnim);
}
void TutorialMissionPanel::HidePanel(bool a_hide) {
  if (m_animator) m_animator->Set(HIDE_TRIGGER, a_hide);
}

void TutorialMissionPanel::MissionComplete(Ref<LocalizationText> a_nextMission, bool a_finalMission,
                                           Callback a_animComplete) {
  constexpr float c_goneAfter = 5;
  if (a_nextMission) m_missionText = std::move(a_nextMission);
  if (!m_animator) return;
  m_animator->Trigger(COMPLETE_TRIGGER);
  m_animator->Set(EXIT_TRIGGER, a_finalMission);
  if (a_animComplete) (a_finalMission ? CloseAnimComplete : CompleteAnimComplete).Add(nullptr, a_animComplete);
  if (a_finalMission) Destroy(&Owner(), c_goneAfter);
}
void TutorialMissionPanel::MissionCompleteAnimationComplete() {
  CallOnce(CompleteAnimComplete);
}
void TutorialMissionPanel::TutorialCompleteAnimationComplete() {
  CallOnce(CloseAnimComplete);
}

void TutorialMissionPanel::SetProgessLevel(int32_t a_progress, Callback a_OnProgressComplete) {
  if (m_progressAnimator && m_progressAnimator->GetFloat(PROGRESS_KEY) >= static_cast<float>(a_progress)) {
    m_newProgress = -1;
    if (a_OnProgressComplete) a_OnProgressComplete();
    return;
  }
  if (a_OnProgressComplete) SetOnly(del_onProgressComplete, std::move(a_OnProgressComplete));
  m_newProgress = a_progress;
}
void TutorialMissionPanel::Animator_ProgressUpdate() {
  if (m_newProgress >= 0 && m_progressAnimator) {
    m_progressAnimator->Set(PROGRESS_KEY, static_cast<float>(m_newProgress));
  }
}
void TutorialMissionPanel::OnProgressUpdateComplete() {
  CallOnce(del_onProgressComplete);
}
void TutorialMissionPanel::SetProgressImmediate(int32_t a_progress) {
  const auto progress = static_cast<float>(a_progress);
  if (!m_progressAnimator || !m_progressAnimator->Ready()) return;
  if (m_progressAnimator->GetFloat(PROGRESS_KEY) >= progress) return;
  m_progressAnimator->Set(PROGRESS_KEY, progress);
  m_progressAnimator->Play(c_progressAnimPrefix + std::to_string(a_progress));
}

void TutorialProgressPips::OnStepComplete() {
  if (m_progressBar) m_progressBar->OnProgressUpdateComplete();
}

}  // namespace qorv
