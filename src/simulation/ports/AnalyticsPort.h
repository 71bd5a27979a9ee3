// The events that the simulation reports to analytics, one function each. The default implementations do nothing.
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

// A unit was cured of exhaustion before the reset time.
struct IrradiationRemoval {
  int32_t exhaustionID = 0;
  int32_t townLevel = 0;
  int32_t unitID = 0;
  int32_t unitLevel = 0;
  int32_t fitUnits = 0;
  int32_t exhaustedUnits = 0;
  int32_t tp = -1;           // balance before the payment; -1: nothing was paid
  int32_t secondsLeft = -1;  // until the reset time; -1: there is none
};

// An attack on another player. AnalyticsData has the counters of the battle.
struct PvPBattleReport {
  std::string battleID;
  int32_t band = 0;     // PvP band before the battle
  int32_t outcome = 0;  // 0: lost, 1: won, 2: conceded
  int32_t secondsLeft = 0;
  int32_t stars = 0;
  int32_t safeID = 0;  // 0: no safe was won
  int32_t rating = 0;
  int32_t ratingChange = 0;
  int32_t newBand = 0;
  std::string townName;  // only for towns that do not belong to a player
  int32_t attackerLevel = 0;
  int32_t defenderLevel = 0;
  bool isRevenge = false;
  std::string defenderID;
  int32_t verification = 0;
};

// A battle at a point of interest.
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

// The counters of AnalyticsData for one kind of unit and for one tower.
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
  virtual void RegisterTower(BuildingInstance& /*a_tower*/) {}  // called for each tower at the start of a battle
  virtual void UnitDeployed(CitizenInstance& /*a_citizen*/) {}
  // Called before and after each tick of a recorded battle.
  virtual void TickStart() {}
  virtual void TickEnd() {}

  virtual void TowerEngaged(BuildingInstance& /*a_tower*/) {}
  virtual void TowerDestroyed(BuildingInstance& /*a_tower*/) {}
  virtual void FodderEngaged() {}
  virtual void FodderChanged() {}  // the appearance of a building was changed
  virtual void InvokePower(CitizenInstance& /*a_citizen*/) {}
  virtual void InflictDamage(CitizenInstance& /*a_citizen*/, int32_t /*a_damage*/) {}
  // Damage by a unit that a_parentTemplateID has summoned.
  virtual void TryLogExternalDamage(int32_t /*a_parentTemplateID*/, int32_t /*a_damage*/) {}

  virtual void PvPOffenseAggregate(const PvPBattleReport& /*a_report*/) {}
  virtual void PvEPvQQuestMatchAggregate(const PvEBattleReport& /*a_report*/) {}
  virtual std::vector<TroopEntry> Troops() const { return {}; }
  virtual std::vector<TowerEntry> Towers() const { return {}; }
  // a_damageShare and a_crystalEfficiency are percentages.
  virtual void TroopUsed(const std::string& /*a_battleID*/, const TroopEntry& /*a_troop*/, int32_t /*a_damageShare*/,
                         int32_t /*a_crystalEfficiency*/) {}
  virtual void TowerUsed(const std::string& /*a_battleID*/, const TowerEntry& /*a_tower*/) {}
  virtual void SafeAcquired(int32_t /*a_safeID*/, const std::string& /*a_time*/) {}
  virtual void SafeSlotsFull(int32_t /*a_nextSafeSeconds*/, int32_t /*a_totalSeconds*/, int32_t /*a_tp*/) {}
  // Seconds until the player tapped (a_beforeAdvance; 0: never) and until the player skipped the cinematic
  // (a_beforeSkip; -1: never).
  virtual void CinematicEngagement(const std::string& /*a_name*/, bool /*a_firstTime*/, int32_t /*a_beforeAdvance*/,
                                   int32_t /*a_beforeSkip*/) {}

  virtual void TownXpGain(int32_t /*a_source*/, int32_t /*a_amount*/) {}

  // A citizen or tower has enough tokens for the next level, or has reached it. a_gold is the player's balance before
  // the payment.
  virtual void TokenUpgradeReady(int32_t /*a_templateID*/, int32_t /*a_gold*/, int32_t /*a_nextLevel*/) {}
  virtual void TokenUpgraded(int32_t /*a_templateID*/, int32_t /*a_gold*/, int32_t /*a_level*/) {}
  virtual void PostMarketingEvent(const std::string& /*a_name*/, const std::vector<int32_t>& /*a_arguments*/) {}
  virtual void MapComplete(const std::string& /*a_mapName*/) {}  // also a marketing event
  virtual void CheckForDMOffers() {}

  // Crystals, identified by CrystalAttributeData::GenerateID; 0: no crystal.
  virtual void ArtifactAcquiredEvent(int32_t /*a_id*/) {}
  virtual void ArtifactRemovedEvent(int32_t /*a_id*/, int32_t /*a_dustBefore*/, int32_t /*a_level*/) {}
  virtual void ArtifactInventoryFull(int32_t /*a_capacity*/) {}
  virtual void ArtifactSlot(int32_t /*a_ownerTemplateID*/, int32_t /*a_newID*/, int32_t /*a_oldID*/) {}
  virtual void ArtifactUpgrade(int32_t /*a_id*/, int32_t /*a_balance*/, bool /*a_success*/, int32_t /*a_level*/) {}

  virtual void CurrencyChanged(Currency& /*a_currency*/, const Decimal& /*a_change*/, const PurchaseInfo& /*a_info*/,
                               int32_t /*a_gameLevel*/) {}

  virtual void SafeOpen(int32_t /*a_templateID*/, int32_t /*a_secondsSkipped*/, int32_t /*a_secondsWaited*/) {}
  virtual void RareSafeAwarded() {}  // a good moment to ask for a rating
  // Live events. The ids are template ids.
  virtual void EventThresholdReached(int32_t /*a_eventID*/, int32_t /*a_barID*/, int32_t /*a_number*/) {}
  virtual void ThermometerCollectReward(int32_t /*a_barID*/, int32_t /*a_breakpointIndex*/, int32_t /*a_progress*/,
                                        int32_t /*a_eventID*/) {}
  virtual void EventCurrencyGained(int32_t /*a_marketID*/, int32_t /*a_amount*/, int32_t /*a_eventID*/,
                                   int32_t /*a_balance*/) {}
  virtual void MarketItemPurchased(int32_t /*a_itemID*/, int32_t /*a_balanceBefore*/) {}
  // a_state: 0: first score on the leaderboard, 1: new score, 2: the event has ended.
  virtual void EventLeaderboardStatus(const std::string& /*a_event*/, const std::string& /*a_leaderboard*/,
                                      int32_t /*a_state*/, int64_t /*a_score*/, int32_t /*a_rank*/) {}

  virtual void RegisterForPushNotifications() {}
  // a_reason: 1: synchronisation, 2: connection.
  virtual void ClientResync(int32_t /*a_reason*/, const std::string& /*a_message*/) {}
  virtual void LogEvent(const std::string& /*a_name*/, const std::vector<std::string>& /*a_parameters*/) {}
};

}  // namespace qorv
