// A progress bar that the player fills during a live event. The rewards of the breakpoints reached can be collected.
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
  BreakpointState GetBreakpointState(int32_t a_index) const;  // NotComplete for an invalid index
  void CollectBreakpoint(int32_t a_index, RewardsCallback a_callback);

  Ref<RewardProgressBarInstance> m_progressBarInstance;  // may be null
};

}  // namespace qorv
