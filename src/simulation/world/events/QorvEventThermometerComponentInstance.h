// A bar that the player fills during a live event. What is reached can be collected.
#pragma once

#include "simulation/world/events/QorvEventComponentInstance.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

class QorvEventThermometerComponentInstance : public QorvEventComponentInstance {
  QORV_TYPE(QorvEventThermometerComponentInstance, QorvEventComponentInstance)
 public:
  using BreakpointState = RewardProgressBarInstance::BreakpointState;
  static LogSubSystem& SubSys;

  QorvEventThermometerComponentInstance() = default;
  explicit QorvEventThermometerComponentInstance(QSJsonReader& a_reader);

  int32_t Progress() const { return m_progressBarInstance ? m_progressBarInstance->Progress() : 0; }
  int32_t MaxProgress() const;
  int32_t BreakpointCount() const { return m_progressBarInstance ? m_progressBarInstance->BreakpointCount() : 0; }
  BreakpointState GetBreakpointState(int32_t a_index) const;  // NotComplete outside of the list
  void CollectBreakpoint(int32_t a_index, RewardsCallback a_callback);

  Ref<RewardProgressBarInstance> m_progressBarInstance;  // may be none
};

}  // namespace qorv
