// A part of an instance of a live event as the player has it: a thermometer, a map, a market or a leaderboard. Parts
// are replaced with the player's whole record, so nobody outside keeps one: the key finds the current one.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

class CollectProgressBarRewardResponse;
class LootTableRewards;
class QorvEventData;
class QorvEventInstance;
namespace ServerShared {
class EventParticipant;
}

class QorvEventComponentInstance : public Object {
  QORV_TYPE(QorvEventComponentInstance, Object)
 public:
  using Rewards = std::vector<Ref<LootTableRewards>>;
  using RewardsCallback = std::function<void(const Rewards*)>;  // none: nothing was collected

  bool BelongsTo(const QorvEventInstanceIdentifier& a_event) const {
    return m_instanceIdentifier && m_instanceIdentifier->Matches(a_event);
  }
  int32_t EventTemplateID() const { return m_instanceIdentifier ? m_instanceIdentifier->TemplateId : 0; }

  Ref<QorvEventInstanceIdentifier> m_instanceIdentifier;  // may be none
  int32_t m_componentId = 0;                              // of its template; of a thermometer, of its bar

 protected:
  QorvEventComponentInstance() = default;

  QorvEventInstance* FindEvent() const;   // in the player's record; may be none
  static QorvEventData* CurrentRecord();  // may be none
  // The part as the record has it now, for replies: a sync may have come before them. Itself when it is gone.
  template <class T, class Container>
  static T& Newest(T& a_part, Container QorvEventData::*a_container) {
    QorvEventData* record = CurrentRecord();
    if (!record || !a_part.m_instanceIdentifier) return a_part;
    T* newest = (record->*a_container).Find(*a_part.m_instanceIdentifier, a_part.m_componentId);
    return newest ? *newest : a_part;
  }

  // Asks the server for rewards. What it gives is granted to the player; then a_onGranted is called, and the callback.
  // A refusal by the server is shown to the player and reaches neither.
  void RequestRewards(const std::string& a_call, const int32_t* a_breakpointIndex, std::string a_details,
                      std::function<void()> a_onGranted, RewardsCallback a_callback) const;
};

}  // namespace qorv
