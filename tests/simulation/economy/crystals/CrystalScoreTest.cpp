/*
 * Checks that a citizen's crystals are rated by comparing their score with an ideal score from a
 * table, and that the rating is zero where no ideal score or unit is found.
 */
#include "simulation/economy/crystals/CrystalScoreManager.h"

#include <gtest/gtest.h>

#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/player/CitizenData.h"
#include "tests/simulation/economy/crystals/TestCrystals.h"

namespace qorv {

TEST(CrystalScore, ComparesScoreWithIdealForTownLevel) {
  TestBattle battle;
  TestCrystals crystals;
  crystals.Modifier("Strong", TestCrystals::Category::Instance, TestCrystals::Type::Damage,
                    TestCrystals::Operator::Flat, FixedValue(5));
  battle.AddUnitKind(7).Rarity = Enums::RARITY::EPIC;
  const auto levels = New<LevelInfoManager>();
  levels->CitizenLevels = New<LevelInfoManager::LevelInfoManifest>();
  for (const auto& [rarity, count] : {std::pair{Enums::RARITY::COMMON, 20}, {Enums::RARITY::EPIC, 15}}) {
    const auto info = New<LevelInfoTemplate>();
    info->m_rarity = rarity;
    // The rarities differ in the number of entries, 20 and 15; the token amounts keep their
    // default.
    info->m_rewardTokensToLevel.resize(static_cast<size_t>(count));
    levels->CitizenLevels->LevelInfoTemplates.push_back(info);
  }
  levels->CitizenLevels->OnPostLoad();
  const auto scores = New<CrystalScoreManager>();
  scores->m_table = New<CrystalScoreManager::CrystalScoreTable>();
  scores->m_table->m_table.resize(6, std::vector<FixedValue>(3));
  // This is the one entry that is not zero. The five crystals reach half of it, hence 0.5 for town
  // level 3.
  scores->m_table->m_table[5][2] = FixedValue(100);

  CitizenData citizen(7, 1);
  for (int32_t slot = 1; slot <= 5; ++slot) {
    TestCrystals::Wear(*citizen.CrystalSlotData, {TestCrystals::Crystal(slot, "Strong")});
  }
  EXPECT_EQ(scores->CalculateCrystalEfficiency(citizen, 3), FixedValue(0.5f));
  // The ideal score for level 2 is 0, which must not lead to a division by zero. Level 4 lies
  // beyond the three columns.
  EXPECT_EQ(scores->CalculateCrystalEfficiency(citizen, 2), FixedValue::ZERO);
  EXPECT_EQ(scores->CalculateCrystalEfficiency(citizen, 4), FixedValue::ZERO);
  EXPECT_EQ(scores->CalculateCrystalEfficiency(CitizenData(99, 1), 3), FixedValue::ZERO) << "a unit nobody knows yet";
}

}  // namespace qorv
