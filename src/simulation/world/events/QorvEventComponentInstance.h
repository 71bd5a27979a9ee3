// One component of a live event, as the player has it: a thermometer, a map, a market or a leaderboard. Every sync with
// the server replaces all components, so other code must not keep one. It should keep the identifier and look up the
// current component.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

class LootTableRewards;
class QorvEventData;
class QorvEventInstance;

class QorvEventComponentInstance : public Object {
  QORV_TYPE(QorvEventComponentInstance, Object)
 public:
  using Rewards = std::vector<Ref<LootTableRewards>>;
  using RewardsCallback = std::function<void(const Rewards*)>;  // null if nothing was collected

  bool BelongsTo(const QorvEventInstanceIdentifier& a_event) const {
    return m_instanceIdentifier && m_instanceIdentifier->Matches(a_event);
  }
  int32_t EventTemplateID() const { return m_instanceIdentifier ? m_instanceIdentifier->TemplateId : 0; }

  Ref<QorvEventInstanceIdentifier> m_instanceIdentifier;  // may be null
  // The template id of the component, or for a thermometer the id of its progress bar.
  int32_t m_componentId = 0;

 protected:
  QorvEventComponentInstance() = default;

  QorvEventInstance* FindEvent() const;   // in the player's data; may return null
  static QorvEventData* CurrentRecord();  // the player's live events; may return null
  // Returns the same component from the player's current data, or a_part if it is gone. Server replies use this,
  // because a sync may have replaced the data since the request.
  template <class T, class Container>
  static T& Newest(T& a_part, Container QorvEventData::* a_container) {
    QorvEventData* record = CurrentRecord();
    if (!record || !a_part.m_instanceIdentifier) return a_part;
    T* newest = (record->*a_container).Find(*a_part.m_instanceIdentifier, a_part.m_componentId);
    return newest ? *newest : a_part;
  }

  // Asks the server for rewards and grants them to the player, then calls a_onGranted and a_callback. If the server
  // refuses, the player sees an error and neither is called.
  void RequestRewards(const std::string& a_call, const int32_t* a_breakpointIndex, std::string a_details,
                      std::function<void()> a_onGranted, RewardsCallback a_callback) const;
};

}  // namespace qorv
