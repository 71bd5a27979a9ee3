/*
 * Keeps a player's balances, viewed lists and last seen times, and passes changes on to the
 * missions, the ledger, the screens and the server. A balance change runs down through the
 * overloads: an event participant yields a purchase info, the purchase info is booked in the
 * ledger, and the plain overload then changes Resources, notifies the missions and refreshes the
 * HUD. Two collections of pending amounts lie on top of Resources, so the balance to spend can
 * differ from the stored one. Lists and times are changed locally and then sent as server actions,
 * in some cases by a separate save call.
 */
#include "simulation/player/PlayerInfoData.h"

#include <algorithm>
#include <limits>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/CSRActions.h"
#include "net/server_actions/PlayerActions.h"
#include "net/server_actions/RewardActions.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/world/PvPData.h"

namespace qorv {

// The texts are the names in the record and often differ from the members, so renaming a member is
// harmless but changing a text loses the link to records already written. The two pending
// collections and GuildSafe are not listed and therefore do not survive saving and loading.
QORV_DESCRIBE(PlayerInfoData) {
  type.Namespace("QorvSim.Common");
  type.With(MadeBy<Self>());
  type.Add("m_locksmith", &Self::Locksmith);
  type.Add("m_locksmithFullRewardData", &Self::SlotsFullRewardData);
  type.Add("TokenGiftingData", &Self::TokenGiftingData);
  type.Add("m_purchaseStorage", &Self::PurchaseStorage);
  type.Add("m_offerPurchaseData", &Self::OfferPurchaseData);
  type.Add("ResourceAmount", &Self::Resources);
  type.Add("Army", &Self::Army);
  type.Add("CrystalInventory", &Self::CrystalInventory);
  type.Add("ViewedMail", &Self::ViewedMail);
  type.Add("m_viewedDMOffers", &Self::ViewedDMOffers);
  type.Add("m_viewedAchievements", &Self::ViewedAchievements);
  type.Add("m_pnFilters", &Self::PNFilters);
  type.Add("m_canRequestPN", &Self::CanRequestPN);
  type.Add("m_requestedPN", &Self::RequestedPN);
  type.Add("m_PNEnabled", &Self::PNEnabled);
  type.Add("m_convertPNData", &Self::ConvertPNData);
  type.Add("m_showUnitRecommendations", &Self::ShowUnitRecommendations);
  type.Add("m_useSmartFilter", &Self::UseSmartFilter);
  type.Add("m_flashGuildButton", &Self::FlashGuildButton);
  type.Add("HasRenamedTown", &Self::HasRenamedTown);
  type.Add("m_externalMessageDownloads", &Self::ExternalMessageDownloads);
  type.Add("ActiveChatChannel", &Self::ActiveChatChannel);
  type.Add("CurrentGuildID", &Self::LegacyGuildID);
  type.Add("m_guildJoinTime", &Self::LegacyGuildJoinTime);
  type.Add("m_lastReceivedServerPNTime", &Self::LastReceivedServerPN);
  type.Add("m_lastAccessTime", &Self::LastAccessTime);
  type.Add("SavedDateTime", &Self::SavedDateTime);
  QORV_FIELDS(m_guildSafeAlertLastSeenTime, m_lastMoveModeLevelSeen, m_surveyMapsCompleted);
  // Unlike the other times, this one must not be null in the record.
  type.Add("m_newspaperLastSeenTime", &Self::m_newspaperLastSeenTime)
      .With(ReadBy<Self>([](Self& a_info, QSJsonReader& a_reader) {
        // The number is dropped. The call is here for its check, and the next line reads the same
        // value again as a time.
        static_cast<void>(a_reader.ValueAsDouble());
        a_info.m_newspaperLastSeenTime = a_reader.ValueAsQorvTime();
      }));
  type.Method("OnSerializing", &Self::OnSerializing).With(New<JsonBeforeWrite>());
}

// Resources, CrystalInventory, Army and TokenGiftingData are created here and not in SetDefaults.
// A player read from a record that lacks them keeps them null, which is why GetResourceBalance,
// ChangeBalance and SafeGetTokenGiftingData check for null.
PlayerInfoData::PlayerInfoData() {
  SetDefaults();
  Resources = New<ResourceCollection>();
  CrystalInventory = New<qorv::CrystalInventory>();
  Army = New<TownArmyList>(0);
  TokenGiftingData = New<PlayerTokenGiftingData>();
}
PlayerInfoData::~PlayerInfoData() = default;

PlayerInfoData::PlayerInfoData(QSJsonReader& a_reader) {
  // The defaults must come first: the record then replaces what it contains, and members it does
  // not mention keep a usable value. In the other order the defaults would overwrite what was just
  // read.
  SetDefaults();
  a_reader.ReadRecord(*this);
}

// Shared by both constructors. It also creates the pending collections, which no record supplies
// and which the balance methods use without a null check.
void PlayerInfoData::SetDefaults() {
  constexpr int32_t c_safeSlots = 4;
  const QorvTime earliest{DateTime()};
  Locksmith = New<qorv::Locksmith>(c_safeSlots);
  SlotsFullRewardData = New<LocksmithFullRewardData>();
  PurchaseStorage = New<PurchaseStorageData>();
  OfferPurchaseData = New<qorv::OfferPurchaseData>();
  m_pendingResourceChanges = New<ResourceCollection>();
  m_pendingPayments = New<ResourceCollection>();
  // LegacyGuildJoinTime and SavedDateTime are left out on purpose of this chain and stay empty
  // until a record or OnSerializing sets them.
  m_guildSafeAlertLastSeenTime = LastReceivedServerPN = LastAccessTime = m_newspaperLastSeenTime = earliest;
}

void PlayerInfoData::OnSerializing() {
  // Takes the server's time, so a wrong clock on the device does not get into the record.
  SavedDateTime = QorvTime(TimeUtility::Server());
}

// --- Balances ---

int32_t PlayerInfoData::GetResourceBalance(RTYPE a_type) const {
  // With 500 stored, a pending change of 50 and payments of 120 under way, the result is 500 + 50
  // - 120 = 430. Unlike the stored balance, this sum is not clamped at 0.
  const int32_t stored = Resources ? Resources->Get(a_type) : 0;
  return stored + m_pendingResourceChanges->Get(a_type) - m_pendingPayments->Get(a_type);
}

void PlayerInfoData::RefreshHud() const {
  ScreensPort::Get().ShowBalances();
}

// Changes what GetResourceBalance returns but leaves Resources alone. An amount of 0 takes the
// pending change away again.
void PlayerInfoData::SetPendingResourceChange(RTYPE a_type, int32_t a_amount) {
  m_pendingResourceChanges->Set(a_type, a_amount);
  RefreshHud();
}

void PlayerInfoData::BeginPayment(RTYPE a_type, int32_t a_amount) {
  // Payments add up, whereas a pending change is replaced. Two purchases of 100 and 50 under way
  // together hold back 150, and each is released by its own FinishPayment with the same amount.
  m_pendingPayments->Set(a_type, m_pendingPayments->Get(a_type) + a_amount);
  RefreshHud();
}
void PlayerInfoData::FinishPayment(RTYPE a_type, int32_t a_amount) {
  // The held amount is released before the stored balance falls, because the decrement refreshes
  // the HUD. With 500 stored and 120 held, the player sees 380 before and after. In the other
  // order the HUD would be refreshed while the 120 counted twice, at 260.
  m_pendingPayments->Set(a_type, m_pendingPayments->Get(a_type) - a_amount);
  // Silent refers to the ledger: the missions and the HUD still learn of the decrement.
  SilentlyDecrementResource(a_type, a_amount);
}

// Creates the balances if the record has none.
static void ChangeBalance(Ref<ResourceCollection>& a_balances, Enums::RTYPE a_type, int64_t a_change) {
  if (!a_balances) a_balances = New<ResourceCollection>();
  // Added in 64 bits so that the sum cannot overflow before it is clamped. A balance of 30 changed
  // by -50 ends at 0, and one of 2147483600 changed by 100 ends at 2147483647. Callers report the
  // requested change to the missions, not the clamped one.
  const int64_t changed = a_balances->Get(a_type) + a_change;
  a_balances->Set(a_type, static_cast<int32_t>(std::clamp<int64_t>(changed, 0, std::numeric_limits<int32_t>::max())));
}

// The sign of a_change tells gains from costs. Without PvP data the second entry of the list is
// null.
static void NotifyResourceChange(Enums::RTYPE a_type, int32_t a_change, PvPData* a_rank, ToldTo a_whom) {
  const auto rank = a_rank ? New<MissionPvPRankData>() : nullptr;
  if (rank) rank->RankData = a_rank;
  TellMissions({New<MissionPlayerResourceChangedData>(a_type, a_change), rank}, a_whom);
}

int32_t PlayerInfoData::InternalIncrementResource(RTYPE a_type, int32_t a_amount, ChallengeData* a_challenges,
                                                  PvPData* a_rank) {
  ChangeBalance(Resources, a_type, a_amount);
  // a_challenges merely decides whether anyone is notified; its contents are not used here. The
  // balance is changed beforehand, so whoever reacts to the message already finds the new amount.
  if (a_challenges) NotifyResourceChange(a_type, a_amount, a_rank, ToldTo::Missions);
  return Resources->Get(a_type);
}

int32_t PlayerInfoData::InternalDecrementResource(RTYPE a_type, int32_t a_amount, PlayerData& a_player) {
  ChangeBalance(Resources, a_type, -int64_t{a_amount});
  // The change is reported as a negative number, so spending 40 arrives as -40.
  NotifyResourceChange(a_type, -a_amount, a_player.PvP.Get(), ToldTo::Both);
  return Resources->Get(a_type);
}

void PlayerInfoData::IncrementResource(RTYPE a_type, int32_t a_amount) {
  // Without a current player both pointers are null, and the balance changes with no message to
  // the missions.
  const PlayerData* player = PlayerData::Current();
  InternalIncrementResource(a_type, a_amount, player ? player->Challenges.Get() : nullptr,
                            player ? player->PvP.Get() : nullptr);
  RefreshHud();
}

void PlayerInfoData::DecrementResource(RTYPE a_type, int32_t a_amount) {
  if (PlayerData* player = PlayerData::Current()) {
    InternalDecrementResource(a_type, a_amount, *player);
  } else {
    // With no current player there is nobody to notify, but the balance must still fall.
    ChangeBalance(Resources, a_type, -int64_t{a_amount});
  }
  RefreshHud();
}

// Null has two causes: the resource has no ledger, or there is no currency manager at the moment.
// Callers cannot tell them apart and must handle null in both cases.
CurrencyInstance* PlayerInfoData::GetInstanceForResourceType(RTYPE a_type) {
  const QorvCurrencyManager* currencies = QorvCurrencyManager::Instance();
  return currencies ? currencies->GetCurrencyForResource(a_type) : nullptr;
}

// Currency::Add and Subtract ignore the sign of the amount.
static void ChangeExchangeBalance(Enums::RTYPE a_type, int32_t a_change, PurchaseInfo* a_info) {
  // Resources without a ledger end here quietly, and so the callers need not ask which kind they
  // have.
  const CurrencyInstance* currency = PlayerInfoData::GetInstanceForResourceType(a_type);
  if (!currency || !currency->ExchangeCurrency()) return;
  // The sign only picks the direction. A change of -200 goes to Subtract as it is and is booked as
  // 200 less. A change of 0 goes to Add.
  if (a_change < 0) {
    currency->ExchangeCurrency()->Subtract(a_change, a_info);
  } else {
    currency->ExchangeCurrency()->Add(a_change, a_info);
  }
}

void PlayerInfoData::IncrementResource(RTYPE a_type, int32_t a_amount, PurchaseInfo* a_info) {
  // The ledger must come first: it throws when the purchase info is missing, and the stored
  // balance is then still untouched.
  ChangeExchangeBalance(a_type, a_amount, a_info);
  IncrementResource(a_type, a_amount);
}

void PlayerInfoData::DecrementResource(RTYPE a_type, int32_t a_amount, PurchaseInfo* a_info) {
  // Same order as in IncrementResource, for the same reason. The minus sign makes the ledger
  // subtract.
  ChangeExchangeBalance(a_type, -a_amount, a_info);
  DecrementResource(a_type, a_amount);
}

// Gives null if the participant carries no LootTablePurchaseData. The overloads pass that on, so
// such a participant works for resources without a ledger but makes the ledger throw for the
// others.
static PurchaseInfo* InfoOf(const ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<LootTablePurchaseData>();
  return data ? data->PurchaseInfo() : nullptr;
}

void PlayerInfoData::IncrementResource(RTYPE a_type, int32_t a_amount,
                                       const ServerShared::EventParticipant& a_participant) {
  IncrementResource(a_type, a_amount, InfoOf(a_participant));
}
void PlayerInfoData::DecrementResource(RTYPE a_type, int32_t a_amount,
                                       const ServerShared::EventParticipant& a_participant) {
  DecrementResource(a_type, a_amount, InfoOf(a_participant));
}

bool PlayerInfoData::AddTP(int32_t a_amount, PurchaseInfo* a_info) {
  // A negative amount is allowed and takes TP away, so the lower limit is checked here too: 20 TP
  // and an amount of -30 give -10 and are refused. The sum is formed in 64 bits to keep it from
  // overflowing.
  if (int64_t{TP()} + a_amount < 0) return false;
  IncrementResource(RTYPE::TP, a_amount, a_info);
  return true;
}
bool PlayerInfoData::AddTP(int32_t a_amount, const ServerShared::EventParticipant& a_participant) {
  return AddTP(a_amount, InfoOf(a_participant));
}
bool PlayerInfoData::DeductTP(int32_t a_amount, PurchaseInfo* a_info) {
  // TP() counts payments under way. With 100 stored and 80 held back, a deduction of 30 is refused
  // although the stored balance would cover it.
  if (int64_t{TP()} - a_amount < 0) return false;
  DecrementResource(RTYPE::TP, a_amount, a_info);
  return true;
}
bool PlayerInfoData::DeductTP(int32_t a_amount, const ServerShared::EventParticipant& a_participant) {
  return DeductTP(a_amount, InfoOf(a_participant));
}

// Example with a full cost of 100, 60 of the primary resource and 8 of the secondary. The ledger
// books +40 primary, -8 secondary and finally -100 primary, in sum -60 and -8. The stored balances
// fall by the same 60 and 8, without the detour through the exchange.
void PlayerInfoData::HandlePayThrough(const PayThroughTemplate* a_template, int32_t a_primaryAmount,
                                      int32_t a_secondaryAmount, int32_t a_fullCost, PurchaseInfo* a_info) {
  if (!a_template) return;
  const RTYPE primary = a_template->m_primaryResourceType;
  const RTYPE secondary = a_template->m_secondaryResourceType;
  // Other primary resources return before anything is paid. The choice of item type below relies
  // on this, since it treats whatever is neither gold nor TP as dust.
  if (primary != RTYPE::GOLD && primary != RTYPE::TP && primary != RTYPE::DUST) return;

  // There is no ledger without a QorvCurrencyManager.
  const CurrencyInstance* currency = GetInstanceForResourceType(primary);
  // If the primary amount covers the full cost, nothing is exchanged and the purchase at the end
  // is the sole ledger entry.
  if (currency && a_primaryAmount != a_fullCost) {
    const int32_t gain = a_fullCost - a_primaryAmount;
    // One info serves both sides of the exchange. They share the transaction number, and
    // gameDetails is rewritten between the two calls to tell them apart.
    const auto info = PurchaseInfo::Booked(LedgerReason::Purchase);
    info->itemType = primary == RTYPE::GOLD ? QorvCurrencyManager::GoldItemType()
                     : primary == RTYPE::TP ? QorvCurrencyManager::TPItemType()
                                            : QorvCurrencyManager::DustItemType();
    info->quantity = gain;
    info->templateId = currency->TemplateID();
    info->transactionReferenceNumber = GenerateTransactionID();
    info->gameDetails = "PayThrough: " + Value(primary).ToText() + " Gain";
    ChangeExchangeBalance(primary, gain, info.Get());
    info->gameDetails = "PayThrough: " + Value(secondary).ToText() + " Deduction";
    ChangeExchangeBalance(secondary, -a_secondaryAmount, info.Get());
  }
  // These are the overloads without a purchase info, because the ledger entries are made
  // separately. Passing an info here would book the amounts twice.
  if (a_secondaryAmount != 0) DecrementResource(secondary, a_secondaryAmount);
  if (a_primaryAmount != 0) DecrementResource(primary, a_primaryAmount);
  ChangeExchangeBalance(primary, -a_fullCost, a_info);
}

// --- Customer service ---

void PlayerInfoData::InitInventory(int32_t a_gold, int32_t a_tp, int32_t a_dust) {
  // Sets food to 0 as well, which has no parameter here. The amounts are then written straight
  // into Resources, past the missions, the ledger and the HUD.
  ClearInventory();
  Resources->Set(RTYPE::GOLD, a_gold);
  Resources->Set(RTYPE::TP, a_tp);
  Resources->Set(RTYPE::DUST, a_dust);
}

// Resources must exist. The balances are set directly, so neither missions nor ledger hear of it.
void PlayerInfoData::ClearInventory() {
  for (const RTYPE type : {RTYPE::GOLD, RTYPE::FOOD, RTYPE::DUST}) Resources->Set(type, 0);
}

void PlayerInfoData::FillResource(RTYPE a_type) {
  constexpr int32_t c_full = 999999;
  // The difference can be negative: a balance of 1200000 is changed by -200001 and also ends at
  // 999999. The missions are notified of the difference, the ledger is not.
  IncrementResource(a_type, c_full - Resources->Get(a_type));
}

void PlayerInfoData::FillInventory() {
  // TP is not filled. The server is informed once, after the loop, with the complete set of
  // balances.
  for (const RTYPE type : {RTYPE::GOLD, RTYPE::FOOD, RTYPE::DUST}) FillResource(type);
  const auto action = New<CSRSyncResourcesAction>();
  action->m_quantities = New<ResourceCollection>(*Resources);  // a copy of the current balances
  ServerActionManager::SendAction(action);
}

// --- Viewed and purchased items ---

void PlayerInfoData::AddViewedDMOffer(const std::string& a_sku) {
  // Keeps each SKU in the list once, which lets RemoveViewedDMOffer stop at the first match.
  // Neither method sends anything; the caller follows up with SaveViewedDMOffers.
  if (std::ranges::count(ViewedDMOffers, a_sku) == 0) ViewedDMOffers.push_back(a_sku);
}
void PlayerInfoData::RemoveViewedDMOffer(const std::string& a_sku) {
  const auto found = std::ranges::find(ViewedDMOffers, a_sku);
  if (found != ViewedDMOffers.end()) ViewedDMOffers.erase(found);
}
void PlayerInfoData::SaveViewedDMOffers() {
  const auto action = New<UpdateViewedDMOffers>();
  // The server gets the whole list, so several additions and removals need just one save.
  action->ViewedDMOffers = ViewedDMOffers;
  ServerActionManager::SendAction(action);
}

void PlayerInfoData::AddViewedAchievement(int32_t a_id) {
  // The id -1 is never recorded. An id already in the list causes no second message to the server.
  if (a_id == -1 || std::ranges::count(ViewedAchievements, a_id) > 0) return;
  ViewedAchievements.push_back(a_id);
  SaveViewedAchievements();
}
void PlayerInfoData::RemoveViewedAchievement(int32_t a_id) {
  // Removes every occurrence of the id, and sends the list only if that changed something.
  if (std::erase(ViewedAchievements, a_id) > 0) SaveViewedAchievements();
}
void PlayerInfoData::SaveViewedAchievements() {
  const auto action = New<UpdateViewedAchievements>();
  action->ViewedAchievements = ViewedAchievements;
  ServerActionManager::SendAction(action);
}

// SKU and expiry must both match as text. The same SKU offered again with another expiry therefore
// counts as not yet purchased.
bool PlayerInfoData::ContainsPurchasedOffer(const std::string& a_sku, const std::string& a_expireTime) const {
  return OfferPurchaseData && std::ranges::any_of(OfferPurchaseData->m_purchaseRecord, [&](const auto& a_purchase) {
           return a_purchase->m_sku == a_sku && a_purchase->m_expireTime == a_expireTime;
         });
}
void PlayerInfoData::AddPurchasedDMOffer(const std::string& a_sku, const std::string& a_expireTime, bool a_save) {
  // Returning on a known purchase also skips the save, even if a_save is true.
  if (!OfferPurchaseData || ContainsPurchasedOffer(a_sku, a_expireTime)) return;
  OfferPurchaseData->RegisterPurchase(a_sku, a_expireTime);
  // With a_save false the purchase is known locally only, until a later call of
  // SavePurchasedDMOffers.
  if (a_save) SavePurchasedDMOffers();
}
void PlayerInfoData::SavePurchasedDMOffers() {
  const auto action = New<UpdatePurchasedDMOffers>();
  action->OfferPurchaseData = OfferPurchaseData;
  ServerActionManager::SendAction(action);
}
void PlayerInfoData::RemoveOldPurchasedDMOffers() {
  // An offer with exactly 0 time remaining already counts as expired. OfferPurchaseData must exist
  // here, unlike in the two methods that check for it.
  const auto removed = std::erase_if(OfferPurchaseData->m_purchaseRecord,
                                     [](const auto& a_purchase) { return a_purchase->TimeRemaining() <= 0; });
  if (removed > 0) SavePurchasedDMOffers();
}

void PlayerInfoData::AddSurveyMapComplete() {
  ++m_surveyMapsCompleted;
  // The action is sent without a count, once for each completed map.
  ServerActionManager::SendAction(New<UpdateSurveyMapCount>());
}

void PlayerInfoData::ModifyPNFilters(const Texts& a_filters) {
  // The new list replaces the old one completely, so filters that are to stay must be in
  // a_filters.
  PNFilters = Texts(a_filters);
  SavePNFilters();
}
void PlayerInfoData::SavePNFilters() {
  const auto action = New<UpdatePNFilters>();
  action->PNFilters = PNFilters;
  ServerActionManager::SendAction(action);
}

void PlayerInfoData::ConvertPNFiltersToOn() {
  // The exchange reads the flag and clears it in one step, so a second call ends here. The flag
  // starts as true, and a record without it is therefore still converted once.
  if (!std::exchange(ConvertPNData, false)) return;
  const auto action = New<ConvertedPNFilters>();
  action->ConvertedData = false;
  ServerActionManager::SendAction(action);
}

// Callers get data they can use without null checks. Whatever is missing is created or set to a
// default time, while existing times and counts stay as they are.
PlayerTokenGiftingData& PlayerInfoData::SafeGetTokenGiftingData() {
  if (!TokenGiftingData) TokenGiftingData = New<PlayerTokenGiftingData>();
  PlayerTokenGiftingData& data = *TokenGiftingData;
  if (!data.m_nextTokenGiftingResetTime) data.m_nextTokenGiftingResetTime = QorvTime();
  if (!data.m_nextTotalTokensGiftedResetTime) data.m_nextTotalTokensGiftedResetTime = QorvTime();
  return data;
}

// --- Last seen times and levels ---

template <class Action>
static QorvTime SendLastSeenTime(const DateTime& a_time) {
  const auto action = New<Action>();
  action->m_lastSeenTime = QorvTime(a_time);
  ServerActionManager::SendAction(action);
  // Returning the action's own value makes the member hold exactly the time that was sent.
  return action->m_lastSeenTime;
}

void PlayerInfoData::SetGuildSafeAlertLastSeen(const DateTime& a_time) {
  m_guildSafeAlertLastSeenTime = SendLastSeenTime<GuildSafeAlertSeenAction>(a_time);
}
void PlayerInfoData::SetNewspaperLastSeen(const DateTime& a_time) {
  m_newspaperLastSeenTime = SendLastSeenTime<NewspaperLastSeenAction>(a_time);
  // Goes beyond the last seen time: the current PvP data, if there is any, stores its previous
  // values at this moment too.
  if (PvPData* standing = PvPData::Current()) standing->StorePreviousValues();
}
void PlayerInfoData::SetLastMoveModeLevelSeen(int32_t a_level) {
  // The level is taken as given, even if it is lower than the one stored before.
  m_lastMoveModeLevelSeen = a_level;
  const auto action = New<MarkMoveModeLevelSeenAction>();
  action->m_level = a_level;
  ServerActionManager::SendAction(action);
}

}  // namespace qorv
