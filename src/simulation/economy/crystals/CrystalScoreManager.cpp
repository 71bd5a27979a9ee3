/*
 * Loads a table of ideal crystal scores and divides a citizen's own score by the matching entry.
 * The manager loads the table in its constructor. For each rating, the table turns the citizen's
 * level into a row and the town level into a column. A failed lookup at any step ends as an
 * efficiency of zero.
 */
#include "simulation/economy/crystals/CrystalScoreManager.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

QORV_DESCRIBE(CrystalScoreTableContainer) {
  QORV_FIELDS(m_table);
}
QORV_DESCRIBE(CrystalScoreTableContainer::CrystalScoreRowContainer) {
  type.In<CrystalScoreTableContainer>();
  QORV_FIELDS(m_row);
}
QORV_DESCRIBE(CrystalScoreManager) {}
QORV_DESCRIBE(CrystalScoreManager::CrystalScoreTable) {
  type.In<CrystalScoreManager>();
  QORV_FIELDS(m_table);
}

LogSubSystem& CrystalScoreManager::CrystalScoreTable::SubSys =
    LogSubSystem::Create("CrystalScoreTable", LogLevel::Status);

bool CrystalScoreManager::CrystalScoreTable::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<CrystalScoreTableContainer>(a_asset);
  if (!container) return false;
  // Cleared first, so that a second load replaces the rows instead of adding to them.
  m_table.clear();
  for (const auto& row : container->m_table) m_table.push_back(row->m_row);
  return true;
}

bool CrystalScoreManager::CrystalScoreTable::GetIdealCrystalScore(const CitizenData& a_citizen, int32_t a_townLevel,
                                                                  FixedValue& a_score) const {
  a_score = FixedValue(-1);
  // Levels count from 1 and indexes from 0. An unknown level of -1 becomes row -2 and fails the
  // range check.
  const int32_t row = GetRarityAdjustedLevel(a_citizen) - 1;
  const int32_t column = a_townLevel - 1;
  if (row < 0 || column < 0 || row >= static_cast<int32_t>(m_table.size())) return false;
  const std::vector<FixedValue>& scores = m_table[static_cast<size_t>(row)];
  if (column >= static_cast<int32_t>(scores.size())) return false;
  a_score = scores[static_cast<size_t>(column)];
  // An entry of zero or less counts as no score, which also keeps zero from being used as a
  // divisor.
  return a_score > FixedValue::ZERO;
}

int32_t CrystalScoreManager::CrystalScoreTable::GetRarityAdjustedLevel(const CitizenData& a_citizen) {
  if (!a_citizen.Template()) return -1;  // the server may send units that this client does not have
  const LevelInfoManager& levels = LevelInfoManager::Get();
  const LevelInfoTemplate* own = levels.FindCitizenLevelInfo(a_citizen.Template()->Rarity);
  const LevelInfoTemplate* common = levels.FindCitizenLevelInfo(Enums::RARITY::COMMON);
  if (!own || !common) return -1;
  // Aligns the highest levels. If common citizens end at 60 and this rarity at 40, level 10
  // becomes 10 + 60 - 40 = 30.
  return a_citizen.Level() + common->GetMaxLevel() - own->GetMaxLevel();
}

CrystalScoreManager::CrystalScoreManager() {
  InitializeManager();
}
CrystalScoreManager::~CrystalScoreManager() = default;

void CrystalScoreManager::InitializeManager() {
  m_table = LoadManifestJSON<CrystalScoreTable>(CRYSTAL_SCORE_TABLE_TID);
}

FixedValue CrystalScoreManager::CalculateCrystalEfficiency(const CitizenData& a_citizen, int32_t a_townLevel) const {
  FixedValue ideal;
  if (!m_table || !m_table->GetIdealCrystalScore(a_citizen, a_townLevel, ideal)) return FixedValue::ZERO;
  // A score of 50 against an ideal of 200 gives 0.25, and 300 against 200 is cut from 1.5 to 1.
  return std::clamp(a_citizen.CalculateCrystalScore() / ideal, FixedValue::ZERO, FixedValue::ONE);
}

}  // namespace qorv
