#include "simulation/guild/TokenRequest.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "simulation/guild/TokenDonations.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

QORV_DESCRIBE(TokenDonation) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_playerID, m_requestID, m_amount, m_donationTime);
}
QORV_DESCRIBE(TokenRequestData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_playerID", &Self::m_playerID).InJson();
  type.Add("m_templateID", &Self::m_templateID).InJson();
  type.Add("m_amount", &Self::m_amount).InJson();
  type.Add("m_amountReceived", &Self::m_amountReceived).InJson();
  type.Add("m_donationRecord", &Self::m_donationRecord).InJson();
}
QORV_DESCRIBE(CitizenTokenRequestData) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(TowerTokenRequestData) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(TokenRequest) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_data, m_expireTime, m_id);
  type.Property("DonationsRemaining", &Self::DonationsRemaining, nullptr);
}

LogSubSystem& CitizenTokenRequestData::SubSys = LogSubSystem::Create("CitizenTokenRequest", LogLevel::All);
LogSubSystem& TowerTokenRequestData::SubSys = LogSubSystem::Create("TowerTokenRequest", LogLevel::All);

// --- TokenRequestData ---

TokenRequestData::TokenRequestData() = default;
TokenRequestData::~TokenRequestData() = default;
TokenRequestData::TokenRequestData(int32_t a_templateID, int32_t a_amount, std::string a_playerID)
    : m_playerID(std::move(a_playerID)), m_templateID(a_templateID), m_amount(a_amount) {}
TokenRequestData::TokenRequestData(const TokenRequestData& a_other)
    : Object(a_other),
      m_playerID(a_other.m_playerID),
      m_templateID(a_other.m_templateID),
      m_amount(a_other.m_amount),
      m_amountReceived(a_other.m_amountReceived) {
  for (const Ref<TokenDonation>& donation : a_other.m_donationRecord) m_donationRecord.push_back(donation->Clone());
}

void TokenRequestData::RecordDonation(Ref<TokenDonation> a_donation) {
  m_donationRecord.push_back(std::move(a_donation));
}
int32_t TokenRequestData::GetAmountDonatedByPlayer(const std::string& a_playerID) const {
  int32_t given = 0;
  for (const Ref<TokenDonation>& donation : m_donationRecord) {
    if (donation && donation->m_playerID == a_playerID) given += donation->m_amount;
  }
  return given;
}

// Search the town's own units and towers, without those borrowed for a battle.
static CitizenData* OwnCitizen(const TownData& a_town, int32_t a_id) {
  const auto own = std::ranges::find(a_town.AllCitizens, a_id, &CitizenData::TemplateID);
  return own == a_town.AllCitizens.end() ? nullptr : own->Get();
}
static DefenseTowerUnitData* OwnTower(const TownData& a_town, int32_t a_id) {
  const auto own = std::ranges::find(a_town.AllDefenseTowers, a_id, &DefenseTowerUnitData::TowerDataTemplateID);
  return own == a_town.AllDefenseTowers.end() ? nullptr : own->Get();
}
static std::string TextOf(LocalizationText* a_text) {
  return a_text ? a_text->Text() : std::string();
}

// --- CitizenTokenRequestData ---

// Also returns null for units that players cannot own.
static Ref<UnitTemplate> FindCitizen(int32_t a_id) {
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_id);
  return unit && unit->IsCitizen ? unit : nullptr;
}

CitizenTokenRequestData::CitizenTokenRequestData(const CitizenData& a_citizen, int32_t a_amount, std::string a_playerID)
    : TokenRequestData(a_citizen.TemplateID(), a_amount, std::move(a_playerID)) {}

Enums::RARITY CitizenTokenRequestData::Rarity() const {
  const Ref<UnitTemplate> unit = FindCitizen(m_templateID);
  return unit ? unit->Rarity : Enums::RARITY::NONE;
}
Enums::FACTION CitizenTokenRequestData::Faction() const {
  const Ref<UnitTemplate> unit = FindCitizen(m_templateID);
  return unit ? unit->Faction : Enums::FACTION::GENERIC;
}
std::string CitizenTokenRequestData::Identifier() const {
  const Ref<UnitTemplate> unit = FindCitizen(m_templateID);
  return unit ? unit->DebugName : std::string();
}
std::string CitizenTokenRequestData::TokenResourceID() const {
  const Ref<UnitTemplate> unit = FindCitizen(m_templateID);
  return unit ? unit->TokenResourceID() : std::string();
}
std::string CitizenTokenRequestData::TokenDisplayName() const {
  const Ref<UnitTemplate> unit = FindCitizen(m_templateID);
  return unit ? TextOf(unit->DisplayName()) : std::string();
}

bool CitizenTokenRequestData::HasUnlockedTarget(const TownData& a_town) const {
  return OwnCitizen(a_town, m_templateID) != nullptr;
}
bool CitizenTokenRequestData::IsTargetMaxLevel(const TownData& a_town) const {
  const Ref<UnitTemplate> unit = FindCitizen(m_templateID);
  const CitizenData* own = OwnCitizen(a_town, m_templateID);
  return !unit || (own && own->Level() >= static_cast<int32_t>(unit->LevelData.size()));
}
int32_t CitizenTokenRequestData::GetTokensAvailableForDonation(const TownData& a_town) const {
  const CitizenData* own = OwnCitizen(a_town, m_templateID);
  return own ? own->RewardTokens() : 0;
}
void CitizenTokenRequestData::ModifyTokenAmount(TownData& a_town, int32_t a_amount, PurchaseInfo* a_purchaseInfo,
                                                bool a_updateLedger) {
  CitizenData* own = OwnCitizen(a_town, m_templateID);
  if (own) own->ModifyTokenAmount(a_amount, a_purchaseInfo, a_updateLedger);
}
Ref<TokenRequestData> CitizenTokenRequestData::Clone() const {
  return New<CitizenTokenRequestData>(*this);
}
Ref<PendingTokenDonation> CitizenTokenRequestData::CreatePendingDonation(int32_t a_amount) const {
  return New<PendingCitizenTokenDonation>(m_templateID, a_amount);
}

// --- TowerTokenRequestData ---

static Ref<TowerDataTemplate> FindTower(int32_t a_id) {
  return BuildingManager::Get().FindTowerData(a_id);
}

TowerTokenRequestData::TowerTokenRequestData(const DefenseTowerUnitData& a_tower, int32_t a_amount,
                                             std::string a_playerID)
    : TokenRequestData(a_tower.TowerDataTemplateID, a_amount, std::move(a_playerID)) {}

Enums::RARITY TowerTokenRequestData::Rarity() const {
  const Ref<TowerDataTemplate> tower = FindTower(m_templateID);
  return tower ? tower->m_rarity : Enums::RARITY::NONE;
}
Enums::FACTION TowerTokenRequestData::Faction() const {
  const Ref<TowerDataTemplate> tower = FindTower(m_templateID);
  return tower ? tower->m_faction : Enums::FACTION::GENERIC;
}
std::string TowerTokenRequestData::Identifier() const {
  const Ref<TowerDataTemplate> tower = FindTower(m_templateID);
  return tower ? tower->DebugName : std::string();
}
std::string TowerTokenRequestData::TokenResourceID() const {
  const Ref<TowerDataTemplate> tower = FindTower(m_templateID);
  return tower && tower->m_isTokenResource ? tower->TokenResourceID() : std::string();
}
std::string TowerTokenRequestData::TokenDisplayName() const {
  const Ref<TowerDataTemplate> tower = FindTower(m_templateID);
  return tower ? TextOf(tower->DisplayName.Get()) : std::string();
}

bool TowerTokenRequestData::HasUnlockedTarget(const TownData& a_town) const {
  return OwnTower(a_town, m_templateID) != nullptr;
}
bool TowerTokenRequestData::IsTargetMaxLevel(const TownData& a_town) const {
  const Ref<TowerDataTemplate> tower = FindTower(m_templateID);
  const DefenseTowerUnitData* own = OwnTower(a_town, m_templateID);
  return !tower || (own && own->Level >= static_cast<int32_t>(tower->m_healthAtLevel.size()));
}
int32_t TowerTokenRequestData::GetTokensAvailableForDonation(const TownData& a_town) const {
  const DefenseTowerUnitData* own = OwnTower(a_town, m_templateID);
  return own ? own->UpgradeTokens : 0;
}
void TowerTokenRequestData::ModifyTokenAmount(TownData& a_town, int32_t a_amount, PurchaseInfo* a_purchaseInfo,
                                              bool a_updateLedger) {
  DefenseTowerUnitData* own = OwnTower(a_town, m_templateID);
  if (own) own->ModifyTokenAmount(a_amount, a_purchaseInfo, a_updateLedger);
}
Ref<TokenRequestData> TowerTokenRequestData::Clone() const {
  return New<TowerTokenRequestData>(*this);
}
Ref<PendingTokenDonation> TowerTokenRequestData::CreatePendingDonation(int32_t a_amount) const {
  return New<PendingTowerTokenDonation>(m_templateID, a_amount);
}

// --- TokenRequest ---

TokenRequest::TokenRequest() = default;
TokenRequest::~TokenRequest() = default;

bool TokenRequest::IsCompleted() const {
  return !m_data || m_data->Completed() || TimeUtility::Server() > m_expireTime.AsDateTime();
}

}  // namespace qorv
