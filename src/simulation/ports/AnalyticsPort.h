// What the simulation reports for the analytics of battles, one function for each event. Every one does nothing unless
// the analytics give it a body.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Port.h"

namespace qorv {

class BuildingInstance;
class CitizenInstance;
class Currency;
class Decimal;
class PurchaseInfo;

// A unit is fit again before its time.
struct IrradiationRemoval {
  int32_t exhaustionID = 0;
  int32_t townLevel = 0;
  int32_t unitID = 0;
  int32_t unitLevel = 0;
  int32_t fitUnits = 0;
  int32_t exhaustedUnits = 0;
  int32_t tp = -1;           // the balance; -1: nothing was paid
  int32_t secondsLeft = -1;  // -1: it would not have ended by itself
};

// An attack on a player, beside what the analytics have counted during it.
struct PvPBattleReport {
  std::string battleID;
  int32_t band = 0;     // before the battle
  int32_t outcome = 0;  // 0: lost, 1: won, 2: given up
  int32_t secondsLeft = 0;
  int32_t stars = 0;
  int32_t safeID = 0;  // 0: none was won
  int32_t rating = 0;
  int32_t ratingChange = 0;
  int32_t newBand = 0;
  std::string townName;  // only of towns without a player
  int32_t attackerLevel = 0;
  int32_t defenderLevel = 0;
  bool isRevenge = false;
  std::string defenderID;
  int32_t verification = 0;
};

// A fight at a point of interest.
struct PvEBattleReport {
  std::string battleID;
  int32_t outcome = 0;
  int32_t poiID = 0;
  int32_t secondsLeft = 0;
  int32_t towersAlive = 0;
  int32_t stars = 0;
  int32_t regionID = 0;
  bool isPeriodic = false;
  int32_t verification = 0;
};

// What the analytics have counted of one kind of unit, and of one tower.
struct TroopEntry {
  int32_t id = 0;
  int32_t rank = 0;
  int32_t quantity = 0;
  int32_t totalDamage = 0;
  int32_t powerUsages = 0;
};
struct TowerEntry {
  int32_t id = 0;
  int32_t rank = 0;
  int32_t destroyed = 0;
  int32_t templateID = 0;
};

class AnalyticsPort : public PortOf<AnalyticsPort> {
 public:
  virtual ~AnalyticsPort() = default;

  virtual void UnitCleansed(const IrradiationRemoval& /*a_report*/) {}

  virtual void BatteryLevel(const std::string& /*a_occasion*/) {}

  virtual void BattleStart() {}
  virtual void RegisterTower(BuildingInstance& /*a_tower*/) {}  // that it has to do with
  virtual void UnitDeployed(CitizenInstance& /*a_citizen*/) {}
  // Around each tick of a recorded battle.
  virtual void TickStart() {}
  virtual void TickEnd() {}

  virtual void TowerEngaged(BuildingInstance& /*a_tower*/) {}
  virtual void TowerDestroyed(BuildingInstance& /*a_tower*/) {}
  virtual void FodderEngaged() {}
  virtual void FodderChanged() {}  // another look was chosen
  virtual void InvokePower(CitizenInstance& /*a_citizen*/) {}
  virtual void InflictDamage(CitizenInstance& /*a_citizen*/, int32_t /*a_damage*/) {}
  // By what a unit of that template has brought.
  virtual void TryLogExternalDamage(int32_t /*a_parentTemplateID*/, int32_t /*a_damage*/) {}

  virtual void PvPOffenseAggregate(const PvPBattleReport& /*a_report*/) {}
  virtual void PvEPvQQuestMatchAggregate(const PvEBattleReport& /*a_report*/) {}
  virtual std::vector<TroopEntry> Troops() const { return {}; }
  virtual std::vector<TowerEntry> Towers() const { return {}; }
  // Both in percent.
  virtual void TroopUsed(const std::string& /*a_battleID*/, const TroopEntry& /*a_troop*/, int32_t /*a_damageShare*/,
                         int32_t /*a_crystalEfficiency*/) {}
  virtual void TowerUsed(const std::string& /*a_battleID*/, const TowerEntry& /*a_tower*/) {}
  virtual void SafeAcquired(int32_t /*a_safeID*/, const std::string& /*a_time*/) {}
  virtual void SafeSlotsFull(int32_t /*a_nextSafeSeconds*/, int32_t /*a_totalSeconds*/, int32_t /*a_tp*/) {}
  // Seconds are -1 for what did not happen.
  virtual void CinematicEngagement(const std::string& /*a_name*/, bool /*a_firstTime*/, int32_t /*a_beforeAdvance*/,
                                   int32_t /*a_beforeSkip*/) {}

  virtual void TownXpGain(int32_t /*a_source*/, int32_t /*a_amount*/) {}

  // A citizen or tower has the tokens for its next level, or reaches it. With the player's gold before that is paid.
  virtual void TokenUpgradeReady(int32_t /*a_templateID*/, int32_t /*a_gold*/, int32_t /*a_nextLevel*/) {}
  virtual void TokenUpgraded(int32_t /*a_templateID*/, int32_t /*a_gold*/, int32_t /*a_level*/) {}
  virtual void PostMarketingEvent(const std::string& /*a_name*/, const std::vector<int32_t>& /*a_arguments*/) {}
  virtual void MapComplete(const std::string& /*a_mapName*/) {}  // a marketing event too
  virtual void CheckForDMOffers() {}

  // Crystals, by the ids of their attributes; 0 for none.
  virtual void ArtifactAcquiredEvent(int32_t /*a_id*/) {}
  virtual void ArtifactRemovedEvent(int32_t /*a_id*/, int32_t /*a_dustBefore*/, int32_t /*a_level*/) {}
  virtual void ArtifactInventoryFull(int32_t /*a_capacity*/) {}
  virtual void ArtifactSlot(int32_t /*a_ownerTemplateID*/, int32_t /*a_newID*/, int32_t /*a_oldID*/) {}
  virtual void ArtifactUpgrade(int32_t /*a_id*/, int32_t /*a_balance*/, bool /*a_success*/, int32_t /*a_level*/) {}

  virtual void CurrencyChanged(Currency& /*a_currency*/, const Decimal& /*a_change*/, const PurchaseInfo& /*a_info*/,
                               int32_t /*a_gameLevel*/) {}

  virtual void SafeOpen(int32_t /*a_templateID*/, int32_t /*a_secondsSkipped*/, int32_t /*a_secondsWaited*/) {}
  virtual void RareSafeAwarded() {}  // a moment to ask for a rating
  // Live events, by their templates.
  virtual void EventThresholdReached(int32_t /*a_eventID*/, int32_t /*a_barID*/, int32_t /*a_number*/) {}
  virtual void ThermometerCollectReward(int32_t /*a_barID*/, int32_t /*a_breakpointIndex*/, int32_t /*a_progress*/,
                                        int32_t /*a_eventID*/) {}
  virtual void EventCurrencyGained(int32_t /*a_marketID*/, int32_t /*a_amount*/, int32_t /*a_eventID*/,
                                   int32_t /*a_balance*/) {}
  virtual void MarketItemPurchased(int32_t /*a_itemID*/, int32_t /*a_balanceBefore*/) {}
  // 0: the player got a score on the leaderboard, 1: another one, 2: the event has ended.
  virtual void EventLeaderboardStatus(const std::string& /*a_event*/, const std::string& /*a_leaderboard*/,
                                      int32_t /*a_state*/, int64_t /*a_score*/, int32_t /*a_rank*/) {}

  virtual void RegisterForPushNotifications() {}
  virtual void ClientResync(int32_t /*a_reason*/, const std::string& /*a_message*/) {}  // 1: sync, 2: connection
  virtual void LogEvent(const std::string& /*a_name*/, const std::vector<std::string>& /*a_parameters*/) {}

  static AnalyticsPort& None();
};

}  // namespace qorv
