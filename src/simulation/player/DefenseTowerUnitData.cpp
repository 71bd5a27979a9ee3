/*
 * Reads owned towers and town building entries from JSON records, and keeps a tower's token count
 * in step with the ledger and its listeners. Both ways of changing the count follow one order:
 * store the new value, write the ledger if asked, then raise TokenChangedEvent, so listeners see
 * the final count. Costs and experience for a level-up are not stored here; the town works them
 * out from the template id.
 */
#include "simulation/player/DefenseTowerUnitData.h"

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/math/CutToInt32.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/buildings/PlayerTownBuildingData.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DefenseTowerUnitData::TowerFlags) {
  type.In<DefenseTowerUnitData>();
  QORV_MEMBERS(DefenseTowerUnitData::TowerFlags, None, New);
}
QORV_DESCRIBE(DefenseTowerUnitData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("TowerDataTemplateID", &Self::TowerDataTemplateID).JsonName("TID");
  type.Add("Level", &Self::Level).JsonName("LVL");
  type.Add("UpgradeTokens", &Self::UpgradeTokens).JsonName("TOK");
  type.Add("m_flags", &Self::m_flags).JsonName("FLG");
  type.With(MadeBy<Self>());
}
QORV_DESCRIBE(PlayerTownBuildingData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_buildingTemplateId", &Self::m_buildingTemplateId).JsonName("TID");
  type.Add("m_maxInstances", &Self::m_maxInstances).JsonName("MAX");
  type.Add("m_unlockedAppearances", &Self::m_unlockedAppearances).JsonName("APP");
}

LogSubSystem& DefenseTowerUnitData::SubSys = LogSubSystem::Create("DefenseTowerUnitData");

// The initializer replaces the default level of 1 before the record is read, so a missing level
// cannot pass for a real level 1.
DefenseTowerUnitData::DefenseTowerUnitData(QSJsonReader& a_reader) : Level(0) {
  a_reader.ReadRecord(*this);
}

void DefenseTowerUnitData::SetIsNew(bool a_isNew) {
  // Masks out only the New bit, so other flag bits survive. With flags 3 and false, 3 & ~1 leaves
  // 2.
  const auto others = int32_t(m_flags) & ~int32_t(TowerFlags::New);
  m_flags = TowerFlags(others | (a_isNew ? int32_t(TowerFlags::New) : 0));
}

void DefenseTowerUnitData::ModifyTokenAmount(int32_t a_amount, PurchaseInfo* a_info, bool a_updateLedger) {
  // A change of zero ends here without a ledger entry or event, unlike in SetTokenAmount.
  if (a_amount == 0) return;
  // The sum is formed in 64 bits because two int32 values can overflow, which is undefined for
  // signed integers.
  UpgradeTokens = CutToInt32(int64_t{UpgradeTokens} + a_amount);
  if (a_updateLedger) LedgerResourceTokenTransaction(a_amount, a_info);
  TokenChangedEvent.Raise(UpgradeTokens);
}

void DefenseTowerUnitData::SetTokenAmount(int32_t a_amount, PurchaseInfo* a_info, bool a_updateLedger) {
  // The exchange keeps the old count, since the ledger takes the difference and not the total:
  // going from 50 to 30 tokens records -20.
  const int32_t before = std::exchange(UpgradeTokens, a_amount);
  if (a_updateLedger) LedgerResourceTokenTransaction(CutToInt32(int64_t{a_amount} - before), a_info);
  TokenChangedEvent.Raise(UpgradeTokens);
}

void DefenseTowerUnitData::LedgerResourceTokenTransaction(int32_t a_delta, PurchaseInfo* a_info) {
  QorvCurrencyManager* currencies = QorvCurrencyManager::Instance();
  if (!currencies || !a_info) return;
  // The ledger books by token resource, which only the tower's template knows. If the template is
  // not found, no entry is written, although the caller has already changed the count.
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(TowerDataTemplateID);
  if (tower) currencies->LedgerResourceTokenChange(tower->TokenResourceID(), a_delta, *a_info);
}

int32_t DefenseTowerUnitData::GetRewardTokensToLevelUp(const TownInstance& a_town) const {
  return a_town.GetTowerUpgradeTokensCost(TowerDataTemplateID);
}
int32_t DefenseTowerUnitData::GetTokensLeftAfterNextLevelUp(const TownInstance& a_town) const {
  // With 30 tokens and a cost of 50 the result is -20.
  return CutToInt32(int64_t{UpgradeTokens} - GetRewardTokensToLevelUp(a_town));
}
int32_t DefenseTowerUnitData::GetCurrencyCostToLevelUp(const TownInstance& a_town) const {
  return a_town.GetTowerUpgradeCurrencyCost(TowerDataTemplateID);
}
int32_t DefenseTowerUnitData::GetExperienceEarnedOnLevelUp(const TownInstance& a_town) const {
  return a_town.GetExperienceGrantedOnUpgrade(TowerDataTemplateID);
}

std::string DefenseTowerUnitData::ToString() const {
  return fmt::format("Tower {}, Level {} ({} tokens)", TowerDataTemplateID, Level, UpgradeTokens);
}

// --- PlayerTownBuildingData ---

PlayerTownBuildingData::PlayerTownBuildingData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

bool PlayerTownBuildingData::IsAppearanceUnlocked(int32_t a_appearanceTemplateID) const {
  return std::ranges::find(m_unlockedAppearances, a_appearanceTemplateID) != m_unlockedAppearances.end();
}

void PlayerTownBuildingData::UnlockAppearance(int32_t a_appearanceTemplateID) {
  // The check keeps an id from being added twice, so unlocking again changes nothing.
  if (!IsAppearanceUnlocked(a_appearanceTemplateID)) m_unlockedAppearances.push_back(a_appearanceTemplateID);
}

}  // namespace qorv
