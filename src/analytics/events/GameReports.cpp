/*
 * Forwards reports of the simulation to the battle counts in the player's record, to QorvAnalytics
 * for events, and to the marketing, rating and notification code. During a battle the counting
 * methods change the AnalyticsData returned by Counts(). The aggregate methods, Troops() and
 * Towers() read the same record, so it must still hold that battle when they are called. Many
 * other methods pass their values on in the order that QorvAnalytics expects; a lot of these are
 * int32_t, so a swapped pair would still compile.
 */
#include "analytics/events/GameReports.h"

#include <algorithm>
#include <limits>

#include "analytics/events/QorvAnalytics.h"
#include "analytics/marketing/QSMarketingManager.h"
#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "analytics/notices/QorvPushNotificationManager.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "ui/analytics/RateTheGame.h"

namespace qorv {

// Returns the counts in the player's record. If there is no player, the counts are never used.
static AnalyticsData& Counts() {
  // Looked up again on each call, so the counts follow a change of the current player.
  const PlayerData* player = PlayerData::Current();
  if (player && player->Analytics) return *player->Analytics;
  // A shared dummy record made on first use; it lets the callers write without a null check.
  static const Ref<AnalyticsData> nobody = New<AnalyticsData>();
  return *nobody;
}

// The id is empty if the battle was never started.
static GUID Id(const std::string& a_battleID) {
  // The constructor that takes text is skipped for an empty ID, and a default GUID is sent.
  return a_battleID.empty() ? GUID() : GUID(a_battleID);
}

// The last two values, tp and secondsLeft, arrive as the balance and the bypassed time of the
// event.
void GameReports::UnitCleansed(const IrradiationRemoval& a_report) {
  QorvAnalytics::IrradiationRemoval(a_report.exhaustionID, a_report.townLevel, a_report.unitID, a_report.unitLevel,
                                    a_report.fitUnits, a_report.exhaustedUnits, a_report.tp, a_report.secondsLeft);
}
void GameReports::BatteryLevel(const std::string& a_occasion) {
  QorvAnalytics::LogBatteryLevel(a_occasion);
}

// --- Counts during a battle ---

void GameReports::BattleStart() {
  Counts().StartBattle();
}
void GameReports::RegisterTower(BuildingInstance& a_tower) {
  Counts().RegisterTower(a_tower);
}
void GameReports::UnitDeployed(CitizenInstance& a_citizen) {
  Counts().DeployUnit(a_citizen);
}
void GameReports::TickStart() {
  Counts().TickStart();
}
void GameReports::TickEnd() {
  Counts().TickEnd();
}
// The tower is part of the port's signature; the record is told of the engagement without it.
void GameReports::TowerEngaged(BuildingInstance& /*a_tower*/) {
  Counts().TowerEngaged();
}
void GameReports::TowerDestroyed(BuildingInstance& a_tower) {
  Counts().TowerDestroyed(a_tower);
}
// Changes a field directly instead of calling a method of AnalyticsData, so it counts whether or
// not a battle was started.
void GameReports::FodderEngaged() {
  ++Counts().m_fodderEngaged;
}
void GameReports::FodderChanged() {
  ++Counts().m_fodderChanges;
}
void GameReports::InvokePower(CitizenInstance& a_citizen) {
  Counts().InvokePower(a_citizen);
}
void GameReports::InflictDamage(CitizenInstance& a_citizen, int32_t a_damage) {
  Counts().InflictDamage(a_citizen, a_damage);
}
void GameReports::TryLogExternalDamage(int32_t a_parentTemplateID, int32_t a_damage) {
  Counts().TryLogExternalDamage(a_parentTemplateID, a_damage);
}

// --- Results of a battle ---

void GameReports::PvPOffenseAggregate(const PvPBattleReport& a_report) {
  // The report supplies the result, and the record supplies the scouting time, the army swaps and
  // the use of recommendations, so both must describe the same battle.
  const AnalyticsData& counts = Counts();
  QorvAnalytics::PvPOffenseAggregate(
      Id(a_report.battleID), a_report.band, a_report.outcome, a_report.secondsLeft, a_report.stars, a_report.safeID,
      a_report.rating, a_report.ratingChange, static_cast<int32_t>(counts.m_scoutingTime), counts.m_armySwaps,
      counts.m_usedRecommeded, a_report.newBand, a_report.townName, a_report.attackerLevel, a_report.defenderLevel,
      a_report.isRevenge, a_report.defenderID, a_report.verification);
}
// The order differs from the PvP event: the location precedes the time, and the stars follow the
// counts.
void GameReports::PvEPvQQuestMatchAggregate(const PvEBattleReport& a_report) {
  const AnalyticsData& counts = Counts();
  QorvAnalytics::PvEPvQQuestMatchAggregate(
      Id(a_report.battleID), a_report.outcome, a_report.poiID, a_report.secondsLeft, a_report.towersAlive,
      static_cast<int32_t>(counts.m_scoutingTime), counts.m_armySwaps, counts.m_usedRecommeded, a_report.stars,
      a_report.regionID, a_report.isPeriodic, a_report.verification);
}
// Copies the counts, so the list does not follow later changes. The key of m_troops becomes the
// ID; a record without troops gives an empty list.
std::vector<TroopEntry> GameReports::Troops() const {
  std::vector<TroopEntry> troops;
  for (const auto& [id, troop] : Counts().m_troops) {
    troops.push_back({id, troop.m_rank, troop.m_quantity, troop.m_totalDamage, troop.m_powerUsages});
  }
  return troops;
}
std::vector<TowerEntry> GameReports::Towers() const {
  std::vector<TowerEntry> towers;
  // The braces fill TowerEntry by position, so a change to the order of its members must be
  // repeated here.
  for (const auto& [id, tower] : Counts().m_towers) {
    towers.push_back({id, tower.m_rank, tower.m_destroyed, tower.m_templateID});
  }
  return towers;
}
// The total damage listed by Troops() is not sent. The caller passes a share instead, as one entry
// alone does not tell the sum for the army.
void GameReports::TroopUsed(const std::string& a_battleID, const TroopEntry& a_troop, int32_t a_damageShare,
                            int32_t a_crystalEfficiency) {
  QorvAnalytics::TroopUsed(Id(a_battleID), a_troop.id, a_troop.rank, a_troop.quantity, a_damageShare,
                           a_troop.powerUsages, a_crystalEfficiency);
}
void GameReports::TowerUsed(const std::string& a_battleID, const TowerEntry& a_tower) {
  QorvAnalytics::TowerUsed(Id(a_battleID), a_tower.id, a_tower.rank, a_tower.destroyed, a_tower.templateID);
}
void GameReports::SafeAcquired(int32_t a_safeID, const std::string& a_time) {
  QorvAnalytics::SafeAcquired(a_safeID, a_time);
}
void GameReports::SafeSlotsFull(int32_t a_nextSafeSeconds, int32_t a_totalSeconds, int32_t a_tp) {
  QorvAnalytics::SafeSlotsFull(a_nextSafeSeconds, a_totalSeconds, a_tp);
}
void GameReports::CinematicEngagement(const std::string& a_name, bool a_firstTime, int32_t a_beforeAdvance,
                                      int32_t a_beforeSkip) {
  QorvAnalytics::CinematicEngagement(a_name, a_firstTime, a_beforeAdvance, a_beforeSkip);
}

// --- Progress ---

void GameReports::TownXpGain(int32_t a_source, int32_t a_amount) {
  QorvAnalytics::TownXpGain(a_source, a_amount);
}
void GameReports::TokenUpgradeReady(int32_t a_templateID, int32_t a_gold, int32_t a_nextLevel) {
  QorvAnalytics::TokenUpgradeReady(a_templateID, a_gold, a_nextLevel);
}
// The method is called TokenUpgradeComplete there, and a_gold is sent as its basic balance.
void GameReports::TokenUpgraded(int32_t a_templateID, int32_t a_gold, int32_t a_level) {
  QorvAnalytics::TokenUpgradeComplete(a_templateID, a_gold, a_level);
}

// The iterators turn each int32_t into a Value. Without a marketing manager the event is dropped.
void GameReports::PostMarketingEvent(const std::string& a_name, const std::vector<int32_t>& a_arguments) {
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) {
    marketing->PostEvent(a_name, std::vector<Value>(a_arguments.begin(), a_arguments.end()));
  }
}
void GameReports::MapComplete(const std::string& a_mapName) {
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->PostEvent("MapComplete", {a_mapName});
}
void GameReports::CheckForDMOffers() {
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->CheckForDMOffers();
}
// Logs nothing: it sets a shared static member, which keeps only the latest location.
void GameReports::RareSafeAwarded() {
  RateTheGame::CurrentPrompt = RateTheGame::PromptLocation::RareSafeAward;
}

// --- Crystals, currencies and safes ---

void GameReports::ArtifactAcquiredEvent(int32_t a_id) {
  QorvAnalytics::ArtifactAcquiredEvent(a_id);
}
void GameReports::ArtifactRemovedEvent(int32_t a_id, int32_t a_dustBefore, int32_t a_level) {
  QorvAnalytics::ArtifactRemovedEvent(a_id, a_dustBefore, a_level);
}
void GameReports::ArtifactInventoryFull(int32_t a_capacity) {
  QorvAnalytics::ArtifactInventoryFull(a_capacity);
}
void GameReports::ArtifactSlot(int32_t a_ownerTemplateID, int32_t a_newID, int32_t a_oldID) {
  QorvAnalytics::ArtifactSlot(a_ownerTemplateID, a_newID, a_oldID);
}
// a_success becomes 1 or 0, as the result in the event is an int32_t.
void GameReports::ArtifactUpgrade(int32_t a_id, int32_t a_balance, bool a_success, int32_t a_level) {
  QorvAnalytics::ArtifactUpgrade(a_id, a_balance, a_success, a_level);
}
// Logs directly, without a method of QorvAnalytics for this event. The eleven values are matched
// by position, so the empty string must stay in ninth place. Balance() is read now, so it matters
// whether the caller has already applied a_change.
void GameReports::CurrencyChanged(Currency& a_currency, const Decimal& a_change, const PurchaseInfo& a_info,
                                  int32_t a_gameLevel) {
  QorvAnalytics::LogEvent("CURRENCYADJ_V2", {a_currency.Tender(), a_change, a_currency.Balance(), a_info.templateId,
                                             a_info.reason, a_info.quantity, a_gameLevel, a_info.transactionType, "",
                                             a_currency.ID(), a_info.gameDetails});
}
void GameReports::SafeOpen(int32_t a_templateID, int32_t a_secondsSkipped, int32_t a_secondsWaited) {
  QorvAnalytics::SafeOpen(a_templateID, a_secondsSkipped, a_secondsWaited);
}

// --- Live events ---

void GameReports::EventThresholdReached(int32_t a_eventID, int32_t a_barID, int32_t a_number) {
  QorvAnalytics::EventThresholdReached(a_eventID, a_barID, a_number);
}
void GameReports::ThermometerCollectReward(int32_t a_barID, int32_t a_breakpointIndex, int32_t a_progress,
                                           int32_t a_eventID) {
  QorvAnalytics::ThermometerCollectReward(a_barID, a_breakpointIndex, a_progress, a_eventID);
}
// a_marketID and a_eventID fill the parameters called a_currencyId and a_bundleId.
void GameReports::EventCurrencyGained(int32_t a_marketID, int32_t a_amount, int32_t a_eventID, int32_t a_balance) {
  QorvAnalytics::EventCurrencyGained(a_marketID, a_amount, a_eventID, a_balance);
}
void GameReports::MarketItemPurchased(int32_t a_itemID, int32_t a_balanceBefore) {
  QorvAnalytics::MarketItemPurchased(a_itemID, a_balanceBefore);
}
void GameReports::EventLeaderboardStatus(const std::string& a_event, const std::string& a_leaderboard, int32_t a_state,
                                         int64_t a_score, int32_t a_rank) {
  // int64_t, because std::clamp needs one type for its arguments. A score of 3000000000 is sent as
  // 2147483647, and -3000000000 as -2147483647. Without the limits the cast would wrap.
  constexpr int64_t c_most = std::numeric_limits<int32_t>::max();
  QorvAnalytics::EventLeaderboardStatus(a_event, a_leaderboard, a_state,
                                        static_cast<int32_t>(std::clamp(a_score, -c_most, c_most)), a_rank);
}

// --- Other reports ---

void GameReports::RegisterForPushNotifications() {
  // Checked first: without settings Register is not called, even if there is a manager.
  if (!QorvPushNotificationDataManager::Settings()) return;
  if (QorvPushNotificationManager* notices = QorvPushNotificationManager::Instance()) notices->Register(false);
}
void GameReports::ClientResync(int32_t a_reason, const std::string& a_message) {
  QorvAnalytics::ClientResync(a_reason, a_message);
}
// The parameters stay text here; converting them to the types of the fields is left to the
// formats.
void GameReports::LogEvent(const std::string& a_name, const std::vector<std::string>& a_parameters) {
  QorvAnalytics::LogEvent(a_name, std::vector<Value>(a_parameters.begin(), a_parameters.end()));
}

}  // namespace qorv
