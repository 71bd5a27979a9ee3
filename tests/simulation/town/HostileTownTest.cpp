#include <gtest/gtest.h>

#include "serialization/json/QSJsonReader.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

// Records of other players' towns cannot be trusted.
TEST(HostileTown, LimitsImpossibleSizes) {
  QSJsonReader reader(R"({"Rows":-2147483648,"Columns":2147483647})");
  const TownData town(reader);
  EXPECT_EQ(town.Rows(), 0);
  EXPECT_EQ(town.Columns(), TownData::c_largestSide);
  GridData grid;
  grid.m_roadGridX = grid.m_roadGridY = 2147483647;
  EXPECT_EQ(grid.GetWallCount(), 0);
}

TEST(HostileTown, UnitsCanSpawnInTownWithoutTiles) {
  TestBattle battle(0, 0);
  battle.AddUnitKind(1);
  battle.Load();
  battle.Spawn(1, TestBattle::Side::Attacker, {});
  battle.Ticks(5);
  EXPECT_EQ(battle.town->Attackers().size(), 1u);
}

TEST(HostileTown, SlotsMatchTheirCount) {
  const auto slots = [](const char* a_town) {
    QSJsonReader reader(a_town);
    const TownInstance town(New<TownData>(reader), nullptr);
    return std::pair(town.GetTowerSlotCount(), static_cast<int32_t>(town.Data->m_towerSlots->size()));
  };
  EXPECT_EQ(slots(R"({"m_towerSlots":[5],"DefenseSlotCount":3})"), std::pair(3, 3));
  EXPECT_EQ(slots(R"({"DefenseSlotCount":-3})"), std::pair(0, 0));
  EXPECT_LE(slots(R"({"DefenseSlotCount":2147483647})").second, 1000);
}

}  // namespace qorv
