#include "ui/events/LiveEvents.h"

#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/LeaderboardPort.h"
#include "simulation/world/events/QorvEventComponentTemplate.h"

namespace qorv {

QorvEventData* LiveEvents::Record() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->QorvEventData.Get() : nullptr;
}

bool LiveEvents::AreEnabled() {
  const PlayerData* player = PlayerData::Current();
  return !player || !player->SystemStatus || player->SystemStatus->m_eventsEnabled;
}

Ref<QorvEventInstance> LiveEvents::Newest(const Ref<QorvEventInstance>& a_event) {
  const QorvEventData* record = a_event ? Record() : nullptr;
  QorvEventInstance* newest = record ? record->FindEventInstance(*a_event->Identifier()) : nullptr;
  return newest ? newest : a_event;
}

QorvEventComponentData* LiveEvents::FirstPart(const QorvEventInstance& a_event) {
  const QorvEventTemplate* content = a_event.Template();
  return content && !content->m_components.empty() ? content->m_components[0].Get() : nullptr;
}

Ref<QorvEventLeaderboardComponentInstance> LiveEvents::LeaderboardOf(const QorvEventInstance& a_event) {
  const QorvEventComponentData* first = FirstPart(a_event);
  if (!first || first->m_componentType != QorvEventComponentData::ComponentType::Leaderboard) return nullptr;
  return Find(&QorvEventData::m_activeLeaderboardContainer, a_event, first->m_componentID);
}

bool LiveEvents::HasReward(const QorvEventThermometerComponentInstance& a_bar) {
  for (int32_t index = 0; index < a_bar.BreakpointCount(); ++index) {
    if (a_bar.GetBreakpointState(index) == RewardProgressBarInstance::BreakpointState::Complete) return true;
  }
  return false;
}

// While the player's rank is unknown, there may be a reward for it.
bool LiveEvents::HasReward(const QorvEventLeaderboardComponentInstance& a_board) {
  if (!a_board.CanCollectRewards()) return false;
  const Ref<EventLeaderboard> ranks = a_board.GetLeaderboard();
  const auto own = ranks ? ranks->LocalUserScore() : std::nullopt;
  return !own || a_board.Template()->GetBreakpointForRank(own->rank);
}

}  // namespace qorv
