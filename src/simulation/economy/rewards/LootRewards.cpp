#include "simulation/economy/rewards/LootRewards.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootTableTemplate.h"
#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventManager.h"

namespace qorv {

using LOOTSORTORDER = Enums::LOOTSORTORDER;
using RARITY = Enums::RARITY;

QORV_DESCRIBE(UnitTokenReward) {
  type.Namespace("QorvSim.Common");
  type.Add("m_rarity", &Self::m_rarity).InJson();
  type.Add("m_extraGooAmount", &Self::m_extraGooAmount).InJson();
  type.Add("m_convertedTokenAmount", &Self::m_convertedTokenAmount).InJson();
}
QORV_DESCRIBE(CitizenTokenReward) {
  type.Namespace("QorvSim.Common");
  type.Add("m_citizenTemplateId", &Self::m_citizenTemplateId).InJson();
}
QORV_DESCRIBE(DefenseTowerTokenReward) {
  type.Namespace("QorvSim.Common");
  type.Add("TowerDataTemplateId", &Self::TowerDataTemplateId).InJson();
}
QORV_DESCRIBE_PLAIN(CitizenTokenRandomReward)
QORV_DESCRIBE_PLAIN(DefenseTowerTokenRandomReward)
QORV_DESCRIBE(ResourceReward) {
  type.Namespace("QorvSim.Common");
  type.Add("m_resourceType", &Self::m_resourceType).InJson();
}
QORV_DESCRIBE_PLAIN(XPReward)
QORV_DESCRIBE(CrateReward) {
  type.Namespace("QorvSim.Common");
  type.Add("m_templateID", &Self::m_templateID).InJson();
  type.Add("m_crate", &Self::m_crate).InJson();
  type.Add("RolledRewards", &Self::RolledRewards).InJson();
}
QORV_DESCRIBE(SafeReward) {
  type.Namespace("QorvSim.Common");
  type.Add("m_templateID", &Self::m_templateID).InJson();
}
QORV_DESCRIBE(CrystalAttributeDataReward) {
  type.Namespace("QorvSim.Common");
  type.Add("m_attributeData", &Self::m_attributeData).InJson();
}
QORV_DESCRIBE(BoosterReward) {
  type.Namespace("QorvSim.Common");
  type.Add("m_boosterID", &Self::m_boosterID).InJson();
}
QORV_DESCRIBE(MarketEventCurrencyReward) {
  type.Namespace("QorvSim.Common");
  type.Add("m_eventMarketTID", &Self::m_eventMarketTID).InJson();
}
QORV_DESCRIBE_PLAIN(CreatureReward)
QORV_DESCRIBE(CrateLootAmountLevelEventData) {}
QORV_DESCRIBE_ENUM(ExternalMessageRewardTemplate::RewardType) {
  QORV_MEMBERS(ExternalMessageRewardTemplate::RewardType, None, Gold, TP, Crate);
}
QORV_DESCRIBE(ExternalMessageRewardTemplate) {
  QORV_FIELDS(m_templateId, m_senderReward, m_goal, m_rewardType, m_rewardAmount, m_rewardTemplateId);
}

// Throws if a_part is not a GameEventParticipant.
static GameInstance& GameOf(ServerShared::EventParticipant& a_part) {
  return *dynamic_cast<GameEventParticipant&>(a_part).Game;
}
static PlayerData& PlayerOf(ServerShared::EventParticipant& a_part) {
  return *GameOf(a_part).Player->Data;
}

static LOOTSORTORDER After(LOOTSORTORDER a_first, int32_t a_steps) {
  return static_cast<LOOTSORTORDER>(static_cast<int32_t>(a_first) + a_steps);
}

// --- Tokens ---

void UnitTokenReward::GrantReward(ServerShared::EventParticipant& a_part) {
  IsNew = GrantTokens(a_part);
  if (m_extraGooAmount < 1) return;

  // The gold is booked with a separate PurchaseInfo.
  const auto* grant = a_part.GetDataByType<LootTablePurchaseData>();
  const auto info = PurchaseInfo::Booked(LedgerReason::Convert);
  info->templateId = static_cast<uint32_t>(UnitID());
  info->quantity = m_convertedTokenAmount;
  if (grant && grant->PurchaseInfo()) {
    info->transactionReferenceNumber = grant->PurchaseInfo()->transactionReferenceNumber;
  }
  info->gameDetails =
      fmt::format("Converting {} {} tokens of ID {} to gold", m_convertedTokenAmount, UnitName(), UnitID());
  PlayerOf(a_part).Info->IncrementResource(Enums::RTYPE::GOLD, m_extraGooAmount, info.Get());
}

LOOTSORTORDER UnitTokenReward::GetSortOrder() const {
  const LOOTSORTORDER first = m_hasBeenUpdated ? LOOTSORTORDER::COMMON : LOOTSORTORDER::COMMON_OVERRIDE;
  if (m_rarity < RARITY::STARTER || m_rarity > RARITY::LEGENDARY) return LOOTSORTORDER::NONE;
  return After(first, std::max(0, static_cast<int32_t>(m_rarity) - 1));
}

static std::string TokenText(int32_t a_amount, LocalizationText* a_name, RARITY a_rarity) {
  return fmt::format("{} {} Tokens ({})", a_amount, a_name ? a_name->Text() : "", Value(a_rarity).ToText());
}

Ref<UnitTemplate> UnitTokenReward::FindUnit(int32_t a_id) {
  return UnitManager::Get().FindUnit(a_id);
}
Ref<TowerDataTemplate> UnitTokenReward::FindTower(int32_t a_id) {
  return BuildingManager::Get().FindTowerData(a_id);
}

CitizenTokenReward::CitizenTokenReward(int32_t a_citizenTemplateID, int32_t a_amount)
    : UnitTokenReward(a_amount), m_citizenTemplateId(a_citizenTemplateID) {
  if (const auto unit = FindUnit(a_citizenTemplateID)) m_rarity = unit->Rarity;
}
bool CitizenTokenReward::CanCombineWith(const LootTableReward& a_reward) const {
  const auto* other = dynamic_cast<const CitizenTokenReward*>(&a_reward);
  return other && other->m_citizenTemplateId == m_citizenTemplateId;
}
bool CitizenTokenReward::GrantTokens(ServerShared::EventParticipant& a_part) {
  return FindUnit(m_citizenTemplateId) &&
         GameOf(a_part).PlayerTown->ModifyCitizenRewardTokens(m_citizenTemplateId, Amount, a_part, false);
}
std::string CitizenTokenReward::ToString() const {
  const auto unit = FindUnit(m_citizenTemplateId);
  return unit ? TokenText(Amount, unit->DisplayName(), unit->Rarity) : "";
}

DefenseTowerTokenReward::DefenseTowerTokenReward(int32_t a_towerDataTemplateID, int32_t a_amount)
    : UnitTokenReward(a_amount), TowerDataTemplateId(a_towerDataTemplateID) {
  if (const auto tower = FindTower(a_towerDataTemplateID)) m_rarity = tower->m_rarity;
}
bool DefenseTowerTokenReward::CanCombineWith(const LootTableReward& a_reward) const {
  const auto* other = dynamic_cast<const DefenseTowerTokenReward*>(&a_reward);
  return other && other->TowerDataTemplateId == TowerDataTemplateId;
}
bool DefenseTowerTokenReward::GrantTokens(ServerShared::EventParticipant& a_part) {
  return FindTower(TowerDataTemplateId) &&
         GameOf(a_part).PlayerTown->ModifyDefenseTowerRewardTokens(TowerDataTemplateId, Amount, a_part);
}
std::string DefenseTowerTokenReward::ToString() const {
  const auto tower = FindTower(TowerDataTemplateId);
  return tower ? TokenText(Amount, tower->DisplayName.Get(), tower->m_rarity) : "";
}

bool CitizenTokenRandomReward::CanCombineWith(const LootTableReward& a_reward) const {
  const auto* other = dynamic_cast<const CitizenTokenRandomReward*>(&a_reward);
  return other && other->m_rarity == m_rarity;
}
void CitizenTokenRandomReward::GrantReward(ServerShared::EventParticipant& a_part) {
  TownInstance& town = *GameOf(a_part).PlayerTown;
  const int32_t citizen = town.GetRandomCitizenByRarity(m_rarity);
  if (citizen == 0) return;
  if (!town.PlayerHasCitizen(citizen)) Amount = 1;
  town.ModifyCitizenRewardTokens(citizen, Amount, a_part, false);
}

bool DefenseTowerTokenRandomReward::CanCombineWith(const LootTableReward& a_reward) const {
  return dynamic_cast<const DefenseTowerTokenRandomReward*>(&a_reward) != nullptr;
}
void DefenseTowerTokenRandomReward::GrantReward(ServerShared::EventParticipant& a_part) {
  TownInstance& town = *GameOf(a_part).PlayerTown;
  const int32_t tower = town.GetRandomDefenseTower();
  if (town.IsTowerOwned(tower)) Amount = 1;  // for citizens it is the other way round: one token if not owned
  town.ModifyDefenseTowerRewardTokens(tower, Amount, a_part);
}

// --- Resources and experience ---

bool ResourceReward::CanCombineWith(const LootTableReward& a_reward) const {
  const auto* other = dynamic_cast<const ResourceReward*>(&a_reward);
  return other && other->m_resourceType == m_resourceType;
}
void ResourceReward::GrantReward(ServerShared::EventParticipant& a_part) {
  PlayerOf(a_part).Info->IncrementResource(m_resourceType, Amount, a_part);
}
LOOTSORTORDER ResourceReward::GetSortOrder() const {
  if (m_resourceType == Enums::RTYPE::GOLD) return LOOTSORTORDER::GOLD;
  return m_resourceType == Enums::RTYPE::TP ? LOOTSORTORDER::TP : LOOTSORTORDER::NONE;
}
int32_t ResourceReward::GetIcon() const {
  if (m_resourceType == Enums::RTYPE::TP) return c_questRewardTID;
  return ScreensPort::Get().ResourceIcon(m_resourceType);
}
std::string ResourceReward::ToString() const {
  return fmt::format("{} {}", Amount, Value(m_resourceType).ToText());
}

bool XPReward::CanCombineWith(const LootTableReward& a_reward) const {
  return dynamic_cast<const XPReward*>(&a_reward) != nullptr;
}
void XPReward::GrantReward(ServerShared::EventParticipant& a_part) {
  GameOf(a_part).PlayerTown->Data->XP->AddTownXpPoints(Amount, 0);
}

// --- Crates and safes ---

CrateReward::CrateReward() = default;
CrateReward::CrateReward(int32_t a_templateID) : m_templateID(a_templateID) {}
CrateReward::~CrateReward() = default;

CrateData* CrateReward::Crate() const {
  return m_crate.Get();
}
void CrateReward::GrantReward(ServerShared::EventParticipant& a_part) {
  const auto* roll = a_part.GetDataByType<LootTableEventData>();
  const SafeTemplate* safe = SafeManager::Find(m_templateID);
  if (roll && safe) m_crate = New<CrateData>(*safe, std::max(roll->RewardsLevel, 1));
}
int32_t CrateReward::GetIcon() const {
  const SafeTemplate* safe = SafeManager::Find(m_templateID);
  return safe ? safe->GetIcon() : 0;
}
bool CrateReward::CanGiveCrystal() const {
  const SafeTemplate* safe = SafeManager::Find(m_templateID);
  return safe && safe->CanContainCrystals();
}
void CrateReward::PopulateCrystalSetIDs(std::vector<int32_t>& a_setIds) const {
  if (const SafeTemplate* safe = SafeManager::Find(m_templateID)) {
    for (const int32_t set : safe->GetPossibleCrystalSets()) a_setIds.push_back(set);
  }
}

void SafeReward::GrantReward(ServerShared::EventParticipant& a_part) {
  PlayerData& player = PlayerOf(a_part);
  const SafeTemplate* safe = SafeManager::Find(m_templateID);
  IsLost = player.Info->Locksmith->IsFull();
  if (IsLost || !safe) return;
  const auto* level = a_part.GetDataByType<CrateLootAmountLevelEventData>();
  player.Info->Locksmith->AddSafe(New<SafeData>(*safe, level ? level->m_level : player.PvP->CurrentBandID()));
  if (safe->Rarity == RARITY::RARE) AnalyticsPort::Get().RareSafeAwarded();
}
int32_t SafeReward::GetIcon() const {
  const SafeTemplate* safe = SafeManager::Find(m_templateID);
  return safe ? safe->GetIcon() : 0;
}

// --- Crystals, boosters and event currencies ---

CrystalAttributeDataReward::CrystalAttributeDataReward() = default;
CrystalAttributeDataReward::CrystalAttributeDataReward(Ref<CrystalAttributeData> a_attributeData, int32_t a_amount)
    : LootTableReward(a_amount), m_attributeData(std::move(a_attributeData)) {}
CrystalAttributeDataReward::~CrystalAttributeDataReward() = default;

CrystalAttributeData* CrystalAttributeDataReward::AttributeData() const {
  return m_attributeData.Get();
}
void CrystalAttributeDataReward::GrantReward(ServerShared::EventParticipant& a_part) {
  if (!m_attributeData) return;
  PlayerData& player = PlayerOf(a_part);
  player.Info->CrystalInventory->AddNewCrystal(m_attributeData, player.Challenges.Get());
}
LOOTSORTORDER CrystalAttributeDataReward::GetSortOrder() const {
  if (!m_attributeData || m_attributeData->Rarity < RARITY::STARTER || m_attributeData->Rarity > RARITY::LEGENDARY) {
    return LOOTSORTORDER::NONE;
  }
  return After(LOOTSORTORDER::STARTER_ARTIFACT, static_cast<int32_t>(m_attributeData->Rarity));
}
std::string CrystalAttributeDataReward::ToString() const {
  const bool isGeneric = m_attributeData->Faction == Enums::FACTION::GENERIC;
  return fmt::format("{} {} Crystal", Value(m_attributeData->Rarity).ToText(),
                     isGeneric ? "" : Value(m_attributeData->Faction).ToText());
}

void BoosterReward::GrantReward(ServerShared::EventParticipant&) {
  if (!DMBoosterManager::Find(m_boosterID)) return;
  AnalyticsPort::Get().PostMarketingEvent("Booster", {m_boosterID});
  AnalyticsPort::Get().CheckForDMOffers();
}
LOOTSORTORDER BoosterReward::GetSortOrder() const {
  const DMBoosterTemplate* booster = DMBoosterManager::Find(m_boosterID);
  if (booster && booster->m_rarity == RARITY::EPIC) return LOOTSORTORDER::BOOSTER_EPIC;
  if (booster && booster->m_rarity == RARITY::LEGENDARY) return LOOTSORTORDER::BOOSTER_LEGENDARY;
  return LOOTSORTORDER::BOOSTER_RARE;
}

bool MarketEventCurrencyReward::CanCombineWith(const LootTableReward& a_reward) const {
  const auto* other = dynamic_cast<const MarketEventCurrencyReward*>(&a_reward);
  return other && other->m_eventMarketTID == m_eventMarketTID;
}
void MarketEventCurrencyReward::GrantReward(ServerShared::EventParticipant& a_part) {
  const PlayerData& player = PlayerOf(a_part);
  if (player.QorvEventData) player.QorvEventData->AddMarketCurrency(m_eventMarketTID, Amount);
}
int32_t MarketEventCurrencyReward::GetIcon() const {
  const auto* market = QorvEventManager::Get().GetMarketComponentTemplate(m_eventMarketTID);
  return market ? market->m_currencyThumbnailTID : 0;
}
std::string MarketEventCurrencyReward::ToString() const {
  return fmt::format("{} EventTID:{}", Amount, m_eventMarketTID);
}

bool CreatureReward::CanCombineWith(const LootTableReward& a_reward) const {
  const auto* other = dynamic_cast<const CreatureReward*>(&a_reward);
  return other && other->m_creatureTemplateId == m_creatureTemplateId;
}
void CreatureReward::GrantReward(ServerShared::EventParticipant&) {
  throw std::logic_error("Zoo not implemented");
}
int32_t CreatureReward::GetIcon() const {
  const auto unit = UnitTokenReward::FindUnit(m_creatureTemplateId);
  return unit ? unit->GetIcon() : 0;
}

}  // namespace qorv
