#include <gtest/gtest.h>

#include "serialization/json/QSJsonReader.h"
#include "simulation/state/GridData.h"
#include "simulation/state/TownData.h"

namespace qorv {

// Towns of other players come from outside.
TEST(HostileTown, ImpossibleSizesTakeNoMemory) {
  QSJsonReader reader(R"({"Rows":-2147483648,"Columns":2147483647})");
  const TownData town(reader);
  EXPECT_EQ(town.Rows(), 0);
  EXPECT_EQ(town.Columns(), TownData::c_largestSide);
  GridData grid;
  grid.m_roadGridX = grid.m_roadGridY = 2147483647;
  EXPECT_EQ(grid.GetWallCount(), 0);
}

}  // namespace qorv
