#include "screens/ScreenEvents.h"

#include "net/TimeUtility.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

Ref<QorvEventInstance> ScreenEvents::Start(PlayerData& a_player, int32_t a_templateID, float a_hours) {
  const Ref<QorvEventTemplate> content = QorvEventManager::Instance()->GetEventTemplate(a_templateID);
  if (!content) return nullptr;
  const DateTime now = TimeUtility::Server();
  const DateTime end = now + TimeSpan::FromHours(a_hours);
  const auto event =
      New<QorvEventInstance>(*content, now - TimeSpan::FromDays(1), end, end + TimeSpan::FromDays(1), "");
  if (!a_player.SystemStatus) a_player.SystemStatus = New<SystemStatus>();
  a_player.SystemStatus->m_eventsEnabled = true;
  if (!a_player.QorvEventData) a_player.QorvEventData = New<QorvEventData>();
  a_player.QorvEventData->AddNewEvent(event, *New<QorvEventUpdateData>(Ref(&a_player), now));
  return event;
}

void ScreenEvents::StartAll(PlayerData& a_player, float a_hours) {
  for (const Ref<QorvEventTemplate>& content : QorvEventManager::Instance()->Manifest->m_eventTemplates) {
    Start(a_player, content->m_templateID, a_hours);
  }
  FillBars(a_player, 0.5f);
}

static void Fill(Ref<RewardProgressBarInstance>& a_bar, float a_share) {
  const RewardProgressBarTemplate* content = a_bar ? a_bar->Template() : nullptr;
  if (!content) return;
  const auto progress = static_cast<int32_t>(static_cast<float>(content->GetMaximumProgress()) * a_share);
  RewardProgressBarInstance::States states(content->m_breakpoints.size());
  for (int32_t index = 0; index < content->GetRewardBreakpointIndexForProgress(progress); ++index) {
    states[index] = index == 0 ? RewardProgressBarInstance::BreakpointState::Collected
                               : RewardProgressBarInstance::BreakpointState::Complete;
  }
  a_bar = New<RewardProgressBarInstance>(content->m_templateID, progress, std::move(states));
}
void ScreenEvents::FillBars(PlayerData& a_player, float a_share) {
  QorvEventData& events = *a_player.QorvEventData;
  const auto fill = [&](const auto& a_container) {
    for (const auto& part : a_container.m_componentInstances) Fill(part->m_progressBarInstance, a_share);
  };
  fill(events.m_activeThermometerContainer);
  fill(events.m_activeMarketContainer);
  fill(events.m_activeLeaderboardContainer);
}

}  // namespace qorv
