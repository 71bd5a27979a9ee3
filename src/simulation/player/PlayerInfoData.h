// What belongs to the player as a person: balances, army, crystals, purchases, and what was seen already. All changes
// of balances go through here: the missions hear of them, and the ledger of the currencies books them.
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

  PlayerInfoData();  // with resources, crystals, an army without seats and gifting data
  explicit PlayerInfoData(QSJsonReader& a_reader);
  ~PlayerInfoData() override;
  void OnSerializing();  // the object model is about to write this record

  // --- Balances ---
  int32_t GetResourceBalance(RTYPE a_type) const;                 // with what is pending
  void SetPendingResourceChange(RTYPE a_type, int32_t a_amount);  // in place of the one before
  int32_t TP() const { return GetResourceBalance(RTYPE::TP); }
  // Not booked.
  void IncrementResource(RTYPE a_type, int32_t a_amount);
  void SilentlyIncrementResource(RTYPE a_type, int32_t a_amount) { IncrementResource(a_type, a_amount); }
  void DecrementResource(RTYPE a_type, int32_t a_amount);
  void SilentlyDecrementResource(RTYPE a_type, int32_t a_amount) { DecrementResource(a_type, a_amount); }
  // Booked for gold, TP and dust. These throw without purchase info, before anything has changed.
  void IncrementResource(RTYPE a_type, int32_t a_amount, PurchaseInfo* a_info);
  void DecrementResource(RTYPE a_type, int32_t a_amount, PurchaseInfo* a_info);
  void IncrementResource(RTYPE a_type, int32_t a_amount, const ServerShared::EventParticipant& a_participant);
  void DecrementResource(RTYPE a_type, int32_t a_amount, const ServerShared::EventParticipant& a_participant);
  // False, and nothing changes, when the balance would fall below 0.
  bool AddTP(int32_t a_amount, PurchaseInfo* a_info);
  bool AddTP(int32_t a_amount, const ServerShared::EventParticipant& a_participant);
  bool DeductTP(int32_t a_amount, PurchaseInfo* a_info);
  bool DeductTP(int32_t a_amount, const ServerShared::EventParticipant& a_participant);
  // They give the new balance. Missions of live events hear of what is spent only.
  int32_t InternalIncrementResource(RTYPE a_type, int32_t a_amount, ChallengeData* a_challenges, PvPData* a_rank);
  int32_t InternalDecrementResource(RTYPE a_type, int32_t a_amount, PlayerData& a_player);
  // Pays the full cost in the template's first resource, of which only the primary amount is there, and covers the
  // rest with the secondary amount of the other one.
  void HandlePayThrough(const PayThroughTemplate* a_template, int32_t a_primaryAmount, int32_t a_secondaryAmount,
                        int32_t a_fullCost, PurchaseInfo* a_info);
  static CurrencyInstance* GetInstanceForResourceType(RTYPE a_type);  // none for other types

  // --- For customer service ---
  void InitInventory(int32_t a_gold, int32_t a_tp, int32_t a_dust);
  void ClearInventory();  // but for TP
  void FillResource(RTYPE a_type);
  void FillInventory();

  // --- What was seen and bought; most of it is told to the server at once ---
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
  // Takes the mark away, once: the list has always named what is switched off.
  void ConvertPNFiltersToOn();

  PlayerTokenGiftingData& SafeGetTokenGiftingData();

  // --- Times and levels; setting one tells the server ---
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
  Ref<PlayerGuildSafe> GuildSafe;  // the guild client sets it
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
};

}  // namespace qorv
