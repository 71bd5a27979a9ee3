#include "ui/events/EventDescriptionPanel.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/GameStateRequirements.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(EventDescriptionPanel) {
  QORV_FIELDS(m_icon, m_descriptionText, m_limitText, m_rewardText, m_itemCompleteIcon, m_bgShade, m_textColorA,
              m_textColorB, m_unlimited, m_neverResetIntervalText);
}

using Activity = RewardProgressBarTemplate::Activity;
using ResetInterval = RewardProgressBarTemplate::ActivityResetInterval;

EventDescriptionPanel::EventDescriptionPanel()
    : m_additionRewardText(New<LocalizationText>("Events", "AdditionalReward")) {}
EventDescriptionPanel::~EventDescriptionPanel() = default;

void EventDescriptionPanel::UpdateView(const Activity& a_activityData,
                                       const RewardProgressBarInstance* a_rewardProgressBarInstance,
                                       FixedValue a_multiplier) {
  SpriteDisplayData::UpdateImage(m_icon, a_activityData.m_iconTID);
  UIUtils::SetText(m_descriptionText, a_activityData.m_description);
  ShowReward(a_activityData, a_multiplier);
  switch (a_activityData.m_resetInterval) {
    case ResetInterval::None:
      UIUtils::SetText(m_limitText, m_unlimited);
      return UIUtils::SetActive(m_itemCompleteIcon, false);
    case ResetInterval::Never:
      UIUtils::SetText(m_limitText, m_neverResetIntervalText);
      break;
    case ResetInterval::Daily:
      UIUtils::SetMadlibArgs(m_limitText, "NUM", GetActivityRepeatCount(a_activityData), true);
      break;
    default:
      return;
  }
  const RewardProgressBarInstance::ActivityInstance* activity =
      a_rewardProgressBarInstance ? a_rewardProgressBarInstance->LookupActivityByName(a_activityData.m_debugName)
                                  : nullptr;
  // The progress of an activity restarts after its last repetition.
  const bool isDone = activity && (activity->m_progress >= a_activityData.m_goal ||
                                   !a_activityData.CanContinue(activity->m_completionCount));
  UIUtils::SetActive(m_itemCompleteIcon, isDone);
}

void EventDescriptionPanel::ShowReward(const Activity& a_activity, FixedValue a_multiplier) {
  const int32_t base = a_activity.m_progressAmt < 0 ? a_activity.m_goal : a_activity.m_progressAmt;
  const int32_t extra = static_cast<int32_t>(static_cast<float>(base) * a_multiplier.ToFloat()) - base;
  if (extra < 1) return UIUtils::SetMadlibArgs(m_rewardText, "NUM", base, true);
  UIUtils::SetText(m_rewardText, m_additionRewardText);
  UIUtils::SetMadlibArgs(m_rewardText, "NUM", base, false);
  UIUtils::SetMadlibArgs(m_rewardText, "NUM2", extra, true);
}

int32_t EventDescriptionPanel::GetActivityRepeatCount(const Activity& a_activityData) {
  const ServerShared::ResultList* results = a_activityData.m_results.Get();
  for (int32_t index = 0; results && index < results->GetResultCount(); ++index) {
    const ServerShared::Result* result = results->GetResult(index);
    ServerShared::RequirementList* conditions = result ? result->m_ResultRequirements.Get() : nullptr;
    const auto* limit = conditions ? conditions->GetRequirementOfType<ReqRewardActivityCompleteLimit>() : nullptr;
    if (limit) return limit->Limit;
  }
  return 0;
}

void EventDescriptionPanel::SetStyle(bool a_styleA) {
  UIUtils::SetEnabled(m_bgShade, a_styleA);
  for (const Ref<Label>& label : {m_descriptionText, m_limitText}) {
    if (label) label->SetColor(a_styleA ? m_textColorA : m_textColorB);
  }
}

}  // namespace qorv
