#include "simulation/player/TownArmyList.h"

#include <gmock/gmock.h>

#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"

namespace qorv {
namespace {

using testing::ElementsAre;

TownArmyList::Citizens Citizens(const std::vector<int32_t>& a_ids) {
  TownArmyList::Citizens citizens;
  for (const int32_t id : a_ids) citizens.push_back(id == 0 ? nullptr : New<CitizenData>(id, 1));
  return citizens;
}

TEST(TownArmyList, SeatsEachCitizenOnce) {
  TownArmyList army(TownArmyList::Seats{3, 0, 0});
  EXPECT_FALSE(army.ReplaceOccupant(1, 3));
  EXPECT_FALSE(army.ReplaceOccupant(3, 4));
  EXPECT_TRUE(army.ReplaceOccupant(1, 4));
  EXPECT_FALSE(army.ReplaceOccupant(0, 0));  // id 0 already has seat 2
  EXPECT_TRUE(army.ReplaceOccupant(2, 5));
  EXPECT_TRUE(army.ReplaceOccupant(0, 0));
  EXPECT_EQ(army.EmptySeats(), 1);
  EXPECT_EQ(army.GetOccupant(7), -1);
  army.AutoFillSeats(Citizens({0, 8, 9}));
  EXPECT_THAT(army.m_occupantIDs, ElementsAre(8, 9, 5));
}

TEST(TownArmyList, LockedCitizensKeepTheirSeats) {
  const TownArmyList army(TownArmyList::Seats{3, 7, 0});
  EXPECT_THAT(TownArmyLockedList(army, 7).m_occupantIDs, ElementsAre(7, 3, 0));
  TownArmyLockedList locked(army, 9);
  EXPECT_THAT(locked.m_occupantIDs, ElementsAre(9, 7, 0));
  EXPECT_FALSE(locked.ReplaceOccupant(0, 4));
  EXPECT_FALSE(locked.SwapSlottedOccupant(0, 1));
  locked.AutoFillSeats(Citizens({9, 4, 5}));
  EXPECT_THAT(locked.m_occupantIDs, ElementsAre(9, 4, 5));
  // A citizen in seat 0 is not moved.
  EXPECT_THAT(TownArmyLockedList(army, TownArmyList::Seats{7, 3, 1, 2}).m_occupantIDs, ElementsAre(7, 3, 1));
  EXPECT_THAT(TownArmyLockedList(army, TownArmyList::Seats{3, 3}).m_occupantIDs, ElementsAre(3, 7, 0));
}

TEST(TownArmyList, ExhaustionListAlsoChangesPlayersArmy) {
  const auto own = New<TownArmyList>(TownArmyList::Seats{3, 7, 0});
  PlayerData player;
  TownArmyExhaustionList army(own, 1, player);
  EXPECT_FALSE(army.IsListValid());
  EXPECT_FALSE(army.ReplaceOccupant(2, 7));
  EXPECT_TRUE(army.ReplaceOccupant(2, 4));
  EXPECT_THAT(own->m_occupantIDs, ElementsAre(3, 7, 4));
  EXPECT_TRUE(army.SwapSlottedOccupant(0, 2));
  EXPECT_THAT(own->m_occupantIDs, ElementsAre(4, 7, 3));
  EXPECT_EQ(army.m_occupantIDs, own->m_occupantIDs);
  EXPECT_TRUE(army.IsListValid());
}

}  // namespace
}  // namespace qorv
