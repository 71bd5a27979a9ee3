/*
 * Prints the state of live events to the console, as a counterpart to EventCommands, whose
 * commands take ids and positions that can be read from this output. The commands walk lists in
 * the player's event data, the event manifest, the cost tables or the local data, and print a line
 * for each entry, with nested entries indented. Nothing is changed on purpose, and CSR::Error is
 * used as plain output. Those that read player data go through ConsoleGame and so stop with an
 * exception if it is not loaded.
 */
#include "console/commands/EventLogCommands.h"

#include "client/start/QorvSimClient.h"
#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "services/friends/PlayerHandle.h"
#include "services/login/ClientUser.h"
#include "services/scores/Leaderboard.h"
#include "services/scores/ScoreData.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "storage/LocalData.h"

namespace qorv {

QORV_DESCRIBE(EventLogCommands) {
  Command(type, "LogEventProgressBars", &Self::LogEventProgressBars, "LogEventProgressBars");
  Command(type, "LogPossibleEvents", &Self::LogPossibleEvents, "LogPossibleEvents");
  Command(type, "LogActiveEvents", &Self::LogActiveEvents, "LogActiveEvents");
  Command(type, "LogActiveEventLeaderboards", &Self::LogActiveEventLeaderboards, "LogActiveEventLeaderboards");
  Command(type, "LogActiveEventThermometers", &Self::LogActiveEventThermometers, "LogActiveEventThermometers");
  Command(type, "LogActiveMapComponents", &Self::LogActiveMapComponents, "LogActiveMapComponents");
  Command(type, "LogActiveMarketComponents", &Self::LogActiveMarketComponents, "LogActiveMarketComponents");
  Command(type, "LogCostTableOverrides", &Self::LogCostTableOverrides, "LogCostTableOverrides");
  Command(type, "LogNewQorvEvents", &Self::LogNewQorvEvents, "LogNewQorvEvents");
}

void EventLogCommands::LogEventProgressBars() {
  const auto& parts = ConsoleGame::Events().m_activeThermometerContainer.m_componentInstances;
  CSR::Error(Fill("Event Data has:{0} progress bars", parts.size()));
  for (const Ref<QorvEventThermometerComponentInstance>& part : parts) {
    // Each thermometer component holds one bar, so the count printed above equals the number of
    // bars listed.
    const Ref<RewardProgressBarInstance>& bar = part->m_progressBarInstance;
    CSR::Error(Fill("ProgressState[{0}] EventID:{1} ProgressBarName:{2} Progress:{3}", bar->ToString(),
                    part->EventTemplateID(), Ref(bar->Template())->m_debugName, bar->Progress()));
  }
}

void EventLogCommands::LogPossibleEvents() {
  // The manifest holds the templates of events, not the player's instances, so this list does not
  // show whether an event is running. It is read without ConsoleGame and needs no player.
  for (const Ref<QorvEventTemplate>& event : QorvEventManager::Get().Manifest->m_eventTemplates) {
    // A template may lack a title; its id and debug name are still printed.
    CSR::Error(Fill("EventID:{0} Title:{1} EventName:{2}", event->m_templateID,
                    event->TitleText ? event->TitleText->Text() : "", event->DebugName));
  }
}

void EventLogCommands::LogActiveEvents() {
  // This list is not filtered by state here, so the State column tells what phase each entry is
  // in. EventID is the template id that EventCommands expects as a_eventTID.
  const auto& events = ConsoleGame::Events().m_events;
  CSR::Error(Fill("Event Data has:{0} active Events", events.size()));
  // Read once, so that the remaining times in all rows are measured from the same moment.
  const DateTime now = TimeUtility::Server();
  // Gives whole seconds, cut towards zero: an end 90 seconds ahead gives 90, and one that passed
  // 30 seconds ago gives -30. A missing end gives 0, so 0 does not prove that the time has just
  // run out.
  const auto secondsUntil = [now](const std::optional<QorvTime>& a_end) {
    return a_end ? static_cast<int64_t>((a_end->AsDateTime() - now).TotalSeconds()) : 0;
  };
  for (size_t i = 0; i < events.size(); ++i) {
    const QorvEventInstance& event = *events[i];
    const auto& parts = Ref(event.Template())->m_components;
    CSR::Error(
        Fill("Event[{0}] EventID:{1} State:{2} ComponentCount:{3} ActiveSecondsLeft:{4} GracePeriodSecondsLeft:{5}", i,
             event.m_templateId, Value(event.GetEventState(TimeUtility::Server())).ToText(), parts.size(),
             secondsUntil(event.GMTActiveEndTime), secondsUntil(event.GMTGracePeriodEndTime)));
    for (size_t j = 0; j < parts.size(); ++j) {
      CSR::Error(Fill("    Component[{0}] Type:{1} ID:{2}", j, Value(parts[j]->m_componentType).ToText(),
                      parts[j]->m_componentID));
    }
  }
}

static void LogScores(const Leaderboard* a_board) {
  // Null must be handled first, since the next check reads from the board.
  if (!a_board) return CSR::Error("      Failed to load Scores");
  // The command does not wait for the scores. Run it again later to see them.
  if (a_board->loading) return CSR::Error("      Still loading Scores");
  for (const Ref<ScoreData>& score : a_board->scores()) {
    // The cast gives null for a missing user and for a user of another type. Such entries are
    // skipped, as are those without a name. The rank comes from the score itself, so the output
    // can jump from 1 to 3 if the second entry is skipped.
    const auto* user = dynamic_cast<const ClientUser*>(score->user());
    if (!user || user->userName().empty()) continue;
    CSR::Error(Fill("{0}Entry:{1} ID:{2} Points:{3}", score->IsLocalPlayerScore() ? "      me!  " : "          ",
                    score->rank(), user->userName(), score->value));
  }
}

void EventLogCommands::LogActiveEventLeaderboards() {
  const auto& parts = ConsoleGame::Events().m_activeLeaderboardContainer.m_componentInstances;
  for (size_t i = 0; i < parts.size(); ++i) {
    // The position i is the index that RequestCollectEventLeaderboards takes, as both read the
    // same list.
    CSR::Error(Fill("Leaderboard[{0}] EventID:{1} ActivityName:{2}", i, parts[i]->EventTemplateID(),
                    Ref(parts[i]->Template())->m_worldEventTaskName));
    // LogScores accepts null, so a board that is not available costs one message and the loop goes
    // on with the next.
    LogScores(As<Leaderboard>(parts[i]->GetLeaderboard()).Get());
  }
}

void EventLogCommands::LogActiveEventThermometers() {
  const auto& parts = ConsoleGame::Events().m_activeThermometerContainer.m_componentInstances;
  CSR::Error(Fill("Active Thermometer Component count:{0}", parts.size()));
  for (size_t i = 0; i < parts.size(); ++i) {
    const QorvEventThermometerComponentInstance& part = *parts[i];
    CSR::Error(
        Fill("     ThermometerComponent[{0}] EventTID:{1} RewardBarID:{2} Progress:{3} out of{4} BreapointCount:{5}", i,
             part.EventTemplateID(), part.m_progressBarInstance->TemplateID(), part.Progress(), part.MaxProgress(),
             part.BreakpointCount()));
    // Breakpoints are numbered from 0: a count of 3 prints the states of 0, 1 and 2.
    for (int32_t j = 0; j < part.BreakpointCount(); ++j) {
      CSR::Error(Fill("         Breakpoint[{0}] State:{1}", j, Value(part.GetBreakpointState(j)).ToText()));
    }
  }
}

void EventLogCommands::LogActiveMapComponents() {
  const auto& parts = ConsoleGame::Events().m_activeMapContainer.m_componentInstances;
  CSR::Error(Fill("Active Map Component count:{0}", parts.size()));
  for (size_t i = 0; i < parts.size(); ++i) {
    // Only the number of points is printed. With a poiCount of 4, AttackEventPOI can be given the
    // positions 0 to 3.
    CSR::Error(Fill("     MapComponent[{0}] EventTID:{1} poiCount:{2}", i, parts[i]->EventTemplateID(),
                    parts[i]->POIs().size()));
  }
}

void EventLogCommands::LogActiveMarketComponents() {
  // Needed for the unlock test below, which depends on the player's town, map and PvP data.
  const PlayerData& player = ConsoleGame::Data();
  const auto& parts = ConsoleGame::Events().m_activeMarketContainer.m_componentInstances;
  CSR::Error(Fill("Active Market Component count:{0}", parts.size()));
  for (size_t i = 0; i < parts.size(); ++i) {
    const QorvEventMarketComponentInstance& market = *parts[i];
    CSR::Error(Fill("     MarketComponent[{0}] EventTID:{1} CurrencyBalace:{2} ItemCount:{3}", i,
                    market.EventTemplateID(), market.CurrencyBalance, market.m_purchaseRecords.size()));
    // The purchase records set the number of rows, while the item is taken from the template at
    // the same position. The record itself is then looked up by item id, so the printed purchase
    // count belongs to the printed item even if the two lists are ordered differently.
    for (size_t j = 0; j < market.m_purchaseRecords.size(); ++j) {
      const QorvEventMarketItemTemplate& item = *Ref(market.Template())->Items.at(j);
      const Ref<EventMarketPurchaseRecord> record = market.GetPurchaseRecord(item.m_itemTemplateID);
      // Locked items are listed without cost and purchase count. The record is only read for
      // unlocked ones.
      if (item.IsUnlocked(player.Town.Get(), player.MapData.Get(), player.PvP.Get())) {
        CSR::Error(Fill("          Item[{0}] ID:{1} Name:{2} Cost:{3} Purchased:{4} of {5}", j, item.m_itemTemplateID,
                        item.DebugName, item.Cost, record->m_purchaseCount, item.Limit));
      } else {
        CSR::Error(Fill("          Item[{0}] ID:{1} Name:{2} LOCKED", j, item.m_itemTemplateID, item.DebugName));
      }
    }
  }
}

void EventLogCommands::LogCostTableOverrides() {
  const CostTableData::Overrides& tables = ConsoleGame::Data().CostTableData->GetOverrides();
  // Counts the base tables, not the single overrides. Two tables with 1 and 3 overrides give 2
  // here, then 1 and 3 in the lines below.
  CSR::Error(Fill("Active Cost Tables being overriden:{0}", tables.size()));
  for (const auto& [id, overrides] : tables) {
    CSR::Error(Fill("     BaseCostTableID:{0} OverrideCount:{1}", id, overrides.size()));
    for (const Ref<CostTableData::InternalCostTableOverride>& entry : overrides) {
      // The event id is that of the event the override belongs to, and the table id names the
      // table given by that override.
      CSR::Error(
          Fill("          EventTID:[{0}] EventTableID:{1}", entry->InstanceIdentifier->TemplateId, entry->m_tableID));
    }
  }
}

void EventLogCommands::LogNewQorvEvents() {
  LocalData::Identifiers events;
  // The identifiers come from the data stored on the device and not from the player's event data,
  // so the count can differ from that of LogActiveEvents.
  QorvSimClient::Get().LocalDataContainer->GetNewEventIdentifiers(events);
  CSR::Error(Fill("New active event count:{0}", events.size()));
  for (size_t i = 0; i < events.size(); ++i) {
    // The position i is what SetNewQorvEventSeen takes. An event without an end time is shown with
    // the default QorvTime.
    CSR::Error(Fill("    NewEvent[{0}] EventTID:{1} EndTime:{2}", i, events[i]->TemplateId,
                    events[i]->GMTActiveEndTime.value_or(QorvTime()).AsDateTime()));
  }
}

}  // namespace qorv
