// One function for each analytics event of the game. Most are called where the event happens, those of the simulation
// by GameReports.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/ids/GUID.h"
#include "foundation/types/Value.h"

namespace qorv {

struct QorvAnalytics {
  // The values must be in the order of the event's format. All functions below call this one.
  static void LogEvent(const std::string& a_event, const std::vector<Value>& a_args);

  static void SubmitUserFeedback(const std::string& a_question, const std::string& a_response);
  static void TutorialPhaseComplete(int32_t a_tutorialId, int32_t a_sequence, int32_t a_duration);
  static void TownLevelUp(int32_t a_townLevel, int32_t a_tp, int32_t a_gold, int32_t a_remainingXP, int32_t a_dust);
  static void MoveMode(int32_t a_duration, int32_t a_towerChanges, int32_t a_fodderChanges);
  static void PvPOffenseAggregate(const GUID& a_combatId, int32_t a_pvpRank, int32_t a_result, int32_t a_timeRemaining,
                                  int32_t a_starCount, int32_t a_safeAcquired, int32_t a_oldElo, int32_t a_eloChange,
                                  int32_t a_scoutingTime, int32_t a_numChanges, int32_t a_usedRecommended,
                                  int32_t a_newPvpRank, const std::string& a_seedTown, int32_t a_attackerLevel,
                                  int32_t a_defenderLevel, int32_t a_matchSource, const std::string& a_defenderID,
                                  int32_t a_verifyResult);
  static void PvEPvQQuestMatchAggregate(const GUID& a_combatId, int32_t a_result, int32_t a_locationId,
                                        int32_t a_timeRemaining, int32_t a_towersRemaining, int32_t a_scoutingTime,
                                        int32_t a_numChanges, int32_t a_usedRecommended, int32_t a_starCount,
                                        int32_t a_regionID, int32_t a_meteorMap, int32_t a_verifyResult);
  static void TroopUsed(const GUID& a_combatId, int32_t a_troopId, int32_t a_troopRank, int32_t a_troopQuantity,
                        int32_t a_percentDamage, int32_t a_powerQuantity, int32_t a_efficiency);
  static void TowerUsed(const GUID& a_combatId, int32_t a_towerId, int32_t a_towerRank, int32_t a_destroyed,
                        int32_t a_towerTemplate);
  static void TokenUpgradeReady(int32_t a_tokenId, int32_t a_basicBalance, int32_t a_newRank);
  static void TokenUpgradeComplete(int32_t a_tokenId, int32_t a_basicBalance, int32_t a_newRank);
  static void SafeSlotsFull(int32_t a_nextSafeTime, int32_t a_totalSafeTime, int32_t a_tpBalance);
  static void SafeOpen(int32_t a_templateId, int32_t a_timeBypassed, int32_t a_timeWaiting);
  static void SurvivalAward(int32_t a_safeId, int32_t a_pvpRank, int32_t a_currentElo, int32_t a_activeBand,
                            int32_t a_totalDefenses, int32_t a_timeWaiting, int32_t a_defenseSuccesses);
  static void ArtifactAcquiredEvent(int32_t a_artifactId);
  static void ArtifactRemovedEvent(int32_t a_artifactId, int32_t a_basicBalance, int32_t a_rank);
  static void ArtifactUpgrade(int32_t a_artifactId, int32_t a_basicBalance, int32_t a_result, int32_t a_newRank);
  static void ArtifactSlot(int32_t a_unitId, int32_t a_newArtifactId, int32_t a_oldArtifactId);
  static void ArtifactInventoryFull(int32_t a_inventorySize);
  static void IrradiationRemoval(int32_t a_exhaustionID, int32_t a_playerLevel, int32_t a_unitTemplateID,
                                 int32_t a_unitRank, int32_t a_readyUnits, int32_t a_irradiatedUnits,
                                 int32_t a_tpBalance, int32_t a_timeBypassed);
  static void ArtifactRotationChange(int32_t a_artifactLootId, int32_t a_expectedDuration);
  static void StoreProductState(const std::string& a_transactionRef, const std::string& a_itemSku, int32_t a_quantity,
                                const std::string& a_eventType);
  static void SafeAcquired(int32_t a_safeId, const std::string& a_timeStamp);
  static void SafesFullWarning(int32_t a_continued);
  static void StoreOpenedState(const std::string& a_tokenSku1, const std::string& a_tokenSku2,
                               const std::string& a_tokenSku3, int32_t a_townLevel, int32_t a_playerRank,
                               const std::string& a_dmOfferSkus, const std::string& a_accessPoint);
  static void TownXpGain(int32_t a_source, int32_t a_amount);
  static void SessionEnd(int32_t a_type);
  static void ArsenalSnapshot(int32_t a_source, int32_t a_gold, int32_t a_tp, int32_t a_dust, int32_t a_townLevel,
                              int32_t a_rank, int32_t a_trophies);
  static void LogBatteryLevel(const std::string& a_activity);
  static void CinematicEngagement(const std::string& a_cinematicName, bool a_firstTime, int32_t a_secondsBeforeAdvance,
                                  int32_t a_secondsBeforeSkip);
  static void EventCurrencyGained(int32_t a_currencyId, int32_t a_amountGained, int32_t a_bundleId,
                                  int32_t a_currencyTotal);
  static void MarketItemPurchased(int32_t a_itemId, int32_t a_currencyTotal);
  static void ThermometerCollectReward(int32_t a_thermometerId, int32_t a_breakpointIndex, int32_t a_progress,
                                       int32_t a_eventId);
  static void CloseFriendInvite(const std::string& a_sourceID, const std::string& a_targetInviteID, bool a_newPlayer,
                                bool a_isCloseFriend);
  static void CloseFriendResponse(const std::string& a_senderID, const std::string& a_targetInviteID, bool a_accepted,
                                  bool a_isCloseFriend);
  static void TownLoadFailure(int32_t a_reason, const std::string& a_serverCode);
  static void ClientResync(int32_t a_reason, const std::string& a_serverMessage);
  static void GuildSafeAcquired(int32_t a_tier, int32_t a_rank, int32_t a_templateID);
  static void ExternalMessage(const std::string& a_channelType, const std::string& a_deepLink);
  static void TokensRequested(int32_t a_tokenId);
  static void TokensDonated(int32_t a_tokenDonatedId, const std::string& a_requestingPlayer);
  static void LeaveGuild(const std::string& a_guildId, const std::string& a_playerId, int32_t a_reason);
  static void JoinGuild(const std::string& a_guildId);
  static void AppLoadTime(double a_patchTime, double a_startupTime, double a_totalTime);
  static void WorldMapExit(const std::string& a_exitPath);
  static void UIClosed(const std::string& a_uiName, int32_t a_duration);
  static void FriendVisited(const std::string& a_friendId);
  static void PVPMessageUsed(int32_t a_refreshCount, bool a_usedCustomMessage);
  static void NewspaperUIClosed(bool a_openedAutomatically, const std::string& a_playerLeftMethod);
  static void EventThresholdReached(int32_t a_eventID, int32_t a_thermometerID, int32_t a_breakpointIndexReached);
  static void EventUIClosed(int32_t a_eventId, const std::string& a_uiName, int32_t a_duration);
  static void EventLeaderboardStatus(const std::string& a_eventName, const std::string& a_leaderboardName,
                                     int32_t a_state, int32_t a_score, int32_t a_rank);
};

}  // namespace qorv
