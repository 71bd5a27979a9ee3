// Implements AnalyticsPort for the simulation. Logs analytics events, counts what happens in battles in the player's
// record, and passes everything that may lead to an offer to the marketing manager.
#pragma once

#include "simulation/ports/AnalyticsPort.h"

namespace qorv {

// Has no fields: what it counts lives in the record of the current player, and the rest goes to
// static members or managers. Objects of this class are therefore interchangeable.
class GameReports final : public AnalyticsPort {
 public:
  void UnitCleansed(const IrradiationRemoval& a_report) override;
  void BatteryLevel(const std::string& a_occasion) override;

  // From here to TryLogExternalDamage the calls go to the counts and log no event themselves.
  void BattleStart() override;
  void RegisterTower(BuildingInstance& a_tower) override;
  void UnitDeployed(CitizenInstance& a_citizen) override;
  void TickStart() override;
  void TickEnd() override;
  void TowerEngaged(BuildingInstance& a_tower) override;
  void TowerDestroyed(BuildingInstance& a_tower) override;
  void FodderEngaged() override;
  void FodderChanged() override;
  void InvokePower(CitizenInstance& a_citizen) override;
  void InflictDamage(CitizenInstance& a_citizen, int32_t a_damage) override;
  void TryLogExternalDamage(int32_t a_parentTemplateID, int32_t a_damage) override;

  // Logs one event with the report and the counts. It does not clear the counts, so Troops() and
  // Towers() can be read before or after it.
  void PvPOffenseAggregate(const PvPBattleReport& a_report) override;
  void PvEPvQQuestMatchAggregate(const PvEBattleReport& a_report) override;
  // The entries are the input for TroopUsed, which logs one troop per call.
  std::vector<TroopEntry> Troops() const override;
  std::vector<TowerEntry> Towers() const override;
  // a_battleID may be empty; a default GUID is then sent.
  void TroopUsed(const std::string& a_battleID, const TroopEntry& a_troop, int32_t a_damageShare,
                 int32_t a_crystalEfficiency) override;
  void TowerUsed(const std::string& a_battleID, const TowerEntry& a_tower) override;
  void SafeAcquired(int32_t a_safeID, const std::string& a_time) override;
  void SafeSlotsFull(int32_t a_nextSafeSeconds, int32_t a_totalSeconds, int32_t a_tp) override;
  void CinematicEngagement(const std::string& a_name, bool a_firstTime, int32_t a_beforeAdvance,
                           int32_t a_beforeSkip) override;

  void TownXpGain(int32_t a_source, int32_t a_amount) override;
  void TokenUpgradeReady(int32_t a_templateID, int32_t a_gold, int32_t a_nextLevel) override;
  void TokenUpgraded(int32_t a_templateID, int32_t a_gold, int32_t a_level) override;
  // Does nothing if there is no marketing manager, like MapComplete and CheckForDMOffers.
  void PostMarketingEvent(const std::string& a_name, const std::vector<int32_t>& a_arguments) override;
  void MapComplete(const std::string& a_mapName) override;
  void CheckForDMOffers() override;

  void ArtifactAcquiredEvent(int32_t a_id) override;
  void ArtifactRemovedEvent(int32_t a_id, int32_t a_dustBefore, int32_t a_level) override;
  void ArtifactInventoryFull(int32_t a_capacity) override;
  void ArtifactSlot(int32_t a_ownerTemplateID, int32_t a_newID, int32_t a_oldID) override;
  void ArtifactUpgrade(int32_t a_id, int32_t a_balance, bool a_success, int32_t a_level) override;
  // Reads the currency during the call and does not keep the reference.
  void CurrencyChanged(Currency& a_currency, const Decimal& a_change, const PurchaseInfo& a_info,
                       int32_t a_gameLevel) override;

  void SafeOpen(int32_t a_templateID, int32_t a_secondsSkipped, int32_t a_secondsWaited) override;
  // Only sets the location for the prompt to rate the game; no event is logged.
  void RareSafeAwarded() override;
  void EventThresholdReached(int32_t a_eventID, int32_t a_barID, int32_t a_number) override;
  void ThermometerCollectReward(int32_t a_barID, int32_t a_breakpointIndex, int32_t a_progress,
                                int32_t a_eventID) override;
  void EventCurrencyGained(int32_t a_marketID, int32_t a_amount, int32_t a_eventID, int32_t a_balance) override;
  void MarketItemPurchased(int32_t a_itemID, int32_t a_balanceBefore) override;
  // a_score is limited to the range of int32_t, as the event has no room for more.
  void EventLeaderboardStatus(const std::string& a_event, const std::string& a_leaderboard, int32_t a_state,
                              int64_t a_score, int32_t a_rank) override;

  // Needs both the notification settings and a manager; otherwise it does nothing and does not try
  // again.
  void RegisterForPushNotifications() override;
  void ClientResync(int32_t a_reason, const std::string& a_message) override;
  // a_name is the event type in the format files, so a name that is not defined there is not
  // logged.
  void LogEvent(const std::string& a_name, const std::vector<std::string>& a_parameters) override;
};

}  // namespace qorv
