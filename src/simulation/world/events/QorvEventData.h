// The player's live events: all instances and their components. The server decides what is in here: its copy arrives
// with the player's data and replaces this one on each sync (QorvEventRequestManager). Between syncs, mission events
// update the progress here.
#pragma once

#include <map>
#include <optional>
#include <ranges>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/FixedValue.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventLeaderboardComponentInstance.h"
#include "simulation/world/events/QorvEventMapComponentInstance.h"
#include "simulation/world/events/QorvEventMarketComponentInstance.h"
#include "simulation/world/events/QorvEventTemplate.h"
#include "simulation/world/events/QorvEventThermometerComponentInstance.h"

namespace qorv {

class CostTableData;
class LogSubSystem;
class QorvEventBooster;

// All components of one kind, from all instances, in the order in which they were added.
template <class T>
class ComponentInstanceContainer {
 public:
  T* Find(const QorvEventInstanceIdentifier& a_event, int32_t a_componentId) const {
    for (const Ref<T>& part : m_componentInstances) {
      if (part->m_componentId == a_componentId && part->BelongsTo(a_event)) return part.Get();
    }
    return nullptr;
  }
  T* Find(const QorvEventInstance& a_event, int32_t a_componentId) const {
    return Find(*a_event.Identifier(), a_componentId);
  }
  // The first component of the newest instance. The instance before it may still be in its grace period. Ignores
  // components without an end time, because they belong to no instance.
  T* FindInLast(int32_t a_eventTemplateID) const {
    for (const Ref<T>& part : std::views::reverse(m_componentInstances)) {
      const Ref<QorvEventInstanceIdentifier>& event = part->m_instanceIdentifier;
      const bool isMeant = event && event->TemplateId == a_eventTemplateID && part->BelongsTo(*event);
      if (isMeant) return FindAll(*event).front().Get();
    }
    return nullptr;
  }
  std::vector<Ref<T>> FindAll(const QorvEventInstanceIdentifier& a_event) const {
    std::vector<Ref<T>> found;
    for (const Ref<T>& part : m_componentInstances) {
      if (part->BelongsTo(a_event)) found.push_back(part);
    }
    return found;
  }
  std::vector<Ref<T>> FindAll(const QorvEventInstance& a_event) const { return FindAll(*a_event.Identifier()); }

  void Add(Ref<T> a_part) { m_componentInstances.push_back(std::move(a_part)); }
  bool Remove(const T& a_part) {
    return std::erase_if(m_componentInstances, [&](const Ref<T>& a_other) { return a_other == &a_part; }) > 0;
  }
  bool RemoveAll(const QorvEventInstance& a_event) {
    const Ref<QorvEventInstanceIdentifier> key = a_event.Identifier();
    return std::erase_if(m_componentInstances, [&](const Ref<T>& a_part) { return a_part->BelongsTo(*key); }) > 0;
  }
  void CSRModifyComponentEndTimes(const QorvEventInstanceIdentifier& a_event, const QorvTime& a_activeEndTime) {
    for (const Ref<T>& part : FindAll(a_event)) part->m_instanceIdentifier->GMTActiveEndTime = a_activeEndTime;
  }

  std::vector<Ref<T>> m_componentInstances;
};
class ThermometerComponentContainer : public ComponentInstanceContainer<QorvEventThermometerComponentInstance> {
  QORV_STRUCT(ThermometerComponentContainer)
};
class MapComponentContainer : public ComponentInstanceContainer<QorvEventMapComponentInstance> {
  QORV_STRUCT(MapComponentContainer)
};
class MarketComponentContainer : public ComponentInstanceContainer<QorvEventMarketComponentInstance> {
  QORV_STRUCT(MarketComponentContainer)
};
class LeaderboardComponentContainer : public ComponentInstanceContainer<QorvEventLeaderboardComponentInstance> {
  QORV_STRUCT(LeaderboardComponentContainer)
};

class QorvEventData : public Object {
  QORV_TYPE(QorvEventData, Object)
 public:
  using EventState = QorvEventState;
  static LogSubSystem& SubSys;
  static Event<> OnAddEventProgress;  // a thermometer gained progress, except by a recycled crystal
  static Event<> OnSynced;            // the server's copy has replaced the player's live events, also by a reload
  static Event<> OnDailyReset;        // the daily limits of the events' shops were reset

  QorvEventData();
  explicit QorvEventData(QSJsonReader& a_reader);
  ~QorvEventData() override;
  void OnPostLoad();  // removes empty entries after a server reply was read

  // --- Instances; null if there is none ---
  QorvEventInstance* FindEventInstance(const QorvEventInstanceIdentifier& a_event) const;
  QorvEventInstance* FindEventInstance(const QorvEventComponentInstance& a_part) const;
  QorvEventInstance* FindActiveEventWithID(int32_t a_templateID) const;
  QorvEventInstance* FindActiveOrGraceEventWithID(int32_t a_templateID) const;
  void AddNewEvent(Ref<QorvEventInstance> a_event, const QorvEventUpdateData& a_update);  // also adds its components
  void CSRForceAddNewEvent(Ref<QorvEventInstance> a_event, const QorvEventUpdateData& a_update) {
    AddNewEvent(std::move(a_event), a_update);
  }
  void RemoveEvent(Ref<QorvEventInstance> a_event, const QorvEventUpdateData& a_update);
  Ref<CostTableData> MakePrices() const;  // the price changes of all its events

  // --- Conditions for a request to the server ---
  bool HasExpiredEvents(const QorvEventUpdateData& a_update) const;
  // An event was cancelled, or its end was changed.
  bool HasRescheduledEvents(const QorvEventUpdateData& a_update) const;
  bool HasNewEvents(QorvEventUpdateData& a_update) const;  // whether a mission event starts a new live event
  bool RequiresWorldEventUpdate(QorvEventUpdateData& a_update) const;

  // --- Progress ---
  // Sets a_update.RequiresSync if a sync is due.
  void HandleMissionEvent(QorvEventUpdateData& a_update, ServerShared::EventParticipant& a_participant);
  void HandleMissionEventForSpecificInstance(const QorvEventInstanceIdentifier& a_event,
                                             const QorvEventUpdateData& a_update);
  void HandleDailyReset(const QorvTime& a_newTime);
  FixedValue GetEventBoosterMultiplier(const QorvEventInstanceIdentifier& a_event) const;
  // Boosts all active events that can use the booster. Returns false if there are none.
  bool UnlockBoosterForEvent(const QorvEventBooster& a_booster);
  bool CanUseBooster(int32_t a_boosterID) const;
  // Leaderboards keep the old end time, so they no longer belong to the event.
  void CSRForceChangeComponentTimes(const QorvEventInstanceIdentifier& a_event, const QorvTime& a_activeEndTime);

  // --- Markets, by the template id of the component ---
  bool HasMarket(int32_t a_marketTID) const;
  void AddMarketCurrency(int32_t a_marketTID, int32_t a_amount);  // only if the event is active

  std::vector<Ref<QorvEventInstance>> m_events;
  ThermometerComponentContainer m_activeThermometerContainer;
  MapComponentContainer m_activeMapContainer;
  MarketComponentContainer m_activeMarketContainer;
  LeaderboardComponentContainer m_activeLeaderboardContainer;
  std::optional<QorvTime> m_dailyResetTime;  // the time of the next daily reset
  bool m_hasAccess = false;
  // By the id of an exclusive controller whose live event is over: the end of the event's grace period. Exclusive
  // controllers start only once.
  std::map<int32_t, std::optional<QorvTime>> m_completedExclusiveControllers;
  std::vector<int32_t> m_completedTrackedMissionEvents;

 private:
  bool RequiresNewInstance(QorvEventTemplate::LifetimeControllerType a_type, QorvEventUpdateData& a_update) const;
  void AdvanceParts(const QorvEventUpdateData& a_update, const QorvEventInstanceIdentifier* a_only);
};

// The server's reply to a sync.
class EventSyncResponse : public Object {
  QORV_TYPE(EventSyncResponse, Object)
 public:
  Ref<QorvEventData> EventData;
  std::string WorldEventJson;  // empty if the server did not read the world events
};

}  // namespace qorv
