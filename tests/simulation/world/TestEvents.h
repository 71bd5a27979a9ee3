// Sets up a player with live event 5, which has a market, a thermometer, a leaderboard and a booster. Spending 1 energy
// adds 5 points to each of the three bars.
//
//   TestEvents events;
//   QorvEventInstance& event = events.Begin(TimeSpan::FromHours(1), TimeSpan::FromHours(2));
//   events.SpendEnergy();
#pragma once

#include "simulation/economy/rewards/MissionProgressResults.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {

inline TimeSpan Hours(double a_hours) {
  return TimeSpan::FromHours(a_hours);
}

class TestEvents : public TestEconomy {
 public:
  static constexpr int32_t c_event = 5, c_market = 50, c_thermometer = 51, c_leaderboard = 52, c_score = 53;
  using ComponentType = QorvEventComponentData::ComponentType;
  using ControllerType = QorvEventLifetimeControllerData::LifetimeControllerType;

  Ref<QorvEventManifestContainer> content;
  Ref<QorvEventTemplate> kind;
  Ref<QorvEventMarketComponentTemplate> market;
  Ref<QorvEventLeaderboardComponentTemplate> leaderboard;
  Ref<QorvEventManager> manager;
  Ref<QorvEventBoosterManager> boosters;
  Ref<RewardProgressBarManager> bars;
  Events heardByEvents;  // the mission events that the thermometer has received

  TestEvents();

  DateTime Now() const { return TimeUtility::Server(); }
  QorvEventInstance& Begin(TimeSpan a_active, TimeSpan a_untilGraceEnd);
  // From then on, the simulation passes mission events on to the live events.
  void GiveAccess();
  // Returns whether the server must be asked.
  bool SpendEnergy();
  // Replaces the player's live events by a copy, as a sync does.
  void Sync();

  QorvEventMarketComponentInstance& Market() const;
  QorvEventThermometerComponentInstance& Thermometer() const;
  QorvEventLeaderboardComponentInstance& Leaderboard() const;

  // --- AnalyticsPort ---
  void EventCurrencyGained(int32_t a_marketID, int32_t a_amount, int32_t a_eventID, int32_t a_balance) override;
  void MarketItemPurchased(int32_t a_itemID, int32_t a_balanceBefore) override;
  void ThermometerCollectReward(int32_t a_barID, int32_t a_index, int32_t a_progress, int32_t a_eventID) override;

 private:
  void AddBar(int32_t a_id);
};

}  // namespace qorv
