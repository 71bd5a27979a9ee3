/*
 * Keeps the player's live events and their components in step: it adds and removes them together,
 * passes mission events on to the active ones and tells when the server must be asked for a sync.
 * Events and components are held in separate lists, joined by an identifier made of the template
 * id and the active end time. Progress therefore looks up the event of each component first and
 * skips components whose event is gone or not active. Cost table overrides live in the player's
 * data instead, under the same identifier, and must be added and removed along with the event.
 */
#include "simulation/world/events/QorvEventData.h"

#include <algorithm>
#include <ranges>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/missions/MissionEventLifetimeControllerTemplate.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/WorldEvent.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(ThermometerComponentContainer) {
  QORV_FIELDS(m_componentInstances);
}
QORV_DESCRIBE_STRUCT(MapComponentContainer) {
  QORV_FIELDS(m_componentInstances);
}
QORV_DESCRIBE_STRUCT(MarketComponentContainer) {
  QORV_FIELDS(m_componentInstances);
}
QORV_DESCRIBE_STRUCT(LeaderboardComponentContainer) {
  QORV_FIELDS(m_componentInstances);
}
QORV_DESCRIBE(QorvEventData) {
  QORV_FIELDS(m_events, m_activeThermometerContainer, m_activeMapContainer, m_activeMarketContainer,
              m_activeLeaderboardContainer, m_dailyResetTime, m_hasAccess, m_completedExclusiveControllers,
              m_completedTrackedMissionEvents);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(EventSyncResponse) {
  QORV_FIELDS(EventData, WorldEventJson);
}

LogSubSystem& QorvEventData::SubSys = LogSubSystem::Create("QorvEventData", LogLevel::All);
Event<> QorvEventData::OnAddEventProgress;
Event<> QorvEventData::OnSynced;
Event<> QorvEventData::OnDailyReset;

QorvEventData::QorvEventData() = default;
QorvEventData::~QorvEventData() = default;

// --- Reading ---

QorvEventData::QorvEventData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

// The rest of the class dereferences the entries of these lists without a test, so this must run
// before a record that was read is used.
void QorvEventData::OnPostLoad() {
  const auto isMissing = [](const auto& a_entry) { return a_entry == nullptr; };
  std::erase_if(m_events, isMissing);
  std::erase_if(m_activeThermometerContainer.m_componentInstances, isMissing);
  std::erase_if(m_activeMapContainer.m_componentInstances, isMissing);
  std::erase_if(m_activeMarketContainer.m_componentInstances, isMissing);
  std::erase_if(m_activeLeaderboardContainer.m_componentInstances, isMissing);
  // Must follow the clean-up of the markets above, because it dereferences each market.
  for (const auto& market : m_activeMarketContainer.m_componentInstances) {
    std::erase_if(market->m_purchaseRecords, isMissing);
  }
  // Drops entries whose controller id is negative.
  std::erase_if(m_completedExclusiveControllers, [](const auto& a_entry) { return a_entry.first < 0; });
}

// --- Instances ---

template <class Test>
static QorvEventInstance* FindEvent(const std::vector<Ref<QorvEventInstance>>& a_events, const Test& a_test) {
  const auto found = std::ranges::find_if(a_events, [&](const auto& a_event) { return a_test(*a_event); });
  return found == a_events.end() ? nullptr : found->Get();
}

// The template id alone is not enough: an older instance of the same template may still be in its
// grace period. The end time tells them apart.
QorvEventInstance* QorvEventData::FindEventInstance(const QorvEventInstanceIdentifier& a_event) const {
  return FindEvent(m_events, [&](const QorvEventInstance& a_other) {
    return a_event.Matches(a_other.m_templateId, a_other.GMTActiveEndTime);
  });
}
QorvEventInstance* QorvEventData::FindEventInstance(const QorvEventComponentInstance& a_part) const {
  return a_part.m_instanceIdentifier ? FindEventInstance(*a_part.m_instanceIdentifier) : nullptr;
}
// Uses the server's time, not the device's. If several instances are active, the first in the list
// is returned.
QorvEventInstance* QorvEventData::FindActiveEventWithID(int32_t a_templateID) const {
  return FindEvent(m_events, [&](const QorvEventInstance& a_event) {
    return a_event.m_templateId == a_templateID && a_event.GetEventState(TimeUtility::Server()) == EventState::Active;
  });
}
QorvEventInstance* QorvEventData::FindActiveOrGraceEventWithID(int32_t a_templateID) const {
  return FindEvent(m_events, [&](const QorvEventInstance& a_event) {
    return a_event.m_templateId == a_templateID && a_event.IsEventStillValid();
  });
}

// Returns null for an unknown progress bar. The callers differ: a thermometer is then left out,
// while a market or leaderboard is added without a bar.
static Ref<RewardProgressBarInstance> MakeBar(int32_t a_barID, int32_t a_progress) {
  if (!RewardProgressBarManager::Get().FindRewardProgressBar(a_barID)) return nullptr;
  return New<RewardProgressBarInstance>(a_barID, a_progress);
}

// Registers the override under the event's identifier, which RemoveEvent later uses to take it out
// again. An unknown component changes nothing.
static void ChangePrices(const QorvEventInstance& a_event, int32_t a_partID, CostTableData& a_tables) {
  const auto* prices = QorvEventManager::Get().GetPriceChangeComponentTemplate(a_partID);
  if (!prices) return;
  a_tables.RegisterCostTableOverride(a_event.Identifier(), prices->m_baseCostTableID, prices->m_eventCostTableID);
}
// Builds a new set of tables and leaves the player's own untouched. The state of an event is not
// checked, so one in its grace period still counts.
Ref<CostTableData> QorvEventData::MakePrices() const {
  auto tables = New<CostTableData>();
  for (const Ref<QorvEventInstance>& event : m_events) {
    const QorvEventTemplate* kind = event->Template();
    if (!kind) continue;
    for (const auto& part : kind->GetComponentsByType(QorvEventComponentData::ComponentType::PriceChange)) {
      ChangePrices(*event, part->m_componentID, *tables);
    }
  }
  return tables;
}

// The event is stored even if its template is unknown; it then has no components. A component
// whose own template is missing is skipped, and the others are still added.
void QorvEventData::AddNewEvent(Ref<QorvEventInstance> a_event, const QorvEventUpdateData& a_update) {
  m_events.push_back(a_event);
  const QorvEventTemplate* event = a_event->Template();
  const QorvEventManager& manager = QorvEventManager::Get();
  if (!event) return;
  for (const Ref<QorvEventComponentData>& part : event->m_components) {
    const int32_t id = part->m_componentID;
    // Gives the component the two values by which it is found later. They are set before it enters
    // the container, whose order matters: FindInLast takes the instance added last as the newest.
    const auto join = [&](auto& a_container, auto a_part) {
      a_part->m_instanceIdentifier = a_event->Identifier();
      a_part->m_componentId = id;
      a_container.Add(a_part);
    };
    switch (part->m_componentType) {
      case QorvEventComponentData::ComponentType::Thermometer: {
        const auto thermometer = New<QorvEventThermometerComponentInstance>();
        // A thermometer has no template of its own here: its component id is also the id of its
        // progress bar.
        thermometer->m_progressBarInstance = MakeBar(id, 0);
        if (thermometer->m_progressBarInstance) join(m_activeThermometerContainer, thermometer);
        break;
      }
      case QorvEventComponentData::ComponentType::Map: {
        const QorvEventMapComponentTemplate* map = manager.GetMapComponentTemplate(id);
        // A map needs both its template and its region, because the instance is built from the
        // region.
        RegionTemplate* region = map ? WorldMapManager::Get().GetRegionTemplate(map->m_regionID) : nullptr;
        if (region) join(m_activeMapContainer, New<QorvEventMapComponentInstance>(*region, *a_event));
        break;
      }
      case QorvEventComponentData::ComponentType::Market: {
        QorvEventMarketComponentTemplate* kind = manager.GetMarketComponentTemplate(id);
        if (!kind) break;
        const auto market = New<QorvEventMarketComponentInstance>(*kind);
        market->m_progressBarInstance = MakeBar(id, 0);
        join(m_activeMarketContainer, market);
        break;
      }
      case QorvEventComponentData::ComponentType::PriceChange: {
        // Without player data there is nowhere to put the prices. The event itself is still added.
        if (!a_update.PlayerData) break;
        Ref<CostTableData>& tables = a_update.PlayerData->CostTableData;
        if (!tables) tables = New<CostTableData>();  // the server leaves it out if it is empty
        ChangePrices(*a_event, id, *tables);
        break;
      }
      case QorvEventComponentData::ComponentType::Leaderboard: {
        QorvEventLeaderboardComponentTemplate* kind = manager.GetLeaderboardComponentTemplate(id);
        if (!kind) break;
        const auto leaderboard = New<QorvEventLeaderboardComponentInstance>(*kind);
        // Unlike the other kinds, the bar has its own id in the template and may start above zero.
        // The component keeps the template id as its m_componentId.
        leaderboard->m_progressBarInstance = MakeBar(kind->m_rewardProgressBarID, kind->m_startingProgress);
        join(m_activeLeaderboardContainer, leaderboard);
        break;
      }
      case QorvEventComponentData::ComponentType::None:
        break;
    }
  }
}

// Takes the event by value so that it stays alive, and the argument stays the same event, after it
// is erased from m_events.
void QorvEventData::RemoveEvent(Ref<QorvEventInstance> a_event, const QorvEventUpdateData& a_update) {
  std::erase(m_events, a_event);
  m_activeThermometerContainer.RemoveAll(*a_event);
  m_activeLeaderboardContainer.RemoveAll(*a_event);
  m_activeMapContainer.RemoveAll(*a_event);
  m_activeMarketContainer.RemoveAll(*a_event);
  if (a_update.PlayerData && a_update.PlayerData->CostTableData) {
    // Without this the changed prices would outlast the event.
    a_update.PlayerData->CostTableData->TryRemoveAllCostTableOverride(*a_event->Identifier());
  }
  const QorvEventTemplate* event = QorvEventManager::FindEvent(a_event->m_templateId);
  QorvEventLifetimeControllerTemplate* controller = event ? event->GetLifetimeControllerTemplate() : nullptr;
  const auto* worldEvent = As<WorldEventLifetimeControllerTemplate>(controller);
  if (worldEvent && worldEvent->m_exclusive) {
    // try_emplace keeps an entry that is already there, so the grace period recorded first stays.
    m_completedExclusiveControllers.try_emplace(worldEvent->TemplateID, a_event->GMTGracePeriodEndTime);
  }
  const auto* missionEvent = As<MissionEventLifetimeControllerTemplate>(controller);
  // The count keeps the id from being listed twice when a later event of the same controller ends.
  if (missionEvent && missionEvent->m_tracked &&
      std::ranges::count(m_completedTrackedMissionEvents, missionEvent->TemplateID) == 0) {
    m_completedTrackedMissionEvents.push_back(missionEvent->TemplateID);
  }
}

// --- Conditions for a request to the server ---

bool QorvEventData::HasExpiredEvents(const QorvEventUpdateData& a_update) const {
  return std::ranges::any_of(m_events, [&](const auto& a_event) { return a_event->IsExpired(a_update.UTCNow); });
}
bool QorvEventData::HasNewEvents(QorvEventUpdateData& a_update) const {
  return RequiresNewInstance(QorvEventTemplate::LifetimeControllerType::MISSIONEVENT, a_update);
}
// Compares the end time of each event with the windows of its world event. If an event ends at
// 18:00 and its window now ends at 20:00, no window ends at 18:00 and the result is true. A world
// event that is gone counts too. Events without a source world event, with a CSR override or
// without an end time are left out, and without a list the result is false.
bool QorvEventData::HasRescheduledEvents(const QorvEventUpdateData& a_update) const {
  return a_update.EventList && std::ranges::any_of(m_events, [&](const Ref<QorvEventInstance>& a_event) {
           if (a_event->SourceWorldEvent().empty() || a_event->IsCSROverrideActive() || !a_event->GMTActiveEndTime)
             return false;
           const WorldEvent* source = a_update.EventList->GetWorldEvent(a_event->SourceWorldEvent());
           return !source || !source->GetEventWindowWithEndTime(a_event->GMTActiveEndTime->AsDateTime());
         });
}
// The controllers are asked last, and only if no event has expired or been rescheduled.
bool QorvEventData::RequiresWorldEventUpdate(QorvEventUpdateData& a_update) const {
  return HasExpiredEvents(a_update) || HasRescheduledEvents(a_update) ||
         RequiresNewInstance(QorvEventTemplate::LifetimeControllerType::WORLDEVENT, a_update);
}

// Tells whether a controller of the given type wants to start an event. It changes no events
// itself; a true result leads to a request to the server.
bool QorvEventData::RequiresNewInstance(QorvEventTemplate::LifetimeControllerType a_type,
                                        QorvEventUpdateData& a_update) const {
  const QorvEventManager& manager = QorvEventManager::Get();
  if (!manager.Manifest) return false;
  ServerShared::EventParticipant participant;
  participant.AddData(&a_update);
  return std::ranges::any_of(manager.Manifest->m_eventTemplates, [&](const Ref<QorvEventTemplate>& a_event) {
    if (a_event->ControllerType() != a_type) return false;
    // A template that has an instance is skipped, whatever the state of that instance. A new one
    // can thus start only after the old one was removed.
    if (std::ranges::count(m_events, a_event->m_templateID, &QorvEventInstance::m_templateId) > 0) return false;
    QorvEventLifetimeControllerTemplate* controller = a_event->GetLifetimeControllerTemplate();
    return controller && controller->IsNewInstanceRequired(participant);
  });
}

// --- Progress ---

void QorvEventData::HandleMissionEvent(QorvEventUpdateData& a_update, ServerShared::EventParticipant& a_participant) {
  // Must come first: AdvanceParts dereferences this pointer, and the controllers asked by
  // HasNewEvents receive a_update as well.
  a_update.MissionEventParticipant = &a_participant;
  a_update.RequiresSync = HasExpiredEvents(a_update);
  AdvanceParts(a_update, nullptr);
  if (!a_update.RequiresSync) a_update.RequiresSync = HasNewEvents(a_update);
}
// The caller must have set MissionEventParticipant. No sync is requested from here and
// OnAddEventProgress is not raised.
void QorvEventData::HandleMissionEventForSpecificInstance(const QorvEventInstanceIdentifier& a_event,
                                                          const QorvEventUpdateData& a_update) {
  AdvanceParts(a_update, &a_event);
}

// With a_only null, the components of all active events advance; otherwise just those of that
// event. The time comes from a_update, so one mission event is judged by the same moment
// throughout.
void QorvEventData::AdvanceParts(const QorvEventUpdateData& a_update, const QorvEventInstanceIdentifier* a_only) {
  ServerShared::EventParticipant& participant = *a_update.MissionEventParticipant;
  // A component passes only if its event was found, which needs an identifier. The loops below may
  // therefore dereference m_instanceIdentifier.
  const auto isActive = [&](const auto& a_part) {
    if (a_only && !a_part->BelongsTo(*a_only)) return false;
    const QorvEventInstance* event = FindEventInstance(*a_part);
    return event && event->GetEventState(a_update.UTCNow) == EventState::Active;
  };
  for (const auto& part : m_activeThermometerContainer.m_componentInstances | std::views::filter(isActive)) {
    if (!part->m_progressBarInstance) continue;
    // The bar may ignore the mission event, so the progress before and after is compared. The
    // event is raised once for each thermometer that gained, while the loop is still running, so
    // listeners must not add or remove thermometers.
    const int32_t before = part->Progress();
    part->m_progressBarInstance->ProcessEvent(participant, GetEventBoosterMultiplier(*part->m_instanceIdentifier),
                                              nullptr, part->EventTemplateID());
    if (!a_only && part->Progress() > before) OnAddEventProgress.Raise();
  }
  for (const auto& part : m_activeMarketContainer.m_componentInstances | std::views::filter(isActive)) {
    part->ProcessEvent(participant, *this);
  }
  for (const auto& part : m_activeLeaderboardContainer.m_componentInstances | std::views::filter(isActive)) {
    part->ProcessEvent(participant);
  }
}

// The new time and the reset limits are in place before listeners are told, so they can read both.
void QorvEventData::HandleDailyReset(const QorvTime& a_newTime) {
  m_dailyResetTime = a_newTime;
  for (const auto& market : m_activeMarketContainer.m_componentInstances) market->ResetDailyLimits();
  OnDailyReset.Raise();
}

// Falls back to ONE, which leaves amounts unchanged, if the event is unknown or not boosted, or if
// its template or booster is missing.
FixedValue QorvEventData::GetEventBoosterMultiplier(const QorvEventInstanceIdentifier& a_event) const {
  const QorvEventInstance* event = FindEventInstance(a_event);
  if (!event || !event->Boosted() || !event->Template()) return FixedValue::ONE;
  const QorvEventBooster* booster =
      QorvEventBoosterManager::Get().GetQorvEventBoosterTemplate(event->Template()->m_boosterID);
  return booster ? booster->m_multiplier : FixedValue::ONE;
}

// Works through the templates that name the booster and takes the first active instance of each.
// Instances that are already boosted are passed over. If one of two active events is boosted
// already, just the other one changes and the result is true.
bool QorvEventData::UnlockBoosterForEvent(const QorvEventBooster& a_booster) {
  bool isUsed = false;
  for (const Ref<QorvEventTemplate>& kind : QorvEventManager::Get().FindAllEventsForBoosterID(a_booster.m_boosterID)) {
    QorvEventInstance* event = FindActiveEventWithID(kind->m_templateID);
    if (!event || event->Boosted()) continue;
    event->BoostEvent();
    isUsed = true;
    // Opens the points that are still waiting on the maps of this event. Maps of other events keep
    // their delays.
    for (const auto& map : m_activeMapContainer.FindAll(*event)) {
      for (const Ref<MapPOIData>& point : map->POIs()) point->ClearUnlockTime();
    }
  }
  return isUsed;
}

// Makes the same test as UnlockBoosterForEvent but changes nothing, so it can be asked before a
// purchase.
bool QorvEventData::CanUseBooster(int32_t a_boosterID) const {
  return std::ranges::any_of(QorvEventManager::Get().FindAllEventsForBoosterID(a_boosterID),
                             [this](const Ref<QorvEventTemplate>& a_kind) {
                               const QorvEventInstance* event = FindActiveEventWithID(a_kind->m_templateID);
                               return event && !event->Boosted();
                             });
}

// Changes the identifiers of the components, not the event in m_events. The event needs the same
// end time, or FindEventInstance no longer finds it for these components.
void QorvEventData::CSRForceChangeComponentTimes(const QorvEventInstanceIdentifier& a_event,
                                                 const QorvTime& a_activeEndTime) {
  const QorvEventInstanceIdentifier event(a_event);  // a copy, because a_event may be one of those that change
  m_activeThermometerContainer.CSRModifyComponentEndTimes(event, a_activeEndTime);
  m_activeMapContainer.CSRModifyComponentEndTimes(event, a_activeEndTime);
  m_activeMarketContainer.CSRModifyComponentEndTimes(event, a_activeEndTime);
}

// --- Markets ---

bool QorvEventData::HasMarket(int32_t a_marketTID) const {
  return std::ranges::count(m_activeMarketContainer.m_componentInstances, a_marketTID,
                            &QorvEventMarketComponentInstance::m_componentId) > 0;
}
// Several instances can have a market with this id. If one is in its grace period and the next is
// active, only the active one gets the amount. If none is active, nothing is added.
void QorvEventData::AddMarketCurrency(int32_t a_marketTID, int32_t a_amount) {
  for (const auto& market : m_activeMarketContainer.m_componentInstances) {
    const QorvEventInstance* event = market->m_componentId == a_marketTID ? FindEventInstance(*market) : nullptr;
    if (event && event->GetEventState(TimeUtility::Server()) == EventState::Active) {
      market->AddCurrencyDirect(a_amount, *this);
    }
  }
}

}  // namespace qorv
