// The player's balances, army, crystals, purchases and what has been viewed. All changes of balances go through this
// class, which notifies the missions and updates the ledger.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/types/Enums.h"

namespace qorv {

class ChallengeData;
class CrystalInventory;
class DateTime;
class Locksmith;
class LocksmithFullRewardData;
class OfferPurchaseData;
class PayThroughTemplate;
class PlayerData;
class PlayerGuildSafe;
class PlayerTokenGiftingData;
class PurchaseInfo;
class PurchaseStorageData;
class PvPData;
class QSJsonReader;
class CurrencyInstance;
class ResourceCollection;
class TownArmyList;
namespace ServerShared {
class EventParticipant;
}

class PlayerInfoData : public Object {
  QORV_TYPE(PlayerInfoData, Object)
 public:
  using RTYPE = Enums::RTYPE;
  using Texts = std::vector<std::string>;

  PlayerInfoData();  // creates the default members; the army has no seats
  explicit PlayerInfoData(QSJsonReader& a_reader);
  ~PlayerInfoData() override;
  void OnSerializing();  // called before the record is written; sets SavedDateTime

  // --- Balances ---
  int32_t GetResourceBalance(RTYPE a_type) const;                 // including pending changes and payments
  void SetPendingResourceChange(RTYPE a_type, int32_t a_amount);  // replaces the earlier pending change
  int32_t TP() const { return GetResourceBalance(RTYPE::TP); }
  // For prices that the server has already subtracted, until it confirms the report of the purchase. From BeginPayment
  // on, the amount cannot be spent again. FinishPayment subtracts it from the stored balance. Neither updates the
  // ledger.
  void BeginPayment(RTYPE a_type, int32_t a_amount);
  void FinishPayment(RTYPE a_type, int32_t a_amount);
  // Do not update the ledger.
  void IncrementResource(RTYPE a_type, int32_t a_amount);
  void SilentlyIncrementResource(RTYPE a_type, int32_t a_amount) { IncrementResource(a_type, a_amount); }
  void DecrementResource(RTYPE a_type, int32_t a_amount);
  void SilentlyDecrementResource(RTYPE a_type, int32_t a_amount) { DecrementResource(a_type, a_amount); }
  // Update the ledger for gold, TP and dust. For these resources they throw if there is no purchase info, before
  // anything changes.
  void IncrementResource(RTYPE a_type, int32_t a_amount, PurchaseInfo* a_info);
  void DecrementResource(RTYPE a_type, int32_t a_amount, PurchaseInfo* a_info);
  void IncrementResource(RTYPE a_type, int32_t a_amount, const ServerShared::EventParticipant& a_participant);
  void DecrementResource(RTYPE a_type, int32_t a_amount, const ServerShared::EventParticipant& a_participant);
  // Return false and change nothing if the balance would become negative.
  bool AddTP(int32_t a_amount, PurchaseInfo* a_info);
  bool AddTP(int32_t a_amount, const ServerShared::EventParticipant& a_participant);
  bool DeductTP(int32_t a_amount, PurchaseInfo* a_info);
  bool DeductTP(int32_t a_amount, const ServerShared::EventParticipant& a_participant);
  // Return the new balance. Live events are only notified of decrements.
  int32_t InternalIncrementResource(RTYPE a_type, int32_t a_amount, ChallengeData* a_challenges, PvPData* a_rank);
  int32_t InternalDecrementResource(RTYPE a_type, int32_t a_amount, PlayerData& a_player);
  // Pays a_fullCost in the template's primary resource. The player has only a_primaryAmount of it; a_secondaryAmount of
  // the secondary resource covers the rest.
  void HandlePayThrough(const PayThroughTemplate* a_template, int32_t a_primaryAmount, int32_t a_secondaryAmount,
                        int32_t a_fullCost, PurchaseInfo* a_info);
  static CurrencyInstance* GetInstanceForResourceType(RTYPE a_type);  // null for resources without a ledger

  // --- Customer service ---
  void InitInventory(int32_t a_gold, int32_t a_tp, int32_t a_dust);
  void ClearInventory();  // keeps TP
  void FillResource(RTYPE a_type);
  void FillInventory();

  // --- Viewed and purchased items; most functions also notify the server ---
  void AddViewedDMOffer(const std::string& a_sku);
  void RemoveViewedDMOffer(const std::string& a_sku);
  void SaveViewedDMOffers();
  void AddViewedAchievement(int32_t a_id);
  void RemoveViewedAchievement(int32_t a_id);
  void SaveViewedAchievements();
  void AddPurchasedDMOffer(const std::string& a_sku, const std::string& a_expireTime, bool a_save);
  bool ContainsPurchasedOffer(const std::string& a_sku, const std::string& a_expireTime) const;
  void SavePurchasedDMOffers();
  void RemoveOldPurchasedDMOffers();
  void AddSurveyMapComplete();
  void ModifyPNFilters(const Texts& a_filters);
  void SavePNFilters();
  // Clears ConvertPNData and notifies the server, once. PNFilters stays as it is: it already lists what is switched
  // off.
  void ConvertPNFiltersToOn();

  PlayerTokenGiftingData& SafeGetTokenGiftingData();

  // --- Last seen times and levels; the setters notify the server ---
  std::optional<QorvTime> GuildSafeAlertLastSeen() const { return m_guildSafeAlertLastSeenTime; }
  void SetGuildSafeAlertLastSeen(const DateTime& a_time);
  std::optional<QorvTime> NewspaperLastSeen() const { return m_newspaperLastSeenTime; }
  void SetNewspaperLastSeen(const DateTime& a_time);
  int32_t LastMoveModeLevelSeen() const { return m_lastMoveModeLevelSeen; }
  void SetLastMoveModeLevelSeen(int32_t a_level);

  int32_t SurveyMapsCompleted() const { return m_surveyMapsCompleted; }

  Ref<qorv::Locksmith> Locksmith;
  Ref<LocksmithFullRewardData> SlotsFullRewardData;
  Ref<PlayerTokenGiftingData> TokenGiftingData;
  Ref<PurchaseStorageData> PurchaseStorage;
  Ref<qorv::OfferPurchaseData> OfferPurchaseData;
  Ref<ResourceCollection> Resources;
  Ref<TownArmyList> Army;
  Ref<qorv::CrystalInventory> CrystalInventory;
  Ref<PlayerGuildSafe> GuildSafe;  // not set by the client; see QorvGuildManager::GuildSafeInfo()
  Texts ViewedMail;
  Texts ViewedDMOffers;
  std::vector<int32_t> ViewedAchievements;
  Texts PNFilters;
  bool CanRequestPN = false;
  bool RequestedPN = false;
  bool PNEnabled = false;
  bool ConvertPNData = true;
  bool ShowUnitRecommendations = true;
  bool UseSmartFilter = true;
  bool FlashGuildButton = true;
  bool HasRenamedTown = false;
  int32_t ExternalMessageDownloads = 0;
  std::string ActiveChatChannel;
  std::string LegacyGuildID;
  std::optional<QorvTime> LegacyGuildJoinTime;
  std::optional<QorvTime> LastReceivedServerPN;
  std::optional<QorvTime> LastAccessTime;
  std::optional<QorvTime> SavedDateTime;

 private:
  void SetDefaults();
  void RefreshHud() const;

  std::optional<QorvTime> m_guildSafeAlertLastSeenTime;
  std::optional<QorvTime> m_newspaperLastSeenTime;
  int32_t m_lastMoveModeLevelSeen = 1;
  int32_t m_surveyMapsCompleted = 0;
  Ref<ResourceCollection> m_pendingResourceChanges;
  Ref<ResourceCollection> m_pendingPayments;
};

}  // namespace qorv
