/*
 * Turns calls with typed parameters into an event name and a list of values, and hands both to
 * LogEvent, which passes them to Analytics. Parameter names are not sent: a value is known by its
 * place in the braces, which has to match the order of the fields in the XML formats. A change in
 * the order, the number of values or the event name therefore needs the same change in the format
 * file. Some methods add values themselves, such as the guild ID or the battery level, which are
 * read at the time of the call.
 */
#include "analytics/events/QorvAnalytics.h"

#include <fmt/format.h>

#include "analytics/events/Analytics.h"
#include "analytics/events/ArsenalSnapshotHelper.h"
#include "engine/device/Device.h"
#include "engine/net/Url.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

// Without an Analytics object the event is dropped, not kept for later, so events before it exists
// are lost. Callers get no sign of this.
void QorvAnalytics::LogEvent(const std::string& a_event, const std::vector<Value>& a_args) {
  if (Analytics* analytics = Analytics::Instance()) analytics->LogEvent(a_event, a_args);
}

// Gives an empty string without a player or guild data, so the event keeps its number of values.
static std::string GuildID() {
  const PlayerData* player = PlayerData::Current();
  return player && player->ClientGuildData ? player->ClientGuildData->CurrentGuildID : "";
}

void QorvAnalytics::SubmitUserFeedback(const std::string& a_question, const std::string& a_response) {
  // Only the response is escaped as for a URL; the question goes out unchanged.
  LogEvent("USERFEEDBACK", {a_question, EscapeUrl(a_response)});
}

void QorvAnalytics::TutorialPhaseComplete(int32_t a_tutorialId, int32_t a_sequence, int32_t a_duration) {
  LogEvent("TUTORIALPHASECOMPLETE", {a_tutorialId, a_sequence, a_duration});
}

void QorvAnalytics::TownLevelUp(int32_t a_townLevel, int32_t a_tp, int32_t a_gold, int32_t a_remainingXP,
                                int32_t a_dust) {
  LogEvent("TOWNLEVELUP", {a_townLevel, a_tp, a_gold, a_remainingXP, a_dust});
}

void QorvAnalytics::MoveMode(int32_t a_duration, int32_t a_towerChanges, int32_t a_fodderChanges) {
  LogEvent("MOVEMODE", {a_duration, a_towerChanges, a_fodderChanges});
}

void QorvAnalytics::PvPOffenseAggregate(const GUID& a_combatId, int32_t a_pvpRank, int32_t a_result,
                                        int32_t a_timeRemaining, int32_t a_starCount, int32_t a_safeAcquired,
                                        int32_t a_oldElo, int32_t a_eloChange, int32_t a_scoutingTime,
                                        int32_t a_numChanges, int32_t a_usedRecommended, int32_t a_newPvpRank,
                                        const std::string& a_seedTown, int32_t a_attackerLevel, int32_t a_defenderLevel,
                                        int32_t a_matchSource, const std::string& a_defenderID,
                                        int32_t a_verifyResult) {
  // Eighteen values in the order of the parameters; the suffix _V4 belongs to the event type that
  // is looked up in the formats. GameReports passes its revenge flag as a_matchSource.
  LogEvent("PVPOFFENSEAGGREGATE_V4",
           {a_combatId.ID(), a_pvpRank, a_result, a_timeRemaining, a_starCount, a_safeAcquired, a_oldElo, a_eloChange,
            a_scoutingTime, a_numChanges, a_usedRecommended, a_newPvpRank, a_seedTown, a_attackerLevel, a_defenderLevel,
            a_matchSource, a_defenderID, a_verifyResult});
}

void QorvAnalytics::PvEPvQQuestMatchAggregate(const GUID& a_combatId, int32_t a_result, int32_t a_locationId,
                                              int32_t a_timeRemaining, int32_t a_towersRemaining,
                                              int32_t a_scoutingTime, int32_t a_numChanges, int32_t a_usedRecommended,
                                              int32_t a_starCount, int32_t a_regionID, int32_t a_meteorMap,
                                              int32_t a_verifyResult) {
  // The three zeros fill the fifth to seventh places, for which there is no parameter. Without
  // them a_towersRemaining would move from the eighth place to the fifth, and the count would no
  // longer be fifteen. GameReports passes isPeriodic as a_meteorMap.
  LogEvent("PVEPVQQUESTMATCHAGGREGATE_V2",
           {a_combatId.ID(), a_result, a_locationId, a_timeRemaining, 0, 0, 0, a_towersRemaining, a_scoutingTime,
            a_numChanges, a_usedRecommended, a_starCount, a_regionID, a_meteorMap, a_verifyResult});
}

void QorvAnalytics::TroopUsed(const GUID& a_combatId, int32_t a_troopId, int32_t a_troopRank, int32_t a_troopQuantity,
                              int32_t a_percentDamage, int32_t a_powerQuantity, int32_t a_efficiency) {
  LogEvent("TROOPUSED_V2",
           {a_combatId.ID(), a_troopId, a_troopRank, a_troopQuantity, a_percentDamage, a_powerQuantity, a_efficiency});
}

void QorvAnalytics::TowerUsed(const GUID& a_combatId, int32_t a_towerId, int32_t a_towerRank, int32_t a_destroyed,
                              int32_t a_towerTemplate) {
  // Zeros again hold the fifth to seventh places, so a_towerTemplate stays eighth.
  LogEvent("TOWERUSED_V2", {a_combatId.ID(), a_towerId, a_towerRank, a_destroyed, 0, 0, 0, a_towerTemplate});
}

void QorvAnalytics::TokenUpgradeReady(int32_t a_tokenId, int32_t a_basicBalance, int32_t a_newRank) {
  // GameReports passes the next level as a_newRank here, but the level itself to
  // TokenUpgradeComplete.
  LogEvent("TOKENUPGRADEREADY_V2", {a_tokenId, a_basicBalance, a_newRank});
}

void QorvAnalytics::TokenUpgradeComplete(int32_t a_tokenId, int32_t a_basicBalance, int32_t a_newRank) {
  LogEvent("TOKENUPGRADECOMPLETE_V2", {a_tokenId, a_basicBalance, a_newRank});
}

void QorvAnalytics::SafeSlotsFull(int32_t a_nextSafeTime, int32_t a_totalSafeTime, int32_t a_tpBalance) {
  LogEvent("SAFESLOTSFULL", {a_nextSafeTime, a_totalSafeTime, a_tpBalance});
}

void QorvAnalytics::SafeOpen(int32_t a_templateId, int32_t a_timeBypassed, int32_t a_timeWaiting) {
  LogEvent("SAFEOPEN", {a_templateId, a_timeBypassed, a_timeWaiting});
}

void QorvAnalytics::SurvivalAward(int32_t a_safeId, int32_t a_pvpRank, int32_t a_currentElo, int32_t a_activeBand,
                                  int32_t a_totalDefenses, int32_t a_timeWaiting, int32_t a_defenseSuccesses) {
  LogEvent("SURVIVALAWARD",
           {a_safeId, a_pvpRank, a_currentElo, a_activeBand, a_totalDefenses, a_timeWaiting, a_defenseSuccesses});
}

void QorvAnalytics::ArtifactAcquiredEvent(int32_t a_artifactId) {
  LogEvent("ARTIFACTACQUIRED", {a_artifactId});
}

void QorvAnalytics::ArtifactRemovedEvent(int32_t a_artifactId, int32_t a_basicBalance, int32_t a_rank) {
  LogEvent("ARTIFACTREMOVED", {a_artifactId, a_basicBalance, a_rank});
}

void QorvAnalytics::ArtifactUpgrade(int32_t a_artifactId, int32_t a_basicBalance, int32_t a_result, int32_t a_newRank) {
  // a_result is 1 for success and 0 for failure when the call comes from GameReports.
  LogEvent("ARTIFACTUPGRADE", {a_artifactId, a_basicBalance, a_result, a_newRank});
}

void QorvAnalytics::ArtifactSlot(int32_t a_unitId, int32_t a_newArtifactId, int32_t a_oldArtifactId) {
  LogEvent("ARTIFACTSLOT", {a_unitId, a_newArtifactId, a_oldArtifactId});
}

void QorvAnalytics::ArtifactInventoryFull(int32_t a_inventorySize) {
  LogEvent("ARTIFACTINVENTORYFULL", {a_inventorySize});
}

void QorvAnalytics::IrradiationRemoval(int32_t a_exhaustionID, int32_t a_playerLevel, int32_t a_unitTemplateID,
                                       int32_t a_unitRank, int32_t a_readyUnits, int32_t a_irradiatedUnits,
                                       int32_t a_tpBalance, int32_t a_timeBypassed) {
  // For a_timeBypassed GameReports passes the seconds that were left in the report of the
  // simulation.
  LogEvent("IRRADIATIONREMOVAL_V2", {a_exhaustionID, a_playerLevel, a_unitTemplateID, a_unitRank, a_readyUnits,
                                     a_irradiatedUnits, a_tpBalance, a_timeBypassed});
}

void QorvAnalytics::ArtifactRotationChange(int32_t a_artifactLootId, int32_t a_expectedDuration) {
  LogEvent("ARTIFACTROTATIONCHANGE", {a_artifactLootId, a_expectedDuration});
}

void QorvAnalytics::StoreProductState(const std::string& a_transactionRef, const std::string& a_itemSku,
                                      int32_t a_quantity, const std::string& a_eventType) {
  // The order differs from the parameters: a_eventType goes before a_quantity.
  LogEvent("STOREPRODUCTSTATE", {a_transactionRef, a_itemSku, a_eventType, a_quantity});
}

void QorvAnalytics::SafeAcquired(int32_t a_safeId, const std::string& a_timeStamp) {
  // The time is text from the caller. If the format gives it a date type, Convert has to be able
  // to parse it, or the event fails the check.
  LogEvent("SAFEACQUIRED", {a_safeId, a_timeStamp});
}

void QorvAnalytics::SafesFullWarning(int32_t a_continued) {
  LogEvent("SAFESFULLWARNING", {a_continued});
}

void QorvAnalytics::StoreOpenedState(const std::string& a_tokenSku1, const std::string& a_tokenSku2,
                                     const std::string& a_tokenSku3, int32_t a_townLevel, int32_t a_playerRank,
                                     const std::string& a_dmOfferSkus, const std::string& a_accessPoint) {
  LogEvent("STOREOPENEDSTATE_V2",
           {a_tokenSku1, a_tokenSku2, a_tokenSku3, a_townLevel, a_playerRank, a_dmOfferSkus, a_accessPoint});
}

void QorvAnalytics::TownXpGain(int32_t a_source, int32_t a_amount) {
  LogEvent("TOWNXPGAIN", {a_source, a_amount});
}

void QorvAnalytics::SessionEnd(int32_t a_type) {
  LogEvent("SESSIONEND", {a_type});
}

void QorvAnalytics::ArsenalSnapshot(int32_t a_source, int32_t a_gold, int32_t a_tp, int32_t a_dust, int32_t a_townLevel,
                                    int32_t a_rank, int32_t a_trophies) {
  const PlayerData* player = PlayerData::Current();
  // The links are checked from left to right, as each may be null; the count is 0 if one is
  // missing.
  const int32_t crystals =
      player && player->Info && player->Info->CrystalInventory ? player->Info->CrystalInventory->CrystalCount() : 0;
  // The order is not that of the parameters: a_dust is the fourth parameter but goes last, as the
  // tenth value. The crystal count stands between the units and the towers.
  LogEvent("ARSENALSNAPSHOT",
           {a_source, a_gold, a_tp, a_townLevel, a_rank, a_trophies, ArsenalSnapshotHelper::SerializeArsenalUnits(),
            crystals, ArsenalSnapshotHelper::SerializeArsenalTowers(), a_dust});
}

void QorvAnalytics::LogBatteryLevel(const std::string& a_activity) {
  // The cast sends the state as a number. An enum value would appear by name in a text field, see
  // Plain in EventFormats.cpp.
  LogEvent("BATTERY", {a_activity, static_cast<int32_t>(Device::BatteryState()), Device::BatteryLevel()});
}

void QorvAnalytics::CinematicEngagement(const std::string& a_cinematicName, bool a_firstTime,
                                        int32_t a_secondsBeforeAdvance, int32_t a_secondsBeforeSkip) {
  LogEvent("CINEMATICENGAGEMENT", {a_cinematicName, a_firstTime, a_secondsBeforeAdvance, a_secondsBeforeSkip});
}

void QorvAnalytics::EventCurrencyGained(int32_t a_currencyId, int32_t a_amountGained, int32_t a_bundleId,
                                        int32_t a_currencyTotal) {
  // GameReports passes the ID of the market as a_currencyId and that of the live event as
  // a_bundleId.
  LogEvent("EVENTCURRENCYGAINED", {a_currencyId, a_amountGained, a_bundleId, a_currencyTotal});
}

void QorvAnalytics::MarketItemPurchased(int32_t a_itemId, int32_t a_currencyTotal) {
  // GameReports passes the balance from before the purchase, so the price is not yet taken off.
  LogEvent("MARKETITEMPURCHASED", {a_itemId, a_currencyTotal});
}

void QorvAnalytics::ThermometerCollectReward(int32_t a_thermometerId, int32_t a_breakpointIndex, int32_t a_progress,
                                             int32_t a_eventId) {
  LogEvent("THERMOMETERCOLLECTREWARD", {a_thermometerId, a_breakpointIndex, a_progress, a_eventId});
}

void QorvAnalytics::CloseFriendInvite(const std::string& a_sourceID, const std::string& a_targetInviteID,
                                      bool a_newPlayer, bool a_isCloseFriend) {
  LogEvent("CLOSEFRIENDINVITE", {a_sourceID, a_targetInviteID, a_newPlayer, a_isCloseFriend});
}

void QorvAnalytics::CloseFriendResponse(const std::string& a_senderID, const std::string& a_targetInviteID,
                                        bool a_accepted, bool a_isCloseFriend) {
  LogEvent("CLOSEFRIENDRESPONSE", {a_senderID, a_targetInviteID, a_accepted, a_isCloseFriend});
}

void QorvAnalytics::TownLoadFailure(int32_t a_reason, const std::string& a_serverCode) {
  LogEvent("TOWNLOADFAILURE", {a_reason, a_serverCode});
}

void QorvAnalytics::ClientResync(int32_t a_reason, const std::string& a_serverMessage) {
  LogEvent("CLIENTRESYNC", {a_reason, a_serverMessage});
}

void QorvAnalytics::GuildSafeAcquired(int32_t a_tier, int32_t a_rank, int32_t a_templateID) {
  // The event type says EARNED where the method says Acquired; search for GUILDSAFEEARNED in the
  // format files.
  LogEvent("GUILDSAFEEARNED", {a_tier, a_rank, a_templateID});
}

void QorvAnalytics::ExternalMessage(const std::string& a_channelType, const std::string& a_deepLink) {
  // The empty string holds the second place, so a_deepLink stays third.
  LogEvent("EXTERNALMESSAGE", {a_channelType, "", a_deepLink});
}

void QorvAnalytics::TokensRequested(int32_t a_tokenId) {
  // The guild is the current one at the time of the call, so this has to be called before the
  // player leaves it.
  LogEvent("TOKENSREQUESTED", {a_tokenId, GuildID()});
}

void QorvAnalytics::TokensDonated(int32_t a_tokenDonatedId, const std::string& a_requestingPlayer) {
  // The guild ID is that of the local player; a_requestingPlayer comes from the caller.
  LogEvent("TOKENSDONATED", {a_tokenDonatedId, a_requestingPlayer, GuildID()});
}

void QorvAnalytics::LeaveGuild(const std::string& a_guildId, const std::string& a_playerId, int32_t a_reason) {
  // Takes the guild ID from the caller and not from GuildID(), so it also works once the record no
  // longer names the guild.
  LogEvent("LEAVEGUILD", {a_guildId, a_playerId, a_reason});
}

void QorvAnalytics::JoinGuild(const std::string& a_guildId) {
  // The ID of the player comes from LoginPort here, while LeaveGuild gets it as a parameter.
  LogEvent("JOINGUILD", {a_guildId, LoginPort::Get().HandleID()});
}

void QorvAnalytics::AppLoadTime(double a_patchTime, double a_startupTime, double a_totalTime) {
  // Makes text with two decimals: 3.14159 becomes "3.14". This format of fmt writes a point in
  // every locale, so the text does not depend on the language of the device.
  const auto text = [](double a_seconds) { return fmt::format("{:.2f}", a_seconds); };
  // a_totalTime is taken as given, and the rounded values need not add up: 0.004, 0.004 and 0.008
  // give "0.00", "0.00" and "0.01".
  LogEvent("APPLOADTIME", {text(a_patchTime), text(a_startupTime), text(a_totalTime)});
}

void QorvAnalytics::WorldMapExit(const std::string& a_exitPath) {
  LogEvent("WORLDMAPEXIT", {a_exitPath});
}

void QorvAnalytics::UIClosed(const std::string& a_uiName, int32_t a_duration) {
  LogEvent("UICLOSED", {a_uiName, a_duration});
}

void QorvAnalytics::FriendVisited(const std::string& a_friendId) {
  LogEvent("FRIENDVISITED", {a_friendId});
}

void QorvAnalytics::PVPMessageUsed(int32_t a_refreshCount, bool a_usedCustomMessage) {
  LogEvent("PVPMESSAGEUSED", {a_refreshCount, a_usedCustomMessage});
}

void QorvAnalytics::NewspaperUIClosed(bool a_openedAutomatically, const std::string& a_playerLeftMethod) {
  LogEvent("NEWSPAPERUICLOSED", {a_openedAutomatically, a_playerLeftMethod});
}

void QorvAnalytics::EventThresholdReached(int32_t a_eventID, int32_t a_thermometerID,
                                          int32_t a_breakpointIndexReached) {
  LogEvent("EVENTTHRESHOLDREACHED", {a_eventID, a_thermometerID, a_breakpointIndexReached});
}

void QorvAnalytics::EventUIClosed(int32_t a_eventId, const std::string& a_uiName, int32_t a_duration) {
  // The same values as in UIClosed, with the ID of the event in front.
  LogEvent("EVENTUICLOSED", {a_eventId, a_uiName, a_duration});
}

void QorvAnalytics::EventLeaderboardStatus(const std::string& a_eventName, const std::string& a_leaderboardName,
                                           int32_t a_state, int32_t a_score, int32_t a_rank) {
  // a_score has 32 bits. GameReports limits its 64-bit score to this range before the call;
  // another caller with a wider score must do so itself.
  LogEvent("EVENTLEADERBOARDSTATUS", {a_eventName, a_leaderboardName, a_state, a_score, a_rank});
}

}  // namespace qorv
