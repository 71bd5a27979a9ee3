// A row that says what earns progress in an event, how much, and how often.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/math/FixedValue.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class RewardProgressBarInstance;

class EventDescriptionPanel final : public Component {
  QORV_TYPE(EventDescriptionPanel, Component)
 public:
  EventDescriptionPanel();
  ~EventDescriptionPanel() override;

  void UpdateView(const RewardProgressBarTemplate::Activity& a_activityData,
                  const RewardProgressBarInstance* a_rewardProgressBarInstance, FixedValue a_multiplier);
  static int32_t GetActivityRepeatCount(const RewardProgressBarTemplate::Activity& a_activityData);
  void SetStyle(bool a_styleA);  // lists alternate
};

}  // namespace qorv
