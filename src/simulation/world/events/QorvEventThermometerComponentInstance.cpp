/*
 * Gives a live event's thermometer its progress and breakpoint states by passing the questions on
 * to a reward progress bar, which may be missing. Collecting is a round trip: the local state is
 * checked first, the rewards are requested, and the breakpoint is marked as collected only once
 * they are granted.
 */
#include "simulation/world/events/QorvEventThermometerComponentInstance.h"

#include <fmt/format.h>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

QORV_DESCRIBE(QorvEventThermometerComponentInstance) {
  // MayBeNone matches the null checks in the methods, which treat a missing bar as one without
  // progress or breakpoints.
  type.Add("m_progressBarInstance", &Self::m_progressBarInstance).With(New<MayBeNone>());
}

LogSubSystem& QorvEventThermometerComponentInstance::SubSys =
    LogSubSystem::Create("QorvEventThermometerComponentInstance", LogLevel::All);

QorvEventThermometerComponentInstance::QorvEventThermometerComponentInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

int32_t QorvEventThermometerComponentInstance::MaxProgress() const {
  // Both a missing bar and a bar whose template is not found end in 0, so callers must not divide
  // by the result unchecked.
  const RewardProgressBarTemplate* bar = m_progressBarInstance ? m_progressBarInstance->Template() : nullptr;
  return bar ? bar->GetMaximumProgress() : 0;
}
QorvEventThermometerComponentInstance::BreakpointState QorvEventThermometerComponentInstance::GetBreakpointState(
    int32_t a_index) const {
  return m_progressBarInstance ? m_progressBarInstance->GetBreakpointState(a_index) : BreakpointState::NotComplete;
}

void QorvEventThermometerComponentInstance::CollectBreakpoint(int32_t a_index, RewardsCallback a_callback) {
  // Refuses breakpoints that are not reached, already collected or out of range, and answers with
  // null without a request. It also proves that the bar exists, because without one the state is
  // NotComplete, so the next lines can use it directly.
  if (GetBreakpointState(a_index) != BreakpointState::Complete) {
    if (a_callback) a_callback(nullptr);
    return;
  }
  const int32_t barID = m_progressBarInstance->TemplateID();
  const auto onGranted = [self = Ref<Self>(this), a_index, barID] {
    // The server's data may have replaced the player's since the request, so the grant is applied
    // to the newest instance and not to the captured one. The captured Ref keeps the old instance
    // alive until then.
    const Self& newest = Newest(*self, &QorvEventData::m_activeThermometerContainer);
    if (newest.m_progressBarInstance) newest.m_progressBarInstance->SetBreakpointCollected(a_index, nullptr);
    AnalyticsPort::Get().ThermometerCollectReward(barID, a_index, newest.Progress(), newest.EventTemplateID());
  };
  RequestRewards("RequestCollectThermometerBreakpoint", &a_index,
                 fmt::format("Collecting rewards from Breakpoint Index:{} EventTemplateID:{} RewardBarID:{}", a_index,
                             EventTemplateID(), barID),
                 onGranted, std::move(a_callback));
}

}  // namespace qorv
