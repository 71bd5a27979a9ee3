// What the rule engine decides about: a small bag with one record for each fact of an event. Whoever raises an event
// fills it, conditions (Requirement) and effects (Result) look up the records that they know by their exact class.
#pragma once

#include <vector>

#include "simulation/economy/rules/EventData.h"

namespace qorv::ServerShared {

class EventParticipant : public Object, public Recycled {
  QORV_TYPE(EventParticipant, Object)
 public:
  EventParticipant() = default;
  EventParticipant(const EventParticipant& a_copy) = default;  // shares the records

  void AddData(Ref<EventData> a_pData) {
    const TypeInfo* type = a_pData ? &a_pData->Type() : nullptr;
    m_eventData.push_back({type, std::move(a_pData)});
  }
  void ClearAllData() { m_eventData.clear(); }

  // The first record of exactly that class; none without one.
  template <class T>
  T* GetDataByType() const {
    return static_cast<T*>(Find(T::StaticType()));
  }
  template <class T>
  bool RemoveDataByType() {
    return Remove(T::StaticType());
  }
  // A copy of it that is not added. Without one, on request, a new record that is.
  template <class T>
  Ref<T> CloneDataByType(bool a_bCreate) {
    if (const EventData* data = Find(T::StaticType())) return Ref<T>(static_cast<T*>(data->Clone().Get()));
    if (!a_bCreate) return nullptr;
    const auto data = New<T>();
    AddData(data);
    return data;
  }

  // With copies of the records that make one; the others are shared.
  virtual Ref<EventParticipant> Clone() const;
  void CloneData(EventParticipant& a_toParticipant) const;

 protected:
  struct Record {
    const TypeInfo* type;  // its exact class
    Ref<EventData> data;
  };
  std::vector<Record> m_eventData;

 private:
  EventData* Find(const TypeInfo& a_class) const;
  bool Remove(const TypeInfo& a_class);
};

}  // namespace qorv::ServerShared
