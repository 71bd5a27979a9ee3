#include "ui/events/EventDescriptionPanel.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EventDescriptionPanel) {}

EventDescriptionPanel::EventDescriptionPanel() = default;
EventDescriptionPanel::~EventDescriptionPanel() = default;

void EventDescriptionPanel::UpdateView(const RewardProgressBarTemplate::Activity& /*a_activityData*/,
                                       const RewardProgressBarInstance* /*a_rewardProgressBarInstance*/,
                                       FixedValue /*a_multiplier*/) {
  NotBuilt("EventDescriptionPanel::UpdateView");
}
int32_t EventDescriptionPanel::GetActivityRepeatCount(const RewardProgressBarTemplate::Activity& /*a_activityData*/) {
  NotBuilt("EventDescriptionPanel::GetActivityRepeatCount");
}
void EventDescriptionPanel::SetStyle(bool /*a_styleA*/) {
  NotBuilt("EventDescriptionPanel::SetStyle");
}

}  // namespace qorv
