#include "simulation/economy/rules/EventParticipant.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ServerShared::EventData) {
  type.Name("EventData");
  type.Namespace("ServerShared");
}
QORV_DESCRIBE(ServerShared::EventParticipant) {
  type.Name("EventParticipant");
  type.Namespace("ServerShared");
}

namespace ServerShared {

static auto IsExactly(const TypeInfo& a_class) {
  return [&a_class](const Ref<EventData>& a_data) { return a_data && &a_data->Type() == &a_class; };
}

EventData* EventParticipant::Find(const TypeInfo& a_class) const {
  const auto found = std::ranges::find_if(m_eventData, IsExactly(a_class));
  return found == m_eventData.end() ? nullptr : found->Get();
}

bool EventParticipant::Remove(const TypeInfo& a_class) {
  const auto found = std::ranges::find_if(m_eventData, IsExactly(a_class));
  if (found == m_eventData.end()) return false;
  m_eventData.erase(found);
  return true;
}

Ref<EventParticipant> EventParticipant::Clone() const {
  const auto copy = New<EventParticipant>();
  CloneData(*copy);
  return copy;
}

void EventParticipant::CloneData(EventParticipant& a_toParticipant) const {
  std::vector<Ref<EventData>>& to = a_toParticipant.m_eventData;
  to.reserve(to.size() + m_eventData.size());
  for (const Ref<EventData>& data : m_eventData) {
    Ref<EventData> copy = data ? data->Clone() : nullptr;
    to.push_back(copy ? std::move(copy) : data);
  }
}

}  // namespace ServerShared
}  // namespace qorv
