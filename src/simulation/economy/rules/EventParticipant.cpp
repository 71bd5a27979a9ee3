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

EventData* EventParticipant::Find(const TypeInfo& a_class) const {
  const auto found = std::ranges::find(m_eventData, &a_class, &Record::type);
  return found == m_eventData.end() ? nullptr : found->data.Get();
}

bool EventParticipant::Remove(const TypeInfo& a_class) {
  const auto found = std::ranges::find(m_eventData, &a_class, &Record::type);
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
  a_toParticipant.m_eventData.reserve(a_toParticipant.m_eventData.size() + m_eventData.size());
  for (const Record& record : m_eventData) {
    Ref<EventData> copy = record.data ? record.data->Clone() : nullptr;
    a_toParticipant.AddData(copy ? std::move(copy) : record.data);
  }
}

}  // namespace ServerShared
}  // namespace qorv
