// The input of the rule engine: a list of EventData that describes an event. The code that raises the event fills it.
// Requirement and Result find the data by their exact class.
#pragma once

#include <vector>

#include "simulation/economy/rules/EventData.h"

namespace qorv::ServerShared {

class EventParticipant : public Object, public Recycled {
  QORV_TYPE(EventParticipant, Object)
 public:
  EventParticipant() = default;
  EventParticipant(const EventParticipant& a_copy) = default;  // shares the data

  void AddData(Ref<EventData> a_pData) {
    const TypeInfo* type = a_pData ? &a_pData->Type() : nullptr;
    m_eventData.push_back({type, std::move(a_pData)});
  }
  void ClearAllData() { m_eventData.clear(); }

  // Returns the first data of exactly this class, or null.
  template <class T>
  T* GetDataByType() const {
    return static_cast<T*>(Find(T::StaticType()));
  }
  template <class T>
  bool RemoveDataByType() {
    return Remove(T::StaticType());
  }
  // Returns a clone of the data without adding it, or null if their Clone returns null. If there are none and a_bCreate
  // is true, adds and returns new data.
  template <class T>
  Ref<T> CloneDataByType(bool a_bCreate) {
    if (const EventData* data = Find(T::StaticType())) return Ref<T>(static_cast<T*>(data->Clone().Get()));
    if (!a_bCreate) return nullptr;
    const auto data = New<T>();
    AddData(data);
    return data;
  }

  // Clones the data, or shares them if their Clone returns null.
  virtual Ref<EventParticipant> Clone() const;
  void CloneData(EventParticipant& a_toParticipant) const;

 protected:
  struct Record {
    const TypeInfo* type;  // exact class of the data
    Ref<EventData> data;
  };
  std::vector<Record> m_eventData;

 private:
  EventData* Find(const TypeInfo& a_class) const;
  bool Remove(const TypeInfo& a_class);
};

}  // namespace qorv::ServerShared
