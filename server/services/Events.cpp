// The live events: the player's state, rewards and purchases. The game's model counts the progress in every call or
// action that uses a PlayerGame.
#include <algorithm>

#include "foundation/files/Files.h"
#include "foundation/text/String_Extension.h"
#include "localisation/LocalizationText.h"
#include "server/EventCalendar.h"
#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventManager.h"

namespace qorv {
namespace {

QorvEventData& EventsOf(PlayerGame& a_game) {
  return *a_game.Data().QorvEventData;
}

// --- The player's events ---

using Window = EventCalendar::Window;

// Compares only Board(), so a window counts as scheduled as long as the calendar still has one
// with the same Board(), whatever else differs.
bool HasWindow(const EventCalendar& a_calendar, const Window& a_event) {
  return std::ranges::count(a_calendar.Windows(), a_event.Board(), &Window::Board) > 0;
}

// Reads the times as numbers from a JSON record. A time that is missing or not a number counts as
// 0 instead of failing.
Window WindowOf(const Json& a_event) {
  const auto time = [&](const char* a_name) { return QorvTime(a_event[a_name].AsNumber().value_or(0)).AsDateTime(); };
  Window window;
  window.event = TextIn(a_event, "m_sourceWorldEvent");
  window.start = time("GMTActiveStartTime");
  window.end = time("GMTActiveEndTime");
  window.graceEnd = time("GMTGracePeriodEndTime");
  return window;
}
// Goes through the JSON record, so that an event in the model and the same event in a stored
// record give the same window. UpdateTimes relies on this when it tests the record first and the
// model afterwards.
Window WindowOf(const QorvEventInstance& a_event) {
  return WindowOf(PlayerGame::ToRecord(Ref(&a_event)));
}

// Returns the current window of an event whose times were changed in the schedule after it had begun. Null if they were
// not changed, or if the event was cancelled.
const Window* FindNewTimes(const EventCalendar& a_calendar, const DateTime& a_now, const Window& a_event) {
  // An event past its grace period keeps its times. One whose window is still in the schedule was
  // not changed.
  if (a_event.graceEnd < a_now || HasWindow(a_calendar, a_event)) return nullptr;
  const auto& windows = a_calendar.Windows();
  const auto found = std::ranges::find_if(windows, [&](const Window& a_window) {
    // The new window must have begun and must overlap the old one. For an event from day 1 to day
    // 5, on day 3, a window from day 2 to day 8 matches. If the event was moved to days 6 to 9,
    // nothing matches, and UpdateEvents then removes it as cancelled. If several windows match,
    // the first in the calendar is taken.
    return a_window.event == a_event.event && a_window.start <= a_now && a_window.start < a_event.end &&
           a_event.start < a_window.end;
  });
  return found == windows.end() ? nullptr : &*found;
}

// If the schedule was changed, updates the running events of all players, who keep their progress. Players who are
// offline must be included, because the leaderboard only contains players with the same end.
void UpdateTimes(GameServer& a_server, const EventCalendar& a_calendar) {
  a_calendar.ResetFinalRanks();
  const DateTime now = a_server.Now();
  for (Player* player : a_server.Players()) {
    const Json& events = player->record["QorvEventData"]["m_events"];
    // Tests the stored record, so that a PlayerGame is only created and stored for players with a
    // changed window. The test ignores the CSR override; the loop below leaves such events alone.
    const auto isChanged = [&](const Json& a_event) { return FindNewTimes(a_calendar, now, WindowOf(a_event)); };
    if (std::ranges::none_of(events.Items(), isChanged)) continue;
    PlayerGame game(a_server, *player);
    QorvEventData& record = EventsOf(game);
    for (const Ref<QorvEventInstance>& event : record.m_events) {
      // Events with a CSR override got their end from SetEnd and do not follow the schedule.
      const Window* window = event->IsCSROverrideActive() ? nullptr : FindNewTimes(a_calendar, now, WindowOf(*event));
      if (!window) continue;
      const QorvTime end(window->end);
      // Must be taken before the event's times change: the identifier contains the active end
      // time, and the components are still filed under the old one.
      const Ref<QorvEventInstanceIdentifier> before = event->Identifier();
      record.CSRForceChangeComponentTimes(*before, end);
      record.m_activeLeaderboardContainer.CSRModifyComponentEndTimes(*before, end);
      event->GMTActiveStartTime = QorvTime(window->start);
      event->GMTActiveEndTime = end;
      event->GMTGracePeriodEndTime = QorvTime(window->graceEnd);
      a_server.Log("changed the times of " + window->event + " for " + player->handle);
    }
    // The prices are made from the changed events, so this must come after the loop and before
    // Store().
    game.Data().CostTableData = record.MakePrices();
    game.Store();
  }
}

// Safes with a fixed amount of money are replaced by the money, because letters do not show what is in a safe.
void AddSafes(Json& a_gift, const std::vector<int32_t>& a_safes) {
  using enum Enums::RTYPE;
  using Currencies = QorvCurrencyConverter;
  // Adds to what the gift already has, so repeated IDs and several calls with the same gift
  // accumulate. Safe 7 twice gives "Safe7": 2, and three safes with a fixed 250 of a currency give
  // 750 of it.
  const auto add = [&a_gift](const std::string& a_item, int32_t a_amount) {
    a_gift.Set(a_item, a_gift[a_item].AsInt().value_or(0) + a_amount);
  };
  // An ID without a safe or without loot amounts is not dropped: it is added to the gift as a
  // safe.
  for (const int32_t id : a_safes) {
    const SafeTemplate* safe = SafeManager::Find(id);
    const LootAmountsTemplate* amounts = safe ? LootManager::Get().GetLootAmounts(safe->m_lootAmountID) : nullptr;
    // A second loot table can contain tokens that the amounts do not count.
    const bool isFixed = amounts && safe->LootTableIDs.size() == 1 && amounts->m_totalTokens == 0 &&
                         amounts->m_crystals == 0 && amounts->m_minResources == amounts->m_maxResources;
    bool hasMoney = false;
    for (const auto& [type, currency] :
         {std::pair(GOLD, Currencies::GOLD_BASIC_CURRENCY), std::pair(TP, Currencies::TP_PREMIUM_CURRENCY),
          std::pair(DUST, Currencies::DUST_BASIC_CURRENCY)}) {
      // The lower bound is the whole amount here, because isFixed requires the minimum and maximum
      // to be equal.
      const int32_t amount = isFixed ? amounts->GetResourceRange(type)[0] : 0;
      if (amount > 0) add(currency, amount);
      hasMoney |= amount > 0;
    }
    // Also reached by a fixed safe that contains none of the three currencies.
    if (!hasMoney) add("Safe" + std::to_string(id), 1);
  }
}

// Returns the title that clients show. The model has no texts on the server.
std::string TitleOf(const GameServer& a_server, const QorvEventInstance& a_event) {
  const QorvEventTemplate* kind = a_event.Template();
  const LocalizationText* title = kind ? kind->TitleText.Get() : nullptr;
  const std::string folder = a_server.Settings().content + "/resources/Strings/";
  const std::string texts = title ? Files::Read(folder + title->Section() + ".txt") : "";
  const std::vector<std::string_view> lines = String_Extension::Split(texts, "\n");
  // The file alternates between a line with a key and a line with its text, so keys are at 0, 2, 4
  // and so on. A last key without a text line is ignored.
  for (size_t i = 0; i + 1 < lines.size(); i += 2) {
    // Copied into a string, because the lines are views of a text that only exists in this
    // function.
    if (lines[i] == title->Key()) return std::string(lines[i + 1]);
  }
  return "You forgot something";  // the event was removed from the content
}

// Sends rewards by mail that the player has reached but not collected before the end of the event, and what he gets for
// the currency that he has not spent.
void MailUncollectedRewards(ServerCall& a_call, PlayerGame& a_game, const EventCalendar& a_calendar,
                            const QorvEventInstance& a_event) {
  using State = RewardProgressBarInstance::BreakpointState;
  // Everything from the event's progress bars, leaderboards and markets goes into this one gift,
  // so the player gets at most one letter per event. The components are still needed for this, so
  // UpdateEvents calls it before RemoveEvent.
  Json gift = Json::Object();
  std::string text = "All is over and swept, but this still stood on the table. It has your name on it.";
  for (const auto& component : EventsOf(a_game).m_activeThermometerContainer.FindAll(a_event)) {
    const RewardProgressBarInstance& bar = *component->m_progressBarInstance;
    const RewardProgressBarTemplate* kind = bar.Template();  // null if it was removed from the content, too
    for (int32_t i = 0; kind && i < bar.BreakpointCount(); ++i) {
      // Complete means reached but not yet collected: CollectBreakpoint accepts only this state
      // and then changes it.
      if (bar.GetBreakpointState(i) != State::Complete) continue;
      AddSafes(gift, kind->m_breakpoints[static_cast<size_t>(i)]->m_rewardIDs);
    }
  }
  for (const auto& component : EventsOf(a_game).m_activeLeaderboardContainer.FindAll(a_event)) {
    // Also called for players without a reward, because it stores the final ranks of all players.
    const int32_t rank = a_calendar.FinalRank(WindowOf(a_event), a_call.Caller().handle);
    const auto* kind = component->Template();
    // The score must be above the minimum, not equal to it: with a minimum of 100, a player with
    // 100 points gets nothing and one with 101 does. m_collectedRewards is set by CollectRank, so
    // a reward is not given a second time by mail.
    if (!kind || rank == 0 || component->m_collectedRewards || component->Score() <= kind->m_minRequiredPoints)
      continue;
    const auto* tier = kind->GetBreakpointForRank(rank);
    // A rank can be too low for any tier. Then the letter does not mention the place either.
    if (!tier) continue;
    AddSafes(gift, tier->m_rewardIDs);
    text = "Your place: " + std::to_string(rank) + ". " + text;
  }
  // The currency is exchanged for the cheapest item, regardless of its limit.
  bool isExchanged = false;
  for (const auto& market : EventsOf(a_game).m_activeMarketContainer.FindAll(a_event)) {
    constexpr int32_t c_max = 500;  // safes are created one by one when the letter is collected
    const QorvEventMarketItemTemplate* item = market->CheapestAffordableItem();
    if (!item) continue;
    // Whole items only, and the remainder is lost: a balance of 70 at a cost of 15 gives 4 items.
    // A balance of 1700 at a cost of 3 would give 566, which is limited to 500.
    const int32_t count = std::min(market->CurrencyBalance / item->Cost, c_max);
    // Repeats the ID once per item, because AddSafes counts one safe for each entry.
    AddSafes(gift, std::vector(static_cast<size_t>(count), item->SafeID));
    isExchanged = true;
  }
  if (isExchanged) text += " The market has bought back what you did not spend.";
  // Without a reward there is no letter, so most of the work above can end here without a trace
  // for the player.
  if (gift.Members().empty()) return;
  const Json action = Json::Object({{"consumed", Json::Object({{"Gift", false}})}, {"Gift", gift}});
  a_call.server.SendMail(
      Json::Object({{"subject", TitleOf(a_call.server, a_event)}, {"body", text}, {"action", action}}),
      a_call.Caller().handle);
}

void UpdateEvents(ServerCall& a_call, PlayerGame& a_game, const EventCalendar& a_calendar) {
  const DateTime now = a_call.server.Now();
  QorvEventData& record = EventsOf(a_game);
  // The update carries the player's data, the time and the schedule. The same one is used to
  // remove old events and to choose new ones.
  const auto update = New<QorvEventUpdateData>(Ref(&a_game.Data()), now);
  update->EventList = a_calendar.ForModel();
  // Iterates over a copy, because RemoveEvent changes the list.
  for (const Ref<QorvEventInstance>& event : std::vector(record.m_events)) {
    const bool isScheduled = event->IsCSROverrideActive() || HasWindow(a_calendar, WindowOf(*event));
    // An event is removed if it has expired or if it is no longer in the schedule; a CSR override
    // only protects it from the second. Cancelled events also pay out what was reached.
    // UpdateTimes must have run before, or an event with new times would be taken for a cancelled
    // one.
    if (!event->IsExpired(now)) {
      if (isScheduled) continue;
      a_call.server.Log("cancelled " + event->SourceWorldEvent() + " for " + a_call.Caller().handle);
    }
    MailUncollectedRewards(a_call, a_game, a_calendar, *event);
    record.RemoveEvent(event, *update);
  }
  ServerShared::EventParticipant asked;
  asked.AddData(update);
  for (const Ref<QorvEventTemplate>& kind : QorvEventManager::Get().Manifest->m_eventTemplates) {
    auto* controller = As<WorldEventLifetimeControllerTemplate>(kind->GetLifetimeControllerTemplate());
    // Templates whose lifetime is not controlled by a world event are skipped; StartEvent can
    // still start them by their ID.
    if (!controller || !controller->IsNewInstanceRequired(asked)) continue;
    // The controller chooses one template ID from its list for this update. Only the template that
    // was chosen is started.
    if (controller->m_qorvEventIDList.Select(*update, *controller) != kind->m_templateID) continue;
    const WorldEvent& carrier = *controller->GetWorldEvent(*update);
    const WorldEvent::EventWindow& window = *carrier.GetActiveOrNextEventWindow(now);
    // The world event's name is kept in the instance along with the times, because WindowOf needs
    // them to find the event in the schedule again.
    record.AddNewEvent(New<QorvEventInstance>(*kind, window.GMTStartTime, window.GMTEndTime,
                                              window.GMTGracePeriodEndTime, carrier.EventName),
                       *update);
  }
}

// Resets the daily limits of the markets at midnight.
void ResetDailyLimits(PlayerGame& a_game, const DateTime& a_now) {
  QorvEventData& record = EventsOf(a_game);
  // Without a stored time, the reset happens at once. The stored time itself already counts as
  // due.
  if (record.m_dailyResetTime && a_now < record.m_dailyResetTime->AsDateTime()) return;
  // The next reset is the midnight after now, not a day after the last one. A reset on Monday at
  // 14:20 sets Tuesday 00:00. If the player only returns on Friday, there is one reset, and the
  // next is due on Saturday 00:00.
  record.HandleDailyReset(QorvTime(a_now.Date() + TimeSpan::FromDays(1)));
}

Json SyncEventData(ServerCall& a_call) {
  const EventCalendar calendar(a_call.server);
  // Must come before the caller's PlayerGame is created: it can change and store the caller's
  // record too, and a game loaded earlier would write the old times back.
  UpdateTimes(a_call.server, calendar);
  PlayerGame game(a_call.server, a_call.Caller());
  // Access is only ever added here, so a player keeps it even if the required town level is raised
  // later.
  EventsOf(game).m_hasAccess |= game.Town().TownLevel() >= TownDataManager::Get().EventsUnlockLevel();
  if (EventsOf(game).m_hasAccess) UpdateEvents(a_call, game, calendar);
  ResetDailyLimits(game, a_call.server.Now());
  // The response below reads the caller's record, so the game must be stored first.
  game.Store();
  // The client gets this list as JSON text inside the JSON response, not as a nested object.
  const Json list = Json::Object({{"status", 0}, {"events", calendar.ForClient()}});
  return Json::Object({{"EventData", a_call.Caller().record["QorvEventData"]}, {"WorldEventJson", list.ToText()}});
}

Json RequestDailySync(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  ResetDailyLimits(game, a_call.server.Now());
  game.Store();
  // The time of the next reset. It is set at this point, because ResetDailyLimits either found one
  // or has just done a reset.
  return EventsOf(game).m_dailyResetTime->AsEpochTime();
}

Json ListEvents(ServerCall& a_call) {
  const EventCalendar calendar(a_call.server);
  // Updates the players' events as well, so that their times agree with the list returned here.
  UpdateTimes(a_call.server, calendar);
  return Json::Object({{"events", calendar.ForClient()}});
}

// --- Rewards ---

// Returns an empty response instead of an error, after which the client would disconnect. Only a changed price or item
// is returned as an error, because the client shows a text for it.
template <Json (*Call)(ServerCall&)>
Json EmptyOnError(ServerCall& a_call) {
  // Only a Refusal is caught; other exceptions pass through. The handlers make their checks before
  // they call Store(), so a refused request ends before its changes are stored.
  try {
    return Call(a_call);
  } catch (const Refusal& refusal) {
    if (refusal.code == "CostMessageError" || refusal.code == "InvalidPurchase") throw;
    a_call.server.Log(std::string("request without effect: ") + refusal.what());
    return "";
  }
}

// The reason is built before the condition is tested, even if it holds. It must therefore not use
// a pointer that the condition checks for null.
void Check(bool a_holds, const std::string& a_reason) {
  if (!a_holds) throw Refusal("BadParameters", a_reason);
}

// Returns the component of an event, until its grace period has ended.
template <class Components>
auto& ComponentOf(PlayerGame& a_game, Components QorvEventData::* a_components, const Json& a_event, int32_t a_id) {
  // The member pointer selects the container, so one function serves progress bars, leaderboards
  // and markets. The returned reference belongs to a_game and must not outlive it.
  auto* component = (EventsOf(a_game).*a_components).Find(a_game.EventIn(a_event), a_id);
  const QorvEventInstance* event = component ? EventsOf(a_game).FindEventInstance(*component) : nullptr;
  Check(event && event->IsEventStillValid(), "The event does not exist or has ended.");
  return *component;
}
template <class Components>
auto& ComponentOf(PlayerGame& a_game, Components QorvEventData::* a_components, const ServerCall& a_call) {
  // For requests that name the event and the component in their own parameters. Purchase has both
  // inside its message and uses the other overload.
  return ComponentOf(a_game, a_components, a_call.ReadJson("a_instanceIdentifier"), a_call.Int("a_componentID"));
}

// Opens the safes and stores the game. Callers must mark the reward as collected before this, so
// that the mark and the contents are stored together.
Json OpenSafes(PlayerGame& a_game, const std::vector<int32_t>& a_safes) {
  const auto given = New<CollectProgressBarRewardResponse>();
  for (const int32_t id : a_safes) {
    const Ref<CrateReward> safe = Loot::Open(a_game, id);
    given->m_rewardIDs.push_back(id);
    // The two lists belong together by index. A safe that could not be opened gets empty rewards,
    // so that the later entries do not shift.
    given->m_rewards.push_back(safe ? safe->RolledRewards : New<LootTableRewards>());
  }
  a_game.Store();
  return PlayerGame::ToRecord(given);
}

Json CollectBreakpoint(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  const auto& component = ComponentOf(game, &QorvEventData::m_activeThermometerContainer, a_call);
  const int32_t index = a_call.Int("a_breakpointIndex");
  Check(component.GetBreakpointState(index) == RewardProgressBarInstance::BreakpointState::Complete,
        "The reward is not available, or was already collected.");
  // From now on the state is no longer Complete, so a repeated request fails at the check above,
  // and MailUncollectedRewards skips this reward.
  component.m_progressBarInstance->SetBreakpointCollected(index, nullptr);
  return OpenSafes(game,
                   component.m_progressBarInstance->Template()->m_breakpoints[static_cast<size_t>(index)]->m_rewardIDs);
}

// Returns the player's rank on the event's leaderboard; 0: he has none.
int32_t RankOf(ServerCall& a_call, const QorvEventInstance& a_event) {
  // Takes the ranks from a new calendar at the time of the request, whereas the letters use
  // FinalRank.
  const Json ranks = EventCalendar(a_call.server).Ranks(WindowOf(a_event).Board());
  for (const Json& score : ranks.Items()) {
    if (score["playerId"].AsText() == a_call.Caller().handle) return score["rank"].AsInt().value_or(0);
  }
  return 0;
}

Json CollectRank(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  auto& component = ComponentOf(game, &QorvEventData::m_activeLeaderboardContainer, a_call);
  Check(component.CanCollectRewards(), "The event has not ended, or there is no reward to collect.");
  // The event cannot be null, because ComponentOf has already found it.
  const int32_t rank = RankOf(a_call, *EventsOf(game).FindEventInstance(component));
  Check(rank > 0, "The player is not on the leaderboard.");
  const auto* tier = component.Template()->GetBreakpointForRank(rank);
  // Also set if the rank has no tier. The player then gets an empty list of rewards, and neither a
  // second request nor the letter at the end looks at this leaderboard again.
  component.m_collectedRewards = true;
  return OpenSafes(game, tier ? tier->m_rewardIDs : std::vector<int32_t>());
}

// --- Markets ---

Json Purchase(ServerCall& a_call) {
  const Json message = a_call.ReadJson("a_purchaseMessage");
  PlayerGame game(a_call.server, a_call.Caller());
  // Before the limits are tested, so that yesterday's purchases do not count if the client has not
  // synchronised since midnight.
  ResetDailyLimits(game, a_call.server.Now());
  auto& market = ComponentOf(game, &QorvEventData::m_activeMarketContainer, message["InstanceIdentifier"],
                             message["ComponentID"].AsInt().value_or(0));
  const int32_t id = message["ItemID"].AsInt().value_or(0);
  const int32_t quantity = message["Quantity"].AsInt().value_or(0);
  const QorvEventMarketItemTemplate* item = market.GetItemTemplate(id);
  // The client's content may be older than the server's. Older clients, which send no SafeID, would disconnect.
  const std::optional<int32_t> safe = message["SafeID"].AsInt();
  if (safe && (!item || item->SafeID != *safe)) throw Refusal("InvalidPurchase", "This is no longer on sale.");
  // The item can be null up to here; everything below relies on this check. The text uses the
  // requested ID for that reason.
  Check(item && quantity > 0, "Unknown item " + std::to_string(id) + ", or invalid quantity.");
  // Refuses only if the client showed a lower price than the current one. At a cost of 30, a
  // client that sends 25 is refused, while one that sends 40, or no cost, pays 30.
  if (message["Cost"].AsInt().value_or(item->Cost) < item->Cost) {
    throw Refusal("CostMessageError", "The price is " + std::to_string(item->Cost) + ".");
  }
  // In 64 bits, because a large quantity can overflow 32: 50,000 times 50,000 is 2,500,000,000.
  // Once the price is known to be within the balance, it fits into the 32 bits of CurrencySpent.
  const int64_t price = int64_t{item->Cost} * quantity;
  Check(market.CanBuy(*item, quantity) && price <= market.CurrencyBalance, "The item is sold out or too expensive.");
  const PlayerData& player = game.Data();
  Check(item->IsUnlocked(player.Town.Get(), player.MapData.Get(), player.PvP.Get()), "The item is locked.");

  const auto response = New<QorvEventMarketPurchaseResponse>();
  response->Rewards = New<LootTableRewards>();
  response->Quantity = quantity;
  response->CurrencySpent = static_cast<int32_t>(price);
  // Each unit is a safe of its own with its own roll; the contents are merged into one list for
  // the response.
  for (int32_t i = 0; i < quantity; ++i) {
    const Ref<CrateReward> safe = Loot::Open(game, item->SafeID);
    if (safe) response->Rewards->MergeLootRewards(safe->RolledRewards.Get());
  }
  // The balance and the purchase count change together with the rewards and are stored by the same
  // Store().
  market.CurrencyBalance -= response->CurrencySpent;
  market.GetPurchaseRecord(id)->m_purchaseCount += quantity;
  game.Store();
  return PlayerGame::ToRecord(response);
}

// Does nothing: the leaderboards use the points in the players' records.
Json UploadProgress(ServerCall&) {
  return "";
}

// --- Developer console ---

Json AddCurrency(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  ComponentOf(game, &QorvEventData::m_activeMarketContainer, a_call)
      .AddCurrencyDirect(a_call.Int("a_amount"), EventsOf(game));
  game.Store();
  return "";
}

// Adds points to the player's score on the leaderboards of a world event.
Json UpdateProgress(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  for (const auto& component : EventsOf(game).m_activeLeaderboardContainer.m_componentInstances) {
    const QorvEventInstance* event = EventsOf(game).FindEventInstance(*component);
    // One world event can have several leaderboards, and each that matches gets the points.
    if (!event || event->SourceWorldEvent() != a_call.Text("eventString") || !component->m_progressBarInstance)
      continue;
    // Replaces the progress bar with a new one that has the same template and the higher score,
    // for example 120 + 30 = 150. Nothing else is taken over from the old one.
    component->m_progressBarInstance = New<RewardProgressBarInstance>(component->m_progressBarInstance->TemplateID(),
                                                                      component->Score() + a_call.Int("count"));
  }
  game.Store();
  return Json::Object();
}

// Sets the end relative to now, independent of the schedule.
void SetEnd(QorvEventInstance& a_event, const ServerCall& a_call) {
  // With 60 active and 30 grace minutes, a call at 12:00 sets the end to 13:00 and the grace
  // period's end to 13:30. The override keeps UpdateTimes and UpdateEvents from treating the event
  // as changed or cancelled. Only the event itself is changed; its components are left to the
  // caller.
  const DateTime end = a_call.server.Now() + TimeSpan::FromMinutes(a_call.Int("a_activeTimeInMin"));
  a_event.GMTActiveEndTime = QorvTime(end);
  a_event.GMTGracePeriodEndTime = QorvTime(end + TimeSpan::FromMinutes(a_call.Int("a_graceTimeInMin")));
  a_event.EnableCSROverride();
}

Json StartEvent(ServerCall& a_call) {
  QorvEventTemplate* kind = QorvEventManager::FindEvent(a_call.Int("a_eventTemplateID"));
  Check(kind != nullptr, "Unknown event template.");
  PlayerGame game(a_call.server, a_call.Caller());
  const DateTime now = a_call.server.Now();
  // The three times are only placeholders. SetEnd must replace the two ends before AddNewEvent
  // receives the event.
  const auto event = New<QorvEventInstance>(*kind, now, now, now, "");
  SetEnd(*event, a_call);
  EventsOf(game).AddNewEvent(event, *New<QorvEventUpdateData>(Ref(&game.Data()), now));
  game.Store();
  return PlayerGame::ToRecord(event);
}

// Applies `Change` to the player's first event with this template.
template <void (*Change)(PlayerGame&, QorvEventInstance&, const ServerCall&)>
Json ChangeEvent(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  const auto& events = EventsOf(game).m_events;
  // If the player has several events with this template, only the first is changed. `Change` must
  // not add or remove events, because the iterator is used again for the response.
  const auto event = std::ranges::find(events, a_call.Int("a_eventTemplateID"), &QorvEventInstance::m_templateId);
  Check(event != events.end(), "The player does not have this event.");
  Change(game, **event, a_call);
  game.Store();
  return PlayerGame::ToRecord(*event);
}
void MoveEnd(PlayerGame& a_game, QorvEventInstance& a_event, const ServerCall& a_call) {
  // As in UpdateTimes, the old identifier is needed to find the components after SetEnd has
  // changed the end.
  const Ref<QorvEventInstanceIdentifier> before = a_event.Identifier();
  SetEnd(a_event, a_call);
  EventsOf(a_game).CSRForceChangeComponentTimes(*before, *a_event.GMTActiveEndTime);
  a_game.Data().CostTableData = EventsOf(a_game).MakePrices();
}
void MoveStart(PlayerGame& a_game, QorvEventInstance& a_event, const ServerCall& a_call) {
  // Counts backwards: 3 days make the event start 3 days earlier. The end stays the same, so the
  // identifier does too.
  const DateTime start = a_event.GMTActiveStartTime->AsDateTime() - TimeSpan::FromDays(a_call.Int("a_days"));
  a_event.GMTActiveStartTime = QorvTime(start);
  for (const auto& map : EventsOf(a_game).m_activeMapContainer.FindAll(a_event)) {
    // The points on the event's maps get the new start as their time of creation, so that they
    // move along with the event.
    for (const Ref<MapPOIData>& point : map->POIs()) point->CSRSetNewCreateTime(start);
  }
}

// --- Actions ---

void RecycleCrystal(const ActionCall& a_call, PlayerGame& a_game) {
  QorvEventInstance* event = EventsOf(a_game).FindEventInstance(a_game.EventIn(a_call.action["m_instanceIdentifier"]));
  // The recycling happens inside this condition, so the check is not only a test. It is not
  // reached if the event was not found.
  ActionCall::Check(event && event->RecycleInventoryCrystal(a_call.Int("m_crystalInventoryIndex"),
                                                            a_game.Data().Info->CrystalInventory.Get()),
                    "The event does not accept crystals, or the crystal does not exist.");
}

void AdvanceLeaderboard(const ActionCall& a_call, PlayerGame& a_game) {
  auto* component = EventsOf(a_game).m_activeLeaderboardContainer.Find(
      a_game.EventIn(a_call.action["m_instanceIdentifier"]), a_call.Int("m_componentId"));
  if (component) component->IncrementActiveStatus();  // null if the event has ended
}

void MarkEventSeen(const ActionCall& a_call, PlayerGame& a_game) {
  // The identifier consists of the instance's ID and its active end. If the end has been moved
  // since the client read it, nothing is found and the action has no effect.
  QorvEventInstance* event = EventsOf(a_game).FindEventInstance(
      {a_call.Int("m_eventInstanceID"), QorvTime(a_call.action["m_eventActiveEndTime"].AsNumber().value_or(0))});
  if (event) event->SeenEventCompleted();
}

}  // namespace

void AddEventCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform) {
  // Calls wrapped in EmptyOnError answer most refusals with an empty response; those registered
  // directly let them through as errors.
  a_game["QorvEventsAPI/SyncEventData"] = &SyncEventData;
  a_game["QorvEventsAPI/RequestDailySync"] = &RequestDailySync;
  a_game["QorvEventsAPI/RequestCollectThermometerBreakpoint"] = &EmptyOnError<&CollectBreakpoint>;
  a_game["QorvEventsAPI/RequestCollectLeaderboardReward"] = &EmptyOnError<&CollectRank>;
  a_game["QorvEventsAPI/RequestPurchaseEventItem"] = &EmptyOnError<&Purchase>;
  a_game["QorvEventsAPI/RequestAddEventCurrency"] = &AddCurrency;
  a_game["QorvEventsAPI/RequestUploadWorldEventTaskProgress"] = &UploadProgress;
  a_game["QorvEventsAPI/CSRRequestCollectLeaderboardReward"] = &EmptyOnError<&CollectRank>;
  a_game["QorvEventsAPI/CSRRequestForceEventActive"] = &EmptyOnError<&StartEvent>;
  a_game["QorvEventsAPI/CSRRequestModifyEventActiveTime"] = &EmptyOnError<&ChangeEvent<&MoveEnd>>;
  a_game["QorvEventsAPI/CSRForceDecreaseStartTime"] = &EmptyOnError<&ChangeEvent<&MoveStart>>;
  a_platform["WorldEventService/listEvents"] = &ListEvents;
  a_platform["WorldEventService/updateProgress"] = &UpdateProgress;
}

void AddEventChanges(ServerActions::Changes& a_changes) {
  // These functions work on a PlayerGame that they are given and do not store it themselves,
  // unlike the calls above.
  a_changes["EventCompletedSeenAction"] = &ServerActions::InGame<&MarkEventSeen>;
  a_changes["QorvEventIncrementLeaderboardActiveStatusAction"] = &ServerActions::InGame<&AdvanceLeaderboard>;
  // The keys must match the names of the actions letter by letter, so this spelling has to stay.
  a_changes["QorvEventRecycleInventoryCrystalAciton"] = &ServerActions::InGame<&RecycleCrystal>;
}

}  // namespace qorv
