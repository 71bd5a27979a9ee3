// A row that describes an activity of an event: what to do, how much progress it gives, and how often it counts.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/math/FixedValue.h"
#include "foundation/math/Vectors.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class Label;
class Picture;
class RewardProgressBarInstance;

class EventDescriptionPanel final : public Component {
  QORV_TYPE(EventDescriptionPanel, Component)
 public:
  EventDescriptionPanel();
  ~EventDescriptionPanel() override;

  void UpdateView(const RewardProgressBarTemplate::Activity& a_activityData,
                  const RewardProgressBarInstance* a_rewardProgressBarInstance, FixedValue a_multiplier);
  static int32_t GetActivityRepeatCount(const RewardProgressBarTemplate::Activity& a_activityData);  // 0: no limit
  void SetStyle(bool a_styleA);  // lists alternate between the two styles

 private:
  void ShowReward(const RewardProgressBarTemplate::Activity& a_activity, FixedValue a_multiplier);

  // Set by the .tree file.
  Ref<Picture> m_icon;
  Ref<Label> m_descriptionText;
  Ref<Label> m_limitText;
  Ref<Label> m_rewardText;
  Ref<SceneObject> m_itemCompleteIcon;
  Ref<Picture> m_bgShade;
  Color m_textColorA;
  Color m_textColorB;
  Ref<LocalizationText> m_unlimited;
  Ref<LocalizationText> m_neverResetIntervalText;

  Ref<LocalizationText> m_additionRewardText;
};

}  // namespace qorv
