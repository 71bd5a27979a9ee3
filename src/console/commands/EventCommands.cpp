/*
 * Registers the console commands for live events and runs them on the player's event data or
 * through the server. Commands that name a component of an event use FindPart, which looks up the
 * event by template id, then the component in the given container, and prints the error itself if
 * either is absent. Rewards, currency and purchases report through callbacks, which can run after
 * the command has returned. CSR::Error is the general output here, so successful results are
 * printed with it too. Indexes refer to the lists as they are when the command runs.
 */
#include "console/commands/EventCommands.h"

#include <algorithm>

#include "client/start/QorvSimClient.h"
#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "console/commands/ProgressCommands.h"
#include "console/commands/TutorialCommands.h"
#include "foundation/text/Fill.h"
#include "net/server_actions/MapActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "simulation/world/events/WorldEventClient.h"
#include "storage/LocalData.h"
#include "store/shop/goods/EventBoosterPurchase.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

// The Parameter calls follow the order of the C++ parameters, so both must be changed together.
// The method name in the string is what the console knows the command by, independent of the C++
// name.
QORV_DESCRIBE(EventCommands) {
  Command(type, "RequestCollectEventLeaderboards", &Self::RequestCollectEventLeaderboards,
          "RequestCollectEventLeaderboards <index>")
      .Parameter("a_index");
  Command(type, "ReportEventProgress", &Self::ReportEventProgress, "ReportEventProgress<eventName>, <count>")
      .Parameter("a_eventName")
      .Parameter("a_count");
  Command(type, "ForceRefreshWorldEvents", &Self::ForceRefreshWorldEvents, "ForceRefreshWorldEvents");
  Command(type, "RequestForceEventActive", &Self::RequestForceEventActive,
          "RequestForceEventActive <eventTemplateID>, <activeTimeInMin>, <graceTimeInMin>")
      .Parameter("a_eventTemplateID")
      .Parameter("a_activeTimeInMin")
      .Parameter("a_graceTimeInMin");
  Command(type, "RequestModifyEventActiveTime", &Self::RequestModifyEventActiveTime,
          "RequestModifyEventActiveTime <eventTemplateID>, <activeTimeInMin>, <graveTimeInMin>")
      .Parameter("a_eventTemplateID")
      .Parameter("a_activeTimeInMin")
      .Parameter("a_graceTimeInMin");
  Command(type, "RequestForceDecreaseStartTime", &Self::RequestForceDecreaseStartTime,
          "RequestForceDecreaseStartTime <eventTemplateID>, <a_days>")
      .Parameter("a_eventTemplateID")
      .Parameter("a_days");
  Command(type, "RecycleCrystalForEvent", &Self::RecycleCrystalForEvent,
          "RecycleCrystalForEvent <eventTID>, <a_crystalIndex>")
      .Parameter("a_eventTID")
      .Parameter("a_crystalIndex");
  Command(type, "CollectEventBreakpoint", &Self::CollectEventBreakpoint,
          "CollectEventBreakpoint <eventTID>, <progressBarId>, <breakpointIndex>")
      .Parameter("a_eventTID")
      .Parameter("progressBarId")
      .Parameter("a_breakpiontIndex");
  Command(type, "AddEventCurrency", &Self::AddEventCurrency, "AddEventCurrency <eventTID>, <marketID>, <amount>")
      .Parameter("a_eventTID")
      .Parameter("a_marketID")
      .Parameter("a_amount");
  Command(type, "AddEventCurrencyForAll", &Self::AddEventCurrencyForAll, "AddEventCurrencyForAll <amount>")
      .Parameter("a_amount");
  Command(type, "PurchaseEventItem", &Self::PurchaseEventItem,
          "PurchaseEventItem <eventTID>, <marketID>, <ItemID>, <amount>")
      .Parameter("a_eventTID")
      .Parameter("a_marketID")
      .Parameter("a_itemID")
      .Parameter("a_amount");
  Command(type, "AttackEventPOI", &Self::AttackEventPOI, "AttackEventPOI <eventTID>, <mapComponentID>, <mapIndex>")
      .Parameter("a_eventTID")
      .Parameter("a_mapComponentID")
      .Parameter("a_mapIndex");
  Command(type, "SetNewQorvEventSeen", &Self::SetNewQorvEventSeen, "SetNewQorvEventSeen <newEventIndex>")
      .Parameter("a_newEventIndex");
  // Without a description argument, Command falls back to its default, an empty text.
  Command(type, "PurchaseEventBooster", &Self::PurchaseEventBooster).Parameter("a_boosterID");
  Command(type, "ShowEventsUI", &Self::ShowEventsUI);
  Command(type, "UnlockEvents", &Self::UnlockEvents);
}

// Returns the first event with this template id, whatever its state is.
static Ref<QorvEventInstance> FindEvent(int32_t a_templateID) {
  const auto& events = ConsoleGame::Events().m_events;
  // The projection compares only the template id. If two events share a template, the one that
  // comes first in the list is returned.
  const auto found = std::ranges::find(events, a_templateID, [](const auto& a_event) { return a_event->m_templateId; });
  return found == events.end() ? nullptr : *found;
}
static DateTime EndOf(const QorvEventInstance& a_event) {
  // An event without an end time is shown with the default QorvTime, so the printed date is then a
  // placeholder and not a real end.
  return a_event.GMTActiveEndTime.value_or(QorvTime()).AsDateTime();
}

// Returns the component of an event with the id a_id. If it does not exist, prints an error that contains a_kind and
// returns null.
template <class Container>
static auto FindPart(const Container& a_container, int32_t a_eventTID, int32_t a_id, const char* a_kind) {
  // There are two ways to fail, and each prints one message. Without an event, part stays null and
  // the second check is skipped, since its message reads from the event. Callers therefore only
  // test the result for null and add no message of their own.
  const Ref<QorvEventInstance> event = FindEvent(a_eventTID);
  if (!event) CSR::Error(Fill("Active Event Instance with TID:{0} not found", a_eventTID));
  auto* part = event ? a_container.Find(*event, a_id) : nullptr;
  if (event && !part) {
    CSR::Error(
        Fill("{0} component for EventTID:{1} EndTime:{2} not found", a_kind, event->m_templateId, EndOf(*event)));
  }
  return Ref(part);
}

// --- Rewards ---

static void PrintLootCount(const QorvEventComponentInstance::Rewards* a_rewards) {
  // A null list means that the request gave no result, which is different from an empty list: that
  // one is reported as 0 rewards from 0 containers.
  if (!a_rewards) return CSR::Error("Server returned no loot");
  int32_t count = 0;
  // A null container adds nothing to the sum but still counts as a container. For example,
  // containers with 2 rewards, null and 3 rewards are printed as 5 rewards from 3 containers.
  for (const Ref<LootTableRewards>& container : *a_rewards) count += container ? container->Count() : 0;
  CSR::Error(Fill("Server returned {0} rewards from {1} containers", count, a_rewards->size()));
}
void EventCommands::RequestCollectEventLeaderboards(int32_t a_index) {
  const auto& parts = ConsoleGame::Events().m_activeLeaderboardContainer.m_componentInstances;
  // The sign is tested first, and std::ssize keeps the second comparison signed. With an empty
  // list every index is refused, because 0 >= 0 already holds.
  if (a_index < 0 || a_index >= std::ssize(parts)) return CSR::Error("index out of range");
  const Ref<QorvEventLeaderboardComponentInstance> part = parts[a_index];
  part->CSRCollectReward(&PrintLootCount);
}

void EventCommands::CollectEventBreakpoint(int32_t a_eventTID, int32_t progressBarId, int32_t a_breakpiontIndex) {
  const auto part = FindPart(ConsoleGame::Events().m_activeThermometerContainer, a_eventTID, progressBarId,
                             "Active Event Thermometer");
  if (!part) return;
  // Built before the request, because the event may have changed by the time the answer arrives.
  // FindEvent cannot return null here: FindPart has just found an event with the same id.
  const std::string start = Fill("Collect Event Thermometer component for EventTID:{0} EndTime:{1} returned ",
                                 a_eventTID, EndOf(*FindEvent(a_eventTID)));
  // The callback captures start by value, since the local variable is gone if the answer comes
  // after this function has returned.
  part->CollectBreakpoint(a_breakpiontIndex, [start](const QorvEventComponentInstance::Rewards* a_rewards) {
    if (!a_rewards) return CSR::Error(start + "null rewards");
    CSR::Error(Fill("{0}{1} Rewards", start, a_rewards->size()));
    for (size_t i = 0; i < a_rewards->size(); ++i) {
      // A null reward is printed as an empty text, so the numbers in the output still match the
      // positions in the list.
      CSR::Error(Fill("     Reward[{0}]{1}", i, (*a_rewards)[i] ? (*a_rewards)[i]->ToText() : ""));
    }
  });
}

void EventCommands::RecycleCrystalForEvent(int32_t a_eventTID, int32_t a_crystalIndex) {
  const Ref<QorvEventInstance> event = FindEvent(a_eventTID);
  if (!event) return CSR::Error("Faild to find active event");
  // The template decides whether crystals can be recycled in this event. This is tested before the
  // inventory is touched, so an unsuitable event leaves the crystal alone.
  if (!Ref(event->Template())->CanRecycle(QorvEventTemplate::EventRecycleFlags::Crystal)) {
    return CSR::Error("Event cant recycle artifact");
  }
  const Ref<CrystalInventory> inventory = ConsoleGame::Info().CrystalInventory;
  // A player without an inventory is treated like an index without a crystal: both give null, and
  // the command ends before anything is recycled.
  const CrystalInstance* crystal = inventory ? inventory->GetCrystalAtIndex(a_crystalIndex) : nullptr;
  if (!crystal) return;
  // The text is read before the recycle call, because crystal is a plain pointer into the
  // inventory, which that call may change.
  CSR::Error(Fill("Refund crystal{0}", crystal->ToText()));
  event->RecycleInventoryCrystal(a_crystalIndex, inventory.Get());
}

// --- Market ---

static void PrintAddResult(bool a_isDone) {
  // Shared by both currency commands. AddEventCurrencyForAll therefore prints one line for each
  // market that answers, without naming the market.
  CSR::Error(Fill("AddEventCurrency returned:{0}", a_isDone));
}
void EventCommands::AddEventCurrency(int32_t a_eventTID, int32_t a_marketID, int32_t a_amount) {
  const auto market = FindPart(ConsoleGame::Events().m_activeMarketContainer, a_eventTID, a_marketID, "Market");
  if (market) market->AddCurrency(a_amount, &PrintAddResult);
}
void EventCommands::AddEventCurrencyForAll(int32_t a_amount) {
  // The list is taken by value, unlike the references used elsewhere, so that the loop does not
  // depend on the container staying unchanged while AddCurrency runs.
  const auto markets = ConsoleGame::Events().m_activeMarketContainer.m_componentInstances;
  for (const Ref<QorvEventMarketComponentInstance>& market : markets) {
    // Markets whose event is no longer found as active are skipped without a message.
    if (ConsoleGame::Events().FindActiveEventWithID(market->EventTemplateID()))
      market->AddCurrency(a_amount, &PrintAddResult);
  }
}
void EventCommands::PurchaseEventItem(int32_t a_eventTID, int32_t a_marketID, int32_t a_itemID, int32_t a_amount) {
  const auto market = FindPart(ConsoleGame::Events().m_activeMarketContainer, a_eventTID, a_marketID, "Market");
  if (!market) return;
  // Only the success flag is printed. The loot that comes with the answer is ignored here.
  market->RequestPurchaseItem(a_itemID, a_amount, [](bool a_isDone, LootTableRewards*) {
    CSR::Error(Fill("PurchaseEventItem returned:{0}", a_isDone));
  });
}

void EventCommands::PurchaseEventBooster(int32_t a_boosterID) {
  const Ref<QorvEventBooster> booster = QorvEventBoosterManager::Get().GetBooster(a_boosterID);
  // This check must come before the purchase, which dereferences the booster.
  if (!booster) return CSR::Error(Fill("Unknown event booster ID: {0}", a_boosterID));
  PurchaseBooster(*booster, nullptr);
}

void EventCommands::ShowEventsUI() {
  Ref(TownHUDUI::Instance())->OpenEvents();
}

void EventCommands::AttackEventPOI(int32_t a_eventTID, int32_t a_mapComponentID, int32_t a_mapIndex) {
  const auto map = FindPart(ConsoleGame::Events().m_activeMapContainer, a_eventTID, a_mapComponentID, "Map");
  if (!map) return;
  // Translates the position in the map's list into the template id of the point, which is what the
  // combat manager takes. The first point has the index 0.
  const int32_t point = map->POIs().at(a_mapIndex)->TemplateID();
  ConsoleGame::Combat().AttackEventPOI(map, point, true);
}

// --- Times and progress ---

void EventCommands::UnlockEvents() {
  static constexpr int32_t c_level = 4;
  static constexpr int32_t c_tutorial = 302;
  static constexpr int32_t c_regions = 5;
  // Level and tutorial come first, then the regions, and the local unlock follows once these steps
  // are done.
  ProgressCommands::SetLevel(c_level);
  TutorialCommands::MarkTutorialComplete(c_tutorial);
  // Each pass advances the region in the local data and sends one action for the same step, so
  // that the game and the server both move five times. Changing only one of the two calls would
  // let them drift apart.
  for (int32_t i = 0; i < c_regions; ++i) {
    ConsoleGame::Data().Challenges->AdvanceCurrentDailyRegionIndex();
    ConsoleGame::Send<AdvanceDailyMissionRegionAction>();
  }
  ConsoleGame::Player().UnlockQorvEvents();  // SetLevel only unlocks them on the server
  // Comes after the unlock, so that the button is updated from the new state.
  Ref(TownHUDUI::Instance())->UpdateEventButtonActiveState();
}

void EventCommands::ReportEventProgress(const std::string& a_eventName, int32_t a_count) {
  // Called only for its exception: without a player, no progress is reported.
  ConsoleGame::Player();
  Ref(WorldEventClient::Instance())->CSRUpdateEventProgress(a_eventName, a_count);
}
void EventCommands::ForceRefreshWorldEvents() {
  ConsoleGame::Player();
  Ref(WorldEventClient::Instance())->CSRForceRequestUpdate();
}
void EventCommands::RequestForceEventActive(int32_t a_eventTemplateID, int32_t a_activeTimeInMin,
                                            int32_t a_graceTimeInMin) {
  // The template id is passed on without a FindEvent lookup, so this function also accepts an
  // event that is not in the player's list.
  ConsoleGame::Player().CSRRequestForceEventActive(a_eventTemplateID, a_activeTimeInMin, a_graceTimeInMin);
}
void EventCommands::RequestModifyEventActiveTime(int32_t a_eventTemplateID, int32_t a_activeTimeInMin,
                                                 int32_t a_graceTimeInMin) {
  ConsoleGame::Player().CSRRequestModifyEventActiveTime(a_eventTemplateID, a_activeTimeInMin, a_graceTimeInMin);
}
void EventCommands::RequestForceDecreaseStartTime(int32_t a_eventTemplateID, int32_t a_days) {
  ConsoleGame::Player().CSRForceDecreaseStartTime(a_eventTemplateID, a_days);
}

void EventCommands::SetNewQorvEventSeen(int32_t a_newEventIndex) {
  LocalData& data = *QorvSimClient::Get().LocalDataContainer;
  LocalData::Identifiers events;
  // Fills the list afresh on each call. Positions can therefore differ from an earlier output of
  // LogNewQorvEvents, so list the events again before marking another one.
  data.GetNewEventIdentifiers(events);
  const Ref<QorvEventInstanceIdentifier> event = events.at(a_newEventIndex);
  data.SetNewEventNotificationSeen(*event);
  CSR::Error(Fill("EventTID:{0} EndTime:{1} set as seen", event->TemplateId,
                  event->GMTActiveEndTime.value_or(QorvTime()).AsDateTime()));
}

}  // namespace qorv
