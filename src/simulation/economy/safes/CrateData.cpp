#include "simulation/economy/safes/CrateData.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/RewardActions.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

QORV_DESCRIBE(CrateData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("TemplateID", &Self::TemplateID).InJson();
  type.Add("AmountID", &Self::AmountID).InJson();
  type.Add("Level", &Self::Level).InJson();
  type.Method("FindTemplates", &Self::FindTemplates).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(SafeData) {
  type.Namespace("QorvSim.Common");
  type.Add("UnlockTimer", &Self::UnlockTimer).InJson().With(New<MayBeNone>());
  type.Add("Opened", &Self::Opened).InJson();
}

LogSubSystem& CrateData::SubSys = LogSubSystem::Create("CrateData", LogLevel::All);
Event<> SafeData::SafeOpened;

static constexpr int32_t c_defaultAmounts = 1;
static constexpr int32_t c_defaultSafe = 11;

static Ref<LootAmountsTemplate> FindAmounts(int32_t a_id) {
  const LootManager& loot = LootManager::Get();
  LootAmountsTemplate* amounts = loot.GetLootAmounts(a_id);
  return amounts ? amounts : loot.GetLootAmounts(c_defaultAmounts);
}

// --- CrateData ---

CrateData::CrateData() = default;
CrateData::~CrateData() = default;

CrateData::CrateData(const SafeTemplate& a_template, int32_t a_rank)
    : TemplateID(a_template.TemplateID), Template(const_cast<SafeTemplate*>(&a_template)) {
  if (a_template.m_lootAmountID >= 1) {
    // Used even if this content does not know the id, because the server may know it.
    AmountID = a_template.m_lootAmountID;
  } else {
    m_amountsTemplate = LootManager::Get().GetLootAmounts(a_rank, a_template.m_lootAmountCategory);
    if (m_amountsTemplate) AmountID = m_amountsTemplate->m_templateID;
  }
  if (!m_amountsTemplate) m_amountsTemplate = FindAmounts(AmountID);
}

CrateData::CrateData(int32_t a_safeTemplateID, int32_t a_amountID)
    : TemplateID(a_safeTemplateID), AmountID(a_amountID), Template(SafeManager::Find(a_safeTemplateID)) {
  if (!Template) Template = SafeManager::Find(c_defaultSafe);
}

CrateData::CrateData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void CrateData::FindTemplates() {
  Template = SafeManager::Find(TemplateID);
  m_amountsTemplate = FindAmounts(AmountID);
}

LootAmountsTemplate* CrateData::AmountsTemplate() const {
  if (!m_amountsTemplate) m_amountsTemplate = FindAmounts(AmountID);
  if (!m_amountsTemplate) m_amountsTemplate = New<LootAmountsTemplate>();
  return m_amountsTemplate.Get();
}

void CrateData::GetRewards(StorageLocation a_location, int32_t a_slotNum, RewardHandler a_event, bool a_csrReport) {
  const auto action = New<SafeLootRoll>();
  action->m_templateID = TemplateID;
  action->m_amountsID = AmountID;
  action->m_isSafe = LootType() == MissionLootData::LootType::SAFE;
  action->m_location = a_location;
  action->m_slotNum = a_slotNum;
  action->m_csrReport = a_csrReport;
  action->m_playerHandle = LoginPort::Get().HandleID();
  // The callback belongs to this request. If the response is lost, the next response must not call it.
  action->OnActionProcessed = [self = Ref<CrateData>(this), a_event](ServerAction& a_action, const Value& a_result) {
    const Ref<LootTableRewards> rewards{a_result.GetObject<LootTableRewards>()};
    Guarded(self.Get(), "processing the rewards of a safe",
            [&] { self->OnGetRewardResponse(rewards.Get(), static_cast<SafeLootRoll&>(a_action).m_location); });
    if (a_event) a_event(rewards.Get());
  };
  action->IsAwaited = true;
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
}

void CrateData::OnGetRewardResponse(LootTableRewards* a_rewards, StorageLocation a_location) {
  if (a_rewards) ProcessLootRewards(*a_rewards, a_location);
  OnLootRewarded.Raise(a_rewards);
}

void CrateData::ProcessLootRewards(LootTableRewards& a_lootRewards, StorageLocation a_location) {
  const bool isBought = !TransactionRef.empty();
  const auto info = New<PurchaseInfo>(isBought ? LedgerReason::Purchase : LedgerReason::Reward);
  info->transactionType = isBought ? "Purchase" : "Reward";
  info->templateId = isBought ? QorvCurrencyManager::StoreTemplateID(Sku) : static_cast<uint32_t>(TemplateID);
  info->transactionReferenceNumber = isBought ? TransactionRef : GenerateTransactionID();
  if (!isBought) info->gameDetails = "Opening Crate with ID:" + std::to_string(TemplateID);

  GameInstance* game = Current::Game();
  const auto grant = New<GameEventParticipant>(game);
  grant->AddData(New<LootTablePurchaseData>(info));
  for (const Ref<LootTableReward>& reward : a_lootRewards.Rewards) reward->Grant(*grant);

  const bool isReported = LootType() != MissionLootData::LootType::SAFE || (Template && Template->IsPvPSafe());
  if (a_lootRewards.Count() > 0 && isReported) TellOpened(Template.Get(), LootType(), a_location, ToldTo::Both);
  AnalyticsPort::Get().CheckForDMOffers();
}

void CrateData::TellOpened(const SafeTemplate* a_safe, MissionLootData::LootType a_type, StorageLocation a_location,
                           ToldTo a_whom) {
  TellMissions({New<MissionLootData>(a_type, 1, a_location), TownOfPlayer(),
                a_safe ? New<MissionRarityData>(a_safe->Rarity) : nullptr,
                a_safe ? New<MissionSafeTypeData>(a_safe->OpenSafePrefabType) : nullptr},
               a_whom);
}

// --- SafeData ---

SafeData::SafeData() = default;
SafeData::~SafeData() = default;
SafeData::SafeData(const SafeTemplate& a_template, int32_t a_rank) : CrateData(a_template, a_rank) {}

SafeData::SafeData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void SafeData::FindTemplates() {
  CrateData::FindTemplates();
  if (!Template) Template = SafeManager::Find(c_defaultSafe);
}

bool SafeData::IsUnlocked() const {
  return UnlockTimer && UnlockTimer->IsComplete();
}
bool SafeData::IsUnlocked(float a_threshold) const {
  return IsUnlocked(TimeUtility::Server() + TimeSpan::FromSeconds(static_cast<double>(a_threshold)));
}
bool SafeData::IsUnlocked(const DateTime& a_when) const {
  return UnlockTimer && UnlockTimer->EndTime() <= a_when;
}

void SafeData::BeginUnlock(const DateTime& a_startTime) {
  if (UnlockTimer) return;
  const TimeSpan length = TimeSpan::FromSeconds(AmountsTemplate()->m_unlockTime);
  UnlockTimer = New<SyncedTimer>(a_startTime, length);
  if (length >= TimeSpan::FromHours(3)) AnalyticsPort::Get().RegisterForPushNotifications();
}

// Decreases with the remaining time, but is at least 1 until the time is over.
int32_t SafeData::GetRemainingCost(const DateTime& a_currentTime) const {
  const int32_t full = AmountsTemplate()->m_unlockCost;
  if (!UnlockTimer) return full;
  if (IsUnlocked(a_currentTime)) return 0;
  const float left = 1.0f - UnlockTimer->GetRemainingPercentage(a_currentTime);
  if (left >= 1) return full;  // also if the clock is before the start time
  return std::min(full, static_cast<int32_t>(static_cast<float>(full) * std::max(left, 0.0f) + 1.0f));
}

bool SafeData::UnlockEarly(int32_t& a_paidAmount) {
  a_paidAmount = 0;
  if (!UnlockTimer || IsUnlocked()) return false;
  m_unlockEarlyTime = UnlockTimer->GetRemainingTime();
  const int32_t cost = GetRemainingCost(TimeUtility::Server());
  PlayerInfoData& player = *PlayerData::Current()->Info;
  if (player.GetResourceBalance(Enums::RTYPE::TP) < cost) return false;
  const auto info = PurchaseInfo::Booked(LedgerReason::Purchase);
  info->itemType = QorvCurrencyManager::SafeUnlockType();
  info->quantity = 1;
  info->templateId = static_cast<uint32_t>(TemplateID);
  info->transactionReferenceNumber = GenerateTransactionID();
  info->gameDetails = "PurchaseUnlockSafeEarly:" + std::to_string(TemplateID);
  player.DecrementResource(Enums::RTYPE::TP, cost, info.Get());
  a_paidAmount = cost;
  ForceUnlockComplete();
  return true;
}

void SafeData::ForceUnlockComplete() {
  if (UnlockTimer) UnlockTimer->ForceComplete();
}

int32_t SafeData::GetIcon() const {
  return Template ? Template->GetIcon() : 0;
}
TimeSpan SafeData::GetTimeSinceFinished() const {
  return UnlockTimer ? UnlockTimer->GetTimeSinceFinished() : TimeSpan();
}
std::string SafeData::GetTimeRemaining() const {
  return UnlockTimer ? ScreensPort::Get().TimeText(UnlockTimer->GetRemainingTime()) : std::string();
}
int32_t SafeData::GetTimeRemainingInSeconds() const {
  if (!UnlockTimer) return AmountsTemplate()->m_unlockTime;
  return IsUnlocked() ? 0 : static_cast<int32_t>(UnlockTimer->GetRemainingTime().TotalSeconds());
}

}  // namespace qorv
